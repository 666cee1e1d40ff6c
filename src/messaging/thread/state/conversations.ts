/*
 * Hands out one thread and composer pair per user and conversation, built on first request and
 * shared by later callers. Sign-out closes the composers and empties the map; leaving a chat drops
 * just its pairs.
 */
import { onSignOut } from '../../../core/auth/signOutSteps.ts';
import { onWindowEvent } from '../../../core/events/windowEvents.ts';
import { ComposerStore } from './composerStore.ts';
import { ThreadStore } from './threadStore.ts';

export interface Conversation {
  thread: ThreadStore;
  composer: ComposerStore;
}

/** Outlives the screen: a chat opens again at once, and a send that fails after the user has left isn't lost. */
const conversations = new Map<string, Conversation>();

onSignOut(() => {
  for (const { composer } of conversations.values()) composer.close();
  conversations.clear();
});

onWindowEvent('doroz-chat-left', ({ conversationId }) => {
  for (const [key, { thread, composer }] of conversations) {
    if (thread.conversationId !== conversationId) continue;
    // Closed before the thread is cleared: the composer listens to the thread, and could otherwise
    // still write to the device's copy.
    composer.close();
    void thread.clear();
    conversations.delete(key);
  }
});

export function conversationOf(userId: string, conversationId: string): Conversation {
  const key = `${userId}:${conversationId}`;
  let conversation = conversations.get(key);
  if (!conversation) {
    const thread = new ThreadStore(userId, conversationId);
    conversation = { thread, composer: new ComposerStore(thread) };
    conversations.set(key, conversation);
  }
  return conversation;
}
