import { onSignOut } from '../auth/signOutSteps.ts';
import { createListeners } from '../events/createListeners.ts';
import { queueOwner } from '../offline/queueStore.ts';
import { getSnapshot, putSnapshot, snapshotKey } from '../offline/snapshots.ts';
import { createPortionedList } from './portionedList.ts';
import type { ListName } from './portions.ts';
import { findStalePortions, readPortions, readVersions } from './readPortions.ts';
import { type ChangedPortions, readCachedPortions, storePortions, watchWarehouseCache } from './warehouseCache.ts';
import type { WarehouseSnapshot } from './warehouseTypes.ts';

export interface WarehouseScope {
  /** Also the movements. They are many: ask for them only where they are shown or added up. */
  movements?: boolean;
}

const owners = new Map<string, WarehouseOwner>();

type WarehouseOwner = ReturnType<typeof createOwner>;

/** The one holder of a space's warehouse in this tab. */
export function warehouseOf(workspaceId: string): WarehouseOwner {
  const owner = owners.get(workspaceId) ?? createOwner(workspaceId);
  owners.set(workspaceId, owner);
  return owner;
}

onSignOut(() => owners.clear());
watchWarehouseCache((workspaceId, change) => owners.get(workspaceId)?.follow(change));

const listsOf = ({ movements }: WarehouseScope): ListName[] =>
  movements ? ['sections', 'assets', 'events'] : ['sections', 'assets'];

function createOwner(workspaceId: string) {
  const lists = {
    sections: createPortionedList('sections'),
    assets: createPortionedList('assets'),
    events: createPortionedList('events'),
  };
  const listeners = createListeners();
  /** For each list whose copy was asked for: whether the server has ever given all of it. */
  const opened = new Map<ListName, Promise<boolean>>();
  let shown: WarehouseSnapshot = { assets: [], sections: [], events: [] };
  let ownChanges = 0;
  let lastRefresh: Promise<unknown> = Promise.resolve();
  let nextRefresh: { scope: WarehouseScope; done: Promise<void> } | null = null;

  const completeKey = (list: ListName) => snapshotKey(['warehouse-complete', workspaceId, list]);

  function publish(names: readonly ListName[]): void {
    const changed = names.filter((list) => lists[list].rows() !== shown[list]);
    if (changed.length === 0) return;
    shown = { ...shown, ...Object.fromEntries(changed.map((list) => [list, lists[list].rows()])) };
    listeners.tell();
  }

  async function openList(list: ListName): Promise<boolean> {
    const { portions, replace } = lists[list];
    // What this tab has written meanwhile is newer.
    await readCachedPortions(workspaceId, list, (stored) =>
      replace(new Map([...stored].filter(([name]) => !portions.has(name)))),
    );
    publish([list]);
    return (await getSnapshot(completeKey(list))) !== null;
  }

  /** Reads the device's copy, once. Says whether it is a whole warehouse and not just the rows written here. */
  async function open(scope: WarehouseScope): Promise<boolean> {
    for (const list of listsOf(scope)) if (!opened.has(list)) opened.set(list, openList(list));
    return (await Promise.all(listsOf(scope).map((list) => opened.get(list)))).every(Boolean);
  }

  async function takeBatch(list: ListName, names: string[], reader: string | null): Promise<void> {
    for (;;) {
      const changesBefore = ownChanges;
      const portions = await readPortions(workspaceId, list, names);
      // What arrives after the sign-out is not kept on the device.
      if (reader !== (await queueOwner())) throw new Error('Войдите, чтобы сохранить изменения.');
      // An answer from before the user's last change would undo it on the screen.
      if (changesBefore !== ownChanges) continue;
      lists[list].replace(portions);
      await storePortions(workspaceId, list, portions);
      return;
    }
  }

  async function readChanges(scope: WarehouseScope): Promise<void> {
    const reader = await queueOwner();
    const [versions] = await Promise.all([readVersions(workspaceId, Boolean(scope.movements)), open(scope)]);
    for (const list of listsOf(scope)) {
      const batches = await findStalePortions(workspaceId, list, lists[list].portions, versions);
      for (const names of batches) await takeBatch(list, names, reader);
      if (await opened.get(list)) continue;
      opened.set(list, Promise.resolve(true));
      if (reader === (await queueOwner())) await putSnapshot(completeKey(list), true);
    }
    // Together, so that a balance never stands beside movements of another moment.
    publish(listsOf(scope));
  }

  return {
    open,
    current: (): WarehouseSnapshot => shown,
    subscribe: listeners.subscribe,

    /** Reads what has changed on the server. Who asks during a read gets the next one, which all of them share. */
    refresh(scope: WarehouseScope): Promise<void> {
      if (nextRefresh) {
        nextRefresh.scope.movements ||= scope.movements;
        return nextRefresh.done;
      }
      const wanted = { ...scope };
      const done = lastRefresh.then(() => {
        nextRefresh = null;
        return readChanges(wanted);
      });
      nextRefresh = { scope: wanted, done };
      lastRefresh = done.catch(() => undefined);
      return done;
    },

    async follow(change: Promise<ChangedPortions>): Promise<void> {
      ownChanges += 1;
      const changed = await change;
      for (const list of opened.keys()) lists[list].replace(changed[list]);
      publish([...opened.keys()]);
    },
  };
}
