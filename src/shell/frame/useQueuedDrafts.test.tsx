/*
 * Runs useQueuedDrafts against a real queue in a fake IndexedDB, through three writes in turn: one
 * sent quickly, one that stays a while, one made offline. Each step starts from the count the
 * previous one left.
 */
import 'fake-indexeddb/auto';
import { act, renderHook, waitFor } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { emit } from '../../core/events/windowEvents.ts';
import { enqueueMutation } from '../../core/offline/enqueueMutation.ts';
import { updateQueuedMutation } from '../../core/offline/queueStore.ts';
import { ToastContext } from '../../ui/toast/useToast.ts';
import { useQueuedDrafts } from './useQueuedDrafts.ts';

afterEach(() => vi.restoreAllMocks());

test('a write that is sent at once is no draft, one that stays or has no network is', async () => {
  localStorage.setItem('sb-test-auth-token', JSON.stringify({ access_token: 'token', user: { id: 'anna' } }));
  const seen = new Set<number>();
  // The hook calls only this toast method for a queue event.
  const wrapper = ({ children }: { children: React.ReactNode }) => (
    <ToastContext value={{ infoUnlessTold: () => {} } as never}>{children}</ToastContext>
  );
  const { result, unmount } = renderHook(() => useQueuedDrafts('team'), { wrapper });
  const write = () => enqueueMutation({ workspaceId: 'team', table: 'tasks', op: 'insert', payload: {} });
  const send = async (id: string) => {
    await updateQueuedMutation(id, { status: 'done' });
    emit('doroz-offline-queue', { workspaceId: 'team', flushed: true });
  };
  // Samples the count every 5 ms, so that a brief flash of 1 would be caught too.
  const watch = setInterval(() => seen.add(result.current), 5);

  const sent = await act(write);
  // 300 ms is well within the 2000 ms that countDrafts waits before it counts again.
  await act(() => new Promise((resolve) => setTimeout(resolve, 300)));
  await act(() => send(sent.id));
  expect([...seen]).toEqual([0]);

  const stays = await act(write);
  // The count rises only after those 2000 ms, longer than waitFor's default timeout.
  await waitFor(() => expect(result.current).toBe(1), { timeout: 10_000 });
  await act(() => send(stays.id));
  await waitFor(() => expect(result.current).toBe(0));

  // Offline the wait is skipped, so the default timeout is enough.
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  await act(write);
  await waitFor(() => expect(result.current).toBe(1));
  clearInterval(watch);
  unmount();
});
