/*
 * Two journeys follow calls that reach the callee outside an open application: the first through a
 * faked native shell that records what the page asks of it, the second through browser
 * notifications and a link that declines. Both begin with the caller's chat open and no page for
 * the callee, so each test makes his device itself and decides when the application loads there.
 * Calls of one test share a chat, and each check of the records compares the whole list, so the
 * order of the steps matters.
 */
import { expect, test } from 'vitest';
import { call } from '../supabase/tests/people.ts';
import {
  annaCallsPetr,
  declineByPush,
  dial,
  expectEnded,
  expectMedia,
  held,
  newDevice,
  press,
  refuseMicrophone,
  ringing,
  shown,
  tells,
} from './calls/callers.ts';
import { installPhoneShell } from './calls/phoneShell.ts';
import { personOf } from './chats.ts';
import { findBrowser } from './findBrowser.ts';
import { startJourneys } from './journey.ts';
import { button } from './screen.ts';
import { step } from './step.ts';

const journeys = await startJourneys({ program: findBrowser() });

test("the phone's own call screen shows, answers and declines calls", async () => {
  const { anna, petr, chat, annas, expectRecords } = await annaCallsPetr(journeys);
  const phone = await newDevice(journeys, petr);
  const asked = () => phone.evaluate(() => window.phoneShell.calls.map(({ method }) => method));
  const tell = (event: string, payload: object) =>
    phone.evaluate(([name, detail]) => window.phoneShell.tell(name, detail), [event, payload] as const);

  // He answers while the application is closed.
  const rung = annas.waitForResponse('**/rpc/ring_dm_call');
  await dial(annas);
  const invite = { conversationId: chat, fromId: anna.user.id, kind: 'audio', id: await (await rung).json() };
  // The shell must be in place before the application loads, as it hands out this invite when the
  // page asks for a pending one. Nobody presses the answer button in this call, so media can flow
  // only if the flag in the invite is obeyed.
  await phone.addInitScript(installPhoneShell, { ...invite, call_wake_accept: 'TRUE' });
  await phone.goto(journeys.server.url);
  await expectMedia([annas, phone]);
  await press(annas, 'Завершить звонок');
  await expectEnded(annas, phone);
  await expect.poll(asked).toEqual(expect.arrayContaining(['setInCall', 'dismissIncoming', 'restoreAfterCall']));

  // The shell repeats the answered call: it must neither ring nor answer the next one.
  await tell('incomingCall', { ...invite, call_wake_accept: '1' });
  await dial(annas, 'Видеозвонок');
  await ringing(phone);
  await tell('incomingCall', { ...invite, call_wake_accept: '1' });
  // One ringtone means that the call still rings, and rings once: answering would stop it, and a
  // second ring would make two.
  await expect.poll(async () => (await held(phone)).ringtones).toBe(1);

  // Hiding takes the call off the page and stops its ringtone, but the caller goes on waiting
  // until the shell reports the decline.
  await phone.evaluate(() => window.probe.setHidden(true));
  await expectEnded(phone);
  await expect.poll(asked).toContain('bringToFront');
  const reports = await phone.evaluate(() => window.phoneShell.calls.filter((one) => one.method === 'reportIncoming'));
  expect(reports.at(-1)?.options).toMatchObject({ title: 'Крылова А.', entity_type: 'dm_call_video', entity_id: chat });
  await tells(annas, 'Отклонили', tell('incomingDeclined', { conversationId: chat }));
  await expectRecords('completed', 'declined');

  await phone.evaluate(() => window.probe.setHidden(false));
  await refuseMicrophone(phone);
  await call(personOf(anna), 'ring_dm_call', { p_conversation_id: chat, p_kind: 'audio', p_started_at: new Date() });
  await press(phone, 'Ответить');
  await button(phone.getByRole('alert'), 'Проверить разрешения').click();
  await expect.poll(asked).toContain('openFullScreenIntentSettings');
});

test('a call reaches somebody who is not looking, and is declined in the notification', async () => {
  const { petr, chat, annas, expectRecords } = await annaCallsPetr(journeys);
  const petrs = await newDevice(journeys, petr, { host: 'app.localhost' });

  await step('Without an open page the notification declines', async () => {
    // With no page open, the service worker leaves a token and opens the link.
    await dial(annas);
    await shown(annas, 'Вызов…');
    // The page is still at the manifest, where no application runs, but it shares its origin, and
    // so its caches, with the link opened below.
    const token = await petrs.evaluate(async (conversationId) => {
      const [name, cache] = [crypto.randomUUID(), await caches.open('doroz-call-actions')];
      await cache.put(`/__doroz_call_action/${name}`, Response.json({ conversationId, createdAt: Date.now() }));
      return name;
    }, chat);
    await petrs.context().grantPermissions(['notifications']);
    const link = new URL(`/?call=1&c=${chat}&decline=1&callAction=${token}`, petrs.url()).href;
    await tells(annas, 'Отклонили', petrs.goto(link));
    await expectEnded(annas, petrs);
  });

  await step('With a hidden page it does too, and goes', async () => {
    const notices = () =>
      petrs.evaluate(async () => {
        const worker = await navigator.serviceWorker.ready;
        return (await worker.getNotifications()).map(({ title, body }) => `${title}: ${body}`);
      });
    // The result is dropped: `ready` resolves only once a worker is active, so this waits for one
    // before the page is hidden.
    await notices();
    await petrs.evaluate(() => {
      const show = ServiceWorkerRegistration.prototype.showNotification;
      // Asking for the list while one is being shown can drop it from the list.
      ServiceWorkerRegistration.prototype.showNotification = async function (...content) {
        // The flag follows the real method, so the notice is shown by then. The wrapper exists in
        // this page alone, so the flag also proves that the page showed the notice, not the
        // worker.
        await show.apply(this, content);
        document.body.dataset.notified = 'yes';
      };
      window.probe.setHidden(true);
    });
    await dial(annas, 'Видеозвонок');
    await petrs.locator('body[data-notified]').waitFor();
    expect(await notices()).toEqual(['Крылова А.: Входящий видеозвонок']);
    await declineByPush(petrs, chat);
    await expectEnded(annas, petrs);
    await expect.poll(notices).toEqual([]);
  });

  await step('Without a page and without a device for pushes nobody can be rung', async () => {
    await expectRecords('declined', 'declined');
    await petrs.close();
    // Removes the token that was stored when the chat was set up; otherwise he would still count
    // as having a device for pushes.
    await petr.client.from('push_tokens').delete().eq('user_id', petr.user.id);
    await dial(annas);
    await shown(annas, 'Соединение устанавливается...');
    await expectEnded(annas);
    await expectRecords('declined', 'declined', 'failed');
  });
});
