import { supabase } from '../../backend/client.ts';
import { isNetworkFailure } from '../../errors/networkFailure.ts';
import { isBrowserOffline } from '../../offline/connectivity.ts';
import type { PlannedMaterials } from '../materials/plannedMovements.ts';

/** How far the assignees of a task are, as the backend counts them. */
export interface OutcomeProgress {
  state: 'waiting' | 'ready' | 'done' | 'failed' | 'missing';
  /** The task's status after the call. */
  status: string | null;
  closed: boolean;
  /** Everybody has reported, and the task waits to be closed. */
  needsFinalize: boolean;
  total: number;
  reported: number;
  remaining: number;
  done: number;
  failed: number;
  /** The task has taken something from the stock, brought or given something back. */
  hasMovedStock: boolean;
  /** Why the task could not be closed: its materials are not there. Russian. */
  refusal: string | null;
}

const STATES: readonly unknown[] = ['waiting', 'ready', 'done', 'failed', 'missing'];

/** Each procedure answers a repetition with the present state: when an answer got lost, it is asked for once more. */
export async function callTaskProcedure(name: string, parameters: object): Promise<unknown> {
  const first = await supabase.rpc(name, parameters);
  const isLost = first.error && !isBrowserOffline() && isNetworkFailure(first.error);
  const { data, error } = isLost ? await supabase.rpc(name, parameters) : first;
  if (error) throw error;
  return data;
}

function toProgress(answer: unknown): OutcomeProgress {
  const fields = (answer ?? {}) as Record<string, unknown>;
  const count = (value: unknown) => Number(value) || 0;
  return {
    state: STATES.includes(fields.state) ? (fields.state as OutcomeProgress['state']) : 'waiting',
    status: typeof fields.status === 'string' ? fields.status : null,
    closed: fields.closed === true,
    needsFinalize: fields.needs_finalize === true,
    total: count(fields.total),
    reported: count(fields.reported),
    remaining: count(fields.remaining),
    done: count(fields.done),
    failed: count(fields.failed),
    hasMovedStock: fields.has_moved_stock === true,
    refusal: typeof fields.refusal === 'string' ? fields.refusal : null,
  };
}

export type CardStatusEvent = 'solution' | 'assignee_done' | 'host_done' | 'host_reopen';

/** Moves a card's status by what happened on it; gives the new status. */
export async function advanceCardStatus(
  entityType: string,
  entityId: string,
  event: CardStatusEvent,
): Promise<string | null> {
  const parameters = { p_entity_type: entityType, p_entity_id: entityId, p_event: event };
  const status = await callTaskProcedure('advance_card_status', parameters);
  return typeof status === 'string' ? status : null;
}

export interface TaskReport {
  /** Of the signed-in person; null when there is nothing to report. */
  outcome: 'done' | 'failed' | null;
  reason?: string;
  /** Null keeps the task open whoever has reported. */
  materials: PlannedMaterials['movements'] | null;
}

/**
 * Keeps the person's report, and closes the task once nobody else is waited for. The backend moves the materials, tells
 * everybody and writes the history with it.
 */
export const finishTask = async (
  taskId: string,
  { outcome, reason, materials }: TaskReport,
): Promise<OutcomeProgress> =>
  toProgress(
    await callTaskProcedure('finish_task', {
      p_task_id: taskId,
      p_outcome: outcome,
      p_reason: reason || null,
      p_materials: materials,
    }),
  );

/** Gives the task once more to an assignee who did not manage it. */
export const retryTaskAssignee = async (taskId: string, userId: string): Promise<OutcomeProgress> =>
  toProgress(await callTaskProcedure('retry_task_assignee', { p_task_id: taskId, p_user_id: userId }));

/** Every assignee has reported; the host closes the task or sends it back. */
export const REVIEW_STATUS = 'review';

export const isClosedTaskStatus = (status: string | null | undefined): boolean =>
  status === 'done' || status === 'blocked';
