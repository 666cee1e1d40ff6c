import { logActivity } from '../../../core/activity/logActivity.ts';
import { saveWarehouseCard } from '../../../core/warehouse/saveWarehouseCard.ts';
import type { Asset, AssetSection } from '../../../core/warehouse/warehouseTypes.ts';

/** Each only follows another column, whose line in the history says it all. */
const UNLOGGED = ['asset_type', 'serial_number', 'sort_order'];

/** Stores what an edit has changed, if neither an edit nor a movement has touched the item since it began. */
export async function saveStockItem(
  baseline: Asset,
  patch: Partial<Asset>,
  sections: readonly AssetSection[],
): Promise<Asset> {
  if (Object.keys(patch).length === 0) return baseline;
  const saved = await saveWarehouseCard('assets', baseline, patch);
  void logChanges(baseline, patch, sections);
  return saved;
}

async function logChanges({ id, name }: Asset, patch: Partial<Asset>, sections: readonly AssetSection[]) {
  for (const [field, stored] of Object.entries(patch)) {
    if (UNLOGGED.includes(field)) continue;
    const value = field === 'section_id' ? sections.find((section) => section.id === stored)?.name : stored;
    await logActivity('asset', 'updated', id, name, { field, value: String(value ?? '') });
  }
}
