import { allMatches, russian, says } from '../../../core/text/russianPattern.ts';
import type { UserClock } from '../parser/intentTypes.ts';
import { readDue } from './readDue.ts';

const ON_DAYS = russian`\<(?:кажд(?:ый|ую|ое)|по) (?<day>(?:понедельник|вторник|сред|четверг|пятниц|суббот|воскресень)[а-яё]{0,3})`;
const DAILY = russian`\<(?:каждый (?:день|вечер)|каждое утро|ежедневно)`;

/** «По средам», «раз в месяц», «каждое утро» */
const REPEATS = russian`\<(?:кажд|ежедн|еженед|ежемес|ежекварт|регулярн|постоянн|повтор|раза? в|через день|по [а-яё]{3,15}(?:ам|ям|ым)\>)`;
export const speaksOfRepeat = (text: string): boolean => says(text, REPEATS);

const FREQUENCIES: readonly unknown[] = ['daily', 'weekly', 'monthly'];

/** A rule whose frequency a model could not name takes it from the words: «каждый понедельник» is weekly. */
export function readRepeat(given: unknown, said: string): unknown {
  const rule = typeof given === 'string' ? { frequency: given } : (given as { frequency?: unknown });
  if (FREQUENCIES.includes(rule.frequency)) return { interval: 1, ...rule };
  const words = `${rule.frequency ?? ''} ${said}`;
  const frequency = says(words, DAILY) ? 'daily' : says(words, ON_DAYS) ? 'weekly' : null;
  return frequency ? { interval: 1, ...rule, frequency } : given;
}

/**
 * «Каждый понедельник» begins with the next one, «каждый день» today. Null where the words don't say it, and where the
 * deadline that was given names a day: «18:00» and «каждую пятницу» don't.
 */
export function firstOfRepeats(given: string, said: string, clock: UserClock): string | null {
  const [time = ''] = given.match(/\d{1,2}:\d{2}/) ?? [];
  if (given !== time && !speaksOfRepeat(given)) return null;
  const words = `${given} ${said}`;
  const day = says(words, DAILY) ? 'сегодня' : allMatches(words, ON_DAYS)[0]?.groups?.day;
  return day ? readDue(`${day} ${time}`, said, clock) : null;
}
