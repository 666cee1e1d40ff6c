import { russian, says } from '../../../core/text/russianPattern.ts';
import { UNIT_WORD } from '../../../core/text/unitWords.ts';
import { MONTHS } from '../../../core/time/monthNames.ts';
import { validCalendarDate } from '../../../core/time/moscowDays.ts';
import { addDays, type WallTime, weekdayOf } from './localTime.ts';

const DAYS_AHEAD = russian`(?:через|на|срок(?: (?:до|в))?) (?<days>\d{1,3}) ?(?:дн|день)`;
const WEEKS_AHEAD = russian`через (?:(?<weeks>\d{1,2}) ?)?недел`;
const NUMERIC_DATE = russian`(?:^|\s)(?<day>\d{1,2})\.(?<month>\d{1,2})(?:\.(?<year>\d{4}))?(?=\.?(?:[\s,;!?)]|$))(?! ?(?:${UNIT_WORD}|(?:мм|см|тыс|руб|час|млн|млрд|дюйм)\w{0,4}\>|[₽%]))`;
const NAMED_DATE = russian`(?<day>\d{1,2})(?:-?(?:го|о?е))? (?<month>${MONTHS})\>(?: ?(?<year>\d{4}))?`;

const AFTER_TOMORROW = russian`послезавтра`;
/** Not «завтрак». */
const TOMORROW = russian`завтра(?!к)`;
const TODAY = russian`сегодня`;
const LATER_TODAY = russian`вечер(?:ом|а)?\>|конца дня`;

/** By the numbers of the calendar, Sunday first. */
const WEEKDAY_STEMS = [
  'воскресень',
  'понедельник',
  'вторник',
  String.raw`сред(?:[ауеы]|ам)\>`,
  'четверг',
  'пятниц',
  'суббот',
];
/** Any weekday in any case, as a piece for `russian` patterns. */
export const WEEKDAY = String.raw`(?:${WEEKDAY_STEMS.join('|')})[а-яё]{0,2}\>`;
/** «к 12:00», «до 10 утра» */
const HOUR = String.raw`(?:в|к|до) \d{1,2}(?::\d{2})?(?: час(?:ов|ам?)?)?(?: (?:утра|дня|вечера))?`;
/** «в пятницу», «к 10 утра пятницы», «пятница 15:00» */
const WEEKDAYS = WEEKDAY_STEMS.map(
  (name) =>
    russian`(?:^|\s)(?:(?:во?|на|ко?|до|срок|дедлайн|${HOUR}) ${name}[а-яё]{0,2}\>|${name}[а-яё]{0,2},? (?:в )?\d{1,2}:\d{2})`,
);

const NEXT_WEEK_PHRASE = '(?:на )?(?:следующей|будущей) недел[еи]';
const NEXT_WEEK = russian`${NEXT_WEEK_PHRASE}`;

/** A piece for `russian` patterns: «завтра», «до пятницы», «к 5 марта», «через 3 дня». */
export const DAY_PHRASE = String.raw`(?:${NEXT_WEEK_PHRASE} )?(?:(?:на|до|ко?|во?) )?(?:послезавтра|завтра(?!к)|сегодня|конца дня|вечера?|${WEEKDAY_STEMS.join('|')}|\d{1,2}\.\d{1,2}(?:\.\d{4})?|\d{1,2} (?:${MONTHS.join('|')})\>(?: \d{4})?)[а-яё]{0,3}(?: ${NEXT_WEEK_PHRASE})?(?: (?:утром|дн[её]м|вечером))?|(?:через|на) (?:\d{1,3} ?)?(?:полчаса|дн|день|сут|недел|час|минут)[а-яё]{0,3}`;

/** The day a text names, "none" when it names none, null for one that the calendar lacks. */
export function dayOf(text: string, today: WallTime): WallTime | 'none' | null {
  const date = text.match(NUMERIC_DATE)?.groups ?? text.match(NAMED_DATE)?.groups;
  if (date) return calendarDay(date, today);

  const days = text.match(DAYS_AHEAD)?.groups?.days;
  if (days) return addDays(today, Number(days));
  const weeks = text.match(WEEKS_AHEAD)?.groups;
  if (weeks) return addDays(today, 7 * Number(weeks.weeks ?? 1));
  if (says(text, AFTER_TOMORROW)) return addDays(today, 2);
  if (says(text, TOMORROW)) return addDays(today, 1);
  if (says(text, TODAY)) return today;

  const weekday = firstWeekday(text);
  if (weekday < 0) return says(text, LATER_TODAY) ? today : 'none';
  if (says(text, NEXT_WEEK)) return addDays(today, 7 + sinceMonday(weekday) - sinceMonday(weekdayOf(today)));
  return addDays(today, (weekday - weekdayOf(today) + 7) % 7 || 7);
}

/** «До пятницы проверить смену во вторник» means the Friday; -1 without any. */
function firstWeekday(text: string): number {
  const places = WEEKDAYS.map((name) => text.search(name));
  return places.indexOf(Math.min(...places.filter((at) => at >= 0)));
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
