import { numeralsToDigits } from '../../../core/text/numerals.ts';
import { normalizeDueDate } from '../../../core/time/dueDates.ts';
import type { UserClock } from '../parser/intentTypes.ts';
import { momentOf, type WallTime, wallTimeAt } from '../parser/localTime.ts';
import { parseRussianDateTime } from '../parser/russianDate.ts';
import { dayOf } from '../parser/russianDay.ts';
import { timeOfDay } from '../parser/russianTime.ts';

const WRITTEN = /^(\d{4})-(\d{2})-(\d{2})(?:[T ](\d{1,2}):(\d{2})(?::\d{2}(?:\.\d+)?)? ?(Z|[+-]\d{2}:?\d{2})?)?$/i;

/** The deadline that a model has written: a day («2026-12-31») or a moment; null when nobody can say. */
export function readDue(given: string, clock: UserClock): string | null {
  const due = given.trim();
  const wall = readWritten(due, clock) ?? readWords(due, clock);
  if (!wall) return normalizeDueDate(due) ?? parseRussianDateTime(due, clock);
  const ymd = [wall.year, wall.month + 1, wall.day].map((part) => String(part).padStart(2, '0')).join('-');
  // Midnight, wherever it strikes, stands for the whole day.
  if (wall.hour + wall.minute === 0) return normalizeDueDate(ymd);
  const moment = momentOf(wall, clock.timeZone);
  return normalizeDueDate(ymd) && !Number.isNaN(moment.getTime()) ? moment.toISOString() : null;
}

function readWritten(due: string, clock: UserClock): WallTime | null {
  const [, year, month, day, hour = 0, minute = 0, zone] = due.match(WRITTEN) ?? [];
  if (!year) return null;
  const moment = new Date(due.replace(' ', 'T'));
  const isElsewhere = zone && Number(hour) + Number(minute) > 0 && !Number.isNaN(moment.getTime());
  return isElsewhere
    ? wallTimeAt(moment, clock.timeZone)
    : {
        year: Number(year),
        month: Number(month) - 1,
        day: Number(day),
        hour: Number(hour),
        minute: Number(minute),
      };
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
};

/** «пятница», «завтра 10:00», "friday" */
function readWords(due: string, clock: UserClock): WallTime | null {
  const words = due
    .toLowerCase()
    .replace(/[a-zа-яё]+/g, (word) => (Object.hasOwn(OTHER_WORDS, word) ? OTHER_WORDS[word] : word));
  const text = numeralsToDigits(`на ${words}`);
  const day = dayOf(text, wallTimeAt(clock.now ?? new Date(), clock.timeZone));
  const time = timeOfDay(text, true);
  return day && day !== 'none' && time !== 'impossible' ? { ...day, hour: 0, minute: 0, ...time } : null;
}

/** A bound of a period as a moment: a day begins at midnight on the user's clock. */
export function readBound(given: string, clock: UserClock): string {
  const due = readDue(given, clock);
  const [year, month, day] = /^\d{4}-\d{2}-\d{2}$/.test(due ?? '') ? due!.split('-').map(Number) : [];
  return year
    ? momentOf({ year, month: month - 1, day, hour: 0, minute: 0 }, clock.timeZone).toISOString()
    : (due ?? given);
}
