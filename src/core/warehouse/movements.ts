import { answerOf, changedRows } from '../backend/answerOf.ts';
import { supabase } from '../backend/client.ts';
import { withFallbackTimeout } from '../backend/withTimeout.ts';
import { isNetworkFailure } from '../errors/networkFailure.ts';
import { isBrowserOffline } from '../offline/connectivity.ts';
import { cancelQueuedRow } from '../offline/heldEdits.ts';
import { readLiveMutations } from '../offline/queueStore.ts';
import { sendOrQueue } from '../offline/sendOrQueue.ts';
import { withdrawQueuedRow } from '../offline/unsentRows.ts';
import { pickEventFields, pickEventUpdateFields } from '../records/fieldLists.ts';
import { distinctIds, newUuid, otherHalfId } from '../records/ids.ts';
import { insertRow, isStoredAlready } from '../records/insertRow.ts';
import { roundQuantity } from '../text/formatQuantity.ts';
import { trimText } from '../text/normalizeText.ts';
import { currentTime } from '../time/currentTime.ts';
import { type Correction, correctedMovements } from './correctedMovements.ts';
import { fillRouteFromSection, type RoutedEvent } from './eventRoute.ts';
import { findSection } from './findAssets.ts';
import { readWarehouse } from './readWarehouse.ts';
import { absQuantity, stockChange } from './stockVocabulary.ts';
import { applyUnsent } from './unsentWrites.ts';
import { validateInventoryEvent } from './validate.ts';
import { findCachedAsset, loadCachedList, patchWarehouseCache, type WarehouseCache } from './warehouseCache.ts';
import type { Asset, AssetSection, InventoryEvent, WarehouseCreation, WarehouseWriteResult } from './warehouseTypes.ts';

const TABLE = 'inventory_events';

export interface NewMovement extends RoutedEvent {
  id?: string;
  quantity_change?: number | string | null;
  silent?: boolean;
  /** The item that the same batch made just before. */
  _depends_on_asset_id?: string;
  /** The movement out of the shelf, when this one brings the same goods to another (`otherHalfId`). */
  _second_half_of?: string;
}

/** Records a movement. The stock on the server follows it by itself; the cached stock is moved here. */
export async function addMovement(
  workspaceId: string,
  movement: NewMovement,
  knownQuantity?: number,
): Promise<WarehouseCreation> {
  const dependsOnRowId = trimText(movement._depends_on_asset_id || movement._second_half_of) || undefined;
  const routed = trimText(movement.source_location) ? movement : await completePlaces(workspaceId, movement);
  const event = { ...movementRow(workspaceId, routed), created_at: currentTime().toISOString() } as InventoryEvent;
  const sections = await loadCachedList(workspaceId, 'sections');
  // By the name of its shelf the server knows where the card goes along.
  if (event.event_type === 'transferred')
    event.target_location = findSection(sections, event.target_location)?.name ?? event.target_location;

  const sent = await sendOrQueue(
    { workspaceId, table: TABLE, op: 'insert', rowId: event.id, payload: { ...event }, dependsOnRowId },
    () => insertRow(TABLE, event),
    [event.asset_id, dependsOnRowId],
  );
  const moved = sent ? await readAssets(workspaceId, [event.asset_id]) : [];
  await patchWarehouseCache(workspaceId, async (cache) => {
    await cache.put('events', [event]);
    if (moved.length > 0) await cache.put('assets', moved);
    else await moveCachedStock(cache, event, sections, { knownQuantity });
  });
  return { id: event.id, offline: !sent };
}

export async function changeMovement(
  workspaceId: string,
  eventId: string,
  patch: object,
): Promise<WarehouseWriteResult> {
  const fields = pickEventUpdateFields(patch);
  if (Object.keys(fields).length === 0) throw new Error('Нет полей для изменения операции.');

  const events = await loadCachedList(workspaceId, 'events');
  const before = events.find(({ id }) => id === eventId);
  const corrections = before ? correctedMovements(before, fields, events) : [];
  const itemIds = distinctIds(corrections.map((correction) => correction.before.asset_id));
  const sent = await sendOrQueue(
    { workspaceId, table: TABLE, op: 'update', rowId: eventId, payload: fields, itemIds },
    () =>
      changedRows(
        supabase.from(TABLE).update(fields).eq('id', eventId).eq('workspace_id', workspaceId).select(MOVED),
        'Операция не обновилась — проверьте id.',
      ),
    // Whoever has counted the item before did so without this correction.
    [before?.other_half_id, ...itemIds, fields.asset_id],
  );
  const moved = sent ? await readAssets(workspaceId, [before?.asset_id, sent[0].asset_id]) : [];
  if (before && moved.length === 0) {
    await correctCached(workspaceId, corrections);
  } else {
    await patchWarehouseCache(workspaceId, async (cache) => {
      await cache.change('events', (event) => ({ ...event, ...fields }), eventId);
      await cache.put('assets', moved);
    });
  }
  if (sent?.[0].other_half_id) await readOtherHalf(workspaceId);
  return { offline: !sent };
}

async function correctCached(workspaceId: string, corrections: readonly Correction[]): Promise<void> {
  const sections = await loadCachedList(workspaceId, 'sections');
  await patchWarehouseCache(workspaceId, async (cache) => {
    for (const { before, after } of corrections) {
      await cache.put('events', [after]);
      await moveCachedStock(cache, before, sections, { isUndone: true });
      await moveCachedStock(cache, after, sections);
    }
  });
}

const MOVED = 'id,asset_id,other_half_id';

/** The server has changed both halves of the operation. */
const readOtherHalf = (workspaceId: string): Promise<unknown> =>
  readWarehouse(workspaceId, { movements: true }).catch(() => undefined);

/** Takes a movement back that never reached the server. False when it has to be deleted there. */
export async function withdrawMovement(workspaceId: string, eventId: string): Promise<boolean> {
  const halves = [eventId, otherHalfId(eventId)];
  const withdrawn: string[] = [];
  for (const id of halves) if (await withdrawQueuedRow(id)) withdrawn.push(id);
  const events = (await loadCachedList(workspaceId, 'events')).filter(({ id }) => withdrawn.includes(id));
  const sections = await loadCachedList(workspaceId, 'sections');
  await patchWarehouseCache(workspaceId, async (cache) => {
    for (const event of events) {
      await cache.change('events', () => null, event.id);
      await moveCachedStock(cache, event, sections, { isUndone: true });
    }
  });
  return withdrawn.includes(eventId);
}

export async function removeMovement(workspaceId: string, eventId: string): Promise<void> {
  if (isBrowserOffline()) throw new Error('Отменить операцию можно после восстановления связи.');
  if (await withdrawMovement(workspaceId, eventId)) return;
  const [deleted] = await changedRows(
    supabase.from(TABLE).delete().eq('id', eventId).eq('workspace_id', workspaceId).select(MOVED),
    'Операция не удалилась — проверьте id.',
  );
  // A correction that still waits would be refused, and told as somebody else's doing.
  await cancelQueuedRow(eventId);
  const moved = await readAssets(workspaceId, [deleted.asset_id]);
  await patchWarehouseCache(workspaceId, async (cache) => {
    await cache.change('events', () => null, eventId);
    await cache.put('assets', moved);
  });
  if (deleted.other_half_id) await readOtherHalf(workspaceId);
}

/** Linked movements, such as the two sides of a transfer between accounts: all of them are written or none. */
export async function createInventoryBatch(
  workspaceId: string,
  movements: readonly NewMovement[],
): Promise<WarehouseCreation[]> {
  if (isBrowserOffline()) throw new Error('Для связанной финансовой операции нужно подключение к сети.');
  if (!workspaceId || movements.length === 0) throw new Error('Укажите пространство и операции.');

  const routed = await Promise.all(movements.map((movement) => completePlaces(workspaceId, movement)));
  const rows = routed.map((movement) => movementRow(workspaceId, movement));
  const ids = rows.map(({ id }) => id);
  const added = await supabase.from(TABLE).insert(rows).select('*').returns<InventoryEvent[]>();
  const { data, error } =
    added.error && isStoredAlready(added.error)
      ? await supabase.from(TABLE).select('*').in('id', ids).returns<InventoryEvent[]>()
      : added;
  // When the connection breaks, nobody knows whether the money has moved: repeating it blindly could move it twice.
  if (error && !isNetworkFailure(error)) throw new Error(error.message);
  const written = new Set(data?.map(({ id }) => id));
  if (!data || data.length !== rows.length || !ids.every((id) => written.has(id))) {
    throw new Error('Сервер не подтвердил все части операции. Обновите учёт перед повтором.');
  }

  const moved = await readAssets(
    workspaceId,
    rows.map(({ asset_id }) => asset_id),
  );
  await patchWarehouseCache(workspaceId, async (cache) => {
    await cache.put('events', data);
    await cache.put('assets', moved);
  });
  return ids.map((id) => ({ id, offline: false }));
}

/** The table's own columns of a movement that says all it has to. */
const movementRow = (workspaceId: string, movement: NewMovement) => {
  const { created_at: _, ...row } = pickEventFields(validateInventoryEvent(movement)) as InventoryEvent;
  return { ...row, id: movement.id || newUuid(), workspace_id: workspaceId };
};

async function completePlaces(workspaceId: string, movement: NewMovement): Promise<NewMovement> {
  const id = trimText(movement.asset_id);
  const asset = id ? await findCachedAsset(workspaceId, id) : undefined;
  const assets = asset ? [asset] : await loadCachedList(workspaceId, 'assets');
  return fillRouteFromSection(movement, assets, await loadCachedList(workspaceId, 'sections'));
}

/** The movement is written by then: nobody should wait long for what it did to its item. */
const READ_BACK_MS = 10_000;

/**
 * The items as they are after a movement, with what still waits on this device. Whole rows, since a fresh `updated_at`
 * beside old texts would let the next offline edit overwrite what somebody else has changed. Empty when they can't be read.
 */
async function readAssets(workspaceId: string, ids: readonly (string | null | undefined)[]): Promise<Asset[]> {
  const wanted = distinctIds(ids);
  if (wanted.length === 0) return [];
  const query = supabase.from('assets').select('*').eq('workspace_id', workspaceId).in('id', wanted).returns<Asset[]>();
  const read = async () => {
    const document = { assets: await answerOf(query), sections: [], events: [] };
    await applyUnsent(workspaceId, 'assets', document, await readLiveMutations(workspaceId));
    return document.assets.filter(({ id }) => wanted.includes(id));
  };
  return withFallbackTimeout(
    read().catch(() => []),
    READ_BACK_MS,
    [],
  );
}

/** As the server will do it: a card goes along when all of its goods are moved to another shelf. */
async function moveCachedStock(
  cache: WarehouseCache,
  { event_type, quantity_change, asset_id, source_location, target_location }: InventoryEvent,
  sections: readonly AssetSection[],
  { knownQuantity = 0, isUndone = false } = {},
): Promise<void> {
  const change = stockChange(event_type, quantity_change) * (isUndone ? -1 : 1);
  const place = event_type === 'transferred' ? (isUndone ? source_location : target_location) : '';
  const shelf = place && findSection(sections, place);
  if (!asset_id || (change === 0 && !shelf)) return;
  const move = (asset: Asset): Asset => {
    const quantity = roundQuantity(Number(asset.quantity ?? knownQuantity) + change);
    const isWhole = quantity > 0 && quantity <= absQuantity(quantity_change);
    return { ...asset, quantity, ...(shelf && isWhole && { section_id: shelf.id }) };
  };
  await cache.change('assets', move, asset_id);
}
