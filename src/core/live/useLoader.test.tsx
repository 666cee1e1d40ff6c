/*
 * Checks what the hook shows when reads overlap, fail, or end after the key has changed. The
 * promise of each `read` stays open until the test settles it, so the test sets the order of the
 * server's replies.
 */
import { act, renderHook, waitFor } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { type LoaderOptions, useLoader } from './useLoader.ts';

afterEach(() => vi.restoreAllMocks());

/** A loader whose server answers when the test says so. */
function load(options: Partial<LoaderOptions<string>> = {}) {
  // One entry for each call of `read`, in call order: `asked[1]` is the second read, and the
  // length counts them all.
  const asked: { answer: (data: string) => void; fail: (failure: Error) => void }[] = [];
  const read = () => new Promise<string>((answer, fail) => asked.push({ answer, fail }));
  const hook = renderHook(({ key }) => useLoader({ key, read, ...options }), {
    initialProps: { key: 'team' as string | null },
  });
  // Throws when that read has not begun, so answering number 1 also proves that there was a second
  // read.
  return { ...hook, asked, answer: (number: number, data: string) => act(async () => asked[number].answer(data)) };
}

test('Nothing of one space shows in the next, however late it arrives', async () => {
  const { result, rerender, answer } = load();
  await answer(0, 'invitation of the team');
  // Read 1 stays open for the old key and is answered after the switch; read 2 belongs to the new
  // key.
  void result.current.reload();
  rerender({ key: 'personal' });
  expect(result.current).toMatchObject({ data: undefined, isLoading: true });
  await answer(1, 'invitation of the team');
  expect(result.current.data).toBeUndefined();
  await answer(2, 'own tasks');
  expect(result.current).toMatchObject({ data: 'own tasks', isLoading: false });
});

test('The copy stays through a lost network and a failure, and is replaced when the server answers', async () => {
  const isOnline = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  const write = vi.fn();
  const { result, asked, answer } = load({ copy: { read: async () => 'stored', write } });
  await waitFor(() => expect(result.current).toMatchObject({ data: 'stored', trouble: 'offline' }));
  expect(asked).toHaveLength(0);

  isOnline.mockReturnValue(true);
  window.dispatchEvent(new Event('online'));
  await act(async () => asked[0].fail(new Error('Bad gateway')));
  expect(result.current).toMatchObject({ data: 'stored', trouble: 'failed' });

  void result.current.reload();
  await answer(1, 'fresh');
  expect(result.current).toMatchObject({ data: 'fresh', trouble: null });
  // Only the server's answer is written, with the data it replaces; neither the stored copy nor
  // the failure causes a write.
  expect(write.mock.calls).toEqual([['fresh', 'stored']]);
});

test('What changes during a read joins its answer, without another read for each change', async () => {
  const { result, asked, answer } = load({ merge: (shown = '', fresh) => `${fresh}, ${shown}` });
  act(() => result.current.change(() => 'one'));
  act(() => result.current.change((shown) => `${shown}, two`));
  await answer(0, 'theirs');
  // `merge` got 'one, two' as shown and 'theirs' as fresh.
  expect(result.current.data).toBe('theirs, one, two');
  expect(asked).toHaveLength(1);
});

test('An answer from before the user wrote something does not take it off the screen', async () => {
  const { result, answer } = load();
  act(() => result.current.change(() => 'mine'));
  await answer(0, 'without mine');
  expect(result.current.data).toBe('mine');
  // The answer to read 0 was passed over, and a second read brings the rest.
  await answer(1, 'theirs and mine');
  expect(result.current.data).toBe('theirs and mine');
});

test('What is known only later is read once, like anything else', async () => {
  const { rerender, asked } = load();
  rerender({ key: null });
  rerender({ key: 'personal' });
  // Lets pending work finish, so that a surplus read would be counted: one for 'team', none for
  // null, one for 'personal'.
  await act(async () => {});
  expect(asked).toHaveLength(2);
});
