import { formatDate } from '../i18n/formats.ts';
import { getLanguage } from '../i18n/language.ts';
import { tx } from '../i18n/translate.ts';
import { currentTime } from './currentTime.ts';
import { SHORT_MONTHS } from './monthNames.ts';
import { addMoscowDays, parseYmd, toMoscowDate } from './moscowDays.ts';

/** «5 мар», "Mar 5"; empty for a text that is no day. */
export function shortDayLabel(day: string): string {
  const parts = parseYmd(day);
  if (!parts) return '';
  const month = tx(SHORT_MONTHS[parts.monthIndex]);
  return getLanguage() === 'en' ? `${month} ${parts.day}` : `${parts.day} ${month}`;
}

/** The heading of a day in a list of movements: «Сегодня», «Вчера», «5 марта», «5 марта 2024 г.». */
export function formatDayLabel(createdAt: string): string {
  const today = toMoscowDate(currentTime());
  const day = toMoscowDate(createdAt);
  if (!day) return '';
  if (day === today) return tx('Сегодня');
  if (day === addMoscowDays(today, -1)) return tx('Вчера');

  const sameYear = day.slice(0, 4) === today.slice(0, 4);
  return formatDate(new Date(createdAt), {
    timeZone: 'Europe/Moscow',
    day: 'numeric',
    month: 'long',
    ...(sameYear ? {} : { year: 'numeric' }),
  });
}
