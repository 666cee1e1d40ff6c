import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { call, makeTeam } from '../supabase/tests/people.ts';
import {
  beginChat,
  callScreen,
  expectEnded,
  expectMedia,
  expire,
  held,
  newDevice,
  openChatWith,
  outcomes,
  press,
  received,
  shown,
} from './calls/callers.ts';
import { installPhoneShell } from './calls/phoneShell.ts';
import { startRelay } from './calls/relay.ts';
import { bubble, chatRow, dockChats, personOf } from './chats.ts';
import { findFaults, startJourneys, takePictures } from './journey.ts';
import { button } from './screen.ts';
import { step } from './step.ts';
import { gatherTeam } from './team.ts';

const journeys = await startJourneys();

/** Анна with her chat with Пётр open; he has no page yet. */
async function annaCallsPetr() {
  const { anna, petr } = await gatherTeam(journeys);
  const chat = await beginChat(anna, petr);
  const annas = await openChatWith(journeys, anna, 'Соколов П.');
  const expectRecords = (...expected: unknown[]) => expect.poll(() => outcomes(journeys, chat)).toEqual(expected);
  return { anna, petr, chat, annas, expectRecords };
}

async function twoInAChat() {
  const scene = await annaCallsPetr();
  return { ...scene, petrs: await openChatWith(journeys, scene.petr, 'Крылова А.') };
}

const dial = (page: Page, key = 'Позвонить') => button(page, key).click();
/** A toast can be gone before a busy machine has reported the end of what caused it. */
const tells = (page: Page, toast: string, cause: Promise<unknown>) => Promise.all([shown(page, toast), cause]);
const ringing = (page: Page) => button(callScreen(page), 'Ответить').waitFor();

/** The energy that arrives in the next two seconds of sound; the fake microphone beeps more often than that. */
async function loudnessAt(page: Page): Promise<number> {
  const before = await received(page);
  await expect.poll(async () => (await received(page)).seconds).toBeGreaterThan(before.seconds + 2);
  return (await received(page)).energy - before.energy;
}

const delayMicrophone = (page: Page) =>
  page.evaluate(() => {
    window.probe.permission = () => new Promise((allow) => window.addEventListener('allow', () => allow()));
  });

const allowMicrophone = (page: Page) =>
  page.evaluate(() => {
    window.probe.permission = async () => {};
    window.dispatchEvent(new Event('allow'));
  });

const refuseMicrophone = (page: Page) =>
  page.evaluate(() => {
    window.probe.permission = () => Promise.reject(new DOMException('Permission denied', 'NotAllowedError'));
  });

test('two people hear and see each other directly, and a muted one is not heard', async () => {
  const { annas, petrs, expectRecords } = await twoInAChat();

  // She mutes while the browser is still asking for the microphone.
  await delayMicrophone(annas);
  await dial(annas);
  await press(annas, 'Выключить микрофон');
  await allowMicrophone(annas);
  await petrs.getByRole('dialog', { name: 'Звонок: Крылова А.' }).getByText('Входящий звонок').waitFor();
  await shown(annas, 'Ожидание ответа');
  await expect.poll(() => held(petrs)).toEqual({ tracks: 0, connections: 0, ringtones: 1, wakeLocks: 1 });
  await expect.poll(() => held(annas)).toEqual({ tracks: 1, connections: 1, ringtones: 1, wakeLocks: 1 });
  await takePictures(petrs, 'call-in');
  await takePictures(annas, 'call-out');
  expect(await findFaults(petrs)).toEqual([]);

  await press(petrs, 'Ответить');
  await shown(annas, 'Микрофон выключен');
  await shown(petrs, 'Прямое соединение');
  await loudnessAt(petrs);
  expect((await received(petrs)).energy).toBeLessThan(0.0001);
  await press(annas, 'Включить микрофон');
  await expectMedia([annas, petrs]);
  for (const page of [annas, petrs]) expect(await held(page)).toMatchObject({ ringtones: 0, wakeLocks: 1 });
  await takePictures(petrs, 'call-live');
  await press(annas, 'Выключить микрофон');
  await expect.poll(() => loudnessAt(petrs)).toBeLessThan(0.0001);

  await press(annas, 'Завершить звонок');
  await annas.getByText(/^Длительность: \d:\d\d$/).waitFor();
  await expectEnded(annas, petrs);
  await bubble(annas, /Исходящий звонок · \d:\d\d/).waitFor();
  await bubble(petrs, /Входящий звонок · \d:\d\d/).waitFor();

  await dial(petrs, 'Видеозвонок');
  await press(annas, 'Ответить');
  await expectMedia([annas, petrs], { video: true });
  const pictures = callScreen(annas).locator('video');
  const arePlaying = () => pictures.evaluateAll((all: HTMLVideoElement[]) => all.map((one) => one.currentTime > 0));
  await expect.poll(arePlaying).toEqual([true, true]);
  await takePictures(annas, 'call-video');
  await press(annas, 'Завершить звонок');
  await expectEnded(annas, petrs);
  await expectRecords('completed', 'completed');
});

test('calls go through the relay, outlive a short break of the network and end at a long one', async () => {
  const relay = await startRelay();
  const { annas, petrs, expectRecords } = await twoInAChat();
  const both = [annas, petrs];
  for (const page of both) await page.evaluate(() => Object.assign(window.probe, { isRelayOnly: true }));

  await dial(annas, 'Видеозвонок');
  await press(petrs, 'Ответить');
  await expectMedia(both, { video: true });
  for (const page of both) {
    await shown(page, 'Через релей');
    expect((await received(page)).route).toBe('relay');
  }
  await press(petrs, 'Завершить звонок');
  await expectEnded(...both);

  await dial(annas);
  await press(petrs, 'Ответить');
  await expectMedia(both);
  relay.freeze();
  await shown(annas, 'Восстанавливаем связь…');
  relay.thaw();
  await expectMedia(both);

  // Neither media nor the signal that he hangs up gets through: each side gives up by itself.
  relay.freeze();
  await petrs.context().setOffline(true);
  for (const page of [petrs, annas]) {
    await shown(page, 'Восстанавливаем связь…');
    await expire(page, 20_000);
    if (page === petrs) await shown(page, 'Не соединилось');
    await expectEnded(page);
  }
  await expectRecords('completed', 'completed');
});

test('a call that does not come about ends on both sides and leaves one record', async () => {
  const { annas, petrs, chat } = await twoInAChat();
  const records: unknown[] = [];
  async function expectOver(...ends: unknown[]) {
    await expectEnded(annas, petrs);
    records.push(...ends);
    await expect.poll(() => outcomes(journeys, chat)).toEqual(records);
    // Nobody may ring this often.
    await journeys.server.database.query("update notifications set created_at = created_at - interval '1 minute'");
  }

  await step('Пётр declines', async () => {
    await dial(annas);
    await tells(annas, 'Отклонили', press(petrs, 'Отклонить'));
    await expectOver('declined');
  });

  await step('Анна gives up', async () => {
    await dial(annas, 'Видеозвонок');
    await ringing(petrs);
    await press(annas, 'Завершить звонок');
    await expectOver('cancelled');
    await bubble(petrs, 'Пропущенный видеозвонок').waitFor();
  });

  await step('Nobody answers', async () => {
    // Both sides record a call as they saw it, and the first record stands.
    await dial(annas);
    await ringing(petrs);
    await tells(annas, 'Не ответили', expire(annas, 45_000));
    await expectOver(expect.stringMatching(/missed|cancelled/));
  });

  await step('Пётр declines before her page has heard that the call rings', async () => {
    // The way back is the call's, not that of the panel under it.
    await button(petrs, 'Эмодзи и стикеры').click();
    const answers: (() => void)[] = [];
    await annas.route('**/rpc/ring_dm_call', async (route) => {
      const response = await route.fetch();
      answers.push(() => void route.fulfill({ response }));
    });
    await dial(annas);
    await ringing(petrs);
    await petrs.goBack();
    await expectEnded(annas);
    answers[0]!();
    await annas.unroute('**/rpc/ring_dm_call');
    await expectOver('declined');
  });

  await step('Both call at once: two calls, each with its record', async () => {
    for (const page of [annas, petrs]) {
      await delayMicrophone(page);
      await dial(page);
    }
    const rung = [annas, petrs].map((page) => page.waitForResponse('**/rpc/ring_dm_call'));
    for (const page of [annas, petrs]) await allowMicrophone(page);
    await Promise.all(rung);
    await shown(annas, 'Вызов…');
    await press(annas, 'Завершить звонок');
    await expectOver(expect.stringMatching(/missed|cancelled/), expect.stringMatching(/missed|cancelled/));
  });

  await step('Анна calls while Пётр dials her, and he gives up', async () => {
    await delayMicrophone(petrs);
    await dial(petrs);
    const passedOver = petrs.waitForResponse(
      async (answer) => answer.url().endsWith('/my_dm_calls') && (await answer.json()).length === 1,
    );
    await dial(annas);
    await passedOver;
    await press(petrs, 'Завершить звонок');
    await press(petrs, 'Отклонить');
    await expectOver('cancelled', 'declined');
    await allowMicrophone(petrs);
  });

  await step('The answer to who calls is lost', async () => {
    const names = /profiles\?.*avatar_url/;
    await petrs.route(names, () => {});
    await dial(annas);
    // Sooner than the request is given up.
    await petrs.getByRole('dialog', { name: 'Звонок: Участник' }).waitFor({ timeout: 25_000 });
    await petrs.unroute(names);
    await press(petrs, 'Отклонить');
    await expectOver('declined');
  });

  await step('Пётр answers without a microphone', async () => {
    await refuseMicrophone(petrs);
    await dial(annas);
    await press(petrs, 'Ответить');
    await petrs.getByText('Нет доступа к микрофону').waitFor();
    await expectOver(expect.stringMatching(/failed|missed/));
  });

  await step('He calls without one', async () => {
    await dial(petrs);
    await expectOver('failed');
  });
});

test('other devices and other callers leave a call in peace', async () => {
  const { petr, chat, annas, petrs, expectRecords } = await twoInAChat();
  const irina = await journeys.signUp({ name: 'Ирина Белова' });
  await makeTeam(personOf(irina), personOf(petr));
  const otherChat = await beginChat(irina, petr);
  const laptop = await newDevice(journeys, petr);

  // A page that opens in the middle of the ringing finds the call, and a link without a token declines nothing. Signed
  // in without his password, it can't open the key that the others share.
  await dial(annas);
  await expect.poll(async () => (await held(petrs)).ringtones).toBe(1);
  await laptop.goto(`${journeys.server.url}/?call=1&c=${chat}&k=a&decline=1&from=mail`);
  await press(laptop, 'Ответить');
  expect(new URL(laptop.url()).search).toBe('?from=mail');
  await expectEnded(petrs);
  await expectMedia([annas, laptop]);

  // A device that was offline neither rings for the answered call nor ends it, whatever its user does with a late push.
  const tablet = await newDevice(journeys, petr);
  await petrs.close();
  const asked = tablet.waitForResponse('**/rpc/my_dm_calls');
  await tablet.goto(journeys.server.url);
  await asked;
  await tablet.evaluate((detail) => window.dispatchEvent(new CustomEvent('doroz-call-decline', { detail })), {
    conversationId: chat,
  });
  await tablet.waitForResponse('**/rpc/my_dm_calls');
  await expectEnded(tablet);
  await tablet.close();

  const irinas = await openChatWith(journeys, irina, 'Соколов П.');
  await dial(irinas);
  await shown(irinas, 'Занято');
  await expectEnded(irinas);
  await expect.poll(() => outcomes(journeys, otherChat)).toEqual(['busy']);
  await expectMedia([annas, laptop]);
  await expectRecords();
  await press(laptop, 'Завершить звонок');
  await expectEnded(annas, laptop);
  await expectRecords('completed');
});

test('of two devices that answer at once one has the call, and a wrong clock keeps none from ringing', async () => {
  const { petr, annas, petrs, expectRecords } = await twoInAChat();
  const phone = await newDevice(journeys, petr);
  await phone.addInitScript(() => {
    const now = () => RealDate.now() + 180_000;
    const RealDate = Date;
    window.Date = new Proxy(RealDate, {
      construct: (_, values) => Reflect.construct(RealDate, values.length > 0 ? values : [now()]),
      get: (_, name) => (name === 'now' ? now : Reflect.get(RealDate, name)),
    });
  });
  await phone.goto(journeys.server.url);

  await dial(annas);
  await Promise.all([petrs, phone].map(ringing));
  const answers: (() => Promise<void>)[] = [];
  for (const page of [petrs, phone]) {
    await page.route('**/rpc/answer_dm_call', (route) => void answers.push(() => route.continue()));
    await press(page, 'Ответить');
  }
  await expect.poll(() => answers.length).toBeGreaterThan(1);
  for (const page of [petrs, phone]) await page.unroute('**/rpc/answer_dm_call');
  // A page that has waited too long has asked again by now.
  await Promise.allSettled(answers.map((answer) => answer()));
  const isInCall = () => Promise.all([petrs, phone].map((page) => callScreen(page).isVisible()));
  await expect.poll(async () => (await isInCall()).filter(Boolean).length).toBe(1);
  const [holder, other] = (await isInCall())[0] ? [petrs, phone] : [phone, petrs];
  await expectEnded(other);
  await expectMedia([annas, holder]);
  await expectRecords();
  await press(holder, 'Завершить звонок');
  await expectEnded(annas, holder);

  await dial(annas);
  await Promise.all([petrs, phone].map(ringing));
  await tells(annas, 'Отклонили', press(phone, 'Отклонить'));
  await expectEnded(annas, petrs, phone);
  await expectRecords('completed', 'declined');
});

test('another call in the same chat harms none, and whoever rings back or dials again at once is heard', async () => {
  const { anna, annas, petrs, expectRecords } = await twoInAChat();
  const tablet = await openChatWith(journeys, anna, 'Соколов П.');
  await step('Another device of Анна calls during the call', async () => {
    await dial(annas);
    await press(petrs, 'Ответить');
    await expectMedia([annas, petrs]);
    await dial(tablet);
    await shown(tablet, 'Ожидание ответа');
    await press(tablet, 'Завершить звонок');
    await expectEnded(tablet);
    await tablet.close();
    await expectMedia([annas, petrs]);
    await press(petrs, 'Завершить звонок');
    await expectEnded(annas, petrs);
    await expectRecords('cancelled', 'completed');
  });

  await step('Пётр rings back before the backend has heard that he declined', async () => {
    await dial(annas);
    await ringing(petrs);
    const ends: (() => Promise<void>)[] = [];
    await petrs.route('**/rpc/end_dm_call', (route) => void ends.push(() => route.continue()));
    await press(petrs, 'Отклонить');
    const heardBoth = annas.waitForResponse(
      async (answer) => answer.url().endsWith('/my_dm_calls') && (await answer.json()).length === 2,
    );
    await dial(petrs);
    await heardBoth;
    await Promise.allSettled(ends.map((end) => end()));
    await petrs.unroute('**/rpc/end_dm_call');
    await press(annas, 'Ответить');
    await expectMedia([annas, petrs]);
    await press(annas, 'Завершить звонок');
    await expectEnded(annas, petrs);
    await expectRecords('cancelled', 'completed', 'declined', 'completed');
  });

  await step('Анна gives up while nothing gets through, and dials again', async () => {
    await annas.route('**/rpc/ring_dm_call', (route) => route.abort());
    for (const isLast of [false, true]) {
      const asked = annas.waitForRequest('**/rpc/ring_dm_call');
      await dial(annas);
      await asked;
      if (!isLast) await press(annas, 'Завершить звонок');
    }
    await annas.unroute('**/rpc/ring_dm_call');
    await expectRecords('cancelled', 'completed', 'declined', 'completed', 'cancelled');
    await press(petrs, 'Ответить');
    await expectMedia([annas, petrs]);
    await press(annas, 'Завершить звонок');
    await expectEnded(annas, petrs);
    await expectRecords('cancelled', 'completed', 'declined', 'completed', 'cancelled', 'completed');
  });
});

test('people talk on devices that share no key, and a reload loses no ringing call and leaves nobody waiting', async () => {
  const { anna, petr, annas, petrs, expectRecords } = await twoInAChat();
  await annas.close();
  // Both are signed in here without their passwords.
  const annasTablet = await openChatWith(journeys, anna, 'Соколов П.');
  await dial(annasTablet);
  await ringing(petrs);
  await petrs.reload();
  await press(petrs, 'Ответить');
  await expectMedia([annasTablet, petrs]);
  await press(petrs, 'Завершить звонок');
  await expectEnded(annasTablet, petrs);
  await dial(annasTablet);
  await ringing(petrs);
  await annasTablet.reload();
  await expectEnded(petrs);
  await petrs.close();
  await expectRecords('completed', 'cancelled');

  await dockChats(annasTablet).click();
  await chatRow(annasTablet, 'Соколов П.').click();
  const petrsLaptop = await openChatWith(journeys, petr, 'Крылова А.');
  await dial(annasTablet, 'Видеозвонок');
  await press(petrsLaptop, 'Ответить');
  await expectMedia([annasTablet, petrsLaptop], { video: true });
  await petrsLaptop.reload();
  await expectEnded(annasTablet, petrsLaptop);
  await dockChats(petrsLaptop).click();
  await chatRow(petrsLaptop, 'Крылова А.').click();

  await dial(petrsLaptop);
  await press(annasTablet, 'Отклонить');
  await shown(petrsLaptop, 'Отклонили');
  await expectEnded(annasTablet, petrsLaptop);
  await expectRecords('completed', 'cancelled', 'completed', 'declined');
});

test("the phone's own call screen shows, answers and declines calls", async () => {
  const { anna, petr, chat, annas, expectRecords } = await annaCallsPetr();
  const phone = await newDevice(journeys, petr);
  const asked = () => phone.evaluate(() => window.phoneShell.calls.map(({ method }) => method));
  const tell = (event: string, payload: object) =>
    phone.evaluate(([name, detail]) => window.phoneShell.tell(name, detail), [event, payload] as const);

  // He answers while the application is closed.
  const rung = annas.waitForResponse('**/rpc/ring_dm_call');
  await dial(annas);
  const invite = { conversationId: chat, fromId: anna.user.id, kind: 'audio', id: await (await rung).json() };
  await phone.addInitScript(installPhoneShell, { ...invite, call_wake_accept: 'TRUE' });
  await phone.goto(journeys.server.url);
  await expectMedia([annas, phone]);
  await press(annas, 'Завершить звонок');
  await expectEnded(annas, phone);
  expect(await asked()).toEqual(expect.arrayContaining(['setInCall', 'dismissIncoming', 'restoreAfterCall']));

  // The shell repeats the answered call: it must neither ring nor answer the next one.
  await tell('incomingCall', { ...invite, call_wake_accept: '1' });
  await dial(annas, 'Видеозвонок');
  await ringing(phone);
  await tell('incomingCall', { ...invite, call_wake_accept: '1' });
  await expect.poll(async () => (await held(phone)).ringtones).toBe(1);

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
  const { petr, chat, annas, expectRecords } = await annaCallsPetr();
  const petrs = await newDevice(journeys, petr, { host: 'app.localhost' });

  await step('Without an open page the notification declines', async () => {
    // With no page open, the service worker leaves a token and opens the link.
    await dial(annas);
    await shown(annas, 'Вызов…');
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
    await notices();
    await petrs.evaluate(() => {
      const show = ServiceWorkerRegistration.prototype.showNotification;
      // Asking for the list while one is being shown can drop it from the list.
      ServiceWorkerRegistration.prototype.showNotification = async function (...content) {
        await show.apply(this, content);
        document.body.dataset.notified = 'yes';
      };
      window.probe.setHidden(true);
    });
    await dial(annas, 'Видеозвонок');
    await petrs.locator('body[data-notified]').waitFor();
    expect(await notices()).toEqual(['Крылова А.: Входящий видеозвонок']);
    await petrs.evaluate((detail) => window.dispatchEvent(new CustomEvent('doroz-call-decline', { detail })), {
      conversationId: chat,
    });
    await expectEnded(annas, petrs);
    await expect.poll(notices).toEqual([]);
  });

  await step('Without a page and without a device for pushes nobody can be rung', async () => {
    await expectRecords('declined', 'declined');
    await petrs.close();
    await petr.client.from('push_tokens').delete().eq('user_id', petr.user.id);
    await dial(annas);
    await shown(annas, 'Соединение устанавливается...');
    await expectEnded(annas);
    await expectRecords('declined', 'declined', 'failed');
  });
});
