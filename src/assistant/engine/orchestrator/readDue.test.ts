/*
 * Checks how written deadlines and period bounds turn into days or UTC moments, with the clock
 * fixed so that relative words have one answer. Deadlines are read alone first, then against an
 * earlier deadline that supplies what the words leave out.
 */
import { expect, test } from 'vitest';
import { readBound, readDue } from './readDue.ts';

/**
 * Already 18:00 in Moscow, so a bare «17:00» has passed today and lands on the 28th when the old
 * deadline is past too.
 */
const SUNDAY = { timeZone: 'Europe/Moscow', now: new Date('2026-12-27T15:00:00Z') };

test.each([
  ['пятница', '2027-01-01'],
  ['tomorrow at 9:00', '2026-12-28T06:00:00.000Z'],
  ['завтра в семь вечера', '2026-12-28T16:00:00.000Z'],
  ['2026-12-28T18:00', '2026-12-28T15:00:00.000Z'],
  ['2026-12-28T18:00:00Z', '2026-12-28T18:00:00.000Z'],
  ['2026-12-28T00:00:00+03:00', '2026-12-28'],
  ['как-нибудь', null],
])('«%s» is %s', (given, due) => expect(readDue(given, SUNDAY)).toBe(due));

// A day alone keeps the old 15:00 in Moscow (12:00Z), and an hour alone keeps the old day.
test.each([
  ['2027-01-06', '2027-01-04T12:00:00.000Z', '2027-01-06T12:00:00.000Z'],
  ['2027-01-06', '2027-01-04', '2027-01-06'],
  ['завтра', '2027-01-04T12:00:00.000Z', '2026-12-28T12:00:00.000Z'],
  ['17:00', '2027-01-04T12:00:00.000Z', '2027-01-04T14:00:00.000Z'],
  ['17:00', '2027-01-04', '2027-01-04T14:00:00.000Z'],
  ['послезавтра утром', '2027-01-04T12:00:00.000Z', '2026-12-29T06:00:00.000Z'],
  ['в следующий четверг', '2027-01-04T12:00:00.000Z', '2026-12-31T12:00:00.000Z'],
  ['до конца месяца', '2027-01-04', '2026-12-31'],
  ['на день позже', '2027-01-04', '2027-01-05'],
  ['17:00', '2026-12-20', '2026-12-28T14:00:00.000Z'],
  ['2027-01-06T10:00', '2027-01-04T12:00:00.000Z', '2027-01-06T07:00:00.000Z'],
])('«%s» for a deadline of %s is %s', (given, before, due) => expect(readDue(given, SUNDAY, before)).toBe(due));

test('midnight in Moscow is an hour of the morning in Vladivostok', () => {
  const clock = { ...SUNDAY, timeZone: 'Asia/Vladivostok' };
  // 21:00Z is 07:00 on the 29th here, so the time survives instead of collapsing into a whole day.
  expect(readDue('2026-12-28T21:00:00Z', clock)).toBe('2026-12-28T21:00:00.001Z');
});

test('a bound in words means records that exist, unless deadlines are looked through', () => {
  const january = { now: new Date('2027-01-03T12:00:00+03:00'), timeZone: 'Europe/Moscow' };
  expect(readBound('25 декабря', january, 'last')).toBe('2026-12-24T21:00:00.000Z');
  // Thursday the 31st begins at 21:00Z on the 30th.
  expect(readBound('четверг', january, 'last')).toBe('2026-12-30T21:00:00.000Z');
  expect(readBound('25 декабря', january, 'next')).toBe('2027-12-24T21:00:00.000Z');
});
