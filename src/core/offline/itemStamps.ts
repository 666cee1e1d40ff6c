import { answerOf } from '../backend/answerOf.ts';
import { supabase } from '../backend/client.ts';
import type { ItemKind } from '../warehouse/warehouseTypes.ts';
import { type OfflineMutation, updateQueuedMutation } from './queueStore.ts';
import { stampedRowOf } from './rowStamps.ts';

// A movement moves the balance of its item, and so its `updated_at`, by which the next offline edit tells the changes of
// others.

export interface MovedItem extends Record<string, unknown> {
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
  const isOwn = moved && editedPart(moved) === itemBefore;
  await updateQueuedMutation(entry.id, { stampAfter: isOwn ? moved.updated_at : undefined, itemBefore: undefined });
}

/** All that a movement leaves as it is. */
export const editedPart = ({ quantity: _, updated_at: __, ...rest }: MovedItem): string => JSON.stringify(rest);
