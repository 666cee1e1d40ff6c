import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { join } from 'node:path';
import { type Browser, type BrowserContextOptions, chromium, type Page } from 'playwright-core';
import { afterAll, expect, onTestFinished } from 'vitest';
import { buildPages } from '../server/pages/buildPages.ts';
import { type SignedUpUser, signUpUser, startTestServer, type TestServer } from '../server/testing/testServer.ts';
import { APP_VERSION } from '../src/core/appIdentity.ts';
import { PUSH_OS_PROMPT_DONE_KEY } from '../src/push/registration/pushFlags.ts';
import { findBareBrowser } from './findBrowser.ts';
import { showInFailures } from './step.ts';

export const PHONE = { width: 390, height: 844 };
export const DESKTOP = { width: 1440, height: 900 };

/** A camera with a moving picture and a microphone with a tone, allowed without a question. */
export const FAKE_DEVICES = ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'];
/** Calls connect on a machine without a network too. */
const LOCAL_CALLS = '--allow-loopback-in-peer-connection';

export interface OpenOptions extends BrowserContextOptions {
  /** Already signed in; nobody sees the sign-in screen. */
  user?: SignedUpUser;
  /** The space that `user` was in last. */
  workspaceId?: string;
  /** Leaves the first-run wizard and the release notes, which other journeys are past. */
  isFirstVisit?: boolean;
  path?: string;
  theme?: 'light' | 'dark';
  language?: 'ru' | 'en';
  /**
   * On "localhost" the application keeps no service worker. A name below it, such as "app.localhost", is the same
   * machine and may have one.
   */
  host?: string;
  /** Another browser than the one that all journeys of the file share. */
  on?: Browser;
  /** An open loudspeaker costs the processor more than the page itself: only journeys that need one have it. */
  hasSound?: boolean;
  /** The device has never been asked to allow notifications; the question would cover other journeys' screens. */
  asksForPush?: boolean;
}

export interface Journeys {
  server: TestServer;
  browser: Browser;
  signUp(person?: Parameters<typeof signUpUser>[1]): Promise<SignedUpUser>;
  /** A page of a browser of its own, as on another device. Further pages: `page.context().newPage()`. */
  open(options?: OpenOptions): Promise<Page>;
}

export interface BrowserOptions {
  /** By default the bare browser. */
  program?: string;
  devices?: string[];
}

export async function launchBrowser({
  program = findBareBrowser(),
  devices = FAKE_DEVICES,
}: BrowserOptions = {}): Promise<Browser> {
  const args = ['--no-sandbox', LOCAL_CALLS, ...devices];
  const browser = await chromium.launch({ executablePath: program, args });
  // The first pages of all journeys open at once: one wait may span a sign-in and the start of the application.
  showInFailures(browser);
  browser.on('context', (device) => device.setDefaultTimeout(90_000));
  return browser;
}

/** The built application on a running server, for all journeys of a file: `const journeys = await startJourneys()`. */
export async function startJourneys({
  pagesDir,
  ...options
}: BrowserOptions & { pagesDir?: string } = {}): Promise<Journeys> {
  const server = await startTestServer({ pagesDir: pagesDir ?? (await buildPages()) });
  const browser = await launchBrowser(options);
  afterAll(async () => {
    await browser.close();
    await server.close();
  });

  return {
    server,
    browser,
    signUp: (person) => signUpUser(server, person),
    async open({
      user,
      workspaceId,
      isFirstVisit = false,
      path = '/',
      theme = 'light',
      language = 'ru',
      host = 'localhost',
      hasSound = false,
      asksForPush = false,
      on = browser,
      ...context
    } = {}) {
      const origin = server.url.replace('localhost', host);
      const localStorage: { name: string; value: string }[] = [
        { name: 'doroz_theme', value: theme },
        { name: 'app_language', value: language },
      ];
      if (!asksForPush) localStorage.push({ name: PUSH_OS_PROMPT_DONE_KEY, value: '1' });
      if (user) localStorage.push({ name: sessionKey(host), value: JSON.stringify(await readSession(user)) });
      if (user && workspaceId) localStorage.push({ name: `doroz_workspace_id:${user.user.id}`, value: workspaceId });
      if (!isFirstVisit) localStorage.push({ name: 'doroz:seen-release', value: APP_VERSION });
      if (user && !isFirstVisit)
        await server.database.query('update public.profiles set onboarding_completed = true where id = $1', [
          user.user.id,
        ]);
      const device = await on.newContext({
        viewport: PHONE,
        locale: language === 'ru' ? 'ru-RU' : 'en-US',
        reducedMotion: 'reduce',
        ...context,
      });
      // A page that stays open goes on asking and drawing.
      onTestFinished(() => device.close());
      const page = await device.newPage();
      page.on('pageerror', (error) => console.error('In the page:', error));
      page.on('console', (message) => {
        if (message.text().includes('ErrorBoundary')) console.error('In the page:', message.text());
      });
      if (!hasSound) await device.addInitScript('delete window.AudioContext');
      // Only before the first page, so that what it removes stays removed.
      const seeding = await page.addInitScript((entries) => {
        for (const { name, value } of entries) window.localStorage.setItem(name, value);
      }, localStorage);
      await page.goto(origin + path);
      await seeding.dispose();
      return page;
    },
  };
}

/** The backend client names its session after the host. */
const sessionKey = (host: string) => `sb-${host.split('.')[0]}-auth-token`;

async function readSession({ client }: SignedUpUser) {
  const { data } = await client.auth.getSession();
  return data.session;
}

/** What keeps people from using the screen as it stands, in both themes: by the access rules, or by its width. */
export async function findFaults(page: Page): Promise<string[]> {
  // As a script of the page its content policy would refuse it.
  await page.evaluate(readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8'));
  return page.evaluate(async () => {
    const { axe } = window as unknown as { axe: typeof import('axe-core') };
    const { classList } = document.documentElement;
    const wasDark = classList.contains('dark');
    const faults: string[] = [];
    // What turns for ever, such as a loader, is no movement to wait for.
    const isMoving = () =>
      document
        .getAnimations()
        .some(({ playState, effect }) => playState === 'running' && effect?.getTiming().iterations !== Infinity);
    for (const theme of ['light', 'dark']) {
      classList.toggle('dark', theme === 'dark');
      // Colours change by a transition, level by level of the page.
      do await new Promise((resolve) => setTimeout(resolve, 150));
      while (isMoving());
      // The second theme has the same page in other colours.
      const { violations } = await axe.run(theme === 'light' ? {} : { runOnly: ['color-contrast'] });
      for (const { id, nodes } of violations) {
        for (const node of nodes) faults.push(`${theme}, ${id}: ${node.html.slice(0, 160)}`);
      }
    }
    classList.toggle('dark', wasDark);
    if (document.documentElement.scrollWidth > window.innerWidth) faults.push('The page is wider than its window');
    return faults;
  });
}

/**
 * Pictures of the screen on a phone and a wide window, light and dark, for looking at them:
 * `PICTURES=/tmp/pictures npx vitest run --project journeys e2e/frame.test.ts`
 */
export async function takePictures(page: Page, name: string): Promise<void> {
  const folder = process.env.PICTURES;
  if (!folder) return;
  const before = page.viewportSize() ?? PHONE;
  const wasDark = await page.evaluate(() => document.documentElement.classList.contains('dark'));
  for (const [size, viewport] of Object.entries({ phone: PHONE, wide: DESKTOP })) {
    await page.setViewportSize(viewport);
    for (const theme of ['light', 'dark']) {
      await setDark(page, theme === 'dark');
      await page.waitForTimeout(300);
      await page.screenshot({ path: join(folder, `${name}-${size}-${theme}.png`) });
    }
  }
  await setDark(page, wasDark);
  await page.setViewportSize(before);
}

/** The screen as it stands can be used by everybody, and its pictures are taken. */
export async function look(page: Page, name: string): Promise<void> {
  await takePictures(page, name);
  expect(await findFaults(page), name).toEqual([]);
}

function setDark(page: Page, isDark: boolean): Promise<boolean> {
  return page.evaluate((dark) => document.documentElement.classList.toggle('dark', dark), isDark);
}
