/*
 * Publishes application versions by overwriting one manifest in the storage of the test server,
 * and checks what the page makes of them. In the first test the page looks again on the
 * app-update-prompt event: 61 brings up the update card, 60 takes it away. The second test opens a
 * first visit and follows the release notes to the profile. Both share the server and so the
 * manifest, which is why each publishes the version it needs itself.
 */
import { expect, test } from 'vitest';
import { connectClient } from '../server/testing/testServer.ts';
import { findFaults, startJourneys, takePictures } from './journey.ts';

const journeys = await startJourneys();
const { server } = journeys;

async function publish(versionCode: number) {
  const manifest = {
    versionCode,
    versionName: '2.1.0',
    apkUrl: `${server.url.replace('http:', 'https:')}/storage/v1/object/public/app-releases/Doroz.apk`,
    notes: 'Отчёты собираются вдвое быстрее.',
  };
  // Without upsert a second publish would fail, since latest.json is already there.
  const { error } = await connectClient(server, { key: server.serviceKey })
    .storage.from('app-releases')
    .upload('latest.json', JSON.stringify(manifest), { contentType: 'application/json', upsert: true });
  expect(error).toBeNull();
}

test('an outdated Android application waits for its update and keeps what was typed', async () => {
  // An init script acts only on later navigations. The page therefore opens on a JSON file first,
  // and the application loads at the goto below with androidBridge already in place.
  const page = await journeys.open({ user: await journeys.signUp(), path: '/manifest.webmanifest' });
  // What the phone's shell puts into its page.
  await page.addInitScript(() => Object.assign(window, { androidBridge: { postMessage() {} } }));
  await page.goto(server.url);
  await page.locator('[data-tour="app-dock"]').waitFor();
  await page.keyboard.press('Control+k');
  await page.keyboard.type('цемент');

  const checkNow = () => page.evaluate(() => window.dispatchEvent(new Event('app-update-prompt')));
  await publish(61);
  await checkNow();
  const card = page.getByRole('dialog', { name: 'Вышло обновление' });
  await card.waitFor();
  // Neither the digits nor Escape may get through to the search under the card: its field is
  // expected to read «цемент» at the end, not «цемент123».
  await page.keyboard.type('123');
  await page.keyboard.press('Escape');
  await takePictures(page, 'update');
  expect(await findFaults(page)).toEqual([]);

  await publish(60);
  await checkNow();
  await card.waitFor({ state: 'hidden' });
  expect(await page.getByRole('combobox').or(page.getByRole('searchbox')).first().inputValue()).toBe('цемент');
  await page.context().close();
});

test('a version tells once what it has brought, and the profile shows it', async () => {
  const user = await journeys.signUp();
  await user.client.from('profiles').update({ onboarding_completed: true }).eq('id', user.user.id);
  await publish(60);
  const page = await journeys.open({ user, isFirstVisit: true, asksForPush: true });
  const notes = page.getByRole('dialog', { name: 'Duroz 2.0.10' });
  await notes.waitFor();
  await page.waitForTimeout(400);
  await takePictures(page, 'release');
  expect(await findFaults(page)).toEqual([]);
  await notes.getByRole('button', { name: 'Понятно' }).click();
  // Only then comes the question about notifications.
  await page.getByRole('dialog').getByRole('button', { name: 'Позже' }).click();
  await page.reload();
  await page.getByRole('button', { name: 'Профиль' }).click();
  await page.getByRole('button', { name: 'Помощь и приложение' }).click();
  await page.getByText('Веб-версия актуальна').waitFor();
  expect(await page.getByRole('link', { name: 'Скачать для Android' }).getAttribute('href')).toContain('Doroz.apk');
  // count() does not wait, so it is asked only after the reloaded page has drawn its profile.
  expect(await notes.count()).toBe(0);
  await takePictures(page, 'profile');
  await page.context().close();
});
