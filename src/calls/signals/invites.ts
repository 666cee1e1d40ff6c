import { tx } from '../../core/i18n/translate.ts';
import type { CallKind } from '../../core/navigation/callContext.ts';
import { isCallNotificationType, looksLikeCallText } from '../../core/navigation/notificationKinds.ts';

/** One incoming call, whatever road it came by. Who calls is only what the sender claims. */
export interface IncomingCallInvite {
  conversationId: string;
  fromId: string;
  fromName: string;
  fromAvatar: string | null;
  kind: CallKind;
  /** The call's id. */
  notificationId?: string;
  /** In milliseconds. */
  createdAt?: number;
}

type Fields = Record<string, unknown>;

/** Smaller numbers are no time in milliseconds. */
const EARLIEST_MS = 1e11;

export function parseIncomingCall(payload: unknown): IncomingCallInvite | null {
  return parseCallRing(payload) ?? parseCallPushData(payload) ?? parseCallNotification(payload);
}

/** The broadcast of the caller's page. */
export function parseCallRing(payload: unknown): IncomingCallInvite | null {
  const ring = fieldsOf(payload);
  const conversationId = firstText(ring.conversationId);
  const fromId = firstText(ring.fromId);
  if (!conversationId || !fromId || !isCallKind(ring.kind)) return null;
  return {
    conversationId,
    fromId,
    fromName: callerName(ring.fromName),
    fromAvatar: firstAddress(ring.fromAvatar),
    kind: ring.kind,
    ...inviteStamp(ring),
  };
}

/** Only the push of a call carries a kind or a sender. */
export function parseCallPushData(payload: unknown): IncomingCallInvite | null {
  const data = fieldsOf(payload);
  const conversationId = firstText(data.conversationId, data.conversation_id, data.entity_id, data.entityId);
  if (!conversationId || !(isCallKind(data.kind) || 'fromId' in data || 'fromName' in data)) return null;
  return {
    conversationId,
    fromId: firstText(data.fromId, data.from_id),
    fromName: callerName(data.fromName, data.from_name, data.title),
    fromAvatar: firstAddress(data.fromAvatar, data.from_avatar),
    kind: kindOf(data),
    ...inviteStamp(data),
  };
}

/** A row of `notifications`, or a push that repeats one. */
export function parseCallNotification(payload: unknown): IncomingCallInvite | null {
  const row = fieldsOf(payload);
  const type = firstText(row.type, row.notification_type);
  const isCall =
    isCallNotificationType(type, firstText(row.entity_type, row.entityType)) ||
    looksLikeCallText(firstText(row.title), firstText(row.body), type);
  const conversationId = firstText(row.entity_id, row.entityId, row.conversationId, row.conversation_id);
  if (!isCall || !conversationId) return null;
  return {
    conversationId,
    fromId: firstText(row.from_id, row.fromId),
    fromName: callerName(row.from_name, row.fromName, row.title),
    fromAvatar: firstAddress(row.from_avatar, row.fromAvatar),
    kind: kindOf(row),
    ...inviteStamp(row),
  };
}

export function parseCallCancel(payload: unknown): { conversationId: string } | null {
  const conversationId = firstText(fieldsOf(payload).conversationId);
  return conversationId ? { conversationId } : null;
}

export function inviteStamp(record: Fields): Pick<IncomingCallInvite, 'notificationId' | 'createdAt'> {
  const notificationId = firstText(record.id, record.notification_id, record.notificationId);
  const createdAt = readTime(record.created_at ?? record.createdAt ?? record.inviteAt);
  return { ...(notificationId && { notificationId }), ...(Number.isFinite(createdAt) && { createdAt }) };
}

function readTime(value: unknown): number {
  if (typeof value === 'number') return value;
  if (typeof value !== 'string') return Number.NaN;
  return Number(value) > EARLIEST_MS ? Number(value) : Date.parse(value);
}

function kindOf(fields: Fields): CallKind {
  const isVideo =
    fields.kind === 'video' ||
    firstText(fields.entity_type, fields.entityType) === 'dm_call_video' ||
    /видео/i.test(firstText(fields.body));
  return isVideo ? 'video' : 'audio';
}

/** Objects count as missing: `String` throws on one that brings a `toString` of its own. */
export function firstText(...values: unknown[]): string {
  const texts = values.map((value) =>
    typeof value === 'string' || typeof value === 'number' ? `${value}`.trim() : '',
  );
  return texts.find(Boolean) ?? '';
}

export const callerName = (...names: unknown[]): string => firstText(...names) || tx('Участник');

const fieldsOf = (payload: unknown): Fields => (payload && typeof payload === 'object' ? (payload as Fields) : {});
const isCallKind = (value: unknown): value is CallKind => value === 'audio' || value === 'video';
const firstAddress = (...values: unknown[]) => values.find((value) => typeof value === 'string') ?? null;
