import { orderInRussian } from '../../../core/i18n/englishOrder.ts';
import { normalizeDueDate } from '../../../core/time/dueDates.ts';
import { type DueParts, dueFrom, partsOf } from '../dates/dueParts.ts';
import { momentOf, type UserClock, wallTimeAt } from '../dates/localTime.ts';
import { movedDue } from '../dates/movedDue.ts';
import { parseRussianDateTime, whenSaid } from '../dates/russianDate.ts';
import type { Side } from '../dates/russianDay.ts';

const WRITTEN = /^(\d{4}-\d{2}-\d{2})(?:[T ](\d{1,2}):(\d{2})(?::\d{2}(?:\.\d+)?)? ?(Z|[+-]\d{2}:?\d{2})?)?$/i;

/**
 * The deadline that a model has written: a day («2026-12-31») or a moment; null when nobody can say. What it leaves out of
 * one that is there stays.
 */
export function readDue(given: string, clock: UserClock, before?: string | null): string | null {
  const due = given.trim();
  const moved = movedDue(due, clock, before);
  if (moved) return moved;
  const parts = readPoint(due, clock, 'next', before);
  if (!parts) return parseRussianDateTime(due, clock, before);
  return parts.time || before ? dueFrom(parts, clock, before) : (parts.day ?? null);
}

/** «2026-12-31», «пятница», «завтра 10:00», "friday" */
const readPoint = (due: string, clock: UserClock, side: Side, before?: string | null): DueParts | null =>
  readWritten(due, clock) ??
  whenSaid(`на ${orderInRussian(due) ?? due}`, clock, before, side) ??
  partsOf(normalizeDueDate(due) ?? '');

function readWritten(due: string, { timeZone }: UserClock): DueParts | null {
  const [, written, hour = 0, minute = 0, zone] = due.match(WRITTEN) ?? [];
  const day = normalizeDueDate(written);
  if (!day) return null;
  const moment = new Date(due.replace(' ', 'T'));
  const time = { hour: Number(hour), minute: Number(minute) };
  const isElsewhere = zone && time.hour + time.minute > 0 && !Number.isNaN(moment.getTime());
  const wall = isElsewhere ? wallTimeAt(moment, timeZone) : { day, ...time };
  // Midnight, wherever it strikes, stands for the whole day.
  return { day: wall.day, time: wall.hour + wall.minute > 0 ? wall : null };
}

/** A bound of a period as a moment: a day begins at midnight on the user's clock. */
export function readBound(given: string, clock: UserClock, side: Side): string {
  const { day, time } = readPoint(given.trim(), clock, side) ?? {};
  return day ? momentOf({ day, hour: 0, minute: 0, ...time }, clock.timeZone).toISOString() : given;
}
