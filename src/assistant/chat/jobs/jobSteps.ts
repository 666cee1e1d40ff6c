/*
 * Runs one step of a stored job at a time: a line of a list, a chunk of a batch or a group of
 * items to describe. A step does its work through execute, which marks the job as in flight before
 * it starts, and then calls advance, which stores the progress and clears the mark. Notes to the
 * user and the endings of actions come after that save, so a page lost among them does not repeat
 * finished work. A step that throws never reaches advance and leaves the mark set.
 */
import { answerOf } from '../../../core/backend/answerOf.ts';
import { supabase } from '../../../core/backend/client.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { buildActionResult, evaluateActionResult } from '../../engine/actions/actionResults.ts';
import type { PendingAction } from '../../engine/actions/chatRecords.ts';
import { stepProgressText } from '../../engine/actions/progressText.ts';
import type { ActionRecord } from '../../engine/orchestrator/requestTypes.ts';
import { type ChatSession, replyMode } from '../chatSession.ts';
import { failureText } from '../executor/carrierMessage.ts';
import { executeAssistantAction } from '../executor/executeAssistantAction.ts';
import { callOrchestrator } from '../pipeline/orchestratorClient.ts';
import { postAssistantNote } from '../thread/messageEdits.ts';
import { endAction, readClaim } from './actionEndings.ts';
import { buildDescribePrompt, readDescriptions } from './describeItems.ts';
import { JOB_STEP_SIZE } from './jobStepSize.ts';
import { type AssistantJob, type JobChunk, jobHasWork, saveAssistantJob } from './jobStore.ts';
import { isListJob, runListLine } from './listSteps.ts';

export const postJobNote = (session: ChatSession, text: string) =>
  postAssistantNote(session.thread, text, replyMode(session));

const TOLD_STEPS_MAX = 10;

export async function runListStep(session: ChatSession, job: AssistantJob): Promise<void> {
  advance(job, await runListLine(session, job, (chunk) => execute(session, job, chunk), failureText));
}

export async function runBatchStep(session: ChatSession, job: AssistantJob): Promise<void> {
  const chunk = job.chunks[job.cursor];
  // Claiming is a step of its own: the next call finds the chunk claimed and runs it, or finds the
  // cursor already past it.
  if (chunk.isUnclaimed) return claimStep(job, chunk);
  // A job of up to 10 chunks announces each step, a longer one only its first.
  if (job.cursor === 0 || job.chunks.length <= TOLD_STEPS_MAX) {
    await postJobNote(session, stepProgressText(job.cursor + 1, job.chunks.length, chunk.type, chunk.payload));
  }
  // Posting the note took time. Returning here stores nothing, so the cursor still points at this
  // chunk.
  if (!isInPlace(session, job)) return;

  const done = await execute(session, job, chunk);
  if (!done.ok) throw new Error('Не все записи шага обработаны. Проверьте результат перед повтором.');
  const next = advance(job, { cursor: job.cursor + 1 });
  // Nothing is awaited between the job's last save and the note of its action's ending.
  if (chunk.actionId) await finishAction(session, job, chunk.actionId, { ...done.action.result }, done.error);
  // When all chunks belong to one proposal, its own row ends only after the last of them, with the
  // total as the number that succeeded.
  if (job.actionId && !jobHasWork(next)) {
    const summary = tx('Обработано записей: {total}.', { total: job.total });
    await finishAction(session, job, job.actionId, { succeeded: job.total, failed: 0, offline: false, summary });
  }
  // The steps of one proposal are told together, in its result.
  if (!job.actionId) await postJobNote(session, trimText(done.action.result?.summary));
  if (!jobHasWork(next)) await postJobNote(session, tx('Готово — всё применила.'));
}

/** The user may have answered the action's card meanwhile; then the step is no longer the job's. */
async function claimStep(job: AssistantJob, chunk: JobChunk): Promise<void> {
  // The started_at value is what later tells this claim from somebody else's.
  const result = { target_workspace_id: job.workspaceId, started_at: new Date().toISOString() };
  const claim = supabase.from('pending_actions').update({ status: 'confirmed', result });
  const rows = await answerOf(claim.match({ id: chunk.actionId, status: 'pending' }).select('id'));
  const chunks = job.chunks.with(job.cursor, { ...chunk, isUnclaimed: false });
  // No changed row can also mean that a repeated request met its own first claim, so the row is
  // read back before the chunk is given up.
  const isClaimed = rows.length > 0 || (await readClaim(String(chunk.actionId), result.started_at)) !== null;
  advance(job, isClaimed ? { chunks } : { cursor: job.cursor + 1 });
}

export async function runDescribeStep(session: ChatSession, job: AssistantJob): Promise<void> {
  const slice = job.describeQueue.slice(0, JOB_STEP_SIZE);
  // With 60 items there are 3 steps. After 25 are done this is step 2, and the last step takes the
  // remaining 10. The lower bound keeps an empty total from showing 0 steps.
  const steps = Math.max(1, Math.ceil(job.total / JOB_STEP_SIZE));
  const step = Math.floor(job.describeDone / JOB_STEP_SIZE) + 1;
  await postJobNote(session, tx('{step}/{steps}. Описываю {n} поз.', { step, steps, n: slice.length }));
  const reply = await callOrchestrator({
    message: buildDescribePrompt(slice, step, steps),
    history: [],
    workspace_id: job.workspaceId,
    workspace_type: session.workspace?.type ?? 'personal',
    action_mode: 'create',
    context_type: 'main',
  });
  // An incomplete answer throws here, before anything is written, so the group stays in the queue.
  const items = readDescriptions(reply, slice);
  if (!isInPlace(session, job)) return;

  const { ok, error } = await execute(session, job, { type: 'UPDATE_ASSETS_BATCH', payload: { items } });
  if (!ok) throw new Error(error || 'Не все описания сохранились. Проверьте результат шага.');
  const next = advance(job, {
    describeQueue: job.describeQueue.slice(slice.length),
    describeDone: job.describeDone + slice.length,
  });
  if (!jobHasWork(next)) await postJobNote(session, tx('Готово — описания на месте.'));
}

/** The user may have gone to another workspace during any wait; the job then waits for their return. */
export const isInPlace = ({ gate }: ChatSession, job: AssistantJob): boolean =>
  gate.workspaceId === job.workspaceId && gate.userId === job.userId;

async function execute(session: ChatSession, job: AssistantJob, { type, payload, actionId }: JobChunk) {
  // A chunk without a row of its own gets a temporary id made of the job and its cursor. The
  // outcome is read from this same object after the run.
  const action: PendingAction = {
    id: actionId ?? `tmp-auto-${job.id}-${job.cursor}`,
    type,
    payload,
    status: 'confirmed',
    result: null,
    message: job.originText,
    confidence: 'HIGH',
  };
  saveAssistantJob({ ...job, status: 'running', inFlight: true });
  await executeAssistantAction(session, action, job.messageId, isListJob(job));
  return evaluateActionResult(action);
}

/**
 * Returns a new job and leaves the one passed in unchanged, so callers must ask the returned one
 * whether work is left.
 */
function advance(job: AssistantJob, progress: Partial<AssistantJob>): AssistantJob {
  const next: AssistantJob = { ...job, ...progress, status: 'running', inFlight: false };
  saveAssistantJob(next);
  return next;
}

async function finishAction(
  { thread }: ChatSession,
  job: AssistantJob,
  actionId: string,
  previous: ActionRecord,
  error?: string,
) {
  const status = error ? ('failed' as const) : ('done' as const);
  const ending = { status, result: buildActionResult({ previous, ok: !error, error }) };
  // This does not reject when the backend is out of reach, so the card in the thread is updated in
  // either case.
  await endAction(job.userId, actionId, ending);
  thread.patchAction(actionId, ending);
}
