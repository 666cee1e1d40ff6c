import type { Page } from 'playwright-core';
import { measureSteps } from './pages/longestStep.ts';
import { fillOldCompany } from './pages/oldCompany.ts';
import { openSignedIn } from './pages/openSignedIn.ts';
import { slowDown } from './pages/slowPhone.ts';
import { type WorkScene, withWorkPage } from './pages/workPage.ts';

/**
 * How soon a phone can be worked with in a company that is three years old. `MOVEMENTS=500000 npm run bench phone`
 * measures an older one.
 */
const COMPANY = { items: 5000, movements: Number(process.env.MOVEMENTS ?? 75_000), tasks: 5000, chats: 300 };
/** Of each tab, on a new phone each. */
const VISITS = Number(process.env.VISITS ?? 3);

const AIMS = { 'first visit, ms': 3000, 'later visit, ms': 1500, 'longest step, ms': 100 };
const MOST_LOADED_MB = 8;
/** Nobody chooses a tab in the moment in which the dock appears. */
const FIRST_LOOK_MS = 1000;
const QUIET_MS = 3000;
/** Presence and notices are asked for again and again. */
const SMALL_ANSWER = 5000;

interface Tab {
  choose: (page: Page) => Promise<unknown>;
  /** What one can work with. */
  shows: string;
}

const workTab = (tab: string) => (page: Page) =>
  page.evaluate((detail) => dispatchEvent(new CustomEvent('navigate', { detail })), { view: 'tasks', tab });

const TABS: Record<string, Tab> = {
  stock: { choose: workTab('sklad'), shows: ', арт. ' },
  money: { choose: workTab('kassa'), shows: 'Счёт № 3' },
  tasks: { choose: workTab('dela'), shows: 'Отгрузить столешницы' },
  chats: { choose: (page) => dockOf(page).getByRole('button').first().click(), shows: 'Заказ готов' },
};

export const measurePhone = () =>
  withWorkPage(async (scene) => {
    await fillOldCompany(scene.server, scene.user.id, COMPANY);
    let isQuick = true;
    for (const [name, tab] of Object.entries(TABS)) {
      const measured = await measureTab(scene, tab);
      console.table({ [name]: measured });
      isQuick &&= Object.entries(AIMS).every(([what, most]) => measured[what as keyof typeof AIMS] <= most);
    }

    const phone = await openPhone(scene);
    await phone.start();
    for (const { choose } of [TABS.stock, TABS.money]) await choose(phone.page).then(phone.comesToRest);
    const loaded = phone.loadedBytes() / 1e6;
    console.log(`  stock and money together load ${loaded.toFixed(1)} MB (at most ${MOST_LOADED_MB})`);
    return isQuick && loaded <= MOST_LOADED_MB;
  });

/** Medians, since this machine may be busy with other work. What the page's own processor did is free of that. */
async function measureTab(scene: WorkScene, tab: Tab) {
  const phones: { first: Visit; later: Visit }[] = [];
  for (let visit = 0; visit < VISITS; visit++) {
    const phone = await openPhone(scene);
    phones.push({ first: await measureVisit(phone, tab), later: await measureVisit(phone, tab) });
    await phone.page.context().close();
  }
  const median = (figure: (visits: { first: Visit; later: Visit }) => number) =>
    phones.map(figure).sort((a, b) => a - b)[VISITS >> 1];
  return {
    'first visit, ms': median(({ first }) => first.shown),
    'of it processor': median(({ first }) => first.processor),
    'later visit, ms': median(({ later }) => later.shown),
    'of that processor': median(({ later }) => later.processor),
    'longest step, ms': median(({ first, later }) => Math.max(first.longestStep, later.longestStep)),
  };
}

type Visit = Awaited<ReturnType<typeof measureVisit>>;

async function measureVisit(phone: Phone, { choose, shows }: Tab) {
  await phone.start();
  const showing = await measureSteps(phone.page, async () => {
    await choose(phone.page);
    await phone.page.getByText(shows).locator('visible=true').first().waitFor();
  });
  const after = await measureSteps(phone.page, phone.comesToRest);
  return {
    shown: showing['in all, ms'],
    processor: showing['processor, ms'],
    longestStep: Math.max(showing['longest step, ms'], after['longest step, ms']),
  };
}

type Phone = Awaited<ReturnType<typeof openPhone>>;

async function openPhone({ page: blank, server, client }: WorkScene) {
  const page = await openSignedIn(blank.context().browser()!, server.url, client);
  page.setDefaultTimeout(120_000);
  await page.addInitScript(() => localStorage.setItem('app_language', 'ru'));
  const devtools = await slowDown(page);

  const asked = new Set<string>();
  let loadedBytes = 0;
  let lastLongAnswer = 0;
  devtools.on('Network.requestWillBeSent', ({ requestId, request }) => {
    if (request.url.includes('/rest/')) asked.add(requestId);
  });
  devtools.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    if (!asked.delete(requestId)) return;
    loadedBytes += encodedDataLength;
    if (encodedDataLength > SMALL_ANSWER) lastLongAnswer = performance.now();
  });
  devtools.on('Network.loadingFailed', ({ requestId }) => asked.delete(requestId));

  return {
    page,
    loadedBytes: () => loadedBytes,
    async start(): Promise<void> {
      // What the last page still asks for is never answered.
      asked.clear();
      await page.goto(server.url);
      await dockOf(page).waitFor();
      await page.waitForTimeout(FIRST_LOOK_MS);
    },
    /** Ends when everything is there that the page loads by itself. */
    async comesToRest(): Promise<void> {
      lastLongAnswer = performance.now();
      while (asked.size > 0 || performance.now() - lastLongAnswer < QUIET_MS) await page.waitForTimeout(100);
    },
  };
}

const dockOf = (page: Page) => page.locator('[data-tour="app-dock"]');
