import type { DirectChatPeer } from '../navigation/openChat.ts';
import type { EntityOpenRequest } from '../navigation/openRequests.ts';
import type { NavigationRequest } from '../navigation/views.ts';
import type { ListName } from '../warehouse/portions.ts';

/** Every event by which the parts of one page talk to each other, with its detail. */
export interface WindowEvents {
  // The application and the device
  'app-resume': undefined;
  'app-update-prompt': undefined;
  'app-language-changed': 'ru' | 'en';
  'app-currency-changed': { workspaceId: string | null; currency: string };
  'app-fx-rates-updated': { rates: Readonly<Record<string, number>>; time: number };
  'doroz-hardware-back': undefined;
  'doroz-sound-preferences-change': undefined;
  'doroz:chat-appearance-change': undefined;
  'doroz-chat-panel-change': undefined;

  // Requests to the frame and its screens
  navigate: NavigationRequest;
  'open-global-search': string;
  'open-task': EntityOpenRequest;
  'open-inventory': EntityOpenRequest;
  'open-document-source': string;
  'doroz-reports-focus': string;
  'open-direct-chat': Partial<DirectChatPeer> & { userId: string };
  'direct-peer-details': Pick<DirectChatPeer, 'userId' | 'name' | 'avatarUrl'>;
  'close-direct-chat': undefined;
  'open-team-chat': { workspaceId?: string };
  'open-notification-bell': undefined;
  'profile-refresh': undefined;
  'joined-team': { workspaceId: string };
  'chat-pending-change': boolean;
  /** A question for the assistant, sent as the user's own message. */
  'doroz-briefing': string;

  /** Shared spaces that the user can't enter any more, and has not left by himself. */
  'spaces-lost': { names: string[] };

  // Records on this device
  /** By its status alone: its act is still to be drawn. */
  'task-finished': undefined;
  'doroz-offline-queue': { workspaceId?: string; draft?: boolean; flushed?: boolean; cancelled?: string };
  'doroz-sync-conflict': RefusedWrite;
  'doroz-work-overlay': { kind: string; workspaceId: string; row?: { id: string } & Record<string, unknown> };
  /** With the names of the portions that were written, by which other tabs read them. */
  'doroz-warehouse-cache': { workspaceId: string; written?: Record<ListName, string[]> };
  'doroz-resources-cache': { workspaceId: string };
  'analytics-layout': { workspaceId: string; userId?: string | null };

  /** The backend knows the session no more. */
  'doroz-session-ended': SessionEnd;

  /** The bell tells of a task, again with each reading of the inbox until the notice is read, or the assistant does. */
  'doroz-task-notice': { workspaceId: string; createdAt: string };
  /** The device's copy of the tasks is newer than what a hidden list shows. */
  'doroz-tasks-taken-in': { workspaceId: string };

  // Chats
  'doroz-chat-live': { conversationId: string; message: unknown };
  'doroz-chat-read': { conversationId: string; readAt: string };
  'doroz-chat-notice': { conversationId: string; createdAt: string };
  /** The chat of a space that the user can't enter any more. */
  'doroz-chat-left': { conversationId: string };
  'chats-unread-change': number;
  'unsent-chats-change': undefined;
  'direct-chats-changed': { conversationId: string } | undefined;
  'open-encrypted-chat-search': undefined;

  // Calls
  /** The user declined in the call's notification. */
  'doroz-call-decline': { conversationId: string };
}

export type SessionEnd = 'signed out' | 'account deleted';

/** A write that did not reach the server, and what its author had entered. */
export interface RefusedWrite {
  message: string;
  workspaceId?: string;
  table?: string;
  rowId?: string | null;
  /** The changed fields of an edit. */
  fields?: string[];
  payload?: Record<string, unknown>;
  /** It is not tried again, so the device shows it no longer either. */
  isFinal?: boolean;
  spillToPersonal?: boolean;
}

export type WindowEventName = keyof WindowEvents;

type Detail<Name extends WindowEventName> = undefined extends WindowEvents[Name]
  ? [detail?: WindowEvents[Name]]
  : [detail: WindowEvents[Name]];

/** Listeners run before it returns. Where there is no window (edge functions), nothing happens. */
export function emit<Name extends WindowEventName>(name: Name, ...[detail]: Detail<Name>): void {
  if (typeof window !== 'undefined') window.dispatchEvent(new CustomEvent(name, { detail }));
}

/** Returns the function that stops listening. Components take `useWindowEvents`. */
export function onWindowEvent<Name extends WindowEventName>(
  name: Name,
  listener: (detail: WindowEvents[Name]) => void,
): () => void {
  const hear = (event: Event) => listener((event as CustomEvent<WindowEvents[Name]>).detail);
  window.addEventListener(name, hear);
  return () => window.removeEventListener(name, hear);
}
