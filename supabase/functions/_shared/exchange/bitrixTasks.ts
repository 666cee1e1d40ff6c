import { createHash } from 'node:crypto';
import * as v from 'valibot';
import type { Fields, Item } from './otherSystem.ts';

const STATUS_NUMBERS: Fields = { todo: 2, in_progress: 3, review: 4, done: 5, blocked: 6 };
/** The portal has nothing above "high". */
const PRIORITY_NUMBERS: Fields = { low: 0, normal: 1, high: 2, critical: 2 };

export const TASK_FIELDS = ['ID', 'TITLE', 'DESCRIPTION', 'STATUS', 'PRIORITY', 'DEADLINE', 'XML_ID', 'CHANGED_DATE'];

const Code = v.pipe(v.union([v.string(), v.number()]), v.transform(String));

export const PortalTask = v.object({
  id: Code,
  title: v.nullish(v.string(), ''),
  description: v.nullish(v.string(), ''),
  status: Code,
  priority: Code,
  deadline: v.nullish(v.string()),
  xmlId: v.nullish(v.string()),
  changedDate: v.nullish(v.string()),
});

export function itemOfTask(task: v.InferOutput<typeof PortalTask>): Item {
  const data = {
    title: task.title,
    description: task.description,
    status: task.status === '1' ? 'todo' : wordOf(STATUS_NUMBERS, task.status),
    priority: wordOf(PRIORITY_NUMBERS, task.priority),
    due_date: task.deadline || null,
  };
  // The time of the last change counts whole seconds, so two edits can share it.
  const version = createHash('sha256')
    .update(JSON.stringify([task.changedDate, data]))
    .digest('base64url');
  return { id: task.id, version, originId: task.xmlId, data };
}

/** Only what has changed goes out: the rest may hold more over there than our codes can say. */
export function portalFields(data: Fields, changed: readonly string[]): Fields {
  const all: Record<string, [string, unknown]> = {
    title: ['TITLE', data.title],
    description: ['DESCRIPTION', data.description],
    status: ['STATUS', STATUS_NUMBERS[String(data.status)]],
    priority: ['PRIORITY', PRIORITY_NUMBERS[String(data.priority)]],
    due_date: ['DEADLINE', data.due_date ?? ''],
  };
  return Object.fromEntries(changed.map((field) => all[field]));
}

/** What the portal answers once it has stored `data`. */
export const asStored = (data: Fields): Fields => (data.priority === 'critical' ? { ...data, priority: 'high' } : data);

export function holdsFields(item: Item, data: Fields, fields: readonly string[]): boolean {
  const comparable = (from: Fields, field: string) =>
    field === 'due_date' ? String(Date.parse(String(from[field]))) : String(from[field]).trim();
  return fields.every((field) => comparable(item.data, field) === comparable(asStored(data), field));
}

/** An unknown number stays, and the record is reported with it. */
const wordOf = (numbers: Fields, code: string): string =>
  Object.keys(numbers).find((word) => String(numbers[word]) === code) ?? code;
