import type { FileAttachment } from '../../../core/files/fileAttachment.ts';
import { deviceValues } from '../../../core/storage/storedValues.ts';
import { pendingActionsToConfirm } from '../../engine/actions/actionFilters.ts';
import type { PendingAction } from '../../engine/actions/chatRecords.ts';

export interface GuardianMessage {
  role: 'user' | 'assistant';
  content: string;
  created_at: string;
  attachments?: FileAttachment[] | null;
  proposed_actions?: PendingAction[] | null;
}

/** The messages as the backend has them, with the proposals that wait on this device: it keeps the words alone. */
export const withProposals = (
  stored: readonly GuardianMessage[],
  shown: readonly GuardianMessage[],
): GuardianMessage[] => {
  const waiting = shown.filter(({ proposed_actions }) => pendingActionsToConfirm(proposed_actions).length > 0);
  const carrierOf = ({ role, content }: GuardianMessage) =>
    stored.findLast((message) => message.role === role && message.content === content);
  const proposals = new Map(waiting.map((message) => [carrierOf(message), message.proposed_actions]));
  return stored.map((message) =>
    proposals.has(message) ? { ...message, proposed_actions: proposals.get(message) } : message,
  );
};

export interface GuardedCard {
  entityType: string;
  entityId: string;
  entityTitle: string;
  /** What the assistant is told of the task. */
  entityContext: string;
}

/** One user's talk with the assistant about one task. */
export interface GuardianConversation extends GuardedCard {
  messages: GuardianMessage[];
}

export type GuardianConversations = Readonly<Record<string, GuardianConversation>>;

export const guardianConversationKey = (entityType: string, entityId: string): string => `${entityType}:${entityId}`;

export const guardianStorageKey = (userId: string, workspaceId: string | null): string =>
  `doroz_guardian_conversations:${userId}:${workspaceId ?? 'personal'}`;

/** Falls back on what versions under the product's earlier name have stored. */
export function readGuardianConversations(key: string): GuardianConversations {
  const stored = deviceValues.readJson(deviceValues.read(key) ? key : key.replace('doroz_', 'vezeviri_'));
  const entries = Object.entries((stored ?? {}) as Record<string, GuardianConversation | null>);
  return Object.fromEntries(
    entries.filter(([, talk]) => talk?.entityType === 'task' && Array.isArray(talk.messages)),
  ) as GuardianConversations;
}
