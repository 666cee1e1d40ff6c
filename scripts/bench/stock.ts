/*
 * Fills a workspace with items and movements, then drives the stock tab in a browser and measures
 * how long single steps hold it. The tab is opened twice, the second time with a server call held
 * back, and then worked with in both lists. The steps have to run in this order: each starts from
 * the list the one before has left, and the movements received along the way add up to a balance
 * that a later step waits for. Opening times are only printed, while the working steps decide the
 * outcome.
 */
import type { Page } from 'playwright-core';
import type { TestServer } from '../../server/testing/testServer.ts';
import { LONGEST_STEP_MS, measureSteps, wheel } from './pages/longestStep.ts';
import { withWorkPage } from './pages/workPage.ts';

/** How the stock tab behaves in a browser when a space has a large warehouse. */
const ITEMS = 20_000;
/**
 * Has to be a whole multiple of `ITEMS`, since the quotient is bound as an integer: 100000 / 20000
 * gives each item 5 movements.
 */
const MOVEMENTS = 100_000;
const FIRST = 'Кабель ВВГ 1';

export const measureStock = () =>
  withWorkPage(async ({ server, client, user, page }) => {
    const { workspace_id, id: asset_id } = await fillWarehouse(server, user.id);
    // Runs before the page's own scripts on each load, so the Russian labels looked for below are
    // there from the first visit.
    await page.addInitScript(() => localStorage.setItem('app_language', 'ru'));
    page.setDefaultTimeout(300_000);
    let serverDelay = 0;
    // Reads `serverDelay` when a request comes in, so a later change of the variable holds for the
    // requests after it.
    await page.route('**/rpc/warehouse_versions', (route) => setTimeout(() => route.continue(), serverDelay));

    const choose = async (list: string) => {
      await page.getByRole('radio', { name: list }).click();
      await page.locator('article').first().waitFor();
    };
    const search = page.locator('input[type=search]:visible').first();
    const type = async (field = search) => {
      await field.pressSequentially('кабель 77', { delay: 120 });
      // Emptied again, so that the next step finds the whole list.
      await field.fill('');
    };
    const receive = async (quantity_change: number, shown: string) => {
      const movement = { workspace_id, asset_id, asset_name: FIRST, event_type: 'received', quantity_change };
      await client.from('inventory_events').insert(movement);
      await page.locator('article', { hasText: shown }).first().waitFor();
    };

    // The properties are awaited in the order written: the first visit has to come before the one
    // that shows the device's copy.
    const opening = {
      'first visit': await measureSteps(page, () => openStock(page, server.url)),
      'first visit, movements': await measureSteps(page, () => choose('Движения')),
      'from the device': await measureSteps(page, () => {
        // The server answers late: what shows is the device's copy.
        serverDelay = 10_000;
        return openStock(page, server.url);
      }),
      'from the device, movements': await measureSteps(page, () => choose('Движения')),
    };
    serverDelay = 0;
    // Not measured. Once +3 shows, the page is taking in news again, and the timed steps can rely
    // on it.
    await receive(3, '+3');
    // The 905 awaited below is 100 in stock, less 5 movements of 1 issued, plus 3, 7 and 800
    // received.
    const working = {
      "movements: a colleague's": await measureSteps(page, () => receive(7, '+7')),
      'movements: typing': await measureSteps(page, type),
      'movements: scrolling': await measureSteps(page, () => wheel(page, 900)),
      'to the balances': await measureSteps(page, async () => {
        await page.locator('[data-work-scroll]').evaluate((list) => list.scrollTo(0, 0));
        await choose('Остатки');
      }),
      "balances: a colleague's movement": await measureSteps(page, () => receive(800, '905')),
      'balances: typing': await measureSteps(page, type),
      'balances: scrolling': await measureSteps(page, () => wheel(page, 900)),
      'balances: to the last item': await measureSteps(page, async () => {
        const last = page.getByText(`Кабель ВВГ ${ITEMS}`, { exact: true });
        // One jump to the end may not do, as the list can grow while further rows are drawn, so
        // the height is read anew each time.
        while (!(await last.isVisible())) {
          await page.locator('[data-work-scroll]').evaluate((list) => list.scrollTo(0, list.scrollHeight));
        }
      }),
      'picking an item': await measureSteps(page, async () => {
        await choose('Движения');
        await page.getByRole('button', { name: 'Приход', exact: true }).click();
        await type(page.getByPlaceholder('Найти позицию…'));
      }),
    };
    console.table({ ...opening, ...working });
    return Object.values(working).every((steps) => steps['longest step, ms'] <= LONGEST_STEP_MS);
  });

/** Gives the item that stands first. */
async function fillWarehouse({ database }: TestServer, userId: string) {
  // Items go round the 40 shelves: item 1 stands on shelf 1, item 40 on shelf 40 and item 41 on
  // shelf 1 again.
  await database.query(
    `with shelves as (
       insert into public.asset_sections (workspace_id, name, sort_order)
       select id, 'Стеллаж ' || n, n from public.workspaces, generate_series(1, 40) n where owner_id = $1 returning *
     )
     insert into public.assets (workspace_id, user_id, section_id, name, description, quantity)
     select workspace_id, $1, id, 'Кабель ВВГ ' || n, 'Бухта 100 м', 100
     from generate_series(1, $2::int) n join shelves on sort_order = (n - 1) % 40 + 1`,
    [userId, ITEMS],
  );
  await database.query(
    `insert into public.inventory_events
       (workspace_id, user_id, asset_id, asset_name, event_type, quantity_change, source_location, target_location, note, created_at)
     select workspace_id, user_id, id, name, 'issued', 1, 'Склад', 'Бригада Иванова', 'На объект Лесная, дом 5',
       now() - random() * interval '2 years'
     from public.assets, generate_series(1, $1::int)`,
    [MOVEMENTS / ITEMS],
  );
  await database.query('analyze');
  const first = await database.query<{ id: string; workspace_id: string }>(
    'select id, workspace_id from public.assets where name = $1',
    [FIRST],
  );
  return first.rows[0];
}

async function openStock(page: Page, url: string): Promise<void> {
  await page.goto(url);
  await page.locator('[data-tour="app-dock"]').waitFor();
  await page.evaluate(() => dispatchEvent(new CustomEvent('navigate', { detail: 'resources' })));
  // Exact, because the name of item 1 is also the beginning of that of item 10.
  await page.getByText(FIRST, { exact: true }).waitFor();
}
