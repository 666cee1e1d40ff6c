import { replaceAllMatches, russian, says } from '../../../core/text/russianPattern.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import { ANY_MONTH } from '../../../core/time/monthNames.ts';
import { datesInDigits, eachWithMonth } from '../../../core/time/spokenDates.ts';
import { WEEKDAY } from '../../../core/time/weekdayNames.ts';
import { dayOfMonth, numericDate, unnamed, wordedDate } from '../../../reports/period/stretches.ts';
import { type DueParts, dueFrom } from './dueParts.ts';
import { type Hour, type UserClock, type WallTime, wallTimeAt } from './localTime.ts';
import { LENGTH_MS } from './movedDue.ts';
import { DAY_PHRASE, dayOf, type Side } from './russianDay.ts';
import { TIME_PHRASE, timeIn, timeOfDay, withSpokenHours } from './russianTime.ts';

const MORNING = russian`\<(?:утром|с утра)\>`;
const LUNCH = russian`\<в обед\>`;
const EVENING = russian`вечер(?:ом|а)?\>`;

const FROM_NOW = russian`через (?:(?<count>\d{1,5}(?:[.,]\d)?) ?)?(?<unit>полчаса|час|минут)(?:[а-яё]{0,2}(?: и)? (?<minutes>\d{1,2}) ?мин)?`;
const DATE = unnamed(`(?:${wordedDate.words}|${numericDate.words}|${dayOfMonth.words})`);
/**
 * «счёт 12 от 5 декабря», «после 9 января», «касса за 25–28 декабря», «за 31 число», «пункт 4.1 договора», and where a
 * stretch begins that ends with the deadline: «дежурить с 1 по 8 января»
 */
const NO_DEADLINE = russian`\<со? ${DATE}(?= (?:по|до) ${DATE})|\<(?:от|за|после|раньше|ночь на|верси[июя]|раздел[ае]?|пункт[аеу]?|глав[аеуы]|стать[еиюя]) ${DATE}(?:(?:,? и|,| ?[–-]) ?${DATE}){0,5}`;

/** A piece for `russian` patterns: words that only say when. */
export const DEADLINE_PHRASE = `(?:(?:${DAY_PHRASE})(?: (?:${TIME_PHRASE}))?|(?:${TIME_PHRASE})(?: (?:${DAY_PHRASE}))?)`;

const ONLY_WHEN = russian`^${DEADLINE_PHRASE}$`;
const ONLY_TIME = russian`^${TIME_PHRASE}$`;
const TIME_BEHIND = russian` ${TIME_PHRASE}`;

/** «завтра в 12», corrected with «в 14», is still tomorrow. */
export const keepingDay = (said: string, corrected: string): string =>
  says(said, ONLY_WHEN) && says(corrected, ONLY_TIME)
    ? `${replaceAllMatches(said, TIME_BEHIND)} ${corrected}`
    : corrected;

/**
 * The moment that a Russian text names: «через 2 часа», «завтра в 9:30», «к 5 марта», «в пятницу». A day without a time
 * means the end of the working day, a morning its beginning, and a time without a day the next such hour. Of a deadline
 * that is there, whatever the text leaves out stays. Null when it names neither, or something impossible.
 */
export function parseRussianDateTime(said: string, clock: Date | UserClock = {}, before?: string | null) {
  const { now = currentTime(), timeZone } = clock instanceof Date ? { now: clock } : clock;
  const soon = momentFromNow(heard(said), now);
  if (soon) return soon.toISOString();
  const named = whenSaid(said, { now, timeZone }, before);
  return named && dueFrom(named, { now, timeZone }, before);
}

const heard = (said: string): string =>
  withoutHoursOfOthers(withSpokenHours(replaceAllMatches(eachWithMonth(datesInDigits(said)), NO_DEADLINE)));

/** Of «через неделю, в среду в 10» and «20 и 21 марта в 10» the hour belongs to all that is said of the day. */
const DAY_WITH_HOUR = russian`(?<more>\<(?:${ANY_MONTH}|(?:после)?завтра|сегодня|${WEEKDAY}|(?:числ|недел|месяц|дн)[а-яё]{0,3}|\d-го|\d\.\d\d)(?:,| и| или)? ?)?\<(?:${DAY_PHRASE}) (?:с )?${TIME_PHRASE}\>`;
/** A Tuesday and a Friday: of the first alone, Wednesday is tomorrow. */
const SOME_DAYS = ['2026-02-03', '2026-07-10'];
const isSameDay = (one: string, other: string): boolean =>
  SOME_DAYS.every((today) => dayOf(one, today) === dayOf(other, today));

/** «Завтра купить билеты на 5 января в 14:00» is due tomorrow, and names no hour of that day. */
const withoutHoursOfOthers = (text: string): string =>
  replaceAllMatches(text, DAY_WITH_HOUR, (found, { more }) =>
    more || isSameDay(found, text) || !isSameDay(text.replace(found, ' '), text) ? found : ' '.repeat(found.length),
  );

/** Whether the hour that a text is due at was read from its characters up to `end`. */
export function isHourReadBefore(said: string, end: number): boolean {
  const time = timeIn(heard(said));
  const digits = time ? (time.index ?? 0) + time[0].search(/\d/) : Number.POSITIVE_INFINITY;
  return digits < heard(said.slice(0, end)).length;
}

/** The day and the hour that a text names; null when it names neither, or something impossible. */
export function whenSaid(
  said: string,
  { now = currentTime(), timeZone }: UserClock,
  before?: string | null,
  side?: Side,
): DueParts | null {
  const text = heard(said);
  const today = wallTimeAt(now, timeZone);
  const day = dayOf(text, today.day, side);
  if (day === null) return null;
  const time = timeOfDay(text, day === today.day ? today.hour : 0);
  // An evening that has begun is still this one, and a night that is over is the next.
  const isTonight = !day && !time && !before && says(text, EVENING) && !says(text, MORNING);
  const isOpen = !day || (time && isNightToCome({ day, ...time }, today, text));
  const named = { day: isTonight ? today.day : isOpen ? null : day, time: time ?? partOfDay(text) };
  return named.day || named.time ? named : null;
}

const PARTS_OF_DAY: readonly (readonly [RegExp, number])[] = [
  [MORNING, 9],
  [LUNCH, 12],
  [EVENING, 18],
];
export function partOfDay(text: string): Hour | null {
  const [, hour] = PARTS_OF_DAY.find(([part]) => says(text, part)) ?? [];
  return hour === undefined ? null : { hour, minute: 0 };
}

const NIGHT = russian`\<ноч`;
const NIGHT_ENDS = 5;
const minuteOf = ({ hour, minute }: WallTime): number => hour * 60 + minute;

/** «Сегодня в полночь», «сегодня в 2 ночи», said in the evening */
const isNightToCome = (due: WallTime, now: WallTime, text: string): boolean =>
  due.day === now.day &&
  due.hour < NIGHT_ENDS &&
  minuteOf(due) <= minuteOf(now) &&
  (due.hour === 0 || says(text, NIGHT));

function momentFromNow(text: string, now: Date): Date | null {
  const { count = '1', unit, minutes = 0 } = text.match(FROM_NOW)?.groups ?? {};
  if (!unit) return null;
  const away = Number(count.replace(',', '.')) * LENGTH_MS[unit.toLowerCase()] + Number(minutes) * LENGTH_MS.минут;
  return new Date(now.getTime() + away);
}
