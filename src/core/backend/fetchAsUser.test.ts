// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { fetchAsUser } from './fetchAsUser.ts';

afterEach(() => vi.unstubAllGlobals());

test.each([
  [
    'a session that another tab has just renewed',
    { access_token: 'renewed', user: { id: 'u' }, expires_at: 9e9 },
    'renewed',
  ],
  ['nobody', null, 'anon'],
])('What the client would ask as a stranger is asked for %s', async (_, session, token) => {
  localStorage.setItem('sb-localhost-auth-token', JSON.stringify(session));
  const sent = vi.fn(async (_input: string, _init: { headers: Headers }) => new Response('[]'));
  vi.stubGlobal('fetch', sent);
  await fetchAsUser('anon', () => {})('http://localhost/rest/v1/tasks', { headers: { Authorization: 'Bearer anon' } });
  expect(sent.mock.calls[0][1].headers.get('Authorization')).toBe(`Bearer ${token}`);
});

test('A long answer is read whole', async () => {
  const list = JSON.stringify(Array.from({ length: 2000 }, (_, n) => ({ title: `Отгрузить столешницы ${n}` })));
  const headers = { 'Content-Length': String(new TextEncoder().encode(list).length) };
  vi.stubGlobal('fetch', async () => new Response(list, { headers }));
  const answer = await fetchAsUser('anon', () => {})('http://localhost/rest/v1/tasks');
  expect(await answer.text()).toBe(list);
});

test.each(['GET', 'POST'])('A %s that the network swallows fails like one without a network', async (method) => {
  vi.useFakeTimers();
  vi.stubGlobal(
    'fetch',
    (_: string, { signal }: { signal: AbortSignal }) =>
      new Promise((_, fail) => signal.addEventListener('abort', () => fail(signal.reason))),
  );
  const request = fetchAsUser('anon', () => {})('http://localhost/rest/v1/tasks', { method });
  const failure = expect(request).rejects.toThrow('Failed to fetch');
  await vi.advanceTimersByTimeAsync(30_000);
  await failure;
  vi.useRealTimers();
});
