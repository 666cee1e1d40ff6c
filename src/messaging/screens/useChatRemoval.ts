import { useAuth } from '../../core/auth/authContext.ts';
import { emit } from '../../core/events/windowEvents.ts';
import { tx } from '../../core/i18n/translate.ts';
import { useToast } from '../../ui/toast/useToast.ts';
import { clearHistoryForMe, deleteDirectConversation, revealChatInbox } from '../data/conversations.ts';
import { conversationOf } from '../thread/state/conversations.ts';

/** The ways in which a chat's history goes. Each tells the user that it did, and throws when it didn't. */
export function useChatRemoval() {
  const { user } = useAuth();
  const toast = useToast();

  /** What the backend has dropped must not live on in the device's copy. */
  function finish(conversationId: string, title: string, message: string): void {
    if (user) void conversationOf(user.id, conversationId).thread.clear();
    emit('direct-chats-changed', { conversationId });
    toast.success(title, message, undefined, 'delete');
  }
  const finishForMe = (conversationId: string) => finish(conversationId, tx('Переписка удалена'), tx('Только у вас.'));

  return {
    /** The chat stays in the list, empty. */
    async clearHistory(conversationId: string) {
      await clearHistoryForMe(conversationId);
      // The history is gone either way, and the next message brings the chat back too.
      await revealChatInbox(conversationId).catch(() => undefined);
      finishForMe(conversationId);
    },
    async deleteChatForMe(conversationId: string) {
      await clearHistoryForMe(conversationId);
      finishForMe(conversationId);
    },
    async deleteChatForBoth(conversationId: string) {
      await deleteDirectConversation(conversationId);
      finish(conversationId, tx('Чат удалён'), tx('Переписка удалена у обоих участников'));
    },
  };
}
