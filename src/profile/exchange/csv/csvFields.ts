/*
 * Defines the vocabulary of the CSV exchange: the limits, the fields of each entity, their labels,
 * and the headings and words recognised in foreign files. The field lists are the root, and the
 * field, row and mapping types are derived from them, so adding a field makes the compiler demand
 * its label and aliases. autoMapExchangeColumns applies the aliases to the headings of a parsed
 * file to propose a mapping.
 */
import type { TaskPriority, TaskStatus } from '../../../core/tasks/taskVocabulary.ts';

/**
 * Counted in bytes, 2,097,152 in all, so Cyrillic text in UTF-8 reaches it at about half as many
 * characters.
 */
export const EXCHANGE_MAX_FILE_BYTES = 2 * 1024 * 1024;
/**
 * The heading row is not included: the reader accepts 501 rows in total.
 */
export const EXCHANGE_MAX_RECORDS = 500;
/** Its "1" marks a row that we wrote: only there is a leading apostrophe ours to remove. */
export const SERVICE_COLUMN = '_doroz_csv';

export type ExchangeEntity = 'tasks' | 'assets';

/**
 * The order here is the order in which the preview lists changed fields.
 */
const FIELDS = {
  tasks: ['external_id', 'title', 'description', 'status', 'priority', 'due_date'],
  assets: ['external_id', 'name', 'description', 'unit', 'quantity'],
} as const;

export type ExchangeField = (typeof FIELDS)[ExchangeEntity][number];
/**
 * Covers the fields of both entities, all optional, so the type alone does not stop a task row
 * from carrying a quantity.
 */
export type ExchangeCsvRow = { [Field in ExchangeField]?: string | number | null };
/** The heading that feeds each field; empty when the field is not loaded. */
export type ColumnMapping = { [Field in ExchangeField]?: string };

/**
 * parseExchangeCsv returns trimmed, distinct headings and records of the same length as the
 * headings, so a heading's index is valid in each record.
 */
export interface ParsedCsv {
  headers: string[];
  records: string[][];
}

export const exchangeFields = (entity: ExchangeEntity): readonly ExchangeField[] => FIELDS[entity];

/**
 * Needs no entity, because title occurs only in tasks and name only in assets.
 */
export const isRequiredField = (field: ExchangeField): boolean => ['external_id', 'title', 'name'].includes(field);

export const EXCHANGE_FIELD_LABELS: Record<ExchangeField, string> = {
  external_id: 'Внешний ID',
  title: 'Название',
  name: 'Название',
  description: 'Описание',
  status: 'Статус',
  priority: 'Приоритет',
  due_date: 'Срок (ISO 8601)',
  unit: 'Единица измерения',
  quantity: 'Остаток',
};

/**
 * Write aliases in lower case: a heading is trimmed and lower-cased before the lookup, so an alias
 * with a capital would not match. 'название' may stand under both title and name because one
 * entity is mapped at a time.
 */
const EXCHANGE_HEADER_ALIASES: Record<ExchangeField, string[]> = {
  external_id: ['external_id', 'id', 'внешний id', 'код', 'ссылка', 'xml_id', 'идентификатор'],
  title: ['title', 'название', 'наименование', 'название задачи'],
  name: ['name', 'название', 'наименование', 'номенклатура'],
  description: ['description', 'описание', 'комментарий'],
  status: ['status', 'статус'],
  priority: ['priority', 'приоритет'],
  due_date: ['due_date', 'deadline', 'срок', 'крайний срок', 'срок (iso 8601)'],
  unit: ['unit', 'единица измерения', 'единица', 'ед.'],
  quantity: ['quantity', 'остаток', 'количество'],
};

/** The digits are the codes of Bitrix24. */
export const EXCHANGE_STATUS_WORDS: Record<Exclude<TaskStatus, 'awaiting_confirm'>, string[]> = {
  todo: ['todo', 'не в работе', 'ждёт выполнения', '1', '2'],
  in_progress: ['in_progress', 'в работе', 'выполняется', '3'],
  review: ['review', 'ждёт подтверждения', 'ожидает контроля', '4'],
  done: ['done', 'выполнено', 'завершена', '5'],
  blocked: ['blocked', 'заблокировано', 'отложена', '6'],
};

export const EXCHANGE_PRIORITY_WORDS: Record<TaskPriority, string[]> = {
  low: ['low', 'низкий', '0'],
  normal: ['normal', 'обычный', 'средний', '1'],
  high: ['high', 'высокий', '2'],
  critical: ['critical', 'критический'],
};

/** A field that several headings could feed is left to the user. */
export function autoMapExchangeColumns(headers: readonly string[], entity: ExchangeEntity): ColumnMapping {
  return Object.fromEntries(
    exchangeFields(entity).map((field) => {
      // With both "Название" and "Наименование" in a file, two headings match and the field gets
      // '', the same as with no match.
      const matching = headers.filter((header) => EXCHANGE_HEADER_ALIASES[field].includes(header.trim().toLowerCase()));
      // Returns the heading as it is spelled in the file, not in lower case, so it can be found
      // again among the headers.
      return [field, matching.length === 1 ? matching[0] : ''];
    }),
  );
}
