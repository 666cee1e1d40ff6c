/*
 * Writes four small functions into a temporary backend folder, starts one test server on it, and
 * calls them over HTTP or through a notification of the database. The jobs function runs inside
 * the test's own process, so its test can read what it left on globalThis. The test that provokes
 * an uncaught error uses a second server in a child process instead. The shared folder is filled
 * before the server starts and removed after it has closed.
 */
import { fork } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { signUpUser, startTestServer, type TestServer } from '../testing/testServer.ts';
import { startJobs } from './jobs.ts';

/**
 * Each text becomes an index.ts that calls Deno.serve while it is imported, since the loader takes
 * the handler from that call. The function forgetful still waits 50 ms after its promise has
 * failed, so the failure is noticed while the answer is pending. The function unheard throws from
 * a timer, where no await can catch it, and its own promise never settles.
 */
const FUNCTIONS = {
  hello: `const address = Deno.env.get('SUPABASE_URL');
  Deno.serve(async (request) => {
    const answer = await fetch(address + '/auth/v1/user', { headers: request.headers });
    const { id } = await answer.json();
    return Response.json({ id, sent: await request.json() });
  });`,
  jobs: `Deno.serve(async (request) => {
    const { job } = await request.json();
    const write = async () => { globalThis.jobsDone = [...(globalThis.jobsDone ?? []), job]; };
    EdgeRuntime.waitUntil(write());
    return new Response(null, { status: 204 });
  });`,
  forgetful: `Deno.serve(async () => {
    Promise.reject(new Error('nobody waits for this'));
    await new Promise((resolve) => setTimeout(resolve, 50));
    return new Response('answered');
  });`,
  unheard: `Deno.serve(() => new Promise(() => setTimeout(() => { throw new Error('nobody hears this'); })));`,
};

const backendDir = mkdtempSync(join(tmpdir(), 'duroz-functions-'));
let server: TestServer;
beforeAll(async () => {
  mkdirSync(join(backendDir, 'migrations'));
  for (const [name, code] of Object.entries(FUNCTIONS)) {
    mkdirSync(join(backendDir, 'functions', name), { recursive: true });
    writeFileSync(join(backendDir, 'functions', name, 'index.ts'), code);
  }
  server = await startTestServer({ backendDir });
});
afterAll(async () => {
  await server.close();
  rmSync(backendDir, { recursive: true });
});

test('a function answers the ordinary client and knows its caller', async () => {
  const { client, user } = await signUpUser(server);
  const { data } = await client.functions.invoke('hello', { body: { text: 'привет' } });
  expect(data).toEqual({ id: user.id, sent: { text: 'привет' } });
});

// The first name is well formed but has no file. The other three fail at their first character
// already, because the loader wants a letter there, so no path is looked up for them.
test.each(['nothing', '_shared', '..%2fhello', '%00'])('there is no function %s', async (name) => {
  expect((await fetch(`${server.url}/functions/v1/${name}`, { method: 'POST' })).status).toBe(404);
});

test('a function that forgets a failing promise still answers, an error that nobody hears ends its request, and the server goes on', async () => {
  const script = join(import.meta.dirname, '../testing/serverProcess.ts');
  // Vitest counts an uncaught error in its own process as a failure, so this server runs in a
  // child. Within this test the name process means that child.
  const process = fork(script, ['', backendDir], { execArgv: ['--import', 'tsx'] });
  onTestFinished(() => void process.kill('SIGKILL'));
  const [{ url }] = await once(process, 'message');
  await expect(fetch(`${url}/functions/v1/unheard`, { method: 'POST' })).rejects.toThrow('fetch failed');
  // This goes to the same child after the uncaught error, so an answer shows that only the
  // connection was lost.
  const answer = await fetch(`${url}/functions/v1/forgetful`, { method: 'POST' });
  expect(await answer.text()).toBe('answered');
});

test('the database wakes jobs', async () => {
  const { database } = server;
  // Listening has to begin before the notifications, as Postgres keeps none for those who come
  // later. The timed jobs first run after a minute, so only the two notifications fill the list
  // here.
  const jobs = await startJobs(server, backendDir);
  await database.query("notify jobs, 'push'", []);
  await database.query("notify jobs, 'mail'", []);
  await vi.waitFor(() => expect(Reflect.get(globalThis, 'jobsDone')).toEqual(['push', 'mail']));
  await jobs.close();
});
