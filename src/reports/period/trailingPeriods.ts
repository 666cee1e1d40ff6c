import { firstMatch, russian } from '../../core/text/russianPattern.ts';
import { dayAway } from '../../core/time/dayAway.ts';
import { addMoscowDays, type ReportPeriod } from '../../core/time/moscowDays.ts';
import { lengthError, type PeriodRule } from './periodRule.ts';

export const FOR_A_SPAN = russian`за \d{1,9} ?(?:недел|месяц|квартал|полугод|год|лет|день|дня|дней|сутк|час)`;
const DAYS = russian`(?:^|[^\d.,])(?<count>\d{1,9}) ?(?<unit>дн|день|сут|недел)`;
const MONTHS = russian`(?:^|[^\d.,])(?<count>\d{1,9}) ?(?<unit>месяц|квартал|полугод|год|лет)`;
const LONGEST = 36_600;

/** The last week has seven days; the last month begins with the same day of the one before. */
function upToToday(count: number, unit: string, today: string): ReportPeriod {
  const dayBefore = dayAway(today, -Math.min(count, LONGEST), unit);
  if (count < 1 || dayBefore < addMoscowDays(today, -LONGEST)) throw lengthError();
  return { from: /^[дсн]/.test(unit) ? addMoscowDays(dayBefore, 1) : dayBefore, to: today };
}

/** «за последние 30 дней», «за 3 месяца» */
export const trailingSpan: PeriodRule = (text, today) => {
  const isLong = FOR_A_SPAN.test(text) || text.includes('последн');
  const said = text.match(DAYS)?.groups ?? (isLong ? text.match(MONTHS)?.groups : undefined);
  return said ? upToToday(Number(said.count), said.unit, today) : null;
};

/** «Понедельник» is no week. */
const ONE_UNIT: readonly RegExp[] = [
  russian`\<(?<unit>недел)`,
  russian`(?<unit>месяц|квартал)`,
  russian`\<(?<unit>пол ?-?года?|полугоди[еяи])\>`,
  russian`\<(?:за|последн[а-я]{0,6}|вес[ья]) (?<unit>год)\>`,
  russian`(?<unit>год)ов(?:ой|ая|ую)\>`,
];

/** «за неделю», «за месяц», «за полгода», «за год» */
export const trailingUnit: PeriodRule = (text, today) => {
  const unit = firstMatch(text, ONE_UNIT)?.groups?.unit;
  return unit ? upToToday(1, unit, today) : null;
};

/** «За всё», but not «за всё лето». */
const ALL_TIME = russian`все ?время|за ?все(?! (?:лето|утро|праздник|каникул|выходн))`;

export const allTime: PeriodRule = (text) => (ALL_TIME.test(text) ? { from: '', to: '' } : null);
