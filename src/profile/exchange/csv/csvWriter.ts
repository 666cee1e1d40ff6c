import { type ExchangeCsvRow, type ExchangeEntity, exchangeFields, SERVICE_COLUMN } from './csvFields.ts';

/** What a spreadsheet would take for a formula, and the protective apostrophe itself. */
export const NEEDS_PROTECTION = /^(\s*[=+@-]|['\t\r\n])/;

/** Semicolons and a byte-order mark: that is what a Russian spreadsheet opens by a double click. */
export function buildCsvText(rows: readonly ExchangeCsvRow[], entity: ExchangeEntity): string {
  const fields = exchangeFields(entity);
  const lines = [
    [...fields, SERVICE_COLUMN],
    ...rows.map((row) => [...fields.map((field) => cellOf(row[field])), '1']),
  ];
  return `\uFEFF${lines.map((cells) => `${cells.join(';')}\r\n`).join('')}`;
}

function cellOf(value: ExchangeCsvRow[keyof ExchangeCsvRow]): string {
  const text = typeof value === 'number' ? String(Number(value.toFixed(6))) : (value ?? '');
  // The reader trims: of blanks alone only the apostrophe would come back.
  const isProtected = text.trim() !== '' && NEEDS_PROTECTION.test(text);
  return `"${isProtected ? "'" : ''}${text.replaceAll('"', '""')}"`;
}
