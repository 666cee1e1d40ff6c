/*
 * Holds the rules on messages that need neither network nor key: order, delivery state, emptiness,
 * visibility and reactions. The functions are pure and leave their arguments unchanged, so they
 * can be applied to a list on screen as well as to decoded rows.
 */
import type { ChatAttachment, ChatMessageBody, ReactionMap } from './messageTypes.ts';

export const ENCRYPTED_PLACEHOLDER = 'Зашифровано';

interface PlacedMessage {
  id: string;
  created_at: string;
}

/** A message that is shown while it is being sent. */
export const isTempMessageId = (id: string): boolean => id.startsWith('tmp-');

/** The order of history, as the backend pages it. Plain comparison: a locale's collation skips the punctuation. */
export function compareMessages(a: PlacedMessage, b: PlacedMessage): number {
  // The id settles equal times, so the order is the same on every run. Times are compared as text
  // and need one format: "10:00:05+00:00" comes before "10:00:05.001+00:00" because "+" sorts
  // before ".".
  const [first, second] = a.created_at === b.created_at ? [a.id, b.id] : [a.created_at, b.created_at];
  return first < second ? -1 : Number(first > second);
}

export type DeliveryStatus = 'none' | 'pending' | 'sent' | 'read';

interface Delivery {
  mine: boolean;
  peerCount?: number;
  messageId: string;
  readByPeer?: boolean;
}

export function messageDeliveryStatus({ mine, peerCount = 1, messageId, readByPeer }: Delivery): DeliveryStatus {
  // With more than one peer, a single read flag can't speak for all, so no status is given. The
  // temporary id is tested next, so an unsent message is never shown as read.
  if (!mine || peerCount > 1) return 'none';
  if (isTempMessageId(messageId)) return 'pending';
  return readByPeer ? 'read' : 'sent';
}

/**
 * Missing text equals empty text, and missing attachments equal an empty list. Files must match in
 * order by path, nonce and name; a different size or type goes unnoticed.
 */
export function sameMessageContent(a: Partial<ChatMessageBody>, b: Partial<ChatMessageBody>): boolean {
  const files = (attachments: ChatAttachment[] = []) =>
    JSON.stringify(attachments.map(({ path, nonce, name }) => [path, nonce, name]));
  return (a.text ?? '') === (b.text ?? '') && files(a.attachments) === files(b.attachments);
}

export function isEmptyMessagePayload(body: Partial<ChatMessageBody>): boolean {
  // The mark outweighs any content, so a caller that wants to keep a marked call must check for it
  // beforehand.
  if (body.unavailable) return true;
  return !body.callEvent && !body.hockeyInvite && !body.text?.trim() && !body.attachments?.length;
}

export interface HiddenMessages {
  hiddenIds?: Iterable<string>;
  clearedAt?: string | null;
}

export function filterHiddenMessages<Message extends PlacedMessage>(
  messages: readonly Message[],
  { hiddenIds, clearedAt }: HiddenMessages,
): Message[] {
  // Without hiddenIds this is an empty set, and then only clearedAt can hide a message.
  const hidden = new Set(hiddenIds);
  return messages.filter(({ id, created_at }) => !hidden.has(id) && !isAtOrBefore(created_at, clearedAt));
}

/** False when either time is missing or unreadable. */
export const isAtOrBefore = (time: string, cutoff: string | null | undefined): boolean =>
  Date.parse(time) <= Date.parse(cutoff ?? '');

/**
 * The length check is needed because every() is true for an empty list, which would make "nothing
 * selected" count as the user's own.
 */
export const allAuthoredBy = (userId: string, messages: readonly { author_id: string }[]): boolean =>
  messages.length > 0 && messages.every((message) => message.author_id === userId);

/**
 * Builds a new map. If anna toggles 👍 in { 👍: ['anna'] }, her id goes, the list is empty and the
 * emoji is dropped, leaving {}; petr would be added after her instead.
 */
export function toggleReaction(reactions: ReactionMap | null | undefined, emoji: string, userId: string): ReactionMap {
  const people = reactions?.[emoji] ?? [];
  const toggled = people.includes(userId) ? people.filter((id) => id !== userId) : [...people, userId];
  return Object.fromEntries(Object.entries({ ...reactions, [emoji]: toggled }).filter(([, ids]) => ids.length > 0));
}

/** Older clients kept reactions in the body; those count until the row has any of its own. */
export const preferRowReactions = (
  ofRow: ReactionMap | null | undefined,
  ofBody: ReactionMap | undefined,
): ReactionMap | undefined => ofRow ?? ofBody;
