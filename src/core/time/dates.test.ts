/*
 * Checks calendar arithmetic in Moscow time, the reading of due dates from text, and how due
 * values are written and compared. Much of it turns on one rule: a bare day, midnight UTC and
 * midnight in Moscow mean a whole day, while `dueAt` sets a named hour apart from them by one
 * millisecond.
 */
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { EXACT_MOMENT, formatDate } from '../i18n/formats.ts';
import { setLanguage } from '../i18n/language.ts';
import {
  dueAt,
  formatDueDate,
  formatLocalDate,
  formatLongDateTime,
  normalizeDueDate,
  sameDueMinute,
} from './dueDates.ts';
import {
  addMoscowDays,
  isInReportPeriod,
  moscowDateTimeIso,
  shiftMonths,
  toMoscowDate,
  weekDatesOf,
} from './moscowDays.ts';

// Built from local parts, so that «завтра», counted on the device's calendar, is 6 March in
// whatever time zone the tests run.
beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 2, 5, 12) }));
afterEach(() => void vi.useRealTimers());

test.each([
  ['2026-03-09T20:30:00Z', '2026-03-09'],
  ['2026-03-09T21:30:00Z', '2026-03-10'],
  ['не дата', ''],
])('%s falls on the Moscow day %s', (moment, day) => expect(toMoscowDate(moment)).toBe(day));

test('Moscow days are counted through months, years and weeks', () => {
  expect(addMoscowDays('2026-03-03', -6)).toBe('2026-02-25');
  // A day that the shorter month lacks becomes its last one, 29 February in a leap year.
  expect([shiftMonths('2026-03-31', -1), shiftMonths('2024-03-31', -1), shiftMonths('2026-01-15', -1)]).toEqual([
    '2026-02-28',
    '2024-02-29',
    '2025-12-15',
  ]);
  // 8 March 2026 is a Sunday, the last day of its week, so Monday lies six days back.
  expect(weekDatesOf('2026-03-08')[0]).toBe('2026-03-02');
  expect(moscowDateTimeIso('2026-03-05', 0, 0)).toBe('2026-03-04T21:00:00.000Z');
  const day = { from: '2026-03-05', to: '2026-03-05' };
  expect(isInReportPeriod('2026-03-05T20:59:59.999Z', day)).toBe(true);
  expect(isInReportPeriod('2026-03-05T21:00:00Z', day)).toBe(false);
});

describe('a due date from words', () => {
  // «Послезавтра» contains «завтра» and has to be looked for first. Only a "T" behind the day
  // keeps the hour; with a blank the day alone remains.
  test.each([
    ['Послезавтра утром', '2026-03-07'],
    ['завтра', '2026-03-06'],
    ['31.12.2025', '2025-12-31'],
    ['2025-07-01 10:00', '2025-07-01'],
    ['до 12.10', null],
    ['2025-07-01T10:00:00+03:00', '2025-07-01T07:00:00.000Z'],
    ['31.02.2026', null],
    ['2026-02-31', null],
    ['скоро', null],
    ['', null],
  ])('%s', (text, date) => expect(normalizeDueDate(text)).toBe(date));
  test('a local date', () => expect(formatLocalDate(new Date())).toBe('2026-03-05'));
});

test.each([
  ['2026-03-05', '05.03.2026'],
  ['2026-03-05T00:00:00.000Z', '05.03.2026'],
  ['2026-03-04T21:00:00.000Z', '05.03.2026'],
  ['2026-03-05T15:00:00.000Z', '05.03.2026 18:00'],
  // An hour that somebody has named, though it is midnight in Moscow or by UTC.
  [dueAt('2026-03-05T00:00+03:00'), '05.03.2026 00:00'],
  [dueAt('2026-03-05T03:00+03:00'), '05.03.2026 03:00'],
])('%s is written %s', (value, text) => expect(withoutClock(formatDueDate(value))).toBe(text));

/** Where it isn't Moscow's, it is named: `e2e/timeZones.test.ts`. */
const withoutClock = (due: string): string => due.replace(/ МСК$/, '');

test('English dates name their month, which readers would else take for the day', () => {
  setLanguage('en');
  // Later tests expect Russian texts, so the language is set back even when an assertion fails.
  onTestFinished(() => setLanguage('ru'));
  expect(formatDueDate('2026-03-05')).toBe('Mar 5, 2026');
  expect(withoutClock(formatDueDate('2026-03-05T15:00:00.000Z'))).toBe('Mar 5, 2026, 18:00');
  expect(formatDate(new Date(2026, 2, 5, 9, 4, 7), EXACT_MOMENT)).toBe('Mar 5, 2026, 09:04:07');
});

test.each(['infinity', '0044-03-15T12:00:00+00:00 BC', '20000-01-01T00:00:00+00:00'])(
  'a record of %s, which the database takes, stands without a date and breaks no list',
  (moment) => expect(formatDate(new Date(moment), EXACT_MOMENT)).toBe(''),
);

test('due values are compared to the minute', () => {
  expect(sameDueMinute('2026-03-05', '2026-03-05T00:00:00.000Z')).toBe(true);
  expect(sameDueMinute('2026-03-05T15:00:10Z', '2026-03-05T15:00:40Z')).toBe(true);
  expect(sameDueMinute('2026-03-05', null)).toBe(false);
  // Both fall on 5 March at 00:00 in Moscow. Only the millisecond from `dueAt` tells the named
  // hour, 21:00:00.001 UTC of the day before, from the whole day.
  expect(sameDueMinute('2026-03-05', dueAt('2026-03-05T00:00+03:00'))).toBe(false);
  expect(formatLongDateTime('2026-03-05T09:00:00.000Z')).toBe('5 марта 2026 г., 12:00');
  expect(formatLongDateTime('2026-03-05T00:00:00.000Z')).toBe('5 марта 2026 г.');
});
