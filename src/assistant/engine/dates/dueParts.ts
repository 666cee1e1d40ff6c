import { currentTime } from '../../../core/time/currentTime.ts';
import { dueAt, dueDateParts, isWholeDay } from '../../../core/time/dueDates.ts';
import { addMoscowDays } from '../../../core/time/moscowDays.ts';
import { type Hour, momentOf, type UserClock, wallTimeAt } from './localTime.ts';

/** What somebody has said of a deadline: a day, an hour or both. */
export interface DueParts {
  day?: string | null;
  time?: Hour | null;
}

const END_OF_WORKDAY: Hour = { hour: 18, minute: 0 };

/**
 * The deadline that is meant. Of one that is there, what was not named stays, unless that would be over by now; an hour
 * alone is the next such hour, and a day alone ends with the working day.
 */
export function dueFrom({ day, time }: DueParts, clock: UserClock, before?: string | null): string {
  const { now = currentTime(), timeZone } = clock;
  const old = before ? partsOf(before, timeZone) : null;
  if (day && !time && old && !old.time) return day;
  const { hour, minute } = time ?? old?.time ?? END_OF_WORKDAY;
  const on = (date: string) => momentOf({ day: date, hour, minute }, timeZone);
  if (day) return dueAt(on(day));
  const { day: today } = wallTimeAt(now, timeZone);
  const next = [old?.day, today].find((date) => date && on(date) > now);
  return dueAt(on(next ?? addMoscowDays(today, 1)));
}

/** A deadline on the user's clock, without an hour when it means the whole day. */
export function partsOf(due: string, timeZone?: string): DueParts | null {
  const parts = dueDateParts(due);
  if (!parts || isWholeDay(due)) return parts ? { day: parts.ymd, time: null } : null;
  const { day, ...time } = wallTimeAt(new Date(due), timeZone);
  return { day, time };
}
