/*
 * Prepares the stock list for display. Items, today's or those rebuilt for a past day, are
 * narrowed by one test for search and filter, then sorted into blocks by section, and a dragged
 * item can be placed into those blocks for a preview. Every function returns new data and leaves
 * its arguments as they were.
 */
import { inSortOrder } from '../../../core/records/inSortOrder.ts';
import { onceForEach } from '../../../core/records/onceForEach.ts';
import { searchableText, searchWords } from '../../../core/text/matchesSearch.ts';
import { moscowDayEnd } from '../../../core/time/moscowDays.ts';
import { NO_SECTION_KEY } from '../../../core/warehouse/reorderAsset.ts';
import { isLowStock, isStockItem, serialNumberList } from '../../../core/warehouse/stockItems.ts';
import type { Asset, AssetSection, DeletedItem, InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import { itemsOfDay, stockAsOf } from '../../../reports/warehouseRows.ts';
import type { ItemDropTarget } from './itemDropTarget.ts';

export type StockFilter = 'all' | 'low_stock' | 'available' | 'zero';

export interface StockGroup {
  key: string;
  /** None for the items without a section. */
  section?: AssetSection;
  items: readonly Asset[];
}

/** The items as they stood at the end of a Moscow day, also those that are deleted since. */
export function balancesAt(
  items: readonly Asset[],
  newestFirst: readonly InventoryEvent[],
  day: string,
  deletedItems: readonly DeletedItem[] = [],
): Asset[] {
  const end = moscowDayEnd(day).getTime();
  // Later movements stand before this index, and they are what `stockAsOf` gets. When every
  // movement is later, `findIndex` gives -1 and the whole list is passed; a bare -1 would drop the
  // last one.
  const firstOfDay = newestFirst.findIndex(({ created_at }) => Date.parse(created_at) <= end);
  const then = itemsOfDay({ assets: [...items], deletedItems: deletedItems.filter(isStockItem) }, day);
  return stockAsOf(then, newestFirst.slice(0, firstOfDay < 0 ? undefined : firstOfDay), day);
}

export function countAlerts(items: readonly Asset[]) {
  // The counts overlap: an item that is low and in maintenance raises both.
  const counts = { low: 0, broken: 0, writtenOff: 0 };
  for (const item of items) {
    if (isLowStock(item)) counts.low += 1;
    if (item.status === 'maintenance') counts.broken += 1;
    if (item.status === 'written_off') counts.writtenOff += 1;
  }
  return counts;
}

const FILTER_TESTS: Record<StockFilter, (item: Asset) => boolean> = {
  all: () => true,
  low_stock: isLowStock,
  available: ({ quantity }) => quantity > 0,
  // A balance in the red counts as zero, so such an item is not missing from both filters.
  zero: ({ quantity }) => quantity <= 0,
};

const searchTextOf = onceForEach(({ name, description, serial_numbers, serial_number }: Asset): string =>
  searchableText([name, description ?? '', ...serialNumberList(serial_numbers, serial_number)].join(' ')),
);

/** Which items the search and the filter leave; null when they leave all. */
export function itemTest(search: string, filter: StockFilter, sections: readonly AssetSection[]) {
  const words = searchWords(search);
  if (words.length === 0) return filter === 'all' ? null : FILTER_TESTS[filter];
  const shelves = new Map(sections.map(({ id, name }) => [id, searchableText(name)]));
  // Each word may match the item or its section's name. "крепеж sn-7" finds a bolt with the serial
  // number SN-77 in the section "Крепёж", one word in each place.
  return (item: Asset): boolean =>
    FILTER_TESTS[filter](item) &&
    words.every((word) => searchTextOf(item).includes(word) || shelves.get(item.section_id ?? '')?.includes(word));
}

/** A block for each section, then what stands in none of them. An empty one shows unless search or filters emptied it. */
export function groupItems(
  items: readonly Asset[],
  sections: readonly AssetSection[],
  isNarrowed: boolean,
): StockGroup[] {
  const buckets = new Map<string, Asset[]>(sections.map(({ id }) => [id, []]));
  const others: Asset[] = [];
  // An item whose section is not in the list, for example a deleted one, goes to the others and
  // stays visible.
  for (const item of items) (buckets.get(item.section_id ?? '') ?? others).push(item);

  const groups: StockGroup[] = sections.map((section) => ({
    key: section.id,
    section,
    items: inSortOrder(buckets.get(section.id) ?? []),
  }));
  // Unlike a real section, the block for the others appears only when it has items.
  if (others.length > 0) groups.push({ key: NO_SECTION_KEY, items: inSortOrder(others) });
  return isNarrowed ? groups.filter((group) => group.items.length > 0) : groups;
}

/** The blocks while an item is held over a place. */
export function withItemAt(groups: readonly StockGroup[], held: Asset, target: ItemDropTarget): StockGroup[] {
  return groups.map((group) => {
    // The held item leaves every block first, so it can't show twice, and the place is counted
    // without it. With A held before C, A, B, C becomes B, C; C is at 1, which gives B, A, C.
    const items = group.items.filter(({ id }) => id !== held.id);
    if (group.key !== target.sectionKey) return { ...group, items };
    const place = items.findIndex(({ id }) => id === target.beforeId);
    // An unknown `beforeId` means the end of the block.
    return { ...group, items: items.toSpliced(place < 0 ? items.length : place, 0, held) };
  });
}
