/*
 * Builds a Word document from the blocks, in their order, as a single section with one page
 * orientation. Column widths and the letter scale are worked out for all tables beforehand, and
 * each table then takes its own fit. The library is loaded on the first call and handed down to
 * the helpers, which is why nearly all of them take `docx`. Measures are in twentieths of a point
 * unless a helper or the format says otherwise.
 */
import type { IBorderOptions, ISectionOptions, Paragraph, Table } from 'docx';
import { APP_WEB_HOST } from '../../core/appIdentity.ts';
import { appDisplayName } from '../html/pieces.ts';
import { type ColumnFit, fitTables } from './columnWidths.ts';
import {
  type DocumentBlock,
  type DocumentCell,
  type DocumentPicture,
  documentFile,
  type GeneratedDocumentFile,
  needsLandscape,
  type TableBlock,
  type TextBlock,
} from './documentBlocks.ts';
import { cellFill, DOCUMENT_PALETTE, documentStamp } from './exportStyles.ts';
import { keepFigures } from './plainText.ts';

const MIME_TYPE = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document';
const FOOTER_STYLE = 'DorozFooter';
/**
 * In characters. A row moves to the next page as a whole while all its cells are shorter than
 * this; one longer cell lets the row break across pages.
 */
const UNBREAKABLE_CELL = 600;
/** Between the margins of the page. */
const TEXT_WIDTH = { portrait: 10_106, landscape: 15_038 };
/** Of a letter in a table, with room to spare. */
const LETTER_WIDTH = 124;
/**
 * The left and right margin of a cell together. `roomFor` takes it off before the widths are
 * fitted and `wordTable` adds it again, so both have to use the same number.
 */
const CELL_SIDES = 200;
const { ink, text: textColor, muted, line, white } = DOCUMENT_PALETTE;

/**
 * The import at the top brings types only and leaves nothing at run time; this is the type of the
 * module that `writeDocxDocument` loads.
 */
type Docx = typeof import('docx');

/** The format counts text in half-points; spacing and page measures in twentieths of a point. */
const halfPoints = (points: number) => points * 2;
const twentieths = (points: number) => points * 20;

export async function writeDocxDocument(
  title: string,
  blocks: DocumentBlock[],
  storedContent: string,
): Promise<GeneratedDocumentFile> {
  const docx = await import('docx');
  const body: (Paragraph | Table)[] = [
    plainParagraph(docx, title, { size: halfPoints(20), bold: true }, 7),
    plainParagraph(docx, documentStamp(), { size: halfPoints(9) }, 7),
  ];
  // Keyed by the block object itself, so the loop has to look up the same objects. The `!` below
  // relies on an entry for every table.
  const fits = fitTables(blocks, roomFor, LETTER_WIDTH);
  for (const [index, block] of blocks.entries()) {
    if (block.kind === 'table') body.push(wordTable(docx, block, fits.get(block)!), gapAfterTable(docx));
    else if (block.kind === 'text') body.push(textParagraph(docx, block, blocks[index + 1]?.kind === 'table'));
    else if (block.picture) body.push(pictureParagraph(docx, block.alt, block.picture));
  }

  const document = new docx.Document({
    creator: appDisplayName(),
    title,
    styles: {
      default: { document: { run: { font: 'Arial', size: halfPoints(11), color: textColor } } },
      paragraphStyles: [
        {
          id: FOOTER_STYLE,
          name: 'Doroz Footer',
          run: { font: 'Arial', size: halfPoints(9), color: muted },
        },
      ],
    },
    sections: [{ ...pageSetup(docx, needsLandscape(blocks)), children: body }],
  });
  return documentFile(await docx.Packer.toBlob(document), title, 'docx', MIME_TYPE, storedContent);
}

/**
 * Width and height are those of a portrait page in both cases: the library swaps them itself for
 * landscape. The side margins of 900 are what `TEXT_WIDTH` leaves out: 11906 − 1800 = 10106, and
 * 16838 − 1800 = 15038. A change here has to be made there too.
 */
function pageSetup(docx: Docx, landscape: boolean): Omit<ISectionOptions, 'children'> {
  const name = new docx.TextRun({
    text: `${appDisplayName()}  ·  ${APP_WEB_HOST}`,
    bold: true,
    color: ink,
    size: halfPoints(10),
  });
  const pages = new docx.TextRun({
    children: [docx.PageNumber.CURRENT, ' / ', docx.PageNumber.TOTAL_PAGES],
    size: halfPoints(9),
    color: muted,
  });
  // Border sizes count in eighths of a point, so 6 is a line of 0.75 points.
  const rule = { style: docx.BorderStyle.SINGLE, size: 6, color: line, space: 8 };
  return {
    properties: {
      page: {
        size: {
          width: 11906,
          height: 16838,
          orientation: landscape ? docx.PageOrientation.LANDSCAPE : docx.PageOrientation.PORTRAIT,
        },
        margin: { top: 1100, bottom: 1000, left: 900, right: 900, header: 480 },
      },
    },
    headers: {
      default: new docx.Header({ children: [new docx.Paragraph({ children: [name], border: { bottom: rule } })] }),
    },
    footers: {
      default: new docx.Footer({
        children: [new docx.Paragraph({ style: FOOTER_STYLE, alignment: docx.AlignmentType.RIGHT, children: [pages] })],
      }),
    },
  };
}

/**
 * Word joins two tables that follow each other directly, so a paragraph has to stand between them.
 * The exact line height keeps it at 5 points.
 */
const gapAfterTable = (docx: Docx): Paragraph =>
  new docx.Paragraph({ spacing: { line: twentieths(5), lineRule: docx.LineRuleType.EXACT } });

function plainParagraph(docx: Docx, text: string, run: { size: number; bold?: boolean }, after: number): Paragraph {
  return new docx.Paragraph({ spacing: { after: twentieths(after) }, children: [new docx.TextRun({ text, ...run })] });
}

/**
 * A heading, or any text right above a table, stays on the page of what follows it. A run that is
 * exactly `\n` becomes a line break; other text goes through `keepFigures`.
 */
function textParagraph(docx: Docx, block: TextBlock, aboveTable: boolean): Paragraph {
  const heading = block.level > 0;
  return new docx.Paragraph({
    keepNext: heading || aboveTable,
    spacing: { before: heading || aboveTable ? twentieths(10) : 0, after: twentieths(6) },
    children: block.runs.map(
      (run) =>
        new docx.TextRun({
          ...(run.text === '\n' ? { break: 1 } : { text: keepFigures(run.text) }),
          bold: heading || run.bold,
          italics: run.italics,
          size: halfPoints(heading ? 13 : 11),
          color: heading ? ink : textColor,
        }),
    ),
  });
}

function pictureParagraph(docx: Docx, alt: string, picture: DocumentPicture): Paragraph {
  const { dataUrl, kind, width, height } = picture;
  // Pictures are only made smaller, with their proportions kept: 1160 × 400 gets the scale 0.5 and
  // becomes 580 × 200.
  const scale = Math.min(1, 580 / width, 400 / height);
  // The data is what follows the comma of the data URL. `atob` gives a string with one character
  // for each byte, which is then copied into the array.
  const image = new docx.ImageRun({
    type: kind,
    data: Uint8Array.from(atob(dataUrl.slice(dataUrl.indexOf(',') + 1)), (byte) => byte.charCodeAt(0)),
    transformation: { width: width * scale, height: height * scale },
    altText: { name: alt, title: alt, description: alt },
  });
  return new docx.Paragraph({ children: [image] });
}

function roomFor(table: TableBlock): number {
  const textWidth = needsLandscape([table]) ? TEXT_WIDTH.landscape : TEXT_WIDTH.portrait;
  // A portrait table of 5 columns keeps 10106 − 5 × 200 = 9106 for its text.
  return textWidth - CELL_SIDES * table.columns;
}

function wordTable(docx: Docx, table: TableBlock, { widths, scale }: ColumnFit): Table {
  const rule: IBorderOptions = { style: docx.BorderStyle.SINGLE, size: 3, color: line };
  const none: IBorderOptions = { style: docx.BorderStyle.NONE, size: 0, color: line };
  // An empty signature cell is the gap between two places and gets an ordinary empty paragraph,
  // without a line.
  const cellContent = (cell: DocumentCell) =>
    table.signature && cell.text ? signaturePlace(docx, cell) : [cellParagraph(docx, cell, scale)];
  return new docx.Table({
    width: { size: 100, type: docx.WidthType.PERCENTAGE },
    columnWidths: widths.map((width) => Math.round(width + CELL_SIDES)),
    borders: { top: rule, bottom: rule, insideHorizontal: rule, left: none, right: none, insideVertical: none },
    rows: table.rows.map(
      (row, index) =>
        new docx.TableRow({
          tableHeader: index < table.headerRows || undefined,
          cantSplit: row.every((cell) => cell.text.length < UNBREAKABLE_CELL),
          children: row.filter((cell) => !cell.covered).map((cell) => wordCell(docx, cell, index, cellContent(cell))),
        }),
    ),
  });
}

function wordCell(docx: Docx, cell: DocumentCell, row: number, children: Paragraph[]) {
  return new docx.TableCell({
    columnSpan: cell.colSpan,
    rowSpan: cell.rowSpan,
    shading: { type: docx.ShadingType.CLEAR, color: 'auto', fill: cellFill(cell, row) },
    margins: { top: 90, bottom: 90, left: CELL_SIDES / 2, right: CELL_SIDES / 2 },
    children,
  });
}

function cellParagraph(docx: Docx, cell: DocumentCell, scale = 1): Paragraph {
  // The first line has no break and each later one starts with it, so `a\nb` gives two runs. Empty
  // text still gives one run, and the cell gets the paragraph that Word requires.
  const runs = keepFigures(cell.text)
    .split('\n')
    .map(
      (text, index) =>
        new docx.TextRun({
          text,
          break: index > 0 ? 1 : undefined,
          bold: cell.header,
          size: Math.round(halfPoints(10) * scale),
          color: cell.header ? white : textColor,
        }),
    );
  return new docx.Paragraph({
    alignment: cell.numeric ? docx.AlignmentType.RIGHT : docx.AlignmentType.LEFT,
    children: runs,
  });
}

/** Who signs, the line to sign on, and what belongs on it. */
function signaturePlace(docx: Docx, cell: DocumentCell): Paragraph[] {
  // With `Role\nname\ndate`, the role stands above the line and `name\ndate` below it. The line
  // itself is the bottom border of an empty paragraph.
  const [role, ...hint] = cell.text.split('\n');
  const rule = { style: docx.BorderStyle.SINGLE, size: 4, color: muted, space: 1 };
  return [
    cellParagraph(docx, { ...cell, text: role }),
    new docx.Paragraph({ spacing: { before: twentieths(14) }, border: { bottom: rule } }),
    cellParagraph(docx, { ...cell, text: hint.join('\n') }),
  ];
}
