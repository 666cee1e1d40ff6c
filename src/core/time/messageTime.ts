import { formatDate } from '../i18n/formats.ts';
import { dateLocaleFor, type LanguageCode } from '../i18n/language.ts';

/** Hours and minutes on the device's clock; empty for a stamp that can't be read. */
export function formatMessageTime(time: string | null | undefined, language?: LanguageCode): string {
  const moment = Date.parse(time ?? '');
  return Number.isNaN(moment)
    ? ''
    : formatDate(moment, { hour: '2-digit', minute: '2-digit' }, dateLocaleFor(language));
}
