import { createListeners } from '../events/createListeners.ts';
import { moscowDayStart } from '../time/moscowDays.ts';
import { createPortionedList } from './portionedList.ts';
import { forEachList, type ListName } from './portions.ts';
import type { DeletedItem, WarehouseSnapshot } from './warehouseTypes.ts';

/** What this tab holds of a warehouse at the moment. */
export interface HeldWarehouse extends WarehouseSnapshot {
  deletedItems: DeletedItem[];
  /** All items and sections are here; no sum of fewer would be right. */
  hasStock: boolean;
  /** The newest UTC day whose movements may be missing; empty when all are here. */
  missingDay: string;
}

export const NOTHING_HELD: HeldWarehouse = {
  assets: [],
  sections: [],
  deletedItems: [],
  events: [],
  hasStock: false,
  missingDay: '9999-12-31',
};

/** Whether all movements since the beginning of a Moscow day are here; without a day, all there ever were. */
export const hasMovementsSince = ({ missingDay }: Partial<Pick<HeldWarehouse, 'missingDay'>>, day: string): boolean =>
  !missingDay || (day !== '' && moscowDayStart(day).toISOString().slice(0, 10) > missingDay);

export type WarehouseHolder = ReturnType<typeof createWarehouseHolder>;

/** The rows of one space, and what its screens see of them. It reads nothing itself. */
export function createWarehouseHolder() {
  const lists = forEachList(createPortionedList);
  const listeners = createListeners();
  /** The lists of which the server has ever given everything. */
  const whole = new Set<ListName>();
  let shown = NOTHING_HELD;

  function show(names: readonly ListName[], missingDay = whole.has('events') ? '' : shown.missingDay): void {
    const changed = names.filter((list) => lists[list].rows() !== shown[list]);
    const hasStock = whole.has('sections') && whole.has('assets');
    if (changed.length === 0 && shown.hasStock === hasStock && shown.missingDay === missingDay) return;
    const rows = Object.fromEntries(changed.map((list) => [list, lists[list].rows()]));
    shown = { ...shown, ...rows, hasStock, missingDay };
    listeners.tell();
  }

  return {
    lists,
    whole,
    show,
    /** Shows movements while older ones still come, but not every few: whoever adds them up begins anew each time. */
    showSoFar(): (names: readonly ListName[], missingDay: string) => void {
      let daysShown = 0;
      return (names, missingDay) => {
        const days = lists.events.portions.size;
        if (shown.hasStock && days < 2 * daysShown) return;
        daysShown = days;
        show(names, missingDay);
      };
    },
    current: (): HeldWarehouse => shown,
    subscribe: listeners.subscribe,
  };
}
