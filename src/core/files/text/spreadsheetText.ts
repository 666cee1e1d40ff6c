import { type CellObject, read, SSF, set_cptable, utils, type WorkBook, type WorkSheet } from '@e965/xlsx';
import * as codePages from '@e965/xlsx/dist/cpexcel.full.mjs';
import { htmlToPlainText } from './htmlToPlainText.ts';
import { readPlainText } from './readPlainText.ts';
import { refuseSwollenArchive } from './swollenArchive.ts';

const SHEETS_READ = 6;
/** More rows than this never fit into the text that is kept. */
const ROWS_READ = 8000;
const DAY = 'dd"."mm"."yyyy';
const OPTIONS = {
  sheets: [...Array(SHEETS_READ).keys()],
  sheetRows: ROWS_READ,
  dateNF: DAY,
  cellFormula: false,
  cellNF: true,
};

/** The first two bytes of a zip archive (XLSX) and of a compound file (XLS). */
const ZIP = '80,75';
const COMPOUND = '208,207';

// Files of Excel 95 don't say their encoding.
set_cptable(codePages);

/** The first sheets of a workbook as CSV. */
export async function extractSpreadsheetText(file: Blob): Promise<string> {
  const bytes = await file.arrayBuffer();
  const signature = new Uint8Array(bytes.slice(0, 2)).join();
  if (signature === ZIP) await refuseSwollenArchive(bytes);
  if (signature === ZIP || signature === COMPOUND) return textOf(read(bytes, { ...OPTIONS, codepage: 1251 }));

  // Accounting programs export web pages and plain text under the same name.
  const text = await readPlainText(file);
  // A workbook in XML has a <Table>.
  if (/<(?:html|HTML|table|TABLE)\b/.test(text)) return htmlToPlainText(text);
  // The reader would take any bytes for a sheet.
  if (/[\0-\x08]/.test(text)) throw new Error('The file is no workbook');
  return textOf(read(text, { ...OPTIONS, type: 'string', raw: true }));
}

/** A cell that shows "1,200 кг" holds 1200 and a unit. Percents and codes such as "007" stay as they look. */
function numberText({ v: value, w: look, z }: CellObject): string {
  const format = String(z ?? '');
  // The reader shows no day whose format has plain dots in it.
  if (SSF.is_date(format)) return look ?? SSF.format(DAY, value);
  if (/%|^0{2,}$/.test(format)) return look ?? String(value);
  const [, unit = ''] = look?.match(/\d( ?[а-яё₽€$][^\d]*\d?)$/i) ?? [];
  return `${Number(Number(value).toPrecision(15))}${unit.trimEnd()}`;
}

/** Quotes keep apart what was written and what was counted: the text "1.200" may mean either 1200 or 1.2. */
const NEEDS_QUOTES = /[",;\t\r\n]|^\d+\.\d/;

function fieldText(cell: CellObject): string {
  if (cell.t === 'n') return numberText(cell);
  const text = utils.format_cell(cell);
  return NEEDS_QUOTES.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}

function csvOf(sheet: WorkSheet): string {
  const rows: string[][] = [];
  for (const [address, cell] of Object.entries(sheet)) {
    if (address.startsWith('!')) continue;
    const { r, c } = utils.decode_cell(address);
    rows[r] ??= [];
    rows[r][c] = fieldText(cell);
  }
  for (const { s: first, e: last } of sheet['!merges'] ?? []) {
    // Only the first cell holds the value. Rows with nothing of their own are no more than a tall title.
    for (let r = first.r + 1; r <= last.r && r < rows.length; r += 1) {
      if (rows[r]) rows[r][first.c] = rows[first.r]?.[first.c] ?? '';
    }
  }
  return rows
    .filter((fields) => fields.some(Boolean))
    .map((fields) => fields.join(','))
    .join('\n');
}

function textOf({ SheetNames: names, Sheets: sheets }: WorkBook): string {
  const parts = names.slice(0, SHEETS_READ).flatMap((name) => {
    const csv = sheets[name] ? csvOf(sheets[name]) : '';
    if (!csv.trim()) return [];
    return names.length > 1 ? `Лист «${name}»\n${csv}` : csv;
  });
  return parts.join('\n\n').trim();
}
