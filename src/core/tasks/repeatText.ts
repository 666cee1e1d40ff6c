/*
 * Words a task's repetition as one line in the user's language. The option labels serve for no
 * rule and for an interval of one, the plural forms for longer intervals, and the details that
 * apply follow after commas.
 */
import { tx } from '../i18n/translate.ts';
import { pluralForm } from '../text/plural.ts';
import { formatDueDate } from '../time/dueDates.ts';
import type { RepeatRule } from './taskTypes.ts';

export const REPEAT_OPTIONS = [
  { value: 'none', label: 'Не повторять' },
  { value: 'daily', label: 'Каждый день' },
  { value: 'weekly', label: 'Каждую неделю' },
  { value: 'monthly', label: 'Каждый месяц' },
] as const;

/**
 * Each tuple is spread into pluralForm in this order, so an interval of 2 with `weekly` reads «Раз
 * в 2 недели».
 */
const PERIODS: Record<RepeatRule['frequency'], readonly [one: string, few: string, many: string]> = {
  daily: ['день', 'дня', 'дней'],
  weekly: ['неделю', 'недели', 'недель'],
  monthly: ['месяц', 'месяца', 'месяцев'],
};

/** «Раз в 2 недели, до 31.12.2026»: all that a person can set of a repetition. */
export function repeatText(rule: RepeatRule | null): string {
  const label = tx(REPEAT_OPTIONS.find(({ value }) => value === (rule?.frequency ?? 'none'))?.label);
  if (!rule) return label;
  const { frequency, interval, month_day: day, until, scheduled_due: date } = rule;
  // A detail that does not apply comes out falsy and is filtered away before the join. A monthly
  // rule with interval 1 and day 15 gives «Каждый месяц, 15-го числа».
  return [
    interval > 1
      ? tx('Раз в {n} {period}', { n: interval, period: pluralForm(interval, ...PERIODS[frequency]) })
      : label,
    frequency === 'monthly' && day && tx('{day}-го числа', { day }),
    until && tx('до {date}', { date: formatDueDate(until) }),
    date && tx('этот раз перенесён с {date}', { date: formatDueDate(date) }),
  ]
    .filter(Boolean)
    .join(', ');
}
