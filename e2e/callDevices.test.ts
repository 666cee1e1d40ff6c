/*
 * Sets several devices and callers on the same call and checks that one conversation survives and
 * the others end. Where the outcome hangs on timing, a route holds the requests of a page until
 * the awaited state is reached, and then lets them go. The pages are compared with the recorded
 * outcomes, which stand in the order in which the calls ended. Calls in a test follow one another
 * in the same chat, so an earlier one must be over, and its screen gone, before the next is
 * dialled.
 */
import { expect, test } from 'vitest';
import { makeTeam } from '../supabase/tests/people.ts';
import {
  beginChat,
  callScreen,
  declineByPush,
  dial,
  expectEnded,
  expectMedia,
  held,
  newDevice,
  openChatWith,
  outcomes,
  press,
  ringing,
  shown,
  tells,
  twoInAChat,
} from './calls/callers.ts';
import { chatRow, dockChats, personOf } from './chats.ts';
import { startJourneys } from './journey.ts';
import { step } from './step.ts';

const journeys = await startJourneys();

test('other devices and other callers leave a call in peace', async () => {
  const { petr, chat, annas, petrs, expectRecords } = await twoInAChat(journeys);
  const irina = await journeys.signUp({ name: 'Ирина Белова' });
  await makeTeam(personOf(irina), personOf(petr));
  const otherChat = await beginChat(irina, petr);
  const laptop = await newDevice(journeys, petr);

  // A page that opens in the middle of the ringing finds the call, and a link without a token declines nothing. Signed
  // in without his password, it can't open the key that the others share.
  await dial(annas);
  // The first device must be ringing already, so that the laptop really opens in the middle of it.
  await expect.poll(async () => (await held(petrs)).ringtones).toBe(1);
  await laptop.goto(`${journeys.server.url}/?call=1&c=${chat}&k=a&decline=1&from=mail`);
  await press(laptop, 'Ответить');
  // The parameters of the call are taken out of the address, and the one that has nothing to do
  // with it stays.
  expect(new URL(laptop.url()).search).toBe('?from=mail');
  await expectEnded(petrs);
  await expectMedia([annas, laptop]);

  // A device that was offline neither rings for the answered call nor ends it, whatever its user does with a late push.
  const tablet = await newDevice(journeys, petr);
  await petrs.close();
  // Set up before the page loads, since the response could otherwise be missed. The same goes for
  // the second wait, before the push.
  const asked = tablet.waitForResponse('**/rpc/my_dm_calls');
  await tablet.goto(journeys.server.url);
  await asked;
  const askedAgain = tablet.waitForResponse('**/rpc/my_dm_calls');
  await declineByPush(tablet, chat);
  // That nothing rings means something only after the page has asked for its calls again.
  await askedAgain;
  await expectEnded(tablet);
  await tablet.close();

  const irinas = await openChatWith(journeys, irina, 'Соколов П.');
  // `dial` is already running when `tells` starts to look, so a message that is shown briefly
  // isn't missed.
  await tells(irinas, 'Занято', dial(irinas));
  await expectEnded(irinas);
  // The busy call is recorded in the chat with Ирина; the one with Анна has no record yet, as it
  // goes on.
  await expect.poll(() => outcomes(journeys, otherChat)).toEqual(['busy']);
  await expectMedia([annas, laptop]);
  await expectRecords();
  await press(laptop, 'Завершить звонок');
  await expectEnded(annas, laptop);
  await expectRecords('completed');
});

test('of two devices that answer at once one has the call, and a wrong clock keeps none from ringing', async () => {
  const { petr, annas, petrs, expectRecords } = await twoInAChat(journeys);
  const phone = await newDevice(journeys, petr);
  // Runs before the page's own scripts, so they see nothing but the wrong clock, three minutes
  // fast.
  await phone.addInitScript(() => {
    const now = () => RealDate.now() + 180_000;
    const RealDate = Date;
    window.Date = new Proxy(RealDate, {
      // `new Date()` gets the wrong time, but a date made from given values stays right.
      // `Date.now` is replaced below, and the other static methods are passed through.
      construct: (_, values) => Reflect.construct(RealDate, values.length > 0 ? values : [now()]),
      get: (_, name) => (name === 'now' ? now : Reflect.get(RealDate, name)),
    });
  });
  await phone.goto(journeys.server.url);

  await dial(annas);
  await Promise.all([petrs, phone].map(ringing));
  const answers: (() => Promise<void>)[] = [];
  for (const page of [petrs, phone]) {
    // Holds the answers of both devices, so that they can reach the backend almost together.
    await page.route('**/rpc/answer_dm_call', (route) => void answers.push(() => route.continue()));
    await press(page, 'Ответить');
  }
  // More than one, and not exactly two, because a page may repeat its request while it is held.
  await expect.poll(() => answers.length).toBeGreaterThan(1);
  // Requests repeated from here on go through freely; just those already held are released by
  // hand.
  for (const page of [petrs, phone]) await page.unroute('**/rpc/answer_dm_call');
  // A page that has waited too long has asked again by now.
  await Promise.allSettled(answers.map((answer) => answer()));
  const isInCall = () => Promise.all([petrs, phone].map((page) => callScreen(page).isVisible()));
  await expect.poll(async () => (await isInCall()).filter(Boolean).length).toBe(1);
  // Either device may win, so the rest of the test goes by which one shows the call.
  const [holder, other] = (await isInCall())[0] ? [petrs, phone] : [phone, petrs];
  await expectEnded(other);
  await expectMedia([annas, holder]);
  await expectRecords();
  await press(holder, 'Завершить звонок');
  await expectEnded(annas, holder);

  await dial(annas);
  await Promise.all([petrs, phone].map(ringing));
  // Declining on one device counts for the person: the caller is told, and the other device stops
  // ringing too.
  await tells(annas, 'Отклонили', press(phone, 'Отклонить'));
  await expectEnded(annas, petrs, phone);
  await expectRecords('completed', 'declined');
});

test('another call in the same chat harms none, and whoever rings back or dials again at once is heard', async () => {
  const { anna, annas, petrs, expectRecords } = await twoInAChat(journeys);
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
    // The tablet's call began second but ended first, so its record stands before the completed
    // one.
    await expectRecords('cancelled', 'completed');
  });

  await step('Пётр rings back before the backend has heard that he declined', async () => {
    await dial(annas);
    await ringing(petrs);
    const ends: (() => Promise<void>)[] = [];
    // While this request is held, the backend takes the declined call for one that still rings.
    await petrs.route('**/rpc/end_dm_call', (route) => void ends.push(() => route.continue()));
    await press(petrs, 'Отклонить');
    // Анна's page has to have received both calls, the declined one and the new one, before the
    // old end is let through.
    const heardBoth = annas.waitForResponse(
      async (answer) => answer.url().endsWith('/my_dm_calls') && (await answer.json()).length === 2,
    );
    await dial(petrs);
    await heardBoth;
    // The late end must close the first call and leave the second ringing. Settled and not all,
    // since a held request may no longer be open.
    await Promise.allSettled(ends.map((end) => end()));
    await petrs.unroute('**/rpc/end_dm_call');
    await press(annas, 'Ответить');
    await expectMedia([annas, petrs]);
    await press(annas, 'Завершить звонок');
    await expectEnded(annas, petrs);
    await expectRecords('cancelled', 'completed', 'declined', 'completed');
  });

  await step('Анна gives up while nothing gets through, and dials again', async () => {
    // No ringing gets out, as if the network were gone for this one request.
    await annas.route('**/rpc/ring_dm_call', (route) => route.abort());
    for (const isLast of [false, true]) {
      // Waiting for the attempt makes sure that the call had begun before it is given up. The
      // second one is left to ring.
      const asked = annas.waitForRequest('**/rpc/ring_dm_call');
      await dial(annas);
      await asked;
      if (!isLast) await press(annas, 'Завершить звонок');
    }
    await annas.unroute('**/rpc/ring_dm_call');
    // The call that was given up has its record although its ringing was cut off, and the second
    // gets through without being dialled again.
    await expectRecords('cancelled', 'completed', 'declined', 'completed', 'cancelled');
    await press(petrs, 'Ответить');
    await expectMedia([annas, petrs]);
    await press(annas, 'Завершить звонок');
    await expectEnded(annas, petrs);
    await expectRecords('cancelled', 'completed', 'declined', 'completed', 'cancelled', 'completed');
  });
});

test('people talk on devices that share no key, and a reload loses no ringing call and leaves nobody waiting', async () => {
  const { anna, petr, annas, petrs, expectRecords } = await twoInAChat(journeys);
  await annas.close();
  // Both are signed in here without their passwords.
  const annasTablet = await openChatWith(journeys, anna, 'Соколов П.');
  await dial(annasTablet);
  await ringing(petrs);
  // The call must be found again after loading, as the page that was ringing is gone.
  await petrs.reload();
  await press(petrs, 'Ответить');
  await expectMedia([annasTablet, petrs]);
  await press(petrs, 'Завершить звонок');
  await expectEnded(annasTablet, petrs);
  await dial(annasTablet);
  await ringing(petrs);
  // Here the caller reloads: nobody is left to talk to, so the other side must stop ringing and
  // not wait for its time to run out.
  await annasTablet.reload();
  await expectEnded(petrs);
  await petrs.close();
  await expectRecords('completed', 'cancelled');

  // After the reload the chat is no longer open and has to be chosen again.
  await dockChats(annasTablet).click();
  await chatRow(annasTablet, 'Соколов П.').click();
  const petrsLaptop = await openChatWith(journeys, petr, 'Крылова А.');
  await dial(annasTablet, 'Видеозвонок');
  await press(petrsLaptop, 'Ответить');
  await expectMedia([annasTablet, petrsLaptop], { video: true });
  // A reload in the middle of a conversation ends it on both sides; it is recorded as completed,
  // the third outcome below.
  await petrsLaptop.reload();
  await expectEnded(annasTablet, petrsLaptop);
  await dockChats(petrsLaptop).click();
  await chatRow(petrsLaptop, 'Крылова А.').click();

  // The roles change: the device that reloaded must be able to call, and the other one to decline.
  await dial(petrsLaptop);
  await tells(petrsLaptop, 'Отклонили', press(annasTablet, 'Отклонить'));
  await expectEnded(annasTablet, petrsLaptop);
  await expectRecords('completed', 'cancelled', 'completed', 'declined');
});
