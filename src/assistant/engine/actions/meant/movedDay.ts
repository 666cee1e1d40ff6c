import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { DAY_PHRASE } from '../../parser/russianDay.ts';

const BY = russian`\<на (?:(?<count>\d{1,3}) )?(?<unit>дн(?:я|ей)|день|недел(?:ю|и|ь)|месяц(?:а|ев)?)\>(?! рожд)`;
const EARLIER = russian`\<раньше\>`;
const DAY = russian`\<(?:${DAY_PHRASE})`;

/** «Сдвинь на неделю» counts from the day that a task has, and not from today; null where the words name a day. */
export function movedDay(text: string, title: string, before: string): string | null {
  const said = numeralsToDigits(text);
  const { count = 1, unit } = said.match(BY)?.groups ?? {};
  if (!unit || says(title, BY) || says(replaceAllMatches(said, BY, ' '), DAY)) return null;
  const by = Number(count) * (says(text, EARLIER) ? -1 : 1);
  const day = new Date(`${before.slice(0, 10)}T00:00:00Z`);
  if (unit.startsWith('месяц')) day.setUTCMonth(day.getUTCMonth() + by);
  else day.setUTCDate(day.getUTCDate() + by * (unit.startsWith('недел') ? 7 : 1));
  return day.toISOString().slice(0, 10);
}
