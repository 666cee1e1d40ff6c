import type { RequestCase } from './requestCase.ts';

/** What is different from what most records say. */
type More = Record<string, unknown>;

/** The records of a space in short, so that a request can be read beside what it is about. */
export interface Space {
  /** Who works there beside Анна Крылова, its owner, and Пётр Соколов. */
  staff: readonly string[];
  shelves: readonly string[];
  goods: readonly [name: string, quantity: number, unit: string, shelf: string, more?: More][];
  accounts: Record<string, number>;
  debts: Record<string, number>;
  moves: readonly [item: string, event_type: string, quantity: number, more: More][];
  tasks: readonly [title: string, assignee?: string, more?: More & { dueIn?: number; steps?: readonly string[] }][];
  documents: Record<string, string>;
}

/** A place of work, and what people ask for there. */
export interface Place {
  space: Space;
  /** With the answers of a good model. */
  requests: readonly RequestCase[];
  /** With those of a weak one. */
  slips: readonly RequestCase[];
}
