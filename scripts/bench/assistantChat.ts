import type { Page } from 'playwright-core';
import { assistantOf } from '../../e2e/assistant.ts';
import { LONGEST_STEP_MS, measureSteps } from './pages/longestStep.ts';
import { withWorkPage } from './pages/workPage.ts';

const ITEMS = 10_000;
const ORDERS = 9;

/** An order to the assistant without a language model, in a warehouse of ten thousand items. */
export const measureOrders = () =>
  withWorkPage(async ({ server, client, user, page }) => {
    const { rows } = await server.database.query<{ id: string; workspace_id: string }>(
      `insert into public.assets (workspace_id, name, quantity, unit)
       select w.id, case n when 1 then 'Цемент М500' else 'Кабель ВВГ ' || n end, 1000, 'шт'
       from public.workspaces w, generate_series(1, $2::int) n where w.owner_id = $1 returning id, workspace_id`,
      [user.id, ITEMS],
    );
    await page.goto(server.url);
    // The first order waits for the device's copy of the warehouse.
    await timeOrder(page, 1);
    await assistantOf(page).card('На складе: 999 шт').waitFor({ timeout: 120_000 });

    const token = (await client.auth.getSession()).data.session?.access_token;
    const headers = { apikey: server.anonKey, Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' };
    const times = { byHand: [] as number[], shown: [] as number[], card: [] as number[] };
    for (let order = 2; order < 2 + ORDERS; order++) {
      times.byHand.push(await timeByHand(page, headers, rows[0]));
      const { shown, card } = await timeOrder(page, order);
      times.shown.push(shown);
      times.card.push(card);
    }
    const steps = await measureSteps(page, () => timeOrder(page, 2 + ORDERS));

    // The fastest of each: whatever else the machine does only makes them slower.
    const [byHand, shown, card] = Object.values(times).map((all) => Math.min(...all));
    const longest = steps['longest step, ms'];
    console.log(`  the own message is in the page after ${shown.toFixed(0)} ms`);
    console.log(`  order to result card ${card.toFixed(0)} ms, the same movement by hand ${byHand.toFixed(0)} ms`);
    console.log(`  ×${(card / byHand).toFixed(1)}`);
    console.log(`  longest hold of the page: ${longest} ms (at most ${LONGEST_STEP_MS})`);
    return longest <= LONGEST_STEP_MS;
  });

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

/** The two requests of a movement's form, without any drawing: the insert, and the item's new balance. */
function timeByHand(page: Page, headers: Record<string, string>, item: { id: string; workspace_id: string }) {
  const movement = {
    workspace_id: item.workspace_id,
    asset_id: item.id,
    event_type: 'issued',
    quantity_change: 1,
    source_location: 'Склад',
    target_location: 'объект',
  };
  return page.evaluate(
    async ({ headers, movement }) => {
      const began = performance.now();
      const stored = await fetch('/rest/v1/inventory_events', {
        method: 'POST',
        headers,
        body: JSON.stringify(movement),
      });
      if (!stored.ok) throw new Error(await stored.text());
      await (await fetch(`/rest/v1/assets?id=eq.${movement.asset_id}`, { headers })).json();
      return performance.now() - began;
    },
    { headers, movement },
  );
}
