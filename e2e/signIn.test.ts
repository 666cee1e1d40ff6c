/*
 * Walks through the ways into the application as a newcomer or a returning person would: signing
 * up with a mailed code or link, signing in, replacing a forgotten password, and what is said when
 * one of these fails. The small helpers fill the forms and press the button but leave the outcome
 * to the caller, so the same helper serves for success and refusal. Codes and links are read from
 * the test server's mail once the screen has moved on, and separate clients play strangers or
 * check which password holds. Server and mail are shared, so newcomers get fresh addresses.
 */
import type { Page } from 'playwright-core';
import { describe, expect, test, vi } from 'vitest';
import { connectClient } from '../server/testing/testServer.ts';
import { lastMail, newEmail, PASSWORD } from '../src/core/testing/accounts.ts';
import { findFaults, startJourneys, takePictures } from './journey.ts';
import { press } from './screen.ts';
import { step } from './step.ts';

const journeys = await startJourneys();
const { server } = journeys;

/**
 * Exact, because a loose match ignores case and takes parts of a label: «Пароль» would also find
 * «Новый пароль».
 */
const field = (page: Page, name: string) => page.getByLabel(name, { exact: true });
/**
 * Reads the text once, as it is at that moment. The alert is on the screen without an error too,
 * with empty text, so callers poll until the message they expect has arrived.
 */
const error = (page: Page) => page.getByRole('alert').innerText();
const isInside = (page: Page) => page.locator('[data-tour="app-dock"]').waitFor();

/** A newcomer is greeted before the application opens. */
async function passGreeting(page: Page) {
  await press(page, 'Перейти к Zerud');
  await isInside(page);
}

/**
 * Returns right after the press. `fill` replaces what a field held, so the form can be filled
 * again after a refusal.
 */
async function fillSignUp(page: Page, email: string, password = PASSWORD) {
  await field(page, 'ФИО').fill('Анна Лесная');
  await field(page, 'Электронная почта').fill(email);
  await field(page, 'Пароль').fill(password);
  await press(page, 'Зарегистрироваться');
}

async function fillSignIn(page: Page, email: string, password: string) {
  await field(page, 'Электронная почта').fill(email);
  await field(page, 'Пароль').fill(password);
  await press(page, 'Войти');
}

/**
 * Starts from inside the application and ends only when the sign-in heading is there, so callers
 * can use the form at once.
 */
async function signOut(page: Page) {
  await page.getByRole('navigation', { name: 'Главное меню' }).getByRole('button', { name: 'Профиль' }).click();
  await press(page, 'Безопасность и вход');
  await press(page, 'Выйти из аккаунта');
  await page.getByRole('dialog').getByRole('button', { name: 'Выйти' }).click();
  await page.getByRole('heading', { name: 'Вход по логину' }).waitFor();
}

/** Somebody who has an account with a password. */
async function signUp(page: Page): Promise<string> {
  // Expects the sign-up form to be open already. The mail is read only after the screen says that
  // the code was sent; before that there might be none. No button follows the code: its sixth
  // digit sends it.
  const email = newEmail();
  await fillSignUp(page, email);
  await page.getByText('Код отправлен').waitFor();
  await field(page, '6-значный код из письма').fill(lastMail(server, email).code);
  await passGreeting(page);
  return email;
}

test('a newcomer signs up with the mailed code, signs out and comes back with the password', async () => {
  const page = await journeys.open();
  await press(page, 'Создать аккаунт');
  const email = newEmail();
  await fillSignUp(page, email);
  const codeField = field(page, '6-значный код из письма');
  await codeField.fill('000000');
  // Somebody else signs up with the same address meanwhile, which must not cost the newcomer the password.
  await connectClient(server).auth.signUp({ email, password: 'чужой пароль' });
  // The message belongs to the wrong code typed above. It has to appear even though another
  // sign-up for the same address came in between.
  await expect.poll(() => error(page)).toBe('Неверный или устаревший код подтверждения.');
  await page.getByText('Уже открыли ссылку из письма?').waitFor();
  // A digit too many changes nothing: a refused code does not go out again by itself.
  let checks = 0;
  // Attached after the refused check, so that one is not counted and the number has to stay at 0.
  page.on('request', (request) => {
    if (request.url().includes('/auth/v1/verify')) checks++;
  });
  await codeField.press('1');
  // A request that must not come cannot be waited for, so it gets 300 ms in which it would show.
  await page.waitForTimeout(300);
  expect(checks).toBe(0);
  await takePictures(page, 'code');
  // The seventh digit was not taken in: the field still holds the six that were refused.
  expect(await codeField.inputValue()).toBe('000000');

  const { code } = lastMail(server, email);
  // Spaces as they come along with a copied code: 123456 is filled in as « 1 2 3 4 5 6 », 13
  // characters, and has to be understood as the six digits.
  await codeField.fill(` ${[...code].join(' ')} `);
  await passGreeting(page);

  await signOut(page);
  expect(await field(page, 'Пароль').inputValue()).toBe('');
  await fillSignIn(page, email, 'не тот пароль');
  await expect.poll(() => error(page)).toBe('Неверная почта или пароль.');
  // A refused password stays in the field to be corrected, whereas signing out, above, leaves the
  // field empty.
  expect(await field(page, 'Пароль').inputValue()).toBe('не тот пароль');
  // Getting in with this password also proves that the stranger's sign-up in the meantime did not
  // put another in its place.
  await field(page, 'Пароль').fill(PASSWORD);
  await page.keyboard.press('Enter');
  await isInside(page);
  await signOut(page);
  expect(await field(page, 'Электронная почта').inputValue()).toBe(email);
  await page.context().close();
});

test('the link of a sign-up lets its own browser in, and asks for a password anywhere else', async () => {
  const own = await journeys.open({ path: '/?signup=1' });
  const ownEmail = newEmail();
  await fillSignUp(own, ownEmail);
  await own.getByText('Код отправлен').waitFor();
  // The same page that signed up opens the link, so no password is asked for and the greeting
  // comes next.
  await own.goto(new URL(lastMail(server, ownEmail).path, server.url).href);
  await passGreeting(own);
  await own.context().close();

  const email = newEmail();
  // This client plays whoever signed up with an address and a password of their own choice. The
  // link is then opened in a browser that knows nothing of that sign-up.
  const stranger = connectClient(server).auth;
  await stranger.signUp({ email, password: 'чужой пароль', options: { data: { full_name: 'Анна Лесная' } } });
  const page = await journeys.open({ path: lastMail(server, email).path });
  await field(page, 'Новый пароль').waitFor();
  await page.getByText('Почта подтверждена. Ссылка открыта не в том браузере').waitFor();
  await takePictures(page, 'first-password');
  // Checked before a new password is set: opening the link was enough to make the one from the
  // sign-up useless.
  expect((await stranger.signInWithPassword({ email, password: 'чужой пароль' })).error?.code).toBe(
    'invalid_credentials',
  );
  await field(page, 'Новый пароль').fill(PASSWORD);
  await press(page, 'Задать новый пароль');
  await passGreeting(page);
  await page.context().close();
  // The first address kept the password of its sign-up, the second got it through the link. Both
  // are tried with a new client, which has no earlier session to lean on.
  for (const address of [ownEmail, email]) {
    expect(
      (await connectClient(server).auth.signInWithPassword({ email: address, password: PASSWORD })).error,
    ).toBeNull();
  }
});

test('a forgotten password is replaced through the mailed link', async () => {
  const page = await journeys.open();
  await press(page, 'Создать аккаунт');
  const email = await signUp(page);
  await signOut(page);
  await step('The link is asked for', async () => {
    await field(page, 'Электронная почта').fill(email);
    await press(page, 'Забыли пароль?');
    // The browser's back button must lead from the question for the link to the sign-in form, not
    // out of the application.
    await page.goBack();
    await page.getByRole('heading', { name: 'Вход по логину' }).waitFor();
    await press(page, 'Забыли пароль?');
    await takePictures(page, 'forgot');
    await press(page, 'Отправить ссылку');
    await page.getByText('Письмо для восстановления пароля отправлено').waitFor();
  });

  // Kept for the whole test, as the last step opens the same link a second time.
  const { path } = lastMail(server, email);
  // A tab of the same browser, opened while signed out. It is not touched again until the new
  // password is saved, and must then have come in by itself.
  const oldTab = await page.context().newPage();
  await oldTab.goto(server.url);
  await page.goto(new URL(path, server.url).href);
  const newPassword = field(page, 'Новый пароль');
  await step('Neither a short password nor the old one is taken', async () => {
    // Five letters, one fewer than the six that are needed.
    await newPassword.fill('корот');
    await press(page, 'Задать новый пароль');
    await expect.poll(() => error(page)).toContain('не менее 6 символов');
    await takePictures(page, 'reset');
    await newPassword.fill(PASSWORD);
    await press(page, 'Задать новый пароль');
    await expect.poll(() => error(page)).toBe('Новый пароль должен отличаться от прежнего.');
  });

  await step('A failure after the password was saved costs only another press', async () => {
    // The password is saved, but the keys of the chats don't get through: pressing again goes on from there.
    const keys = '**/rest/v1/team_conversation_keys*';
    await page.route(keys, (request) => request.fulfill({ status: 400, json: { message: 'broken' } }));
    await newPassword.fill('новый-лесной-дом-8');
    await press(page, 'Задать новый пароль');
    await expect.poll(() => error(page)).toBe('Не удалось выполнить запрос.');
    await page.unroute(keys);
    // The password sent now is the one already saved. The step before shows that an unchanged
    // password is normally refused, so this press has to be recognised as the rest of the first.
    await press(page, 'Задать новый пароль');
    await isInside(page);
    // Nothing of the link may stay in the address once the person is inside.
    expect(new URL(page.url()).search).toBe('');
    await isInside(oldTab);
    await oldTab.close();
  });

  await step('Only the new password lets in', async () => {
    await signOut(page);
    await fillSignIn(page, email, PASSWORD);
    await expect.poll(() => error(page)).toBe('Неверная почта или пароль.');
    await fillSignIn(page, email, 'новый-лесной-дом-8');
    await isInside(page);
  });

  await step('The link has done its work', async () => {
    // Another browser, so neither the session nor anything kept from the first use can help: the
    // link itself has to be refused.
    const other = await journeys.open({ path });
    await other.getByRole('heading', { name: 'Восстановление пароля' }).waitFor();
    await expect.poll(() => error(other)).toContain('Не удалось подтвердить ссылку из письма');
    await other.context().close();
  });
  await page.context().close();
});

/**
 * The next request to this address does its work, and its answer gets lost. The page itself sends it: a route would send it
 * from another address of this machine, and so as somebody else.
 */
const loseAnswer = (page: Page, address: string) =>
  page.evaluate((address) => {
    // Kept both to send the request and to put things back afterwards.
    const { fetch } = window;
    window.fetch = async (...request) => {
      // Waits for the real answer first. The server has therefore done its work before the page is
      // told that the request failed.
      const answer = await fetch(...request);
      if (!String(request[0]).includes(address)) return answer;
      // Put back before the throw, so only one answer is lost and the next press reaches the
      // server undisturbed. Requests to other addresses pass through and do not use up the loss.
      window.fetch = fetch;
      throw new TypeError('Failed to fetch');
    };
  }, address);

test('an answer that gets lost costs only another press', async () => {
  const page = await journeys.open();
  await press(page, 'Создать аккаунт');
  const email = newEmail();
  const noAnswer = () => expect.poll(() => error(page)).toMatch(/^Нет связи с сервером/);

  await step('The code of a sign-up that seemed to fail finds its field', async () => {
    // Has to come before the press and on the page that sends the request, because the replaced
    // `fetch` lives only as long as the loaded document.
    await loseAnswer(page, '/auth/v1/signup');
    await fillSignUp(page, email);
    await noAnswer();
    // The first press did create the sign-up and its mail. The second therefore hears that a mail
    // is already out, and the field for the code has to open all the same.
    await press(page, 'Зарегистрироваться');
    await page.getByText('Письмо уже отправлено').waitFor();
    // Here nothing is pressed again: the code was accepted although its answer got lost, and the
    // page has to get to the greeting by itself.
    await loseAnswer(page, '/auth/v1/verify');
    await field(page, '6-значный код из письма').fill(lastMail(server, email).code);
    await passGreeting(page);
  });

  await step('A new password is taken at the second press, also after a reload', async () => {
    await signOut(page);
    await field(page, 'Электронная почта').fill(email);
    await press(page, 'Забыли пароль?');
    await press(page, 'Отправить ссылку');
    await page.getByText('Письмо для восстановления пароля отправлено').waitFor();
    await page.goto(new URL(lastMail(server, email).path, server.url).href);
    await field(page, 'Новый пароль').fill('новый-лесной-дом-8');
    await loseAnswer(page, '/auth/v1/user');
    await press(page, 'Задать новый пароль');
    await noAnswer();
    // The reload drops the typed password and whatever the page remembered of the failed attempt.
    // Still the form must come back, and take the password that the server has already saved.
    await page.reload();
    await field(page, 'Новый пароль').fill('новый-лесной-дом-8');
    await press(page, 'Задать новый пароль');
    await isInside(page);
  });
  await page.context().close();
});

describe('what keeps people out is said in plain words, and what they typed stays', () => {
  test('a short password, no network, an address that has an account', async () => {
    const known = await journeys.signUp();
    const page = await journeys.open({ path: '/?signup=1' });
    const email = known.user.email!;
    // Five characters, one too few, so the refusal is about the password and the address is not
    // yet the matter.
    await fillSignUp(page, email, '12345');
    await expect.poll(() => error(page)).toBe('Пароль слишком короткий: нужно не менее 6 символов.');

    await page.context().setOffline(true);
    await fillSignUp(page, email);
    await expect.poll(() => error(page)).toBe('Нет связи с сервером. Проверьте интернет и попробуйте ещё раз.');
    await page.waitForTimeout(300);
    await takePictures(page, 'signup');
    expect(await field(page, 'ФИО').inputValue()).toBe('Анна Лесная');

    await page.context().setOffline(false);
    // Nothing is filled in again: the press sends what stayed in the form while there was no
    // network. Only now does it turn out that the address has an account.
    await press(page, 'Зарегистрироваться');
    await press(page, 'войдите с паролем');
    await page.getByRole('heading', { name: 'Вход по логину' }).waitFor();
    // The address is carried over from the sign-up form, so it need not be typed twice.
    expect(await field(page, 'Электронная почта').inputValue()).toBe(email);
    await page.context().close();
  });

  test('an address that is not confirmed yet gets a new code', async () => {
    const page = await journeys.open({ path: '/?signup=1' });
    const email = newEmail();
    // The page's clock is taken over before the countdown begins; otherwise the countdown would
    // run in real time and the test would have to sit through it.
    await page.clock.install();
    await fillSignUp(page, email);
    await page.getByText(/^Отправить код повторно через \d+ с$/).waitFor();
    // Moves the page a minute ahead, which ends its countdown and frees the button. The server's
    // waiting time is not moved by this, so it still refuses.
    await page.clock.fastForward(60_000);
    await press(page, 'Отправить код повторно');
    // The server has its own clock.
    await expect.poll(() => error(page)).toMatch(/^Письмо уже отправлено. Следующее можно попросить через \d+ с\.$/);
    await press(page, 'Назад');
    await press(page, 'Войти в аккаунт');
    // Pressed without filling anything in: address and password have come along from the sign-up
    // form.
    await press(page, 'Войти');
    await expect.poll(() => error(page)).toContain('Почта ещё не подтверждена');
    await field(page, '6-значный код из письма').fill(lastMail(server, email).code);
    await passGreeting(page);
    await page.context().close();
  });

  test('a sign-in that Google did not complete', async () => {
    const without = await journeys.open();
    // `count` does not wait. Without a form that is already drawn it would find 0 on an empty page
    // and prove nothing.
    await without.getByRole('button', { name: 'Войти', exact: true }).waitFor();
    expect(await without.getByText('Google').count()).toBe(0);
    await without.context().close();

    // The two values stand only while the page opens, which is enough for the button to be
    // offered. They are taken back before the press, so the way to Google fails on the server and
    // the page has to explain it.
    for (const key of ['GOOGLE_CLIENT_ID', 'GOOGLE_CLIENT_SECRET']) vi.stubEnv(key, 'known');
    const page = await journeys.open();
    vi.unstubAllEnvs();
    await press(page, 'Продолжить через Google');
    await expect.poll(() => error(page)).toBe('Вход через Google на этом сервере не настроен.');
    expect(new URL(page.url()).hash).toBe('');
    await page.context().close();
  });
});

test('everybody can use the screen, with the keyboard open too', async () => {
  const page = await journeys.open();
  await page.getByRole('heading', { name: 'Вход по логину' }).waitFor();
  await takePictures(page, 'signin');
  expect(await findFaults(page)).toEqual([]);
  // The lower height leaves the room that an open keyboard would leave.
  await page.setViewportSize({ width: 390, height: 440 });
  await field(page, 'Пароль').focus();
  const button = page.getByRole('button', { name: 'Войти', exact: true });
  // The lower edge counts, not the top: a button at 380 with a height of 48 ends at 428 and is
  // seen whole, one at 400 would end at 448 and be cut. Polled, since the layout may still be
  // moving after the focus.
  await expect.poll(() => button.boundingBox().then((box) => box!.y + box!.height)).toBeLessThan(440);
  await page.setViewportSize({ width: 360, height: 740 });
  await press(page, 'Войти');
  await expect.poll(() => error(page)).toBe('Укажите электронную почту.');
  await press(page, 'Switch to English');
  await page.getByRole('heading', { name: 'Sign In' }).waitFor();
  // Changing the language also clears the message of the empty form, so no Russian sentence stays
  // on the English screen.
  expect(await error(page)).toBe('');
  await takePictures(page, 'signin-en');
  expect(await findFaults(page)).toEqual([]);
  await press(page, 'Terms of Service');
  await page.getByRole('dialog', { name: 'User Agreement' }).waitFor();
  await takePictures(page, 'legal');
  // Looked through again with the dialog open, as the earlier checks saw only the form behind it.
  expect(await findFaults(page)).toEqual([]);
  await page.context().close();
});
