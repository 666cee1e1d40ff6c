/*
 * Reduces a push of uncertain shape to a flat set of strings, tells whether it is a call and
 * builds the link for one. Values may lie at the top level or under `notification`, and the order
 * of the arguments to `textOf` decides which wins. The other two functions take the finished bag,
 * so they needn't handle missing fields.
 */
import { isCallNotificationType, looksLikeCallText } from '../../core/navigation/notificationKinds.ts';

export type PushData = Record<string, unknown>;

/** What the worker reads of a push. Reading the result again gives the same. */
export function pushBag(data: PushData) {
  // `typeof null` is also `object`, so the final `{}` covers null as well as a missing or textual
  // `notification`.
  const nested = (typeof data.notification === 'object' && (data.notification as PushData | null)) || {};
  return {
    type: textOf(data.type),
    entity_type: textOf(data.entity_type, nested.entity_type),
    entity_id: textOf(data.entity_id, data.conversationId, nested.entity_id),
    title: textOf(nested.title, data.title, 'Duroz'),
    body: textOf(nested.body, data.body, 'Новое уведомление'),
    kind: textOf(data.kind),
    fromId: textOf(data.fromId),
    notification_id: textOf(data.notification_id, data.id),
    navigate: textOf(nested.navigate, '/'),
  };
}

export type PushBag = ReturnType<typeof pushBag>;

export function isCallPush({ type, entity_type, body }: PushBag): boolean {
  // The title is withheld from the text check, so only the body can make a push a call by its
  // words.
  return isCallNotificationType(type, entity_type) || looksLikeCallText('', body, type);
}

/** The address at which a page that is not open yet takes the call. */
export function callOpenUrl(bag: PushBag, decline: boolean): string {
  if (!bag.entity_id) return bag.navigate;
  const query = {
    call: '1',
    c: bag.entity_id,
    k: bag.kind === 'video' || bag.entity_type === 'dm_call_video' ? 'v' : 'a',
    title: bag.title,
    fromId: bag.fromId,
    id: bag.notification_id,
    decline: decline ? '1' : '',
  };
  return `/?${new URLSearchParams(Object.entries(query).filter(([, value]) => value))}`;
}

/**
 * The first truthy value wins, so an empty string gives way to the next: `textOf('', 'c1')` is
 * `c1`. With none the result is an empty string.
 */
const textOf = (...values: unknown[]) => String(values.find(Boolean) ?? '');
