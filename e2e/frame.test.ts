import type { Page } from 'playwright-core';
import { describe, expect, test } from 'vitest';
import { DESKTOP, findFaults, startJourneys, takePictures } from './journey.ts';

const journeys = await startJourneys();
const { server } = journeys;

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first().click();
const dock = (page: Page) => page.locator('[data-tour="app-dock"]');
const place = (page: Page) => dock(page).locator('[aria-current="page"] > span:last-child').innerText();
const openPlace = (page: Page, name: string) => dock(page).getByRole('button', { name }).click();

describe('every screen of the frame can be used by everybody', () => {
  test.each(['ru', 'en'] as const)('in %s', async (language) => {
    const page = await journeys.open({ user: await journeys.signUp(), language });
    const screens: Record<string, () => Promise<unknown>> = {
      assistant: async () => {},
      chats: () => openPlace(page, language === 'ru' ? 'Чаты' : 'Chats'),
      work: () => openPlace(page, language === 'ru' ? 'Планы' : 'Plans'),
      profile: () => openPlace(page, language === 'ru' ? 'Профиль' : 'Profile'),
      search: () => page.keyboard.press('Control+k'),
      spaces: async () => {
        await page.keyboard.press('Escape');
        await page.locator('[data-tour="workspace-switch"]').click();
      },
    };
    const faults: Record<string, string[]> = {};
    for (const [name, open] of Object.entries(screens)) {
      await dock(page).waitFor();
      await open();
      await page.waitForTimeout(400);
      await takePictures(page, `${language}-${name}`);
      faults[name] = await findFaults(page);
    }
    expect(faults).toEqual(Object.fromEntries(Object.keys(screens).map((name) => [name, []])));
    await page.context().close();
  });
});

test('the way back leads through five views, and closes what lies over them first', async () => {
  const page = await journeys.open({ user: await journeys.signUp() });
  for (const name of ['Чаты', 'Планы', 'Профиль', 'Duroz', 'Профиль']) await openPlace(page, name);
  await press(page, 'Выйти из аккаунта');
  const dialog = page.getByRole('dialog', { name: 'Выйти из аккаунта?' });
  await dialog.waitFor();

  await page.goBack();
  await dialog.waitFor({ state: 'detached' });
  expect(await place(page)).toBe('Профиль');
  for (const name of ['Duroz', 'Профиль', 'Планы', 'Чаты', 'Duroz']) {
    await page.goBack();
    await expect.poll(() => place(page)).toBe(name);
  }
  await page.context().close();
});

test('a finger turns the page to the neighbouring place', async () => {
  const page = await journeys.open({ user: await journeys.signUp(), hasTouch: true, isMobile: true });
  await dock(page).waitFor();
  const touch = await page.context().newCDPSession(page);
  const swipe = async (dx: number, dy = 0) => {
    const at = (part: number) => [{ x: 195 + dx * part, y: 300 + dy * part }];
    await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0) });
    for (const part of [0.2, 0.4, 0.6, 0.8, 1]) {
      await touch.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(part) });
    }
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  };

  await swipe(-120);
  await expect.poll(() => place(page)).toBe('Планы');
  await swipe(120);
  await expect.poll(() => place(page)).toBe('Duroz');
  await swipe(-40);
  await swipe(-60, 120);
  await page.waitForTimeout(200);
  expect(await place(page)).toBe('Duroz');
  await page.context().close();
});

describe('a view that does not load', () => {
  test('is tried again by itself', async () => {
    const page = await journeys.open({ user: await journeys.signUp() });
    await page.route('**/assets/WorkView-*.js', (route) => route.abort(), { times: 1 });
    await openPlace(page, 'Планы');
    await page.getByRole('heading', { name: 'Мои планы' }).waitFor();
    await page.context().close();
  });

  test('leaves the others working', async () => {
    const page = await journeys.open({ user: await journeys.signUp() });
    await page.route('**/assets/WorkView-*.js', (route) => route.abort());
    await openPlace(page, 'Планы');
    await page.getByRole('alert').getByText('Что-то пошло не так').waitFor();
    await takePictures(page, 'broken-view');
    expect(await findFaults(page)).toEqual([]);
    await openPlace(page, 'Профиль');
    await page.getByText('Написать в поддержку').waitFor();
    await page.context().close();
  });
});

test('after the first visit the application starts without a network, and says so', async () => {
  const user = await journeys.signUp({ name: 'Анна Лесная' });
  const page = await journeys.open({ user, host: 'app.localhost' });
  await page.evaluate(() => navigator.serviceWorker.ready);
  await openPlace(page, 'Профиль');
  await page.getByText('Анна Лесная').waitFor();

  await page.context().setOffline(true);
  await page.goto(`${server.url.replace('localhost', 'app.localhost')}/any/place`);
  await page.getByText('Нет сети · показан кэш').waitFor();
  // Neither view was opened before the network went away.
  await openPlace(page, 'Планы');
  await page.getByRole('heading', { name: 'Мои планы' }).waitFor();
  await takePictures(page, 'offline');
  expect(await findFaults(page)).toEqual([]);
  await page.context().close();
});

test('the backend keeps its addresses beside the worker', async () => {
  const page = await journeys.open({ host: 'app.localhost' });
  await page.evaluate(() => navigator.serviceWorker.ready);
  await page.reload();
  const answer = await page.goto(`${server.url.replace('localhost', 'app.localhost')}/auth/v1/nothing`);
  expect(answer?.status()).toBe(404);
  await page.context().close();
});

test('"clear cache and session" leaves nothing of the person on the device', async () => {
  const page = await journeys.open({ user: await journeys.signUp(), host: 'app.localhost' });
  await page.evaluate(() => navigator.serviceWorker.ready);
  // A screen that breaks, wherever it came from.
  await page.evaluate(() => {
    Element.prototype.scrollTo = () => {
      throw new Error('Broken');
    };
  });
  await openPlace(page, 'Планы');
  await press(page, 'Очистить кэш и сессию');
  await page.getByRole('button', { name: 'Войти' }).first().waitFor();
  expect(await page.evaluate(() => Object.keys(localStorage))).toEqual([]);
  await page.context().close();
});

test('what was found is one press away', async () => {
  const { client, user } = await journeys.signUp();
  const { data: space } = await client.from('workspaces').select('id').eq('type', 'personal').single();
  const title = 'Отгрузить столешницы';
  const { error } = await client.from('tasks').insert({ workspace_id: space?.id, title });
  expect(error).toBeNull();
  const page = await journeys.open({ user: { client, user }, viewport: DESKTOP });
  await dock(page).waitFor();
  await page.keyboard.press('Control+k');
  await page.keyboard.type('столешн');
  await page.getByRole('option', { name: title }).waitFor();
  await takePictures(page, 'found');
  await page.keyboard.press('Enter');
  await expect.poll(() => place(page)).toBe('Планы');
  await page.getByText(title).first().click();
  await page.getByRole('dialog').getByText(title).first().waitFor();
  await page.context().close();
});
