import { sizesToDigits } from '../../../core/text/numerals.ts';
import { allMatches, replaceAllMatches, russian, says } from '../../../core/text/russianPattern.ts';
import { isWholeDay } from '../../../core/time/dueDates.ts';
import { ANY_MONTH, monthFromRussianWord } from '../../../core/time/monthNames.ts';
import { addMoscowDays } from '../../../core/time/moscowDays.ts';
import { datesInDigits } from '../../../core/time/spokenDates.ts';
import { partsOf } from '../dates/dueParts.ts';
import { type UserClock, type WallTime, wallTimeAt } from '../dates/localTime.ts';
import { movedDue, SHIFT_PHRASE } from '../dates/movedDue.ts';
import { partOfDay } from '../dates/russianDate.ts';
import { DAY_PHRASE, dayOf } from '../dates/russianDay.ts';
import { timeOfDay, withSpokenHours } from '../dates/russianTime.ts';
import type { Said } from './said.ts';

const DAYS = russian`\<(?:${DAY_PHRASE})`;
/** What is counted from another day, or leaves it open. */
const ANY_DAY = russian`\<(?:(?:во?|на|до|к) ${ANY_MONTH}|дн(?:ей|я|и)|день|недел(?:[яиею]|ьк[а-яё]{1,2})|месяц[ае]?|квартал[ае]?|года?|выходн[а-яё]{2,3}|будн[а-яё]{1,3}|праздник[а-яё]{0,3}|весн[а-яё]|лет[оау]|осен[ьи]|зим[а-яё]|накануне|начал[ео]|середин[аеу]|кон(?:ец|ц[аеу])|раньше|позже|перед|после|скоро|ежедневно|кажд[а-яё]{2,3}|пн|вт|ср|чт|пт|сб|вс)\>`;
const TODAY_OR_SOON = russian`\<(?:час|минут|утр|ноч|вечер|обед|срочн|\d{1,2}:\d{2})`;
const PART_OF_DAY = russian`\<(?:утр|вечер|ноч|дня\>|днем)`;
const EARLIER_OR_LATER = russian`\<(?:раньше|позже|пораньше|попозже|кон(?:ец|ц[аеу]))\>`;

type Times = ReturnType<typeof timesIn>;

/** The days and the hour that a text names. */
export function timesIn(spoken: string, { now = new Date(), timeZone }: UserClock) {
  const text = withSpokenHours(datesInDigits(spoken));
  const today = wallTimeAt(now, timeZone).day;
  const days = allMatches(text, DAYS).map(([phrase]) => dayOf(` на ${phrase.trim()}`, today));
  return { text, today, days: days.filter((day) => typeof day === 'string'), time: timeOfDay(text) };
}

/** What speaks against the deadline that a task gets in place of `before`, perhaps beside other tasks of the answer. */
export function doubtOfDue(due: string, before: string, said: Said, isOnly: boolean): string | null {
  const [last, all] = [said.text, said.spoken].map((text) => timesIn(text, said));
  const told = last.days.length > 0 ? last : all;
  const [next, old] = [due, before].map((one) => wallOf(one, said));
  const half = before && halfUnsaid(next, old, all);
  if (half) return `${half} срока человек не называл. Пришли в due_date только то, что меняется`;
  if (before && !isMovedSo(next, before, said)) return `срок ${due}: сдвиг не тот, что назвал человек`;
  const isSameDay = next.day === old.day;
  const isDay =
    isSameDay ||
    isDayNamed(next.day, told, isOnly && last.days.length > 0, old.day, all.text) ||
    isLeftOpen(next.day, last.days.length > 0 ? last : timesIn(said.meant, said));
  if (!isDay) return `срок ${due} человек не называл`;
  if (isWholeDay(due)) return null;
  // «Напомни в 9», said at ten, means tomorrow.
  const isOver = next.day === all.today && new Date(due) < (said.now ?? new Date()) && !all.days.includes(all.today);
  if (isOver) return 'этот час сегодня уже прошёл: ближайший такой завтра';
  // Earlier messages speak of other tasks, where this one names its hour or keeps the one it has.
  const hours = isSameDay || last.time || next.hour === old.hour ? last : told;
  // «Завтра с утра забор, палубу до понедельника»
  return !isOnly || (isHourNamed(next.hour, hours) && isInPartNamed(next.hour, said.text, last))
    ? null
    : `срок ${due} не в тот час или не в ту часть дня, что назвал человек`;
}

const NEXT = russian`\<(?:следующ|через|после)`;
const WEEKDAYS = ['воскр', 'понед', 'вторн', 'сред', 'четв', 'пятн', 'субб'].map((day) => russian`\<${day}`);

function isDayNamed(
  day: string,
  { text, today, days, time }: Times,
  isFixed: boolean,
  before: string,
  spoken: string,
): boolean {
  // Small models live in the year of their training.
  if (day < today) return days.includes(day);
  // «В 9» may be tomorrow, but «в субботу в 9» is not.
  const isSoon = !isFixed && day <= addMoscowDays(today, 1) && (time !== null || says(text, TODAY_OR_SOON));
  // «В среду» is the next one, or that of the week for which it was planned.
  const from = before > today ? before : today;
  const isNear = day <= addMoscowDays(from, 7) || says(text, NEXT);
  const isWeekday = isNear && says(text, WEEKDAYS[new Date(day).getUTCDay()]);
  // «До 18-го» is the next one, unless another month was spoken of.
  const isNext = day <= addMoscowDays(from, 31) || monthsIn(spoken).includes(monthOf(day));
  return isSoon || isWeekday || days.includes(day) || (isNext && saysDate(text, day));
}

/** «Через 3 дня» */
const IN_DAYS = russian`\<через \d{1,2} (?:день|дня|дней)\>`;

/** Whoever speaks of time vaguely may mean any day, but «после праздников, 11 января» is not in February. */
function isLeftOpen(day: string, { text, today, days }: Times): boolean {
  const vague = days.length === 1 ? replaceAllMatches(text, IN_DAYS, ' ') : text;
  const isOfOtherMonth = saysNumber(text, new Date(day).getUTCDate()) && !saysDate(text, day);
  return day >= today && says(vague, ANY_DAY) && !isOfOtherMonth;
}

const saysNumber = (text: string, number: number): boolean =>
  new RegExp(`(?:^|\\D)${number}(?!\\d)`).test(sizesToDigits(text));

const MONTH = russian`\<(${ANY_MONTH})`;

const monthsIn = (text: string) => allMatches(text, MONTH).map(([, name]) => monthFromRussianWord(name));
const monthOf = (day: string): number => new Date(day).getUTCMonth();

/** «6 числа», but not «6 января» in February */
function saysDate(text: string, day: string): boolean {
  const months = monthsIn(text);
  return saysNumber(text, new Date(day).getUTCDate()) && (months.length === 0 || months.includes(monthOf(day)));
}

const NOON = 12;
const LATE = 22;
/** «В 17, а не в 18» */
const NOT_THEN = russian`\<не (?:в|к|на) \d{1,2}(?::\d\d)?`;

function isHourNamed(hour: number, told: Times): boolean {
  const text = replaceAllMatches(told.text, NOT_THEN, ' ');
  const time = timeOfDay(text);
  // «Ужин в семь» is at 19:00, and nobody comes «в 10» at 22:00.
  const isEvening = hour >= NOON && hour < LATE && !says(text, PART_OF_DAY);
  return !time || time.hour % 24 === hour || saysNumber(text, hour) || (isEvening && saysNumber(text, hour - NOON));
}

/** «Послезавтра утром» leaves no deadline in the afternoon, whatever hour it had before. */
function isInPartNamed(hour: number, text: string, { time }: Times): boolean {
  const part = time || allMatches(text, PART_OF_DAY).length > 1 ? null : partOfDay(text);
  return !part || part.hour < NOON === hour < NOON;
}

const STEP = russian`\<${SHIFT_PHRASE}`;
const HOURS = russian`\<(?:полчаса|час|минут)`;
const PUSHED = russian`\<(?:(?:с|по|ото)?дви[гн]|еще на\>)`;

/** «На день раньше» leads to one day only, and «на час позже» to one hour. */
function isMovedSo(next: WallTime, before: string, said: Said): boolean {
  const steps = allMatches(said.text, STEP).filter(([step]) => says(step, EARLIER_OR_LATER) || says(said.text, PUSHED));
  const due = steps.length === 1 && movedDue(steps[0][0].trim(), said, before);
  const moved = due && wallOf(due, said);
  return !moved || (says(steps[0][0], HOURS) ? moved.hour === next.hour : moved.day === next.day);
}

/** The half of a task's deadline that changes although nobody has spoken of it: «перенеси на 6 января» leaves the hour. */
function halfUnsaid(next: WallTime, old: WallTime, { text, today, days, time }: Times): 'день' | 'время' | null {
  if (says(text, EARLIER_OR_LATER)) return null;
  const isDaySaid = days.length > 0 || says(text, ANY_DAY) || saysDate(text, next.day);
  if (time !== null || says(text, TODAY_OR_SOON))
    return isDaySaid || next.day === old.day || old.day < today ? null : 'день';
  const isMoved = next.hour !== old.hour || next.minute !== old.minute;
  return isDaySaid && isMoved && !saysNumber(text, next.hour) ? 'время' : null;
}

function wallOf(due: string, { timeZone }: UserClock): WallTime {
  const { day, time } = partsOf(due, timeZone) ?? {};
  return { hour: 0, minute: 0, ...time, day: day ?? '' };
}
