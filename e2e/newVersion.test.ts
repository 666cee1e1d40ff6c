/*
 * Serves a private copy of the built pages and rewrites it while browsers are open, to see how the
 * service worker bridges two versions. The tests share this one directory, and each leaves its
 * change to the next: a renamed script, a tag added to index.html, and code put in front of sw.js.
 * The copy goes away only after the last test.
 */
import { cpSync, mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { buildPages } from '../server/pages/buildPages.ts';
import { startJourneys } from './journey.ts';

const pagesDir = mkdtempSync(join(tmpdir(), 'duroz-versions-'));
// The tests rename and overwrite files, so they work on a copy and leave the output of buildPages
// as it was.
cpSync(await buildPages(), pagesDir, { recursive: true });
const journeys = await startJourneys({ pagesDir });
afterAll(() => rmSync(pagesDir, { recursive: true }));

/** The next version has other files; those of the work area show whether an open page still finds its own. */
function publishNextVersion(): void {
  // The new name matches this pattern too, so a second call would find work-next.js and change
  // nothing.
  const view = readdirSync(join(pagesDir, 'assets')).find((name) => /^work-.*\.js$/.test(name))!;
  renameSync(join(pagesDir, 'assets', view), join(pagesDir, 'assets/work-next.js'));
  const worker = join(pagesDir, 'sw.js');
  // Changed bytes in sw.js are what make the browser install a new worker. The replaced name lets
  // that worker fetch the script where it now lies.
  writeFileSync(worker, readFileSync(worker, 'utf8').replaceAll(view, 'work-next.js'));
}

/** The scripts of the work area that the worker keeps for the next start. */
function keptViews(page: Page): Promise<string[]> {
  return page.evaluate(async () => {
    const name = (await caches.keys()).find((cache) => cache.includes('precache'))!;
    const kept = await (await caches.open(name)).keys();
    return kept.map(({ url }) => new URL(url).pathname).filter((path) => /\/work-.*\.js$/.test(path));
  });
}

test('a page that is open while a new version comes out goes on working', async () => {
  const page = await journeys.open({ user: await journeys.signUp(), host: 'app.localhost' });
  await page.evaluate(() => navigator.serviceWorker.ready);
  await page.locator('[data-tour="app-dock"]').waitFor();

  publishNextVersion();
  await page.evaluate(async () => {
    const registration = await navigator.serviceWorker.ready;
    // Listens before update() is called, since the new worker could take control at once and the
    // event would be missed.
    const replaced = new Promise((done) => navigator.serviceWorker.addEventListener('controllerchange', done));
    await registration.update();
    await replaced;
  });
  await expect.poll(() => keptViews(page)).toEqual(['/assets/work-next.js']);

  // The browser's own cache may have dropped the old files long ago.
  const devtools = await page.context().newCDPSession(page);
  // The old script is now gone from the server, the precache and the HTTP cache, so opening the
  // plans can't rely on fetching it.
  await devtools.send('Network.clearBrowserCache');
  await page.getByRole('button', { name: 'Планы' }).click();
  await page.getByRole('heading', { name: 'Мои планы' }).waitFor();
  await page.context().close();
});

test('whoever reloads gets the new version, and the one on the device without a network', async () => {
  const page = await journeys.open({ user: await journeys.signUp(), host: 'app.localhost' });
  const reload = async () => {
    await page.reload();
    await page.locator('[data-tour="app-dock"]').waitFor();
    return page.locator('meta[name="next-version"]').count();
  };
  // Without a controlling worker the reload without a network would have nothing to answer it.
  await page.waitForFunction(() => navigator.serviceWorker.controller);
  const start = join(pagesDir, 'index.html');
  // sw.js stays as it is, so no new worker is installed and the kept start page lacks the tag: 1
  // means the network answered, 0 the device.
  writeFileSync(start, readFileSync(start, 'utf8').replace('</head>', '<meta name="next-version"></head>'));
  expect(await reload()).toBe(1);
  await page.context().setOffline(true);
  expect(await reload()).toBe(0);
  await page.context().close();
});

test('an attached file is read though the service worker loses the request for its reader', async () => {
  // Chromium now and then does so while a new version takes over. Here it happens every time.
  const worker = join(pagesDir, 'sw.js');
  // A promise that never settles leaves the request hanging. The check of the destination spares
  // the page and its other files.
  const loseReaders = `addEventListener('fetch', (event) => {
    if (event.request.destination === 'worker') event.respondWith(new Promise(() => {}));
  });`;
  // Listeners run in the order they were added, so this one has to stand in front to answer first.
  writeFileSync(worker, loseReaders + readFileSync(worker, 'utf8'));
  const page = await journeys.open({ host: 'app.localhost' });
  await page.waitForFunction(() => navigator.serviceWorker.controller);

  const reader = readdirSync(join(pagesDir, 'assets')).find((name) => name.startsWith('spreadsheetWorker-'));
  const text = await page.evaluate(
    (address) =>
      new Promise((resolve) => {
        // Only a message settles the promise, so a reader that never starts shows as a timeout.
        const worker = new Worker(address, { type: 'module' });
        worker.onmessage = ({ data }) => resolve(data);
        worker.postMessage(new File(['Цемент,14'], 'Смета.xls'));
      }),
    `/assets/${reader}`,
  );
  expect(text).toBe('Цемент,14');
  await page.context().close();
});
