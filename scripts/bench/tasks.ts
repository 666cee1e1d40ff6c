import { chromium, type Page } from 'playwright-core';
import { findBrowser } from '../../e2e/findBrowser.ts';
import { buildPages } from '../../server/pages/buildPages.ts';
import { signUpUser, startTestServer } from '../../server/testing/testServer.ts';
import { LONGEST_STEP_MS, measureSteps, wheel } from './pages/longestStep.ts';
import { openSignedIn } from './pages/openSignedIn.ts';

/** How the task list behaves in a browser when a space has ten thousand tasks. */
const TASKS = 10_000;
const NEWEST = 'Отгрузить столешницы, заказ 1';

export async function measureTasks(): Promise<boolean> {
  const server = await startTestServer({ pagesDir: await buildPages() });
  const browser = await chromium.launch({ executablePath: findBrowser(), args: ['--no-sandbox'] });
  try {
    const { client, user } = await signUpUser(server);
    await server.database.query(
      `insert into public.tasks (workspace_id, user_id, title, description, due_date, status, created_at)
       select w.id, w.owner_id, 'Отгрузить столешницы, заказ ' || n,
         'Позвонить за час до выезда, взять накладную и ключ от бытовки. Дом ' || n || repeat('. Подъезд со двора', 6),
         now() + (n % 400 - 200) * interval '1 day', case when n % 3 = 0 then 'done' else 'todo' end,
         now() - n * interval '1 minute'
       from public.workspaces w, generate_series(1, $2::int) n where w.owner_id = $1`,
      [user.id, TASKS],
    );
    await server.database.query(
      `insert into public.entity_assignees (entity_type, entity_id, user_id, workspace_id, status)
       select 'task', id, user_id, workspace_id, 'accepted' from public.tasks where user_id = $1`,
      [user.id],
    );
    const page = await openSignedIn(browser, server.url, client);

    let serverDelay = 0;
    await page.route('**/rest/v1/tasks*', (route) => setTimeout(() => route.continue(), serverDelay));
    const measured = {
      'first visit': await measureSteps(page, () => openTasks(page, server.url)),
      'from the device': await measureSteps(page, async () => {
        // The server answers late: what shows is the device's copy.
        serverDelay = 3000;
        await openTasks(page, server.url);
        serverDelay = 0;
      }),
      "a colleague's change": await measureSteps(page, async () => {
        await client.from('tasks').update({ title: 'Перенесли отгрузку' }).eq('title', NEWEST);
        await page.getByText('Перенесли отгрузку').waitFor();
      }),
      typing: await measureSteps(page, () =>
        page.getByRole('searchbox').first().pressSequentially('столешницы 77', { delay: 60 }),
      ),
      scrolling: await measureSteps(page, () => wheel(page, 900)),
    };
    console.table(measured);
    const { typing, scrolling, "a colleague's change": refresh } = measured;
    return [typing, scrolling, refresh].every((steps) => steps['longest step, ms'] <= LONGEST_STEP_MS);
  } finally {
    await browser.close();
    await server.close();
  }
}

async function openTasks(page: Page, url: string): Promise<void> {
  await page.goto(url);
  await page.locator('[data-tour="app-dock"]').getByRole('button').nth(2).click();
  await page.getByText(NEWEST, { exact: true }).waitFor();
}
