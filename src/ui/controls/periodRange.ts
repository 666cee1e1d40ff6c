/*
 * Turns the choice of a period into its first and last day, and a range of own days into a short
 * label. Days are "YYYY-MM-DD" strings, both ends belong to the range, and an empty string means
 * no limit. Both functions put own days in order first, so callers may pass them either way round.
 */
import { getLanguage } from '../../core/i18n/language.ts';
import { tx } from '../../core/i18n/translate.ts';
import { shortDayLabel } from '../../core/time/dayLabels.ts';
import { addMoscowDays, orderRange, parseYmd, type ReportPeriod, shiftMonths } from '../../core/time/moscowDays.ts';

export const PERIOD_PRESETS = [
  { id: 'today', label: 'Сегодня' },
  { id: 'yesterday', label: 'Вчера' },
  { id: 'week', label: 'Неделя' },
  { id: 'month', label: 'Месяц' },
  { id: 'custom', label: 'Своя дата' },
] as const;

/**
 * Taken from the list above, so a preset added there also needs its case in periodRange.
 */
export type PeriodPreset = (typeof PERIOD_PRESETS)[number]['id'];
export type PeriodChoice = 'all' | PeriodPreset;

/** The Moscow days that a choice covers today. */
export function periodRange(period: PeriodChoice, today: string, custom: ReportPeriod): ReportPeriod {
  switch (period) {
    case 'all':
      return { from: '', to: '' };
    case 'today':
      return { from: today, to: today };
    case 'yesterday': {
      const yesterday = addMoscowDays(today, -1);
      return { from: yesterday, to: yesterday };
    }
    case 'week':
      // Both ends count, so going back 6 days gives 7.
      return { from: addMoscowDays(today, -6), to: today };
    case 'month':
      return { from: shiftMonths(today, -1), to: today };
    case 'custom':
      return orderRange(custom.from, custom.to);
  }
}

/** «5 мар», «5–9 мар», «28 фев–3 мар»; "Mar 5–9" in English, where the month comes first. */
export function customRangeLabel(custom: ReportPeriod): string {
  const { from, to } = orderRange(custom.from, custom.to);
  const start = parseYmd(from);
  // Without a first day there is nothing to name, so the label is that of the preset.
  if (!start) return tx('Своя дата');
  const end = parseYmd(to);
  if (!end || from === to) return shortDayLabel(from);
  // Compares "YYYY-MM", so the same month of two different years is not taken for one.
  const isOneMonth = from.slice(0, 7) === to.slice(0, 7);
  if (!isOneMonth) return `${shortDayLabel(from)}–${shortDayLabel(to)}`;
  return getLanguage() === 'en' ? `${shortDayLabel(from)}–${end.day}` : `${start.day}–${shortDayLabel(to)}`;
}
