import { formatDate, MOSCOW_MOMENT } from '../../core/i18n/formats.ts';
import { tx } from '../../core/i18n/translate.ts';
import { currentTime } from '../../core/time/currentTime.ts';
import type { DocumentCell } from './documentBlocks.ts';

/** Hexadecimal RGB without the hash, as the document formats want it. */
export const DOCUMENT_PALETTE = {
  ink: '1F5752',
  text: '172B29',
  muted: '647572',
  line: 'D6E3E0',
  wash: 'EDF5F3',
  white: 'FFFFFF',
} as const;

export function documentStamp(): string {
  return `${tx('Сформировано')}: ${formatDate(currentTime(), MOSCOW_MOMENT)} · ${tx('МСК')}`;
}

/** Header cells and every second body row are filled; `row` counts over the whole table. */
export function cellFill(cell: DocumentCell, row: number): string {
  if (cell.header) return DOCUMENT_PALETTE.ink;
  return row % 2 === 1 ? DOCUMENT_PALETTE.wash : DOCUMENT_PALETTE.white;
}
