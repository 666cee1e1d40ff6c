/*
 * Works through the actions of a reply in order: claim the row, run the action, record the
 * outcome. Claiming is what keeps two devices from running the same action, so nothing runs before
 * it. The row state of each step is shared by the claim, the note of unstored work and the
 * handover to a job. When the connection drops, the current step and those after it become a
 * paused job. The outcomes gathered so far are told at the end, also after a failure.
 */
import { logActivity } from '../../../core/activity/logActivity.ts';
import { supabase } from '../../../core/backend/client.ts';
import { classifyErrorCode } from '../../../core/errors/errorCodes.ts';
import { detectPlatform } from '../../../core/native/platform.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { isStoredAlready } from '../../../core/records/insertRow.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { type ActionOutcome, buildActionResult } from '../../engine/actions/actionResults.ts';
import { isDataAction } from '../../engine/actions/actionTypes.ts';
import type { PendingAction } from '../../engine/actions/chatRecords.ts';
import { compactActionPayload } from '../../engine/actions/operationResult.ts';
import { stepProgressText } from '../../engine/actions/progressText.ts';
import { toolNameForAction } from '../../engine/actions/toolName.ts';
import type { ProposedAction } from '../../engine/orchestrator/requestTypes.ts';
import { endAction, forgetAction, readClaim, whileClaimed } from '../jobs/actionEndings.ts';
import { type BatchOrder, queueBatchJob } from '../jobs/jobStore.ts';
import { whileRunning } from '../jobs/leftRuns.ts';
import { postAssistantNote } from '../thread/messageEdits.ts';
import { closeTurn, runAction, toProposal } from './runActions.ts';
import type { Turn } from './turn.ts';

/** A long list must not flood the thread. */
const PROGRESS_NOTE_BUDGET = 40;

interface Run {
  messageId: string;
  correlationId?: string;
  /** The reply has no words of its own, so each step says what it does. */
  tellsProgress: boolean;
  /** What comes with the next reply. */
  waits?: number;
}

/**
 * The row state changes while the run goes on: runStep sets it to "claimed", and batchOf and
 * leaveToJob read it afterwards.
 */
interface Step {
  action: PendingAction;
  /** A row that the service stored is offered as a card on every device of the user until one of them claims it. */
  row: 'none' | 'waiting' | 'claimed';
}

/** Runs the actions of an orchestrator reply one after another, each only after this device has claimed its row. */
export async function runClaimedActions(turn: Turn, actions: readonly ProposedAction[], run: Run): Promise<void> {
  // An action that comes with an id counts as stored and is claimed by an update; one without gets
  // a new id and is inserted.
  const steps = actions.map(
    (action): Step => ({ action: toRunning(turn, action, run), row: action.id ? 'waiting' : 'none' }),
  );
  const { userId } = turn.thread;
  await whileRunning(userId, run.messageId, async (noteRest) => {
    // A stored row is a card on the next page. So is the step under way, from the moment of its claim.
    const noteUnstored = (waiting: readonly Step[]) =>
      noteRest(
        batchOf(
          turn,
          waiting.filter(({ action, row }) => row === 'none' && isDataAction(action)),
          run,
        ),
      );
    const outcomes: ActionOutcome[] = [];
    try {
      // Noted before the first claim, so that the note covers the whole list from the start.
      noteUnstored(steps);
      for (const [place, step] of steps.entries()) {
        const { id, type, payload, result } = step.action;
        // place counts from zero: the first 40 steps can have a note, and the first of them is
        // announced as number 1.
        if (run.tellsProgress && isDataAction(step.action) && place < PROGRESS_NOTE_BUDGET) {
          void postAssistantNote(turn.thread, stepProgressText(place + 1, steps.length, type, payload), turn.mode);
        }
        // Until its claim a step stays in the note. With three steps, claiming the second leaves
        // only the third noted.
        const onClaim = () => noteUnstored(steps.slice(place + 1));
        const end = await whileClaimed(userId, id, result ?? {}, () => runStep(turn, step, run, onClaim));
        // Of five steps with the break at the third, steps three to five go to the job. The note
        // is emptied only after they are queued, and the return still passes through closeTurn for
        // the first two.
        if (end === 'offline') {
          leaveToJob(turn, steps.slice(place), run);
          return noteUnstored([]);
        }
        if (end && isDataAction(step.action)) outcomes.push(end);
      }
    } finally {
      await closeTurn(turn, outcomes, run.waits);
    }
  });
}

/** Null when another tab or device has confirmed or rejected the action meanwhile. */
async function runStep(
  turn: Turn,
  step: Step,
  run: Run,
  onClaim: () => void,
): Promise<ActionOutcome | 'offline' | null> {
  const { action } = step;
  const { data: claimed, error } = await claimRow(turn, step);
  if (error && isBrowserOffline()) return 'offline';
  // A row that is already stored is no failure yet: an earlier insert may have arrived without its
  // answer. readClaim below decides by started_at.
  if (error && !isStoredAlready(error)) throw error;
  if (!claimed?.length && !(await readClaim(action.id, action.result?.started_at))) {
    forgetAction(turn.thread.userId, action.id);
    return null;
  }
  // Set before the action runs, because a break during the run makes leaveToJob look at it.
  step.row = 'claimed';
  onClaim();

  const outcome = await runAction(turn, action, run.messageId);
  // Only a run that broke off is left to the job. One that ended with items undone is recorded as
  // failed, even offline.
  if ('hasThrown' in outcome && isBrowserOffline()) return 'offline';
  await recordActionOutcome(turn, action, outcome, run);
  return outcome;
}

function toRunning(turn: Turn, action: ProposedAction, { messageId, correlationId }: Run): PendingAction {
  // The action is spread after the default, so a confidence of its own replaces MEDIUM.
  return {
    ...toProposal(turn, { confidence: 'MEDIUM', ...action }),
    status: 'confirmed',
    message_id: messageId,
    result: {
      target_workspace_id: turn.workspaceId,
      started_at: new Date().toISOString(),
      source: sourceOf(turn),
      correlation_id: correlationId ?? null,
    },
  };
}

const sourceOf = ({ isRetry }: Turn) => (isRetry ? 'retry' : 'auto');

function claimRow({ thread }: Turn, { action, row }: Step) {
  const { id, type, payload, confidence, message, status, result, message_id } = action;
  const fields = { type, payload, confidence, message, status, result };
  const table = supabase.from('pending_actions');
  // The update matches a pending row of this very message; zero rows back means that it was
  // answered meanwhile. The insert writes the row as confirmed from the start.
  const write =
    row === 'waiting'
      ? table.update(fields).match({ id, status: 'pending', message_id })
      : table.insert({ ...fields, id, message_id, workspace_id: thread.workspaceId, user_id: thread.userId });
  return write.select('id');
}

/** Each step keeps its action's id, from which its new rows take theirs: what has run once writes nothing again. */
function batchOf({ thread, workspaceId, text }: Turn, steps: readonly Step[], { messageId }: Run): BatchOrder {
  // Only a waiting row is marked unclaimed; a step without a row and one claimed here both give
  // false.
  const chunks = steps.map(({ action: { id, type, payload }, row }) => ({
    type,
    payload,
    actionId: id,
    isUnclaimed: row === 'waiting',
  }));
  return { workspaceId, userId: thread.userId, originText: text, messageId, chunks };
}

function leaveToJob(turn: Turn, steps: readonly Step[], run: Run): void {
  queueBatchJob({ ...batchOf(turn, steps, run), status: 'paused_net' });
  // Steps run one at a time, so only the first of the rest can be claimed already. This device
  // lets go of it once the job holds it.
  if (steps[0].row === 'claimed') forgetAction(turn.thread.userId, steps[0].action.id);
}

async function recordActionOutcome(turn: Turn, action: PendingAction, outcome: ActionOutcome, run: Run): Promise<void> {
  const { id, type, payload } = action;
  const { ok, partial, error } = outcome;
  // A failed action gets no entity id. An empty id in the result falls back to the one in the
  // payload.
  const entityId = (ok && trimText(action.result?.id || payload.id)) || null;
  const { correlationId } = run;
  const result = buildActionResult({
    previous: action.result,
    ok,
    partial,
    error,
    source: sourceOf(turn),
    correlationId,
    entityId,
  });
  const status = ok ? 'done' : 'failed';
  // Appended to the cards that the message has, so proposals still waiting in the same message are
  // kept.
  turn.thread.patch(run.messageId, ({ proposed_actions }) => ({
    proposed_actions: [...(proposed_actions ?? []), { ...action, status, result }],
  }));
  void logActivity('doroz', ok ? 'action_persisted' : 'action_failed', id, type, {
    ...compactActionPayload(payload),
    workspace_id: turn.workspaceId,
    correlation_id: correlationId,
    type,
    operation: toolNameForAction(type, payload),
    error,
    error_code: error ? classifyErrorCode(error) : null,
    confirmed: true,
    platform: detectPlatform(),
  });
  // Awaited, so that the next step is not claimed before this ending has been dealt with.
  await endAction(turn.thread.userId, id, { status, result });
}
