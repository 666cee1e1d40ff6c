/*
 * Shortens a time for a row of the list by its distance in days from currentTime.
 */
import { formatDate } from '../../../core/i18n/formats.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import { formatMessageTime, localDaysBetween } from '../../../core/time/messageTime.ts';

/** «14:05», «вчера», «23 дек.»; empty for a time that can't be read. */
export function chatListTimeLabel(time: string | undefined): string {
  // A missing time is parsed as '', which gives NaN and so an empty label.
  const moment = Date.parse(time ?? '');
  if (Number.isNaN(moment)) return '';
  const daysAgo = localDaysBetween(moment, currentTime().getTime());
  if (daysAgo === 0) return formatMessageTime(time);
  // A negative count, from a time ahead of the clock, gets the date too.
  return daysAgo === 1 ? tx('вчера') : formatDate(moment, { day: '2-digit', month: 'short' });
}
