// @vitest-environment happy-dom
import { createClient } from '@supabase/supabase-js';
import { afterEach, expect, test, vi } from 'vitest';
import { fetchAsUser } from './fetchAsUser.ts';

// Each test puts its own fetch in place of the global one, so it is taken out again before the
// next.
afterEach(() => vi.unstubAllGlobals());

test.each([
  [
    'a session that another tab has just renewed',
    { access_token: 'renewed', user: { id: 'u' }, expires_at: 9e9 },
    'renewed',
  ],
  ['nobody', null, 'anon'],
])('What the client would ask as a stranger is asked for %s', async (_, session, token) => {
  // For nobody this stores the text "null", which parses back to no session.
  localStorage.setItem('sb-localhost-auth-token', JSON.stringify(session));
  const sent = vi.fn(async (_input: string, _init: { headers: Headers }) => new Response('[]'));
  vi.stubGlobal('fetch', sent);
  // The anonymous header and the rest/v1 path are both needed before the stored token is put in.
  await fetchAsUser('anon', async () => null)('http://localhost/rest/v1/tasks', {
    headers: { Authorization: 'Bearer anon' },
  });
  expect(sent.mock.calls[0][1].headers.get('Authorization')).toBe(`Bearer ${token}`);
});

test('A long answer is read whole', async () => {
  // 2000 titles pass the 8000 bytes from which the text is read by way of a blob. Cyrillic letters
  // take two bytes each, so the length is counted after encoding.
  const list = JSON.stringify(Array.from({ length: 2000 }, (_, n) => ({ title: `Отгрузить столешницы ${n}` })));
  const headers = { 'Content-Length': String(new TextEncoder().encode(list).length) };
  vi.stubGlobal('fetch', async () => new Response(list, { headers }));
  const answer = await fetchAsUser('anon', async () => null)('http://localhost/rest/v1/tasks');
  expect(await answer.text()).toBe(list);
});

test.each(['GET', 'POST'])('A %s that the network swallows fails like one without a network', async (method) => {
  vi.useFakeTimers();
  // This fetch never answers and fails only when its signal aborts.
  vi.stubGlobal(
    'fetch',
    (_: string, { signal }: { signal: AbortSignal }) =>
      new Promise((_, fail) => signal.addEventListener('abort', () => fail(signal.reason))),
  );
  const client = createClient('http://localhost', 'anon', {
    global: { fetch: fetchAsUser('anon', async () => null) },
    auth: { persistSession: false, autoRefreshToken: false },
  });
  const told = vi.fn();
  // The query is sent only once then is called on it.
  void (method === 'GET' ? client.from('tasks').select() : client.from('tasks').insert({})).then(told);
  // One second past the limit of 30; a read that the client repeated would not have ended by now.
  await vi.advanceTimersByTimeAsync(31_000);
  expect(told.mock.calls[0]?.[0].error.message).toContain('Failed to fetch');
  vi.useRealTimers();
});
