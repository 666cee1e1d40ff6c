import type { Tables } from '../backend/databaseTypes.ts';

export type NotificationType = Tables['notifications']['Row']['type'];

/** What a notice opens when it is tapped; `tapRouter.ts` knows the way. */
export type NotificationPlace =
  'direct chat' | 'team chat' | 'problem' | 'task' | 'movement' | 'invitations' | 'applications';

interface NotificationSpec {
  /** The inbox shows it. Every other kind exists as a push alone. */
  isListed: boolean;
  /** Null where only its `entity_type` tells, or where it opens by itself. */
  opens: NotificationPlace | null;
  sound: 'message' | 'notice' | null;
  /** Which of its texts the system has worded, and so translates. The others are names, or what people wrote. */
  ownTexts: 'both' | 'title' | 'body' | 'none';
  /** What it says of an assignment: accept or decline it, that it still waits, or how it was answered. */
  assignment?: 'asks' | 'waits' | 'answered';
  isInvitation?: true;
}

const ASSIGNMENT = { isListed: true, opens: 'task', ownTexts: 'title' } as const;
const MESSAGE = { isListed: true, sound: 'message', ownTexts: 'none' } as const;
const UNLISTED = { isListed: false, sound: null, ownTexts: 'title' } as const;

/** Every kind of notice that the database takes, and all that the application must know of it. */
const NOTIFICATIONS: Record<NotificationType, NotificationSpec> = {
  task: { isListed: true, opens: null, sound: null, ownTexts: 'both' },
  task_assigned: { ...ASSIGNMENT, sound: 'notice', assignment: 'asks' },
  assignment_nudge: { ...ASSIGNMENT, sound: 'notice', assignment: 'asks' },
  assignment_escalation: { ...ASSIGNMENT, sound: null, assignment: 'waits' },
  assignment_accepted: { ...ASSIGNMENT, sound: null, assignment: 'answered' },
  assignment_declined: { ...ASSIGNMENT, sound: null, assignment: 'answered' },
  inventory_created: { isListed: true, opens: 'movement', sound: 'notice', ownTexts: 'title' },
  direct_message: { ...MESSAGE, opens: 'direct chat' },
  team_chat_message: { ...MESSAGE, opens: 'team chat' },
  chat_invite: { isListed: true, opens: 'direct chat', sound: 'notice', ownTexts: 'body', isInvitation: true },
  team_invite: { isListed: true, opens: 'invitations', sound: 'notice', ownTexts: 'both', isInvitation: true },
  team_application: { isListed: true, opens: 'applications', sound: 'notice', ownTexts: 'both' },
  chat_invite_accepted: { ...UNLISTED, opens: 'direct chat' },
  problem_assigned: { ...UNLISTED, opens: 'problem' },
  dm_call: { ...UNLISTED, opens: null },
  app_update: { ...UNLISTED, opens: null },
};

export const notificationSpec = (type: Text): NotificationSpec | undefined =>
  Object.hasOwn(NOTIFICATIONS, type ?? '') ? NOTIFICATIONS[type as NotificationType] : undefined;

const typesThat = (fits: (spec: NotificationSpec) => boolean): readonly NotificationType[] =>
  (Object.keys(NOTIFICATIONS) as NotificationType[]).filter((type) => fits(NOTIFICATIONS[type]));

export const INBOX_NOTIFICATION_TYPES = typesThat(({ isListed }) => isListed);

type Text = string | null | undefined;

export interface NotificationKind {
  type?: string | null;
  entity_type?: string | null;
}

function isInboxNotificationType(type: Text): boolean {
  return notificationSpec(type)?.isListed ?? false;
}

export function isInboxNotification(row: NotificationKind & { is_read?: boolean | null }): boolean {
  return isInboxNotificationType(row.type) && !row.is_read && row.entity_type !== 'problem';
}

/** The notice asks the person to accept or decline an assignment. */
export function isHandshakeNotificationType(type: Text): boolean {
  return notificationSpec(type)?.assignment === 'asks';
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
