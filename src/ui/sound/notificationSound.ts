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

const MESSAGE_TYPES = ['direct_message', 'team_chat_message'];
const SOUNDING_TYPES = [
  'task_assigned',
  'assignment_nudge',
  'inventory_created',
  'chat_invite',
  'team_invite',
  'team_application',
];

/** Nobody is called to what he wrote himself or is reading. */
export function shouldPlayNotificationSound(notification: SoundingNotification, now: Circumstances): boolean {
  const { type, authorId, entityId } = notification;
  if (authorId && authorId === now.userId) return false;
  if (!MESSAGE_TYPES.includes(type)) return SOUNDING_TYPES.includes(type);
  const isVisible = now.visible ?? document.visibilityState === 'visible';
  return !(isVisible && (now.focus ?? focusedChat) === `conv:${entityId}`);
}
