/*
 * Tests that tasks survive a bad network, with random sequences of steps made by fast-check and
 * one fixed case of a refused assignee. A sequence switches the network, creates and renames tasks
 * and flushes the queue, while a list keeps what the server should hold in the end. Then the
 * network is restored, the queue is emptied and each task is compared with its row in the
 * database.
 */
import fc from 'fast-check';
import { beforeEach, expect, test } from 'vitest';
import { offlineScene, type RequestFate } from '../../testing/offlineDevice.ts';

const scene = offlineScene();
let teamId: string;
beforeEach(async () => {
  const { rows } = await scene.server.database.query<{ id: string }>(
    `insert into public.workspaces (owner_id, type, name) values ($1, 'team', 'Бригада') returning id`,
    [scene.userId],
  );
  teamId = rows[0].id;
});

/**
 * Gives the rows as a list, so a task that never arrived shows as an empty one.
 */
async function onServer(id: string) {
  const { rows } = await scene.server.database.query<{ title: string; people: number }>(
    `select title, (select count(*)::int from public.entity_assignees where entity_id = tasks.id) as people
     from public.tasks where id = $1`,
    [id],
  );
  return rows;
}

/**
 * 'answered' fills three of seven places, so about 3 in 7 of the drawn requests go well. Requests
 * beyond the list are answered too.
 */
const fates = fc.array(
  fc.constantFrom<RequestFate>(
    ...Array<RequestFate>(3).fill('answered'),
    'not sent',
    'answer lost',
    'gateway answers',
    'sent twice',
  ),
  { maxLength: 8 },
);
/**
 * `task` is an index from 0 to 3 into the tasks made so far; a rename that points past them
 * changes nothing.
 */
const step = fc.oneof(
  fc.record({ do: fc.constant('network' as const), isOnline: fc.boolean() }),
  fc.record({ do: fc.constant('create' as const), isAssigned: fc.boolean(), fates }),
  fc.record({ do: fc.constant('rename' as const), task: fc.nat(3), fates }),
  fc.record({ do: fc.constant('send' as const), fates }),
);
type Step = typeof step extends fc.Arbitrary<infer Value> ? Value : never;

test('Whatever the network does, each task arrives once, with its people and its last title', async () => {
  // No reset lies between the opening of `scene.tab` and this import, so both use the same queue
  // module.
  const { createWorkRecord, updateWorkRecord } = await import('./workRecords.ts');
  const { device, tab, userId } = scene;

  async function live(steps: Step[]): Promise<void> {
    const expected: { id: string; title: string; people: number }[] = [];
    for (const [index, now] of steps.entries()) {
      // The step's number makes each title unique within a run, so an older rename that wins would
      // be noticed.
      const title = `Название ${index}`;
      // Other steps replace the fates left over from before. They are copied because the device
      // shifts them off the array, and fast-check still needs the original to replay and shrink a
      // failure.
      if (now.do === 'network') device.isOnline = now.isOnline;
      else device.fates = [...now.fates];
      if (now.do === 'create') {
        const assigneeIds = now.isAssigned ? [userId] : [];
        const { id } = await createWorkRecord('tasks', teamId, { title }, { assigneeIds });
        expected.push({ id, title, people: assigneeIds.length });
      } else if (now.do === 'rename' && expected[now.task]) {
        await updateWorkRecord('tasks', teamId, expected[now.task].id, { title });
        expected[now.task].title = title;
      } else if (now.do === 'send') {
        await tab.flush(teamId);
      }
    }
    // Also the starting state of the next run, since all 60 share one device.
    device.isOnline = true;
    device.fates = [];
    // Stops after five flushes, so an entry that never gets through fails the comparison below
    // instead of looping forever.
    for (let run = 0; run < 5 && (await tab.queue.countPendingMutations(teamId)) > 0; run += 1) await tab.flush(teamId);
    for (const { id, ...task } of expected) expect(await onServer(id)).toEqual([task]);
    expect(device.conflicts).toEqual([]);
  }
  await fc.assert(fc.asyncProperty(fc.array(step, { minLength: 3, maxLength: 14 }), live), { numRuns: 60 });
});

test('A task whose assignee has left the team meanwhile is written, and its later edits are not held up', async () => {
  const { createWorkRecord, updateWorkRecord } = await import('./workRecords.ts');
  scene.device.isOnline = false;
  // A random id stands for someone who is not in the team, so the server refuses the assignee.
  const assigneeIds = [crypto.randomUUID()];
  const { id } = await createWorkRecord('tasks', teamId, { title: 'Осмотр' }, { assigneeIds });
  scene.device.isOnline = true;
  await scene.tab.flush(teamId);
  expect(scene.device.conflicts).toMatchObject([{ message: 'Выберите участников этого пространства' }]);
  // `offline: false` shows that the edit went straight to the server and did not queue behind the
  // refused entry.
  expect(await updateWorkRecord('tasks', teamId, id, { title: 'Осмотр крыши' })).toEqual({ offline: false });
  expect(await onServer(id)).toEqual([{ title: 'Осмотр крыши', people: 0 }]);
});
