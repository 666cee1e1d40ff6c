import type { ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { matchByName } from '../../../src/core/text/matchNames.ts';
import { trimText } from '../../../src/core/text/normalizeText.ts';
import { answerOf } from '../_shared/backend.ts';
import { TASK_COLUMNS, type TaskRow } from './records.ts';
import type { Conversation } from './reply.ts';

export interface OpenTask extends TaskRow {
  description: string | null;
  checklist: unknown;
}

/** The task whose card the person has open; null when it is gone, or hidden from them. */
export async function readOpenTask({ caller, asked, access }: Conversation): Promise<OpenTask | null> {
  if (asked.purpose !== 'card' || !asked.taskId) return null;
  return answerOf(
    caller.backend
      .from('tasks')
      .select(`${TASK_COLUMNS}, description, checklist`)
      .eq('workspace_id', access.workspace.id)
      .eq('id', asked.taskId)
      .maybeSingle<OpenTask>(),
  );
}

export const ONLY_OPEN_TASK = 'Здесь я меняю только открытую задачу.';

/**
 * Whether an edit means the open task. The card applies every edit to its own task, so one that names another task would
 * change the wrong one.
 */
export function meansOpenTask({ payload }: ProposedAction, task: OpenTask): boolean {
  const ids = [payload.id, payload.entity_id].filter(Boolean);
  const title = trimText(payload.title_match);
  return ids.every((id) => id === task.id) && (!title || matchByName([task], title, (open) => open.title).length > 0);
}
