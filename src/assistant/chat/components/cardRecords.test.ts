import { expect, test, vi } from 'vitest';
import { offlineScene } from '../../../core/testing/offlineDevice.ts';

const scene = offlineScene();

test('The cards of a thread share one read; one whose movement still waits on the device is not looked for', async () => {
  const { warehouse } = scene.tab;
  scene.device.isOnline = false;
  const waiting = await warehouse.offlineCreateAsset(scene.workspaceId, { name: 'Болт', quantity: 10 });
  scene.device.isOnline = true;

  const { readTogether } = await import('./cardRecords.ts');
  const readRows = vi.fn(async (ids: string[]) => ids.filter((id) => id !== 'gone').map((id) => ({ id })));
  const read = readTogether(readRows);
  expect(await Promise.all(['a', 'gone', waiting.id, 'a'].map(read))).toEqual([
    { row: { id: 'a' } },
    { row: null },
    { isQueued: true, refusal: '' },
    { row: { id: 'a' } },
  ]);
  expect(readRows.mock.calls).toEqual([[['a', 'gone']]]);
  await read('b');
  expect(readRows).toHaveBeenCalledTimes(2);
});
