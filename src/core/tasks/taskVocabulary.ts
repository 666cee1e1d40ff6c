import { normalizeNameKey } from '../text/normalizeText.ts';

/** The columns of the board, in their order. */
export const TASK_STATUSES = ['todo', 'in_progress', 'review', 'done', 'blocked'] as const;

/** `awaiting_confirm` shows in lists and filters but is no column of the board. */
export type TaskStatus = (typeof TASK_STATUSES)[number] | 'awaiting_confirm';

export const TASK_STATUS_LABELS: Record<TaskStatus, string> = {
  todo: 'Не в работе',
  in_progress: 'В работе',
  review: 'Ждёт подтверждения',
  awaiting_confirm: 'Ожидает подтверждения',
  done: 'Выполнено',
  blocked: 'Отложено',
};

export const TASK_PRIORITIES = ['critical', 'high', 'normal', 'low'] as const;
export type TaskPriority = (typeof TASK_PRIORITIES)[number];

export const TASK_PRIORITY_LABELS: Record<TaskPriority | 'trivial', string> = {
  critical: 'Критический',
  high: 'Высокий',
  normal: 'Обычный',
  low: 'Низкий',
  trivial: 'Незначительный',
};

export const PROBLEM_STATUS_LABELS: Record<string, string> = {
  open: 'Открыта',
  investigating: 'Расследуется',
  in_progress: 'В работе',
  review: 'Ждёт подтверждения',
  resolved: 'Решена',
  closed: 'Закрыта',
};

export const PROBLEM_SEVERITY_LABELS: Record<string, string> = {
  critical: 'Критическая',
  major: 'Серьёзная',
  minor: 'Незначительная',
  question: 'Вопрос',
};

/** The quick choices for what a member is doing. */
export const WORK_AREA_PRESETS = [TASK_STATUS_LABELS.in_progress, TASK_STATUS_LABELS.todo];

/** A member's work area as it is stored; old texts read as one of the two presets. */
export function normalizeWorkArea(text: string | null | undefined): string | null {
  const key = normalizeNameKey(text ?? '');
  if (!key) return null;
  if (key === 'в работе' || key.startsWith('цех')) return TASK_STATUS_LABELS.in_progress;
  if (key === 'не в работе' || key.startsWith('выезд')) return TASK_STATUS_LABELS.todo;
  return String(text).trim();
}

const STATUS_WORDS: Record<string, TaskStatus> = {
  'к выполнению': 'todo',
  новая: 'todo',
  новое: 'todo',
  сделать: 'todo',
  'не в работе': 'todo',
  'в работе': 'in_progress',
  делаю: 'in_progress',
  выполняется: 'in_progress',
  начата: 'in_progress',
  готово: 'done',
  готова: 'done',
  готов: 'done',
  выполнен: 'done',
  выполнена: 'done',
  выполнено: 'done',
  завершен: 'done',
  завершена: 'done',
  завершено: 'done',
  сделано: 'done',
  отложен: 'blocked',
  отложена: 'blocked',
  отложено: 'blocked',
  заблокирован: 'blocked',
  заблокирована: 'blocked',
  заблокировано: 'blocked',
};

const REVIEW_BEGINNINGS = ['на проверк', 'проверка', 'ждет подтверждения', 'ожидает подтверждения'];

/** The status that a code or a Russian word names, or null when it names none. */
export function normalizeTaskStatus(text: string | null | undefined): TaskStatus | null {
  const key = normalizeNameKey(text ?? '');
  const code = TASK_STATUSES.find((status) => status === key);
  if (code) return code;
  if (REVIEW_BEGINNINGS.some((beginning) => key.startsWith(beginning))) return 'review';
  return Object.hasOwn(STATUS_WORDS, key) ? STATUS_WORDS[key] : null;
}

/** The priority that a code or a Russian word names; anything unknown is normal. */
export function normalizePriority(text: string | null | undefined): TaskPriority {
  const key = normalizeNameKey(text ?? '');
  if (/crit|крит/.test(key)) return 'critical';
  if (/high|высок|срочн|urgent/.test(key)) return 'high';
  if (/low|низк/.test(key)) return 'low';
  return 'normal';
}
