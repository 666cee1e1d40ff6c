/*
 * Checks against a test server that a row channel delivers changes even when the session is in
 * trouble as the channel joins. Each case signs up, closes that page, spoils the session in its
 * own way and subscribes through freshly loaded modules. A change written straight to the database
 * must then reach the callback.
 */
import { AuthRetryableFetchError } from '@supabase/supabase-js';
import { expect, test, vi } from 'vitest';
import { signUp } from '../testing/accounts.ts';
import { createDevice } from '../testing/page.ts';
import { openServer } from '../testing/server.ts';

const server = await openServer();

function outdateSession(): void {
  // The session is found by its prefix, since the rest of the key is not fixed here.
  const [key, session] = Object.entries(localStorage).find(([name]) => name.startsWith('sb-'))!;
  localStorage.setItem(key, JSON.stringify({ ...JSON.parse(session), access_token: 'outdated', expires_at: 1 }));
}

async function failToRenew(): Promise<void> {
  const { supabase } = await import('../backend/client.ts');
  // The retryable kind of error stands for a network failure, not for a refused session.
  const error = new AuthRetryableFetchError('Failed to fetch', 0);
  vi.spyOn(supabase.auth, 'getSession').mockResolvedValue({ data: { session: null }, error });
  // Comes after the mock, so that the realtime client meets the failure before any channel is
  // opened.
  await supabase.realtime.setAuth();
}

test.each([
  ['renews its session while it joins', outdateSession],
  ['could not renew its session', failToRenew],
])('A page that %s hears of changes', async (_, prepare) => {
  const { page } = await signUp(server, await createDevice(server));
  const { data: space } = await page.supabase.from('workspaces').select('id').single();
  await page.close();

  // Must precede `prepare`: the client it may import is then the same new one that
  // `openRowChannel` uses.
  vi.resetModules();
  await prepare();
  const { openRowChannel } = await import('./openRowChannel.ts');
  const onChange = vi.fn();
  const ownSpace = { event: '*', schema: 'public', table: 'workspaces', filter: `id=eq.${space!.id}` } as const;
  // A change made before the subscription is confirmed could be missed, so the update waits for
  // it.
  await new Promise<void>((resolve) => {
    openRowChannel('spaces')
      .on('postgres_changes', ownSpace, onChange)
      .subscribe((status) => status === 'SUBSCRIBED' && resolve());
  });
  await server.database.query('update public.workspaces set name = $1 where id = $2', ['Дача', space!.id]);
  await vi.waitFor(() => expect(onChange).toHaveBeenCalled());
});
