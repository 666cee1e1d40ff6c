/*
 * Sends the first message to the owner of a code in two requests: the invitation yields a
 * conversation id, and the message goes into that conversation. After that the host is told, lists
 * of chats hear of the change, and the new chat opens. A failure of either request goes to
 * tellFailure through the action runner.
 */
import { useRef } from 'react';
import { useAuth } from '../../../core/auth/authContext.ts';
import { describeError } from '../../../core/errors/describeError.ts';
import { emit } from '../../../core/events/windowEvents.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { openDirectChat } from '../../../core/navigation/openChat.ts';
import { personDisplayName } from '../../../core/people/names.ts';
import { newUuid } from '../../../core/records/ids.ts';
import { useAction } from '../../../ui/controls/useAction.ts';
import { hapticSuccess, hapticWarning } from '../../../ui/motion/haptics.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import { loadDirectChatList } from '../../data/chatLists.ts';
import { inviteDirectChat } from '../../data/chatRequests.ts';
import { sendConversationMessage } from '../../data/sendMessage.ts';

/** Invites the owner of a code with a first message, and opens the new chat. */
export function useFirstMessage(onSent: () => void) {
  const { user, profile } = useAuth();
  const toast = useToast();
  const { run, isBusy } = useAction();
  // An unchanged message keeps its id: when only the answer was lost, the next try is no second message.
  const attempt = useRef({ text: '', id: '' });

  async function invite(code: string, text: string): Promise<void> {
    if (!user) return;
    // Sending "Hi" twice uses one id; changing it to "Hello" makes a new one. Only the text is
    // compared, not the code.
    if (attempt.current.text !== text) attempt.current = { text, id: newUuid() };
    const conversationId = await inviteDirectChat(code);
    const authorName = personDisplayName(profile, user.email);
    await sendConversationMessage({ ...attempt.current, conversationId, authorId: user.id, authorName });

    hapticSuccess();
    toast.success(tx('Сообщение отправлено'), tx('Собеседник увидит его в диалоге и сможет принять.'));
    // Comes before the list is read, so the dialog need not wait for another request.
    onSent();
    emit('direct-chats-changed', { conversationId });
    // The message has been sent by now. A failed read gives an empty list instead of an error, as
    // otherwise the user would be told that the invitation failed; the chat is then merely not
    // opened.
    const chats = await loadDirectChatList(user.id).catch(() => []);
    const chat = chats.find((listed) => listed.conversationId === conversationId);
    if (chat) openDirectChat(chat.otherId, chat.name, chat.avatarUrl, conversationId);
  }

  function tellFailure(failure: unknown): void {
    hapticWarning();
    toast.error(tx('Не удалось пригласить'), describeError(failure));
  }

  return {
    isSending: isBusy,
    // Callers need no error handling of their own for these two requests, since the runner is
    // given tellFailure.
    sendFirstMessage: (code: string, text: string) => run(tellFailure, () => invite(code, text)),
  };
}
