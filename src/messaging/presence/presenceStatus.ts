/*
 * Turns what is known of a person into a dot and a label. Hiding is decided first, then presence
 * by channel or recent time, and only somebody away gets a label worded by the time passed.
 */
import { formatDate } from '../../core/i18n/formats.ts';
import { tx } from '../../core/i18n/translate.ts';
import { currentTime } from '../../core/time/currentTime.ts';
import { formatMessageTime, localDaysBetween } from '../../core/time/messageTime.ts';
import type { PresenceVisual } from '../../ui/avatar/OnlineDot.tsx';

/** Somebody seen this recently counts as online, so that a lost signal or a reload doesn't make the dot blink. */
const ONLINE_WINDOW_MS = 180_000;

export interface PersonPresence {
  hidden?: boolean;
  /** A page of the person is in the channel. */
  online?: boolean;
  lastSeenAt?: string | null;
}

export interface PresenceInfo {
  visual: PresenceVisual;
  label: string;
}

export const NOBODY: PresenceInfo = { visual: 'away', label: '' };

export function describePresence(person: PersonPresence, now = currentTime().getTime()): PresenceInfo {
  const { hidden, online, lastSeenAt } = person;
  // Comes before all else, so that neither being online nor the last time shows through.
  if (hidden) return { visual: 'hidden', label: tx('онлайн скрыт') };
  // A missing or unreadable time parses to NaN, and the comparison is then false: away.
  const isHere = online || now - Date.parse(lastSeenAt ?? '') < ONLINE_WINDOW_MS;
  return isHere ? { visual: 'online', label: tx('в сети') } : { visual: 'away', label: lastSeenLabel(lastSeenAt, now) };
}

function lastSeenLabel(lastSeenAt: string | null | undefined, now: number): string {
  const seen = Date.parse(lastSeenAt ?? '');
  if (Number.isNaN(seen)) return tx('был(а) недавно');
  // Rounded, not cut: from 59.5 minutes on it gives 60, and the label turns to a clock time.
  const minutes = Math.round((now - seen) / 60_000);
  if (minutes < 1) return tx('был(а) только что');
  if (minutes < 60) return tx('был(а) {n} мин. назад', { n: minutes });

  const time = formatMessageTime(lastSeenAt);
  // Counts calendar days, not spans of 24 hours: at 14:00, 15 hours ago is already yesterday, at
  // 23:00.
  const daysAgo = localDaysBetween(seen, now);
  if (daysAgo === 0) return tx('был(а) в {time}', { time });
  if (daysAgo === 1) return tx('был(а) вчера в {time}', { time });
  return tx('был(а) {date} в {time}', { date: formatDate(seen, { day: '2-digit', month: 'short' }), time });
}
