import { type DBSchema, deleteDB, type IDBPDatabase, openDB } from 'idb';

export const SNAPSHOT_DB_NAME = 'doroz-offline-v1';
const SNAPSHOT_DB_VERSION = 1;
export const SNAPSHOT_STORE = 'snapshots';

/** What a screen last loaded, kept for a start without a network. */
export interface OfflineSnapshot<Data = unknown> {
  key: string;
  data: Data;
  /** When it was written, in milliseconds. */
  at: number;
}

interface SnapshotDatabase extends DBSchema {
  snapshots: { key: string; value: OfflineSnapshot };
}

export function openSnapshotDatabase(): Promise<IDBPDatabase<SnapshotDatabase>> {
  if (typeof indexedDB === 'undefined') return Promise.reject(new Error('indexedDB unavailable'));
  return openDB<SnapshotDatabase>(SNAPSHOT_DB_NAME, SNAPSHOT_DB_VERSION, {
    upgrade(database) {
      if (!database.objectStoreNames.contains(SNAPSHOT_STORE)) {
        database.createObjectStore(SNAPSHOT_STORE, { keyPath: 'key' });
      }
    },
  });
}

/** The parts joined by ":"; an empty part is written "_". */
export const snapshotKey = (parts: readonly unknown[]): string => parts.map((part) => String(part || '_')).join(':');

/** Never fails: what can't be written is simply missing later. */
export async function putSnapshot(key: string, data: unknown): Promise<void> {
  try {
    const database = await openSnapshotDatabase();
    try {
      await database.put(SNAPSHOT_STORE, { key, data, at: Date.now() });
    } finally {
      database.close();
    }
  } catch {
    // The snapshots are a cache: the next load writes again.
  }
}

/** The record of a key; null when there is none or it can't be read. */
export async function getSnapshot<Data = unknown>(key: string): Promise<OfflineSnapshot<Data> | null> {
  try {
    const database = await openSnapshotDatabase();
    try {
      return ((await database.get(SNAPSHOT_STORE, key)) as OfflineSnapshot<Data> | undefined) ?? null;
    } finally {
      database.close();
    }
  } catch {
    return null;
  }
}

/** Never fails. */
export async function deleteSnapshot(key: string): Promise<void> {
  try {
    const database = await openSnapshotDatabase();
    try {
      await database.delete(SNAPSHOT_STORE, key);
    } finally {
      database.close();
    }
  } catch {
    // It goes with the whole cache.
  }
}

/** Removes the records whose keys hold one of the ids. Never fails. */
export async function deleteSnapshotsAbout(ids: readonly string[]): Promise<void> {
  try {
    const database = await openSnapshotDatabase();
    try {
      const { store, done } = database.transaction(SNAPSHOT_STORE, 'readwrite');
      for (const key of await store.getAllKeys()) if (ids.some((id) => key.includes(id))) void store.delete(key);
      await done;
    } finally {
      database.close();
    }
  } catch {
    // It goes with the whole cache.
  }
}

/** Empties the whole cache. A deletion that waits for another tab to close its connection counts as done. */
export async function deleteSnapshotDatabase(): Promise<void> {
  if (typeof indexedDB === 'undefined') return;
  try {
    await new Promise<void>((done, fail) => {
      deleteDB(SNAPSHOT_DB_NAME, { blocked: () => done() }).then(done, fail);
    });
  } catch {
    // Nothing of it can be read either.
  }
}
