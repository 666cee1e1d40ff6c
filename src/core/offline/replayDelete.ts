import { supabase } from '../backend/client.ts';
import { rowKeyOf } from './queueOrder.ts';
import type { OfflineMutation } from './queueStore.ts';
import { rowExists } from './replayInsert.ts';
import { answerOf, FinalRefusal } from './replayRequest.ts';

/** Deletes a row. One that is gone already is `merged`: an earlier try whose answer was lost may have deleted it. */
export async function replayQueuedDelete(entry: OfflineMutation): Promise<'ok' | 'merged'> {
  const rows = await answerOf(
    supabase.from(entry.table).delete().eq('id', rowKeyOf(entry)).eq('workspace_id', entry.workspaceId).select('id'),
  );
  if (rows.length > 0) return 'ok';
  if (entry.status !== 'pending' || !(await rowExists(entry))) return 'merged';
  throw new FinalRefusal('Сервер не подтвердил удаление: запись недоступна или уже удалена.');
}
