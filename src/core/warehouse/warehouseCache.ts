import type { IDBPObjectStore } from 'idb';
import { nextTask } from '../live/pacedMap.ts';
import { type OfflineSnapshot, openSnapshotDatabase, SNAPSHOT_STORE, snapshotKey } from '../offline/snapshots.ts';
import { groupBy } from '../records/groupBy.ts';
import type { Asset, AssetSection, InventoryEvent, WarehouseSnapshot } from './warehouseTypes.ts';

/**
 * The device's copy of a workspace's warehouse. It can hold 100,000 movements, and copying all of them in and out of
 * the database would freeze the page. So each list lies in portions, and a change rewrites only the portion it is in.
 */
interface WarehouseRows {
  assets: Asset;
  sections: AssetSection;
  events: InventoryEvent;
}
type ListName = keyof WarehouseRows;
const LISTS: readonly ListName[] = ['assets', 'sections', 'events'];

/** Items by the first character of their random id, movements by their day. */
const PORTION_OF: { [List in ListName]: (row: WarehouseRows[List]) => string } = {
  assets: ({ id }) => id.slice(0, 1),
  sections: () => '',
  events: ({ created_at }) => String(created_at ?? '').slice(0, 10),
};

type SnapshotDatabase = Awaited<ReturnType<typeof openSnapshotDatabase>>;
type Store = IDBPObjectStore<
  { snapshots: { key: string; value: OfflineSnapshot } },
  ['snapshots'],
  'snapshots',
  'readwrite'
>;

const portionKey = (workspaceId: string, list: ListName, portion: string): string =>
  snapshotKey(['warehouse-doc', workspaceId, list, portion]);

function portionsOf(workspaceId: string, list: ListName): IDBKeyRange {
  const start = snapshotKey(['warehouse-doc', workspaceId, list, '']).slice(0, -1);
  return IDBKeyRange.bound(start, `${start}\uffff`);
}

/** Never fails: what can't be read is an empty list. */
export async function loadLocalWarehouse(workspaceId: string): Promise<WarehouseSnapshot> {
  const [assets, sections, events] = await Promise.all([
    loadCachedList(workspaceId, 'assets'),
    loadCachedList(workspaceId, 'sections'),
    loadCachedList(workspaceId, 'events'),
  ]);
  return { assets, sections, events };
}

/** One list of the copy; the newest movements first. */
export async function loadCachedList<List extends ListName>(workspaceId: string, list: List) {
  const rows = await readCache((database) => readList(database, workspaceId, list));
  return rows ?? [];
}

export const findCachedAsset = (workspaceId: string, id: string): Promise<Asset | undefined> =>
  readCache(async (database) => {
    const portion = await database.get(SNAPSHOT_STORE, portionKey(workspaceId, 'assets', id.slice(0, 1)));
    return rowsOf<'assets'>(portion).find((row) => row.id === id);
  });

async function readCache<Result>(read: (database: SnapshotDatabase) => Promise<Result>): Promise<Result | undefined> {
  try {
    const database = await openSnapshotDatabase();
    try {
      return await read(database);
    } finally {
      database.close();
    }
  } catch {
    // Without its copy the device shows an empty warehouse until the network answers.
    return undefined;
  }
}

const PORTIONS_AT_ONCE = 8;
const STEP_MS = 20;

/** Reads in short steps, between which the page answers its user. */
async function readList<List extends ListName>(database: SnapshotDatabase, workspaceId: string, list: List) {
  const keys = await database.getAllKeys(SNAPSHOT_STORE, portionsOf(workspaceId, list));
  // Days come newest first.
  keys.reverse();
  const portions: WarehouseRows[List][][] = [];
  let stepBegan = performance.now();
  for (let at = 0; at < keys.length; at += PORTIONS_AT_ONCE) {
    const reads = keys.slice(at, at + PORTIONS_AT_ONCE).map((key) => database.get(SNAPSHOT_STORE, key));
    for (const snapshot of await Promise.all(reads)) {
      const rows = rowsOf<List>(snapshot);
      portions.push(list === 'events' ? rows.sort(newestFirst) : rows);
    }
    if (performance.now() - stepBegan < STEP_MS) continue;
    await nextTask();
    stepBegan = performance.now();
  }
  return portions.flat() as WarehouseRows[List][];
}

const rowsOf = <List extends ListName>(snapshot: OfflineSnapshot | undefined): WarehouseRows[List][] =>
  (snapshot?.data as WarehouseRows[List][] | undefined) ?? [];

const newestFirst = (a: { created_at: string }, b: { created_at: string }): number =>
  a.created_at < b.created_at ? 1 : -1;

/** What a change of the cached warehouse can do. Inside it nothing but these calls may be awaited. */
export interface WarehouseCache {
  /** Adds rows, or gives the known ones their new values. */
  put<List extends ListName>(list: List, rows: readonly WarehouseRows[List][]): Promise<void>;
  /** Changes the rows for which the function gives something else; null removes one. */
  change<List extends ListName>(
    list: List,
    change: (row: WarehouseRows[List]) => WarehouseRows[List] | null,
    id?: string,
  ): Promise<void>;
  clear(list: ListName): Promise<void>;
}

/** Changes the cached warehouse and tells the screens. */
export async function patchWarehouseCache(
  workspaceId: string,
  work: (cache: WarehouseCache) => Promise<void>,
): Promise<void> {
  await writeCache(workspaceId, work);
  for (const event of ['doroz-warehouse-cache', 'doroz-resources-cache']) {
    window.dispatchEvent(new CustomEvent(event, { detail: { workspaceId } }));
  }
}

/**
 * The database lets one change of this device pass at a time, in whichever tab it begins, so none is lost. A cache that
 * can't be written leaves the change itself untouched.
 */
async function writeCache(workspaceId: string, work: (cache: WarehouseCache) => Promise<void>): Promise<void> {
  try {
    const database = await openSnapshotDatabase();
    try {
      const transaction = database.transaction(SNAPSHOT_STORE, 'readwrite');
      await Promise.all([work(openCache(transaction.store, workspaceId)), transaction.done]);
    } finally {
      database.close();
    }
  } catch {
    // The next load from the network fills it again.
  }
}

function openCache(store: Store, workspaceId: string): WarehouseCache {
  const write = (key: string, rows: unknown[]) => store.put({ key, data: rows, at: Date.now() });

  /** A movement's day is not known from its id: the newest portions are looked through first. */
  const keysFor = async (list: ListName, id?: string): Promise<string[]> => {
    if (list === 'assets' && id) return [portionKey(workspaceId, list, id.slice(0, 1))];
    return (await store.getAllKeys(portionsOf(workspaceId, list))).reverse();
  };

  return {
    async put(list, rows) {
      for (const [portion, added] of groupBy(rows, PORTION_OF[list])) {
        const key = portionKey(workspaceId, list, portion);
        const known = new Map(rowsOf<typeof list>(await store.get(key)).map((row) => [row.id, row]));
        for (const row of added) known.set(row.id, { ...known.get(row.id), ...row });
        await write(key, [...known.values()]);
      }
    },

    async change(list, change, id) {
      for (const key of await keysFor(list, id)) {
        const rows = rowsOf<typeof list>(await store.get(key));
        const changed = rows.map((row) => (id && row.id !== id ? row : change(row)));
        if (changed.every((row, index) => row === rows[index])) continue;
        await write(key, changed.filter(Boolean));
        if (id) return;
      }
    },

    async clear(list) {
      await store.delete(portionsOf(workspaceId, list));
    },
  };
}

/** Takes loaded rows into the cache: in place of a whole list, or among the rows that are known already. */
export const seedCanonicalWarehouse = (
  workspaceId: string,
  parts: Partial<WarehouseSnapshot>,
  mode: 'merge' | 'replace' = 'merge',
): Promise<void> => patchWarehouseCache(workspaceId, (cache) => putLists(cache, parts, mode));

/** Keeps a warehouse that was loaded whole, for the screens that load again whenever the cache is said to change. */
export const keepWarehouse = (workspaceId: string, warehouse: WarehouseSnapshot): Promise<void> =>
  writeCache(workspaceId, (cache) => putLists(cache, warehouse, 'replace'));

async function putLists(cache: WarehouseCache, parts: Partial<WarehouseSnapshot>, mode: 'merge' | 'replace') {
  for (const list of LISTS) {
    const rows = parts[list];
    if (!rows) continue;
    if (mode === 'replace') await cache.clear(list);
    await cache.put(list, rows as never);
  }
}
