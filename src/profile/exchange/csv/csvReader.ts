/*
 * Turns a chosen file or a text into headings and records, refusing input that is too large,
 * wrongly encoded or uneven. readExchangeFile checks and decodes the file, then parseExchangeCsv
 * picks a separator, splits the text into rows and checks their shape. Failures are thrown as
 * errors with a Russian message for the user. Cells stay plain strings; their meaning is not
 * checked here.
 */
import { EXCHANGE_MAX_FILE_BYTES, EXCHANGE_MAX_RECORDS, type ParsedCsv } from './csvFields.ts';

/** In the order that settles a tie. */
const SEPARATORS = [';', ',', '\t'];

/**
 * The size is checked before the contents are loaded into memory.
 */
export async function readExchangeFile(file: File): Promise<ParsedCsv> {
  checkSize(file);
  if (!/\.[ct]sv$/i.test(file.name)) throw new Error('Выберите CSV или TSV в кодировке UTF-8.');
  return parseExchangeCsv(decode(await file.arrayBuffer()));
}

export function parseExchangeCsv(given: string): ParsedCsv {
  // Repeated for callers that pass text directly. The Blob gives the size in UTF-8 bytes, which
  // the string's length would not.
  checkSize(new Blob([given]));
  const text = given.replace(/^\uFEFF/, '');
  if (text.includes('\0')) throw new Error('Нужен текстовый CSV-файл.');

  const rows: string[][] = [];
  for (const row of splitRows(text, chooseSeparator(text))) {
    // Drops rows whose cells are all blank, including lines such as " ; ".
    if (row.some((cell) => cell.trim())) rows.push(row);
    // One row above the limit is the heading. Checking inside the loop stops the lazy splitter at
    // the first excess row.
    if (rows.length > EXCHANGE_MAX_RECORDS + 1) throw new Error('В одном файле допускается до 500 записей.');
  }

  const [first = [], ...records] = rows;
  const headers = first.map((cell) => cell.trim());
  // Blank headings are dropped and case is ignored, so the set comes out smaller for both faults:
  // "id;;name" gives 2 of 3, "id;ID" gives 1 of 2.
  const distinct = new Set(headers.filter(Boolean).map((header) => header.toLowerCase()));
  if (headers.length < 2 || distinct.size < headers.length) {
    throw new Error('Нужна строка с непустыми, разными названиями колонок.');
  }
  if (records.length === 0) throw new Error('В файле нет записей.');
  if (records.some((record) => record.length !== headers.length)) {
    throw new Error('Число колонок не совпадает с заголовком. Проверьте разделители.');
  }
  return { headers, records };
}

function checkSize({ size }: Blob): void {
  if (size > EXCHANGE_MAX_FILE_BYTES) throw new Error('Файл больше 2 МБ.');
}

/** `file.text()` would turn a Windows code page into question marks without a word. */
function decode(bytes: ArrayBuffer): string {
  try {
    // Without fatal, invalid bytes would become replacement characters instead of raising an
    // error.
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    throw new Error('Сохраните файл в кодировке UTF-8 и загрузите снова.');
  }
}

function chooseSeparator(text: string): string {
  // Quoted parts are removed first so that separators and line breaks inside them do not count:
  // id,name,"a;b;c" gives 3 parts by comma and 1 by semicolon.
  const [firstLine] = text.replace(/"[^"]*"/g, '').split(/[\r\n]/, 1);
  const count = (separator: string) => firstLine.split(separator).length;
  // The strict comparison keeps the earlier separator on a tie, so a line without any separator
  // yields ';'.
  return SEPARATORS.reduce((best, separator) => (count(separator) > count(best) ? separator : best));
}

function* splitRows(text: string, separator: string): Generator<string[]> {
  // The sticky flag makes the match start exactly at lastIndex. It may be empty, so exec cannot
  // return null here and the assertion below holds.
  const plainCell = new RegExp(`[^"\\r\\n${separator}]*`, 'y');
  let row: string[] = [];
  // Runs one step past the last character, which yields the final row without a line break and
  // gives "a;" its empty second cell. After a cell, at stands on the separator or line break, and
  // the loop's increment steps over it.
  for (let at = 0; at <= text.length; at++) {
    if (text[at] === '"') {
      const end = closingQuote(text, at);
      row.push(text.slice(at + 1, end).replaceAll('""', '"'));
      at = end + 1;
    } else {
      plainCell.lastIndex = at;
      row.push(plainCell.exec(text)![0]);
      at = plainCell.lastIndex;
    }
    if (text[at] === separator) continue;
    // Catches a quote inside an unquoted cell, as in 1/2", and text after a closing quote, even a
    // space.
    if (at < text.length && !'\r\n'.includes(text[at])) throw new Error('Некорректные кавычки в CSV.');
    // The LF of a CR LF makes an empty row, which is dropped like any other.
    yield row;
    row = [];
  }
}

function closingQuote(text: string, opening: number): number {
  let at = text.indexOf('"', opening + 1);
  // A doubled quote stands for one inside the cell, so the search resumes after the pair. In
  // "a""b" it meets index 2, sees its twin at 3, continues from 4 and returns 5.
  while (at !== -1 && text[at + 1] === '"') at = text.indexOf('"', at + 2);
  if (at === -1) throw new Error('В CSV не закрыты кавычки.');
  return at;
}
