/*
 * Mounts the hook several times under one channel name against a test server and counts the
 * refreshes of each view. Polling is off, so a counted refresh has to come from the subscription.
 */
import { expect, test, vi } from 'vitest';
import { signUp } from '../testing/accounts.ts';
import { createDevice } from '../testing/page.ts';
import { openServer } from '../testing/server.ts';

const server = await openServer();

test('Two views with one channel name both hear of a change, also after one was mounted anew', async () => {
  const { page } = await signUp(server, await createDevice(server));
  const { data } = await page.supabase.from('workspaces').select('id').single();
  const { renderHook } = await import('@testing-library/react');
  const { useLiveRefresh } = await import('./useLiveRefresh.ts');

  const mount = async () => {
    const onRefresh = vi.fn();
    const tables = [{ table: 'workspaces', filter: `id=eq.${data!.id}` }];
    const view = renderHook(() => useLiveRefresh({ channelName: 'spaces', tables, intervalMs: 0, onRefresh }));
    // The confirmed subscription refreshes once.
    await vi.waitFor(() => expect(onRefresh).toHaveBeenCalledTimes(1));
    return { onRefresh, unmount: view.unmount };
  };

  // Leaves a closed channel of the same name behind before the next two views open theirs.
  const first = await mount();
  first.unmount();
  // Mounted together, so that both subscriptions are open at once.
  const [second, third] = await Promise.all([mount(), mount()]);
  await page.supabase.from('workspaces').update({ name: 'Дача' }).eq('id', data!.id);
  await vi.waitFor(() => {
    // One refresh for the confirmed subscription, one for the update.
    expect(second.onRefresh).toHaveBeenCalledTimes(2);
    expect(third.onRefresh).toHaveBeenCalledTimes(2);
  });
  // The unmounted view must not have heard of the update.
  expect(first.onRefresh).toHaveBeenCalledTimes(1);
});
