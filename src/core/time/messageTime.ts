import { formatDate } from '../i18n/formats.ts';
import { dateLocaleFor, type LanguageCode } from '../i18n/language.ts';

/** Hours and minutes on the device's clock; empty for a stamp that can't be read. */
export function formatMessageTime(time: string | null | undefined, language?: LanguageCode): string {
  return formatDate(Date.parse(time ?? ''), { hour: '2-digit', minute: '2-digit' }, dateLocaleFor(language));
}

/** Whole days on the device's calendar; rounded, since a day on which the clocks change has 23 or 25 hours. */
export function localDaysBetween(earlier: Date | number, later: Date | number): number {
  const midnight = (moment: Date | number) => new Date(moment).setHours(0, 0, 0, 0);
  return Math.round((midnight(later) - midnight(earlier)) / 86_400_000);
}
