import { tx } from '../../core/i18n/translate.ts';
import type { ChatSummary, DirectChatSummary } from './chatLists.ts';

/**
 * A fresh list has no previews yet. Each chat keeps its old one until the new one is read, so that no line blinks. A chat
 * whose next message was counted while the list was on its way stays as it is.
 */
export function keepPreviews<Chat extends ChatSummary>(shown: readonly Chat[], fresh: readonly Chat[]): Chat[] {
  const known = new Map(shown.map((chat) => [chat.conversationId, chat]));
  return fresh.map((chat) => {
    const { preview, previewAt, updatedAt, unreadCount } = known.get(chat.conversationId) ?? chat;
    return { ...chat, preview, previewAt, ...(updatedAt > chat.updatedAt && { updatedAt, unreadCount }) };
  });
}

/** The fresh list, in which somebody whose profile could not be read keeps the name and picture that are shown. */
export function mergeChatList(shown: readonly DirectChatSummary[], fresh: readonly DirectChatSummary[]) {
  const known = new Map(shown.map((chat) => [chat.otherId, chat]));
  return keepPreviews(shown, fresh).map((chat) => {
    const { name, avatarUrl } = (chat.name === tx('Участник') && known.get(chat.otherId)) || chat;
    return { ...chat, name, avatarUrl };
  });
}
