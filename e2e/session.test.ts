import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { startJourneys } from './journey.ts';

const journeys = await startJourneys();
const dock = (page: Page) => page.locator('[data-tour="app-dock"]');
const press = (page: Page, name: string) => page.getByRole('button', { name }).first().click();

test('who comes back sees his application while no request is answered', async () => {
  const page = await journeys.open({ user: await journeys.signUp({ name: 'Анна Лесная' }) });
  await dock(page).waitFor();
  await page.waitForTimeout(500);
  await page.context().route(/\/(rest|auth|functions)\/v1\//, () => {});
  const again = await page.context().newPage();
  await again.goto(page.url());
  await dock(again).waitFor({ timeout: 2000 });
  await page.context().close();
});

test('who signs out without a network is signed out in every tab, and stays so', async () => {
  const page = await journeys.open({ user: await journeys.signUp() });
  const other = await page.context().newPage();
  await other.goto(page.url());
  await Promise.all([dock(page).waitFor(), dock(other).waitFor()]);

  await page.context().route(/\/(rest|auth|functions)\/v1\//, (route) => route.abort());
  await dock(page).getByRole('button', { name: 'Профиль' }).click();
  await press(page, 'Безопасность и вход');
  await press(page, 'Выйти из аккаунта');
  await page.getByRole('dialog').getByRole('button', { name: 'Выйти' }).click();
  for (const tab of [page, other])
    await tab.getByRole('button', { name: 'Войти', exact: true }).first().waitFor({ timeout: 3000 });

  await page.context().unrouteAll();
  await other.reload();
  await other.getByRole('button', { name: 'Войти', exact: true }).first().waitFor();
  expect(await other.evaluate(() => Object.keys(localStorage).filter((key) => key.startsWith('sb-')))).toEqual([]);
  await page.context().close();
});
