/*
 * Plays one task through its life on two sides: written offline, sent, then archived or deleted on
 * the server before any read has brought it back. The list and the device's own rows must both end
 * up empty.
 */
import { expect, test } from 'vitest';
import { offlineScene } from '../../../core/testing/offlineDevice.ts';

const scene = offlineScene();

test.each(['update public.tasks set is_archived = true', 'delete from public.tasks'])(
  'A task made without a network leaves the list when a colleague deletes it before the list is read: %s',
  async (deletion) => {
    const { readTaskList } = await import('./takeInTasks.ts');
    const { createWorkRecord } = await import('../../../core/tasks/workItems/workRecords.ts');
    const { mergeWithWorkOverlay } = await import('../../../core/tasks/workItems/overlay.ts');
    const own = () => mergeWithWorkOverlay('tasks', scene.workspaceId, []);
    scene.device.isOnline = false;
    await createWorkRecord('tasks', scene.workspaceId, { title: 'Отвезти кабель' });
    scene.device.isOnline = true;
    await readTaskList(scene.workspaceId, false, undefined);
    // This read comes before the sending, so it must leave the unsent task among the device's own
    // rows.
    expect(await own()).toMatchObject([{ title: 'Отвезти кабель' }]);

    await scene.tab.flush(scene.workspaceId);
    await scene.server.database.query(deletion);
    expect(await readTaskList(scene.workspaceId, false, undefined)).toMatchObject({ tasks: [] });
    // The deleted task is in no answer of the server, so its own row can go only because
    // `readTaskList` also removes the rows that have arrived.
    expect(await own()).toEqual([]);
  },
);
