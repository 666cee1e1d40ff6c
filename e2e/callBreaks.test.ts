/*
 * Puts a call through sleep, lost networks and a closed page, with each device in a browser and
 * network of its own. One pair of people and one chat serve all the steps, so the list of outcomes
 * grows from step to step and is compared as a whole. That shows both that a call was recorded and
 * that it was recorded once.
 */
import { expect, test } from 'vitest';
import {
  beginChat,
  dial,
  expectEnded,
  expectMedia,
  openChatWith,
  outcomes,
  press,
  ringing,
  shown,
} from './calls/callers.ts';
import { canMakeNetworks, openNetwork } from './calls/networks.ts';
import { startJourneys } from './journey.ts';
import { step } from './step.ts';
import { gatherTeam } from './team.ts';

const journeys = await startJourneys();

test('a call rings on two devices, lasts through sleep and other networks, and ends once', async ({ skip }) => {
  // Checked first, as the devices below can't be made without these rights.
  skip(!canMakeNetworks(), 'Needs root and iproute2, to give each device a network of its own');
  const makeDevice = await openNetwork(journeys.server);
  const [annasPhone, phone, laptop] = [await makeDevice(), await makeDevice(), await makeDevice()];
  const { anna, petr } = await gatherTeam(journeys);
  const chat = await beginChat(anna, petr);
  const expectRecords = (...expected: unknown[]) => expect.poll(() => outcomes(journeys, chat)).toEqual(expected);
  const annas = await openChatWith(journeys, anna, 'Соколов П.', { on: annasPhone.browser });
  const petrs = await openChatWith(journeys, petr, 'Крылова А.', { on: phone.browser });
  const petrsLaptop = await openChatWith(journeys, petr, 'Крылова А.', { on: laptop.browser });
  const both = [annas, petrs];

  await step('The laptop sleeps through the answer, and wakes up with its time for ringing over', async () => {
    await dial(annas);
    await Promise.all([ringing(petrs), ringing(petrsLaptop)]);
    laptop.sleep();
    await press(petrs, 'Ответить');
    await expectMedia(both);
    laptop.wake();
    await petrsLaptop.evaluate(() => window.probe.expire(45_000));
    await expectEnded(petrsLaptop);
    // The laptop must stop ringing without ending the call that the phone has answered.
    await expectMedia(both);
  });

  await step('The call outlasts a change of network on either side', async () => {
    for (const mover of [phone, annasPhone]) {
      mover.disconnect();
      // Both sides must notice the loss before the network returns, or the reconnection would go
      // untested.
      for (const page of both) await shown(page, 'Восстанавливаем связь…');
      mover.connect();
      await expectMedia(both);
    }
    // Without arguments the list has to be empty: the call is still running, and the breaks have
    // not been booked as its end.
    await expectRecords();
    await press(petrs, 'Завершить звонок');
    await expectEnded(...both);
    await expectRecords('completed');
  });

  await step('Анна gives up while a device of Пётр is offline', async () => {
    await dial(annas);
    await Promise.all([ringing(petrs), ringing(petrsLaptop)]);
    // The phone is cut off while it rings, so it learns of the cancellation only after it is
    // connected again.
    phone.disconnect();
    await press(annas, 'Завершить звонок');
    await expectEnded(annas, petrsLaptop);
    phone.connect();
    await expectEnded(petrs);
    await expectRecords('completed', 'cancelled');
  });

  await step('Анна closes the page in place of hanging up', async () => {
    await dial(annas);
    await ringing(petrs);
    phone.disconnect();
    // By default Playwright closes a page without its `beforeunload` handlers; this way it closes
    // as it would for a person.
    await annas.close({ runBeforeUnload: true });
    await expectRecords('completed', 'cancelled', 'cancelled');
    phone.connect();
    await expectEnded(petrs);
  });
});
