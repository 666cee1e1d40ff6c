import { type DBSchema, type IDBPDatabase, openDB } from 'idb';
import { readCachedSession } from '../auth/restoreSession.ts';
import { sessionUserId } from '../backend/session.ts';

export type MutationStatus = 'pending' | 'syncing' | 'done' | 'conflict' | 'error';

/** One write that waits for the network, or what became of it. */
export interface OfflineMutation {
  id: string;
  /** Rises with every entry of the device: the order of the replay. */
  createdAt: string;
  /** `pending`, `syncing` and `error` are still to be sent; `done` and `conflict` are final. */
  status: MutationStatus;
  /** Who wrote it. Nobody else on this device sends, counts or sees it. */
  userId: string;
  workspaceId: string;
  table: string;
  op: 'insert' | 'update' | 'delete';
  rowId?: string;
  payload: Record<string, unknown>;
  /** What the edit adds to the row's quantity, whatever others have made of that meanwhile. */
  addedQuantity?: number;
  /** When somebody has counted the row's quantity: what has moved since stays on top of it. */
  countedAt?: string;
  /** The `updated_at` of the row when the device last had it from the server. */
  baseUpdatedAt?: string | null;
  /** The row whose entry goes first. */
  dependsOnRowId?: string;
  /** Who gets a new task, set once the task exists. */
  taskAssigneeIds?: string[];
  error?: string;
  /** The `updated_at` of the row (for a movement: of its item) that this write met on the server … */
  stampBefore?: string;
  /** … and the one that it left there. */
  stampAfter?: string;
  /** The items of a corrected movement and its other half; that of a new one stands in its payload. */
  itemIds?: string[];
  /** The only one of them that earlier versions kept. */
  itemId?: string | null;
  /** What the movement leaves as it is of its item, until `stampAfter` is known. */
  itemBefore?: string;
  /** The same of each item whose balance the correction of a movement changes. */
  movedItems?: RowStamps[];
}

export interface RowStamps extends Pick<OfflineMutation, 'stampBefore' | 'stampAfter' | 'itemBefore'> {
  rowId: string;
}

const LIVE_STATUSES = ['pending', 'error', 'syncing'] as const;

export const isLiveMutation = ({ status }: OfflineMutation): boolean =>
  (LIVE_STATUSES as readonly MutationStatus[]).includes(status);

interface MutationDatabase extends DBSchema {
  mutations: { key: string; value: OfflineMutation; indexes: { byStatus: MutationStatus; byWs: string } };
}

function openMutationDatabase(): Promise<IDBPDatabase<MutationDatabase>> {
  if (typeof indexedDB === 'undefined') return Promise.reject(new Error('indexedDB unavailable'));
  return openDB<MutationDatabase>('doroz-offline-v2', 1, {
    upgrade(database) {
      if (database.objectStoreNames.contains('mutations')) return;
      const store = database.createObjectStore('mutations', { keyPath: 'id' });
      store.createIndex('byStatus', 'status');
      store.createIndex('byWs', 'workspaceId');
    },
  });
}

async function withDatabase<Result>(work: (database: IDBPDatabase<MutationDatabase>) => Promise<Result>) {
  const database = await openMutationDatabase();
  try {
    return await work(database);
  } finally {
    database.close();
  }
}

/** Whose writes this device takes now. It has to answer without a network, so the stored session counts. */
export const queueOwner = async (): Promise<string | null> => readCachedSession()?.user.id ?? (await sessionUserId());

export const addMutation = (entry: OfflineMutation): Promise<string> =>
  withDatabase((database) => database.add('mutations', entry));

export const getQueuedMutation = (id: string): Promise<OfflineMutation | null> =>
  withDatabase(async (database) => (await database.get('mutations', id)) ?? null);

/** Merges the fields into the stored entry; nothing happens when it is gone. */
export const updateQueuedMutation = (id: string, fields: Partial<OfflineMutation>): Promise<void> =>
  withDatabase(async (database) => {
    const transaction = database.transaction('mutations', 'readwrite');
    const entry = await transaction.store.get(id);
    if (entry) await transaction.store.put({ ...entry, ...fields });
    await transaction.done;
  });

/** The signed-in person's entries that still have to be sent, in no particular order. */
export async function readLiveMutations(workspaceId = ''): Promise<OfflineMutation[]> {
  const owner = await queueOwner();
  if (!owner) return [];
  const entries = await readMutations(LIVE_STATUSES);
  return entries.filter((entry) => entry.userId === owner && (!workspaceId || entry.workspaceId === workspaceId));
}

export const readMutations = (statuses: readonly MutationStatus[]): Promise<OfflineMutation[]> =>
  withDatabase(async (database) => {
    const { store } = database.transaction('mutations');
    const found = await Promise.all(statuses.map((status) => store.index('byStatus').getAll(status)));
    return found.flat();
  });

export const countPendingMutations = async (workspaceId: string): Promise<number> =>
  (await readLiveMutations(workspaceId)).length;
