/*
 * Works through a workspace's stored jobs one step at a time, and reads the job anew from the
 * store before each step. Two guards keep a job from being worked on twice: a set of busy
 * workspaces within this page, and a tab lock between pages. A step that fails either pauses the
 * job, is tried again after a delay, or surfaces as the session's error.
 */
import { describeError } from '../../../core/errors/describeError.ts';
import { isNetworkFailure } from '../../../core/errors/networkFailure.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { withTabLock } from '../../../core/offline/tabLock.ts';
import type { ChatSession } from '../chatSession.ts';
import { settleActions } from './actionEndings.ts';
import { isInPlace, postJobNote, runBatchStep, runDescribeStep, runListStep } from './jobSteps.ts';
import { type AssistantJob, isJobStopped, readAssistantJob, saveAssistantJob } from './jobStore.ts';
import { queueLeftRuns } from './leftRuns.ts';
import { isListJob } from './listSteps.ts';

const busyWorkspaces = new Set<string>();

/**
 * Takes up whatever was left unfinished, and works through the current workspace's jobs until they end, pause or fail.
 * Never rejects.
 */
export async function runAssistantJob(session: ChatSession): Promise<void> {
  await settleActions(session);
  const { workspaceId } = session.gate;
  if (!workspaceId || busyWorkspaces.has(workspaceId)) return;
  busyWorkspaces.add(workspaceId);
  try {
    // Comes before the loop, so that what a dead page left waiting is already a job when the loop
    // first reads the store.
    await queueLeftRuns(session.userId);
    // All tabs share the jobs. Under the lock, a step in flight is one that a page has died in.
    await withTabLock(`doroz-jobs:${workspaceId}`, () => workThrough(session, workspaceId));
  } catch (failure) {
    session.setError(describeError(failure));
  } finally {
    busyWorkspaces.delete(workspaceId);
  }
}

async function workThrough(session: ChatSession, workspaceId: string): Promise<void> {
  const { userId } = session;
  for (;;) {
    const job = readAssistantJob(workspaceId, userId);
    if (!job || !isInPlace(session, job)) return;
    // A batch or describe step found in flight may or may not have written its result, so it isn't
    // repeated blindly. A list line can simply be done again.
    if ((job.inFlight && !isListJob(job)) || isJobStopped(job)) {
      saveAssistantJob({ ...job, status: 'paused_error' });
      throw new Error(
        'Работа остановлена на шаге с ошибкой. Оставшиеся действия сохранены; проверьте результат этого шага перед повтором.',
      );
    }
    if (isBrowserOffline()) return pauseForNetwork(session, job);
    try {
      await stepOf(job)(session, job);
    } catch (failure) {
      // The step may have saved progress before it failed, so the pause is written onto the stored
      // job, not onto the older copy in `job`. If another job is stored by now, that one stays
      // untouched.
      const failed = readAssistantJob(workspaceId, userId);
      if (failed?.id !== job.id) throw failure;
      if (isListJob(failed) && isNetworkFailure(failure)) return retrySoon(session, failed);
      // A step still marked as in flight doesn't wait for the network: its outcome is unknown, so
      // it falls through to the error pause.
      if (isBrowserOffline() && !failed.inFlight) return pauseForNetwork(session, failed);
      saveAssistantJob({ ...failed, status: 'paused_error' });
      throw failure;
    }
  }
}

function stepOf(job: AssistantJob): typeof runBatchStep {
  if (job.kind === 'describe') return runDescribeStep;
  return isListJob(job) ? runListStep : runBatchStep;
}

const RETRY_DELAY_MS = 5000;

/** A connection can break without the browser noticing, and then nothing tells of its return. */
function retrySoon(session: ChatSession, job: AssistantJob): void {
  // The timer fires after this run has left `busyWorkspaces` and the lock; a direct call from here
  // would return at once as busy.
  saveAssistantJob({ ...job, inFlight: false });
  setTimeout(() => void runAssistantJob(session), RETRY_DELAY_MS);
}

async function pauseForNetwork(session: ChatSession, job: AssistantJob): Promise<void> {
  // A job already waiting for the network gets no second note, however often the run is started
  // offline.
  if (job.status === 'paused_net') return;
  saveAssistantJob({ ...job, status: 'paused_net' });
  await postJobNote(session, tx('Сеть пропала — продолжу, как появится связь.'));
}
