/*
 * Checks which Russian phrases yield a repeat rule, which merely speak of repeating, and when a
 * rule supplied by a model gives way to the user's words.
 */
import { expect, test } from 'vitest';
import { firstOfRepeats, readRepeat, repeatSaid, speaksOfRepeat } from './readRepeat.ts';

const MONDAY = { timeZone: 'Europe/Moscow', now: new Date('2026-12-28T08:00:00Z') };

// An ordinal multiplies the interval of a weekday, so «второй вторник» gives 2, but before «число»
// it is the date and the interval stays 1.
test.each([
  ['по средам разбирать бокс', 'weekly', 1, '2026-12-30'],
  ['раз в неделю, по четвергам', 'weekly', 1, '2026-12-31'],
  ['каждый второй вторник', 'weekly', 2, '2026-12-29'],
  ['каждое пятое число', 'monthly', 1, '2027-01-05'],
  ['по 15-м числам', 'monthly', 1, '2027-01-15'],
  ['ежедневно', 'daily', 1, '2026-12-28'],
  ['раз в две недели', 'weekly', 2, null],
  ['ежеквартально', 'monthly', 3, null],
])('«%s» is %s, each %d, from %s', (text, frequency, interval, first) => {
  expect(repeatSaid(text)).toEqual({ frequency, interval });
  expect(firstOfRepeats('', text, MONDAY)).toBe(first);
});

// «На» before «каждый день» and the non-ordinal «рабочий» make a match unsure: it still counts as
// speaking of repeats, but gives no rule.
test.each([
  ['проверить каждую фару', false],
  ['разложить по шкафам', false],
  ['с понедельника по пятницу', false],
  ['меню на каждый день', true],
  ['три раза в неделю', true],
  ['каждый рабочий день', true],
])('«%s» has no rule', (text, speaks) => {
  expect(repeatSaid(text)).toBeNull();
  expect(speaksOfRepeat(text)).toBe(speaks);
});

// Rules are compared by length in days: 7 against 14 is replaced, while daily by 14 equals two
// weeks and stays.
test.each([
  [{ frequency: 'weekly' }, 'Раз в две недели смазывать ворота', { frequency: 'weekly', interval: 2 }],
  [{ frequency: 'monthly' }, 'Пол мыть ежедневно, а окна раз в месяц', { frequency: 'monthly', interval: 1 }],
  [{ frequency: 'daily', interval: 14 }, 'Раз в две недели', { frequency: 'daily', interval: 14 }],
])('the rule %j for «%s» is %j', (given, said, rule) => expect(readRepeat(given, said)).toEqual(rule));
