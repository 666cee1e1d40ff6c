import { answerOf, FinalRefusal } from '../backend/answerOf.ts';
import { supabase } from '../backend/client.ts';
import { isSameValue } from '../records/sameValue.ts';
import { roundQuantity } from '../text/formatQuantity.ts';
import { lastTold } from '../warehouse/stockItems.ts';
import { stockChange } from '../warehouse/stockVocabulary.ts';
import type { Asset } from '../warehouse/warehouseTypes.ts';
import { noteItemStampsAfter, readItem, readItemStamps } from './itemStamps.ts';
import { type OfflineMutation, readLiveMutations, updateQueuedMutation } from './queueStore.ts';
import { rowExists } from './replayInsert.ts';
import { isSameInstant, versionAfterOwnWrites } from './rowStamps.ts';

/** Others edit these forms too: an edit is compared with what the server has before it is sent. */
const GUARDED_TABLES = ['assets', 'asset_sections'];

/** Sends an edit made offline. A row that somebody else changed since the device last saw it stays: `conflict`. */
export async function replayQueuedUpdate(entry: OfflineMutation): Promise<'ok' | 'conflict'> {
  if (!entry.rowId) throw new FinalRefusal('update without rowId');
  if (entry.addedQuantity) return addQuantity(entry, entry.addedQuantity);
  if (entry.table === 'inventory_events') return correctMovement(entry);
  const isGuarded = GUARDED_TABLES.includes(entry.table) || Boolean(entry.baseUpdatedAt);
  return isGuarded ? updateGuarded(entry) : updatePlainly(entry);
}

async function correctMovement(entry: OfflineMutation): Promise<'ok'> {
  // After a lost answer the items may have moved already: what the first try met counts.
  const { movedItems = await readItemStamps(entry) } = entry;
  await updateQueuedMutation(entry.id, { movedItems });
  await updatePlainly(entry);
  await noteItemStampsAfter(entry, movedItems);
  return 'ok';
}

async function updatePlainly(entry: OfflineMutation): Promise<'ok'> {
  const rows = await answerOf(rowUpdate(entry).select('id'));
  if (rows.length === 0) {
    const row = { ...entry, payload: { id: entry.rowId } };
    // As with a new task, its author may get the right back.
    if (entry.table === 'tasks' && (await rowExists(row))) throw new Error('Недостаточно прав.');
    throw new FinalRefusal('Сервер не подтвердил изменение: запись недоступна или удалена.');
  }
  return 'ok';
}

async function updateGuarded(queued: OfflineMutation): Promise<'ok' | 'conflict'> {
  const entry = await withoutOlderCount(queued);
  const row = await readRow(entry, 'id,updated_at');
  // An earlier try got through and only its answer was lost.
  if (isSameInstant(row.updated_at, entry.stampAfter)) return 'ok';
  if (await isChangedByOthers(entry, row.updated_at)) {
    const counted = await withMovesSinceCount(entry);
    return counted ? sendGuarded(counted, row.updated_at) : 'conflict';
  }
  return sendGuarded(entry, row.updated_at);
}

async function sendGuarded(entry: OfflineMutation, seen: string): Promise<'ok' | 'conflict'> {
  // Noted before sending: whatever happens to the answer, the next try knows its own change by the stamp.
  await updateQueuedMutation(entry.id, { stampBefore: seen, stampAfter: entry.createdAt });
  const rows = await answerOf(rowUpdate(entry).eq('updated_at', seen).select('id,updated_at'));
  if (rows.length === 0) return (await isRepetition(entry)) ? 'ok' : 'conflict';
  await updateQueuedMutation(entry.id, { stampAfter: rows[0].updated_at });
  return 'ok';
}

/** Of an item's counts the last one decides. Once written, an earlier one would pass for a newer count of somebody else. */
async function withoutOlderCount(entry: OfflineMutation): Promise<OfflineMutation> {
  const { countedAt, rowId, workspaceId } = entry;
  const waiting = countedAt ? await readLiveMutations(workspaceId) : [];
  const isCountedAgain = waiting.some((later) => later.rowId === rowId && (later.countedAt ?? '') > String(countedAt));
  const { quantity: _, ...payload } = entry.payload;
  return isCountedAgain ? { ...entry, payload } : entry;
}

const COUNT_FIELDS = ['quantity', 'told_at'];

/**
 * The count of an item that others have only moved since, with what they have moved; null where they have changed or counted
 * it, too.
 */
async function withMovesSinceCount(entry: OfflineMutation): Promise<OfflineMutation | null> {
  const { countedAt, rowId, workspaceId, payload } = entry;
  const item = countedAt && (await readItem(rowId, workspaceId));
  if (!item) return null;
  const isChanged = Object.entries(payload).some(
    ([field, value]) => !COUNT_FIELDS.includes(field) && !isSameValue(item[field], value),
  );
  if (isChanged) return null;
  if (payload.quantity === undefined) return entry;
  const moves = supabase.from('inventory_events').select('event_type,quantity_change').eq('asset_id', item.id);
  const quantity = (await answerOf(moves.gt('created_at', countedAt))).reduce(
    (sum, { event_type, quantity_change }) => sum + stockChange(event_type, quantity_change),
    Number(payload.quantity),
  );
  const counted = { ...payload, quantity: roundQuantity(quantity) };
  const isCounted = Date.parse(lastTold(item as Partial<Asset>)) > Date.parse(String(payload.told_at ?? countedAt));
  // An earlier try may have arrived.
  return isCounted && item.quantity !== counted.quantity ? null : { ...entry, payload: counted };
}

/** Somebody may change the row between its reading and its writing. */
const ADDITION_TRIES = 5;

async function addQuantity(entry: OfflineMutation, amount: number): Promise<'ok' | 'conflict'> {
  let { stampBefore = entry.baseUpdatedAt, stampAfter } = entry;
  for (let tries = 0; tries < ADDITION_TRIES; tries += 1) {
    const row = await readRow(entry, 'id,updated_at,quantity');
    if (isSameInstant(row.updated_at, stampAfter)) return 'ok';
    // An earlier try may have arrived before somebody else changed the row; adding again could count it twice.
    if (stampAfter && !isSameInstant(row.updated_at, stampBefore)) return 'conflict';

    await updateQueuedMutation(entry.id, { stampBefore: row.updated_at, stampAfter: entry.createdAt });
    const payload = { ...entry.payload, quantity: roundQuantity(Number(row.quantity) + amount) };
    const rows = await answerOf(
      rowUpdate({ ...entry, payload })
        .eq('updated_at', row.updated_at)
        .select('id'),
    );
    if (rows.length > 0 || (await isRepetition(entry))) return 'ok';
    [stampBefore, stampAfter] = [undefined, undefined];
  }
  return 'conflict';
}

/** A browser repeats a request by itself when its connection breaks, and the repetition meets the changed row. */
async function isRepetition(entry: OfflineMutation): Promise<boolean> {
  return isSameInstant((await readRow(entry, 'updated_at')).updated_at, entry.createdAt);
}

async function readRow({ table, rowId, workspaceId }: OfflineMutation, columns: string) {
  const query = supabase.from(table).select(columns).eq('id', rowId).eq('workspace_id', workspaceId);
  const [row] = await answerOf(query.returns<{ updated_at: string; quantity?: number }[]>());
  if (!row) throw new FinalRefusal('Строка удалена на сервере — локальное изменение отменено.');
  return row;
}

async function isChangedByOthers(entry: OfflineMutation, stamp: string): Promise<boolean> {
  // A second try also knows what the first one met.
  const base = entry.baseUpdatedAt ?? entry.stampBefore;
  if (!base || isSameInstant(base, stamp)) return false;
  return !isSameInstant(await versionAfterOwnWrites(String(entry.rowId), base, entry.userId), stamp);
}

function rowUpdate({ table, rowId, workspaceId, payload, createdAt }: OfflineMutation) {
  const { updated_at: _, ...fields } = payload;
  // Movements have no such column.
  const stamp = table === 'inventory_events' ? {} : { updated_at: createdAt };
  return supabase
    .from(table)
    .update({ ...fields, ...stamp, workspace_id: workspaceId })
    .eq('id', rowId)
    .eq('workspace_id', workspaceId);
}
