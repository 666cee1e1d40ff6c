import { onSignOut } from '../auth/signOutSteps.ts';
import { createListeners } from '../events/createListeners.ts';
import type { WindowEvents } from '../events/windowEvents.ts';
import { queueOwner } from '../offline/queueStore.ts';
import { getSnapshot, putSnapshot, snapshotKey } from '../offline/snapshots.ts';
import { moscowDayStart } from '../time/moscowDays.ts';
import { createPortionedList } from './portionedList.ts';
import type { ListName } from './portions.ts';
import { findStalePortions, readPortions, readVersions } from './readPortions.ts';
import {
  type ChangedPortions,
  readCachedPortions,
  readWritten,
  storePortions,
  watchWarehouseCache,
} from './warehouseCache.ts';
import type { WarehouseSnapshot } from './warehouseTypes.ts';

export interface WarehouseScope {
  /** Also the movements. They are many: ask for them only where they are shown or added up. */
  movements?: boolean;
}

/** What an owner holds at the moment. */
export interface HeldWarehouse extends WarehouseSnapshot {
  /** All items and sections are here; no sum of fewer would be right. */
  hasStock: boolean;
  /** The newest UTC day whose movements may be missing; empty when all are here. */
  missingDay: string;
}

const NO_DAY_READ = '9999-12-31';
export const NOTHING_HELD: HeldWarehouse = {
  assets: [],
  sections: [],
  events: [],
  hasStock: false,
  missingDay: NO_DAY_READ,
};

/** Whether all movements since the beginning of a Moscow day are here; without a day, all there ever were. */
export const hasMovementsSince = ({ missingDay }: Pick<HeldWarehouse, 'missingDay'>, day: string): boolean =>
  !missingDay || (day !== '' && moscowDayStart(day).toISOString().slice(0, 10) > missingDay);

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

/** Shows what another tab of this device has written. */
export async function followOtherTab({ workspaceId, written }: WindowEvents['doroz-warehouse-cache']): Promise<void> {
  if (written) await owners.get(workspaceId)?.follow(readWritten(workspaceId, written));
}

const listsOf = ({ movements }: WarehouseScope): ListName[] =>
  movements ? ['sections', 'assets', 'events'] : ['sections', 'assets'];

/** So many answers are on their way while one is taken in: on a phone most of the time would otherwise pass in waiting. */
const ASKED_AHEAD = 3;

interface Batch {
  list: ListName;
  /** Of portions that one request reads. */
  names: string[];
}

function createOwner(workspaceId: string) {
  const lists = {
    sections: createPortionedList('sections'),
    assets: createPortionedList('assets'),
    events: createPortionedList('events'),
  };
  const listeners = createListeners();
  /** Each list whose copy was asked for. */
  const opened = new Map<ListName, Promise<void>>();
  /** The lists of which the server has ever given everything, and those of them whose copy says so. */
  const whole = new Set<ListName>();
  const storedWhole = new Set<ListName>();
  let missingDay = NO_DAY_READ;
  let shown = NOTHING_HELD;
  let daysShown = 0;
  let ownChanges = 0;
  let lastOwnChange: Promise<unknown> = Promise.resolve();
  let lastStored: Promise<unknown> = Promise.resolve();
  let lastRefresh: Promise<unknown> = Promise.resolve();
  let nextRefresh: { scope: WarehouseScope; done: Promise<unknown> } | null = null;

  const completeKey = (list: ListName) => snapshotKey(['warehouse-complete', workspaceId, list]);

  function publish(names: readonly ListName[]): void {
    const changed = names.filter((list) => lists[list].rows() !== shown[list]);
    const hasStock = whole.has('sections') && whole.has('assets');
    if (changed.length === 0 && shown.hasStock === hasStock && shown.missingDay === missingDay) return;
    const rows = Object.fromEntries(changed.map((list) => [list, lists[list].rows()]));
    shown = { ...shown, ...rows, hasStock, missingDay };
    listeners.tell();
  }

  /** Shows movements while older ones still come, but not every few: whoever adds them up begins anew each time. */
  function publishSoFar(names: readonly ListName[]): void {
    const days = lists.events.portions.size;
    if (shown.hasStock && days < 2 * daysShown) return;
    daysShown = days;
    publish(names);
  }

  async function openList(list: ListName): Promise<void> {
    // Balances come first.
    if (list === 'events') await opened.get('assets');
    const { portions, replace } = lists[list];
    const isWhole = (await getSnapshot(completeKey(list))) !== null;
    await readCachedPortions(workspaceId, list, (stored) => {
      // What this tab has written meanwhile is newer.
      replace(new Map([...stored].filter(([name]) => !portions.has(name))));
      if (list !== 'events' || !isWhole) return;
      missingDay = [...stored.keys()].at(-1)!;
      publishSoFar([list]);
    });
    if (isWhole) {
      whole.add(list);
      storedWhole.add(list);
    }
    if (whole.has('events')) missingDay = '';
    publish([list]);
  }

  /** Reads the device's copy, once. Says whether it is a whole warehouse and not just the rows written here. */
  async function open(scope: WarehouseScope): Promise<boolean> {
    for (const list of listsOf(scope)) if (!opened.has(list)) opened.set(list, openList(list));
    await Promise.all(listsOf(scope).map((list) => opened.get(list)));
    return listsOf(scope).every((list) => whole.has(list));
  }

  function ask({ list, names }: Batch) {
    const portions = readPortions(workspaceId, list, names);
    // Heard of when its turn comes, if it still does.
    portions.catch(() => undefined);
    return { portions, changesBefore: ownChanges };
  }

  async function take(batch: Batch, asked: ReturnType<typeof ask>): Promise<void> {
    const portions = await asked.portions;
    // An answer from before the user's last change would undo it on the screen.
    if (asked.changesBefore !== ownChanges) return take(batch, ask(batch));
    lists[batch.list].replace(portions);
  }

  /** Keeps on the device what the screens have by then. No screen waits for it. */
  function store(batches: readonly Batch[], reader: string | null): void {
    // Later ones may still miss their last rows on the device.
    const nowWhole = [...whole].filter((list) => !storedWhole.has(list));
    lastStored = lastStored.then(() => storeNow(batches, nowWhole, reader));
    lastStored.catch(() => undefined);
  }

  async function storeNow(batches: readonly Batch[], nowWhole: ListName[], reader: string | null): Promise<void> {
    await lastOwnChange;
    // What arrives after the sign-out is not kept.
    if (reader !== (await queueOwner())) throw new Error('Войдите, чтобы сохранить изменения.');
    for (const { list, names } of batches) {
      const { portions } = lists[list];
      await storePortions(workspaceId, list, new Map(names.map((name) => [name, portions.get(name) ?? { rows: [] }])));
    }
    for (const list of nowWhole) {
      await putSnapshot(completeKey(list), true);
      storedWhole.add(list);
    }
  }

  async function findStale(scope: WarehouseScope): Promise<Batch[]> {
    const [versions] = await Promise.all([readVersions(workspaceId, Boolean(scope.movements)), open(scope)]);
    const ofList = async (list: ListName) =>
      (await findStalePortions(workspaceId, list, lists[list].portions, versions)).map((names) => ({ list, names }));
    return (await Promise.all(listsOf(scope).map(ofList))).flat();
  }

  async function readChanges(scope: WarehouseScope): Promise<'done' | 'interrupted'> {
    const reader = await queueOwner();
    const wanted = listsOf(scope);
    const batches = await findStale(scope);
    daysShown = 0;
    const unstored: Batch[] = [];
    const asked = batches.slice(0, ASKED_AHEAD).map(ask);
    for (const [index, batch] of batches.entries()) {
      const next = batches[index + 1];
      await take(batch, asked.shift()!);
      asked.push(...batches.slice(index + ASKED_AHEAD, index + ASKED_AHEAD + 1).map(ask));
      unstored.push(batch);
      // The first look at the stock doesn't wait until its copy is written.
      if (next?.list !== 'events') continue;

      for (const list of ['sections', 'assets'] as const) whole.add(list);
      if (!whole.has('events')) {
        missingDay = next.names[0]!;
        publishSoFar(wanted);
      }
      // Nothing is read faster than the device can keep it.
      await lastStored;
      store(unstored.splice(0), reader);
      if (batch.list === 'events' && nextRefresh) return 'interrupted';
    }
    for (const list of wanted) whole.add(list);
    if (whole.has('events')) missingDay = '';
    // Together, so that a balance never stands beside movements of another moment.
    publish(wanted);
    store(unstored, reader);
    return 'done';
  }

  /** Nobody waits for years of movements that they didn't ask for. What has been read by then is not read again. */
  async function goOn(scope: WarehouseScope): Promise<unknown> {
    const next = nextRefresh;
    if (next?.scope.movements) return next.done;
    await next?.done.catch(() => undefined);
    return refresh(scope);
  }

  /** Reads what has changed on the server. Who asks during a read gets the next one, which all of them share. */
  function refresh(scope: WarehouseScope): Promise<unknown> {
    if (nextRefresh) {
      nextRefresh.scope.movements ||= scope.movements;
      return nextRefresh.done;
    }
    const wanted = { ...scope };
    const turn = lastRefresh.then(() => {
      nextRefresh = null;
      return readChanges(wanted);
    });
    const done = turn.then((end) => (end === 'interrupted' ? goOn(wanted) : lastStored));
    nextRefresh = { scope: wanted, done };
    lastRefresh = turn.catch(() => undefined);
    return done;
  }

  return {
    open,
    refresh,
    current: (): HeldWarehouse => shown,
    subscribe: listeners.subscribe,

    follow(change: Promise<ChangedPortions>): Promise<void> {
      ownChanges += 1;
      const followed = change.then((changed) => {
        for (const list of opened.keys()) lists[list].replace(changed[list]);
        publish([...opened.keys()]);
      });
      lastOwnChange = followed.catch(() => undefined);
      return followed;
    },
  };
}
