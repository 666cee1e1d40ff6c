import { answerOf } from '../backend/answerOf.ts';
import { supabase } from '../backend/client.ts';
import type { ItemKind } from '../warehouse/warehouseTypes.ts';
import { type OfflineMutation, type RowStamps, updateQueuedMutation } from './queueStore.ts';
import { stampedRowOf } from './rowStamps.ts';

// A movement moves the balance of its item, and so its `updated_at`, by which the next offline edit tells the changes of
// others.

export interface MovedItem extends Record<string, unknown> {
  id: string;
  name: string;
  kind: ItemKind;
  quantity: number;
  updated_at: string;
}

export async function readItem(id: unknown, workspaceId: string): Promise<MovedItem | undefined> {
  if (!id) return undefined;
  const query = supabase.from('assets').select('*').eq('id', String(id)).eq('workspace_id', workspaceId);
  const [item] = await answerOf(query);
  return item;
}

/**
 * Asks for the stamp that the server's clock gave. It is this device's own only when nobody edited the item in between:
 * otherwise the next edit would overwrite that one unseen.
 */
export async function noteItemStampAfter(entry: OfflineMutation, itemBefore: string): Promise<void> {
  const moved = await readItem(stampedRowOf(entry), entry.workspaceId);
  await updateQueuedMutation(entry.id, { stampAfter: ownStamp(moved, itemBefore), itemBefore: undefined });
}

const ownStamp = (moved: MovedItem | undefined, itemBefore?: string): string | undefined =>
  moved && editedPart(moved) === itemBefore ? moved.updated_at : undefined;

/** The items of a movement that is corrected: also the one that it goes to now, and that of its other half. */
export async function readItemsOfMovement({ rowId, payload, workspaceId }: OfflineMutation): Promise<RowStamps[]> {
  const halves = supabase.from('inventory_events').select('asset_id').or(`id.eq.${rowId},other_half_id.eq.${rowId}`);
  const ids = new Set([...(await answerOf(halves)).map(({ asset_id }) => asset_id), payload.asset_id]);
  const items = await Promise.all([...ids].map((id) => readItem(id, workspaceId)));
  return items
    .filter((item) => item !== undefined)
    .map((item) => ({ rowId: item.id, stampBefore: item.updated_at, itemBefore: editedPart(item) }));
}

export async function noteItemStampsAfter({ id, workspaceId }: OfflineMutation, items: RowStamps[]): Promise<void> {
  const movedItems = items.map(async ({ itemBefore, ...item }) => ({
    ...item,
    stampAfter: ownStamp(await readItem(item.rowId, workspaceId), itemBefore),
  }));
  await updateQueuedMutation(id, { movedItems: await Promise.all(movedItems) });
}

/** All that a movement leaves as it is. */
export const editedPart = ({ quantity: _, updated_at: __, ...rest }: MovedItem): string => JSON.stringify(rest);
