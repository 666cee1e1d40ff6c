import { currentTime } from './currentTime.ts';

const MOSCOW_OFFSET_MS = 3 * 3_600_000;
const DAY_MS = 86_400_000;

/** Whole calendar days of Moscow, "YYYY-MM-DD"; an empty end is open. */
export interface ReportPeriod {
  from: string;
  to: string;
}

/** The Moscow calendar day of a moment, whatever the device's own time zone; empty for an unreadable one. */
export function toMoscowDate(moment: Date | string | number = currentTime()): string {
  const time = new Date(moment).getTime();
  return Number.isNaN(time) ? '' : new Date(time + MOSCOW_OFFSET_MS).toISOString().slice(0, 10);
}

export const moscowDayStart = (day: string): Date => new Date(`${day}T00:00:00+03:00`);

export const moscowNoon = (day: string): Date => new Date(`${day}T12:00:00+03:00`);

/** The last millisecond of the day. */
export const moscowDayEnd = (day: string): Date => new Date(`${day}T23:59:59.999+03:00`);

export function addMoscowDays(day: string, days: number): string {
  return toMoscowDate(moscowNoon(day).getTime() + days * DAY_MS);
}

/** The moment of a Moscow day and time of day, in UTC form. */
export function moscowDateTimeIso(day: string, hour: number, minute: number): string {
  return new Date(`${day}T${twoDigits(hour)}:${twoDigits(minute)}:00+03:00`).toISOString();
}

/** "YYYY-MM-DD", or nothing when the calendar has no such day. */
export function validCalendarDate(year: number, monthIndex: number, day: number): string | undefined {
  const date = new Date(Date.UTC(year, monthIndex, day));
  const exists = date.getUTCFullYear() === year && date.getUTCMonth() === monthIndex && date.getUTCDate() === day;
  return exists ? date.toISOString().slice(0, 10) : undefined;
}

export function parseYmd(text: string): { year: number; monthIndex: number; day: number } | undefined {
  const [year, month, day] = text.split('-').map(Number);
  return year && month && day ? { year, monthIndex: month - 1, day } : undefined;
}

/** A month beyond the year moves the year; a day beyond the month becomes the month's last. */
export function composeDate(year: number, monthIndex: number, day: number): string {
  const lastDay = new Date(Date.UTC(year, monthIndex + 1, 0)).getUTCDate();
  return new Date(Date.UTC(year, monthIndex, Math.min(day, lastDay))).toISOString().slice(0, 10);
}

export function shiftMonths(day: string, months: number): string {
  const parts = parseYmd(day);
  return parts ? composeDate(parts.year, parts.monthIndex + months, parts.day) : day;
}

/** Monday to Sunday of the week that holds the day. */
export function weekDatesOf(day: string): string[] {
  const weekday = (new Date(`${day}T12:00:00Z`).getUTCDay() + 6) % 7;
  return Array.from({ length: 7 }, (_, index) => addMoscowDays(day, index - weekday));
}

export const orderRange = (from: string, to: string): ReportPeriod =>
  from && to && from > to ? { from: to, to: from } : { from, to };

/** Whether a moment lies in the period; one that cannot be read lies only in "all time". */
export const isInReportPeriod = (moment: string | null | undefined, period: ReportPeriod): boolean =>
  periodTest(period)(moment);

/** The same for many moments: the bounds are worked out once. */
export function periodTest({ from, to }: ReportPeriod): (moment: string | null | undefined) => boolean {
  if (!from && !to) return () => true;
  const start = from ? moscowDayStart(from).getTime() : Number.NEGATIVE_INFINITY;
  const end = to ? moscowDayEnd(to).getTime() : Number.POSITIVE_INFINITY;
  return (moment) => {
    const time = Date.parse(moment ?? '');
    return time >= start && time <= end;
  };
}

export function filterByPeriod<Row extends { created_at?: string | null }>(rows: Row[], range: ReportPeriod): Row[] {
  if (!range.from && !range.to) return rows;
  const isInPeriod = periodTest(range);
  return rows.filter((row) => isInPeriod(row.created_at));
}

export const twoDigits = (value: number): string => String(value).padStart(2, '0');
