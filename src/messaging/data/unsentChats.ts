import { emit } from '../../core/events/windowEvents.ts';
import { newUuid } from '../../core/records/ids.ts';
import { parseJsonObject } from '../../core/records/parseJsonObject.ts';
import { deviceValues } from '../../core/storage/storedValues.ts';

const unsentChatsKey = (userId: string): string => `doroz_unsent_chats:${userId}`;

/** What this page has under way may still arrive. What an earlier page has left so did not, as far as anybody knows. */
const UNDER_WAY = newUuid();

/** The conversations in which a message waits that was not sent. */
export function readUnsentChats(userId: string): ReadonlySet<string> {
  const states = Object.entries(readStates(userId));
  return new Set(states.filter(([, state]) => state !== UNDER_WAY).map(([conversationId]) => conversationId));
}

export function noteUnsentChat(userId: string, conversationId: string, state: 'failed' | 'under way' | null): void {
  const { [conversationId]: before, ...others } = readStates(userId);
  const now = state === 'under way' ? UNDER_WAY : (state ?? undefined);
  if (now === before) return;
  deviceValues.writeJson(unsentChatsKey(userId), now ? { ...others, [conversationId]: now } : others);
  emit('unsent-chats-change');
}

const readStates = (userId: string): Record<string, unknown> =>
  parseJsonObject(deviceValues.readJson(unsentChatsKey(userId))) ?? {};
