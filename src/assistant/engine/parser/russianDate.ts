import { numeralsToDigits } from '../../../core/text/numerals.ts';
import { replaceAllMatches, russian, says } from '../../../core/text/russianPattern.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import { MONTHS } from '../../../core/time/monthNames.ts';
import type { UserClock } from './intentTypes.ts';
import { momentOf, wallTimeAt } from './localTime.ts';
import { DAY_PHRASE, dayOf } from './russianDay.ts';
import { TIME_PHRASE, timeOfDay, withSpokenHours } from './russianTime.ts';

const START_OF_WORKDAY = 9;
const END_OF_WORKDAY = 18;
const MORNING = russian`\<утром\>`;
const MINUTE_MS = 60_000;

const FROM_NOW = russian`через (?:(?<count>\d{1,5}(?:[.,]\d)?) ?)?(?<unit>полчаса|час|минут)`;
/** «счёт 12 от 5 декабря», «пункт 4.1 договора» */
const NO_DEADLINE = russian`\<(?:от|верси[июя]|раздел[ае]?|пункт[аеу]?|глав[аеуы]|стать[еиюя]) \d{1,2}(?:\.\d{1,2}(?:\.\d{2,4})?| ${MONTHS}(?: \d{4})?)`;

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
 * means the end of the working day, a morning its beginning. Null when the text names neither, or something impossible.
 */
export function parseRussianDateTime(said: string, clock: Date | UserClock = {}): string | null {
  const { now = currentTime(), timeZone } = clock instanceof Date ? { now: clock } : clock;
  const text = withSpokenHours(replaceAllMatches(numeralsToDigits(said), NO_DEADLINE));
  const soon = momentFromNow(text, now);
  if (soon) return soon.toISOString();

  const today = wallTimeAt(now, timeZone);
  const hours = timeOfDay(text);
  // «Завтра в 45 школу» names the day alone.
  const time = hours === 'impossible' ? null : hours;
  const day = dayOf(text, today);
  if (!day || (!time && day === 'none')) return null;

  const date = day === 'none' ? today : day;
  const hour = says(text, MORNING) ? START_OF_WORKDAY : END_OF_WORKDAY;
  return momentOf({ ...date, ...(time ?? { hour, minute: 0 }) }, timeZone).toISOString();
}

function momentFromNow(text: string, now: Date): Date | null {
  const match = text.match(FROM_NOW)?.groups;
  if (!match) return null;
  const minutes = { полчаса: 30, час: 60, минут: 1 }[match.unit.toLowerCase()] ?? 0;
  return new Date(now.getTime() + Number(match.count?.replace(',', '.') ?? 1) * minutes * MINUTE_MS);
}
