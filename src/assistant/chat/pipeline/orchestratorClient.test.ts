/*
 * Runs the real client against a device whose network, sign-in and storage the tests control, and
 * against a server whose tables they read. `openPage` loads the client afresh, so what is in
 * memory is gone while stored requests remain, as after a reload. `order` gives each request its
 * own id, under which the client keeps and repeats it. Most tests end by counting stored answers
 * or stored requests: one answer for an order, and no request left once it is settled.
 */
import { randomUUID } from 'node:crypto';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createLocks, offlineScene, type RequestFate } from '../../../core/testing/offlineDevice.ts';
import { formatLocalDate } from '../../../core/time/dueDates.ts';

const scene = offlineScene();

/**
 * Taken before any stub. `hurry` calls this one, so a second `hurry` replaces the first instead of
 * wrapping it, and the stub does not call itself.
 */
const ordinaryTimeout = globalThis.setTimeout;

/** Waits of these lengths are over in a moment. */
const hurry = (...waits: number[]) =>
  vi.stubGlobal('setTimeout', (work: (...values: unknown[]) => void, ms = 0, ...values: unknown[]) =>
    ordinaryTimeout(work, waits.includes(ms) ? 20 : ms, ...values),
  );

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue();
  hurry(2000, 3000);
});
afterEach(() => vi.stubGlobal('setTimeout', ordinaryTimeout));

/** The client as a page loads it; every page begins without what the one before had in memory. */
async function openPage() {
  // The imports come after the new tab. At the top of the module they would run once, and all
  // tests would share one `running` map.
  await scene.device.openTab();
  return {
    ...(await import('./orchestratorClient.ts')),
    ...(await import('./durableRequests.ts')),
  };
}

const order = (message = 'создай задачу: купить цемент') => ({
  request_id: randomUUID() as string,
  user_message_id: randomUUID(),
  original_message: message,
  message,
  workspace_id: scene.workspaceId,
  context_type: 'main' as const,
  action_mode: 'create' as const,
});

const storedAnswers = async () =>
  (
    await scene.server.database.query("select id from chat_messages where role = 'assistant' and user_id = $1", [
      scene.userId,
    ])
  ).rows.length;

test.each<[string, RequestFate[]]>([
  ['at once', []],
  ['though the connection breaks three times', ['not sent', 'answer lost', 'gateway answers']],
])('an order is answered once %s', async (_how, fates) => {
  const page = await openPage();
  scene.device.fates = fates;
  const request = order();
  // The second call finds the first in `running` and gets the very same answer. A lost answer may
  // already have been stored, so the repeats must not add another.
  const [first, second] = await Promise.all([page.callOrchestrator(request), page.callOrchestrator(request)]);
  expect(first.proposed_actions).toMatchObject([{ type: 'CREATE_TASK_DRAFT', payload: { title: 'Купить цемент' } }]);
  expect(second).toBe(first);
  expect(await storedAnswers()).toBe(1);
  expect(await page.storedRequests(scene.userId)).toEqual([]);
});

test('an answer that takes its time is fetched when it is ready', async () => {
  const page = await openPage();
  // So soon the service only says that the request is accepted.
  hurry(2000, 3000, 8000);
  // A call's arguments turn into one string with the address in it. One POST and a read of
  // `doroz_requests` show that the answer was fetched, not asked for again.
  const requests = vi.spyOn(globalThis, 'fetch');
  const { proposed_actions, server_message_id } = await page.callOrchestrator(order());
  expect(proposed_actions).toHaveLength(1);
  expect(server_message_id).toBeTruthy();
  expect(requests.mock.calls.map(String).filter((call) => call.includes('/orchestrator'))).toHaveLength(1);
  expect(requests.mock.calls.map(String).some((call) => call.includes('/doroz_requests?'))).toBe(true);
  expect(await storedAnswers()).toBe(1);
});

test('an order given without a network is sent by the next page, which then shows the answer to what was said', async () => {
  const page = await openPage();
  scene.device.isOnline = false;
  const today = formatLocalDate(new Date());
  // Sets the date back by 86 400 000 ms, one day, so «завтра» means `today`, which was read
  // before. Only `Date` is faked; timers go on running.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - 86_400_000 });
  void page.callOrchestrator(order('создай задачу: купить цемент завтра')).catch(() => undefined);
  await vi.waitFor(async () => expect(await page.storedRequests(scene.userId)).toHaveLength(1));
  vi.useRealTimers();

  // A page that closes lets go of its locks.
  Object.assign(navigator, { locks: createLocks() });
  const next = await openPage();
  // `resumeDorozRequests` starts the requests and returns without their answers, so the test waits
  // for this event and listens before anything is sent.
  const resumed = new Promise((resolve) => window.addEventListener('app-resume', resolve, { once: true }));
  await next.resumeDorozRequests();
  scene.device.isOnline = true;
  await resumed;
  expect(await storedAnswers()).toBe(1);
  const { rows } = await scene.server.database.query(
    "select payload ->> 'due_date' as due from pending_actions where user_id = $1",
    [scene.userId],
  );
  // The day counts from when the order was said. Counted from the sending, it would be one day
  // later.
  expect(rows.map(({ due }) => formatLocalDate(new Date(String(due))))).toEqual([today]);
  expect(await next.storedRequests(scene.userId)).toEqual([]);
});

test('whoever was let go without a network hears when their request is then refused', async () => {
  const page = await openPage();
  scene.device.isOnline = false;
  const failed = vi.fn();
  // Null means only that the caller was let go. The request runs on, and its refusal reaches
  // `failed` later.
  expect(await page.askWhileConnected(scene.userId, { ...order(), message: '' }, failed)).toBeNull();
  scene.device.isOnline = true;
  await vi.waitFor(() => expect(String(failed.mock.lastCall)).toContain('Сообщение пустое'));
});

test('whoever signs in next gets no answer of somebody else, and the order waits for its own person', async () => {
  const page = await openPage();
  const repeats: (() => void)[] = [];
  // Keeps the repeats instead of running them, so the test can change the account between the
  // failed attempt and the next.
  vi.stubGlobal('setTimeout', (work: () => void, ms = 0) =>
    ms === 3000 ? repeats.push(work) : ordinaryTimeout(work, ms),
  );
  scene.device.isOnline = false;
  const answer = page.callOrchestrator(order());
  // The promise may reject before the assertion below looks at it; this handler keeps that from
  // counting as unhandled.
  answer.catch(() => undefined);
  await vi.waitFor(() => expect(repeats).toHaveLength(1));
  scene.device.isOnline = true;
  const { userId } = await scene.device.signIn('Борис');
  for (const repeat of repeats) repeat();
  await expect(answer).rejects.toThrow('Войдите в исходный аккаунт, чтобы получить ответ.');
  // Requests are stored by person: the order still waits under the first account, and the second
  // has none.
  expect(await page.storedRequests(scene.userId)).toHaveLength(1);
  expect(await page.storedRequests(userId)).toEqual([]);
});

// 403 is not among the passing statuses (408, 429, 500 and above), so the client gives up and
// forgets the request.
test('a refusal ends the order', async () => {
  const page = await openPage();
  const refused = page.callOrchestrator({ ...order(), workspace_id: randomUUID() });
  await expect(refused).rejects.toThrow('Сервер вернул ошибку (403): У вас нет доступа к этому пространству.');
  expect(await page.storedRequests(scene.userId)).toEqual([]);
});

test('a photo is stored once, and a browser that stores nothing still sends', async () => {
  const page = await openPage();
  scene.device.isOnline = false;
  const photo = {
    url: 'data:image/png;base64,AA==',
    dataUrl: 'data:image/png;base64,AA==',
    name: '1',
    type: 'image/png',
  };
  void page.callOrchestrator({ ...order(), attachments: [photo] }).catch(() => undefined);
  await vi.waitFor(async () => {
    // Fails while nothing is stored yet, and `waitFor` then tries again. Since `url` is filled,
    // `dataUrl` is dropped before storing.
    const [{ attachments }] = await page.storedRequests(scene.userId);
    expect(attachments).toEqual([{ url: photo.url, name: '1', type: 'image/png' }]);
  });

  scene.device.isOnline = true;
  vi.stubGlobal('indexedDB', undefined);
  const private_ = await openPage();
  expect((await private_.callOrchestrator(order())).proposed_actions).toHaveLength(1);
});

// Without an id nothing is stored or repeated, so the 504 reaches the caller, who has to ask
// again.
test('without an id a request is one attempt', async () => {
  const page = await openPage();
  const request = { ...order(), request_id: undefined };
  scene.device.fates = ['gateway answers'];
  await expect(page.callOrchestrator(request)).rejects.toThrow('Сервис временно недоступен (504).');
  expect((await page.callOrchestrator(request)).proposed_actions).toHaveLength(1);
});
