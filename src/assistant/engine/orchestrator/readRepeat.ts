import { numeralsToDigits, ordinalOf } from '../../../core/text/numerals.ts';
import { allMatches, russian, says } from '../../../core/text/russianPattern.ts';
import type { UserClock } from '../parser/intentTypes.ts';
import { addDays, wallTimeAt } from '../parser/localTime.ts';
import { readDue } from './readDue.ts';

const WEEKDAY = '(?:(?:понедельник|вторник|сред|четверг|пятниц|суббот|воскресень)[а-яё]{0,3}|пн|вт|ср|чт|пт|сб|вс)';

/** All that can come back: whoever checks «каждую фару» does it once. */
const PERIODS: readonly [period: string, frequency: string, interval: number][] = [
  ['(?:день|дн[а-яё]{1,5}|сут[а-яё]{1,5}|утр[а-яё]{1,5}|вечер[а-яё]{0,4}|ноч[а-яё]{1,4})', 'daily', 1],
  [`(?:недел[а-яё]{1,4}|${WEEKDAY})`, 'weekly', 1],
  ['(?:месяц[а-яё]{0,2}|месячно|числ[а-яё]{1,3})', 'monthly', 1],
  ['квартал[а-яё]{0,4}', 'monthly', 3],
  ['полгода', 'monthly', 6],
  ['год[а-яё]{0,3}', 'monthly', 12],
];
const PERIOD = PERIODS.map(([period]) => period);
const KINDS = PERIODS.map(([period, frequency, interval]) => ({ is: russian`^${period}$`, frequency, interval }));

/** «Каждый второй вторник», «раз в 2 недели», «каждое 5-е число», «по средам», «еженедельно» */
export const REPEATS = russian`\<(?:(?<beside>на|\d{1,2}) )?(?:(?:кажд[а-яё]{2,3}|раз во?|по(?= (?:\S{1,12} )?[а-яё]{3,12}[ая]м\>)) (?:(?<nth>[а-яё\d-]{1,12}) )?|еже)(?<period>${PERIOD})\>(?<ofMonth> (?:кажд[а-яё]{2,3} )?месяц)?`;
/** Again and again, though no rule says how often: «2 раза в неделю», «по будням». */
export const REPEATS_LOOSELY = russian`\<(?:регулярн|постоянн|повтор|раза в\>|через день\>|по (?:будн|выходн|праздник)[а-яё]{1,3}м\>)`;

interface Said {
  frequency: string;
  interval: number;
  period: string;
  /** Of the month. */
  date?: number;
  /** «Меню на каждый день» is written once, and «5 раз в неделю» and «каждую вторую среду месяца» have no rule. */
  isSure: boolean;
}

const repeatsIn = (text: string): Said[] =>
  allMatches(numeralsToDigits(text), REPEATS).flatMap(({ groups = {} }) => {
    const { beside, nth = '', period, ofMonth } = groups;
    const kind = KINDS.find(({ is }) => says(period, is));
    const count = nth ? (ordinalOf(nth) ?? Number.parseInt(nth, 10)) : 1;
    const date = count && /^числ/i.test(period) ? count : undefined;
    const interval = (kind?.interval ?? 1) * (date ? 1 : count || 1);
    return kind
      ? { frequency: kind.frequency, interval, period, date, isSure: !beside && count > 0 && !(ofMonth && !date) }
      : [];
  });

export const speaksOfRepeat = (text: string): boolean => repeatsIn(text).length > 0 || says(text, REPEATS_LOOSELY);

/** The rule that the words ask for. */
export function repeatSaid(text: string): { frequency: string; interval: number } | null {
  const [said] = repeatsIn(text).filter(({ isSure }) => isSure);
  return said ? { frequency: said.frequency, interval: said.interval } : null;
}

const DAYS: Record<string, number> = { daily: 1, weekly: 7, monthly: 30 };

/** A rule as the words have it, where a model could not name its frequency or its interval: «раз в две недели» is no "weekly". */
export function readRepeat(given: unknown, words: string): unknown {
  const rule = (typeof given === 'string' ? { frequency: given } : given) as { frequency?: string; interval?: number };
  const { frequency = '', interval = 1 } = rule;
  const said = repeatsIn(`${frequency} ${words}`).filter(({ isSure }) => isSure);
  const lasts = DAYS[frequency] * interval;
  const isSaid = said.some((one) => DAYS[one.frequency] * one.interval === lasts);
  if (lasts && (isSaid || said.length === 0)) return { ...rule, interval };
  return said.length > 0 ? { ...rule, frequency: said[0].frequency, interval: said[0].interval } : given;
}

/**
 * «Каждый понедельник» begins with the next one, «каждый день» today. Null where the words don't say it, and where the
 * deadline that was given names a day: «18:00» and «каждую пятницу» don't.
 */
export function firstOfRepeats(given: string, words: string, clock: UserClock): string | null {
  const [time = ''] = given.match(/\d{1,2}:\d{2}/) ?? [];
  if (given !== time && !speaksOfRepeat(given)) return null;
  const said = repeatsIn(`${given} ${words}`);
  const { period, date, frequency } = said.find((one) => one.date || says(one.period, ONLY_WEEKDAY)) ?? said[0] ?? {};
  const day = date ? nextDate(date, clock) : frequency === 'daily' ? 'сегодня' : period;
  return day ? readDue(`${day} ${time}`.trim(), words, clock) : null;
}

const ONLY_WEEKDAY = russian`^${WEEKDAY}$`;

/** The next 5th of a month. */
function nextDate(date: number, { now = new Date(), timeZone }: UserClock): string {
  const today = wallTimeAt(now, timeZone);
  const ahead = Array.from({ length: 62 }, (_, days) => addDays(today, days)).find(({ day }) => day === date) ?? today;
  return `${ahead.day}.${ahead.month + 1}.${ahead.year}`;
}
