import { formatDate } from '../../core/i18n/formats.ts';
import { dateLocaleFor } from '../../core/i18n/language.ts';
import { tx } from '../../core/i18n/translate.ts';
import { singleSpaced } from '../../core/text/normalizeText.ts';
import { currentTime } from '../../core/time/currentTime.ts';
import { moscowNoon, type ReportPeriod, toMoscowDate } from '../../core/time/moscowDays.ts';

const MOSCOW = 'Europe/Moscow';

/** The period's name in running text. */
export function formatPeriodLabel({ from, to }: ReportPeriod): string {
  if (!from && !to) return tx('за всё время');
  if (!from) return tx('по {date} включительно', { date: longDay(to) });
  if (!to) return tx('с {date}', { date: longDay(from) });
  return from === to ? longDay(from) : tx('с {from} по {to}', { from: longDay(from), to: longDay(to) });
}

/** «30 декабря 2026», where balances at the end of the period are not those of today. */
export const pastBalanceDay = ({ to }: ReportPeriod, now = currentTime()): string =>
  to && to < toMoscowDate(now) ? longDay(to) : '';

/** «за 5 марта», but «с 1 по 5 марта» and «за всё время» as they are. */
export const forPeriod = (label: string): string => (/^(?:за|с|по) /.test(label) ? label : `за ${label}`);

/** The period's name in file names. */
export function shortPeriodLabel({ from, to }: ReportPeriod): string {
  if (!from && !to) return tx('всё время');
  const [first, last] = [from || to, to || from].map(shortDay);
  return first === last ? first : `${first}-${last}`;
}

const CLOCK: Intl.DateTimeFormatOptions = { hour: '2-digit', minute: '2-digit' };
const EVENT_TIME: Intl.DateTimeFormatOptions = { timeZone: MOSCOW, day: 'numeric', month: 'short', ...CLOCK };
const LONG_DAY: Intl.DateTimeFormatOptions = { timeZone: MOSCOW, day: 'numeric', month: 'long', year: 'numeric' };

/** The time of an operation in tables; the year only where it is another one. */
export function formatEventTime(moment: string | number | Date | null | undefined, now = currentTime()): string {
  const date = new Date(moment ?? Number.NaN);
  if (Number.isNaN(date.getTime())) return '—';
  const yearOf = (day: Date) => toMoscowDate(day).slice(0, 4);
  const text = formatDate(date, yearOf(date) === yearOf(now) ? EVENT_TIME : { ...EVENT_TIME, year: 'numeric' });
  return singleSpaced(text.replace(' г.', ''));
}

/** «5 марта 2026 в 14:05 МСК» */
export function reportStamp(now = currentTime()): string {
  const text = formatDate(now, { ...LONG_DAY, ...CLOCK });
  const moment = dateLocaleFor() === 'ru-RU' ? text.replace(' г.', '').replace(',', ' в') : text;
  return `${singleSpaced(moment)} ${tx('МСК')}`;
}

const longDay = (day: string): string => formatDate(moscowNoon(day), LONG_DAY).replace(' г.', '');

const shortDay = (day: string): string =>
  singleSpaced(formatDate(moscowNoon(day), { timeZone: MOSCOW, day: 'numeric', month: 'short' }).replaceAll('.', ''));
