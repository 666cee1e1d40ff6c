import { chromium, type Page } from 'playwright-core';
import { buildApplication } from '../../e2e/buildApplication.ts';
import { findBrowser } from '../../e2e/findBrowser.ts';
import { signUpUser, startTestServer } from '../../server/testing/testServer.ts';

/** How the task list behaves in a browser when a space has ten thousand tasks. */
const TASKS = 10_000;
const LONGEST_STEP_MS = 50;

export async function measureTasks(): Promise<boolean> {
  const server = await startTestServer({ pagesDir: await buildApplication() });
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
    const { data } = await client.auth.getSession();
    const localStorage = [{ name: 'sb-localhost-auth-token', value: JSON.stringify(data.session) }];
    const device = await browser.newContext({
      viewport: { width: 390, height: 844 },
      storageState: { cookies: [], origins: [{ origin: server.url, localStorage }] },
    });
    const page = await device.newPage();
    await page.addInitScript(watchSteps);

    const measured = {
      'first visit': await measure(page, () => openTasks(page, server.url)),
      'from the device': await measure(page, async () => {
        // The server answers late: what shows is the device's copy.
        await page.route('**/rest/v1/tasks*', (route) => setTimeout(() => route.continue(), 3000));
        await openTasks(page, server.url);
      }),
      refresh: await measure(page, () => page.waitForTimeout(6000)),
      typing: await measure(page, () =>
        page.getByRole('searchbox').first().pressSequentially('столешницы 77', { delay: 60 }),
      ),
      scrolling: await measure(page, () => scroll(page)),
    };
    console.table(measured);
    return [measured.typing, measured.scrolling].every((steps) => steps['longest step, ms'] <= LONGEST_STEP_MS);
  } finally {
    await browser.close();
    await server.close();
  }
}

async function openTasks(page: Page, url: string): Promise<void> {
  await page.goto(url);
  await page.locator('[data-tour="app-dock"]').getByRole('button').nth(2).click();
  await page.getByText('Отгрузить столешницы, заказ 1', { exact: true }).waitFor();
}

async function scroll(page: Page): Promise<void> {
  await page.mouse.move(200, 500);
  for (let turn = 0; turn < 60; turn++) {
    await page.mouse.wheel(0, 900);
    await page.waitForTimeout(16);
  }
}

/** Runs in the page: the browser reports every step in which it could not have answered its user for 50 ms. */
function watchSteps(): void {
  const steps: number[] = [];
  Object.assign(window, { longSteps: steps });
  new PerformanceObserver((list) => {
    for (const { duration } of list.getEntries()) steps.push(duration);
  }).observe({ type: 'longtask', buffered: true });
}

async function measure(page: Page, work: () => Promise<unknown>) {
  await page.evaluate(() => (window as unknown as { longSteps: number[] }).longSteps?.splice(0));
  const began = performance.now();
  await work();
  const total = Math.round(performance.now() - began);
  await page.waitForTimeout(300);
  const steps = await page.evaluate(() => (window as unknown as { longSteps: number[] }).longSteps);
  return { 'longest step, ms': Math.max(0, ...steps), 'long steps': steps.length, 'in all, ms': total };
}
