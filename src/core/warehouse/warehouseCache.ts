import type { IDBPObjectStore } from 'idb';
import { emit } from '../events/windowEvents.ts';
import { nextTask } from '../live/pacedMap.ts';
import { type OfflineSnapshot, openSnapshotDatabase, SNAPSHOT_STORE, snapshotKey } from '../offline/snapshots.ts';
import { groupBy } from '../records/groupBy.ts';
import { lacksKind, withKinds } from './kindsOfOldCopies.ts';
import {
  forEachList,
  type ListName,
  newestFirst,
  type Portion,
  type Portions,
  portionOf,
  type WarehouseRows,
} from './portions.ts';
import type { Asset, WarehouseSnapshot } from './warehouseTypes.ts';

// The device's copy of a workspace's warehouse. Screens read it through `warehouseOwner.ts`.

const LISTS: readonly ListName[] = ['assets', 'sections', 'deletedItems', 'events'];

type SnapshotDatabase = Awaited<ReturnType<typeof openSnapshotDatabase>>;
type Store = IDBPObjectStore<
  { snapshots: { key: string; value: OfflineSnapshot } },
  ['snapshots'],
  'snapshots',
  'readwrite'
>;

const keyStart = (workspaceId: string, list: ListName): string =>
  `${snapshotKey(['warehouse-doc', workspaceId, list])}:`;

async function portionNames(
  readKeys: (range: IDBKeyRange) => Promise<string[]>,
  workspaceId: string,
  list: ListName,
): Promise<string[]> {
  const start = keyStart(workspaceId, list);
  const keys = await readKeys(IDBKeyRange.bound(start, `${start}\uffff`));
  // Days come newest first.
  return keys.map((key) => key.slice(start.length)).reverse();
}

const portionIn = <List extends ListName>(snapshot: OfflineSnapshot | undefined): Portion<WarehouseRows[List]> => ({
  rows: [],
  ...(snapshot?.data as Portion<WarehouseRows[List]> | undefined),
});

type SnapshotReader = (key: string) => Promise<OfflineSnapshot | undefined>;

const readPortion = async <List extends ListName>(get: SnapshotReader, workspaceId: string, list: List, name: string) =>
  completePortion<List>(get, workspaceId, await get(keyStart(workspaceId, list) + name));

async function completePortion<List extends ListName>(
  get: SnapshotReader,
  workspaceId: string,
  snapshot: OfflineSnapshot | undefined,
): Promise<Portion<WarehouseRows[List]>> {
  const portion = portionIn<List>(snapshot);
  if (!portion.rows.some(lacksKind)) return portion;
  const sections = await get(keyStart(workspaceId, 'sections') + portionOf('sections', { id: '' }));
  return { ...portion, rows: withKinds(portion.rows, portionIn<'sections'>(sections).rows) };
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
  const rows: WarehouseRows[List][] = [];
  await readCachedPortions(workspaceId, list, (portions) => {
    for (const portion of portions.values()) for (const row of portion.rows) rows.push(row);
  });
  return rows;
}

export const findCachedAsset = (workspaceId: string, id: string): Promise<Asset | undefined> =>
  withDatabase(async (database) => {
    const get: SnapshotReader = (key) => database.get(SNAPSHOT_STORE, key);
    const { rows } = await readPortion(get, workspaceId, 'assets', portionOf('assets', { id }));
    return rows.find((row) => row.id === id);
  });

const STEP_MS = 20;

/** Hands a list over in short steps, between which the page answers its user. */
export function readCachedPortions<List extends ListName>(
  workspaceId: string,
  list: List,
  take: (portions: Portions<WarehouseRows[List]>) => void,
): Promise<void> {
  return withDatabase(async (database) => {
    const names = await portionNames((range) => database.getAllKeys(SNAPSHOT_STORE, range), workspaceId, list);
    const get: SnapshotReader = (key) => database.get(SNAPSHOT_STORE, key);
    const start = keyStart(workspaceId, list);
    // Each read has its price, however small it is; how much one may hold depends on the device and on the company.
    let atOnce = 8;
    for (let at = 0; at < names.length; ) {
      const some = names.slice(at, at + atOnce);
      const stepBegan = performance.now();
      const range = IDBKeyRange.bound(start + some.at(-1), start + some[0]);
      const snapshots = (await database.getAll(SNAPSHOT_STORE, range)).reverse();
      const portions: Portions<WarehouseRows[List]> = new Map();
      for (const snapshot of snapshots) {
        portions.set(snapshot.key.slice(start.length), await completePortion<List>(get, workspaceId, snapshot));
      }
      take(portions);
      at += some.length;
      atOnce = performance.now() - stepBegan < STEP_MS ? atOnce * 2 : Math.max(1, atOnce >> 1);
      await nextTask();
    }
  });
}

/** A copy that can't be read or written costs no change: the next load from the network fills it again. */
async function withDatabase<Result>(work: (database: SnapshotDatabase) => Promise<Result>) {
  try {
    const database = await openSnapshotDatabase();
    try {
      return await work(database);
    } finally {
      database.close();
    }
  } catch {
    return undefined;
  }
}

/** The database lets one change of this device pass at a time, in whichever tab it begins, so none is lost. */
const inTransaction = (work: (store: Store) => Promise<unknown>) =>
  withDatabase((database) => {
    const transaction = database.transaction(SNAPSHOT_STORE, 'readwrite');
    return Promise.all([work(transaction.store), transaction.done]);
  });

const putPortion = (store: Store, key: string, portion: Portion): Promise<unknown> =>
  portion.rows.length > 0 ? store.put({ key, data: portion, at: Date.now() }) : store.delete(key);

/** Keeps portions as the server gave them. */
export const storePortions = (workspaceId: string, list: ListName, portions: Portions): Promise<unknown> =>
  inTransaction(async (store) => {
    // One by one: copying the rows of all of them in one step would be felt on a phone.
    for (const [name, portion] of portions) await putPortion(store, keyStart(workspaceId, list) + name, portion);
  });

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
}

export type ChangedPortions = Record<ListName, Portions>;
type CacheWatcher = (workspaceId: string, change: Promise<ChangedPortions>) => unknown;

let watcher: CacheWatcher | undefined;

/** For the owner of the warehouses: it hears of each change as it begins, and the change waits for it. */
export function watchWarehouseCache(listener: CacheWatcher): void {
  watcher = listener;
}

/** Changes the cached warehouse and tells the screens. */
export async function patchWarehouseCache(
  workspaceId: string,
  work: (cache: WarehouseCache) => Promise<void>,
): Promise<void> {
  const changed: ChangedPortions = forEachList(() => new Map());
  const change = inTransaction((store) => work(openCache(store, workspaceId, changed))).then(() => changed);
  await Promise.all([change, watcher?.(workspaceId, change)]);
  const written = forEachList((list) => [...changed[list].keys()]);
  emit('doroz-warehouse-cache', { workspaceId, written });
  emit('doroz-resources-cache', { workspaceId });
}

/** What another tab has written. */
export async function readWritten(workspaceId: string, written: Record<ListName, string[]>): Promise<ChangedPortions> {
  const changed: ChangedPortions = forEachList(() => new Map());
  await withDatabase(async (database) => {
    for (const list of LISTS) {
      // A tab of before doesn't know all lists.
      for (const name of written[list] ?? []) {
        changed[list].set(name, await readPortion((key) => database.get(SNAPSHOT_STORE, key), workspaceId, list, name));
      }
    }
  });
  return changed;
}

function openCache(store: Store, workspaceId: string, changed: ChangedPortions): WarehouseCache {
  const read = async <List extends ListName>(list: List, name: string) =>
    (await readPortion((key) => store.get(key), workspaceId, list, name)).rows;
  const write = (list: ListName, name: string, rows: Portion['rows']) => {
    if (list === 'events') rows.sort(newestFirst);
    changed[list].set(name, { rows });
    return putPortion(store, keyStart(workspaceId, list) + name, { rows });
  };

  /** A movement's day is not known from its id: the newest portions are looked through first. */
  const namesFor = async (list: ListName, id?: string): Promise<string[]> =>
    (list === 'assets' || list === 'deletedItems') && id
      ? [portionOf(list, { id })]
      : portionNames((range) => store.getAllKeys(range), workspaceId, list);

  return {
    async put(list, rows) {
      for (const [name, added] of groupBy(rows, (row) => portionOf(list, row))) {
        const known = new Map((await read(list, name)).map((row) => [row.id, row]));
        for (const row of added) known.set(row.id, { ...known.get(row.id), ...row });
        await write(list, name, [...known.values()]);
      }
    },

    async change(list, change, id) {
      for (const name of await namesFor(list, id)) {
        const rows = await read(list, name);
        const next = rows.map((row) => (id && row.id !== id ? row : change(row)));
        if (next.every((row, index) => row === rows[index])) continue;
        await write(
          list,
          name,
          next.filter((row) => row !== null),
        );
        if (id) return;
      }
    },
  };
}

/** Takes loaded rows into the cache: in place of a whole list, or among the rows that are known already. */
export const seedCanonicalWarehouse = (
  workspaceId: string,
  parts: Partial<WarehouseSnapshot>,
  mode: 'merge' | 'replace' = 'merge',
): Promise<void> =>
  patchWarehouseCache(workspaceId, async (cache) => {
    for (const list of LISTS) {
      const rows = parts[list];
      if (!rows) continue;
      if (mode === 'replace') await cache.change(list, () => null);
      await cache.put(list, rows as never);
    }
  });
