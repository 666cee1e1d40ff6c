/*
 * Holds the rules of the inbox list as pure functions, which return new values and leave their
 * arguments as they were. useInbox keeps rows and read times in its state and passes both through
 * here.
 */
import type { Tables } from '../../core/backend/databaseTypes.ts';
import { isInboxNotification, notificationSpec } from '../../core/navigation/notificationKinds.ts';

export type Notice = Tables['notifications']['Row'];

/** By conversation, the time up to which an open thread has read it. */
export type ReadTimes = Readonly<Record<string, number>>;

export const INBOX_SIZE = 40;

export const isChatNotice = ({ type }: Notice) => notificationSpec(type)?.sound === 'message';

export const isTeamInvitation = ({ type, entity_type }: Notice) =>
  type === 'team_invite' || entity_type === 'team_invite';

export function isReadInChat(notice: Notice, readTimes: ReadTimes): boolean {
  // The limit is inclusive. A conversation without a report counts as read up to 0, so its notices
  // stay unread.
  return isChatNotice(notice) && Date.parse(notice.created_at) <= (readTimes[notice.entity_id ?? ''] ?? 0);
}

export function withReadTime(readTimes: ReadTimes, conversationId: string, readAt: string): ReadTimes {
  const time = Date.parse(readAt);
  // The mark just moves forward. An unreadable date gives NaN, fails the comparison and changes
  // nothing.
  return time > (readTimes[conversationId] ?? 0) ? { ...readTimes, [conversationId]: time } : readTimes;
}

export function withNewNotice(rows: readonly Notice[], notice: Notice): readonly Notice[] {
  // A notice may arrive both by a load and by the live channel; the id check keeps it single.
  return rows.some(({ id }) => id === notice.id) ? rows : [notice, ...rows].slice(0, INBOX_SIZE);
}

/** A change never adds a row. */
export function withChangedNotice(rows: readonly Notice[], changed: Notice): readonly Notice[] {
  // The filter runs after the merge, so a row whose change makes it read drops out.
  return rows.map((row) => (row.id === changed.id ? { ...row, ...changed } : row)).filter(isInboxNotification);
}

export const withoutNotice = (rows: readonly Notice[], id: string) => rows.filter((row) => row.id !== id);
