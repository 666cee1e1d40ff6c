/*
 * Three journeys run calls between two browser pages and check them from both ends: what the
 * screens say, which media and locks the probe counts, and which outcomes the database keeps. They
 * cover calls that connect, calls over a relay that breaks, and calls that never come about. The
 * probe is installed before the application loads and lets a test delay the microphone, force the
 * relay and run out timers. Calls of one test share a chat, so their records pile up in order.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import {
  callScreen,
  dial,
  expectEnded,
  expectMedia,
  expire,
  held,
  outcomes,
  press,
  received,
  refuseMicrophone,
  ringing,
  shown,
  tells,
  twoInAChat,
} from './calls/callers.ts';
import { startRelay } from './calls/relay.ts';
import { bubble } from './chats.ts';
import { findFaults, startJourneys, takePictures } from './journey.ts';
import { button } from './screen.ts';
import { step } from './step.ts';

const journeys = await startJourneys();

/** The energy that arrives in the next two seconds of sound; the fake microphone beeps more often than that. */
async function loudnessAt(page: Page): Promise<number> {
  // The counters are totals since the connection began, so only a difference describes the
  // present. If 10 seconds and an energy of 0.5 have arrived, this waits until more than 12
  // seconds have; a total of 0.50005 by then gives 0.00005, which passes as silence below 0.0001.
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
    // The replacement lets later requests through at once, and the event frees those that already
    // wait; either one alone would leave some request hanging.
    window.probe.permission = async () => {};
    window.dispatchEvent(new Event('allow'));
  });

test('two people hear and see each other directly, and a muted one is not heard', async () => {
  const { annas, petrs, expectRecords } = await twoInAChat(journeys);

  // She mutes while the browser is still asking for the microphone.
  await delayMicrophone(annas);
  await dial(annas);
  await press(annas, 'Выключить микрофон');
  await allowMicrophone(annas);
  await petrs.getByRole('dialog', { name: 'Звонок: Крылова А.' }).getByText('Входящий звонок').waitFor();
  await shown(annas, 'Ожидание ответа');
  // Before he answers, the callee holds neither microphone nor connection, while the caller
  // already has one of each.
  await expect.poll(() => held(petrs)).toEqual({ tracks: 0, connections: 0, ringtones: 1, wakeLocks: 1 });
  await expect.poll(() => held(annas)).toEqual({ tracks: 1, connections: 1, ringtones: 1, wakeLocks: 1 });
  await takePictures(petrs, 'call-in');
  await takePictures(annas, 'call-out');
  expect(await findFaults(petrs)).toEqual([]);

  await press(petrs, 'Ответить');
  await shown(annas, 'Микрофон выключен');
  await shown(petrs, 'Прямое соединение');
  // Called only to let two seconds of sound arrive. The check below then takes the total since the
  // connection began, so sound that slipped out before the mute took hold would count too.
  await loudnessAt(petrs);
  expect((await received(petrs)).energy).toBeLessThan(0.0001);
  await press(annas, 'Включить микрофон');
  await expectMedia([annas, petrs]);
  for (const page of [annas, petrs]) expect(await held(page)).toMatchObject({ ringtones: 0, wakeLocks: 1 });
  await takePictures(petrs, 'call-live');
  await press(annas, 'Выключить микрофон');
  // The first window may still contain sound from before the mute, so whole new windows are
  // measured until one is silent.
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
  const { annas, petrs, expectRecords } = await twoInAChat(journeys);
  const both = [annas, petrs];
  // The probe reads this whenever a connection is made, so it must be set before dialling and
  // holds for both calls.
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
    // The probe stretches timers of 20,000 ms to an hour, so the limit runs out only here. The
    // wait for the timer starts before the toast is looked for, as the toast may not last.
    const over = expire(page, 20_000);
    await (page === petrs ? tells(page, 'Не соединилось', over) : over);
    await expectEnded(page);
  }
  await expectRecords('completed', 'completed');
});

test('a call that does not come about ends on both sides and leaves one record', async () => {
  const { annas, petrs, chat } = await twoInAChat(journeys);
  const records: unknown[] = [];
  // Ends each step: both pages must have let go of everything, and the whole list is compared, so
  // an extra record from an earlier step fails here. After the second step the list is declined,
  // cancelled.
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
    // The request reaches the server, so his page rings, but the answer is held back from hers
    // until the test releases it.
    await annas.route('**/rpc/ring_dm_call', async (route) => {
      const response = await route.fetch();
      answers.push(() => void route.fulfill({ response }));
    });
    await dial(annas);
    await ringing(petrs);
    await petrs.goBack();
    await expectEnded(annas);
    // The late answer concerns a call that is already over; it must neither bring the call back
    // nor add a record.
    answers[0]!();
    await annas.unroute('**/rpc/ring_dm_call');
    await expectOver('declined');
  });

  await step('Both call at once: two calls, each with its record', async () => {
    // Both wait for the microphone before either call is sent; otherwise the first ring could
    // reach the other page before it dials.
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
    // An answer that lists one call shows that his page has heard of hers while his own still
    // waits for the microphone.
    const passedOver = petrs.waitForResponse(
      async (answer) => answer.url().endsWith('/my_dm_calls') && (await answer.json()).length === 1,
    );
    await dial(annas);
    await passedOver;
    await press(petrs, 'Завершить звонок');
    await press(petrs, 'Отклонить');
    await expectOver('cancelled', 'declined');
    // Frees the request left over from the call he gave up. If its microphone stayed on, the next
    // step would find a live track at its end.
    await allowMicrophone(petrs);
  });

  await step('The answer to who calls is lost', async () => {
    const names = /profiles\?.*avatar_url/;
    // A handler that does nothing leaves the request pending, which differs from a failed one: no
    // error reaches the page.
    await petrs.route(names, () => {});
    await dial(annas);
    // Sooner than the request is given up.
    await petrs.getByRole('dialog', { name: 'Звонок: Участник' }).waitFor({ timeout: 25_000 });
    await petrs.unroute(names);
    await press(petrs, 'Отклонить');
    await expectOver('declined');
  });

  await step('Пётр answers without a microphone', async () => {
    // The refusal stays in force for the next step, where his own call fails because of it.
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
