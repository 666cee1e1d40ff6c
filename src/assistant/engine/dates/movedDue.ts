import { numeralsToDigits } from '../../../core/text/numerals.ts';
import { russian } from '../../../core/text/russianPattern.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import { dayAway } from '../../../core/time/dayAway.ts';
import { dueAt } from '../../../core/time/dueDates.ts';
import { dueFrom, partsOf } from './dueParts.ts';
import { type UserClock, wallTimeAt } from './localTime.ts';

const UNIT = '(?:полчаса|минут|час|ден|дн|сут|недел|месяц)';
const WAY = '(?:(?:по)?(?:позже|раньше)|вперед|назад|дальше)';
/** A piece for `russian` patterns: «на день позже», «на 2 часа раньше», «на неделю». */
export const SHIFT_PHRASE = String.raw`(?:${WAY} )?на (?:(?:\d{1,3}|[а-яё]{2,12}) ?)?${UNIT}[а-яё]{0,3}(?: ${WAY})?`;

const SHIFT = russian`^(?:(?<way>${WAY}) )?на (?:(?<count>\d{1,3}(?:,5)?) ?)?(?<unit>${UNIT})[а-яё]{0,3}(?: (?<wayBehind>${WAY}))?[.!]?$`;
const EARLIER = /раньше|назад/i;

/** Of an hour and its parts */
export const LENGTH_MS: Record<string, number> = { полчаса: 1_800_000, час: 3_600_000, минут: 60_000 };

/**
 * The deadline that comes so much later or earlier than the one that is there; one that is over is put off from now. Null
 * when the text names no such step, or there is nothing that it could be counted from.
 */
export function movedDue(said: string, clock: UserClock, before?: string | null): string | null {
  const { way, wayBehind = way, count = '1', unit } = numeralsToDigits(said).match(SHIFT)?.groups ?? {};
  if (!unit) return null;
  const { now = currentTime(), timeZone } = clock;
  const isEarlier = EARLIER.test(wayBehind ?? '');
  const steps = Number(count.replace(',', '.')) * (isEarlier ? -1 : 1);
  const old = before ? partsOf(before, timeZone) : null;
  const length = LENGTH_MS[unit.toLowerCase()];
  if (length) {
    if (!before || !old?.time) return null;
    const from = isEarlier ? Date.parse(before) : Math.max(Date.parse(before), now.getTime());
    return dueAt(new Date(from + steps * length));
  }
  const { day: today } = wallTimeAt(now, timeZone);
  const isAhead = old?.day && (old.time ? new Date(before!) > now : old.day >= today);
  const from = isAhead || isEarlier ? old?.day : today;
  return from && Number.isInteger(steps)
    ? dueFrom({ day: dayAway(from, steps, unit), time: null }, clock, before)
    : null;
}
