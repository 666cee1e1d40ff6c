import { trimText } from '../text/normalizeText.ts';
import { assetSectionName, type RoutedEvent } from './eventRoute.ts';
import { findSection } from './findAssets.ts';
import { findCachedAsset, loadCachedList } from './warehouseCache.ts';
import type { Asset } from './warehouseTypes.ts';

export interface CountedElsewhere {
  card: Asset;
  /** The shelf of the card; empty when it lies on none. */
  own: string;
  /** Where the goods were brought. */
  shelf: string;
}

const ARRIVES = ['received', 'transferred'];

/**
 * Goods count on the shelf of their card: whoever has just brought some to another would look for them there in vain. Null
 * when they are found where they were brought.
 */
export async function countedElsewhere(workspaceId: string, movement: RoutedEvent): Promise<CountedElsewhere | null> {
  const { event_type, asset_id, target_location } = movement;
  if (!asset_id || !ARRIVES.includes(trimText(event_type))) return null;
  const sections = await loadCachedList(workspaceId, 'sections');
  const shelf = findSection(sections, trimText(target_location));
  const card = shelf ? await findCachedAsset(workspaceId, asset_id) : undefined;
  if (!shelf || !card || card.kind !== 'goods' || card.section_id === shelf.id) return null;
  return { card, own: assetSectionName(card, sections), shelf: shelf.name };
}
