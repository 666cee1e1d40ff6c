import { chromium, type Page } from 'playwright-core';
import { findBrowser } from '../../../e2e/findBrowser.ts';
import { buildPages } from '../../../server/pages/buildPages.ts';
import { type SignedUpUser, signUpUser, startTestServer, type TestServer } from '../../../server/testing/testServer.ts';

const LONGEST_STEP_MS = 50;

export interface WorkScene extends SignedUpUser {
  server: TestServer;
  /** His phone, signed in and still blank. */
  page: Page;
}

/** Runs a measurement of the built application with one person on a server of its own. */
export async function withWorkPage(work: (scene: WorkScene) => Promise<boolean>): Promise<boolean> {
  const server = await startTestServer({ pagesDir: await buildPages() });
  const browser = await chromium.launch({ executablePath: findBrowser(), args: ['--no-sandbox'] });
  try {
    const person = await signUpUser(server);
    const { data } = await person.client.auth.getSession();
    const localStorage = [{ name: 'sb-localhost-auth-token', value: JSON.stringify(data.session) }];
    const device = await browser.newContext({
      locale: 'ru-RU',
      viewport: { width: 390, height: 844 },
      storageState: { cookies: [], origins: [{ origin: server.url, localStorage }] },
    });
    device.setDefaultTimeout(120_000);
    return await work({ ...person, server, page: await device.newPage() });
  } finally {
    await browser.close();
    await server.close();
  }
}

export async function openWorkArea({ page, server }: WorkScene): Promise<void> {
  await page.goto(server.url);
  await page.locator('[data-tour="app-dock"]').getByRole('button').nth(2).click();
}

interface ListUse {
  /** Whose answers are held back while the list opens from the device. */
  table: string;
  /** Ends when the first row is shown. */
  open: () => Promise<unknown>;
  /** Changes a row from elsewhere, and ends when that is shown. */
  change: () => Promise<unknown>;
  search: string;
}

/** Opens, changes, scrolls and searches a long list; false when one of the last three holds up the page. */
export async function measureList(page: Page, { table, open, change, search }: ListUse): Promise<boolean> {
  let serverDelay = 0;
  await page.route(`**/rest/v1/${table}*`, (route) => setTimeout(() => route.continue(), serverDelay));
  const measured = {
    'first visit': await measure(page, open),
    'from the device': await measure(page, async () => {
      // The server answers late: what shows is the device's copy.
      serverDelay = 3000;
      await open();
      serverDelay = 0;
    }),
    "a colleague's change": await measure(page, change),
    scrolling: await measure(page, () => scroll(page)),
    typing: await measure(page, () => page.getByRole('searchbox').first().pressSequentially(search, { delay: 60 })),
  };
  console.table(measured);
  const { typing, scrolling, "a colleague's change": refresh } = measured;
  return [typing, scrolling, refresh].every((steps) => steps['longest step, ms'] <= LONGEST_STEP_MS);
}

async function scroll(page: Page): Promise<void> {
  await page.mouse.move(200, 500);
  for (let turn = 0; turn < 60; turn++) {
    await page.mouse.wheel(0, 900);
    await page.waitForTimeout(16);
  }
}

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** Time that the processor spent on it, in microseconds: what else runs on this machine doesn't count. */
  tdur?: number;
  args?: { name?: string };
}

/** How long the page could not have answered its user, at the most, while it did the work. */
async function measure(page: Page, work: () => Promise<unknown>) {
  const browser = page.context().browser()!;
  await browser.startTracing(page, { categories: ['toplevel', '__metadata'] });
  const began = performance.now();
  await work();
  const total = Math.round(performance.now() - began);
  const { traceEvents } = JSON.parse((await browser.stopTracing()).toString()) as { traceEvents: TraceEvent[] };
  const pages = traceEvents.filter(({ name, args }) => name === 'thread_name' && args?.name === 'CrRendererMain');
  const steps = traceEvents
    .filter(
      ({ name, pid, tid }) => name.endsWith('RunTask') && pages.some((page) => page.pid === pid && page.tid === tid),
    )
    .map(({ tdur = 0 }) => tdur / 1000);
  return {
    'longest step, ms': Math.round(Math.max(0, ...steps)),
    'long steps': steps.filter((step) => step > LONGEST_STEP_MS).length,
    'in all, ms': total,
  };
}
