/*
 * Compares how soon the built application and a nearly empty page can be used on a slowed-down
 * phone. Both are built, served by servers of their own and visited in turn by one browser, each
 * time in a fresh context. The check passes when the application's scripts stay within a fixed
 * size and its fastest visit within a fixed multiple of the other page's fastest.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { type Browser, chromium } from 'playwright-core';
import { build } from 'vite';
import { findBrowser } from '../../e2e/findBrowser.ts';
import { buildPages } from '../../server/pages/buildPages.ts';
import { startTestServer } from '../../server/testing/testServer.ts';

const SCRIPT_LIMIT_KB = 200;
const MOST_TIMES_SLOWER = 1.5;
const VISITS = 9;
/** A plain phone in a mobile network. */
const PHONE = { latency: 40, downloadThroughput: 1_250_000, uploadThroughput: 600_000, cpuSlowdown: 4 };

interface Visit {
  /** Until something can be pressed, in ms. */
  usable: number;
  /**
   * Size as transferred over the network, in units of 1024 bytes.
   */
  scriptKb: number;
}

/** A first visit up to the sign-in screen, beside that of a page with the same libraries and one button. */
export async function compareFirstVisit(): Promise<boolean> {
  const emptyPages = mkdtempSync(join(tmpdir(), 'duroz-empty-'));
  // Set ahead of both builds: Vite keeps a NODE_ENV that it finds, and another value could bring
  // React's slower development code into the comparison.
  process.env.NODE_ENV = 'production';
  await build({
    configFile: false,
    logLevel: 'warn',
    root: resolve('scripts/bench/pages/empty'),
    build: { outDir: emptyPages, emptyOutDir: true, target: 'es2022' },
  });
  const application = await startTestServer({ pagesDir: await buildPages() });
  const empty = await startTestServer({ pagesDir: emptyPages });
  const browser = await chromium.launch({ executablePath: findBrowser(), args: ['--no-sandbox'] });

  const visits: Record<'application' | 'empty', Visit[]> = { application: [], empty: [] };
  // The two pages take turns, so a spell in which the machine is busy falls on both and not on one
  // side of the ratio.
  for (let visit = 0; visit < VISITS; visit++) {
    visits.application.push(await visitFirst(browser, application.url));
    visits.empty.push(await visitFirst(browser, empty.url));
  }
  await browser.close();
  await application.close();
  await empty.close();
  rmSync(emptyPages, { recursive: true });

  // The fastest of each: whatever else the machine does only makes a visit slower.
  const usable = Math.min(...visits.application.map((visit) => visit.usable));
  const emptyUsable = Math.min(...visits.empty.map((visit) => visit.usable));
  const { scriptKb } = visits.application[0];
  // With 1,400 ms against 1,000 ms the ratio is 1.4 and passes; 1,600 ms would give 1.6 and fail.
  // Being relative, the limit depends less on how fast this machine is.
  const ratio = usable / emptyUsable;
  console.log(`  script before the sign-in screen: ${scriptKb.toFixed(0)} KB compressed (at most ${SCRIPT_LIMIT_KB})`);
  console.log(
    `  usable after ${usable.toFixed(0)} ms, a page with the same libraries after ${emptyUsable.toFixed(0)} ms`,
  );
  console.log(`  ×${ratio.toFixed(2)} (at most ${MOST_TIMES_SLOWER})`);
  return scriptKb <= SCRIPT_LIMIT_KB && ratio <= MOST_TIMES_SLOWER;
}

/**
 * A new context starts with an empty cache and storage, which is what makes each call a first
 * visit. The limits on network and processor are set before the navigation, so they hold from the
 * first byte.
 */
async function visitFirst(browser: Browser, url: string): Promise<Visit> {
  const context = await browser.newContext({ locale: 'ru-RU', viewport: { width: 390, height: 844 } });
  const page = await context.newPage();
  const devtools = await context.newCDPSession(page);
  await devtools.send('Network.enable');
  await devtools.send('Network.emulateNetworkConditions', { offline: false, ...PHONE });
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: PHONE.cpuSlowdown });

  // The type of a resource comes with its response and the final size only when loading ends, so
  // the request's id is remembered in between.
  const scripts = new Set<string>();
  let scriptBytes = 0;
  devtools.on('Network.responseReceived', ({ requestId, type }) => type === 'Script' && scripts.add(requestId));
  devtools.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    if (scripts.has(requestId)) scriptBytes += encodedDataLength;
  });

  // Returns as soon as the navigation is committed; waiting for the load event could let the
  // button appear long before anybody looks for it.
  await page.goto(url, { waitUntil: 'commit' });
  // The function gives null until a button exists and then the page's own clock, which starts with
  // the navigation. The time is therefore taken inside the page, without the delay of passing it
  // to this process.
  const button = await page.waitForFunction(() => document.querySelector('button') && performance.now());
  const usable = (await button.jsonValue()) ?? 0;
  await context.close();
  return { usable, scriptKb: scriptBytes / 1024 };
}
