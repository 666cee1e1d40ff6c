import { addMoscowDays, parseYmd, weekDatesOf } from '../../core/time/moscowDays.ts';

export interface CalendarCell {
  ymd: string;
  day: number;
  isInMonth: boolean;
}

const CELLS = 42;

/** Six weeks from the Monday on or before the 1st. `month` is "YYYY-MM". */
export function calendarMonth(month: string): CalendarCell[] {
  const [monday] = weekDatesOf(`${month}-01`);
  return Array.from({ length: CELLS }, (_, index) => {
    const ymd = addMoscowDays(monday!, index);
    return { ymd, day: parseYmd(ymd)!.day, isInMonth: ymd.startsWith(month) };
  });
}
