/*
 * Turns one written date into a calendar date, trying digits, then a day with a month's name, then
 * a bare day. Undefined means that the text has none of these forms or that its month isn't known;
 * callers decide whether that is an error.
 */
import { normalizeText } from '../../core/text/normalizeText.ts';
import { monthFromRussianWord } from '../../core/time/monthNames.ts';
import { validCalendarDate } from '../../core/time/moscowDays.ts';

/** One date as people write it: «5», «5-е», «5.03.26», «5 марта 2026». What is not said comes from the defaults. */
export function parseDateToken(token: string, defaultYear: number, defaultMonthIndex: number): string | undefined {
  // Without its ending «5-е марта» would fit none of the patterns below.
  const text = normalizeText(token).replace(/^(\d{1,2})-(?:е|го)(?![а-я])/, '$1');
  const numeric = text.match(/^(\d{1,2})[./-](\d{1,2})(?:[./-](\d{2,4}))?$/);
  if (numeric) {
    const year = numeric[3] ? Number(numeric[3]) : defaultYear;
    // «5.03.26» gives 2026, month index 2 and day 5, since months count from zero.
    return validCalendarDate(year < 100 ? year + 2000 : year, Number(numeric[2]) - 1, Number(numeric[1]));
  }
  const worded = text.match(/^(\d{1,2})\s*([а-я]+)(?:\s+(\d{4}))?$/);
  if (worded) {
    const month = monthFromRussianWord(worded[2]);
    const year = worded[3] ? Number(worded[3]) : defaultYear;
    return month === undefined ? undefined : validCalendarDate(year, month, Number(worded[1]));
  }
  return /^\d{1,2}$/.test(text) ? validCalendarDate(defaultYear, defaultMonthIndex, Number(text)) : undefined;
}
