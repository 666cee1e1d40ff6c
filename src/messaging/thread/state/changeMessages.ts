import { broadcastToConversation } from '../../data/channels.ts';
import { beginEphemeralMedia, consumeEphemeralMedia, type EphemeralOpening } from '../../data/ephemeralMedia.ts';
import { deleteMessagesForAll, hideMessagesForMe, toggleMessageReaction } from '../../data/messageActions.ts';
import { toggleReaction } from '../../data/messageRules.ts';
import type { ThreadStore } from './threadStore.ts';

/** The state that is wanted goes out, so a second tap must not overtake the first. */
const lastReactions = new WeakMap<ThreadStore, Promise<unknown>>();

/** Shows at once. A toggle that fails is undone without a word. */
export async function react(thread: ThreadStore, messageId: string, emoji: string): Promise<void> {
  const message = thread.find(messageId);
  if (!message) return;
  const at = thread.now();
  const wanted = toggleReaction(message.reactions, emoji, thread.userId);
  thread.patch(messageId, { reactions: wanted }, at);
  const isOn = Boolean(wanted[emoji]?.includes(thread.userId));
  const sent = Promise.resolve(lastReactions.get(thread))
    .then(() => toggleMessageReaction({ messageId, emoji, isOn }))
    .catch(() => message.reactions);
  lastReactions.set(thread, sent);
  const reactions = await sent;
  thread.patch(messageId, { reactions }, at);
  // The guess has outranked whatever else was being read of this message.
  await thread.reread(messageId);
}

export async function deleteForMe(thread: ThreadStore, ids: string[]): Promise<void> {
  await hideMessagesForMe(ids);
  thread.hide(ids);
}

export async function deleteForEveryone(thread: ThreadStore, ids: string[]): Promise<void> {
  await deleteMessagesForAll(ids);
  const erased = { deleted: true, nonce: 'deleted', ciphertext: '', text: '', attachments: [] };
  for (const id of ids) thread.patch(id, { ...erased, replyTo: undefined, forwardFrom: undefined });
}

export async function openEphemeralMedia(thread: ThreadStore, messageId: string): Promise<EphemeralOpening> {
  const opening = await beginEphemeralMedia(messageId);
  void thread.reread(messageId);
  return opening;
}

/** Never fails: the backend refuses a second look anyway, and the next tap burns it. */
export async function burnEphemeralMedia(thread: ThreadStore, messageId: string): Promise<void> {
  const row = await consumeEphemeralMedia(messageId).catch(() => null);
  if (!row) return;
  void broadcastToConversation(thread.conversationId, 'msg_edit', { id: messageId });
  await thread.receive(row);
}
