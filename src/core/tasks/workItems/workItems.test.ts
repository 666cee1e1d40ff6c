/*
 * Takes the work records through a simulated device to a running test server and its database.
 * Each test opens its own tab, acts through the application's functions and compares what the
 * device shows with what the server holds. The network is steered by `isOnline` and by `fates`,
 * which decide how the coming requests end. Besides tasks and their overlay it covers guarded
 * saving of cards, the evidence needed to close a task, and pinned documents.
 */
import { beforeEach, expect, test } from 'vitest';
import { offlineScene } from '../../testing/offlineDevice.ts';
import type { Task } from '../taskTypes.ts';

/**
 * Still an empty object here: its hooks fill it, so its fields can be read only inside hooks and
 * tests. They are registered before the hook below, which already needs the server and the person.
 */
const scene = offlineScene();
beforeEach(async () => {
  const { rows } = await scene.server.database.query<{ id: string }>(
    `insert into public.workspaces (name, type, owner_id) values ('Бригада', 'team', $1) returning id`,
    [scene.userId],
  );
  // Takes the place of the workspace found at sign-in, so all tests here work in the team.
  scene.workspaceId = rows[0].id;
});

/** The modules of a freshly opened tab. */
async function openTab() {
  // This resets the module registry, so it has to come before the imports below. They then share
  // their module copies, and with them the client and the queue, with the tab.
  const tab = await scene.device.openTab();
  return {
    ...tab,
    ...(await import('./workRecords.ts')),
    ...(await import('./overlay.ts')),
    ...(await import('./evidence.ts')),
    ...(await import('../../records/pins.ts')),
    ...(await import('../../records/guardedCard.ts')),
  };
}

/**
 * Asks the database directly, past the device's network and its overlay.
 */
const tasksOnServer = async () =>
  (await scene.server.database.query('select * from public.tasks where workspace_id = $1', [scene.workspaceId])).rows;

test('A task made offline shows at once, arrives with its later changes and leaves the device’s own list', async () => {
  const tab = await openTab();
  scene.device.isOnline = false;
  const { id, offline } = await tab.createWorkRecord('tasks', scene.workspaceId, {
    title: 'Отвезти кабель',
    priority: 'Срочно',
  });
  // The insertion is still waiting at this point, so the change has to show in the overlay row and
  // later reach the server after it.
  await tab.updateWorkRecord('tasks', scene.workspaceId, id, { status: 'in_progress' });
  expect(offline).toBe(true);
  const shown = { id, title: 'Отвезти кабель', status: 'in_progress', priority: 'high' };
  // The empty list stands for what the server gave, so the row that comes back can only be from
  // the overlay.
  expect(await tab.mergeWithWorkOverlay('tasks', scene.workspaceId, [])).toMatchObject([shown]);

  scene.device.isOnline = true;
  await tab.flush(scene.workspaceId);
  expect(await tasksOnServer()).toMatchObject([shown]);
  // The overlay row is taken away by this call, once the server is known to have the task.
  await tab.removeOverlayRows('tasks', scene.workspaceId, [id]);
  expect(await tab.mergeWithWorkOverlay('tasks', scene.workspaceId, [])).toEqual([]);
});

test('A task and its assignees arrive together, also when the answer is lost', async () => {
  const tab = await openTab();
  const direct = await tab.createWorkRecord(
    'tasks',
    scene.workspaceId,
    { title: 'Первая' },
    { assigneeIds: [scene.userId] },
  );
  // Without `queued`, the answer says that the queue entry was done before createWorkRecord
  // returned.
  expect(direct).toEqual({ id: direct.id, offline: false });

  // The first request goes well. The second reaches the server, but its answer is dropped, so the
  // device can't tell that it was carried out. Requests after these are answered.
  scene.device.fates = ['answered', 'answer lost'];
  const broken = await tab.createWorkRecord(
    'tasks',
    scene.workspaceId,
    { title: 'Вторая' },
    { assigneeIds: [scene.userId] },
  );
  // The device is online, yet the entry is not done. toEqual would also fail on a `syncError`, so
  // a lost answer must not be reported as one.
  expect(broken).toEqual({ id: broken.id, offline: false, queued: true });
  await tab.flush(scene.workspaceId);
  const { rows } = await scene.server.database.query(
    'select entity_id from public.entity_assignees where user_id = $1',
    [scene.userId],
  );
  // Each id is expected exactly once: sending the second task again must not add its assignee
  // twice. The query sets no order, hence the sorting.
  expect(rows.map(({ entity_id }) => entity_id).sort()).toEqual([direct.id, broken.id].sort());
});

test('A card is saved only over the version that was read', async () => {
  const tab = await openTab();
  await tab.createWorkRecord('tasks', scene.workspaceId, { title: 'Осмотр' });
  const { data } = await tab.supabase.from('tasks').select('*').eq('workspace_id', scene.workspaceId).single<Task>();
  if (!data) throw new Error('no task');
  const saved = await tab.guardedCardUpdate(tab.supabase, 'tasks', data, { title: 'Осмотр крыши' });
  expect(saved.title).toBe('Осмотр крыши');
  // `data` is still the version from before the first save and is refused; `saved` carries the new
  // one and goes through below.
  await expect(tab.guardedCardUpdate(tab.supabase, 'tasks', data, { title: 'Позже' })).rejects.toMatchObject({
    name: 'CardConflictError',
  });
  await expect(tab.guardedCardUpdate(tab.supabase, 'tasks', saved, { title: 'Позже' })).resolves.toBeTruthy();
});

test('An important task closes only with a solution or a photo on it', async () => {
  const tab = await openTab();
  const { id: taskId } = await tab.createWorkRecord('tasks', scene.workspaceId, { title: 'Крыша' });
  const evidence = () => tab.checkSolutionEvidence({ taskId, priority: 'high', actorId: scene.userId });
  const comment = (fields: object) =>
    tab.supabase.from('comments').insert({
      entity_type: 'task',
      entity_id: taskId,
      workspace_id: scene.workspaceId,
      author_id: scene.userId,
      author_name: 'Анна',
      content: 'ok',
      ...fields,
    });
  // The error is checked so that the 'missing' that follows can't come from a failed insert. A
  // solution that says just 'ok' is not enough.
  expect((await comment({ kind: 'solution' })).error).toBeNull();
  expect(await evidence()).toEqual({ allowed: false, state: 'missing' });
  // This comment has no `kind`; the attachment alone makes the difference.
  await comment({ attachments: [{ url: 'photo.jpg' }] });
  expect(await evidence()).toEqual({ allowed: true, state: 'present' });
});

test('A fourth document is not pinned, and a foreign one never', async () => {
  const tab = await openTab();
  const documents = ['А', 'Б', 'В', 'Г'].map((title) => ({ title, format: 'txt', workspace_id: scene.workspaceId }));
  const { data } = await tab.supabase.from('documents').insert(documents).select('id');
  const results = [];
  // One after the other, because each answer depends on how many are pinned already: three succeed
  // and the fourth meets the limit.
  for (const { id } of data ?? []) results.push(await tab.togglePinned('documents', id, false, scene.workspaceId));
  expect(results).toEqual([{ ok: true }, { ok: true }, { ok: true }, { ok: false, atLimit: true }]);
  // A random id that belongs to none of the inserted documents.
  expect(await tab.togglePinned('documents', crypto.randomUUID(), true, scene.workspaceId)).toMatchObject({
    ok: false,
  });
});
