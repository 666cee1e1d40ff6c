import { answerOf } from '../backend/answerOf.ts';
import { supabase } from '../backend/client.ts';
import type { ItemKind } from '../warehouse/warehouseTypes.ts';
import { itemsMovedBy } from './queueOrder.ts';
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

export async function readItemStamps(entry: OfflineMutation): Promise<RowStamps[]> {
  // Earlier versions kept no items, and the device may not have heard yet that the movement has another half.
  const halves = await answerOf(
    supabase.from('inventory_events').select('asset_id').or(`id.eq.${entry.rowId},other_half_id.eq.${entry.rowId}`),
  );
  const ids = new Set([...itemsMovedBy(entry), ...halves.map(({ asset_id }) => asset_id)]);
  const items = await Promise.all([...ids].map((id) => readItem(id, entry.workspaceId)));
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
