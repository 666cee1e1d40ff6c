/*
 * Runs the slang store against a test server and a device whose network can be switched off. Words
 * are taught or forgotten offline, the server's row is changed as another member would change it,
 * and the next load has to bring both together. The last test checks only the wording of the reply
 * for an unknown shelf.
 */
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { startTestServer, type TestServer } from '../../../server/testing/testServer.ts';
import { createOfflineDevice } from '../testing/offlineDevice.ts';
import { shelfNotFoundReply } from './shelfReply.ts';

let server: TestServer;

beforeAll(async () => {
  server = await startTestServer();
});
afterEach(() => {
  vi.unstubAllGlobals();
});
afterAll(() => server.close());

/**
 * Gives back every row of that title, so a comparison with a list of one also proves that no
 * second row appeared.
 */
async function shared(workspaceId: string): Promise<unknown> {
  const { rows } = await server.database.query<{ description: string }>(
    "select description from public.memory_events where workspace_id = $1 and title = 'doroz:jargon'",
    [workspaceId],
  );
  return rows.map(({ description }) => JSON.parse(description));
}

test('A word reaches the other devices, and one forgotten without a network stays forgotten', async () => {
  const device = await createOfflineDevice(server);
  const { workspaceId } = await device.signIn();
  await device.openTab();
  const store = await import('./jargonStore.ts');
  // Spied on after the sign-in, so that its requests don't count among the saves.
  const { mock: saves } = vi.spyOn(globalThis, 'fetch');

  store.rememberJargon(workspaceId, 'Синие', ' АКБ ');
  // A report stop word is turned away before anything is written, so three calls make only two
  // saves.
  store.rememberJargon(workspaceId, 'отчёт', 'АКБ');
  store.rememberJargon(workspaceId, 'constructor', 'Конструктор');
  await vi.waitFor(() => expect(saves.settledResults.map(({ type }) => type)).toEqual(['fulfilled', 'fulfilled']));
  expect(await shared(workspaceId)).toEqual([{ синие: 'АКБ', constructor: 'Конструктор' }]);

  device.isOnline = false;
  expect(store.forgetJargon(workspaceId, 'синие')).toBe(true);
  // Every object inherits toString; only a word of the map's own counts as one to forget.
  expect(store.forgetJargon(workspaceId, 'toString')).toBe(false);
  // The save waits for those before it, and must still find no network.
  await new Promise((resolve) => setTimeout(resolve, 200));
  device.isOnline = true;
  // The row still holds «синие», as the server never heard that it was forgotten, and has gained
  // «птички» from someone else.
  await server.database.query(
    "update public.memory_events set description = $2 where workspace_id = $1 and title = 'doroz:jargon'",
    [workspaceId, JSON.stringify({ синие: 'АКБ', птички: 'Дроны' })],
  );
  // «синие» is on the unsent list and is dropped from the server's words; «птички» stays, and the
  // device's own «constructor» is laid over it.
  expect(await store.loadJargon(workspaceId)).toEqual({ птички: 'Дроны', constructor: 'Конструктор' });
  expect(await shared(workspaceId)).toEqual([{ птички: 'Дроны', constructor: 'Конструктор' }]);

  // Without the stored copy and the network, the words can only come from the snapshot.
  localStorage.removeItem(`doroz_jargon_${workspaceId}`);
  device.isOnline = false;
  expect(await store.loadJargon(workspaceId)).toEqual({ птички: 'Дроны', constructor: 'Конструктор' });
});

test('A word taught without a network reaches the others with the next load, beside theirs', async () => {
  const device = await createOfflineDevice(server);
  const { workspaceId } = await device.signIn();
  await device.openTab();
  const store = await import('./jargonStore.ts');

  async function teachOffline(slang: string, name: string) {
    device.isOnline = false;
    store.rememberJargon(workspaceId, slang, name);
    // The save waits for those before it, and must still find no network.
    await new Promise((resolve) => setTimeout(resolve, 200));
    device.isOnline = true;
  }
  await teachOffline('синие', 'АКБ');
  await store.loadJargon(workspaceId);
  expect(await shared(workspaceId)).toEqual([{ синие: 'АКБ' }]);

  await teachOffline('птички', 'Дроны');
  // This row lacks «птички», so a load that simply took the server's words would lose it.
  await server.database.query(
    "update public.memory_events set description = $2 where workspace_id = $1 and title = 'doroz:jargon'",
    [workspaceId, JSON.stringify({ синие: 'АКБ', банки: 'Краска' })],
  );
  device.fates = ['not sent'];
  // A word leaves the unsent list only after a save without an error, so the second load can make
  // up for the first.
  await store.loadJargon(workspaceId);
  await store.loadJargon(workspaceId);
  expect(await shared(workspaceId)).toEqual([{ синие: 'АКБ', банки: 'Краска', птички: 'Дроны' }]);
});

test('an unknown shelf is answered with those there are', () => {
  const sections = Array.from({ length: 10 }, (_, index) => ({ name: `Полка ${index}` }));
  // Ten shelves exist, but the reply names just the first eight.
  expect(shelfNotFoundReply('синие', sections)?.text).toBe(
    `«синие» на полках нет. Есть: ${sections
      .slice(0, 8)
      .map(({ name }) => name)
      .join(', ')}. Что открыть?`,
  );
  expect(shelfNotFoundReply('синие', [])).toMatchObject({ text: '«синие» в учёте нет. Заведи раздел в ресурсах.' });
  expect(shelfNotFoundReply('отчёт', sections)).toBeNull();
});
