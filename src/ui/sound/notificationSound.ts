import { notificationSpec } from '../../core/navigation/notificationKinds.ts';

/** The chat on screen: "doroz" for the assistant, "conv:" and the id of a conversation, or nothing. */
let focusedChat = '';

export function setFocusedChat(key: string): void {
  focusedChat = key;
}

export function getFocusedChat(): string {
  return focusedChat;
}

interface SoundingNotification {
  type: string;
  authorId?: string | null;
  entityId?: string | null;
}

interface Circumstances {
  userId?: string | null;
  focus?: string;
  visible?: boolean;
}

/** No sound calls people to what they wrote themselves or are reading. */
export function shouldPlayNotificationSound(notification: SoundingNotification, now: Circumstances): boolean {
  const { type, authorId, entityId } = notification;
  if (authorId && authorId === now.userId) return false;
  const { sound } = notificationSpec(type) ?? {};
  if (sound !== 'message') return sound === 'notice';
  const isVisible = now.visible ?? document.visibilityState === 'visible';
  return !(isVisible && (now.focus ?? focusedChat) === `conv:${entityId}`);
}
