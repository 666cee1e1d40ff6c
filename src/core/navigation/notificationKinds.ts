/** What the types of notices mean: which the inbox shows, where they lead, which are calls. */
export const INBOX_NOTIFICATION_TYPES: readonly string[] = [
  'task',
  'task_assigned',
  'assignment_nudge',
  'assignment_escalation',
  'assignment_accepted',
  'assignment_declined',
  'inventory_created',
  'direct_message',
  'team_chat_message',
  'chat_invite',
  'team_invite',
  'team_application',
];

export const ASSIGNMENT_NOTIFICATION_TYPES: readonly string[] = [
  'task_assigned',
  'assignment_nudge',
  'assignment_escalation',
  'assignment_accepted',
  'assignment_declined',
];

type Text = string | null | undefined;

export interface NotificationKind {
  type?: string | null;
  entity_type?: string | null;
}

export function isInboxNotificationType(type: Text): boolean {
  return INBOX_NOTIFICATION_TYPES.includes(type ?? '');
}

export function isInboxNotification(row: NotificationKind & { is_read?: boolean | null }): boolean {
  return isInboxNotificationType(row.type) && !row.is_read && row.entity_type !== 'problem';
}

/** The notice asks the person to accept or decline an assignment. */
export function isHandshakeNotificationType(type: Text): boolean {
  return type === 'task_assigned' || type === 'assignment_nudge';
}

export function isTaskNotification(type: Text, entityType: Text): boolean {
  if (entityType === 'problem') return false;
  return entityType === 'task' || ASSIGNMENT_NOTIFICATION_TYPES.includes(type ?? '');
}

export function isAppUpdateNotification(type: Text): boolean {
  return type === 'app_update';
}

export function isCallNotificationType(type: Text, entityType: Text): boolean {
  return type === 'dm_call' || entityType === 'dm_call_audio' || entityType === 'dm_call_video';
}

const INCOMING_CALL_TEXT_PATTERN = /входящий\s+(видео)?звонок/i;

/** Older pushes name a call only in words. A chat message or a task may hold the same words and is none. */
export function looksLikeCallText(title: Text, body: Text, type?: Text): boolean {
  if (isInboxNotificationType(type)) return false;
  return INCOMING_CALL_TEXT_PATTERN.test(body ?? '') || INCOMING_CALL_TEXT_PATTERN.test(title ?? '');
}
