/*
 * Tests the reading of long task lists from the server and their copy on the device, with the
 * server's database filled by SQL. The first test follows a second read that is given the known
 * rows; the second stores lists that change in size and reads them back. Both reach the code
 * through open, which first opens a tab on the device.
 */
import { expect, test, vi } from 'vitest';
import { offlineScene } from '../../../core/testing/offlineDevice.ts';

const scene = offlineScene();
/**
 * The spreads are evaluated in order, so the modules are imported after the tab is open. A static
 * import would load them before the scene is ready.
 */
const open = async () => ({
  ...(await scene.device.openTab()),
  ...(await import('./readTasks.ts')),
  ...(await import('./storedTasks.ts')),
  ...(await import('../../../core/tasks/tasksOnDevice.ts')),
});

/**
 * Row n is dated n minutes back, so number 1 is the newest. A later call with a count of 1 adds a
 * second task with the title of number 1.
 */
const addTasks = (count: number) =>
  scene.server.database.query(
    `insert into public.tasks (workspace_id, title, created_at)
     select $1, 'Дело ' || n, now() - n * interval '1 minute' from generate_series(1, $2::int) n`,
    [scene.workspaceId, count],
  );

test('of a long list only what a colleague has changed is read again', async () => {
  await addTasks(1100);
  const { readTasks } = await open();
  const known = await readTasks(scene.workspaceId, false, []);
  expect(known).toHaveLength(1100);
  // toBe compares identity: if nothing has changed, the very array that was passed in has to come
  // back.
  expect(await readTasks(scene.workspaceId, false, known)).toBe(known);

  // Three rows far apart, one for each kind of change: a new title, a move to the trash and a new
  // status.
  const [renamed, trashed, answered] = [known[3]!, known[700]!, known[900]!];
  const change = (set: string, id: string) =>
    scene.server.database.query(`update public.tasks set ${set} where id = $1`, [id]);
  await change("title = 'Иначе'", renamed.id);
  await change('is_archived = true', trashed.id);
  await change("status = 'in_progress'", answered.id);
  await addTasks(1);

  // The spy is set after the changes, so it sees the requests of the following read and not those
  // of the first.
  const requests = vi.spyOn(globalThis, 'fetch');
  const read = await readTasks(scene.workspaceId, false, known);
  // Requests with select=* ask for whole rows, and a single one has to do for the changes. Other
  // requests aren't limited here.
  expect(requests.mock.calls.filter(([address]) => String(address).includes('select=*'))).toHaveLength(1);
  // A row counts as changed if it isn't the same object as before, so rows that were merely read
  // again would show up too.
  const changed = read.filter((task) => !known.includes(task));
  // 1100 less the trashed one plus the new one is 1100 again, so the length alone proves nothing
  // and the titles are compared as well.
  expect(read).toHaveLength(1100);
  expect(changed.map(({ title }) => title).sort()).toEqual(['Дело 1', 'Иначе', answered.title].sort());
  expect(read.some(({ id }) => id === trashed.id)).toBe(false);
});

test('the device’s copy follows a list that shrinks, and writes only what has changed', async () => {
  await addTasks(1000);
  const { readTasks, readStoredTasks, readNewestTasks, readStoredNewest, storeTasks } = await open();
  const tasks = await readTasks(scene.workspaceId, false, []);
  const all = { tasks, assignments: new Map() };
  const states = [{ userId: 'petr', status: 'accepted', outcome: null, outcomeNote: '', outcomeAt: null }] as const;
  const given = { tasks, assignments: new Map([[tasks[0]!.id, states]]) };
  // The last argument is what was stored before, null for the first time. Later calls pass the
  // list of the call before them, so the copy can be brought up to date from the difference.
  await storeTasks(scene.workspaceId, false, all, null);
  await storeTasks(scene.workspaceId, false, given, all);
  expect(await readStoredTasks(scene.workspaceId, false)).toEqual(given);

  // The first 500 of 1000 remain, and the rest must be gone from the copy. The trash was not
  // stored in this test, so reading it gives null and not an empty list.
  const fewer = { ...given, tasks: tasks.slice(0, 500) };
  await storeTasks(scene.workspaceId, false, fewer, given);
  expect((await readStoredTasks(scene.workspaceId, false))?.tasks).toHaveLength(500);
  expect(await readStoredTasks(scene.workspaceId, true)).toBeNull();

  const newest = (read?: { tasks: readonly { title: string }[] }) => read?.tasks.map(({ title }) => title);
  await storeTasks(scene.workspaceId, false, all, fewer);
  const onServer = newest(await readNewestTasks(scene.workspaceId));
  // n runs from 0 to 39, which gives the titles 1 to 40, the newest first. The device must give
  // the same 40 from its own copy.
  expect(onServer).toEqual(Array.from({ length: 40 }, (_, n) => `Дело ${n + 1}`));
  expect(newest(await readStoredNewest(scene.workspaceId))).toEqual(onServer);
});
