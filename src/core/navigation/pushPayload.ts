import { parseJsonObject } from '../records/parseJsonObject.ts';

/** Where each field of a push may stand; the first usable value wins. */
const FIELDS = {
  type: ['type', 'notification_type'],
  entity_type: ['entity_type', 'entityType'],
  entity_id: ['entity_id', 'entityId', 'conversationId', 'conversation_id'],
  workspace_id: ['workspace_id', 'workspaceId'],
  notification_id: ['notification_id', 'notificationId'],
  title: ['title'],
  body: ['body'],
  kind: ['kind'],
  from_id: ['from_id', 'fromId'],
  from_name: ['from_name', 'fromName'],
  conversationId: ['conversationId', 'conversation_id', 'entity_id', 'entityId'],
} as const;

/** The data of a push or a tapped notification: these fields and no others, each a text, "" when missing. */
export type PushPayload = Record<keyof typeof FIELDS, string>;

export function normalizePushPayload(payload: unknown): PushPayload {
  const given = payload && typeof payload === 'object' ? (payload as Record<string, unknown>) : {};
  const merged = { ...given, ...parseJsonObject(given.extra), ...parseJsonObject(given.data) };
  const fields = Object.entries(FIELDS).map(([name, keys]) => [
    name,
    keys.map((key) => usableText(merged[key])).find(Boolean) ?? '',
  ]);
  return Object.fromEntries(fields);
}

/** Push services carry texts only. */
export function stringifyPayloadValues(payload: Record<string, unknown>): Record<string, string> {
  return Object.fromEntries(Object.entries(payload).map(([key, value]) => [key, String(value ?? '')]));
}

function usableText(value: unknown): string {
  const text = String(value ?? '').trim();
  return text === 'undefined' || text === 'null' ? '' : text;
}
