import { createListeners } from '../../../core/events/createListeners.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { deviceValues, onOtherTabsChange } from '../../../core/storage/storedValues.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import type { MessagesChange } from './guardianContext.ts';
import {
  type GuardedCard,
  type GuardianConversation,
  guardianConversationKey,
  guardianStorageKey,
  readGuardianConversations,
} from './guardianStorage.ts';

/** The conversations under one storage key. A reply that comes after the user has moved on goes into no other. */
export function createGuardianStore(userId: string | undefined, workspaceId: string | null) {
  const storageKey = userId ? guardianStorageKey(userId, workspaceId) : null;
  const listeners = createListeners();
  let conversations = storageKey ? readGuardianConversations(storageKey) : {};

  function put(conversation: GuardianConversation): void {
    // Nobody listens after a sign-out, and a late reply must not bring the talk back to the device.
    if (!storageKey || listeners.isEmpty()) return;
    conversations = {
      ...conversations,
      [guardianConversationKey(conversation.entityType, conversation.entityId)]: conversation,
    };
    deviceValues.writeJson(storageKey, conversations);
    listeners.tell();
  }

  /** The next write here holds all conversations, and would drop what was said there. */
  function followOtherTabs(): void {
    if (storageKey) conversations = readGuardianConversations(storageKey);
    listeners.tell();
  }

  return {
    read: () => conversations,
    subscribe(listener: () => void): () => void {
      const stopHearing = storageKey && onOtherTabsChange(storageKey, followOtherTabs);
      const stop = listeners.subscribe(listener);
      return () => {
        if (stopHearing) stopHearing();
        stop();
      };
    },

    openChat(card: GuardedCard): void {
      if (card.entityType !== 'task' || conversations[guardianConversationKey(card.entityType, card.entityId)]) return;
      const content = tx('Здравствуйте! Я Duroz. Рассматриваю задачу «{title}». Чем могу помочь?', {
        title: card.entityTitle,
      });
      put({ ...card, messages: [{ role: 'assistant', content, created_at: currentTime().toISOString() }] });
    },

    setMessages(entityType: string, entityId: string, change: MessagesChange): void {
      const conversation = conversations[guardianConversationKey(entityType, entityId)];
      if (conversation) put({ ...conversation, messages: change(conversation.messages) });
    },
  };
}
