import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { isWholeDay } from '../../../../core/time/dueDates.ts';
import { DAY_PHRASE } from '../../parser/russianDay.ts';

const BY = russian`\<на (?:(?<count>\d{1,3}) )?(?<unit>дн(?:я|ей)|день|недел(?:ю|и|ь)|месяц(?:а|ев)?)\>(?! рожд)`;
/** «На неделю назад», but not «неделю назад» */
const EARLIER = russian`\<(?:раньше|назад на|на (?:[а-яё\d]{1,9} ){1,2}назад)\>`;
const DAY = russian`\<(?:${DAY_PHRASE})`;

/** «Сдвинь на неделю» counts from the day that a task has, and not from today; null where the words name a day. */
export function movedDay(text: string, title: string, before: string): string | null {
  const said = numeralsToDigits(text);
  const { count = 1, unit } = said.match(BY)?.groups ?? {};
  if (!unit || says(title, BY) || says(replaceAllMatches(said, BY, ' '), DAY)) return null;
  const by = Number(count) * (says(text, EARLIER) ? -1 : 1);
  const day = new Date(`${before}T00:00:00Z`);
  const date = day.getUTCDate();
  if (unit.startsWith('месяц')) {
    day.setUTCMonth(day.getUTCMonth() + by);
    // A month after 31 January comes the last day of February.
    if (day.getUTCDate() !== date) day.setUTCDate(0);
  } else day.setUTCDate(date + by * (unit.startsWith('недел') ? 7 : 1));
  return day.toISOString().slice(0, 10);
}

const BY_HOURS = russian`\<на (?:(?<half>полчаса)|(?:(?<hours>\d{1,2}(?:,\d)?) )?час(?:а|ов)?|(?<minutes>\d{1,3}) минут) (?:по)?(?<way>позже|раньше)\>`;

/** «На полчаса раньше» counts from the hour that a task has; null where it has none, or where nobody says so. */
export function movedHour(text: string, before: string): string | null {
  const { half, hours = '1', minutes, way } = numeralsToDigits(text).match(BY_HOURS)?.groups ?? {};
  if (!way || isWholeDay(before)) return null;
  const by = half ? 30 : Number(minutes ?? 60 * Number(hours.replace(',', '.')));
  return new Date(Date.parse(before) + by * (way === 'раньше' ? -1 : 1) * 60_000).toISOString();
}
