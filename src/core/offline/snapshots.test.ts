/*
 * Checks the snapshot cache against the in-memory IndexedDB that the import installs globally;
 * without it reads would only give null.
 */
import 'fake-indexeddb/auto';
import { expect, test } from 'vitest';
import { deleteSnapshotDatabase, getSnapshot, putSnapshot, snapshotKey } from './snapshots.ts';

test('a snapshot lasts until the whole store is emptied, and never fails its caller', async () => {
  const key = snapshotKey(['resources', 'w1', 'assets', 'live', '', 0]);
  expect(key).toBe('resources:w1:assets:live:_:_');
  expect(await getSnapshot(key)).toBeNull();
  await putSnapshot(key, [{ id: 'a' }]);
  // A function can't be cloned, so this put fails quietly and the first record stays.
  await putSnapshot(key, { unstorable: () => {} });
  expect((await getSnapshot(key))?.data).toEqual([{ id: 'a' }]);
  await deleteSnapshotDatabase();
  expect(await getSnapshot(key)).toBeNull();
});
