import { normalizeText } from '../../core/text/normalizeText.ts';
import { currentTime } from '../../core/time/currentTime.ts';
import { type ReportPeriod, toMoscowDate } from '../../core/time/moscowDays.ts';
import { calendarPeriod, namedMonths, numberedQuarter, numberedYear } from './calendarPeriods.ts';
import { dayOfThisMonth, range, singleDate, yesterday } from './namedDays.ts';
import { oneDay, type PeriodRule } from './periodRule.ts';
import { allTime, trailingSpan, trailingUnit } from './trailingPeriods.ts';

/**
 * The first that applies wins: a range is tried before a single date, a date before the words "неделя" and "месяц",
 * which stand in many sentences.
 */
const RULES: PeriodRule[] = [
  yesterday,
  range,
  singleDate,
  numberedQuarter,
  dayOfThisMonth,
  namedMonths,
  numberedYear,
  calendarPeriod,
  trailingSpan,
  trailingUnit,
  allTime,
];

/** Reads the period that a request names; without one, the previous period stays, or it is today. */
export function parseReportPeriod(message: string, now = currentTime(), previous?: ReportPeriod | null): ReportPeriod {
  const text = normalizeText(message);
  const today = toMoscowDate(now);
  for (const rule of RULES) {
    const period = rule(text, today);
    if (period) return period;
  }
  return previous && !text.includes('сегодня') ? { ...previous } : oneDay(today);
}
