import { TEAM_ACCESS_DENIED_TEXT } from '../../../core/errors/errorCodes.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { isUuid, newUuid } from '../../../core/records/ids.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import { type ActionOutcome, buildRetryActions, evaluateActionResult } from '../../engine/actions/actionResults.ts';
import type { PendingAction } from '../../engine/actions/chatRecords.ts';
import { describeAction } from '../../engine/actions/describeAction.ts';
import { type ActionGateContext, checkActionAllowed } from '../../engine/actions/gate.ts';
import { savedResultsSummary } from '../../engine/actions/operationResult.ts';
import type { ProposedAction } from '../../engine/orchestrator/requestTypes.ts';
import { failureText } from '../executor/carrierMessage.ts';
import { executeAssistantAction } from '../executor/executeAssistantAction.ts';
import { postAssistantNote } from '../thread/messageEdits.ts';
import type { Turn } from './turn.ts';
import { offerUndoForCreatedEvents } from './undoCreatedEvents.ts';

/** The actions that the user may do here, and what is said of the others. */
export function passGate(
  actions: readonly ProposedAction[],
  gate: ActionGateContext,
): { allowed: ProposedAction[]; refusal: string | null } {
  const refusals = actions.map((action) => checkActionAllowed(action, gate));
  const allowed = actions.filter((_, place) => !refusals[place]);
  const refused = actions.filter((_, place) => refusals[place]);
  const reason = refusals.find(Boolean)?.user_message ?? TEAM_ACCESS_DENIED_TEXT;
  const part = allowed.length > 0 ? `Не сделано: ${refused.map(describeAction).join('; ')}. ` : '';
  return { allowed, refusal: refused.length > 0 ? part + reason : null };
}

/** An action that waits for the user, and can only be confirmed in the workspace that it was prepared for. */
export function toProposal(turn: Turn, action: ProposedAction, targetId = turn.workspaceId): PendingAction {
  return {
    id: isUuid(action.id) ? action.id : newUuid(),
    type: action.type,
    payload: action.payload ?? {},
    ...(action.shown_first && { shown_first: true }),
    status: 'pending',
    result: { target_workspace_id: targetId },
    message: action.message || turn.text,
    confidence: action.confidence ?? 'HIGH',
    workspace_id: turn.thread.workspaceId,
    created_at: currentTime().toISOString(),
  };
}

/** Never rejects; `hasThrown` tells a run that broke off from one that ended with some items undone. */
export async function runAction(
  { session }: Turn,
  action: PendingAction,
  messageId: string,
): Promise<ActionOutcome & { hasThrown?: boolean }> {
  try {
    await executeAssistantAction(session, action, messageId);
    return evaluateActionResult(action);
  } catch (failure) {
    const { partial } = evaluateActionResult(action);
    return { action, ok: false, partial, queued: false, error: failureText(failure), hasThrown: true };
  }
}

/** Says what was stored, from the results alone, and offers to repeat or undo it. */
export async function closeTurn(turn: Turn, outcomes: readonly ActionOutcome[], waits = 0): Promise<void> {
  if (outcomes.length === 0) return;
  turn.session.memory.lastRetryActions = buildRetryActions(outcomes);
  offerUndoForCreatedEvents(turn.session.toast, turn.workspaceId, outcomes);
  const next = waits > 0 && tx('Ждут ещё {n}: напишите «дальше».', { n: waits });
  await postAssistantNote(turn.thread, [savedResultsSummary(outcomes), next].filter(Boolean).join('\n'), turn.mode);
}
