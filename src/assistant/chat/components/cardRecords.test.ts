/*
 * Checks the shared reader behind the result cards against a simulated device with an offline
 * queue. The first test counts server reads to show that simultaneous questions are joined, and
 * the second cuts the network to show that stored and queued tasks still reach the cards.
 */
import { expect, test, vi } from 'vitest';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { offlineScene } from '../../../core/testing/offlineDevice.ts';

const scene = offlineScene();

test('The cards of a thread share one read; one whose movement still waits on the device is not looked for', async () => {
  const { warehouse } = scene.tab;
  scene.device.isOnline = false;
  // Created while offline, so its insert sits in the queue. That is what keeps its id out of the
  // server read below.
  const waiting = await warehouse.offlineCreateAsset(scene.workspaceId, { name: 'Болт', quantity: 10 });
  scene.device.isOnline = true;

  const { readTogether } = await import('./cardRecords.ts');
  // Plays a server that has every row but 'gone', which it simply omits from the answer.
  const readRows = vi.fn(async (ids: string[]) => ids.filter((id) => id !== 'gone').map((id) => ({ id })));
  const read = readTogether({ readRows, readOnDevice: async () => [] });
  // All four ask before the reader starts its read. 'a' is asked twice and fetched once, and the
  // omitted row comes back as null, not as unknown.
  expect(await Promise.all(['a', 'gone', waiting.id, 'a'].map((id) => read(id)))).toEqual([
    { row: { id: 'a' } },
    { row: null },
    { isQueued: true, refusal: '' },
    { row: { id: 'a' } },
  ]);
  expect(readRows.mock.calls).toEqual([[['a', 'gone']]]);
  // A later question opens a new read: answers are shared among those who ask together, not
  // cached.
  await read('b');
  expect(readRows).toHaveBeenCalledTimes(2);
});

test('Without a network a card has the task as the device knows it', async () => {
  const { createWorkRecord, updateWorkRecord } = await import('../../../core/tasks/workItems/workRecords.ts');
  const { findTasksOnDevice, writeStoredTasks } = await import('../../../core/tasks/tasksOnDevice.ts');
  const { readTogether } = await import('./cardRecords.ts');
  const { workspaceId } = scene;
  const create = (title: string) => createWorkRecord('tasks', workspaceId, { title, due_date: '2027-03-05' });

  const sent = await create('Проверить весы');
  const { data } = await scene.tab.supabase.from('tasks').select().returns<Task[]>().throwOnError();
  // Stores the sent task on the device; without this copy it could not be found once the network
  // is gone.
  await writeStoredTasks(workspaceId, false, { tasks: data, assignments: new Map() }, null);
  scene.device.isOnline = false;
  const unsent = await create('Помыть весы');

  const read = readTogether({
    // The kind of error a browser's fetch gives without a network, which sends the reader to the
    // device.
    readRows: () => Promise.reject(new TypeError('Failed to fetch')),
    readOnDevice: async (...asked) => [...(await findTasksOnDevice(...asked)).tasks],
  });
  const dues = async () => {
    const records = await Promise.all([sent, unsent].map(({ id }) => read(id, workspaceId)));
    return records.map(({ row, isQueued = false }) => [row?.due_date?.slice(0, 10), isQueued]);
  };
  expect(await dues()).toEqual([
    ['2027-03-05', false],
    ['2027-03-05', true],
  ]);
  // The edit is still unsent too, so the new date can only come from the device.
  await updateWorkRecord('tasks', workspaceId, unsent.id, { due_date: '2027-03-07' });
  expect(await dues()).toEqual([
    ['2027-03-05', false],
    ['2027-03-07', true],
  ]);
});
