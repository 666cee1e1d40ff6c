import { numeralsToDigits } from '../../../core/text/numerals.ts';
import { allMatches, replaceAllMatches, russian, says, textAfter } from '../../../core/text/russianPattern.ts';
import { validCalendarDate } from '../../../core/time/moscowDays.ts';
import type { UserClock } from './intentTypes.ts';
import { addDays, momentOf, type WallTime, wallTimeAt, weekdayOf } from './localTime.ts';
import { UNIT_WORD } from './stock/units.ts';

const END_OF_WORKDAY = 18;
const MINUTE_MS = 60_000;

export const MONTHS = 'января февраля марта апреля мая июня июля августа сентября октября ноября декабря'.split(' ');

const FROM_NOW = russian`через (?:(?<count>\d{1,5}(?:[.,]\d)?) ?)?(?<unit>полчаса|час|минут)`;
const TIME = russian`(?:^|\s)(?:в|к|до|на(?= \d{1,2} (?:утра|вечера))) (?<hour>\d{1,2})(?::(?<minute>\d{2})| ?час(?:ов|а)?\>)?(?![\d.:]|[ –-]\d)(?! ${MONTHS})(?<half> (?:дня|вечера))?`;
const BARE_TIME = russian`(?:^|\s)(?<hour>\d{1,2}):(?<minute>\d{2})(?![\d.:])(?<half> (?:дня|вечера))?`;
const DAYS_AHEAD = russian`(?:через|на) (?<days>\d{1,3}) ?(?:дн|день)`;
const WEEKS_AHEAD = russian`через (?:(?<weeks>\d{1,2}) ?)?недел`;
const NUMERIC_DATE = russian`(?:^|\s)(?<day>\d{1,2})\.(?<month>\d{1,2})(?:\.(?<year>\d{4}))?(?=\.?(?:[\s,;!?)]|$))(?! ?(?:${UNIT_WORD}|(?:мм|см|тыс|руб|час|млн|млрд|дюйм)\w{0,4}\>|[₽%]))`;
/** «счёт 12 от 5 декабря», «пункт 4.1 договора» */
const NO_DEADLINE = russian`\<(?:от|верси[июя]|раздел[ае]?|пункт[аеу]?|глав[аеуы]|стать[еиюя]) \d{1,2}(?:\.\d{1,2}(?:\.\d{2,4})?| ${MONTHS}(?: \d{4})?)`;
const NAMED_DATE = russian`(?<day>\d{1,2}) (?<month>${MONTHS})(?: ?(?<year>\d{4}))?`;

const AFTER_TOMORROW = russian`послезавтра`;
/** Not «завтрак». */
export const TOMORROW = russian`завтра(?!к)`;
const TODAY = russian`сегодня`;
const LATER_TODAY = russian`вечер(?:ом|а)?\>|конца дня`;

/** By the numbers of the calendar, Sunday first. */
const WEEKDAY_NAMES = ['воскресень', 'понедельник', 'вторник', String.raw`сред[уеы]\>`, 'четверг', 'пятниц', 'суббот'];
/** Any weekday in any case, as a piece for `russian` patterns. */
export const WEEKDAY = String.raw`(?:${WEEKDAY_NAMES.join('|')})[а-яё]{0,2}\>`;
const WEEKDAYS = WEEKDAY_NAMES.map((name) => russian`(?:^|\s)(?:во?|на|к|до) ${name}[а-яё]{0,2}\>`);

const NEXT_WEEK_PHRASE = '(?:на )?(?:следующей|будущей) недел[еи]';
const NEXT_WEEK = russian`${NEXT_WEEK_PHRASE}`;

const DAY_PHRASE = String.raw`(?:${NEXT_WEEK_PHRASE} )?(?:(?:на|до|ко?|во?) )?(?:послезавтра|завтра|сегодня|конца дня|вечера?|${WEEKDAY_NAMES.join('|')}|\d{1,2}\.\d{1,2}(?:\.\d{4})?|\d{1,2} (?:${MONTHS.join('|')})(?: \d{4})?)[а-яё]{0,3}(?: ${NEXT_WEEK_PHRASE})?(?: (?:утром|дн[её]м|вечером))?|(?:через|на) (?:\d{1,3} ?)?(?:полчаса|дн|день|недел|час|минут)[а-яё]{0,3}`;
const TIME_PHRASE = String.raw`(?:в|к|до) \d{1,2}(?::\d{2})?(?: ?час(?:ов|ам?)?)?(?: (?:утра|дня|вечера))?`;

/** A piece for `russian` patterns: words that only say when. */
export const DEADLINE_PHRASE = `(?:(?:${DAY_PHRASE})(?: (?:${TIME_PHRASE}))?|(?:${TIME_PHRASE})(?: (?:${DAY_PHRASE}))?)`;

/**
 * The moment that a Russian text names: «через 2 часа», «завтра в 9:30», «к 5 марта», «в пятницу». A day without a time
 * means the end of the working day. Null when the text names neither, or something impossible.
 */
export function parseRussianDateTime(said: string, clock: Date | UserClock = {}): string | null {
  const { now = new Date(), timeZone } = clock instanceof Date ? { now: clock } : clock;
  const text = replaceAllMatches(numeralsToDigits(said), NO_DEADLINE);
  const soon = momentFromNow(text, now);
  if (soon) return soon.toISOString();

  const today = wallTimeAt(now, timeZone);
  const time = timeOfDay(text);
  const day = dayOf(text, today);
  if (!day || time === 'impossible' || (!time && day === 'none')) return null;

  const date = day === 'none' ? today : day;
  return momentOf({ ...date, ...(time ?? { hour: END_OF_WORKDAY, minute: 0 }) }, timeZone).toISOString();
}

function momentFromNow(text: string, now: Date): Date | null {
  const match = text.match(FROM_NOW)?.groups;
  if (!match) return null;
  const minutes = { полчаса: 30, час: 60, минут: 1 }[match.unit.toLowerCase()] ?? 0;
  return new Date(now.getTime() + Number(match.count?.replace(',', '.') ?? 1) * minutes * MINUTE_MS);
}

function timeOfDay(text: string): Pick<WallTime, 'hour' | 'minute'> | 'impossible' | null {
  const match = (allMatches(text, TIME).find((time) => !countsThings(time)) ?? text.match(BARE_TIME))?.groups;
  if (!match) return null;
  const spoken = Number(match.hour);
  const hour = match.half && spoken < 12 ? spoken + 12 : spoken;
  const minute = Number(match.minute ?? 0);
  return hour > 23 || minute > 59 ? 'impossible' : { hour, minute };
}

/** The hours of the day and the days beside them; every other noun behind a bare number is what it counts. */
const BESIDE_HOUR = '(?:час|утр|дня|вечер|ноч|сегодня|завтра|послезавтра|или\\>)';
const COUNTED = russian`^ (?!${BESIDE_HOUR})(?:(?:числ|раз|человек|минут|этаж|школ|квартир|комнат|подъезд|кабинет)[а-яё]{0,3}|[а-яё]{2,20}(?:ов|ев|ей|ам|ям|ах|ях))\>`;
const FEW_COUNTED = russian`^ (?!${BESIDE_HOUR})[а-яё]{3,20}[аяиы]\>`;
const ONE_COUNTED = russian`^ (?!${BESIDE_HOUR})[а-яё]{3,20}\>`;

/** «оплатить до 5 числа», «съездить в 2 магазина», «в 10 раз» name no time. */
function countsThings(time: RegExpMatchArray): boolean {
  if (time.groups?.minute || time.groups?.half || /час/i.test(time[0])) return false;
  const hour = Number(time.groups?.hour);
  const rest = textAfter(time);
  return says(rest, COUNTED) || (hour <= 4 && says(rest, FEW_COUNTED)) || (hour === 1 && says(rest, ONE_COUNTED));
}

/** The day a text names, "none" when it names none, null for one that the calendar lacks. */
function dayOf(text: string, today: WallTime): WallTime | 'none' | null {
  const date = text.match(NUMERIC_DATE)?.groups ?? text.match(NAMED_DATE)?.groups;
  if (date) return calendarDay(date, today);

  const days = text.match(DAYS_AHEAD)?.groups?.days;
  if (days) return addDays(today, Number(days));
  const weeks = text.match(WEEKS_AHEAD)?.groups;
  if (weeks) return addDays(today, 7 * Number(weeks.weeks ?? 1));
  if (says(text, AFTER_TOMORROW)) return addDays(today, 2);
  if (says(text, TOMORROW)) return addDays(today, 1);
  if (says(text, TODAY)) return today;

  const weekday = WEEKDAYS.findIndex((name) => says(text, name));
  if (weekday < 0) return says(text, LATER_TODAY) ? today : 'none';
  if (says(text, NEXT_WEEK)) return addDays(today, 7 + sinceMonday(weekday) - sinceMonday(weekdayOf(today)));
  return addDays(today, (weekday - weekdayOf(today) + 7) % 7 || 7);
}

const sinceMonday = (weekday: number): number => (weekday + 6) % 7;

const HALF_A_YEAR_DAYS = 183;

function calendarDay(date: Record<string, string>, today: WallTime): WallTime | null {
  const named = MONTHS.indexOf(date.month.toLowerCase());
  const month = named < 0 ? Number(date.month) - 1 : named;
  const day = Number(date.day);
  const year = date.year ? Number(date.year) : nearestYear(month, day, today);
  return validCalendarDate(year, month, day) ? { ...today, year, month, day } : null;
}

/** «до 10 января», said in December, means the January that comes. */
function nearestYear(month: number, day: number, { year, month: thisMonth, day: thisDay }: WallTime): number {
  const daysAgo = (Date.UTC(year, thisMonth, thisDay) - Date.UTC(year, month, day)) / 86_400_000;
  return daysAgo > HALF_A_YEAR_DAYS ? year + 1 : year;
}
