/*
 * Builds pdfmake tables from document tables. Column widths and a text scale are fitted for all
 * blocks first; each table is then built from its own fit, with its cells made either as places to
 * sign or as ordinary filled cells. A heading row is added after that, so it doesn't shift the row
 * index that the fills depend on.
 */
import type { Content, ContentTable, CustomTableLayout, TableCell } from 'pdfmake/interfaces';
import { type ColumnFit, fitTables, sumOf } from '../columnWidths.ts';
import type { DocumentBlock, DocumentCell, TableBlock } from '../documentBlocks.ts';
import { cellFill, DOCUMENT_PALETTE } from '../exportStyles.ts';
import { isShortWord, keepFigures } from '../plainText.ts';
import { splitByFont } from './fontRuns.ts';

const TEXT_SIZE = 9;
/**
 * Equals paddingLeft plus paddingRight in tableLayout, 7 + 7; change them together, or the fitted
 * widths no longer add up to the page.
 */
const CELL_SIDES = 14;
const LINE_HEIGHT = 14;
/** Of a letter at the tables' text size, with room to spare. */
const LETTER_WIDTH = 5.6;
const { text: textColor, muted, white, line } = DOCUMENT_PALETTE;

export interface PdfPage {
  landscape: boolean;
  contentWidth: number;
}

/**
 * The widths are for text alone: at a content width of 507.28, four columns share 507.28 - 56 =
 * 451.28.
 */
export const fitPdfTables = (blocks: DocumentBlock[], { contentWidth }: PdfPage): Map<TableBlock, ColumnFit> =>
  fitTables(blocks, (table) => contentWidth - CELL_SIDES * table.columns, LETTER_WIDTH);

/** `heading` stood right above the table; as its first row it repeats on every page that the table runs onto. */
export function pdfTable(
  table: TableBlock,
  { widths, scale }: ColumnFit,
  { landscape }: PdfPage,
  heading?: Content,
): ContentTable {
  const body = table.rows.map((row, index) =>
    row.map((cell, column) => {
      return table.signature ? signaturePlace(cell, widths[column]) : pdfCell(cell, index);
    }),
  );
  if (heading) body.unshift(headingRow(heading, table.columns));
  // The added heading counts as a header row, which is what makes it repeat.
  const headerRows = table.headerRows + (heading ? 1 : 0);
  return {
    fontSize: TEXT_SIZE * scale,
    margin: [0, 3, 0, table.signature ? 0 : 12],
    layout: tableLayout(table.signature),
    table: {
      widths,
      headerRows,
      keepWithHeaderRows: headerRows > 0 ? openingRows(table) : 0,
      dontBreakRows: table.rows.every((row) =>
        row.every((cell, column) => {
          // A cell that spans columns has their summed width for its text. A single cell estimated
          // at or above the limit lets rows break throughout this table, since a row taller than a
          // page can't be kept whole.
          const width = sumOf(widths.slice(column, column + cell.colSpan));
          return estimatedHeight(cell.text, width) < (landscape ? 360 : 600);
        }),
      ),
      body,
    },
  };
}

/** How many rows stay with the header: one over all columns names the next, and is not left behind with it. */
function openingRows({ rows, headerRows, columns }: TableBlock): number {
  // The length check comes first and guarantees that a row exists at headerRows. With one header
  // row, five rows and four columns, a first body cell spanning four gives 2.
  const isCaption = rows.length > headerRows + 1 && columns > 1 && rows[headerRows][0].colSpan === columns;
  return isCaption ? 2 : 1;
}

function estimatedHeight(text: string, width: number): number {
  // Reckons five points a letter and at least five letters a line: at width 100 a line holds 20,
  // so 45 letters take three lines, or 42 points.
  const perLine = Math.max(5, width / 5);
  return text.split('\n').reduce((sum, part) => sum + Math.ceil(part.length / perLine), 0) * LINE_HEIGHT;
}

function pdfCell(cell: DocumentCell, row: number): TableCell {
  // pdfmake wants a placeholder where another cell's span reaches, so the row keeps its number of
  // cells.
  if (cell.covered) return {};
  return {
    text: splitByFont({ text: keepFigures(cell.text) || ' ' }),
    noWrap: isShortWord(cell.text),
    colSpan: cell.colSpan,
    rowSpan: cell.rowSpan,
    bold: cell.header,
    color: `#${cell.header ? white : textColor}`,
    alignment: cell.numeric ? 'right' : 'left',
    margin: [0, 1, 0, 1],
    fillColor: `#${cellFill(cell, row)}`,
  };
}

/** Who signs, the line to sign on, and what belongs on it. */
function signaturePlace(cell: DocumentCell, width: number): TableCell {
  if (cell.covered || !cell.text) return { text: ' ' };
  // The first line of the cell is printed bold above the signing line, and the remaining lines
  // small below it.
  const [role, ...hint] = cell.text.split('\n');
  return {
    stack: [
      { text: splitByFont({ text: role }), bold: true, color: `#${textColor}` },
      { canvas: [{ type: 'line', x1: 0, y1: 22, x2: width, y2: 22, lineWidth: 0.5, lineColor: `#${muted}` }] },
      { text: splitByFont({ text: hint.join('\n') }), fontSize: 8, color: `#${muted}`, margin: [0, 3, 0, 0] },
    ],
  };
}

function headingRow(heading: Content, columns: number): TableCell[] {
  // The later keys win over the heading's own, so its paragraph margin is replaced here.
  const cell = { ...(heading as object), colSpan: columns, fillColor: `#${white}`, margin: [0, 5, 0, 5] } as TableCell;
  // A span over four columns needs three empty cells after it.
  return [cell, ...Array.from({ length: columns - 1 }, () => ({}))];
}

function tableLayout(signature: boolean): CustomTableLayout {
  return {
    hLineWidth: () => (signature ? 0 : 0.4),
    vLineWidth: () => 0,
    hLineColor: () => `#${line}`,
    paddingLeft: () => 7,
    paddingRight: () => 7,
    paddingTop: () => 4,
    paddingBottom: () => 4,
  };
}
