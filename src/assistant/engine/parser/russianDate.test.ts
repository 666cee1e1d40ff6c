/*
 * Pins down the moments that `parseRussianDateTime` reads from Russian phrases. Each clock is
 * fixed, so results depend neither on the day nor on the zone of the machine that runs them. The
 * table shares one Monday morning; the other tests cover the turn of the year and a change of
 * clocks.
 */
import { expect, test } from 'vitest';
import { todayDate, tomorrowDate } from './localTime.ts';
import { parseRussianDateTime } from './russianDate.ts';

/** A Monday, told by a clock in Yekaterinburg (UTC+5). */
const CLOCK = { now: new Date('2026-03-09T10:15:30.250+05:00'), timeZone: 'Asia/Yekaterinburg' };

// Spans of hours and minutes keep the clock's seconds, while named days give whole minutes. On
// this Monday «в понедельник» is a full week ahead, the 16th.
test.each([
  ['через 2 часа', '2026-03-09T12:15:30.250+05:00'],
  ['через 15 минут', '2026-03-09T10:30:30.250+05:00'],
  ['через два часа', '2026-03-09T12:15:30.250+05:00'],
  ['завтра в семь вечера', '2026-03-10T19:00'],
  ['позвони через час', '2026-03-09T11:15:30.250+05:00'],
  ['завтра', '2026-03-10T18:00'],
  ['послезавтра в 9', '2026-03-11T09:00'],
  ['завтра к 10 часам', '2026-03-10T10:00'],
  ['в 9', '2026-03-09T09:00'],
  ['сегодня в 7 вечера', '2026-03-09T19:00'],
  ['до завтра 15:30', '2026-03-10T15:30'],
  ['сегодня вечером', '2026-03-09T18:00'],
  ['до конца дня', '2026-03-09T18:00'],
  ['на 3 дня', '2026-03-12T18:00'],
  ['через 3 дня', '2026-03-12T18:00'],
  ['к 5 апреля', '2026-04-05T18:00'],
  ['5 марта 2027 в 14:30', '2027-03-05T14:30'],
  ['до 12.03, срочно', '2026-03-12T18:00'],
  ['12.03.2027', '2027-03-12T18:00'],
  ['в понедельник', '2026-03-16T18:00'],
  ['в среду в 10:00', '2026-03-11T10:00'],
  ['во вторник', '2026-03-10T18:00'],
  ['до пятницы', '2026-03-13T18:00'],
  ['в пятницу на следующей неделе', '2026-03-20T18:00'],
  ['на следующей неделе в понедельник', '2026-03-16T18:00'],
  ['31.02', null],
  ['12.03.27', null],
  ['в 25', null],
  ['в 10:75', null],
  ['в 10.30', null],
  ['в 9-30', null],
  ['завтра в 9 30', '2026-03-10T18:00'],
  ['в среднем', null],
  ['съездить в 2 магазина', null],
  ['зайти в один магазин', null],
  ['в 10 раз', null],
  ['в 10 с заказчиком', '2026-03-09T10:00'],
  ['завтра в 3 ночи', '2026-03-10T03:00'],
  ['купить 2.5 кг муки', null],
  ['купить хлеб', null],
])('«%s» is %s', (text, moment) => {
  // `2026-03-10T19:00` has exactly 16 characters and gets the offset here; longer rows carry their
  // own.
  const expected = moment && new Date(moment.length > 16 ? moment : `${moment}+05:00`).toISOString();
  expect(parseRussianDateTime(text, CLOCK)).toBe(expected);
});

test('a day that passed long ago means the next year', () => {
  const december = { now: new Date('2026-12-20T12:00:00Z'), timeZone: 'UTC' };
  // 10 January lies 344 days back, beyond the limit of 183, so the year moves on; 5 December, 15
  // days back, stays.
  expect(parseRussianDateTime('до 10 января', december)).toBe('2027-01-10T18:00:00.000Z');
  expect(parseRussianDateTime('к 5 декабря', december)).toBe('2026-12-05T18:00:00.000Z');
});

test('days are counted on the calendar, also when the clocks change', () => {
  // It is 23:30 in Berlin, the night before summer time. Adding 24 hours would land at 00:30 on
  // the 30th and skip a day; 9:00 on the 29th is 07:00 UTC.
  const spring = { now: new Date('2026-03-28T22:30:00Z'), timeZone: 'Europe/Berlin' };
  expect(todayDate(spring)).toBe('2026-03-28');
  expect(tomorrowDate(spring)).toBe('2026-03-29');
  expect(parseRussianDateTime('завтра в 9', spring)).toBe('2026-03-29T07:00:00.000Z');
});
