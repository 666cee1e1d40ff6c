/*
 * Checks that period words count as read even on days when several periods start together, while a
 * name like «Ани» stays unread.
 */
import { expect, test, vi } from 'vitest';
import { parseReportPeriod } from '../period/parsePeriod.ts';
import { unreadWords } from './unreadWords.ts';

test.each([
  ['2027-01-01', 'отчёт за этот год', []],
  ['2027-01-01', 'отчёт с начала года', []],
  ['2027-01-01', 'отчёт за этот месяц', []],
  ['2027-01-01', 'остатки на 1 января', []],
  ['2027-01-01', 'остатки на конец года', []],
  ['2027-01-01', 'отчёт для Ани за этот год', ['Ани']],
  // A Monday
  ['2027-02-01', 'отчёт с начала недели', []],
  ['2027-04-01', 'отчёт за этот квартал', []],
])('on %s «%s» leaves unread: %j', (day, request, unread) => {
  // Noon UTC keeps the calendar day the same in zones less than twelve hours away.
  vi.setSystemTime(`${day}T12:00:00Z`);
  // From 1 January the second reading, 47 days on, falls on 17 February, where year, month and day
  // differ.
  expect(unreadWords(request, parseReportPeriod)).toEqual(unread);
});
