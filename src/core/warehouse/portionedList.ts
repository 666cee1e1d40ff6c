import { type ListName, newestFirst, type Portion, type Portions } from './portions.ts';
import { compareItemNames } from './stockItems.ts';
import type { Asset, AssetSection } from './warehouseTypes.ts';

type Row = Portion['rows'][number];

/** Namesakes stand with the newer first. */
const byName = (a: Row, b: Row): number => compareItemNames((a as Asset).name, (b as Asset).name) || newestFirst(a, b);
const bySortOrder = (a: Row, b: Row): number =>
  (a as AssetSection).sort_order - (b as AssetSection).sort_order || byName(a, b);

/** One list of a warehouse in memory. Its rows stay in order without ever being sorted as a whole. */
export function createPortionedList(list: ListName) {
  const portions: Portions = new Map();
  let ordered: Row[] | null = [];

  return {
    portions: portions as ReadonlyMap<string, Portion>,

    replace(changed: Portions): void {
      if (changed.size === 0) return;
      const gone = new Set([...changed.keys()].flatMap((name) => portions.get(name)?.rows ?? []));
      for (const [name, portion] of changed) {
        if (portion.rows.length > 0) portions.set(name, portion);
        else portions.delete(name);
      }
      if (list === 'events') {
        ordered = null;
        return;
      }
      const kept = gone.size > 0 ? (ordered ?? []).filter((row) => !gone.has(row)) : (ordered ?? []);
      const added = [...changed.values()].flatMap(({ rows }) => rows);
      ordered = mergeInto(kept, added, list === 'sections' ? bySortOrder : byName);
    },

    /** The same array until something is replaced. */
    rows(): Row[] {
      // Movements are in order within their day.
      ordered ??= ([] as Row[]).concat(
        ...[...portions].sort(([a], [b]) => (a < b ? 1 : -1)).map(([, day]) => day.rows),
      );
      return ordered;
    },
  };
}

/** Comparing Russian names is slow, so each added row finds its place by halving. */
function mergeInto(sorted: readonly Row[], added: Row[], compare: (a: Row, b: Row) => number): Row[] {
  const merged: Row[] = [];
  let taken = 0;
  for (const row of added.sort(compare)) {
    let [low, high] = [taken, sorted.length];
    while (low < high) {
      const middle = (low + high) >>> 1;
      if (compare(sorted[middle], row) < 0) low = middle + 1;
      else high = middle;
    }
    while (taken < low) merged.push(sorted[taken++]);
    merged.push(row);
  }
  return merged.concat(sorted.slice(taken));
}
