import { composeDate, parseYmd, validCalendarDate } from './moscowDays.ts';

/** A day as people say it: «31-е», «31 декабря», «31.12.2026». */
export interface SaidDay {
  day: number;
  /** From 0. */
  monthIndex?: number;
  year?: number;
}

/** «05.03.26» */
export const fullYear = (year: number): number => (year < 100 ? year + 2000 : year);

/** From one 29 February to the next it can be eight years. */
const MONTHS_TRIED = 8 * 12;

/** What was: «за 30 декабря» is the last such day, in January last year's. Nothing when no calendar has it. */
export const lastSuchDay = (said: SaidDay, latest: string): string | undefined => suchDay(said, latest, -1);

/** What is to come: «до 10 июля», said in December, is next year's. */
export const nextSuchDay = (said: SaidDay, earliest: string): string | undefined => suchDay(said, earliest, 1);

function suchDay({ day, monthIndex, year }: SaidDay, bound: string, step: 1 | -1): string | undefined {
  const start = parseYmd(bound);
  if (!start) return undefined;
  if (year !== undefined) return validCalendarDate(year, monthIndex ?? start.monthIndex, day);
  for (let months = 0; months <= MONTHS_TRIED; months += 1) {
    const month = parseYmd(composeDate(start.year, start.monthIndex + step * months, 1))!;
    if (monthIndex !== undefined && monthIndex !== month.monthIndex) continue;
    const found = validCalendarDate(month.year, month.monthIndex, day);
    if (found && (step > 0 ? found >= bound : found <= bound)) return found;
  }
  return undefined;
}
