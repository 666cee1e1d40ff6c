import { isCallNotificationType, looksLikeCallText } from '../../core/navigation/notificationKinds.ts';

/**
 * A push, notice or link that speaks of a call. It only gives cause to ask the backend, which knows who calls and
 * whether the call still rings.
 */
export interface IncomingCallInvite {
  conversationId: string;
  /** Empty where the sender did not say. */
  callId: string;
}

type Fields = Record<string, unknown>;

/** Only the push of a call carries a kind or a sender. */
export function parseIncomingCall(payload: unknown): IncomingCallInvite | null {
  const fields: Fields = payload && typeof payload === 'object' ? (payload as Fields) : {};
  const type = firstText(fields.type, fields.notification_type);
  const isCall =
    fields.kind === 'audio' ||
    fields.kind === 'video' ||
    'fromId' in fields ||
    'fromName' in fields ||
    isCallNotificationType(type, firstText(fields.entity_type, fields.entityType)) ||
    looksLikeCallText(firstText(fields.title), firstText(fields.body), type);
  const { conversationId, conversation_id, entity_id, entityId } = fields;
  const conversation = firstText(conversationId, conversation_id, entity_id, entityId);
  if (!isCall || !conversation) return null;
  return { conversationId: conversation, callId: firstText(fields.notification_id, fields.notificationId, fields.id) };
}

/** Objects count as missing: `String` throws on one that brings a `toString` of its own. */
export function firstText(...values: unknown[]): string {
  const texts = values.map((value) =>
    typeof value === 'string' || typeof value === 'number' ? `${value}`.trim() : '',
  );
  return texts.find(Boolean) ?? '';
}
