/*
 * Measures how long the application's local warehouse store blocks a page when it saves, loads and
 * changes a large warehouse. Generated records are stored, read back and then given one more
 * movement, each under its own measurement. The steps share one workspace id and depend on that
 * order. A last read checks the outcome, so that figures from a store that lost or altered data
 * are never returned.
 */
import { addMovement } from '../../../src/core/warehouse/movements.ts';
import { loadLocalWarehouse, seedCanonicalWarehouse } from '../../../src/core/warehouse/warehouseCache.ts';
import type { Asset, InventoryEvent } from '../../../src/core/warehouse/warehouseTypes.ts';

export interface HoldTime {
  'longest hold, ms': number;
  'in all, ms': number;
}

/** Runs in a browser's page, beside a timer that notices when nothing else gets a turn. */
export async function holdTimes({
  items,
  movements,
}: {
  /**
   * At least six, because the added movement takes the asset at index 5.
   */
  items: number;
  movements: number;
}): Promise<Record<string, HoldTime>> {
  // A new id for each run, so that nothing stored by an earlier one gets mixed in.
  const workspace_id = crypto.randomUUID();
  const assets: Asset[] = Array.from({ length: items }, (_, index) => ({
    id: crypto.randomUUID(),
    workspace_id,
    name: `Кабель ВВГ ${index}`,
    kind: 'goods',
    asset_type: 'material',
    category: 'material',
    description: 'Бухта 100 м',
    status: 'available',
    serial_number: null,
    serial_numbers: [],
    min_quantity: null,
    photo_url: '',
    quantity: 100,
    unit: 'шт',
    section_id: null,
    sort_order: index,
    is_archived: false,
    created_at: '2025-01-01T00:00:00Z',
    updated_at: '2025-01-01T00:00:00Z',
  }));
  // Spread over the last two years with the newest first: 100,000 movements lie about ten and a
  // half minutes apart.
  const events: InventoryEvent[] = Array.from({ length: movements }, (_, index) => ({
    id: crypto.randomUUID(),
    workspace_id,
    asset_id: assets[index % items].id,
    asset_name: assets[index % items].name,
    event_type: 'issued',
    quantity_change: 1,
    source_location: 'Склад',
    target_location: 'Бригада Иванова',
    note: 'На объект Лесная, дом 5',
    silent: true,
    created_at: new Date(Date.now() - (index * 2 * 365 * 86_400_000) / movements).toISOString(),
  }));

  const stored = await measure(() => seedCanonicalWarehouse(workspace_id, { assets, events, sections: [] }, 'replace'));
  const opened = await measure(() => loadLocalWarehouse(workspace_id));
  // Makes the browser look offline to code that asks, from the movement onwards. The property
  // stays on the page's navigator, so a second run in the same page would start with it.
  Object.defineProperty(navigator, 'onLine', { value: false });
  const moved = await measure(() =>
    addMovement(workspace_id, {
      asset_id: assets[5].id,
      event_type: 'issued',
      quantity_change: 3,
      source_location: 'Склад',
      target_location: 'Бригада',
    }),
  );
  const after = await loadLocalWarehouse(workspace_id);
  // The new movement has to come first, and its asset must have gone from 100 to 97.
  const isRight =
    after.events.length === movements + 1 &&
    after.events[0].quantity_change === 3 &&
    after.assets.find(({ id }) => id === assets[5].id)?.quantity === 97;
  if (!isRight) throw new Error('The warehouse came back changed');
  return { stored, opened, 'one movement': moved };
}

/**
 * Work that gives way often leaves only small gaps between ticks, while one long synchronous
 * stretch shows as a single large gap.
 */
async function measure(work: () => Promise<unknown>): Promise<HoldTime> {
  const start = performance.now();
  let last = start;
  let longest = 0;
  const tick = () => {
    const now = performance.now();
    longest = Math.max(longest, now - last);
    last = now;
  };
  const timer = setInterval(tick, 0);
  await work();
  // Counts a hold that lasted to the very end of the work, which the timer had no turn to notice.
  tick();
  clearInterval(timer);
  return { 'longest hold, ms': Math.round(longest), 'in all, ms': Math.round(performance.now() - start) };
}
