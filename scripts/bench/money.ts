/*
 * Measures how long the page is held up while somebody opens and uses the money and reports tabs
 * over a database filled in bulk. The books are filled first, then the tab is opened twice, and
 * only then do payments, typing, scrolling and the change of tabs follow. The steps build on each
 * other: later ones wait for amounts that earlier ones have inserted, so their order can't be
 * changed freely. Both openings are only printed, while the result depends on the working steps.
 */
import { LONGEST_STEP_MS, measureSteps, wheel } from './pages/longestStep.ts';
import { openWorkArea, type WorkScene, withWorkPage } from './pages/workPage.ts';

/** How the money and reports tabs behave when half of a large warehouse's movements are payments. */
const ITEMS = 20_000;
const MOVEMENTS = 100_000;

export const measureMoney = () =>
  withWorkPage(async (scene) => {
    const { page, client } = scene;
    const till = await fillBooks(scene);
    // Has to be registered before the first navigation, because an init script runs only in
    // documents that load after it.
    await page.addInitScript(() => localStorage.setItem('app_language', 'ru'));
    page.setDefaultTimeout(300_000);
    // The route handler reads this variable at each request, so assigning it is enough to slow the
    // server down or speed it up again.
    let serverDelay = 0;
    await page.route('**/rpc/warehouse_versions', (route) => setTimeout(() => route.continue(), serverDelay));

    const show = async (tab: string, shown: string) => {
      await page.evaluate((detail) => dispatchEvent(new CustomEvent('navigate', { detail })), { view: 'tasks', tab });
      await page.getByText(shown).first().waitFor();
    };
    const openMoney = () => openWorkArea(scene).then(() => show('kassa', 'Счёт № 1'));
    // The payment goes in through the client and not through the page, so the page has to learn of
    // it by itself. The text may also stand in hidden elements, hence the wait for a visible one.
    const receive = async (quantity_change: number, shown: string) => {
      await client.from('inventory_events').insert({ ...till, event_type: 'received', quantity_change });
      await page.getByText(shown).locator('visible=true').first().waitFor();
    };

    const opening = {
      'first visit': await measureSteps(page, openMoney),
      'from the device': await measureSteps(page, () => {
        // The server answers late: what shows is the device's copy.
        serverDelay = 20_000;
        return openMoney();
      }),
    };
    serverDelay = 0;
    // Runs unmeasured, so that the page is known to show new payments before the first one is
    // timed.
    await receive(3, '+3 ₽');
    const search = page.locator('input[type=search]:visible').first();
    const working = {
      "money: a colleague's payment": await measureSteps(page, () => receive(7, '+7 ₽')),
      'money: typing': await measureSteps(page, async () => {
        await search.pressSequentially('счёт 7777', { delay: 120 });
        await page.getByText('Счёт № 7777 ').waitFor();
        // The payment of 7 doesn't match the search, so its return shows that the whole list is
        // back.
        await search.fill('');
        await page.getByText('+7 ₽').waitFor();
      }),
      'money: scrolling': await measureSteps(page, () => wheel(page, 900)),
      'to the reports': await measureSteps(page, () => show('otchety', 'Главное за период')),
      "reports: a colleague's payment": await measureSteps(page, () => receive(900, '910 ₽')),
    };
    // The seeded payments are all 'consumed', so what was received adds up to 3 + 7 + 900 = 910,
    // the sum that the last step waits for.
    console.table({ ...opening, ...working });
    return Object.values(working).every((steps) => steps['longest step, ms'] <= LONGEST_STEP_MS);
  });

/** Gives the columns that put a movement on the till. */
async function fillBooks({ server: { database }, user }: WorkScene) {
  // Number 1 becomes the till and the only asset in ₽; the others are cables. The queries below
  // find the till by that unit and by its name.
  await database.query(
    `insert into public.assets (workspace_id, user_id, name, unit, quantity)
     select id, $1, case n when 1 then 'Касса' else 'Кабель ВВГ ' || n end, case n when 1 then '₽' else 'м' end, 1e7
     from public.workspaces, generate_series(1, $2::int) n where owner_id = $1`,
    [user.id, ITEMS],
  );
  // Two assets match, so each gets half of the movements: 50,000 apiece, 20 minutes apart, which
  // reaches back about 694 days. The newest payment is number 1, the one that opening the tab
  // waits for.
  await database.query(
    `insert into public.inventory_events (workspace_id, user_id, asset_id, asset_name, event_type, quantity_change, note, created_at)
     select workspace_id, user_id, id, name, 'consumed', 12.5,
       case unit when '₽' then format('[Статья: Статья %s] [Контрагент: База] Счёт № %s', n % 7, n) else '' end,
       now() - n * interval '20 minutes'
     from public.assets, generate_series(1, $1::int) n where name in ('Касса', 'Кабель ВВГ 2')`,
    [MOVEMENTS / 2],
  );
  // Refreshes the planner's statistics, which would otherwise still describe the tables before the
  // bulk insert.
  await database.query('analyze');
  const till = await database.query<{ workspace_id: string; asset_id: string; asset_name: string }>(
    `select workspace_id, id as asset_id, name as asset_name from public.assets where unit = '₽'`,
  );
  return till.rows[0];
}
