/*
 * Plays what happens to a signed-in person when the session or the network changes under open
 * pages: unanswered requests, an offline sign-out, a new sign-in, an end that comes from another
 * device, and links made for somebody else. The tests share one `journeys`, which gives them
 * people, pages and the server. A second page of the same browser context shares localStorage with
 * the first and so plays another tab, while `connectClient` plays a device without a page. Pages
 * are waited for until their space is known before the test disturbs them, and the contexts are
 * closed at the end.
 */
import type { BrowserContext, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { connectClient } from '../server/testing/testServer.ts';
import { lastMail, newEmail, PASSWORD } from '../src/core/testing/accounts.ts';
import { startJourneys, takePictures } from './journey.ts';
import { dock, press } from './screen.ts';

const journeys = await startJourneys();

/** The dock is there at once; this button once the person's space is known. */
const plans = (page: Page) => dock(page).getByRole('button', { name: 'Планы' });

/** What needs a second of patience never comes on the pages that open next, so whatever they show came without it. */
const endPatience = (device: BrowserContext) =>
  device.addInitScript(() => {
    // Taken out before the replacement is put in place; otherwise the new function would call
    // itself.
    const { setTimeout } = window;
    Object.assign(window, {
      // A delay of 999 ms still runs, one of 1000 ms is dropped without a word. The 0 given back
      // is no timer's number, so clearing it later does no harm.
      setTimeout: (work: TimerHandler, ms = 0, ...values: unknown[]) =>
        ms < 1000 ? setTimeout(work, ms, ...values) : 0,
    });
  });

test('whoever comes back sees the application while no request is answered', async () => {
  const page = await journeys.open({ user: await journeys.signUp({ name: 'Анна Лесная' }) });
  await plans(page).waitFor();
  // The handler neither answers nor aborts, so requests hang. An abort would be a failure that the
  // page could react to at once. The route belongs to the context and therefore holds for the page
  // opened below as well.
  await page.context().route(/\/(rest|auth|functions)\/v1\//, () => {});
  await endPatience(page.context());
  const again = await page.context().newPage();
  await again.goto(page.url());
  await dock(again).waitFor();
  await page.context().close();
});

test('signing out without a network holds in every tab, and unsent changes wait for the next sign-in', async () => {
  const user = await journeys.signUp();
  // The form further down needs a password that the test knows, so it is set before any page
  // opens.
  await user.client.auth.updateUser({ password: 'лесной-дом-7' });
  const page = await journeys.open({ user });
  const other = await page.context().newPage();
  await Promise.all([page.reload(), other.goto(page.url())]);
  await Promise.all([plans(page).waitFor(), plans(other).waitFor()]);
  // Its part of the application loads later than the first view.
  await dock(page).getByRole('button', { name: 'Профиль' }).click();
  await page.getByRole('button', { name: 'Безопасность и вход', exact: true }).waitFor();

  // Here requests fail at once instead of hanging. Only these three paths are cut.
  await page.context().route(/\/(rest|auth|functions)\/v1\//, (route) => route.abort());
  await plans(page).click();
  await press(page, 'Новый план');
  await page.getByRole('dialog').getByRole('textbox').first().fill('Купить саморезы');
  await page.getByRole('dialog').getByRole('button', { name: 'Создать' }).last().click();
  await page.getByText('Черновик: 1').waitFor();
  await dock(page).getByRole('button', { name: 'Профиль' }).click();
  await press(page, 'Безопасность и вход');
  await press(page, 'Выйти из аккаунта');
  await page.getByText('Не отправлено изменений: 1').waitFor();
  await page.getByRole('dialog').getByRole('button', { name: 'Выйти' }).click();
  // The button was pressed in one tab only; the other has to reach the sign-in screen without
  // being touched.
  for (const tab of [page, other]) await tab.getByRole('button', { name: 'Войти', exact: true }).first().waitFor();

  await page.context().unrouteAll();
  // A reload with the network back shows that the sign-out was kept, and was not just a change of
  // what the tab displayed.
  await other.reload();
  await other.getByRole('button', { name: 'Войти', exact: true }).first().waitFor();
  // The Supabase client keeps its session under keys that begin with `sb-`, so an empty list means
  // that none is left to come back with.
  expect(await other.evaluate(() => Object.keys(localStorage).filter((key) => key.startsWith('sb-')))).toEqual([]);

  // The sign-in happens in the tab that did not write the draft, so the unsent change has to be
  // found from there too.
  await other.getByLabel('Электронная почта').fill(String(user.user.email));
  await other.getByLabel('Пароль', { exact: true }).fill('лесной-дом-7');
  await other.keyboard.press('Enter');
  // The person's own client holds the session that has ended.
  const elsewhere = connectClient(journeys.server);
  await elsewhere.auth.signInWithPassword({ email: String(user.user.email), password: 'лесной-дом-7' });
  const titles = async () => (await elsewhere.from('tasks').select('title')).data;
  // Sending goes on after the sign-in, hence the poll. The whole list is compared: a lost draft
  // would give no row, one sent twice would give two.
  await expect.poll(titles).toEqual([{ title: 'Купить саморезы' }]);
  await page.context().close();
});

test('signing in again in one window holds in the others, and whoever hides stays hidden', async () => {
  const user = await journeys.signUp({ name: 'Анна Лесная' });
  await user.client.auth.updateUser({ password: 'лесной-дом-7' });
  // Set before the first window opens, so that even its first presence has to say hidden.
  await user.client.from('profiles').update({ hide_online: true }).eq('id', user.user.id);
  const page = await journeys.open({ user });
  const other = await page.context().newPage();
  await other.goto(page.url());
  await Promise.all([plans(page).waitFor(), plans(other).waitFor()]);

  // Collects whatever was told at any time. A single `false`, however short, would stay in the set
  // and fail the last check.
  const told = new Set<boolean>();
  const watcher = (await journeys.signUp()).client.channel('doroz-presence-v1', { config: { private: true } });
  watcher.on('presence', { event: 'sync' }, () => {
    // Presence is grouped by the person's id, with an entry for each window. While nobody of that
    // id is there, the list is empty and nothing is added.
    const windows = watcher.presenceState<{ hide_online: boolean }>()[user.user.id] ?? [];
    for (const { hide_online } of windows) told.add(hide_online);
  });
  watcher.subscribe();
  // Goes on only when the watcher has really heard of the person, so that the sign-out and sign-in
  // below happen under its eyes.
  await expect.poll(() => [...told]).toEqual([true]);

  await dock(page).getByRole('button', { name: 'Профиль' }).click();
  await press(page, 'Безопасность и вход');
  await press(page, 'Выйти из аккаунта');
  await page.getByRole('dialog').getByRole('button', { name: 'Выйти' }).click();
  await other.getByRole('button', { name: 'Войти', exact: true }).first().waitFor();
  // Listening starts once the other window has left the account, so refusals that belong to the
  // sign-out itself are not counted.
  const refused: string[] = [];
  other.on('response', (answer) => {
    if (answer.status() === 401) refused.push(answer.url());
  });
  await page.getByLabel('Электронная почта').fill(String(user.user.email));
  await page.getByLabel('Пароль', { exact: true }).fill('лесной-дом-7');
  await page.keyboard.press('Enter');
  // Only the first window was given the password; the second must follow by itself, and without a
  // request refused with 401.
  await Promise.all([plans(page).waitFor(), plans(other).waitFor()]);
  await dock(other).getByRole('button', { name: 'Профиль' }).click();
  await press(other, 'Безопасность и вход');
  await expect
    .poll(() => other.getByRole('switch', { name: 'Скрыть статус «В сети»' }).getAttribute('aria-checked'))
    .toBe('true');
  expect([refused, [...told]]).toEqual([[], [true]]);
  await page.context().close();
});

test('a session that was ended on another device says so', async () => {
  const user = await journeys.signUp({ name: 'Анна Лесная' });
  await user.client.auth.updateUser({ password: 'лесной-дом-7' });
  const page = await journeys.open({ user });
  await plans(page).waitFor();
  const elsewhere = connectClient(journeys.server);
  await elsewhere.auth.signInWithPassword({ email: String(user.user.email), password: 'лесной-дом-7' });
  // The scope `others` ends the person's sessions except the one that asks, so the page loses its
  // own while this client stays signed in. The page is not reloaded and has to notice by itself.
  await elsewhere.auth.signOut({ scope: 'others' });
  await page.getByText('Вход на этом устройстве завершён. Войдите снова.').waitFor();
  await takePictures(page, 'ended');
  await page.context().close();
});

test('a deleted account says so on its other devices, also on one that was closed', async () => {
  const user = await journeys.signUp({ name: 'Анна Лесная' });
  const [open, closed] = await Promise.all([journeys.open({ user }), journeys.open({ user })]);
  await Promise.all([plans(open).waitFor(), plans(closed).waitFor()]);
  const address = closed.url();
  // Leaves the application but keeps the context with its storage, so the session is still there
  // when the address is opened again after the deletion.
  await closed.goto('about:blank');
  expect((await user.client.rpc('delete_own_account')).error).toBeNull();
  await closed.goto(address);
  for (const page of [open, closed]) {
    await page.getByText('Ваш аккаунт удалён. Войти в него больше нельзя.').waitFor();
    await page.context().close();
  }
});

test('the link of somebody else’s mail changes nothing for who is signed in, and says whose it is', async () => {
  const user = await journeys.signUp({ name: 'Анна Лесная' });
  const email = newEmail();
  await connectClient(journeys.server).auth.signUp({ email, password: PASSWORD });
  const page = await journeys.open({ user, path: lastMail(journeys.server, email).path });
  await page.getByText(`Ссылка пришла на ${email}`).waitFor();
  await takePictures(page, 'foreign-link');
  const other = await journeys.server.openSession((await journeys.signUp()).user.id);
  // Going to an address that differs only after the `#` would not load the page again, and the
  // application would not start with the tokens. The blank page between forces a full load.
  await page.goto('about:blank');
  await page.goto(
    `${journeys.server.url}/#access_token=${other.access_token}&refresh_token=${other.refresh_token}&expires_in=3600&token_type=bearer`,
  );
  await plans(page).waitFor();
  // The foreign tokens must be gone from the address, and the name in the profile must still be
  // that of the person who was signed in before.
  expect(new URL(page.url()).hash).toBe('');
  await dock(page).getByRole('button', { name: 'Профиль' }).click();
  await page.getByText('Анна Лесная').first().waitFor();

  // Some account services put the right to a new password into the address.
  const own = await journeys.server.openSession(user.user.id);
  // The same detour for a full load, this time with a session of the signed-in person and
  // `type=recovery`, which has to lead to the question for a new password.
  await page.goto('about:blank');
  await page.goto(
    `${journeys.server.url}/#access_token=${own.access_token}&refresh_token=${own.refresh_token}&expires_in=3600&token_type=bearer&type=recovery`,
  );
  await page.getByRole('button', { name: 'Задать новый пароль' }).waitFor();
  await page.context().close();
});
