import { supabase } from '../../../core/backend/client.ts';
import { describeError } from '../../../core/errors/describeError.ts';
import { isSameValue } from '../../../core/records/sameValue.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { isDataAction } from '../../engine/actions/actionTypes.ts';
import { runsWithoutConfirmation } from '../../engine/actions/confirmation.ts';
import { executingActionsText } from '../../engine/actions/progressText.ts';
import { finalReplyText, PREPARED } from '../../engine/actions/replyChecks.ts';
import { sanitizeAssistantReply } from '../../engine/actions/sanitizeReply.ts';
import type { OrchestratorResponse, ProposedAction } from '../../engine/orchestrator/requestTypes.ts';
import { queueBatchJob } from '../jobs/jobStore.ts';
import { newMessage, storeMessage } from '../thread/storeMessage.ts';
import { passGate, toProposal } from './runActions.ts';
import { runClaimedActions } from './runClaimedActions.ts';
import { type Turn, workingText } from './turn.ts';
import { withdrawReplaced } from './withdrawReplaced.ts';

interface ProcessedReply {
  reply: OrchestratorResponse;
  /** What stands of the reply's actions, with those that the device added. */
  actions: readonly ProposedAction[];
  /** The lines of an attached list. */
  items: readonly ProposedAction[];
  listReport: string;
  plan: string;
}

/** Shows and stores the orchestrator's reply, and runs what needs no consent. Failures go to the error line. */
export async function saveReplyAndRunActions(turn: Turn, processed: ProcessedReply): Promise<void> {
  const { session, thread } = turn;
  const { reply, listReport, plan } = processed;
  const lines = passGate(processed.items, session.gate);
  const { allowed, refusal } = passGate(processed.actions, session.gate);
  const confirmable = allowed.filter((action) => !runsWithoutConfirmation(action));
  const runnable = allowed.filter(runsWithoutConfirmation);

  const mode = confirmable.length > 0 ? 'confirm' : 'auto';
  const refusals = [refusal, lines.refusal].filter(Boolean);
  const kept = [...allowed, ...lines.allowed];
  const isRefused = refusals.length > 0 && kept.length === 0;
  const said = isRefused ? '' : sanitizeAssistantReply(reply.user_message, kept, mode, turn.text);
  const told = [said, !lines.refusal && listReport].filter(Boolean).join('\n\n');
  const text = [told || (!isRefused && (announcement(runnable) || plan)), ...refusals].filter(Boolean).join('\n\n');
  const proposals = confirmable.map((action) => toProposal(turn, { confidence: 'MEDIUM', ...action }));
  const message = newMessage(thread, {
    role: 'assistant',
    content: proposals.length > 0 ? text || PREPARED : finalReplyText(reply.user_message, text),
    mode: reply.mode ?? turn.mode,
    proposed_actions: proposals.length > 0 ? proposals : null,
    ...(reply.server_message_id && { id: reply.server_message_id, unsent: confirmable.some(({ id }) => !id) }),
  });

  try {
    queueList(turn, lines.allowed, message.id);
    await settleStoredRows(reply, allowed, confirmable);
    await withdrawReplaced(thread, { asked: turn.text, answer: text, actions: allowed });
    thread.append(message);
    const tellsProgress = !trimText(reply.user_message);
    const { correlation_id: correlationId, waits } = reply;
    const run = { messageId: message.id, correlationId, tellsProgress, waits };
    const store = () => storeMessage(thread, message.id);
    // A reply that the service has stored only gets other words. They wait for what was ordered.
    if (!message.unsent) await runClaimedActions(turn, runnable, run).finally(store);
    else await Promise.all([store(), runClaimedActions(turn, runnable, run)]);
  } catch (failure) {
    session.setError(describeError(failure));
  }
}

/** A list may be long, and must not end with the page: the job that works it off starts behind this reply. */
function queueList({ session, workspaceId, text }: Turn, lines: readonly ProposedAction[], messageId: string): void {
  if (lines.length === 0) return;
  const chunks = lines.map(({ type, payload }) => ({ type, payload }));
  queueBatchJob({ workspaceId, userId: session.userId, originText: text, messageId, chunks });
}

function announcement(runnable: readonly ProposedAction[]): string {
  if (runnable.some(({ type }) => type === 'GENERATE_IMAGE')) return workingText('image');
  if (runnable.some(({ type }) => type === 'GENERATE_DOCUMENT')) return workingText('document');
  return runnable.length > 0 ? executingActionsText(runnable.filter(isDataAction)) : '';
}

/**
 * The service stored each action as it proposed it. Those that fell away are rejected and reworded ones rewritten, or
 * the next load would offer them as they were. An answer that has arrived is not given up for a failure here.
 */
async function settleStoredRows(
  { server_message_id, proposed_actions = [] }: OrchestratorResponse,
  kept: readonly ProposedAction[],
  confirmable: readonly ProposedAction[],
): Promise<void> {
  if (!server_message_id) return;
  for (const stored of proposed_actions) {
    const action = kept.find(({ id }) => id === stored.id);
    if (!stored.id || (action && (!confirmable.includes(action) || isSameValue(action, stored)))) continue;
    await supabase
      .from('pending_actions')
      .update(action ? { type: action.type, payload: action.payload } : { status: 'rejected' })
      .match({ id: stored.id, status: 'pending', message_id: server_message_id });
  }
}
