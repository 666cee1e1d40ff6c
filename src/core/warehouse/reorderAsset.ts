import { currentTime } from '../time/currentTime.ts';
import type { Asset } from './warehouseTypes.ts';

/** Stands for "no section" where items are grouped or dropped. */
export const NO_SECTION_KEY = '__none__';

type OrderedAsset = Pick<Asset, 'id' | 'section_id' | 'sort_order' | 'is_archived' | 'updated_at'>;

const bySortOrder = (a: OrderedAsset, b: OrderedAsset): number => (a.sort_order ?? 0) - (b.sort_order ?? 0);

/**
 * The items after one was dragged into a section, before another item or to its end; null when nothing changes. The
 * target section is numbered anew, the one it came from keeps its numbers.
 */
export function reorderAsset<Item extends OrderedAsset>(
  items: readonly Item[],
  movedId: string,
  sectionKey: string,
  beforeId: string | null = null,
  now: string = currentTime().toISOString(),
  compare: (a: Item, b: Item) => number = bySortOrder,
): Item[] | null {
  const moved = items.find(({ id }) => id === movedId);
  if (!moved) return null;

  const current = items
    .filter((item) => keyOf(item) === sectionKey && item.is_archived === moved.is_archived)
    .sort(compare);
  const others = current.filter((item) => item !== moved);
  const dropIndex = others.findIndex(({ id }) => id === beforeId);
  const staysInPlace = beforeId === movedId && keyOf(moved) === sectionKey;
  const target = [...others];
  target.splice(dropIndex < 0 ? others.length : dropIndex, 0, moved);
  if (staysInPlace || target.every((item, index) => item === current[index])) return null;

  const positions = new Map(target.map((item, index) => [item, index]));
  const section_id = sectionKey === NO_SECTION_KEY ? null : sectionKey;
  return items.map((item) => {
    const sort_order = positions.get(item);
    return sort_order === undefined ? item : { ...item, section_id, sort_order, updated_at: now };
  });
}

const keyOf = ({ section_id }: OrderedAsset): string => section_id || NO_SECTION_KEY;
