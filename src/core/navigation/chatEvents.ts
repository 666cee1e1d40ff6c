import { emit } from '../events/windowEvents.ts';

/** Events by which chat screens, the dock's badge and the inbox of one page talk to each other. */
export const CHAT_LIVE_EVENT = 'doroz-chat-live';
export const CHAT_READ_EVENT = 'doroz-chat-read';
export const CHAT_NOTICE_EVENT = 'doroz-chat-notice';
export const CHATS_UNREAD_EVENT = 'chats-unread-change';
export const DIRECT_CHATS_CHANGED_EVENT = 'direct-chats-changed';

/** A message was stored by this page; the open thread shows it without waiting for the backend. */
export function emitChatLive(conversationId: string, message: unknown): void {
  if (conversationId) emit(CHAT_LIVE_EVENT, { conversationId, message });
}

export function emitChatRead(conversationId: string, readAt: string): void {
  emit(CHAT_READ_EVENT, { conversationId, readAt });
}

export function emitChatNotice(conversationId: string, createdAt: string): void {
  emit(CHAT_NOTICE_EVENT, { conversationId, createdAt });
}

export function emitChatsUnreadChange(total: number): void {
  emit(CHATS_UNREAD_EVENT, total);
}

export function emitDirectChatsChanged(): void {
  emit(DIRECT_CHATS_CHANGED_EVENT);
}

let visibleLists = 0;

/** While a chat list is on the screen it counts the unread messages itself. Returns the end of it. */
export function enterChatListScreen(): () => void {
  visibleLists++;
  let entered = true;
  return () => {
    if (entered) visibleLists--;
    entered = false;
  };
}

export function isChatListVisible(): boolean {
  return visibleLists > 0;
}
