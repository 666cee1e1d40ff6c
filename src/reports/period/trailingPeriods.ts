import { tx } from '../../core/i18n/translate.ts';
import { russian } from '../../core/text/russianPattern.ts';
import { addMoscowDays, shiftMonths } from '../../core/time/moscowDays.ts';
import type { PeriodRule } from './periodRule.ts';

export const FOR_A_SPAN = russian`за \d{1,9} ?(?:недел|месяц|квартал|полугод|год|лет|день|дня|дней|сутк|час)`;
const LONGEST_SPAN_DAYS = 36_600;
const DAYS = russian`(?<count>\d{1,9}) ?(?<unit>дн|день|сут|недел)`;
const MONTHS = russian`(?<count>\d{1,9}) ?(?<unit>месяц|квартал|год|лет)`;
const MONTHS_IN: Record<string, number> = { месяц: 1, квартал: 3, год: 12, лет: 12 };

/** «за последние 30 дней», «за 3 месяца» */
export const trailingSpan: PeriodRule = (text, today) => {
  const days = text.match(DAYS)?.groups;
  if (days) {
    const length = Number(days.count) * (days.unit === 'недел' ? 7 : 1);
    if (length < 1 || length > LONGEST_SPAN_DAYS) throw spanError();
    return { from: addMoscowDays(today, 1 - length), to: today };
  }
  const months = FOR_A_SPAN.test(text) || text.includes('последн') ? text.match(MONTHS)?.groups : undefined;
  if (!months) return null;
  const length = Number(months.count) * MONTHS_IN[months.unit];
  if (length < 1 || length * 30.5 > LONGEST_SPAN_DAYS) throw spanError();
  return { from: shiftMonths(today, -length), to: today };
};

const FOR_A_YEAR = russian`\<(?:за|последн[а-я]{0,6}) год\>`;

/** «за неделю», «за месяц», «за год» */
export const trailingUnit: PeriodRule = (text, today) => {
  if (text.includes('недел')) return { from: addMoscowDays(today, -6), to: today };
  const months = text.includes('месяц') ? 1 : text.includes('квартал') ? 3 : FOR_A_YEAR.test(text) ? 12 : 0;
  return months ? { from: shiftMonths(today, -months), to: today } : null;
};

const ALL_TIME = russian`все ?время|за ?все`;

export const allTime: PeriodRule = (text) => (ALL_TIME.test(text) ? { from: '', to: '' } : null);

const spanError = () => new Error(tx('Уточните длительность периода.'));
