import { numeralsToDigits, sizesToDigits } from '../../../core/text/numerals.ts';
import { allMatches, russian, says } from '../../../core/text/russianPattern.ts';
import type { UserClock } from '../parser/intentTypes.ts';
import { type WallTime, wallTimeAt, weekdayOf } from '../parser/localTime.ts';
import { DAY_PHRASE, dayOf } from '../parser/russianDay.ts';
import { timeOfDay, timesNamed, withSpokenHours } from '../parser/russianTime.ts';

const DAYS = russian`\<(?:${DAY_PHRASE})`;
/** What is counted from another day, or leaves it open. */
const ANY_DAY = russian`\<(?:дн(?:ей|я|и)|день|недел(?:[яиею]|ьк[а-яё]{1,2})|месяц[ае]?|квартал[ае]?|года?|выходн[а-яё]{2,3}|будн[а-яё]{1,3}|праздник[а-яё]{0,3}|весн[а-яё]|лет[оау]|осен[ьи]|зим[а-яё]|накануне|начал[ео]|середин[аеу]|кон(?:ец|ц[аеу])|раньше|позже|перед|после|скоро|числ[оау]|ежедневно|кажд[а-яё]{2,3}|пн|вт|ср|чт|пт|сб|вс)\>`;
const TODAY_OR_SOON = russian`\<(?:час|минут|утр|ноч|вечер|обед|срочн|\d{1,2}:\d{2})`;
const PART_OF_DAY = russian`\<(?:утр|вечер|ноч|дня\>|днем)`;

const NEXT = russian`\<(?:следующ|будущ)`;

const DAY_MS = 86_400_000;

const dayNumber = ({ year, month, day }: WallTime): number => Date.UTC(year, month, day);
const isSameDay = (one: WallTime, other: WallTime): boolean => dayNumber(one) === dayNumber(other);

/** Whether somebody has spoken of that day, and of that hour if there is one. Whoever speaks of time vaguely may mean any. */
export function isDayNamed(due: string, spoken: string, clock: UserClock): boolean {
  const text = withSpokenHours(numeralsToDigits(spoken));
  const isWholeDay = due.length === 10;
  const wall = isWholeDay ? dayIn(due) : wallTimeAt(new Date(due), clock.timeZone);
  const today = wallTimeAt(clock.now ?? new Date(), clock.timeZone);
  const days = allMatches(text, DAYS)
    .map(([phrase]) => dayOf(` на ${phrase.trim()}`, today))
    .filter((day) => day !== null && day !== 'none');
  // «В понедельник», said on a Monday, and «в следующую среду» may be another week's.
  const isOpen = isSameDay(wall, today) || says(text, NEXT);
  const isMeant = (day: WallTime) => isSameDay(day, wall) || (isOpen && weekdayOf(day) === weekdayOf(wall));
  // Small models live in the year of their training.
  if (dayNumber(wall) < dayNumber(today)) return days.some((day) => isSameDay(day, wall));
  const time = timeOfDay(text, true);
  // «В 9» may be tomorrow.
  const isSoon = dayNumber(wall) - dayNumber(today) <= DAY_MS && (time !== null || says(text, TODAY_OR_SOON));
  const isDay =
    isSoon ||
    says(text, ANY_DAY) ||
    days.some(isMeant) ||
    new RegExp(`(?<!\\d)${wall.day}(?!\\d)`).test(sizesToDigits(text));
  if (!isDay || isWholeDay || !time || time === 'impossible' || timesNamed(text) > 1) return isDay;
  // «Ужин в семь» is at 19:00.
  return time.hour === wall.hour || (time.hour + 12 === wall.hour && !says(text, PART_OF_DAY));
}

function dayIn(due: string): WallTime {
  const [year, month, day] = due.split('-').map(Number);
  return { year, month: month - 1, day, hour: 0, minute: 0 };
}
