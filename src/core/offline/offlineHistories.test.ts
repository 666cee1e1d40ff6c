/*
 * Runs random histories of offline work against a test server and compares the outcome with a
 * simple model kept beside it. A generated list of steps goes to `live`, which plays them through
 * the tabs or, for the other person, straight in the database, and notes in `Expected` what ought
 * to follow. Once the network is back and the queue is empty, `compare` holds the server's rows
 * against those notes. The server, device, workspace and opened tabs are shared by all runs, so
 * each run makes its own items and has to leave nothing waiting.
 */
import fc from 'fast-check';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { startTestServer, type TestServer } from '../../../server/testing/testServer.ts';
import { createOfflineDevice, type RequestFate } from '../testing/offlineDevice.ts';
import type { Asset } from '../warehouse/warehouseTypes.ts';

/**
 * Generated histories of a person with two tabs and a bad network, beside somebody else who changes the same items.
 * In the end every movement has moved the stock once, the last edit of a field holds, and an edit by one of the two
 * that the other had not seen is never overwritten without a word.
 */
const HISTORIES = 200;
const ITEMS = 2;
const START = 1000;

type Step =
  | { do: 'network'; isOnline: boolean }
  | { do: 'move' | 'edit' | 'others edit' | 'others move'; item: number; tab: number }
  | { do: 'create' | 'reload' | 'look'; tab: number }
  /** The other person changes an item just before one of the requests. */
  | { do: 'send'; tabs: number[]; fates: RequestFate[]; othersEdit: { item: number; before: number } | null };

/**
 * `fc.nat` includes its upper bound, so this gives 0 or 1, the two items that every history starts
 * with. Items added by a `create` step are not moved or edited later, but they are compared at the
 * end.
 */
const item = fc.nat(ITEMS - 1);
const tab = fc.nat(1);
/**
 * Five of the nine choices are `answered`, so a little more than half of the listed requests go
 * well and a history can make progress between its failures.
 */
const fate = fc.constantFrom<RequestFate>(
  ...Array<RequestFate>(5).fill('answered'),
  'not sent',
  'answer lost',
  'gateway answers',
  'sent twice',
);
const step: fc.Arbitrary<Step> = fc.oneof(
  { weight: 3, arbitrary: fc.record({ do: fc.constant('network'), isOnline: fc.boolean() }) },
  { weight: 8, arbitrary: fc.record({ do: fc.constantFrom('move', 'edit'), item, tab }) },
  { weight: 2, arbitrary: fc.record({ do: fc.constantFrom('others edit', 'others move'), item, tab }) },
  { weight: 2, arbitrary: fc.record({ do: fc.constantFrom('create', 'reload', 'look'), tab }) },
  {
    weight: 3,
    arbitrary: fc.record({
      do: fc.constant('send'),
      tabs: fc.constantFrom([0], [1], [0, 1]),
      fates: fc.array(fate, { maxLength: 12 }),
      othersEdit: fc.option(fc.record({ item, before: fc.nat(12) })),
    }),
  },
) as fc.Arbitrary<Step>;

let server: TestServer;
let device: Awaited<ReturnType<typeof createOfflineDevice>>;
let workspaceId: string;
const spareTabs: Awaited<ReturnType<typeof device.openTab>>[] = [];

beforeAll(async () => {
  server = await startTestServer();
  device = await createOfflineDevice(server);
  ({ workspaceId } = await device.signIn());
  for (let count = 0; count < 5; count += 1) spareTabs.push(await device.openTab());
});
afterAll(async () => {
  vi.unstubAllGlobals();
  await server.close();
});

/** An item as it should end up. */
interface Expected {
  id: string;
  quantity: number;
  /** The names it was given: by whom, and how many of the other person's edits the writer had seen. */
  names: { name: string; isOwn: boolean; othersSeen: number }[];
  othersEdits: number;
  othersSeen: number;
  isTouchedByOthers: boolean;
}

async function live(steps: Step[]): Promise<void> {
  device.isOnline = true;
  device.fates = [];
  device.conflicts = [];
  const tabs = [spareTabs[0], spareTabs[1]];
  const expected: Expected[] = [];
  let count = 0;

  const create = async (by: number) => {
    const { id } = await tabs[by].warehouse.offlineCreateAsset(workspaceId, { name: 'Начало', quantity: START });
    const names = [{ name: 'Начало', isOwn: true, othersSeen: 0 }];
    expected.push({ id, quantity: START, names, othersEdits: 0, othersSeen: 0, isTouchedByOthers: false });
  };
  for (let index = 0; index < ITEMS; index += 1) await create(0);

  for (const step of steps) {
    // The number of the step makes the names of an item unique within a history, so `compare` can
    // tell who wrote the one that won. It is also the amount moved: as the amounts differ, one
    // movement lost and another doubled don't cancel out.
    count += 1;
    if (step.do === 'network') device.isOnline = step.isOnline;
    if (step.do === 'create') await create(step.tab);
    if (step.do === 'reload') {
      // With tabs a to e this takes c from index 2, puts it at the end and uses it; the next
      // reload takes d. The first two keep their places, as every history starts with them.
      spareTabs.push(spareTabs.splice(2, 1)[0]);
      tabs[step.tab] = spareTabs[spareTabs.length - 1];
    }
    if (step.do === 'look' && device.isOnline) {
      const ids = expected.map(({ id }) => id);
      const { data } = await tabs[step.tab].supabase.from('assets').select('*').in('id', ids).returns<Asset[]>();
      await tabs[step.tab].warehouse.seedCanonicalWarehouse(workspaceId, { assets: data ?? [] });
      for (const seen of expected) if (data?.some(({ id }) => id === seen.id)) seen.othersSeen = seen.othersEdits;
    }
    if (step.do === 'send') {
      const { othersEdit } = step;
      let requests = 0;
      device.fates = [...step.fates];
      // Counts the requests of all flushing tabs together: with `before` at 2 the rename lands
      // ahead of the third one. If there are fewer requests, it doesn't happen and the model stays
      // as it was.
      device.beforeRequest = async () => {
        if (othersEdit && requests++ === othersEdit.before)
          await editByOther(expected[othersEdit.item], `Между ${count}`);
      };
      await Promise.all(step.tabs.map((index) => tabs[index].flush(workspaceId)));
      device.beforeRequest = async () => {};
      device.fates = [];
    }
    if (!('item' in step)) continue;

    const target = expected[step.item];
    const { warehouse } = tabs[step.tab];
    const name = `Имя ${count}`;
    if (step.do === 'move') {
      const movement = {
        asset_id: target.id,
        event_type: 'received',
        quantity_change: count,
        target_location: 'Склад',
      };
      const { offline } = await warehouse.offlineCreateInventoryEvent(workspaceId, movement);
      target.quantity += count;
      // A movement that went straight through counts as a look at the item, so the next edit is
      // taken to know the other person's names. One that was queued tells the device nothing new.
      if (!offline) target.othersSeen = target.othersEdits;
    } else if (step.do === 'edit') {
      const { offline } = await warehouse.offlineUpdateAsset(workspaceId, target.id, { name });
      // Written straight to the server, an edit is the latest word.
      if (!offline) target.othersSeen = target.othersEdits;
      target.names.push({ name, isOwn: true, othersSeen: target.othersSeen });
    } else if (step.do === 'others edit') {
      await editByOther(target, name);
    } else if (await changeByOther('quantity = quantity + $2::numeric', target.id, count)) {
      // Somebody else's movement changes the balance but no name, so `othersEdits` stays. The item
      // still counts as touched, and `compare` no longer demands that nothing was reported.
      target.quantity += count;
      target.isTouchedByOthers = true;
    }
  }

  device.isOnline = true;
  for (let run = 0; run < 5 && (await tabs[0].queue.countPendingMutations(workspaceId)) > 0; run += 1) {
    await tabs[0].flush(workspaceId);
  }
  expect(await tabs[0].queue.readLiveMutations(workspaceId)).toEqual([]);
  for (const target of expected) await compare(target);
}

async function editByOther(target: Expected, name: string): Promise<void> {
  if (!(await changeByOther('name = $2', target.id, name))) return;
  target.othersEdits += 1;
  target.isTouchedByOthers = true;
  target.names.push({ name, isOwn: false, othersSeen: 0 });
}

async function changeByOther(change: string, id: string, value: unknown): Promise<boolean> {
  const statement = `update public.assets set ${change}, updated_at = clock_timestamp() where id = $1 returning id`;
  return (await server.database.query(statement, [id, value])).rows.length > 0;
}

async function compare({ id, quantity, names, othersEdits, isTouchedByOthers }: Expected): Promise<void> {
  const { rows } = await server.database.query<Asset>('select name, quantity from public.assets where id = $1', [id]);
  expect(Number(rows[0].quantity)).toBe(quantity);

  const reported = device.conflicts.filter(({ rowId }) => rowId === id).length;
  const winner = names.find(({ name }) => name === rows[0].name);
  // An item that nobody else touched must bear its last name, without any report. Otherwise, if an
  // own name won, its writer must have seen every edit of the other person: own name 3 written at
  // `othersSeen` 0, with `othersEdits` at 1 in the end, means that a foreign name was overwritten
  // unseen, and fails. If no own name won, it must be the latest foreign one.
  if (!isTouchedByOthers) {
    expect({ name: rows[0].name, reported }).toEqual({ name: names[names.length - 1].name, reported: 0 });
  } else if (winner?.isOwn) {
    expect(winner.othersSeen).toBe(othersEdits);
  } else {
    expect(winner).toEqual(names.filter(({ isOwn }) => !isOwn).pop());
  }
}

/**
 * An item is renamed elsewhere while an older movement of it is on its way; the next edit must not hide the new name.
 */
const renamedUnderMovement: Step[] = [
  { do: 'network', isOnline: false },
  { do: 'move', item: 0, tab: 0 },
  { do: 'network', isOnline: true },
  { do: 'move', item: 0, tab: 0 },
  { do: 'send', tabs: [0], fates: [], othersEdit: { item: 0, before: 2 } },
  { do: 'network', isOnline: false },
  { do: 'edit', item: 0, tab: 0 },
];

/** The answer to an older movement is lost; the person's next edit of the item is still no change by somebody else. */
const lostOlderMovement: Step[] = [
  { do: 'network', isOnline: false },
  { do: 'move', item: 0, tab: 0 },
  { do: 'network', isOnline: true },
  { do: 'move', item: 0, tab: 0 },
  { do: 'network', isOnline: false },
  { do: 'edit', item: 0, tab: 0 },
  { do: 'network', isOnline: true },
  { do: 'send', tabs: [0], fates: ['answered', 'answered', 'answer lost'], othersEdit: null },
];

test('Whatever the network does, every write arrives once and none is lost without a word', async () => {
  // The two fixed histories run before the random ones. With `endOnFailure` off, fast-check goes
  // on to shrink a failing history, so what it reports is usually far shorter than what it first
  // found.
  await fc.assert(fc.asyncProperty(fc.array(step, { minLength: 4, maxLength: 16 }), live), {
    numRuns: HISTORIES,
    endOnFailure: false,
    examples: [[renamedUnderMovement], [lostOlderMovement]],
  });
}, 300_000);
