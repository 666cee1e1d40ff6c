import { chromium, type Page } from 'playwright-core';
import { assistantOf } from '../../e2e/assistant.ts';
import { findBrowser } from '../../e2e/findBrowser.ts';
import { button, press } from '../../e2e/screen.ts';
import { buildPages } from '../../server/pages/buildPages.ts';
import { signUpUser, startTestServer } from '../../server/testing/testServer.ts';
import { LONGEST_STEP_MS, measureSteps } from './pages/longestStep.ts';
import { openSignedIn } from './pages/openSignedIn.ts';

const ITEMS = 10_000;
const ORDERS = 9;
const ITEM = 'Цемент М500';
/** From sending an order to its result card, in movements booked by hand: both from the key press to the screen. */
const SLOWEST_ORDER = 5;

/** An order to the assistant without a language model, in a warehouse of ten thousand items. */
export async function measureOrders(): Promise<boolean> {
  const server = await startTestServer({ pagesDir: await buildPages() });
  const browser = await chromium.launch({ executablePath: findBrowser(), args: ['--no-sandbox'] });
  try {
    const { client, user } = await signUpUser(server);
    await server.database.query(
      `insert into public.assets (workspace_id, name, quantity, unit)
       select w.id, case n when 1 then '${ITEM}' else 'Шуруп ' || n end, 1000, 'шт'
       from public.workspaces w, generate_series(1, $2::int) n where w.owner_id = $1`,
      [user.id, ITEMS],
    );
    await server.database.query('analyze');
    const page = await openSignedIn(browser, server.url, client);
    await page.goto(server.url);
    // The first order waits for the device's copy of the warehouse.
    await timeOrder(page, 1);
    await assistantOf(page).card('На складе: 999 шт').waitFor({ timeout: 120_000 });

    const times = { shown: [] as number[], card: [] as number[], byHand: [] as number[] };
    for (let order = 2; order < 2 + ORDERS; order++) {
      const { shown, card } = await timeOrder(page, order);
      times.shown.push(shown);
      times.card.push(card);
    }
    const steps = await measureSteps(page, () => timeOrder(page, 2 + ORDERS));

    await openStock(page);
    for (let movement = 0; movement < ORDERS; movement++) times.byHand.push(await timeByHand(page));

    // The fastest of each: whatever else the machine does only makes them slower.
    const [shown, card, byHand] = Object.values(times).map((all) => Math.min(...all));
    const longest = steps['longest step, ms'];
    console.log(`  the own message is in the page after ${shown.toFixed(0)} ms`);
    console.log(`  order to result card ${card.toFixed(0)} ms, the same movement by hand ${byHand.toFixed(0)} ms`);
    console.log(`  ×${(card / byHand).toFixed(1)} (at most ${SLOWEST_ORDER})`);
    console.log(`  longest hold of the page: ${longest} ms (at most ${LONGEST_STEP_MS})`);
    return card / byHand <= SLOWEST_ORDER && longest <= LONGEST_STEP_MS;
  } finally {
    await browser.close();
    await server.close();
  }
}

/** Timed inside the page, from the key press. The quantity tells the order's card from the earlier ones. */
async function timeOrder(page: Page, quantity: number): Promise<{ shown: number; card: number }> {
  const { field } = assistantOf(page);
  await field.fill(`Выдай ${quantity} цемента со склада на объект`);
  await page.evaluate(`{
    const times = (window.orderTimes = {});
    addEventListener('keydown', () => (times.sent = performance.now()), { once: true, capture: true });
    const holds = (selector, text) => [...document.querySelectorAll(selector)].some((part) => part.textContent.includes(text));
    const watcher = new MutationObserver(() => {
      if (holds('.chat-bubble-mine', 'Выдай ${quantity} ')) times.shown ??= performance.now() - times.sent;
      if (holds('article', '−${quantity} шт')) times.card = performance.now() - times.sent;
      if (times.card) watcher.disconnect();
    });
    watcher.observe(document.body, { childList: true, subtree: true, characterData: true });
  }`);
  await field.press('Enter');
  while (!(await page.evaluate('window.orderTimes.card'))) await page.waitForTimeout(200);
  await page.getByRole('status', { name: 'Duroz печатает' }).waitFor({ state: 'detached' });
  // The thread's reload is no part of the next measurement.
  await page.waitForTimeout(1000);
  return page.evaluate('window.orderTimes');
}

async function openStock(page: Page): Promise<void> {
  await page.evaluate('document.activeElement.blur()');
  await press(page, 'Планы');
  await press(page, 'Разделы пространства');
  await press(page, 'Мои вещи');
}

/** From the form's button to the new movement: the form closes once it is stored. */
async function timeByHand(page: Page): Promise<number> {
  await button(page, `Действия с позицией ${ITEM}`).click();
  await press(page, 'Приход');
  const form = page.getByRole('dialog', { name: 'Движение вещей' });
  await form.getByRole('radio', { name: 'Выдача' }).check();
  await form.getByLabel('Количество', { exact: true }).fill('1');
  await form.getByLabel('Откуда', { exact: true }).fill('Склад');
  await form.getByLabel('Кому / куда', { exact: true }).fill('объект');
  await page.evaluate(`{
    const times = (window.movementTimes = {});
    addEventListener('click', () => (times.sent = performance.now()), { once: true, capture: true });
    const watcher = new MutationObserver(() => {
      if (!document.body.textContent.includes('Операция создана')) return;
      times.stored = performance.now() - times.sent;
      watcher.disconnect();
    });
    watcher.observe(document.body, { childList: true, subtree: true });
  }`);
  await press(form, 'Провести операцию');
  await form.waitFor({ state: 'detached' });
  await page.getByText('Операция создана').waitFor({ state: 'detached' });
  return page.evaluate('window.movementTimes.stored');
}
