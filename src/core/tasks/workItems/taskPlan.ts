/*
 * Brings the plan fields of a task into the form that is stored, and checks a whole plan before it
 * is saved. Normalizing takes unknown input and throws at the first wrong field; validation takes
 * typed fields and returns a message or null. Both rest on the same limits and predicates, so a
 * changed limit holds for both, but the numbers in the messages are written out and have to be
 * changed with it. The end of a repetition is compared with the first day only in validation,
 * which has the due date.
 */
import { newUuid } from '../../records/ids.ts';
import { toMoscowDate } from '../../time/moscowDays.ts';
import type { ChecklistItem, RepeatRule, Task } from '../taskTypes.ts';

const ITEMS_MAX = 100;
const ITEM_TEXT_MAX = 500;
const INTERVAL_MAX = 365;
const HOURS_MAX = 168;
/**
 * Typed as unknown so that `includes` accepts values that have not been checked yet.
 */
const FREQUENCIES: readonly unknown[] = ['daily', 'weekly', 'monthly'];
const TASK_ID = /^[0-9a-f]{8}-[0-9a-f-]{27}$/i;

type PlanFields = Pick<Task, 'checklist' | 'repeat_rule' | 'depends_on' | 'estimated_hours'>;

/**
 * Number.isInteger does not convert, so the string '5' is refused here, while isDuration accepts
 * numeric strings.
 */
const isInterval = (value: unknown): value is number =>
  Number.isInteger(value) && (value as number) >= 1 && (value as number) <= INTERVAL_MAX;

/**
 * NaN fails both comparisons, so text that is no number is refused. Null counts as 0 and is
 * refused too, which is why callers deal with it first.
 */
const isDuration = (value: unknown): boolean => Number(value) > 0 && Number(value) <= HOURS_MAX;

/** The plan fields that an action names, ready to store. The first that is wrong is thrown as a question. */
export function normalizeTaskPlanFields(input: object): Partial<PlanFields> {
  const fields = input as Record<string, unknown>;
  // A field that is absent stays absent from the result, while one given as null is handed to its
  // normalizer: for the hours and the repetition null is a value to store. Spreading `false` adds
  // nothing.
  return {
    ...('checklist' in fields && { checklist: normalizeChecklist(fields.checklist) }),
    ...('repeat_rule' in fields && { repeat_rule: normalizeRepeatRule(fields.repeat_rule) }),
    ...('depends_on' in fields && { depends_on: normalizeDependencies(fields.depends_on) }),
    ...('estimated_hours' in fields && { estimated_hours: normalizeHours(fields.estimated_hours) }),
  };
}

function normalizeChecklist(value: unknown): ChecklistItem[] {
  if (!Array.isArray(value) || value.length > ITEMS_MAX) throw new Error('Некорректный список пунктов');
  return value.map((entry) => {
    // A null entry becomes an empty object and so ends in the question about the text instead of a
    // TypeError.
    const item = typeof entry === 'string' ? { text: entry } : (entry ?? {});
    const text = typeof item.text === 'string' ? item.text : '';
    // The length is taken before trimming: 500 letters and a trailing space make 501 and are
    // refused.
    if (!text.trim() || text.length > ITEM_TEXT_MAX) throw new Error('Укажите текст каждого пункта');
    // An id that came along is kept, so an item stays the same one through edits.
    const id = typeof item.id === 'string' && item.id ? item.id : newUuid();
    return { id, text: text.trim(), done: item.done === true };
  });
}

function normalizeRepeatRule(value: unknown): RepeatRule | null {
  if (value === null) return null;
  // Undefined input falls through to the question below, since it has no frequency. A missing
  // interval means 1, but null does not get the default.
  const { frequency, interval = 1, until } = (value ?? {}) as Partial<RepeatRule>;
  if (!FREQUENCIES.includes(frequency) || !isInterval(interval)) throw new Error('Уточните период повторения');
  const rule = { frequency: frequency as RepeatRule['frequency'], interval };
  return typeof until === 'string' && until ? { ...rule, until } : rule;
}

function normalizeDependencies(value: unknown): string[] {
  const isList = Array.isArray(value) && value.length <= ITEMS_MAX;
  // The order matters: `every` may run only once the value is known to be a list.
  if (!isList || !value.every((id) => typeof id === 'string' && TASK_ID.test(id))) {
    throw new Error('Уточните предшествующие задачи');
  }
  // Repeated ids are dropped, and the first occurrence keeps its place.
  return [...new Set<string>(value)];
}

function normalizeHours(value: unknown): number | null {
  if (value === null) return null;
  if (!isDuration(value)) throw new Error('Уточните длительность задачи');
  return Number(value);
}

export type PlannedTask = Pick<Task, 'id'> & Partial<PlanFields> & { due_date?: string | null };

/** The first problem of a task's plan, for the form that is about to save it; null when there is none. */
export function validateTaskPlan(task: PlannedTask): string | null {
  const items = task.checklist ?? [];
  const isItemComplete = ({ id, text }: ChecklistItem) => id && text.trim() && text.length <= ITEM_TEXT_MAX;
  if (
    items.length > ITEMS_MAX ||
    !items.every(isItemComplete) ||
    new Set(items.map(({ id }) => id)).size < items.length
  ) {
    return 'В списке должно быть не больше 100 непустых пунктов.';
  }
  if (task.depends_on?.includes(task.id)) return 'Задача не может зависеть от самой себя.';
  const hours = task.estimated_hours;
  // The lower bound is exclusive: 0 gets this message, 0.5 passes.
  if (hours !== null && hours !== undefined && !isDuration(hours)) return 'Укажите длительность от 0 до 168 часов.';
  return task.repeat_rule ? checkRepeatRule(task.repeat_rule, task.due_date) : null;
}

function checkRepeatRule({ frequency, interval, until }: RepeatRule, dueDate: string | null | undefined) {
  // The day is the one in Moscow, which can be later than the date written in a UTC timestamp.
  const firstDay = dueDate ? toMoscowDate(dueDate) : '';
  if (!firstDay) return 'Для повторения укажите первый срок.';
  if (!FREQUENCIES.includes(frequency) || !isInterval(interval)) return 'Интервал повторения: от 1 до 365.';
  // Dates of this shape sort as text in calendar order, so the pattern has to be tested before the
  // comparison. An end on the first day itself is allowed.
  if (until && (!/^\d{4}-\d{2}-\d{2}$/.test(until) || until < firstDay)) {
    return 'Конец повторения не может быть раньше первого срока.';
  }
  return null;
}
