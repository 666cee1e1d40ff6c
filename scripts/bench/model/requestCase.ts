import { dayIn } from './company.ts';
import type { Played } from './playedModel.ts';
import type { WrittenRows } from './writtenRows.ts';

export interface RequestCase {
  /** Several messages follow each other in one conversation. */
  said: string | readonly string[];
  /** What a model answers, one for each time that it is asked; the last one stands for all that follow. */
  answers: Played | readonly Played[];
  /** What is different afterwards; nothing when it is missing. */
  rows?: WrittenRows;
  /** What the person reads. */
  reads?: RegExp;
  /** What the person must not read. */
  readsNot?: RegExp;
}

/** A task's whole day as the records show it. */
export const due = (days: number): string => `${dayIn(days)} 00:00`;

/** «29 декабря» */
export const spokenDay = (days: number): string =>
  new Date(dayIn(days)).toLocaleDateString('ru', { day: 'numeric', month: 'long', timeZone: 'UTC' });

/** How many days there are until the next of these weekdays, Sunday being 0. */
export const daysTo = (weekday: number): number => ((weekday - new Date(dayIn(0)).getUTCDay() + 6) % 7) + 1;

export const MONDAY = 1;
export const TUESDAY = 2;
export const WEDNESDAY = 3;
export const THURSDAY = 4;
export const FRIDAY = 5;
export const SATURDAY = 6;
