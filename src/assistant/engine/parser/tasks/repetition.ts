import type { RepeatRule } from '../../../../core/tasks/taskTypes.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { russian, textAfter } from '../../../../core/text/russianPattern.ts';
import { currentTime } from '../../../../core/time/currentTime.ts';
import { MONTHS } from '../../../../core/time/monthNames.ts';
import { WEEKDAY } from '../../../../core/time/weekdayNames.ts';
import { type UserClock, wallTimeAt } from '../../dates/localTime.ts';
import { parseRussianDateTime } from '../../dates/russianDate.ts';
import { dayOf } from '../../dates/russianDay.ts';

interface Repetition {
  rule: RepeatRule;
  /** The text without it, in which the first deadline stands: «каждый понедельник в 8» → «в понедельник в 8». */
  rest: string;
}

interface Wording {
  said: RegExp;
  /** What it repeats by, where it names no unit. */
  by?: string;
  /** What it says of the first deadline. */
  first?(groups: Record<string, string | undefined>): string;
}

const EACH = 'кажд(?:ый|ую|ое|ые|ого)';
const NUMBER = String.raw`(?:\d{1,3}|две|два|три|четыре|пять|шесть|десять)`;
const DATE = String.raw`(?<date>\d{1,2})(?:-?[а-яё]{1,3})? числ[оау]`;
/** «Каждый месяц 5-го», but not «5-го и 20-го»: a series has one day a month. */
const DAY_IN_MONTH = String.raw`(?:\>(?!,? \d{1,2}(?:-?(?:го|е))?(?: числ[оа])?,? и \d)(?:,? (?:до )?(?<date>\d{1,2})-?(?:го|е)(?: числ[оа])?)?)`;
const onDate = ({ date }: Record<string, string | undefined>): string => (date ? `${date} числа` : '');
const ON_WEEKDAYS = '(?:(?:понедельник|вторник|сред|четверг|пятниц|суббот)ам|воскресеньям)';
/** A series has one day a week. */
const ONLY_ONE = `(?!,? (?:и )?(?:по )?(?:${WEEKDAY}|${ON_WEEKDAYS}))`;
/** A piece for `russian` patterns: where a repetition begins. */
export const REPEATED = String.raw`(?:${EACH}|по (?:утрам|вечерам|будням|выходным|${ON_WEEKDAYS})|раз в|еже(?:дневн|недельн|месячн|годн)о)\>`;

/** «Отчёт за каждый день», «меню на каждый день» */
const start = (words: string): RegExp => russian`\<(?<of>(?:за|на|про|о) )?(?:${words})\>`;

const WORDINGS: readonly Wording[] = [
  {
    said: start(`(?:${EACH} (?<day>${WEEKDAY})|по (?<days>${ON_WEEKDAYS}))${ONLY_ONE}`),
    by: 'неделя',
    first: ({ day, days }) => `в ${day ?? days}`,
  },
  { said: start('(?:каждое|каждый|по) (?<part>утр|вечер)(?:о|ам)?'), by: 'день', first: ({ part }) => `${part}ом` },
  { said: start(`${EACH} ${DATE}`), by: 'месяц', first: onDate },
  { said: start(String.raw`${EACH} (?<day>\d{1,2} (?:${MONTHS.join('|')}))`), by: 'год', first: ({ day = '' }) => day },
  {
    said: start(
      `(?:${EACH}|раз в) (?:(?<count>${NUMBER}) )?(?<unit>день|дня|дней|недел[юиь]|месяц(?:а|ев)?|квартал|полгода|год)${DAY_IN_MONTH}`,
    ),
    first: onDate,
  },
  { said: start(`еже(?<unit>дневно|недельно|месячно|годно)${DAY_IN_MONTH}`), first: onDate },
];

/** «Каждый год» is every twelfth month. */
const UNITS: readonly (readonly [begins: RegExp, frequency: RepeatRule['frequency'], interval: number])[] = [
  [/^д/i, 'daily', 1],
  [/^н/i, 'weekly', 1],
  [/^м/i, 'monthly', 1],
  [/^к/i, 'monthly', 3],
  [/^п/i, 'monthly', 6],
  [/^г/i, 'monthly', 12],
];

const UNTIL = russian`\<(?:до|по) (?<day>\d{1,2}(?:\.\d{1,2}(?:\.\d{2,4})?| ${MONTHS}(?: \d{4})?))(?=$|[\s,.;!])`;

/** «Раз в две недели по четвергам» */
const EVERY_FEW_WEEKS = russian`\<(?:${EACH}|раз в) (?<count>${NUMBER}) недели\>`;

/** How often a task is to come back: «каждый день в 8», «раз в две недели до 1 марта». Null when the text says nothing of it. */
export function readRepetition(text: string, { now = currentTime(), timeZone }: UserClock = {}): Repetition | null {
  const { day: today } = wallTimeAt(now, timeZone);
  for (const { said, by = '', first } of WORDINGS) {
    const match = text.match(said);
    const { of, count, unit = by, ...groups } = match?.groups ?? {};
    if (!match || of) continue;
    const [, frequency = 'daily', months = 1] = UNITS.find(([begins]) => begins.test(unit)) ?? [];
    const around = [text.slice(0, match.index), textAfter(match)];
    const weeks = by === 'неделя' ? around.join(' ').match(EVERY_FEW_WEEKS) : null;
    const rule = { frequency, interval: months * Number(numeralsToDigits(count ?? weeks?.groups?.count ?? '1')) };
    const end = around.join(' ').match(UNTIL);
    const until = end && dayOf(` до ${end.groups?.day}`, today);
    const [before, behind] = around.map((part) => part.replace(end?.[0] ?? '', ' ').replace(weeks?.[0] ?? '', ' '));
    const beginning = (day: string) => `${before} ${day} ${behind}`;
    const day = first?.(groups) ?? '';
    const rest = beginning(frequency === 'weekly' && isStillToday(beginning(day), { now, timeZone }) ? 'сегодня' : day);
    return { rule: { ...rule, ...(until && { until }) }, rest };
  }
  return null;
}

/** «В пятницу», said on a Friday, is the next one, but «каждую пятницу» begins with this one while its hour is ahead. */
function isStillToday(firstDue: string, { now, timeZone }: UserClock & { now: Date }): boolean {
  const yesterday = new Date(now.getTime() - 86_400_000);
  const due = parseRussianDateTime(firstDue, { now: yesterday, timeZone });
  const moment = new Date(due ?? 0);
  return moment > now && wallTimeAt(moment, timeZone).day === wallTimeAt(now, timeZone).day;
}

const MEANT = start(REPEATED);

/** Says nothing of what is written, or the chat would take it for a claim. */
export const NO_SERIES = 'Сама эта задача не вернётся: повторять их я умею раз в день, неделю или месяц.';

/** «Каждые 2 часа», «по вторникам и четвергам»: what no series of tasks can do. */
export function repeatsOtherwise(text: string): boolean {
  const match = text.match(MEANT);
  return match !== null && !match.groups?.of && !readRepetition(text);
}
