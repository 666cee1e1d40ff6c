import { numeralsToDigits, ordinalOf } from '../../../core/text/numerals.ts';
import { allMatches, replaceAllMatches, russian, says } from '../../../core/text/russianPattern.ts';
import { normalizeDueDate } from '../../../core/time/dueDates.ts';
import type { UserClock } from '../parser/intentTypes.ts';
import { momentOf, type WallTime, wallTimeAt } from '../parser/localTime.ts';
import { parseRussianDateTime } from '../parser/russianDate.ts';
import { DAY_PHRASE, dayOf, LATER_TODAY, WEEKDAY } from '../parser/russianDay.ts';
import { TIME_PHRASE, timeOfDay, timesNamed, withSpokenHours } from '../parser/russianTime.ts';

const WRITTEN = /^(\d{4})-(\d{2})-(\d{2})(?:[T ](\d{1,2}):(\d{2})(?::\d{2}(?:\.\d+)?)? ?(Z|[+-]\d{2}:?\d{2})?)?$/i;

const timeSaid = (words: string) => timeOfDay(words, true);

/** A deadline as it was written: the day, and the hour if there is one. */
interface Written {
  day: WallTime;
  time: Pick<WallTime, 'hour' | 'minute'> | null;
}

/**
 * The deadline that a model means: a day («2026-12-31») or a moment; null when nobody can say. `said` are the user's
 * own words, which know better than a model what day «пятница» is, and what o'clock «в десять».
 */
export function readDue(given: string, words: string, clock: UserClock): string | null {
  const said = withSpokenHours(numeralsToDigits(words));
  const due = given.trim();
  const written = readWritten(due, said, clock) ?? readWords(due, clock) ?? withTime(due, saidDeadline(said, clock));
  if (!written) return normalizeDueDate(due) ?? parseRussianDateTime(due, clock);
  const { day, time } = asSaid(withSaidHour(written, said), said, clock);
  const ymd = [day.year, day.month + 1, day.day].map((part) => String(part).padStart(2, '0')).join('-');
  if (!time) return normalizeDueDate(ymd);
  const moment = momentOf({ ...day, ...time }, clock.timeZone);
  return normalizeDueDate(ymd) && !Number.isNaN(moment.getTime()) ? moment.toISOString() : null;
}

function readWritten(due: string, said: string, clock: UserClock): Written | null {
  const [, year, month, day, hour, minute, zone] = due.match(WRITTEN) ?? [];
  if (!year) return null;
  const date = { year: Number(year), month: Number(month) - 1, day: Number(day), hour: 0, minute: 0 };
  // Midnight, wherever it strikes, stands for the whole day.
  const isWholeDay = !hour || Number(hour) + Number(minute) === 0;
  const time = isWholeDay ? null : { hour: Number(hour), minute: Number(minute) };
  const moment = new Date(due.replace(' ', 'T'));
  const saidTime = timeSaid(said);
  // «К восьми» as 08:00Z: the hour is the person's own.
  const isOwn = saidTime !== 'impossible' && saidTime?.hour === time?.hour;
  if (!time || !zone || isOwn || Number.isNaN(moment.getTime())) return { day: date, time };
  const wall = wallTimeAt(moment, clock.timeZone);
  return { day: { ...wall, hour: 0, minute: 0 }, time: { hour: wall.hour, minute: wall.minute } };
}

const OTHER_WORDS: Record<string, string> = {
  today: 'сегодня',
  tomorrow: 'завтра',
  sunday: 'воскресенье',
  monday: 'понедельник',
  tuesday: 'вторник',
  wednesday: 'среду',
  thursday: 'четверг',
  friday: 'пятницу',
  saturday: 'субботу',
  среда: 'среду',
  средам: 'среду',
  пн: 'понедельник',
  вт: 'вторник',
  ср: 'среду',
  чт: 'четверг',
  пт: 'пятницу',
  сб: 'субботу',
  вс: 'воскресенье',
};

/** «пятница», «завтра 10:00», "friday" */
function readWords(due: string, clock: UserClock): Written | null {
  const words = due
    .toLowerCase()
    .replace(/[a-zа-яё]+/g, (word) => (Object.hasOwn(OTHER_WORDS, word) ? OTHER_WORDS[word] : word));
  const text = numeralsToDigits(`на ${words}`);
  const day = dayOf(text, wallTimeAt(clock.now ?? new Date(), clock.timeZone));
  const time = timeSaid(text);
  return day && day !== 'none' && time !== 'impossible' ? { day, time } : null;
}

/** A bound of a period as a moment: a day begins at midnight on the user's clock. */
export function readBound(given: string, clock: UserClock): string {
  const due = readDue(given, '', clock);
  const [year, month, day] = /^\d{4}-\d{2}-\d{2}$/.test(due ?? '') ? due!.split('-').map(Number) : [];
  return year
    ? momentOf({ year, month: month - 1, day, hour: 0, minute: 0 }, clock.timeZone).toISOString()
    : (due ?? given);
}

/** «10:00» on the day that was said. */
function withTime(due: string, said: Written | null): Written | null {
  const time = timeSaid(numeralsToDigits(due));
  return said && time !== 'impossible' ? { ...said, time: said.time ?? time } : said;
}

const ANY_DAY = russian`\<(?:${DAY_PHRASE})`;
const ANY_WEEKDAY = russian`\<(?:во?|на|ко?|до) ${WEEKDAY}`;
/** «Накануне», «за день до», «за полчаса до», «на выходных»: the day or hour that was counted out may not be the deadline. */
const BESIDE = russian`\<(?:накануне|раньше|позже|перед\>|после\>|за (?:\w{1,9} )?(?:дн|день|недел|сутки|полчаса|час|минут)|выходн|праздник|нов(?:ому|ый|ого) год|(?:начал|конц|середин)[аеыу] (?!дня))`;

/** «Не сегодня», «с пятницы на», «завтра никак не успею» */
const NOT_THEN = russian`\<не (?:${DAY_PHRASE})|\<со? (?:${DAY_PHRASE})(?= (?:[а-яё]{3,20} )?на\>)|\<(?:${DAY_PHRASE}) (?:[а-яё]{1,20} )?не (?:успе|смо|мо[гж]|получ|выйд|прид)`;

/** «В 7 вечера» names an hour. */
const HOUR_OF_EVENING = russian`\d вечера\>`;

const DATE = '(?:[12]?\\d|3[01])(?:-?(?:го|му))?|[а-яё]{3,12}(?:го|му)';
const OF_MONTH = russian`\<(?:(?:к|до|на) (?<date>${DATE}) числ[ау]|(?<each>${DATE}) числа каждого месяца|(?<end>(?:к|до) конц[уа] месяца))\>`;
/** «К 15 числу» as the next 15th, of this month or of the next one, and «к концу месяца» as its last day. */
const withMonth = (words: string, { day, month, year }: WallTime): string =>
  replaceAllMatches(words, OF_MONTH, (found, { each = '', date = each, end }) => {
    const said = end ? 0 : Number.parseInt(date, 10) || ordinalOf(date);
    if (said === null) return found;
    const due = new Date(Date.UTC(year, said < day ? month + 1 : month, said));
    return ` на ${due.getUTCDate()}.${String(due.getUTCMonth() + 1).padStart(2, '0')}`;
  });

/** «Срок среда» */
const DUE_ON = russian`\<(?:срок|дедлайн)(?: ?[:–—-])?(?= ${WEEKDAY})`;

/** The one day that the user has named, with the hour: «не сегодня, а завтра». */
function saidDeadline(words: string, clock: UserClock): Written | null {
  const now = wallTimeAt(clock.now ?? new Date(), clock.timeZone);
  const said = withMonth(replaceAllMatches(replaceAllMatches(words, NOT_THEN, ' '), DUE_ON, ' на'), now);
  const isClear =
    allMatches(replaceAllMatches(said, HOUR_OF_EVENING, ' '), ANY_DAY).length === 1 && !says(said, BESIDE);
  const day = isClear && dayOf(said, now);
  const time = timeSaid(said);
  return day && day !== 'none' && time !== 'impossible' ? { day, time } : null;
}

const EARLY = russian`\<(?:утр|ноч)`;
/** «Не в семь, а в шесть» */
const NOT_AT = russian`\<не ${TIME_PHRASE}`;
/** «На семь вечера» as 07:00, «без четверти три» as 15:15, and «в 7 утра» as 19:00 */
function withSaidHour(written: Written, words: string): Written {
  const meant = replaceAllMatches(words, NOT_AT, ' ');
  const said = timeSaid(meant);
  if (!written.time || !said || said === 'impossible') return written;
  const isClear = timesNamed(meant) === 1 && !says(words, BESIDE);
  // «Ужин в семь» as 19:00
  if (written.time.hour === said.hour + 12 && !says(words, EARLY)) return written;
  return isClear || said.hour === written.time.hour + 12 ? { ...written, time: said } : written;
}

/** «До 20 числа», said in December, as the January that is long gone */
function notLongAgo(day: WallTime, { now = new Date() }: UserClock): WallTime {
  const yearsAgo = Math.round((now.getTime() - Date.UTC(day.year, day.month, day.day)) / YEAR);
  return { ...day, year: day.year + Math.max(0, yearsAgo) };
}

const DAY = 86_400_000;
const YEAR = 365 * DAY;
const daysFrom = (one: WallTime, other: WallTime): number =>
  (Date.UTC(other.year, other.month, other.day) - Date.UTC(one.year, one.month, one.day)) / DAY;

/** The one day that the user has named is the day that is meant. */
function asSaid(written: Written, words: string, clock: UserClock): Written {
  const said = saidDeadline(words, clock);
  if (!said) return words ? { ...written, day: notLongAgo(written.day, clock) } : written;
  // «В понедельник», said on a Monday
  const isWeekLater = says(words, ANY_WEEKDAY) && daysFrom(said.day, written.day) === 7;
  // «Вечером, часов в семь» names no day.
  const isDay = saidDeadline(replaceAllMatches(words, LATER_TODAY, ' '), clock) !== null;
  return { day: isWeekLater || !isDay ? written.day : said.day, time: written.time ?? said.time };
}
