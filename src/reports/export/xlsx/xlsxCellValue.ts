import { dateLocaleFor } from '../../../core/i18n/language.ts';
import { BOOK_CURRENCIES } from '../../../core/money/currencies.ts';
import type { DocumentCell } from '../documentBlocks.ts';

export interface XlsxCellValue {
  value: string | number | Date;
  /** The number format; texts have none. */
  format?: string;
}

const IDENTIFIER_COLUMN = /артикул|штрих|код|телефон|номер/i;
const IDENTIFIER_WORD = /(?:^|[^a-z])(?:id|sku|code|phone|barcode)(?![a-z])/i;
const AMOUNT_COLUMN = /кол|сумма|цена|остаток|доля|quantity|amount|price|balance|total|percent/i;
const WALL_CLOCK = /^(\d{4}-\d{2}-\d{2})(?:T([\d:.]+))?$/;
const CURRENCY = `(?:CN)?\\p{Sc}|руб\\.?|${BOOK_CURRENCIES.join('|')}`;
const NUMBER = new RegExp(
  `^([+-]?)(\\d{1,3}(?:[ \\u00A0\\u202F]\\d{3})+|\\d+)(?:[.,](\\d+))?\\s*(${CURRENCY}|%)?$`,
  'iu',
);
const CURRENCY_FIRST = new RegExp(`^([+-]?)(${CURRENCY})\\s*(?=\\d)(.*)$`, 'iu');
const GROUPING_COMMA = /,(?=\d{3}(?!\d))/g;

/** What a spreadsheet can calculate with becomes a number or a date; numbers that only name things stay text. */
export function xlsxCellValue(cell: DocumentCell, columnHeader: string): XlsxCellValue {
  const asText = { value: cell.text };
  if (cell.header || cell.type === 'text') return asText;
  if (IDENTIFIER_COLUMN.test(columnHeader) || IDENTIFIER_WORD.test(columnHeader)) return asText;
  return readDate(cell) ?? readNumber(cell, columnHeader) ?? asText;
}

/** The reports' Moscow time without a zone: stored as UTC, so that every machine shows the same clock. */
function readDate(cell: DocumentCell): XlsxCellValue | null {
  const parts = cell.type === 'date' ? cell.value?.match(WALL_CLOCK) : null;
  if (!parts) return null;
  const date = new Date(`${parts[1]}T${parts[2] ?? '00:00:00'}Z`);
  if (Number.isNaN(date.getTime())) return null;
  return { value: date, format: parts[2] ? 'dd.mm.yyyy hh:mm' : 'dd.mm.yyyy' };
}

/** «-$1,234.50» as «-1234.50 $»: a comma that groups thousands there begins the fraction here. */
function asInRussian(written: string): string {
  return written.replace(CURRENCY_FIRST, '$1$3 $2').replace(GROUPING_COMMA, '');
}

function readNumber(cell: DocumentCell, columnHeader: string): XlsxCellValue | null {
  const written = (cell.value ?? cell.text).trim().replace(/[\u2212\u2013]/g, '-');
  const parts = (dateLocaleFor() === 'en-US' ? asInRussian(written) : written).match(NUMBER);
  if (!parts) return null;
  const [, sign, grouped, fraction = '', unit = ''] = parts;
  const whole = grouped.replace(/\D/g, '');
  if (/^0\d/.test(whole) || whole.length + fraction.length > 15) return null;
  const isAmount = AMOUNT_COLUMN.test(columnHeader) || columnHeader.trim() === '№';
  if (!cell.numeric && cell.type !== 'number' && !isAmount) return null;

  const value = Number(`${sign}${whole}.${fraction || '0'}`);
  if (unit === '%') return { value: value / 100, format: '0.00%' };
  // Three decimals of a weight are shown too: the sheet says the same as the printed report.
  const format = fraction || unit ? `#,##0.${fraction.padEnd(2, '0').replace(/\d/g, '0')}` : '#,##0';
  return { value, format: unit ? `${format} "${unit}"` : format };
}
