import { DAY, DAY_AND_TIME, formatDate, MOSCOW_MOMENT } from '../i18n/formats.ts';
import { getLanguage } from '../i18n/language.ts';
import { tx } from '../i18n/translate.ts';
import { currentTime } from './currentTime.ts';
import { MONTH_NAMES, MONTHS } from './monthNames.ts';
import { toMoscowDate, twoDigits, validCalendarDate } from './moscowDays.ts';

export const WEEKDAY_SHORT_NAMES = ['Пн', 'Вт', 'Ср', 'Чт', 'Пт', 'Сб', 'Вс'];

/** Moscow times that the picker offers. */
export const DUE_TIME_PRESETS = ['09:00', '12:00', '15:00', '18:00', '21:00'];

/** A moment on the Moscow calendar. */
export interface MoscowDateParts {
  ymd: string;
  hour: number;
  minute: number;
}

const TIME: Intl.DateTimeFormatOptions = { hour: '2-digit', minute: '2-digit' };
export const MOSCOW_DAY: Intl.DateTimeFormatOptions = { ...DAY, timeZone: 'Europe/Moscow' };

/** The day of a date on the device's own calendar. */
export function formatLocalDate(date: Date): string {
  return `${date.getFullYear()}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`;
}

/** The user's own day that many days after today, at that hour of their clock. */
function localDay(days: number, hour = 0): Date {
  const today = currentTime();
  return new Date(today.getFullYear(), today.getMonth(), today.getDate() + days, hour);
}

const localDayFromToday = (days: number): string => formatLocalDate(localDay(days));

/** The day that the user's own calendar shows. */
export const localToday = (): string => localDayFromToday(0);

/** The same with the hour that a deadline has; one that means the whole day goes on doing so. */
export function localDueIn(days: number, before: string, usualHour: number): string {
  if (isWholeDay(before)) return localDayFromToday(days);
  const due = localDay(days, usualHour);
  const old = new Date(before);
  if (before && !Number.isNaN(old.getTime())) due.setHours(old.getHours(), old.getMinutes());
  return dueAt(due);
}

/** A due date from a day, a moment or a Russian word, or null when the text names none. */
export function normalizeDueDate(value: string | null | undefined): string | null {
  const text = String(value ?? '').trim();
  if (!text) return null;

  const words = text.toLowerCase().replaceAll('ё', 'е');
  if (words.includes('послезавтра')) return localDayFromToday(2);
  if (words.includes('завтра')) return localDayFromToday(1);
  if (words.includes('сегодня')) return localDayFromToday(0);

  const parsed = new Date(text);
  const isReadable = !Number.isNaN(parsed.getTime());

  const iso = text.match(/^(\d{4})-(\d{2})-(\d{2})(T?)/);
  if (iso) {
    const day = validCalendarDate(Number(iso[1]), Number(iso[2]) - 1, Number(iso[3]));
    if (!day || !isReadable) return null;
    return iso[4] ? parsed.toISOString() : day;
  }

  const written = text.match(/^(\d{1,2})[./](\d{1,2})[./](\d{4})$/);
  if (written) return validCalendarDate(Number(written[3]), Number(written[2]) - 1, Number(written[1])) ?? null;

  // Without a year the engine guesses one, and takes «12.10» for December 2001.
  return isReadable && /\d{4}/.test(text) ? formatLocalDate(parsed) : null;
}

const DAY_MS = 86_400_000;
const MOSCOW_OFFSET_MS = 3 * 3_600_000;

/** Whether a due value means the whole day: a day alone, or a moment at midnight UTC. */
function isDateOnlyValue(value: string): boolean {
  const text = value.trim();
  return /^\d{4}-\d{2}-\d{2}$/.test(text) || Date.parse(text) % DAY_MS === 0;
}

/** Midnight in Moscow stands for the whole day, too. */
const isMoscowMidnight = (value: string): boolean => (Date.parse(value) + MOSCOW_OFFSET_MS) % DAY_MS === 0;

/**
 * A due date at an hour that somebody has named. Ten o'clock in Vladivostok is midnight UTC, which would be read as the
 * whole day: a millisecond tells them apart.
 */
export function dueAt(moment: Date | string): string {
  const due = new Date(moment).toISOString();
  return isDateOnlyValue(due) || isMoscowMidnight(due) ? due.replace('.000Z', '.001Z') : due;
}

export function moscowDateParts(value: string | null | undefined): MoscowDateParts | undefined {
  const ymd = value ? toMoscowDate(value) : '';
  if (!ymd || !value) return undefined;
  const moment = new Date(value);
  return { ymd, hour: (moment.getUTCHours() + 3) % 24, minute: moment.getUTCMinutes() };
}

/** Like `moscowDateParts`, but a whole day begins at 00:00. */
export function dueDateParts(value: string | null | undefined): MoscowDateParts | undefined {
  const parts = moscowDateParts(value);
  if (!parts || !value || !isDateOnlyValue(value)) return parts;
  return { ymd: value.trim().slice(0, 10), hour: 0, minute: 0 };
}

/** Whether a due value means the whole day, so that no hour is shown. */
export function isWholeDay(value: string | null | undefined): boolean {
  return moscowDateParts(value) !== undefined && (isDateOnlyValue(value!) || isMoscowMidnight(value!));
}

/** Whether two due values name the same Moscow minute. */
export function sameDueMinute(a: string | null | undefined, b: string | null | undefined): boolean {
  if (!a || !b) return !a && !b;
  const [left, right] = [dueDateParts(a), dueDateParts(b)];
  if (!left || !right) return a === b;
  if (isWholeDay(a) !== isWholeDay(b)) return false;
  return left.ymd === right.ymd && left.hour === right.hour && left.minute === right.minute;
}

/** Times of the work area are Moscow's. Where clocks show another time, that is said: « МСК». */
export const moscowClock = (value: string | null | undefined): string => (isElsewhere(value) ? ` ${tx('МСК')}` : '');

export const dueClock = (value: string | null | undefined): string => (isWholeDay(value) ? '' : moscowClock(value));

const isElsewhere = (value: string | null | undefined): boolean => {
  const minutesBehindUtc = new Date(value ?? Number.NaN).getTimezoneOffset();
  return !Number.isNaN(minutesBehindUtc) && minutesBehindUtc * 60_000 !== -MOSCOW_OFFSET_MS;
};

/** The due date of lists and cards: «05.03.2026», «05.03.2026 18:00», "Mar 5, 2026, 18:00", «05.03.2026 18:00 МСК». */
export function formatDueDate(value: string | null | undefined): string {
  return isWholeDay(value)
    ? formatDate(new Date(value!), MOSCOW_DAY)
    : formatMoscowShortDateTime(value) + dueClock(value);
}

/** What the user's own clock shows then, where it isn't Moscow's: «у вас 09:30», «у вас 06.03, 03:00». */
export function dueOnOwnClock(value: string | null | undefined): string {
  if (!value || !dueClock(value)) return '';
  const moment = new Date(value);
  const isSameDay = formatLocalDate(moment) === toMoscowDate(value);
  return tx('у вас {time}', { time: formatDate(moment, isSameDay ? TIME : DAY_AND_TIME) });
}

/** The same with the hour as the user has said it: «06.03.2026 07:30 МСК (у вас 09:30)». */
export function formatSpokenDue(value: string | null | undefined): string {
  const own = dueOnOwnClock(value);
  return formatDueDate(value) + (own && ` (${own})`);
}

/** «5 марта 2026 г., 12:00»; a whole day without a time. */
export function formatLongDateTime(value: string | null | undefined): string {
  const parts = moscowDateParts(value);
  if (!parts) return '';
  const [year, month, day] = parts.ymd.split('-').map(Number);
  const time = isWholeDay(value) ? '' : `, ${twoDigits(parts.hour)}:${twoDigits(parts.minute)}`;
  return getLanguage() === 'en'
    ? `${tx(MONTH_NAMES[month - 1])} ${day}, ${year}${time}`
    : `${day} ${MONTHS[month - 1]} ${year} г.${time}`;
}

/** The stamp of documents: «05.03.2026, 18:00 МСК». */
export function formatMoscowDateTime(value: string | null | undefined): string {
  if (!value) return tx('Не указана');
  const moment = new Date(value);
  if (Number.isNaN(moment.getTime())) return value;
  return `${formatDate(moment, MOSCOW_MOMENT)} ${tx('МСК')}`;
}

/** The time of a movement's row: «05.03.2026 18:00», "Mar 5, 2026, 18:00". */
export function formatMoscowShortDateTime(value: string | null | undefined): string {
  const text = formatDate(Date.parse(value ?? ''), MOSCOW_MOMENT);
  return getLanguage() === 'en' ? text : text.replace(',', '');
}
