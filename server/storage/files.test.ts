import { randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { readdirSync, statSync } from 'node:fs';
import { connect } from 'node:net';
import { join } from 'node:path';
import type { SupabaseClient } from '@supabase/supabase-js';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { connectClient, signUpUser, startTestServer, type TestServer } from '../testing/testServer.ts';

let server: TestServer;
let anna: SupabaseClient;
let boris: SupabaseClient;
beforeAll(async () => {
  server = await startTestServer();
  anna = (await signUpUser(server)).client;
  boris = (await signUpUser(server)).client;
  await server.database.query(`
    insert into storage.buckets (id, name, public, file_size_limit, allowed_mime_types) values
      ('own', 'own', false, null, null), ('faces', 'faces', true, 1000, '{image/png,text/*}');
    create policy "own: the uploader reads" on storage.objects for select to authenticated using (owner_id = auth.uid()::text);
    create policy "own: people add" on storage.objects for insert to authenticated with check (name not like 'closed/%');
    create policy "own: the uploader replaces" on storage.objects for update to authenticated using (owner_id = auth.uid()::text);
    create policy "own: the uploader removes" on storage.objects for delete to authenticated using (owner_id = auth.uid()::text);
  `);
});
afterAll(() => server.close());

function bytesOnDisk(): number {
  const folder = join(server.dataDir, 'files');
  return readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .map((name) => statSync(join(folder, name)))
    .reduce((sum, file) => sum + (file.isFile() ? file.size : 0), 0);
}

test('a file is stored, replaced, shown by a signed address and removed', async () => {
  const own = anna.storage.from('own');
  const video = new Blob([randomBytes(300_000)], { type: 'video/mp4' });
  const added = await own.upload('notes/a b.mp4', video, { cacheControl: '60' });
  expect(added.data).toMatchObject({ path: 'notes/a b.mp4', fullPath: 'own/notes/a b.mp4' });

  const again = await own.upload('notes/a b.mp4', video);
  expect(again.error).toMatchObject({ status: 400, statusCode: '409', message: 'The resource already exists' });
  const shorter = Buffer.from('0123456789');
  const replaced = await own.upload('notes/a b.mp4', shorter, { upsert: true, contentType: 'video/mp4' });
  expect(replaced.data?.id).toBe(added.data?.id);
  expect(bytesOnDisk()).toBe(10);

  const { data } = await own.createSignedUrl('notes/a b.mp4', 60);
  const address = data?.signedUrl ?? '';
  const whole = await fetch(address);
  expect(await whole.text()).toBe('0123456789');
  expect(Object.fromEntries(whole.headers)).toMatchObject({ 'content-type': 'video/mp4', 'accept-ranges': 'bytes' });
  expect((await fetch(address, { headers: { 'if-none-match': whole.headers.get('etag') ?? '' } })).status).toBe(304);

  expect((await own.remove(['notes/a b.mp4', 'never-there'])).data).toMatchObject([{ name: 'notes/a b.mp4' }]);
  expect((await fetch(address)).status).toBe(400);
  expect(bytesOnDisk()).toBe(0);
});

test('a signed address lasts an hour at most, and no longer than the right of who signed it', async () => {
  const own = anna.storage.from('own');
  await own.upload('plan', Buffer.from('plan'));
  const sign = async (seconds: number) => (await own.createSignedUrl('plan', seconds)).data?.signedUrl ?? '';
  const address = await sign(315_360_000);
  expect((await fetch(address)).status).toBe(200);
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3_601_000 });
  expect((await fetch(address)).status).toBe(400);
  vi.useRealTimers();

  const { rows } = await server.database.query<{ owner_id: string }>(
    "update storage.objects set owner_id = 'somebody else' where name = 'plan' returning owner_id",
  );
  expect(rows).toHaveLength(1);
  expect((await fetch(address)).status).toBe(400);
});

test('players get the part of a video that they ask for', async () => {
  await anna.storage.from('own').upload('v', Buffer.from('0123456789'));
  const { data } = await anna.storage.from('own').createSignedUrl('v', 60);
  const ask = async (range: string) => {
    const answer = await fetch(data?.signedUrl ?? '', { headers: { range } });
    return [answer.status, answer.headers.get('content-range'), await answer.text()];
  };
  expect(await ask('bytes=0-1')).toEqual([206, 'bytes 0-1/10', '01']);
  expect(await ask('bytes=7-')).toEqual([206, 'bytes 7-9/10', '789']);
  expect(await ask('bytes=-3')).toEqual([206, 'bytes 7-9/10', '789']);
  expect(await ask('bytes=5-99')).toEqual([206, 'bytes 5-9/10', '56789']);
  expect(await ask('bytes=10-')).toEqual([416, 'bytes */10', '']);
  expect(await ask('lines=1-2')).toEqual([200, null, '0123456789']);
});

test('policies decide, and an uploaded page cannot act as the application', async () => {
  await anna.storage.from('own').upload('page.html', new Blob(['<script>1</script>'], { type: 'text/html' }));
  expect((await boris.storage.from('own').download('page.html')).error).toMatchObject({ status: 400 });
  expect((await boris.storage.from('own').createSignedUrl('page.html', 60)).error).toMatchObject({ statusCode: '404' });
  expect((await boris.storage.from('own').remove(['page.html'])).data).toEqual([]);
  const taken = await boris.storage.from('own').upload('page.html', 'mine now', { upsert: true });
  expect(taken.error).toMatchObject({ statusCode: '403' });
  expect(await (await anna.storage.from('own').download('page.html')).data?.text()).toBe('<script>1</script>');

  const { data } = await anna.storage.from('own').createSignedUrl('page.html', 60);
  expect((await fetch(data?.signedUrl ?? '')).headers.get('content-security-policy')).toBe('sandbox');
  const other = (data?.signedUrl ?? '').replace('page.html', 'v');
  expect((await fetch(other)).status).toBe(400);
});

test('a bucket refuses what it does not take, before and while it arrives', async () => {
  const faces = anna.storage.from('faces');
  const refusal = async (name: string, body: Blob) => (await faces.upload(name, body)).error;
  expect(await refusal('a.png', new Blob(['x'.repeat(1001)], { type: 'image/png' }))).toMatchObject({
    statusCode: '413',
  });
  expect(await refusal('a.gif', new Blob(['x'], { type: 'image/gif' }))).toMatchObject({ statusCode: '415' });
  expect(await refusal('closed/a', new Blob([randomBytes(20_000_000)], { type: 'image/png' }))).toMatchObject({
    statusCode: '403',
  });
  expect((await anna.storage.from('nowhere').upload('a', 'x')).error).toMatchObject({ statusCode: '404' });
  const visitor = connectClient(server);
  expect((await visitor.storage.from('faces').upload('a.txt', 'x')).error).toMatchObject({ statusCode: '403' });

  expect((await faces.upload('a.txt', 'hello')).error).toBeNull();
  const shown = await fetch(faces.getPublicUrl('a.txt').data.publicUrl);
  expect([await shown.text(), shown.headers.get('cache-control')]).toEqual(['hello', 'public, max-age=3600']);
  expect((await fetch(`${server.url}/storage/v1/object/public/own/v`)).status).toBe(400);
});

test.each([
  ['bare bytes', 'Content-Type: image/png\r\nContent-Length: 900000\r\n\r\n'],
  [
    'a form',
    'Content-Type: multipart/form-data; boundary=x\r\nContent-Length: 900000\r\n\r\n--x\r\nContent-Disposition: form-data; name=""; filename="a"\r\nContent-Type: image/png\r\n\r\n',
  ],
])('an upload that breaks off leaves nothing behind: %s', async (_, head) => {
  const before = bytesOnDisk();
  const socket = connect(Number(new URL(server.url).port), 'localhost');
  socket.write(
    `POST /storage/v1/object/own/half HTTP/1.1\r\nHost: localhost\r\nAuthorization: Bearer ${server.serviceKey}\r\n${head}`,
  );
  socket.write(randomBytes(400_000));
  await vi.waitFor(() => expect(bytesOnDisk()).toBeGreaterThan(before));
  socket.destroy();
  await vi.waitFor(() => expect(bytesOnDisk()).toBe(before));
  const admin = connectClient(server, { key: server.serviceKey });
  expect((await admin.storage.from('own').download('half')).error).toMatchObject({ status: 400 });
});

test('a form of parts without end is not read on', async () => {
  const socket = connect(Number(new URL(server.url).port), 'localhost').on('error', () => {});
  const answer = once(socket, 'data', { signal: AbortSignal.timeout(20_000) });
  socket.write(
    `POST /storage/v1/object/own/crowd HTTP/1.1\r\nHost: localhost\r\nAuthorization: Bearer ${server.serviceKey}\r\n` +
      'Content-Type: multipart/form-data; boundary=x\r\nContent-Length: 9000000\r\n\r\n',
  );
  socket.write('--x\r\nContent-Disposition: form-data; name="a"\r\n\r\n1\r\n'.repeat(1000));
  expect(String(await answer)).toContain('The form broke off');
  socket.destroy();
});

const part = (bytes: string, type = 'image/png') =>
  `--x\r\nContent-Disposition: form-data; name=""; filename="a"\r\nContent-Type: ${type}\r\n\r\n${bytes}`;
test.each([
  ['with 30 files', `${part('1\r\n').repeat(30)}--x--`],
  ['whose only file has no end', part('1'.repeat(500))],
  ['whose second file has no end', `${part('1\r\n')}${part('2'.repeat(500))}`],
  ['of a type that is refused, without an end', part('1'.repeat(500), 'image/gif')],
])('a form %s ends its own request only', async (_, body) => {
  const answer = await fetch(`${server.url}/storage/v1/object/faces/damaged.png`, {
    method: 'POST',
    headers: { authorization: `Bearer ${server.serviceKey}`, 'content-type': 'multipart/form-data; boundary=x' },
    body,
  });
  expect(answer.status).toBeLessThan(500);
});

test.each(['own/..%2f..%2fsecrets.json', 'own/%00', 'own/%ff', 'own/a%2F%2Fb', 'own', '%2e%2e/own/v', 'own/имя.png'])(
  'a path like %s is refused',
  async (path) => {
    for (const method of ['GET', 'POST']) {
      const answer = await fetch(`${server.url}/storage/v1/object/${path}`, {
        method,
        headers: { authorization: `Bearer ${server.serviceKey}` },
      });
      expect(answer.status).toBe(400);
    }
  },
);
