/*
 * Runs the upload queue in a rendered hook, with an in-memory IndexedDB under its snapshots. The
 * first test covers order, failure and retry, the second the copy that outlives an unmount.
 */
import 'fake-indexeddb/auto';
import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { getSnapshot } from '../../core/offline/snapshots.ts';
import { usePendingFiles } from './usePendingFiles.ts';

test('a file that failed waits without holding up the others, and a double press sends it once more', async () => {
  const [lost, thrown, stored] = ['lost', 'thrown', 'stored'].map((name) => new File([], name)) as [File, File, File];
  let isOnline = false;
  // Covers both ways to fail: `lost` answers false while offline, `thrown` rejects, which the
  // queue also counts as not stored.
  const upload = vi.fn(async (file: File) => {
    if (file === thrown) throw new Error('Broken');
    return isOnline || file === stored;
  });
  const { result } = renderHook(() => usePendingFiles(upload));

  await act(() => result.current.add([lost, thrown, stored]));
  expect(result.current.files.map(({ file, hasFailed }) => [file.name, hasFailed])).toEqual([
    ['lost', true],
    ['thrown', true],
  ]);
  expect(result.current.isUploading).toBe(false);

  isOnline = true;
  // Forgets the three calls of `add` but keeps the implementation, so that the count below is that
  // of the retry.
  upload.mockClear();
  // Both presses use the same entry of one render. The second finds its id still queued and gets
  // the running promise.
  const { retry, files } = result.current;
  await act(() => Promise.all([retry(files[0]!), retry(files[0]!)]));
  expect(upload).toHaveBeenCalledTimes(1);
  expect(result.current.files.map(({ file }) => file.name)).toEqual(['thrown']);
});

test('what could not be sent is there again after the page was closed, and gone once it is stored', async () => {
  let isOnline = false;
  const open = () => renderHook(() => usePendingFiles(async () => isOnline, 'proof'));
  const names = (form: ReturnType<typeof open>) => form.result.current.files.map(({ file }) => file.name);

  const first = open();
  await act(() => first.result.current.add([new File(['x'], 'photo.jpg')]));
  // An effect writes the copy without `add` waiting for it, so the unmount has to wait until it is
  // there.
  await waitFor(async () => expect((await getSnapshot<File[]>('proof'))?.data).toHaveLength(1));
  first.unmount();

  const second = open();
  await waitFor(() => expect(names(second)).toEqual(['photo.jpg']));
  isOnline = true;
  await act(() => second.result.current.retry(second.result.current.files[0]!));
  // The emptied list makes the effect delete the snapshot, again after `retry` has resolved.
  await waitFor(async () => expect(await getSnapshot('proof')).toBeNull());
  expect(names(second)).toEqual([]);
});
