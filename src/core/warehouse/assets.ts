import { answerOf, changedRows } from '../backend/answerOf.ts';
import { supabase } from '../backend/client.ts';
import { nextCreatedAt } from '../offline/enqueueMutation.ts';
import { sendOrQueue } from '../offline/sendOrQueue.ts';
import { withdrawQueuedRow } from '../offline/unsentRows.ts';
import { CardConflictError } from '../records/cardConflict.ts';
import { newUuid } from '../records/ids.ts';
import { insertRow } from '../records/insertRow.ts';
import { roundQuantity } from '../text/formatQuantity.ts';
import { currentTime } from '../time/currentTime.ts';
import { keptOfItem } from './deletedItem.ts';
import { kindFromWords } from './kindFromWords.ts';
import { beforeUnsent } from './unsentWrites.ts';
import { validateNewAsset } from './validate.ts';
import { findCachedAsset, patchWarehouseCache } from './warehouseCache.ts';
import type { Asset, WarehouseCreation, WarehouseWriteResult } from './warehouseTypes.ts';

const TABLE = 'assets';

export async function addAsset(workspaceId: string, item: object): Promise<WarehouseCreation> {
  const now = currentTime().toISOString();
  const valid = validateNewAsset(item);
  const asset = {
    ...valid,
    kind: valid.kind ?? kindFromWords(valid),
    id: valid.id ?? newUuid(),
    workspace_id: workspaceId,
    created_at: valid.created_at ?? now,
    updated_at: now,
    is_archived: false,
  } as Asset;

  const sent = await sendOrQueue(
    { workspaceId, table: TABLE, op: 'insert', rowId: asset.id, payload: { ...asset } },
    () => insertRow(TABLE, asset),
    [asset.section_id],
  );
  await patchWarehouseCache(workspaceId, (cache) => cache.put('assets', [asset]));
  return { id: asset.id, offline: !sent };
}

/** `baseUpdatedAt` is the `updated_at` of the row that the caller's screen was showing. */
export type AssetPatch = Partial<Asset> & {
  baseUpdatedAt?: string | null;
  /** Also online it is written only over that version; another one is a `CardConflictError`. */
  isGuarded?: boolean;
  /** How much `quantity` adds to the one seen. When it has to wait, it is added to whatever is there by then. */
  addedQuantity?: number;
  /** When `quantity` was counted. When it has to wait, what others have moved by then stays on top of it. */
  countedAt?: string;
};

/**
 * The cached item keeps the `updated_at` that the server gave it, through any number of edits made offline: that is the
 * version which the device has seen, and with which they are compared when they are sent.
 */
export async function changeAsset(
  workspaceId: string,
  assetId: string,
  { baseUpdatedAt, isGuarded = false, addedQuantity, countedAt, updated_at: _, ...patch }: AssetPatch,
): Promise<WarehouseWriteResult> {
  const now = nextCreatedAt();
  const { quantity: __, ...others } = patch;
  const row = { id: assetId, workspace_id: workspaceId };
  const version = isGuarded ? { ...row, updated_at: baseUpdatedAt } : row;
  const sent = await sendOrQueue({
    workspaceId,
    table: TABLE,
    op: 'update',
    rowId: assetId,
    payload: addedQuantity ? others : patch,
    addedQuantity,
    countedAt,
    baseUpdatedAt: baseUpdatedAt ?? (await findCachedAsset(workspaceId, assetId))?.updated_at ?? null,
    stampAfter: now,
  }, async () => {
    const stored = { ...patch, ...(await beforeUnsent(row, patch)), updated_at: now };
    const update = supabase.from(TABLE).update(stored);
    const written = await answerOf(update.match(version).select('*').returns<Asset[]>());
    if (written.length > 0) return written.map((asset) => ({ ...asset, quantity: patch.quantity ?? asset.quantity }));
    if (!isGuarded) throw new Error('Ресурс не обновился — проверьте id или права.');
    // A browser sends a request again when its connection breaks, and the repetition meets the changed row.
    const own = supabase
      .from(TABLE)
      .select('*')
      .match({ ...row, updated_at: now });
    return changedRows(own.returns<Asset[]>(), new CardConflictError());
  }, [patch.section_id]);
  const edited = (asset: Asset): Asset => {
    const added = addedQuantity ?? (patch.quantity ?? asset.quantity) - asset.quantity;
    return {
      ...asset,
      ...patch,
      ...(added !== 0 && {
        quantity: roundQuantity(asset.quantity + added),
        told_at: patch.told_at ?? now,
        corrections: [...(asset.corrections ?? []), { at: now, change: added }],
      }),
    };
  };
  await patchWarehouseCache(workspaceId, (cache) =>
    sent ? cache.put('assets', sent) : cache.change('assets', edited, assetId),
  );
  return { offline: !sent };
}

export async function removeAsset(workspaceId: string, assetId: string): Promise<WarehouseWriteResult> {
  const isDone =
    (await withdrawQueuedRow(assetId)) ||
    (await sendOrQueue({ workspaceId, table: TABLE, op: 'delete', rowId: assetId, payload: { id: assetId } }, () =>
      changedRows(
        supabase.from(TABLE).delete().eq('id', assetId).eq('workspace_id', workspaceId).select('id'),
        'Позиция не удалена — проверьте доступ или обновите склад.',
      ),
    ));
  const item = await findCachedAsset(workspaceId, assetId);
  const deleted_item = item && keptOfItem(item);
  await patchWarehouseCache(workspaceId, async (cache) => {
    await cache.change('assets', () => null, assetId);
    if (item) await cache.put('deletedItems', [{ ...item, deleted_at: currentTime().toISOString() }]);
    await cache.change('events', (event) =>
      event.asset_id === assetId ? { ...event, asset_id: null, deleted_item } : event,
    );
  });
  return { offline: !isDone };
}
