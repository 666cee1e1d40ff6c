/*
 * Writes all blocks below each other on one Excel sheet. The plan comes first, because the columns
 * are shared by all tables and also decide the orientation of the page. `SheetWriter` then moves
 * down row by row, and each of its methods leaves `row` at the next free one. Freezing, print area
 * and footer are set at the end, when the last row is known.
 */
import type { Alignment, Cell, Worksheet } from 'exceljs';
import { APP_WEB_HOST } from '../../../core/appIdentity.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import { appDisplayName, worksheetName } from '../../html/pieces.ts';
import {
  blockText,
  type DocumentBlock,
  type DocumentCell,
  documentFile,
  type GeneratedDocumentFile,
  isTable,
  type TableBlock,
} from '../documentBlocks.ts';
import { cellFill, DOCUMENT_PALETTE, documentStamp } from '../exportStyles.ts';
import { coveredColumns, planSheet, type SheetPlan } from './sheetPlan.ts';
import { xlsxCellValue } from './xlsxCellValue.ts';

const MIME_TYPE = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';
const FONT = 'Arial';
/**
 * Frozen rows do not scroll: with too many of them, little of the window would be left for the
 * table.
 */
const LAST_FREEZABLE_ROW = 17;
const LONG_TABLE = 12;
const MOST_MERGES = 1000;
const { ink, text: textColor, muted, line, white } = DOCUMENT_PALETTE;

/**
 * The library wants the opacity before the colour; `FF` is fully opaque.
 */
const argb = (rgb: string) => ({ argb: `FF${rgb}` });
const solid = (rgb: string) => ({ type: 'pattern' as const, pattern: 'solid' as const, fgColor: argb(rgb) });

/** One sheet that reads like the printed report, with cells that can be calculated with. */
export async function writeXlsxDocument(
  title: string,
  blocks: DocumentBlock[],
  storedContent: string,
): Promise<GeneratedDocumentFile> {
  const { default: exceljs } = await import('exceljs');
  const workbook = new exceljs.Workbook();
  workbook.creator = appDisplayName();
  workbook.title = title;
  workbook.created = currentTime();

  const plan = planSheet(blocks);
  const sheet = workbook.addWorksheet(worksheetName(), {
    properties: { defaultRowHeight: 22, tabColor: argb(ink) },
    views: [{ showGridLines: false }],
    pageSetup: {
      paperSize: 9,
      fitToPage: true,
      fitToWidth: 1,
      fitToHeight: 0,
      orientation: plan.columns >= 7 ? 'landscape' : 'portrait',
      margins: { left: 0.35, right: 0.35, top: 0.5, bottom: 0.5, header: 0.2, footer: 0.2 },
    },
  });
  // The plan counts from 0, the sheet from 1. A planned width of 12 becomes 15, and anything from
  // 45 up stays at 48.
  plan.widths.forEach((width, index) => {
    sheet.getColumn(index + 1).width = Math.min(48, width + 3);
  });

  const writer = new SheetWriter(sheet, plan);
  writer.writeHeading(title);
  for (const block of blocks) {
    if (block.kind === 'text') writer.writeText(blockText(block), block.level > 0);
    else if (block.kind === 'table') writer.writeTable(block);
    else if (block.picture) {
      const { dataUrl, kind } = block.picture;
      const image = workbook.addImage({ base64: dataUrl, extension: kind === 'jpg' ? 'jpeg' : 'png' });
      writer.placePicture(image, block.picture);
    }
  }
  // Has to come after all blocks, since the print area ends at the last row written.
  writer.finish(blocks.filter(isTable).length === 1);
  return documentFile(await workbook.xlsx.writeBuffer(), title, 'xlsx', MIME_TYPE, storedContent);
}

/** Fills the sheet from top to bottom; `row` is the next free one. */
class SheetWriter {
  private row = 2;
  /**
   * 0 until a long table with a header has been written.
   */
  private freezeRow = 0;
  private merges = 0;

  constructor(
    private readonly sheet: Worksheet,
    private readonly plan: SheetPlan,
  ) {}

  writeHeading(title: string): void {
    this.writeLine(appDisplayName(), 11, ink, true);
    this.writeLine(title, 16, textColor, true);
    this.writeLine(`${documentStamp()} · ${APP_WEB_HOST}`, 10, muted, false);
    // `writeLine` has already moved on, so the line goes under the row before. The heading fills
    // rows 2 to 4, row 5 stays empty, and the first block starts in row 6.
    this.sheet.getCell(this.row - 1, 1).border = { bottom: { style: 'thin', color: argb(ink) } };
    this.row++;
  }

  writeText(text: string, heading: boolean): void {
    if (heading) this.writeLine(text, 13, ink, true);
    else this.writeLine(text, 11, textColor, false);
  }

  private writeLine(text: string, size: number, color: string, bold: boolean): void {
    const { widths, columns } = this.plan;
    this.sheet.mergeCells(this.row, 1, this.row, columns);
    const cell = this.sheet.getCell(this.row, 1);
    cell.value = text;
    cell.font = { name: FONT, size, bold, color: argb(color) };
    cell.alignment = { vertical: 'middle', wrapText: true };
    const room = widths.reduce((sum, width) => sum + width, 0);
    // Excel does not fit the height of merged cells by itself, so it is estimated from the length
    // of the text: 100 characters of size 11 over 36 of width take 3 lines, 3 × 16 + 8 = 56.
    this.sheet.getRow(this.row).height = Math.max(size + 12, Math.ceil(text.length / room) * (size + 5) + 8);
    this.row++;
  }

  placePicture(imageId: number, size: { width: number; height: number }): void {
    const scale = Math.min(1, 500 / size.width, 280 / size.height);
    // The anchor counts rows from 0, hence the −1.
    this.sheet.addImage(imageId, {
      tl: { col: 0, row: this.row - 1 },
      ext: { width: size.width * scale, height: size.height * scale },
    });
    // The picture floats above the cells, so the rows under it have to be skipped: a height of 280
    // takes 10 rows and one more as a gap.
    this.row += Math.ceil((size.height * scale) / 29) + 1;
  }

  writeTable(table: TableBlock): void {
    const top = this.row;
    const headers = columnHeaders(table);
    table.rows.forEach((row, rowIndex) => {
      let height = 25;
      row.forEach((cell, column) => {
        const range = coveredColumns(table, this.plan.columns, column, cell.colSpan);
        // Covered slots are reached by the span of another cell. No range means the gap in a pair
        // of signatures.
        if (cell.covered || !range) return;
        const target = this.sheet.getCell(top + rowIndex, range.first);
        fillIn(target, cell, headers[column]);
        if (!table.signature) {
          target.fill = solid(cellFill(cell, rowIndex));
          target.border = { bottom: { style: 'hair', color: argb(line) } };
        }
        // Comes after fill and border, because `spread` copies them from the first cell.
        if (range.last > range.first || cell.rowSpan > 1) this.spread(cell, top + rowIndex, range);
        height = Math.max(height, this.cellHeight(cell, range));
      });
      // Excel allows no row higher than 409 points.
      this.sheet.getRow(top + rowIndex).height = Math.min(409, height);
    });

    // The first long table with a header decides. If it starts in row 6 with 2 header rows, row 7
    // is the last one frozen.
    if (!this.freezeRow && table.headerRows > 0 && table.rows.length > LONG_TABLE) {
      this.freezeRow = top + table.headerRows - 1;
    }
    // Filter buttons need one sheet column for each table column, which holds only for a table as
    // wide as the sheet.
    if (table === this.plan.mainTable && table.columns === this.plan.columns && table.rows.length > 2) {
      this.sheet.autoFilter = {
        from: { row: top, column: 1 },
        to: { row: top + table.rows.length - 1, column: table.columns },
      };
    }
    this.row = top + table.rows.length;
    this.sheet.getRow(this.row).height = 10;
    this.row++;
  }

  /**
   * Merges the cells under one that is wider than a column of the sheet. The library compares each merge with all
   * others, so in a long table the neighbours only get the same look.
   */
  private spread(cell: DocumentCell, row: number, { first, last }: { first: number; last: number }): void {
    // A cell over several rows is merged even past the limit: copying the look to the right would
    // not reach the rows below.
    if (this.merges < MOST_MERGES || cell.rowSpan > 1) {
      this.sheet.mergeCells(row, first, row + cell.rowSpan - 1, last);
      this.merges++;
      return;
    }
    const { fill, border } = this.sheet.getCell(row, first);
    for (let column = first + 1; column <= last; column++) {
      Object.assign(this.sheet.getCell(row, column), { fill, border });
    }
  }

  private cellHeight(cell: DocumentCell, range: { first: number; last: number }): number {
    const room = this.plan.widths.slice(range.first - 1, range.last).reduce((sum, width) => sum + width, 0) || 12;
    const lines = cell.text
      .split('\n')
      .reduce((sum, text) => sum + Math.max(1, Math.ceil(text.length / Math.max(4, room - 2))), 0);
    // In a column 12 wide, 50 characters take 5 lines of 10, so 5 × 16 + 10 = 90. Over two rows,
    // each has to give 45.
    return (lines * 16 + 10) / cell.rowSpan;
  }

  finish(singleTable: boolean): void {
    const { sheet, freezeRow } = this;
    if (freezeRow > 0 && freezeRow <= LAST_FREEZABLE_ROW) {
      // This replaces the view set when the sheet was made, so the hidden grid lines have to be
      // repeated.
      sheet.views = [{ state: 'frozen', ySplit: freezeRow, showGridLines: false }];
    }
    sheet.pageSetup.printArea = `A1:${sheet.getColumn(this.plan.columns).letter}${this.row - 1}`;
    // Repeats everything down to the header on each printed page. With several tables, the header
    // of one would also stand above the others.
    if (singleTable && freezeRow > 0) sheet.pageSetup.printTitlesRow = `1:${freezeRow}`;
    // In a footer `&` starts a code such as `&P` for the page number; doubled, it is printed as a
    // plain sign.
    const name = appDisplayName().replaceAll('&', '&&');
    sheet.headerFooter.oddFooter = `&L${name} · ${APP_WEB_HOST}&R&P / &N`;
  }
}

/** What stands above each column, without the titles over several of them. */
function columnHeaders({ rows, columns, headerRows }: TableBlock): string[] {
  // A title over two columns counts as empty text. With `Total` above `Debit` and `Credit`, the
  // results are ` Debit` and ` Credit`, each with a leading space.
  const above = rows.slice(0, headerRows);
  return Array.from({ length: columns }, (_, column) =>
    above.map((row) => (row[column].colSpan === 1 ? row[column].text : '')).join(' '),
  );
}

function fillIn(target: Cell, cell: DocumentCell, columnHeader: string): void {
  const { value, format } = xlsxCellValue(cell, columnHeader);
  // Null leaves the cell truly empty rather than holding empty text. Without a format of its own,
  // a cell is marked as text by `@`, so that Excel does not reinterpret it when edited.
  target.value = value === '' ? null : value;
  target.numFmt = format ?? '@';
  target.font = { name: FONT, size: 11, bold: cell.header, color: argb(cell.header ? white : textColor) };
  target.alignment = alignment(cell, typeof value === 'number');
}

function alignment(cell: DocumentCell, isNumber: boolean): Partial<Alignment> {
  if (cell.header) return { horizontal: 'center', vertical: 'middle', wrapText: true };
  // The side follows the converted value, not `cell.numeric`: a figure that stayed text is aligned
  // to the left.
  return { horizontal: isNumber ? 'right' : 'left', vertical: 'top', indent: 1, wrapText: true };
}
