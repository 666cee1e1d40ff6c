import { FILE_KIND_LABELS } from '../files/fileKindLabels.ts';
import { tx } from '../i18n/translate.ts';
import {
  PROBLEM_SEVERITY_LABELS,
  PROBLEM_STATUS_LABELS,
  TASK_PRIORITY_LABELS,
  TASK_STATUS_LABELS,
} from '../tasks/taskVocabulary.ts';
import { ASSET_STATUS_LABELS, ASSET_TYPE_LABELS, INVENTORY_EVENT_LABELS } from '../warehouse/stockVocabulary.ts';

type Labels = Record<string, string>;

/** What the assistant can propose, as its cards call it. */
export const ACTION_TYPE_LABELS = {
  PAY_DEBT: 'Выплата долга',
  TRANSFER_MONEY: 'Перевод между счетами',
  REMEMBER_FACT: 'Запомнить заметку',
  FORGET_FACT: 'Удалить заметку',
  QUERY_WORKSPACE: 'Проверить данные',
  ADD_TASK_COMMENT: 'Добавить комментарий',
  UPDATE_TASK_ASSIGNEES: 'Изменить исполнителей',
  UPDATE_TASK_RESOURCES: 'Изменить состав задачи',
  UPDATE_TEAM_ACCESS: 'Изменить доступ участника',
  CREATE_TASK_DRAFT: 'Создать задачу',
  UPDATE_TASK_DRAFT: 'Изменить задачу',
  PROPOSE_STATUS_CHANGE: 'Изменить статус',
  CREATE_MEMORY_DRAFT: 'Записать в память',
  UPDATE_MEMORY_DRAFT: 'Изменить запись памяти',
  CREATE_INVENTORY_EVENT_DRAFT: 'Инвентарное событие',
  UPDATE_INVENTORY_EVENT_DRAFT: 'Изменить операцию',
  DELETE_INVENTORY_EVENT_DRAFT: 'Отменить операцию',
  CREATE_ASSET_DRAFT: 'Зарегистрировать актив',
  CREATE_ASSET_SECTION_DRAFT: 'Создать раздел',
  UPDATE_ASSET_DRAFT: 'Изменить ресурс',
  UPDATE_ASSETS_BATCH: 'Изменить ресурсы',
  UPDATE_ASSET_SECTION_DRAFT: 'Изменить раздел',
  ARCHIVE_TASKS_BATCH: 'Удалить задачи',
  REQUEST_CLARIFICATION: 'Уточнение',
  PREPARE_RESULT_SUMMARY: 'Сводка результата',
  GENERATE_DOCUMENT: 'Создать документ',
  UPDATE_DOCUMENT_DRAFT: 'Изменить документ',
  UPDATE_DOCUMENTS_BATCH: 'Переименовать документы',
  GENERATE_IMAGE: 'Сгенерировать изображение',
  OPEN_APP_VIEW: 'Открыть экран',
  UPDATE_PROFILE_DRAFT: 'Изменить настройки',
  CREATE_TEAM_INVITE: 'Пригласить в команду',
} as const;

export const actionTypeLabel = (type: string): string =>
  tx(Object.hasOwn(ACTION_TYPE_LABELS, type) ? ACTION_TYPE_LABELS[type as keyof typeof ACTION_TYPE_LABELS] : type);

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

/** The value of an action's field as its card shows it. */
export function formatDraftFieldValue(field: string, value: unknown): string {
  if (value === null || value === undefined || value === '') return '—';
  if (field === 'image_url') return tx('Готово к просмотру');
  if (typeof value === 'object') return tx('Указано');

  const text = String(value);
  const tables = Object.hasOwn(FIELD_TABLES, field) ? FIELD_TABLES[field] : ALL_TABLES;
  return tx(tables.find((labels) => Object.hasOwn(labels, text))?.[text] ?? text);
}
