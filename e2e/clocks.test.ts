/*
 * Checks that a device with a wrong clock still saves plans and does not renew its sign-in too
 * often. The test process and the page each have a clock of their own, and pass moves both by the
 * same amount, so the gap between them stays as the case set it. Plans are made through the page
 * and counted in the database.
 */
import type { Page } from 'playwright-core';
import { afterEach, expect, test, vi } from 'vitest';
import { startJourneys } from './journey.ts';
import { dock, press } from './screen.ts';

const journeys = await startJourneys();
afterEach(() => void vi.useRealTimers());

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

/** Time goes on for the device and for the server, which runs in this process. */
async function pass(page: Page, ms: number): Promise<void> {
  vi.setSystemTime(Date.now() + ms);
  await page.clock.fastForward(ms);
}

async function makePlan(page: Page, title: string): Promise<void> {
  await press(page, 'Новый план');
  await page.getByRole('dialog').getByRole('textbox').first().fill(title);
  await page.getByRole('dialog').getByRole('button', { name: 'Создать' }).last().click();
  await page.getByRole('dialog').waitFor({ state: 'hidden' });
}

test.each([
  ['ten minutes behind', -10 * MINUTE, -10 * MINUTE],
  ['an hour and a half ahead', 90 * MINUTE, 90 * MINUTE],
  ['three days behind', -72 * HOUR, -72 * HOUR],
  ['put back by three hours while the page is open', 3 * HOUR, 0],
])('a device whose clock is %s saves at once, and renews its sign-in once an hour', async (_, atFirst, later) => {
  // Timers stay real here, so polling and waiting still work while the date jumps.
  vi.useFakeTimers({ toFake: ['Date'] });
  const user = await journeys.signUp();
  // The clock is set before the application starts.
  const page = await journeys.open({ user, path: '/manifest.webmanifest' });
  await page.clock.install({ time: Date.now() + atFirst });
  let renewals = 0;
  page.on('request', (request) => {
    if (request.url().includes('/token?')) renewals++;
  });
  await page.goto(journeys.server.url);
  await dock(page).getByRole('button', { name: 'Планы' }).click();
  await makePlan(page, 'Заказ 0');
  // In the last case the page starts three hours ahead and is set to the process's time here, so
  // its clock runs backwards under the open application.
  if (later !== atFirst) await page.clock.setSystemTime(Date.now() + later);

  const titles = async () =>
    (await journeys.server.database.query('select title from tasks where user_id = $1 order by title', [user.user.id]))
      .rows;
  for (const hours of [1, 2, 3]) {
    await pass(page, 59 * MINUTE);
    await makePlan(page, `Заказ ${hours}`);
    // "Заказ 0" was saved before the loop, so the first round expects two titles and the third
    // four.
    await expect.poll(titles).toHaveLength(hours + 1);
  }
  expect(await page.getByText(/Нет сети|Черновик/).count()).toBe(0);
  // Three rounds of 59 minutes make 177 minutes, so four leaves room above one renewal a round.
  expect(renewals).toBeLessThanOrEqual(4);
  await page.context().close();
});
