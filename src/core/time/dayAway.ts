import { addMoscowDays, shiftMonths } from './moscowDays.ts';

/** By their first letters: «дней», «суток», «недель»; «месяцев», «кварталов», «полгода», «год», «лет» */
const DAYS_IN: Record<string, number> = { д: 1, с: 1, н: 7 };
const MONTHS_IN: Record<string, number> = { м: 1, к: 3, п: 6, г: 12, л: 12 };

/** The day so many of such units later, or earlier. */
export function dayAway(from: string, steps: number, unit: string): string {
  const letter = unit[0].toLowerCase();
  return letter in DAYS_IN
    ? addMoscowDays(from, steps * DAYS_IN[letter])
    : shiftMonths(from, steps * MONTHS_IN[letter]);
}
