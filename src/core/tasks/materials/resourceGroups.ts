/*
 * Places task lines under warehouse sections by looking up each line's item among the picker
 * items, and finds the unit to show for a line.
 */
import { groupBySection, type PickerItem, type SectionGroup } from '../../warehouse/pickerItems.ts';
import { displayUnitOf } from '../../warehouse/stockVocabulary.ts';
import type { AssetSection } from '../../warehouse/warehouseTypes.ts';
import type { ResourceLine } from './resourceLine.ts';

/** A task's materials under the sections that their items lie in. */
export function groupResourceLines(
  lines: readonly ResourceLine[],
  items: readonly PickerItem[],
  sections: readonly Pick<AssetSection, 'id' | 'name'>[],
): SectionGroup<ResourceLine>[] {
  const sectionIds = new Map(items.map(({ id, sectionId }) => [id, sectionId]));
  // A line without an item, or with one that is not among the items, gets an undefined section.
  return groupBySection(lines, sections, ({ assetId }) => sectionIds.get(assetId ?? ''));
}

/**
 * An empty unit falls back too, to the one derived from the name.
 */
export const resourceLineUnit = (
  assetId: string | null | undefined,
  assetName: string,
  items: readonly PickerItem[],
): string => items.find(({ id }) => id === assetId)?.unit || displayUnitOf({ name: assetName });
