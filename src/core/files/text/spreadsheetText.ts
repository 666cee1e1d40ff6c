import { read, set_cptable, utils, type WorkBook } from '@e965/xlsx';
import * as codePages from '@e965/xlsx/dist/cpexcel.full.mjs';
import { htmlToPlainText } from './htmlToPlainText.ts';
import { readPlainText } from './readPlainText.ts';
import { refuseSwollenArchive } from './swollenArchive.ts';

const SHEETS_READ = 6;
/** More rows than this never fit into the text that is kept. */
const ROWS_READ = 8000;
const DAY = 'dd"."mm"."yyyy';
const OPTIONS = { sheets: [...Array(SHEETS_READ).keys()], sheetRows: ROWS_READ, dateNF: DAY, cellFormula: false };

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
  if (/<table|<html/.test(text)) return htmlToPlainText(text);
  // The reader would take any bytes for a sheet.
  if (/[\0-\x08]/.test(text)) throw new Error('The file is no workbook');
  return textOf(read(text, { ...OPTIONS, type: 'string', raw: true }));
}

function textOf({ SheetNames: names, Sheets: sheets }: WorkBook): string {
  const parts = names.slice(0, SHEETS_READ).flatMap((name) => {
    const csv = sheets[name] ? utils.sheet_to_csv(sheets[name], { blankrows: false }) : '';
    if (!csv.trim()) return [];
    return names.length > 1 ? `Лист «${name}»\n${csv}` : csv;
  });
  return parts.join('\n\n').trim();
}
