import { dayIn } from './company.ts';
import type { WrittenRows } from './writtenRows.ts';

/** The records of a company in short, so that a request can be read beside what it is about. */
export interface Company {
  /** Who works there beside Анна Крылова, its owner, and Пётр Соколов. */
  staff: readonly string[];
  shelves: readonly string[];
  goods: readonly [name: string, quantity: number, unit: string, shelf: string, more?: object][];
  accounts: Record<string, number>;
  debts: Record<string, number>;
  tasks: readonly [
    title: string,
    assignee?: string,
    more?: { dueIn?: number; steps?: readonly string[]; priority?: string; description?: string },
  ][];
  documents: Record<string, string>;
  /** Its requests build on each other; elsewhere each begins with the same records. */
  goesOn?: true;
  /** With the answers of a good model. */
  right: readonly Story[];
  /** With the slips of a weak one: whatever it changes by itself has to be what was asked for. */
  slips: readonly Story[];
}

type Call = readonly [tool: string, fields: Record<string, unknown>];

/** What somebody says, what a model answers in calls or words, and what that changes. A text «@Клей» stands for the record's number. */
export type Story = readonly [said: string, answer: readonly Call[] | string, rows?: WrittenRows];

export const moved = (event_type: string, item: string, quantity_change: number, more: object = {}): Call => [
  'CREATE_INVENTORY_EVENT_DRAFT',
  { event_type, asset_id: `@${item}`, quantity_change, ...more },
];
export const newTask = (title: string, more: object = {}): Call => ['CREATE_TASK_DRAFT', { title, ...more }];
export const task = (title: string, more: object): Call => ['UPDATE_TASK_DRAFT', { id: `@${title}`, ...more }];
export const item = (name: string, more: object): Call => ['UPDATE_ASSET_DRAFT', { id: `@${name}`, ...more }];
export const page = (title: string, more: object): Call => ['UPDATE_DOCUMENT_DRAFT', { id: `@${title}`, ...more }];
export const comment = (title: string, content: string): Call => ['ADD_TASK_COMMENT', { id: `@${title}`, content }];
export const transfer = (from: string, to: string, quantity_change: number): Call => [
  'TRANSFER_MONEY',
  { from_asset_id: `@${from}`, to_asset_id: `@${to}`, quantity_change },
];
export const paidDebt = (debt: string, from: string, quantity_change: number): Call => [
  'PAY_DEBT',
  { debt_asset_id: `@${debt}`, cash_asset_id: `@${from}`, quantity_change },
];

/** A task's whole day, so many days from now, as the records show it. */
export const due = (days: number): string => `${dayIn(days)} 00:00`;

/** How many days there are until the next of these weekdays, Sunday being 0. */
export const until = (weekday: number): number => ((weekday - new Date(dayIn(0)).getUTCDay() + 6) % 7) + 1;
export { dayIn };
