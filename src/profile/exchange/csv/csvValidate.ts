/*
 * Turns the parsed records of a CSV file into typed rows ready to be sent, or throws the first
 * fault it meets. The mapping as a whole is checked first, then each record passes from cell
 * lookup through a length check to a reader for its field. Faults inside a record travel as
 * `RecordFault`, which gains its line number in one place; other exceptions pass through
 * unchanged.
 */
import {
  type ColumnMapping,
  EXCHANGE_FIELD_LABELS,
  EXCHANGE_PRIORITY_WORDS,
  EXCHANGE_STATUS_WORDS,
  type ExchangeCsvRow,
  type ExchangeEntity,
  type ExchangeField,
  exchangeFields,
  isRequiredField,
  type ParsedCsv,
  SERVICE_COLUMN,
} from './csvFields.ts';
import { NEEDS_PROTECTION } from './csvWriter.ts';

/**
 * Fields not named here are limited to 500 characters, the default applied where the cell is read.
 */
const LENGTH_LIMITS: { [Field in ExchangeField]?: number } = { description: 10_000, external_id: 200 };
const DUE_DATE = /^(\d{4}-\d\d-\d\d)(T([01]\d|2[0-3]):[0-5]\d:[0-5]\d(\.\d{1,6})?(Z|[+-]\d\d:\d\d))?$/;

/** Says what is wrong in a record; the line is put before it. */
class RecordFault extends Error {}

/** The mapped fields of every record, or the first error with its line. */
export function validateExchangeRows(
  file: ParsedCsv,
  mapping: ColumnMapping,
  entity: ExchangeEntity,
): ExchangeCsvRow[] {
  const fields = exchangeFields(entity).filter((field) => mapping[field]);
  if (exchangeFields(entity).some((field) => isRequiredField(field) && !mapping[field])) {
    throw new Error('Сопоставьте внешний ID и название.');
  }
  // Two fields on one heading shrink the set: three fields over two headings give 2 < 3 and are
  // refused.
  if (new Set(fields.map((field) => mapping[field])).size < fields.length) {
    throw new Error('Для каждого поля нужна отдельная колонка.');
  }

  const seen = new Set<unknown>();
  return file.records.map((record, index) => {
    try {
      // Without the service column `indexOf` gives -1, the cell is undefined, and the record
      // counts as foreign.
      const isOurs = record[file.headers.indexOf(SERVICE_COLUMN)] === '1';
      const row: ExchangeCsvRow = Object.fromEntries(
        fields.map((field) => {
          const cell = readCell(file.headers, record, mapping[field]!);
          // Our own texts are as long as they are.
          if (!isOurs && cell.length > (LENGTH_LIMITS[field] ?? 500))
            throw new RecordFault('слишком длинное значение.');
          return [field, readValue(field, isOurs ? withoutProtection(cell) : cell)];
        }),
      );
      if (seen.has(row.external_id)) throw new RecordFault('внешний ID повторяется.');
      seen.add(row.external_id);
      return row;
    } catch (fault) {
      throw fault instanceof RecordFault ? new Error(`Строка ${index + 2}: ${fault.message}`) : fault;
    }
  });
}

function readCell(headers: string[], record: string[], heading: string): string {
  if (!headers.includes(heading)) throw new RecordFault('колонка не найдена.');
  return record[headers.indexOf(heading)].trim();
}

/**
 * Undoes the writer's apostrophe only where the writer would have put one: `'=5` becomes `=5`,
 * while `'abc` stays as it is.
 */
const withoutProtection = (cell: string): string =>
  cell.startsWith("'") && NEEDS_PROTECTION.test(cell.slice(1)) ? cell.slice(1) : cell;

function readValue(field: ExchangeField, text: string): string | number | null {
  if (isRequiredField(field) && !text) throw new RecordFault('ID и название обязательны.');
  if (field === 'quantity') return readQuantity(text);
  // 1C has an empty date of its own.
  if (field === 'due_date') return text && !text.startsWith('0001-01-01') ? readDueDate(text) : null;
  if (field !== 'status' && field !== 'priority') return text;

  const words = field === 'status' ? EXCHANGE_STATUS_WORDS : EXCHANGE_PRIORITY_WORDS;
  // Only the cell is lower-cased, so the accepted words have to be in lower case to match.
  const code = Object.entries(words).find(([, accepted]) => accepted.includes(text.toLowerCase()))?.[0];
  if (!code) throw new RecordFault(`неизвестное значение поля «${EXCHANGE_FIELD_LABELS[field]}».`);
  return code;
}

function readQuantity(text: string): number {
  if (!/^\d+([.,]\d{1,6})?$/.test(text)) {
    throw new RecordFault('остаток должен быть неотрицательным числом, до 6 знаков после запятой.');
  }
  // A decimal comma is read as a point: `3,5` gives 3.5. Empty text has already failed the
  // pattern.
  const quantity = Number(text.replace(',', '.'));
  if (quantity > 1e12) throw new RecordFault('слишком большой остаток.');
  return quantity;
}

function readDueDate(text: string): string {
  const [, day, time] = text.match(DUE_DATE) ?? [];
  if (!day || Number.isNaN(Date.parse(text))) {
    throw new RecordFault('срок нужен в формате YYYY-MM-DD или ISO 8601 с часовым поясом.');
  }
  // `Date` takes the 30th of February for a day in March.
  if (!new Date(day).toISOString().startsWith(day)) throw new RecordFault('несуществующая дата.');
  // A bare day gets 18:00 at +03:00, while a text with its own time and zone is kept as written.
  return time ? text : `${day}T18:00:00+03:00`;
}
