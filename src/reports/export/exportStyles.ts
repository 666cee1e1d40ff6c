import { formatDate } from '../../core/i18n/formats.ts';
import { tx } from '../../core/i18n/translate.ts';
import type { DocumentCell, TableBlock } from './documentBlocks.ts';

/** Hexadecimal RGB without the hash, as the document formats want it. */
export const DOCUMENT_PALETTE = {
  ink: '1F5752',
  text: '172B29',
  muted: '647572',
  line: 'D6E3E0',
  wash: 'EDF5F3',
  white: 'FFFFFF',
} as const;

export function documentStamp(now = new Date()): string {
  const moment = formatDate(now, {
    timeZone: 'Europe/Moscow',
    day: '2-digit',
    month: '2-digit',
    year: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
  });
  return `${tx('Сформировано')}: ${moment} · ${tx('МСК')}`;
}

/** Header cells and every second body row are filled; `row` counts over the whole table. */
export function cellFill(cell: DocumentCell, row: number): string {
  if (cell.header) return DOCUMENT_PALETTE.ink;
  return row % 2 === 1 ? DOCUMENT_PALETTE.wash : DOCUMENT_PALETTE.white;
}

const NUMBER_LIKE = /^[\d.,+\-\u2212\s%₽]+$/;

/** How much room each column wants, from the longest text in it. */
export function columnWeights(table: TableBlock): number[] {
  return Array.from({ length: table.columns }, (_, column) => {
    const cells = table.rows.map((row) => row[column]).filter((cell) => cell.colSpan === 1 && cell.text !== '');
    if (cells.length === 0) return 1;
    const longest = Math.max(...cells.map((cell) => cell.text.length));
    const body = cells.filter((cell) => !cell.header);
    const numeric = body.every((cell) => cell.numeric || NUMBER_LIKE.test(cell.text));
    return numeric ? clamp(3 * Math.sqrt(longest), 18) : clamp(5 * Math.sqrt(longest), 42);
  });
}

function clamp(weight: number, most: number): number {
  return Math.min(most, Math.max(6, weight));
}
