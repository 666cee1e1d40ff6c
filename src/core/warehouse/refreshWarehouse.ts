import { queueOwner } from '../offline/queueStore.ts';
import type { WarehouseHolder } from './heldWarehouse.ts';
import type { ListName } from './portions.ts';
import { findStalePortions, readPortions, readVersions } from './readPortions.ts';
import type { Batch, WarehouseCopy } from './warehouseCopy.ts';

export interface WarehouseScope {
  /** Also the movements. They are many: ask for them only where they are shown or added up. */
  movements?: boolean;
}

export const listsOf = ({ movements }: WarehouseScope): ListName[] =>
  movements ? ['sections', 'assets', 'deletedItems', 'events'] : ['sections', 'assets'];

/** So many answers are on their way while one is taken in: on a phone most of the time would otherwise pass in waiting. */
const ASKED_AHEAD = 3;

/** Gives the function that reads into the holder what has changed on the server. */
export function createWarehouseRefresh(workspaceId: string, held: WarehouseHolder, copy: WarehouseCopy) {
  let last: Promise<unknown> = Promise.resolve();
  let next: { scope: WarehouseScope; done: Promise<unknown> } | null = null;

  function ask({ list, names }: Batch) {
    const portions = readPortions(workspaceId, list, names);
    // Heard of when its turn comes, if it still does.
    portions.catch(() => undefined);
    return { portions, changesBefore: copy.changes() };
  }

  async function take(batch: Batch, asked: ReturnType<typeof ask>): Promise<void> {
    const portions = await asked.portions;
    // An answer from before the user's last change would undo it on the screen.
    if (asked.changesBefore !== copy.changes()) return take(batch, ask(batch));
    held.lists[batch.list].replace(portions);
  }

  async function findStale(wanted: readonly ListName[]): Promise<Batch[]> {
    const [versions] = await Promise.all([readVersions(workspaceId, wanted.includes('events')), copy.open(wanted)]);
    const ofList = async (list: ListName) =>
      (await findStalePortions(workspaceId, list, held.lists[list].portions, versions)).map((names) => ({
        list,
        names,
      }));
    return (await Promise.all(wanted.map(ofList))).flat();
  }

  async function readChanges(wanted: readonly ListName[]): Promise<'done' | 'interrupted'> {
    const reader = await queueOwner();
    const batches = await findStale(wanted);
    const showSoFar = held.showSoFar();
    const unstored: Batch[] = [];
    const asked = batches.slice(0, ASKED_AHEAD).map(ask);
    for (const [index, batch] of batches.entries()) {
      const following = batches[index + 1];
      await take(batch, asked.shift()!);
      asked.push(...batches.slice(index + ASKED_AHEAD, index + ASKED_AHEAD + 1).map(ask));
      unstored.push(batch);
      // The first look at the stock doesn't wait until its copy is written.
      if (following?.list !== 'events') continue;

      for (const list of ['sections', 'assets'] as const) held.whole.add(list);
      if (!held.whole.has('events')) showSoFar(wanted, following.names[0]!);
      // Nothing is read faster than the device can keep it.
      await copy.stored();
      copy.store(unstored.splice(0), reader);
      if (batch.list === 'events' && next) return 'interrupted';
    }
    for (const list of wanted) held.whole.add(list);
    // Together, so that a balance never stands beside movements of another moment.
    held.show(wanted);
    copy.store(unstored, reader);
    return 'done';
  }

  /** Nobody waits for years of movements that they didn't ask for. What has been read by then is not read again. */
  async function goOn(scope: WarehouseScope): Promise<unknown> {
    const other = next;
    if (other?.scope.movements) return other.done;
    await other?.done.catch(() => undefined);
    return refresh(scope);
  }

  /** Who asks during a read gets the next one, which all of them share. */
  function refresh(scope: WarehouseScope): Promise<unknown> {
    if (next) {
      next.scope.movements ||= scope.movements;
      return next.done;
    }
    const shared = { ...scope };
    const turn = last.then(() => {
      next = null;
      return readChanges(listsOf(shared));
    });
    const done = turn.then((end) => (end === 'interrupted' ? goOn(shared) : copy.stored()));
    next = { scope: shared, done };
    last = turn.catch(() => undefined);
    return done;
  }

  return refresh;
}
