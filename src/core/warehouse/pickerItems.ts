/*
 * Turns stock items into plain rows for a list to pick from, and arranges them under their
 * sections. `toPickerItems` drops what can't be offered and sorts by name; `groupPickerItems`
 * narrows those rows by a search and passes them to `groupBySection`. Filtering and grouping keep
 * the order they are given, so items stay sorted within a group only if they came sorted, and
 * groups follow the order of `sections`.
 */
import { normalizeText } from '../text/normalizeText.ts';
import { NO_SECTION_KEY } from './reorderAsset.ts';
import { compareItemNames, isStockItem } from './stockItems.ts';
import { displayUnitOf } from './stockVocabulary.ts';
import type { Asset, AssetSection } from './warehouseTypes.ts';

/** A stock item as a list to pick from shows it. */
export interface PickerItem {
  id: string;
  name: string;
  quantity: number;
  /**
   * Null means no minimum is set; a minimum of 0 stays 0.
   */
  min_quantity: number | null;
  unit: string;
  sectionId: string | null;
}

export interface SectionGroup<Item> {
  key: string;
  label: string;
  items: Item[];
}

type NamedSection = Pick<AssetSection, 'id' | 'name'>;

/** Money accounts are never offered. */
export const toPickerItems = (items: readonly Asset[]): PickerItem[] =>
  items
    .filter((item) => item.id && item.name?.trim() && isStockItem(item))
    .map((item) => ({
      id: item.id,
      name: item.name,
      quantity: Number(item.quantity ?? 0),
      min_quantity: item.min_quantity ?? null,
      unit: displayUnitOf(item),
      sectionId: item.section_id || null,
    }))
    .sort((a, b) => compareItemNames(a.name, b.name));

/** The goods that fit the search by their name or their section's. */
export function groupPickerItems(
  items: readonly PickerItem[],
  sections: readonly NamedSection[],
  search: string,
): SectionGroup<PickerItem>[] {
  const wanted = normalizeText(search);
  const names = new Map(sections.map(({ id, name }) => [id, name]));
  // A match on the section's name offers all of its items, whatever they are called.
  const offered = items.filter((item) => {
    const section = names.get(item.sectionId ?? '') ?? '';
    return normalizeText(item.name).includes(wanted) || normalizeText(section).includes(wanted);
  });
  return groupBySection(offered, sections, ({ sectionId }) => sectionId);
}

/** Groups in the order of the sections, without empty ones; what has no known section comes last. */
export function groupBySection<Item>(
  items: readonly Item[],
  sections: readonly NamedSection[],
  sectionIdOf: (item: Item) => string | null | undefined,
): SectionGroup<Item>[] {
  // A Map keeps insertion order, so filling it from `sections` first fixes the order of the groups
  // before any item is placed.
  const groups = new Map<string, SectionGroup<Item>>();
  for (const { id, name } of sections) groups.set(id, { key: id, label: name, items: [] });
  const others: SectionGroup<Item> = { key: NO_SECTION_KEY, label: 'Без раздела', items: [] };
  // A null id and the id of a section not in the list both miss the map and fall to `others`, so
  // no item is lost.
  for (const item of items) (groups.get(sectionIdOf(item) ?? '') ?? others).items.push(item);
  return [...groups.values(), others].filter(({ items }) => items.length > 0);
}

export type SortedSection = Pick<AssetSection, 'id' | 'name' | 'sort_order'>;

/**
 * A missing `sort_order` counts as 0: orders 2, null and 0 put the last two first, by name, and
 * then 2. The sort works on a new array, so the caller's stays as it was.
 */
export const sortSections = (sections: readonly SortedSection[]): SortedSection[] =>
  sections
    .filter(({ id, name }) => id && name?.trim())
    .map(({ id, name, sort_order }) => ({ id, name, sort_order: Number(sort_order ?? 0) }))
    .sort((a, b) => a.sort_order - b.sort_order || compareItemNames(a.name, b.name));
