/*
 * Carries the user's yes or no on a proposal card through to the stored row and back to the card.
 * A press first makes sure that the row is stored, then moves it out of "pending" with a
 * conditional update, so that one device wins. A rejection ends there; a confirmation runs the
 * action at once or, if its batch is long, queues it as a job. Errors thrown on the way end in one
 * catch, which puts the card back to pending with the reason on it.
 */
import { logActivity } from '../../../core/activity/logActivity.ts';
import { answerOf } from '../../../core/backend/answerOf.ts';
import { supabase } from '../../../core/backend/client.ts';
import { describeError } from '../../../core/errors/describeError.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { actionTypeLabel } from '../../../core/records/actionLabels.ts';
import { removeFailureLine } from '../../../core/records/cardText.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { hapticSuccess, hapticUndo } from '../../../ui/motion/haptics.ts';
import { buildActionResult, evaluateActionResult } from '../../engine/actions/actionResults.ts';
import type { PendingAction } from '../../engine/actions/chatRecords.ts';
import type { ActionPayload, ActionRecord } from '../../engine/orchestrator/requestTypes.ts';
import { type ChatSession, targetWorkspaceId } from '../chatSession.ts';
import { executeAssistantAction } from '../executor/executeAssistantAction.ts';
import { endAction, forgetAction, offeredAgain, readClaim, settleAction, whileClaimed } from '../jobs/actionEndings.ts';
import { JOB_STEP_SIZE } from '../jobs/jobStepSize.ts';
import { queueBatchJob, readAssistantJob } from '../jobs/jobStore.ts';
import { runAssistantJob } from '../jobs/runAssistantJob.ts';
import { batchItems, splitBatchPayload } from '../jobs/splitBatchPayload.ts';
import { loadChatHistory } from '../thread/loadChatHistory.ts';
import { editMessageCard } from '../thread/messageEdits.ts';
import { storeActions } from '../thread/storeMessage.ts';

/** Keeps a second press out; between tabs and devices the row's status does. */
const beingAnswered = new Set<string>();

/** The user's answer to a proposal. Never rejects: failures go to the error line, and the card can be pressed again. */
export async function respondToProposal(
  session: ChatSession,
  proposal: PendingAction,
  confirmed: boolean,
): Promise<void> {
  // Only a confirmation is tied to the workspace; a proposal can be rejected from anywhere. The
  // check comes before anything is stored or locked.
  const target = proposal.result?.target_workspace_id;
  if (confirmed && target && target !== session.gate.workspaceId) {
    const name = session.workspaces.find(({ id }) => id === target)?.name ?? tx('исходное пространство');
    const reason = tx('Сначала переключитесь в пространство «{name}», для которого подготовлено действие.', { name });
    return tellAtCard(session, proposal.id, reason);
  }
  if (beingAnswered.has(proposal.id)) return;
  beingAnswered.add(proposal.id);
  try {
    // The id of the message that carries the card now wins over the one that the proposal was made
    // with.
    const action = { ...proposal, message_id: session.thread.carrierOf(proposal.id)?.id ?? proposal.message_id };
    // decide() updates a row and never inserts one, so the row has to be there before the answer
    // is written.
    if (!(await storeActions(session.thread, action.message_id ?? '', [action]))) {
      throw new Error('Не удалось сохранить подтверждение. Проверьте подключение и повторите.');
    }
    // An earlier try may still hold the row.
    await settleAction(session, action.id);
    session.setError(null);
    // The await keeps a rejection inside this try and holds the id in beingAnswered until the work
    // has ended.
    await (confirmed ? confirm(session, action) : reject(session, action));
  } catch (failure) {
    tellAtCard(session, proposal.id, describeError(failure));
  } finally {
    beingAnswered.delete(proposal.id);
  }
}

/** The card stands where the user has pressed, and shows the reason itself; the chat's error line then leaves it out. */
function tellAtCard(session: ChatSession, id: string, error: string): void {
  // The earlier result is carried along with the error, because the next press reads
  // target_workspace_id from it.
  const waiting = session.thread.carrierOf(id)?.proposed_actions?.find((action) => action.id === id);
  session.thread.patchAction(id, { status: 'pending', result: { ...waiting?.result, error } });
  session.setError(error);
}

/** Moves the row out of "pending" and gives its payload; null when another tab or device was faster. */
async function decide(
  session: ChatSession,
  id: string,
  decision: Pick<PendingAction, 'status'> & { result?: ActionRecord },
) {
  // The card changes before the backend answers. If the update throws, tellAtCard sets it back to
  // pending.
  session.thread.patchAction(id, { status: decision.status });
  // Matching on "pending" lets one answer through: of two devices pressing together, the first
  // gets the row back and the second an empty list.
  const [decided] = await answerOf(
    supabase.from('pending_actions').update(decision).match({ id, status: 'pending' }).select('payload'),
  );
  // Without an updated row, readClaim is asked with the started_at that this press wrote; a row
  // from it counts as won too. A rejection writes no result, so it passes undefined.
  const row = decided ?? (await readClaim(id, decision.result?.started_at));
  if (!row) await loadChatHistory(session);
  return row ? (row.payload as ActionPayload) : null;
}

async function reject(session: ChatSession, { id }: PendingAction): Promise<void> {
  if (!(await decide(session, id, { status: 'rejected' }))) return;
  hapticUndo();
  session.toast.info(tx('Действие отклонено'));
}

async function confirm(session: ChatSession, proposal: PendingAction): Promise<void> {
  const { userId } = session;
  const marker = {
    target_workspace_id: targetWorkspaceId(session),
    correlation_id: proposal.result?.correlation_id ?? null,
    source: 'confirm',
    started_at: new Date().toISOString(),
  };
  // The job runs only after whileClaimed has returned, so the callback merely reports whether the
  // action was handed over.
  const isJob = await whileClaimed(userId, proposal.id, marker, async () => {
    try {
      const payload = await decide(session, proposal.id, { status: 'confirmed', result: marker });
      // The payload comes from the row, not from the card, and the marker takes the place of the
      // result of an earlier try.
      const action = payload && { ...proposal, payload, result: marker };
      const isHandedOver = action !== null && handOverToJob(session, action, marker.target_workspace_id);
      // runConfirmed writes the ending of the row itself. A lost claim or a queued batch gets no
      // ending here, so the action is just forgotten.
      if (action && !isHandedOver) await runConfirmed(session, action, marker);
      else forgetAction(userId, proposal.id);
      return isHandedOver;
    } catch (failure) {
      // The patched result has to be in the thread before the rethrow: tellAtCard then builds on
      // it when it adds the error.
      const ending = offeredAgain(marker, describeError(failure));
      await endAction(userId, proposal.id, ending);
      session.thread.patchAction(proposal.id, { result: ending.result });
      logOutcome(proposal, marker, describeError(failure));
      throw failure;
    }
  });
  if (isJob) await runAssistantJob(session);
}

/** A long batch goes step by step; its row stays confirmed until the last one. */
function handOverToJob({ userId }: ChatSession, action: PendingAction, workspaceId: string): boolean {
  // A payload that fits one step gives one slice and runs directly. If 25 items were cut into
  // three slices, the job would get three chunks and a total of 25.
  const slices = splitBatchPayload(action.type, action.payload, JOB_STEP_SIZE);
  if (slices.length === 1) return false;
  // Thrown before anything is queued; the catch in confirm() then offers the action again.
  if (readAssistantJob(workspaceId, userId)) {
    throw new Error('В пространстве уже есть незавершённая работа. Проверьте её перед запуском новой.');
  }
  queueBatchJob({
    workspaceId,
    userId,
    messageId: action.message_id,
    actionId: action.id,
    originText: action.message,
    chunks: slices.map((payload) => ({ type: action.type, payload })),
    total: batchItems(action.payload).length,
  });
  return true;
}

async function runConfirmed(session: ChatSession, action: PendingAction, marker: ActionRecord): Promise<void> {
  const { thread, userId } = session;
  await executeAssistantAction(session, action);

  const { ok, partial, error } = evaluateActionResult(action);
  const entityId = trimText(action.result?.id ?? action.payload.id) || null;
  // The marker is spread first, so started_at and correlation_id survive a result that lacks them,
  // while the executor's own values win.
  const result = buildActionResult({ previous: { ...marker, ...action.result }, ok, partial, error, entityId });
  const ending = { status: ok ? ('done' as const) : ('failed' as const), result };
  const isStored = await endAction(userId, action.id, ending);
  thread.patchAction(action.id, ending);
  const isTold = await tellResult(session, action.message_id, trimText(result.summary ?? result.remark));
  logOutcome(action, marker, error);

  // A failed action stops here. The storage warnings below do not return, as the action itself has
  // run and its success is still told.
  if (!ok) return session.setError(tx('Выполнено не всё: {error}', { error }));
  if (!isStored) {
    session.setError(
      tx('Действие выполнено, но результат не сохранился в истории. Не повторяйте операцию до проверки.'),
    );
  } else if (!isTold) {
    session.setError(
      tx('Действие выполнено. Не удалось сохранить текст результата в чате; проверьте запись перед повтором.'),
    );
  }
  if (action.result?.changedNothing) return session.toast.info(trimText(action.result.summary));
  hapticSuccess();
  session.toast.success(tx('Действие выполнено'), actionTypeLabel(action.type), undefined, 'complete');
}

/** Whether the backend has the message as it has to read now. */
async function tellResult({ thread }: ChatSession, messageId: string | null | undefined, summary: string) {
  const message = thread.find(messageId);
  if (!message) return true;
  // runConfirmed has patched the card already, so this action's new result takes part in the
  // check. The failure line stays while one action still has ok === false.
  const hasOtherFailure = message.proposed_actions?.some(({ result }) => result?.ok === false);
  // The same function serves the comparison and the edit. With an empty summary and no failure
  // line, "Готово" gains two line breaks, is trimmed back to "Готово", and no edit is sent.
  const rewrite = (text: string) => `${hasOtherFailure ? text : removeFailureLine(text)}\n\n${summary}`.trim();
  return rewrite(message.content) === message.content || editMessageCard(thread, messageId, rewrite);
}

function logOutcome({ id, type }: PendingAction, marker: ActionRecord, error: string | undefined): void {
  const details = { workspace_id: marker.target_workspace_id, type, ...(error && { error }) };
  void logActivity('doroz', error ? 'action_failed' : 'action_persisted', id, type, details);
}
