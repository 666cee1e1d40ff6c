import { queueOwner } from '../offline/queueStore.ts';
import { getSnapshot, putSnapshot, snapshotKey } from '../offline/snapshots.ts';
import type { WarehouseHolder } from './heldWarehouse.ts';
import type { ListName } from './portions.ts';
import { type ChangedPortions, readCachedPortions, storePortions } from './warehouseCache.ts';

/** Portions of one list, such as one request reads. */
export interface Batch {
  list: ListName;
  names: string[];
}

export type WarehouseCopy = ReturnType<typeof createWarehouseCopy>;

/** The device's copy of a warehouse: read once into the holder, and written behind it. */
export function createWarehouseCopy(workspaceId: string, held: WarehouseHolder) {
  /** Each list whose copy was asked for. */
  const opened = new Map<ListName, Promise<void>>();
  /** The lists whose copy says that it is whole. */
  const storedWhole = new Set<ListName>();
  let changes = 0;
  let lastChange: Promise<unknown> = Promise.resolve();
  let lastStored: Promise<unknown> = Promise.resolve();

  const completeKey = (list: ListName) => snapshotKey(['warehouse-complete', workspaceId, list]);

  async function openList(list: ListName): Promise<void> {
    // Balances come first.
    if (list === 'events') await opened.get('assets');
    const { portions, replace } = held.lists[list];
    const isWhole = (await getSnapshot(completeKey(list))) !== null;
    const showSoFar = held.showSoFar();
    await readCachedPortions(workspaceId, list, (stored) => {
      // What this tab has written meanwhile is newer.
      replace(new Map([...stored].filter(([name]) => !portions.has(name))));
      if (list === 'events' && isWhole) showSoFar([list], [...stored.keys()].at(-1)!);
    });
    if (isWhole) {
      held.whole.add(list);
      storedWhole.add(list);
    }
    held.show([list]);
  }

  async function storeNow(batches: readonly Batch[], nowWhole: ListName[], reader: string | null): Promise<void> {
    await lastChange;
    // What arrives after the sign-out is not kept.
    if (reader !== (await queueOwner())) throw new Error('Войдите, чтобы сохранить изменения.');
    for (const { list, names } of batches) {
      const { portions } = held.lists[list];
      await storePortions(workspaceId, list, new Map(names.map((name) => [name, portions.get(name) ?? { rows: [] }])));
    }
    for (const list of nowWhole) {
      await putSnapshot(completeKey(list), true);
      storedWhole.add(list);
    }
  }

  return {
    /** Reads the copy, once. Says whether it is a whole warehouse and not just the rows written here. */
    async open(wanted: readonly ListName[]): Promise<boolean> {
      for (const list of wanted) if (!opened.has(list)) opened.set(list, openList(list));
      await Promise.all(wanted.map((list) => opened.get(list)));
      // A copy of before has no deleted items, and is whole all the same.
      return wanted.every((list) => list === 'deletedItems' || held.whole.has(list));
    },

    /** Keeps what the screens have by then. None of them waits for it. */
    store(batches: readonly Batch[], reader: string | null): void {
      // Later ones may still miss their last rows on the device.
      const nowWhole = [...held.whole].filter((list) => !storedWhole.has(list));
      lastStored = lastStored.then(() => storeNow(batches, nowWhole, reader));
      lastStored.catch(() => undefined);
    },
    stored: () => lastStored,

    /** Takes over what was written on this device, in this tab or another. */
    follow(change: Promise<ChangedPortions>): Promise<void> {
      changes += 1;
      const followed = change.then((changed) => {
        for (const list of opened.keys()) held.lists[list].replace(changed[list]);
        held.show([...opened.keys()]);
      });
      lastChange = followed.catch(() => undefined);
      return followed;
    },
    /** How often something was written here. */
    changes: () => changes,
  };
}
