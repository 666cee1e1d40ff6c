import { normalizeText } from '../../core/text/normalizeText.ts';
import { currentTime } from '../../core/time/currentTime.ts';
import { formatLocalDate } from '../../core/time/dueDates.ts';
import { type ReportPeriod, toMoscowDate } from '../../core/time/moscowDays.ts';
import { withFullDates } from './fullDates.ts';
import { laterDay, oneDay, type PeriodRule } from './periodRule.ts';
import { atDay, atEnd, dayBeforeToday, fromTo, listed, periodWords, SINGLE_PERIODS, since } from './spokenPeriods.ts';
import { allTime, trailingSpan, trailingUnit } from './trailingPeriods.ts';
import { unread, vague } from './unclearPeriods.ts';

/**
 * The first that applies wins: a range is tried before a single date, a date before the words "неделя" and "месяц",
 * which stand in many sentences.
 */
const RULES: readonly PeriodRule[] = [
  atEnd,
  vague,
  fromTo,
  listed,
  since,
  atDay,
  dayBeforeToday,
  ...SINGLE_PERIODS,
  trailingSpan,
  trailingUnit,
  allTime,
];

/**
 * Reads the period that a request names; without one, the previous period stays, or it is today. A period that isn't
 * understood is asked about.
 */
export function parseReportPeriod(message: string, now = currentTime(), previous?: ReportPeriod | null): ReportPeriod {
  const text = withFullDates(normalizeText(message));
  const today = toMoscowDate(now);
  const latest = laterDay(today, formatLocalDate(now));
  for (const rule of RULES) {
    const period = rule(text, today, latest);
    if (period) return period;
  }
  if (text.includes('сегодня')) return oneDay(today);
  unread(text, today, latest);
  return previous ? { ...previous } : oneDay(today);
}

const ANY_DAY = { from: '', to: '' };

/** The same where nobody can be asked: null for a request that names no period, or one that isn't understood. */
export function periodNamed(message: string, now?: Date): ReportPeriod | null {
  try {
    const period = parseReportPeriod(message, now, ANY_DAY);
    return period.to ? period : null;
  } catch {
    return null;
  }
}

/** A request that another day goes on with: «что пришло сегодня» means the day on which it was asked. */
export function inDatesOf(request: string, askedAt: Date): string {
  const words = toMoscowDate(askedAt) === toMoscowDate() ? undefined : periodWords(request);
  if (!words) return request;
  const { from, to } = parseReportPeriod(words, askedAt);
  return from ? request.replace(words, from === to ? `за ${from}` : `с ${from} по ${to}`) : request;
}
