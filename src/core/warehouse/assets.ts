import { supabase } from '../backend/client.ts';
import { enqueueMutation } from '../offline/enqueueMutation.ts';
import { goesThroughQueue } from '../offline/writeRoute.ts';
import { newUuid } from '../records/ids.ts';
import { stripInternalPayloadKeys } from '../records/internalKeys.ts';
import { validateNewAsset } from './validate.ts';
import { findCachedAsset, patchWarehouseCache } from './warehouseCache.ts';
import type { Asset } from './warehouseTypes.ts';
import { confirmedRows, type WarehouseCreation, type WarehouseWriteResult } from './writeResult.ts';

const TABLE = 'assets';

export async function offlineCreateAsset(workspaceId: string, item: object): Promise<WarehouseCreation> {
  const now = new Date().toISOString();
  const valid = validateNewAsset(stripInternalPayloadKeys(item));
  const asset = {
    ...valid,
    id: valid.id ?? newUuid(),
    workspace_id: workspaceId,
    created_at: valid.created_at ?? now,
    updated_at: now,
    is_archived: false,
  } as Asset;

  const offline = await goesThroughQueue(workspaceId, asset.section_id);
  if (offline) {
    await enqueueMutation({ workspaceId, table: TABLE, op: 'insert', rowId: asset.id, payload: { ...asset } });
  } else {
    const { error } = await supabase.from(TABLE).insert(asset);
    if (error) throw new Error(error.message);
  }
  await patchWarehouseCache(workspaceId, (cache) => cache.put('assets', [asset]));
  return { id: asset.id, offline };
}

/** `baseUpdatedAt` is the `updated_at` of the row that the caller's screen was showing. */
export type AssetPatch = Partial<Asset> & { baseUpdatedAt?: string | null };

export async function offlineUpdateAsset(
  workspaceId: string,
  assetId: string,
  { baseUpdatedAt, ...patch }: AssetPatch,
): Promise<WarehouseWriteResult> {
  if (await goesThroughQueue(workspaceId, assetId, patch.section_id)) {
    await patchWaitingAsset(workspaceId, assetId, patch, baseUpdatedAt);
    return { offline: true };
  }
  const [asset] = await confirmedRows<Asset>(
    supabase
      .from(TABLE)
      .update({ ...patch, updated_at: new Date().toISOString() })
      .eq('id', assetId)
      .eq('workspace_id', workspaceId)
      .select('*'),
    'Ресурс не обновился — проверьте id или права.',
  );
  await patchWarehouseCache(workspaceId, (cache) => cache.put('assets', [asset]));
  return { offline: false };
}

/**
 * The cached item keeps the `updated_at` that the server gave it, through any number of edits made offline: that is the
 * version which the device has seen and compares with when they are sent.
 */
async function patchWaitingAsset(
  workspaceId: string,
  assetId: string,
  { updated_at: _, ...patch }: Partial<Asset>,
  baseUpdatedAt: string | null | undefined,
): Promise<void> {
  const base = baseUpdatedAt ?? (await findCachedAsset(workspaceId, assetId))?.updated_at ?? null;
  await enqueueMutation({
    workspaceId,
    table: TABLE,
    op: 'update',
    rowId: assetId,
    payload: patch,
    baseUpdatedAt: base,
  });
  await patchWarehouseCache(workspaceId, (cache) =>
    cache.change('assets', (asset) => ({ ...asset, ...patch }), assetId),
  );
}

export async function offlineDeleteAsset(workspaceId: string, assetId: string): Promise<WarehouseWriteResult> {
  const offline = await goesThroughQueue(workspaceId, assetId);
  if (offline) {
    await enqueueMutation({ workspaceId, table: TABLE, op: 'delete', rowId: assetId, payload: { id: assetId } });
  } else {
    await confirmedRows(
      supabase.from(TABLE).delete().eq('id', assetId).eq('workspace_id', workspaceId).select('id'),
      'Позиция не удалена — проверьте доступ или обновите склад.',
    );
  }
  await patchWarehouseCache(workspaceId, async (cache) => {
    await cache.change('assets', () => null, assetId);
    await cache.change('events', (event) => (event.asset_id === assetId ? { ...event, asset_id: null } : event));
  });
  return { offline };
}
