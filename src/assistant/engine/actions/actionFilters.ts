import type { ProposedAction } from '../orchestrator/requestTypes.ts';
import { isProblemAction, isTaskActionOnProblemText } from '../requests/problems.ts';
import { CARD_ACTION_TYPES, PROPOSED_ACTIONS_MAX } from './actionTypes.ts';
import type { AssistantMessage, PendingAction } from './chatRecords.ts';
import { runsWithoutConfirmation } from './confirmation.ts';

export interface ActionFilterOptions {
  contextType?: 'main' | 'card';
  actionMode?: 'create' | 'discuss';
  adultTopic?: boolean;
  /** The user's text behind the proposals. */
  message?: string;
}

/** The proposals of a reply that may go on to the gate. */
export function filterProposedActions<Action extends ProposedAction>(
  actions: readonly Action[] | null | undefined,
  { contextType, actionMode, adultTopic, message = '' }: ActionFilterOptions = {},
): Action[] {
  if (!Array.isArray(actions)) return [];
  const fits = (action: Action) => {
    if (contextType === 'card') return CARD_ACTION_TYPES.has(action.type);
    return (actionMode !== 'discuss' && !adultTopic) || action.type === 'GENERATE_IMAGE';
  };
  return actions
    .filter((action) => !isProblemAction(action) && !isTaskActionOnProblemText(message, action) && fits(action))
    .slice(0, PROPOSED_ACTIONS_MAX);
}

/** The stored proposals that still wait for the user. */
export function pendingActionsToConfirm(actions: readonly PendingAction[] | null | undefined): PendingAction[] {
  if (!Array.isArray(actions)) return [];
  return actions.filter(
    (action: PendingAction) =>
      action.status === 'pending' &&
      !isProblemAction(action) &&
      !isTaskActionOnProblemText(action.message, action) &&
      (action.result?.awaiting_client === true || !action.type || !runsWithoutConfirmation(action)),
  );
}

/** Whether a conversation waits for the user's decision. */
export const hasOpenProposals = (messages: readonly Partial<Pick<AssistantMessage, 'proposed_actions'>>[]): boolean =>
  messages.some(({ proposed_actions }) => pendingActionsToConfirm(proposed_actions).length > 0);
