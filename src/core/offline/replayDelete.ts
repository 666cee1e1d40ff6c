import { answerOf, FinalRefusal } from '../backend/answerOf.ts';
import { supabase } from '../backend/client.ts';
import { rowKeyOf } from './queueOrder.ts';
import type { OfflineMutation } from './queueStore.ts';

/** Deletes a row. One that an earlier try may have deleted, its answer lost, is `merged` when it is gone. */
export async function replayQueuedDelete(entry: OfflineMutation): Promise<'ok' | 'merged'> {
  const rows = await answerOf(
    supabase.from(entry.table).delete().eq('id', rowKeyOf(entry)).eq('workspace_id', entry.workspaceId).select('id'),
  );
  if (rows.length > 0) return 'ok';
  if (entry.status !== 'pending') return 'merged';
  throw new FinalRefusal('Сервер не подтвердил удаление: запись недоступна или уже удалена.');
}
