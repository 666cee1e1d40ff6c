import { chromium, type Page } from 'playwright-core';
import { findBrowser } from '../../../e2e/findBrowser.ts';
import { buildPages } from '../../../server/pages/buildPages.ts';
import { type SignedUpUser, signUpUser, startTestServer, type TestServer } from '../../../server/testing/testServer.ts';
import { LONGEST_STEP_MS, measureSteps, wheel } from './longestStep.ts';
import { openSignedIn } from './openSignedIn.ts';

export interface WorkScene extends SignedUpUser {
  server: TestServer;
  /** The person's phone, signed in and still blank. */
  page: Page;
}

/** Runs a measurement of the built application with one person on a server of its own. */
export async function withWorkPage(work: (scene: WorkScene) => Promise<boolean>): Promise<boolean> {
  const server = await startTestServer({ pagesDir: await buildPages() });
  const browser = await chromium.launch({ executablePath: findBrowser(), args: ['--no-sandbox'] });
  try {
    const person = await signUpUser(server);
    const page = await openSignedIn(browser, server.url, person.client);
    page.setDefaultTimeout(120_000);
    return await work({ ...person, server, page });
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
  const firstVisit = await measureSteps(page, open);
  // The device's copy is written after the rows are shown.
  await page.waitForTimeout(5000);
  const measured = {
    'first visit': firstVisit,
    'from the device': await measureSteps(page, async () => {
      // The server answers late: what shows is the device's copy.
      serverDelay = 3000;
      await open();
      serverDelay = 0;
    }),
    "a colleague's change": await measureSteps(page, change),
    scrolling: await measureSteps(page, () => wheel(page, 900)),
    typing: await measureSteps(page, () =>
      page.getByRole('searchbox').first().pressSequentially(search, { delay: 60 }),
    ),
  };
  console.table(measured);
  const { typing, scrolling, "a colleague's change": refresh } = measured;
  return [typing, scrolling, refresh].every((steps) => steps['longest step, ms'] <= LONGEST_STEP_MS);
}
