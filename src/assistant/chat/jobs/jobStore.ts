import { tx } from '../../../core/i18n/translate.ts';
import { newUuid } from '../../../core/records/ids.ts';
import { deviceValues } from '../../../core/storage/storedValues.ts';
import { buildActionResult } from '../../engine/actions/actionResults.ts';
import type { ActionPayload } from '../../engine/orchestrator/requestTypes.ts';
import { endAction } from './actionEndings.ts';
import type { UndescribedItem } from './describeItems.ts';

export interface JobChunk {
  type: string;
  payload: ActionPayload;
  /** The claimed row of an action that makes this one step. */
  actionId?: string;
  /** The network went before that row could be claimed: the step claims it, or is skipped. */
  isUnclaimed?: boolean;
}

/** Work that takes several steps and outlives the page. The jobs of one user in one workspace run in their order. */
export interface AssistantJob {
  id: string;
  workspaceId: string;
  userId: string;
  messageId?: string | null;
  /** The confirmed proposal whose slices the steps are. */
  actionId?: string;
  originText: string;
  kind: 'batch' | 'describe';
  chunks: JobChunk[];
  /** The next step of a batch. */
  cursor: number;
  describeQueue: UndescribedItem[];
  describeDone: number;
  total: number;
  /** The lines of a list whose goods were there before it; missing until its first step has looked. */
  known?: string[];
  /** The lines of a list that were refused. */
  refused?: { name: string; reason: string }[];
  status: 'running' | 'paused_net' | 'paused_error';
  /** Stored before a step and cleared after it: a job found so was cut off in the middle of one. */
  inFlight: boolean;
}

const assistantJobKey = (workspaceId: string): string => `doroz.job.v1.${workspaceId}`;

export const jobHasWork = (job: AssistantJob | null): job is AssistantJob =>
  job !== null && (job.kind === 'describe' ? job.describeQueue.length > 0 : job.cursor < job.chunks.length);

/** A stopped job is never resumed by itself, and holds up the later ones until the user discards it. */
export const isJobStopped = (job: AssistantJob | null): boolean => job?.status === 'paused_error';

/** The user's oldest unfinished job. */
export const readAssistantJob = (workspaceId: string, userId: string): AssistantJob | null =>
  readJobs(workspaceId).find((job) => job.userId === userId) ?? null;

type JobOrigin = Pick<AssistantJob, 'workspaceId' | 'userId' | 'originText'> &
  Partial<Pick<AssistantJob, 'messageId' | 'actionId' | 'status' | 'total'>>;

export type BatchOrder = JobOrigin & { chunks: JobChunk[] };

export const queueBatchJob = (batch: BatchOrder): void =>
  queueJob({ kind: 'batch', total: batch.chunks.length, ...batch });

export const queueDescribeJob = ({ items, ...origin }: JobOrigin & { items: UndescribedItem[] }): void =>
  queueJob({ kind: 'describe', total: items.length, describeQueue: items, ...origin });

function queueJob(fields: JobOrigin & Pick<AssistantJob, 'kind' | 'total'> & Partial<AssistantJob>): void {
  const untouched = { chunks: [], cursor: 0, describeQueue: [], describeDone: 0, inFlight: false };
  writeJobs(fields.workspaceId, [
    ...readJobs(fields.workspaceId),
    { id: newUuid(), status: 'running', ...untouched, ...fields },
  ]);
}

/** Stores a job's progress. One without work left is removed; one that was discarded meanwhile does not come back. */
export function saveAssistantJob(job: AssistantJob): void {
  writeJobs(
    job.workspaceId,
    readJobs(job.workspaceId).map((stored) => (stored.id === job.id ? job : stored)),
  );
}

export function clearAssistantJob(workspaceId: string, userId: string): void {
  writeJobs(
    workspaceId,
    readJobs(workspaceId).filter((job) => job.userId !== userId),
  );
}

/** Gives up what a stopped job had left to do; its actions are stored as failed. */
export async function discardStoppedJob(workspaceId: string, userId: string): Promise<void> {
  const job = readAssistantJob(workspaceId, userId);
  if (!job || !isJobStopped(job)) return;
  writeJobs(
    workspaceId,
    readJobs(workspaceId).filter(({ id }) => id !== job.id),
  );
  const partial = Boolean(job.actionId) && job.cursor > 0;
  const result = buildActionResult({ ok: false, partial, error: tx('Оставшиеся действия отменены.') });
  const actionIds = [job, ...job.chunks.slice(job.cursor)].flatMap(({ actionId }) => actionId ?? []);
  await Promise.all(actionIds.map((id) => endAction(userId, id, { status: 'failed', result })));
}

function readJobs(workspaceId: string): AssistantJob[] {
  const stored = deviceValues.readJson(assistantJobKey(workspaceId));
  const isJob = (job: AssistantJob | null) =>
    job?.workspaceId === workspaceId && Array.isArray(job.chunks) && Array.isArray(job.describeQueue);
  return Array.isArray(stored) ? stored.filter(isJob).filter(jobHasWork) : [];
}

function writeJobs(workspaceId: string, jobs: AssistantJob[]): void {
  const open = jobs.filter(jobHasWork);
  if (open.length === 0) deviceValues.remove(assistantJobKey(workspaceId));
  else if (!deviceValues.writeJson(assistantJobKey(workspaceId), open)) {
    throw new Error(
      'Не удалось сохранить очередь на устройстве. Работа остановлена, чтобы не потерять оставшиеся действия.',
    );
  }
}
