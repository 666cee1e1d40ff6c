import type { AssigneeCandidate } from '../../../core/tasks/assignees/assigneeMatching.ts';
import type { Workspace } from '../../../core/workspace/workspaceContext.ts';
import type { ChatStateStore } from '../chatState.ts';
import type { MessagesChange } from './guardianContext.ts';
import type { GuardedCard, GuardianMessage } from './guardianStorage.ts';

/** All that sending and acting know of the open card's chat, as it stood when they began. */
export interface CardTalk {
  card: GuardedCard;
  userId: string;
  workspace: Workspace;
  canEdit: boolean;
  candidates: readonly AssigneeCandidate[];
  chat: ChatStateStore;
  messages: readonly GuardianMessage[];
  changeMessages(change: MessagesChange): void;
}

export const threadKeyOf = ({ card, userId, workspace }: Pick<CardTalk, 'card' | 'userId' | 'workspace'>) => ({
  userId,
  workspaceId: workspace.id,
  entityType: card.entityType,
  entityId: card.entityId,
});
