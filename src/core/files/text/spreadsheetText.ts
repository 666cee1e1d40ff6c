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

/** A cell that shows "1,200" holds 1200. Percents and codes such as "007" stay as they look. */
function showNumbersPlain(sheet: WorkSheet): WorkSheet {
  for (const [address, cell] of Object.entries(sheet) as [string, CellObject][]) {
    if (address.startsWith('!') || cell.t !== 'n') continue;
    const format = String(cell.z ?? '');
    // The reader shows no day whose format has plain dots in it.
    if (SSF.is_date(format)) cell.w ??= SSF.format(DAY, cell.v);
    else if (!/%|^0{2,}$/.test(format)) cell.w = String(Number(Number(cell.v).toPrecision(15)));
  }
  return sheet;
}

function textOf({ SheetNames: names, Sheets: sheets }: WorkBook): string {
  const parts = names.slice(0, SHEETS_READ).flatMap((name) => {
    const csv = sheets[name] ? utils.sheet_to_csv(showNumbersPlain(sheets[name]), { blankrows: false }) : '';
    if (!csv.trim()) return [];
    return names.length > 1 ? `Лист «${name}»\n${csv}` : csv;
  });
  return parts.join('\n\n').trim();
}
