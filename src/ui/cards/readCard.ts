import { supabase } from '../../core/backend/client.ts';
import { withTimeout } from '../../core/backend/withTimeout.ts';
import { isBrowserOffline } from '../../core/offline/connectivity.ts';
import type { Task } from '../../core/tasks/taskTypes.ts';
import type { InventoryEvent } from '../../core/warehouse/warehouseTypes.ts';

/** The rows that the two kinds of requests open. */
export interface OpenedCards {
  task: Task;
  inventory: InventoryEvent;
}
export type OpenedCardKind = keyof OpenedCards;

const QUERIES = {
  task: (id: string, workspaceId: string) =>
    supabase.from('tasks').select('*').eq('id', id).eq('workspace_id', workspaceId).eq('is_archived', false),
  inventory: (id: string, workspaceId: string) =>
    supabase.from('inventory_events').select('*').eq('id', id).eq('workspace_id', workspaceId),
};
export const CARD_READ_MS = 12_000;
export const CARD_UNREACHABLE = 'Не удалось открыть карточку. Проверьте соединение и повторите.';

/** One row of the workspace, or null; offline, one that the screen already has. */
export async function readCard<Kind extends OpenedCardKind>(
  kind: Kind,
  id: string,
  workspaceId: string,
  localRows: readonly OpenedCards[Kind][],
): Promise<OpenedCards[Kind] | null> {
  if (isBrowserOffline()) {
    const known = localRows.find((row) => row.id === id && row.workspace_id === workspaceId);
    if (!known) throw new Error(CARD_UNREACHABLE);
    return known;
  }
  const { data, error } = await withTimeout(
    QUERIES[kind](id, workspaceId).maybeSingle(),
    CARD_READ_MS,
    CARD_UNREACHABLE,
  );
  if (error) throw error;
  return data as OpenedCards[Kind] | null;
}
