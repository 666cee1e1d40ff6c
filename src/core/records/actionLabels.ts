/*
 * Turns stored codes into the words that a person reads. A field's value first passes the checks
 * for empty values, images, objects, booleans and dates, and only what is left is looked up as a
 * code. The field's name picks the tables to search, and a field without tables of its own is
 * searched in the common list. A code that no table names goes to `tx` as it stands. Action types
 * have a lookup of their own with the same fallback.
 */
import { FILE_KIND_LABELS } from '../files/fileKindLabels.ts';
import { tx } from '../i18n/translate.ts';
import {
  PROBLEM_SEVERITY_LABELS,
  PROBLEM_STATUS_LABELS,
  TASK_PRIORITY_LABELS,
  TASK_STATUS_LABELS,
} from '../tasks/taskVocabulary.ts';
import { formatSpokenDue } from '../time/dueDates.ts';
import { ASSET_STATUS_LABELS, ASSET_TYPE_LABELS, INVENTORY_EVENT_LABELS } from '../warehouse/stockVocabulary.ts';
import { ACTION_TYPE_LABELS } from './actionTypes.ts';

type Labels = Record<string, string>;

/**
 * `Object.hasOwn` keeps inherited names such as "toString" from being taken for labels.
 */
export const actionTypeLabel = (type: string): string =>
  tx(Object.hasOwn(ACTION_TYPE_LABELS, type) ? ACTION_TYPE_LABELS[type] : type);

export type Confidence = 'VERIFIED' | 'HIGH' | 'MEDIUM' | 'LOW' | 'SPECULATIVE';

export const CONFIDENCE_LABELS: Record<Confidence, string> = {
  VERIFIED: 'Подтверждено',
  HIGH: 'Высокая',
  MEDIUM: 'Средняя',
  LOW: 'Низкая',
  SPECULATIVE: 'Предположительно',
};

/** The tone of each confidence's text. */
export const CONFIDENCE_CLASSES: Record<Confidence, 'success' | 'accent' | 'warning' | 'error'> = {
  VERIFIED: 'success',
  HIGH: 'accent',
  MEDIUM: 'warning',
  LOW: 'warning',
  SPECULATIVE: 'error',
};

const MEMORY_KIND_LABELS: Labels = {
  note: 'Заметка',
  observation: 'Наблюдение',
  decision: 'Решение',
  event: 'Событие',
  location: 'Местоположение',
  state: 'Состояние',
  transfer: 'Передача',
};

const ENTITY_TYPE_LABELS: Labels = { task: 'Задача', problem: 'Проблема', asset: 'Ресурс' };

/**
 * Where two of these tables share a code, the earlier one gives the label, so the order matters.
 */
const STATUS_TABLES: Labels[] = [ASSET_STATUS_LABELS, TASK_STATUS_LABELS, PROBLEM_STATUS_LABELS];

/** Which tables name a field's codes, the first hit counts. */
const FIELD_TABLES: Record<string, Labels[]> = {
  event_type: [INVENTORY_EVENT_LABELS, MEMORY_KIND_LABELS],
  category: [ASSET_TYPE_LABELS],
  status: STATUS_TABLES,
  proposed_status: STATUS_TABLES,
  entity_type: [ENTITY_TYPE_LABELS],
  priority: [TASK_PRIORITY_LABELS],
  severity: [PROBLEM_SEVERITY_LABELS],
  format: [FILE_KIND_LABELS],
};

const ALL_TABLES: Labels[] = [
  INVENTORY_EVENT_LABELS,
  MEMORY_KIND_LABELS,
  ASSET_STATUS_LABELS,
  ASSET_TYPE_LABELS,
  TASK_STATUS_LABELS,
  TASK_PRIORITY_LABELS,
  PROBLEM_SEVERITY_LABELS,
  FILE_KIND_LABELS,
];

/** "create task" and "create-task" are CREATE_TASK. */
export const normalizeActionType = (text: string | null | undefined): string =>
  String(text ?? '')
    .trim()
    .toUpperCase()
    .replace(/[\s-]+/g, '_');

/** Dates stand in several fields, also in those of later tools. */
const ISO_DATE = /^\d{4}-\d{2}-\d{2}(?:[T ]\d{2}:\d{2}\S*)?$/;

/** The value of an action's field as its card shows it. */
export function formatDraftFieldValue(field: string, value: unknown): string {
  // The comparison is strict on purpose of the values that are merely falsy: 0 goes on to the text
  // below, and false becomes «Нет».
  if (value === null || value === undefined || value === '') return '—';
  // This stands before the general steps, which would print the address itself.
  if (field === 'image_url') return tx('Готово к просмотру');
  if (typeof value === 'object') return tx('Указано');
  if (typeof value === 'boolean') return tx(value ? 'Да' : 'Нет');

  const text = String(value);
  // The pattern covers the whole value, so a sentence that merely contains a date goes on to the
  // tables. If no spoken form comes back, the raw text is shown.
  if (ISO_DATE.test(text)) return formatSpokenDue(text) || text;
  const tables = Object.hasOwn(FIELD_TABLES, field) ? FIELD_TABLES[field] : ALL_TABLES;
  return tx(tables.find((labels) => Object.hasOwn(labels, text))?.[text] ?? text);
}
