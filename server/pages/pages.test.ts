/*
 * Serves a tiny hand-written build from a temporary folder and checks over HTTP which addresses
 * give the start page, a file or a 404, and with which headers. All tests share one server and
 * only read from it.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestServer, type TestServer } from '../testing/testServer.ts';

const pagesDir = mkdtempSync(join(tmpdir(), 'duroz-pages-'));
let server: TestServer;

beforeAll(async () => {
  mkdirSync(join(pagesDir, 'assets'));
  // Must exist before the server starts: `builtPages` looks for it once, while it sets up its
  // routes, and without it answers every page with a 404.
  writeFileSync(join(pagesDir, 'index.html'), '<!doctype html><html><head><title>Duroz</title></head></html>');
  writeFileSync(join(pagesDir, 'assets/main-1a2b.js'), 'start()');
  writeFileSync(join(pagesDir, 'manifest.webmanifest'), '{}');
  writeFileSync(join(pagesDir, 'done.wav'), 'RIFF');
  server = await startTestServer({ pagesDir });
});
afterAll(async () => {
  await server.close();
  rmSync(pagesDir, { recursive: true });
});

// The last address has no file, so it falls through to the start page; its query plays no part,
// since routes match the path alone.
test.each(['/', '/index.html', '/tasks/7?type=signup'])(
  '%s is the start page, which knows its server',
  async (path) => {
    const answer = await fetch(server.url + path);
    const page = await answer.text();
    expect(page).toContain('<title>Duroz</title>');
    expect(page).toContain(server.anonKey);
    expect(page).not.toContain(server.serviceKey);
    expect(answer.headers.get('x-frame-options')).toBe('DENY');
    expect(answer.headers.get('cache-control')).toBe('no-cache');
  },
);

test('built files stay in the browser, others are asked for again', async () => {
  const script = await fetch(`${server.url}/assets/main-1a2b.js`);
  expect([await script.text(), script.headers.get('content-type')]).toEqual([
    'start()',
    'text/javascript; charset=utf-8',
  ]);
  // The asset route answers before the handler that sets `no-cache` is reached.
  expect(script.headers.get('cache-control')).toContain('immutable');

  const manifest = await fetch(`${server.url}/manifest.webmanifest`);
  expect(manifest.headers.get('cache-control')).toBe('no-cache');
  const again = await fetch(`${server.url}/manifest.webmanifest`, {
    headers: { 'if-none-match': manifest.headers.get('etag') ?? '' },
  });
  // The tag sent back still matches, so the browser keeps its copy and no body travels.
  expect(again.status).toBe(304);
});

test('sounds come as sounds', async () => {
  const sound = await fetch(`${server.url}/done.wav`);
  expect(sound.headers.get('content-type')).toBe('audio/wav');
});

// A missing script must not fall through to the start page, or a browser would get HTML with
// status 200 in its place.
test.each(['/assets/main-old.js', '/auth/v1/nothing', '/rest/v1/'])('%s is no page', async (path) => {
  const answer = await fetch(server.url + path);
  expect(answer.status).toBe(404);
  expect(await answer.text()).not.toContain('<title>');
});
