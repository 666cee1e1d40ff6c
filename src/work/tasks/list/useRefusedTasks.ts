import { orderQueuedMutations, rowKeyOf } from '../../../core/offline/queueOrder.ts';
import type { OfflineMutation } from '../../../core/offline/queueStore.ts';
import { describeUnsent, refusalOf } from '../../../core/offline/refusals.ts';
import { describeRefusedEdit } from '../../../core/offline/refusedEdit.ts';
import { useQueuedWrites } from '../../../core/offline/useQueuedWrites.ts';

/** What the server has against tasks, and changes of tasks, that were written without a network. */
export const useRefusedTasks = (workspaceId: string | null) => useQueuedWrites(workspaceId, 'tasks', refusedTasks);

function refusedTasks(waiting: OfflineMutation[]): ReadonlyMap<string, string> {
  const texts = new Map<string, string>();
  for (const entry of orderQueuedMutations(waiting)) {
    const { table, op, payload } = entry;
    const refusal = table === 'tasks' && refusalOf(entry);
    if (!refusal) continue;
    // A new task shows in the list as it was written; a change shows nowhere else.
    const fields = op === 'update' ? Object.keys(payload).filter((field) => field !== 'updated_at') : [];
    const lines = [texts.get(rowKeyOf(entry)), describeUnsent(refusal), describeRefusedEdit({ fields, payload })];
    texts.set(rowKeyOf(entry), lines.filter(Boolean).join('\n'));
  }
  return texts;
}
