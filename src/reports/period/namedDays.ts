/*
 * Reads single days and ranges of days out of a request. A rule gives null when its wording is
 * absent, but throws once the wording is there and the dates make no sense, so that a mistyped
 * date is reported and not passed over. Parts left out are filled from today or, in a range, from
 * its end. Nothing here is cut at today.
 */
import { tx } from '../../core/i18n/translate.ts';
import { russian } from '../../core/text/russianPattern.ts';
import { ANY_MONTH } from '../../core/time/monthNames.ts';
import { addMoscowDays, type ReportPeriod, validCalendarDate } from '../../core/time/moscowDays.ts';
import { parseDateToken } from './dateWords.ts';
import { dayParts, oneDay, type PeriodRule, rangeError } from './periodRule.ts';
import { FOR_A_SPAN } from './trailingPeriods.ts';

/**
 * The letters are excluded by hand because \b in JavaScript doesn't see Cyrillic letters as parts
 * of a word.
 */
const YESTERDAY = russian`(?:^|[^а-я])вчера(?![а-я])`;

export const yesterday: PeriodRule = (text, today) => {
  if (text.includes('позавчера')) return oneDay(addMoscowDays(today, -2));
  return YESTERDAY.test(text) ? oneDay(addMoscowDays(today, -1)) : null;
};

/**
 * Kept as a string, hence the doubled backslashes, since both ends of a range use it.
 */
const DATE = `\\d{1,2}(?:-е|-го)?(?:[./-]\\d{1,2}(?:[./-]\\d{2,4})?| ${ANY_MONTH}(?: \\d{4})?)?`;
const RANGE = russian`(?:^|\s)с (?<from>${DATE}) ?(?:по|до|-|—) ?(?<to>${DATE})(?![\dа-я])`;

/** «с 28 декабря по 3 января»: what the first date leaves out comes from the second. */
export const range: PeriodRule = (text, today) => {
  const ends = text.match(RANGE)?.groups;
  if (!ends) return null;
  const now = dayParts(today);
  // The end is read first, as the start borrows its month and year: in «с 5 по 10 марта» the 5 is
  // in March, too.
  const to = parseDateToken(ends.to, now.year, now.monthIndex);
  const end = to ? dayParts(to) : now;
  let from = parseDateToken(ends.from, end.year, end.monthIndex);
  // On 2026-01-10 «с 28 декабря по 3 января» first gives 2026-12-28 to 2026-01-03, so the start
  // moves to 2025. Other reversed ranges, and a December with its own year, are errors.
  if (from && to && from > to && /дек/.test(ends.from) && /янв/.test(ends.to) && !/\d{4}/.test(ends.from)) {
    from = parseDateToken(ends.from, end.year - 1, end.monthIndex);
  }
  if (!from || !to || from > to) throw rangeError();
  return { from, to };
};

const ISO_DATE = /(?:^|\D)(\d{4})-(\d{2})-(\d{2})(?!\d)/;
const WORDED_DATE = russian`(?:^|[^\d])(?<date>\d{1,2}(?:-е|-го)? ?${ANY_MONTH}(?: \d{4})?)`;
const NUMERIC_DATE = russian`\<(?<date>\d{1,2}[./-]\d{1,2}(?:[./-]\d{2,4})?)\>`;

export const singleDate: PeriodRule = (text, today) => {
  // Year-first dates are handled here because parseDateToken expects the day first.
  const iso = text.match(ISO_DATE);
  if (iso) return existingDay(validCalendarDate(Number(iso[1]), Number(iso[2]) - 1, Number(iso[3])));
  const date = (text.match(WORDED_DATE) ?? text.match(NUMERIC_DATE))?.groups?.date;
  if (!date) return null;
  const now = dayParts(today);
  return existingDay(parseDateToken(date, now.year, now.monthIndex));
};

const FOR_A_DAY = russian`(?:^|\s)за (?<day>\d{1,2})(?:-е|-го)?(?: числ[а-я]{0,6})?(?![\dа-я])`;

/** «за 5-е», «за 5 число» */
export const dayOfThisMonth: PeriodRule = (text, today) => {
  // FOR_A_DAY alone would also match «за 5 дней» and take it for the 5th, so spans are ruled out
  // before.
  const day = FOR_A_SPAN.test(text) ? undefined : text.match(FOR_A_DAY)?.groups?.day;
  if (!day) return null;
  const now = dayParts(today);
  return existingDay(validCalendarDate(now.year, now.monthIndex, Number(day)));
};

/**
 * Makes a missing date an error for the user: «31.06» has the form of a date, but June has 30
 * days.
 */
function existingDay(day: string | undefined): ReportPeriod {
  if (!day) throw new Error(tx('Уточните дату отчёта: такой даты нет в календаре.'));
  return oneDay(day);
}
