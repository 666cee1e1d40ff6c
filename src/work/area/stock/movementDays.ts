/*
 * Picks stock movements out of all inventory events and cuts them into days. The tests look at one
 * event at a time and work in any order, while the grouping needs its list sorted newest first,
 * because it searches for day borders instead of reading every time.
 */
import { isCashFlowEvent, isMoneyAccount } from '../../../core/money/ledger.ts';
import { onceForEach } from '../../../core/records/onceForEach.ts';
import { searchableText, searchWords } from '../../../core/text/matchesSearch.ts';
import { moscowDayStart, periodTest, type ReportPeriod, toMoscowDate } from '../../../core/time/moscowDays.ts';
import { deletedItemOf } from '../../../core/warehouse/deletedItem.ts';
import { eventTypeLabel } from '../../../core/warehouse/stockVocabulary.ts';
import type { Asset, InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';

export interface MovementFilter {
  period: ReportPeriod;
  /** An event type, or "all". */
  type: string;
  search: string;
}

export interface MovementDayGroup {
  /** The Moscow day. */
  key: string;
  items: readonly InventoryEvent[];
}

const NO_IDS = new Set<string>();

/** The test for movements of goods, also of goods that have no card or are gone. */
export const stockMovementTest =
  (items: ReadonlyMap<string, Asset>) =>
  (event: InventoryEvent): boolean => {
    // An event without an item id, or with one that is not in the map, is judged by what it keeps
    // of its deleted item. Failing that, the event itself has to show whether it is about cash.
    const item = items.get(event.asset_id ?? '') ?? deletedItemOf(event);
    return item ? !isMoneyAccount(item) : !isCashFlowEvent(event, NO_IDS, NO_IDS);
  };

const searchTextOf = onceForEach(
  ({ asset_name, note, source_location, target_location, event_type }: InventoryEvent): string =>
    searchableText([asset_name, note, source_location, target_location, eventTypeLabel(event_type)].join(' ')),
);

export function movementTest({ period, type, search }: MovementFilter): (event: InventoryEvent) => boolean {
  const isInPeriod = periodTest(period);
  const words = searchWords(search);
  // Type and period come first, so the search text is built only for events that pass both.
  return (event) =>
    (type === 'all' || event.event_type === type) &&
    isInPeriod(event.created_at) &&
    words.every((word) => searchTextOf(event).includes(word));
}

/** Each day's end is found by halving: reading the time of every movement of a long list would hold up the page. */
export function groupByDay(newestFirst: readonly InventoryEvent[]): MovementDayGroup[] {
  const days: MovementDayGroup[] = [];
  for (let first = 0; first < newestFirst.length; ) {
    const key = toMoscowDate(newestFirst[first].created_at);
    const start = moscowDayStart(key).getTime();
    // Events before `low` belong to this day, those from `high` on are older. Starting at `first +
    // 1` makes every group hold at least one event, so the outer loop moves on.
    let [low, high] = [first + 1, newestFirst.length];
    while (low < high) {
      const middle = (low + high) >>> 1;
      if (Date.parse(newestFirst[middle].created_at) >= start) low = middle + 1;
      else high = middle;
    }
    days.push({ key, items: newestFirst.slice(first, low) });
    first = low;
  }
  return days;
}
