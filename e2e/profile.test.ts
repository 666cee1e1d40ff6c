/*
 * Walks through the profile pages in real browsers and checks the outcome on the screen, in rows
 * of the database or in a downloaded file. The tests share one server, but each opens pages of its
 * own, mostly through openProfile, and closes their contexts at the end. The steps of a test build
 * on one another and can't be reordered. Where several people take part, their pages stay open
 * side by side, so what one does has to appear on another's screen without a reload.
 */
import { readFileSync } from 'node:fs';
import type { Locator, Page } from 'playwright-core';
import { expect, test, vi } from 'vitest';
import type { SignedUpUser } from '../server/testing/testServer.ts';
import { lastMail, newEmail, PASSWORD } from '../src/core/testing/accounts.ts';
import { dataOf } from '../supabase/tests/people.ts';
import { look, type OpenOptions, startJourneys } from './journey.ts';
import { press } from './screen.ts';
import { step } from './step.ts';
import { gatherTeam } from './team.ts';

// Stands before startJourneys so that the address is already set when the server starts. The
// support test looks for this very mailbox on the page.
vi.stubEnv('SUPPORT_EMAIL', 'help@masterskaya.example');
const journeys = await startJourneys();
const { server } = journeys;

/**
 * A text may occur more than once on a page, and waitFor refuses a locator with several matches,
 * hence first().
 */
const see = (within: Page | Locator, text: string | RegExp) => within.getByText(text).first().waitFor();
/**
 * Waits until the dialog has left the page, so the next step can't press a button in it by
 * mistake, and a dialog that stays open fails here.
 */
const confirm = async (page: Page, title: string, button: string) => {
  const dialog = page.getByRole('dialog', { name: title });
  await press(dialog, button);
  await dialog.waitFor({ state: 'detached' });
};
/**
 * Reads with the person's own client, not with the rights of the server. single() makes anything
 * but exactly one row an error.
 */
const rowOf = ({ client, user }: SignedUpUser) => dataOf(client.from('profiles').select().eq('id', user.id).single());

/**
 * Enters through the dock as a user would. Without a section the page stays on the overview of the
 * profile, which is where the number of invitations shows.
 */
async function openProfile(user: SignedUpUser, section?: string, options: OpenOptions = {}): Promise<Page> {
  const page = await journeys.open({ user, ...options });
  await press(page.locator('[data-tour="app-dock"]'), 'Профиль');
  if (section) await page.getByRole('button', { name: section }).click();
  return page;
}

test('an owner founds spaces, lets two people in, sets their rights and parts with both', async () => {
  const [anna, petr, irina] = await Promise.all(
    ['Анна Крылова', 'Пётр Соколов', 'Ирина Белова'].map((name) => journeys.signUp({ name })),
  );
  // Пётр stays on the overview, where his invitation has to turn up, while Ирина goes straight to
  // the section with the field for a space's code.
  const [owner, invited, applicant] = await Promise.all([
    journeys.open({ user: anna }),
    openProfile(petr),
    openProfile(irina, 'Пространства и участники'),
  ]);
  await step('Анна founds a family and a team', async () => {
    await owner.locator('[data-tour="workspace-switch"]').click();
    await owner.getByText('Семья или команда').click();
    await press(owner, 'Создать семейное пространство');
    await see(owner, 'Открыть чат семьи');
    await owner.getByRole('radio', { name: 'Команда' }).check();
    await owner.getByLabel('Название пространства').fill('Мастерская «Лес»');
    await look(owner, 'spaces-new');
    await press(owner, 'Создать пространство команды');
  });

  await step('Пётр joins by her invitation', async () => {
    await press(owner, 'Пригласить участника');
    const code = owner.getByLabel('ID человека из его профиля');
    // After an unknown code the field must keep what was typed, so that a slip can be corrected.
    await code.fill('NOSUCH');
    await code.press('Enter');
    await see(owner, 'Пользователь с таким кодом не найден');
    expect(await code.inputValue()).toBe('NOSUCH');
    // Blanks and small letters must not matter: the stored code is altered in both ways before it
    // is typed in.
    await code.fill(` ${(await rowOf(petr)).invite_code.toLowerCase()} `);
    await code.press('Enter');
    await see(invited, 'Приглашений: 1');
    await look(invited, 'overview');
    await invited.getByRole('button', { name: 'Пространства и участники' }).click();
    await press(invited, 'Принять');
    // The switch may show the name of the space or just its letters, so either counts.
    await see(invited.locator('[data-tour="workspace-switch"]'), /Мастерская|МЛ/);
  });

  // A locator is looked up anew at each use, so this one serves here and again when Пётр is
  // removed.
  const rights = owner.getByRole('dialog', { name: /Соколов/ });
  await step('She is asked for his sections at once', async () => {
    await press(rights, 'Задачи');
    // nth counts from zero: this waits for a fourth button in his dock, which shows that the
    // granted section has reached his open page.
    await invited.locator('[data-tour="app-dock"]').getByRole('button').nth(3).waitFor();
    await press(rights, 'Редактор');
    await confirm(owner, 'Дать права редактирования?', 'Дать права');
    await look(owner, 'rights');
    await owner.keyboard.press('Escape');
  });

  await step('Ирина applies with the new code of the space, the old one is void', async () => {
    const code = owner.locator('code');
    // Has to be read before the code is changed. It is tried as a void code and then used to tell
    // the new one apart.
    const oldCode = await code.innerText();
    await press(owner, 'Сменить код пространства');
    await confirm(owner, 'Сменить код пространства?', 'Сменить');
    await applicant.getByLabel('Код пространства').fill(oldCode);
    await press(applicant, 'Подать заявку');
    await see(applicant, 'Пространство с таким кодом не найдено');
    // The filter skips the element while it still shows the old code, so innerText waits for the
    // new one instead of returning a stale value.
    await applicant.getByLabel('Код пространства').fill(await code.filter({ hasNotText: oldCode }).innerText());
    await press(applicant, 'Подать заявку');
    await see(applicant, 'Заявка в «Мастерская «Лес»» на рассмотрении');
    await press(invited.locator('[data-tour="app-dock"]'), 'Профиль');
    await see(invited, 'Поданные заявки (1)');
    await look(invited, 'spaces-joined');
    await press(owner, 'Принять');
    await see(applicant, 'Переключить');
    // Accepting an applicant opens the dialog with her rights, just as it did for Пётр. It is
    // closed so that the list of members can be reached.
    await owner.getByRole('dialog', { name: /Белова/ }).waitFor();
    await owner.keyboard.press('Escape');
  });

  await step('Анна renews the keys and removes Пётр', async () => {
    await press(owner, 'Участники пространства (2)');
    await press(owner, 'Обновить ключи пространства');
    await confirm(owner, 'Обновить ключи?', 'Обновить');
    await owner.getByText(/→ всем/).scrollIntoViewIfNeeded();
    await look(owner, 'members');
    // With two members listed, the row locator would match both. The search leaves only Пётр, and
    // also shows that small letters find a capitalised name.
    await owner.getByPlaceholder('Поиск по имени, коду или роли...').fill('соколов');
    await press(owner.locator('[data-member-row]'), 'Права');
    await press(rights, 'Удалить из пространства');
    await confirm(owner, 'Удалить из пространства?', 'Удалить');
    // Only visible matches count, since the name may remain in hidden elements. The poll gives his
    // page time to learn of the removal.
    await expect.poll(() => invited.getByText('Мастерская «Лес»').filter({ visible: true }).count()).toBe(0);
  });

  await step('Ирина leaves, which needs a network', async () => {
    // The dialog closes even when the request can't be made, and the refusal appears on the page.
    // She is still a member then, so the second try goes through the same question again.
    await applicant.context().setOffline(true);
    await press(applicant, 'Покинуть пространство');
    await confirm(applicant, 'Покинуть пространство?', 'Покинуть');
    await see(applicant, 'Только онлайн');
    await applicant.context().setOffline(false);
    await press(applicant, 'Покинуть пространство');
    await confirm(applicant, 'Покинуть пространство?', 'Покинуть');
    // Of the two members listed before, Пётр was removed and Ирина has now left, which makes zero.
    await see(owner, 'Участники пространства (0)');
  });
  for (const page of [owner, invited, applicant]) await page.context().close();
});

test('a nickname and a photo cropped by mouse and by fingers are stored, and a failure keeps what was typed', async () => {
  const anna = await journeys.signUp({ name: 'Анна Крылова' });
  const page = await openProfile(anna, 'Редактировать профиль', { hasTouch: true });
  await step('Without a network the nickname stays in the form', async () => {
    await page.getByRole('radio', { name: 'Никнейм' }).check();
    // The blanks around the nickname must be gone once it is stored: the last step expects the
    // bare word.
    await page.getByLabel('Ваш никнейм').fill(' Прораб ');
    await page.context().setOffline(true);
    await press(page, 'Сохранить');
    // The failure has to appear inside the form. The nickname is not typed again after this, so
    // the last step also proves that the form kept it.
    await page.getByRole('dialog').getByRole('alert').waitFor();
    await page.context().setOffline(false);
  });

  const pick = (buffer: Buffer) =>
    page
      .getByRole('dialog')
      .locator('input[type=file]')
      .first()
      .setInputFiles({ name: 'me.png', mimeType: 'image/png', buffer });
  await step('A file that is no picture is refused', async () => {
    // The name and the type claim a PNG, so the refusal can only come from reading the content.
    await pick(Buffer.from('no picture'));
    await see(page, 'Не удалось подготовить фото');
    await press(page.getByRole('dialog', { name: 'Фото профиля' }), 'Отмена');
  });

  await step('A photo is cropped by mouse and by fingers', async () => {
    // Red at the left, blue at the right, and a green band along the top that only a zoom cuts off.
    const flag = await page.evaluate(() => {
      const canvas = Object.assign(document.createElement('canvas'), { width: 600, height: 300 });
      const brush = canvas.getContext('2d')!;
      // Later strips paint over earlier ones, so green comes last. Each is 600 wide, and what goes
      // past the right edge of the canvas is cut off.
      for (const [colour, left, height] of [
        ['#f00', 0, 300],
        ['#00f', 300, 300],
        ['#0f0', 0, 20],
      ] as const) {
        brush.fillStyle = colour;
        brush.fillRect(left, 0, 600, height);
      }
      // Only plain values can leave the page, so the picture travels as the base64 part of its
      // data URL.
      return canvas.toDataURL().split(',')[1];
    });
    await pick(Buffer.from(flag, 'base64'));
    const circle = page.locator('[data-crop-circle]');
    await circle.locator('img').waitFor();
    // Puts the pointer on the middle of the circle, where the drag begins. With a circle 280
    // pixels across, as the offsets of 140 suggest, the move to 340 pulls the picture 200 to the
    // right and brings its red half into view.
    await circle.hover();
    const { x, y } = (await circle.boundingBox())!;
    await page.mouse.down();
    await page.mouse.move(x + 340, y + 140, { steps: 3 });
    await page.mouse.up();
    // The two fingers are sent through the DevTools protocol, which takes several touch points in
    // one event.
    const touch = await page.context().newCDPSession(page);
    // The fingers lie a gap to each side of the middle, so they go from 100 to 120 pixels apart,
    // and 120 / 100 gives the 1.2 expected of the scale.
    for (const [type, gap] of [
      ['touchStart', 50],
      ['touchMove', 60],
    ] as const) {
      await touch.send('Input.dispatchTouchEvent', {
        type,
        touchPoints: [-gap, gap].map((dx) => ({ x: x + 140 + dx, y: y + 140 })),
      });
    }
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    await expect.poll(() => page.getByLabel('Масштаб').inputValue()).toBe('1.2');
    await look(page, 'crop');
    await press(page, 'Сохранить фото');
    await see(page, 'Фото обновлено');
  });

  await step('The nickname and the chosen part of the photo are stored', async () => {
    await look(page, 'edit');
    await press(page, 'Сохранить');
    await page.getByRole('region', { name: 'Ваш профиль' }).getByRole('heading', { name: 'Прораб' }).waitFor();

    const { nickname, avatar_url } = await rowOf(anna);
    // Two pixels are enough to prove both gestures. If the picture fills a 280-pixel circle by its
    // height, the zoom makes it 336 high and cuts 28 off the top, more than the 22.4 of the green
    // band, so 5,5 is no longer green. Without the drag, 500,500 would be blue.
    const colours = await page.evaluate(async (url) => {
      const picture = await createImageBitmap(await (await fetch(url)).blob());
      const brush = new OffscreenCanvas(picture.width, picture.height).getContext('2d')!;
      brush.drawImage(picture, 0, 0);
      return [picture.width, ...[5, 500].map((at) => brush.getImageData(at, at, 1, 1).data.join())];
    }, avatar_url);
    expect([nickname, colours]).toEqual(['Прораб', [512, '255,0,0,255', '255,0,0,255']]);
  });
  await page.context().close();
});

test('privacy, code, address and password are changed, and the account is deleted', async () => {
  const [email, nextEmail] = [newEmail(), newEmail()];
  const anna = await journeys.signUp({ email });
  // The forms below ask for the current password, so the account first gets one that the test
  // knows.
  await anna.client.auth.updateUser({ password: PASSWORD });
  const before = await rowOf(anna);
  const page = await openProfile(anna, 'Безопасность и вход');

  await step('Invitations, presence and code', async () => {
    await page.getByRole('switch', { name: 'В общие пространства' }).click();
    await confirm(page, 'Запретить приглашения в общие пространства?', 'Запретить');
    // The switch may turn only after the question is answered. Its meaning is the reverse of the
    // stored field: switched off here is block_team_invites true there.
    await page.getByRole('switch', { name: 'В общие пространства', checked: false }).waitFor();
    await page.getByRole('switch', { name: 'Скрыть статус «В сети»' }).click();
    await page.getByText('ID и приглашения').click();
    await press(page, 'Сменить код');
    await confirm(page, 'Сменить код?', 'Сменить');
    // Polls, since the row may change a little after the dialog closes. The untouched
    // block_chat_invites shows that the neighbouring setting was left alone.
    await expect
      .poll(() => rowOf(anna))
      .toMatchObject({
        block_team_invites: true,
        block_chat_invites: false,
        hide_online: true,
        invite_code: expect.not.stringContaining(before.invite_code),
      });
    await see(page, (await rowOf(anna)).invite_code);
  });

  // Used by the next three steps, and looked up each time in whichever form is then open.
  const password = page.getByLabel('Текущий пароль');
  await step('The address is changed', async () => {
    await press(page, 'Изменить: Сменить почту');
    // Typed in capitals, yet the note and the mail have to name the address as it was created.
    await page.getByLabel('Новая почта').fill(nextEmail.toUpperCase());
    // A wrong password must be refused without losing the new address, which is not typed again
    // before the second try.
    await password.fill('не тот пароль');
    await password.press('Enter');
    await page.getByRole('dialog').getByRole('alert').waitFor();
    await look(page, 'email');
    await password.fill(PASSWORD);
    await password.press('Enter');
    await see(page, `Ожидает подтверждения: ${nextEmail}`);
    await look(page, 'security');
    // Opening the link from the mail completes the change. Only its path is taken and put on the
    // address of the test server. The page loads anew, so the profile has to be opened from the
    // dock again.
    await page.goto(new URL(lastMail(server, nextEmail).path, server.url).href);
    await press(page.locator('[data-tour="app-dock"]'), 'Профиль');
    await see(page, nextEmail);
  });

  await step('The password is changed', async () => {
    await press(page, 'Безопасность и вход');
    await press(page, 'Изменить: Сменить пароль');
    // The current password only brings a mail, and the new one is set on the page behind its link.
    // That mail already goes to the changed address.
    await password.fill(PASSWORD);
    await password.press('Enter');
    await see(page, 'Проверьте почту');
    await page.goto(new URL(lastMail(server, nextEmail).path, server.url).href);
    await page.getByLabel('Новый пароль', { exact: true }).fill('новый пароль');
    await press(page, 'Задать новый пароль');
  });

  await step('The account is deleted', async () => {
    await press(page.locator('[data-tour="app-dock"]'), 'Профиль');
    await press(page, 'Безопасность и вход');
    await press(page, 'Удалить аккаунт');
    // The new password is typed here, so the deletion also proves that the change before it took
    // effect.
    await password.fill('новый пароль');
    await press(page, 'Удалить навсегда');
    await page.getByRole('heading', { name: 'Вход по логину' }).waitFor();
    // Looks in the table of accounts itself. The query names no columns, but an account that was
    // left would still yield one empty row.
    expect((await server.database.query('select from auth.users where id = $1', [anna.user.id])).rows).toEqual([]);
  });
  await page.context().close();
});

test('look, sounds and language hold at once and after a reload; support shows its real mailbox', async () => {
  const page = await openProfile(await journeys.signUp(), 'Помощь и приложение');
  await look(page, 'help');
  await press(page, 'Написать в поддержку');
  await page.getByText('Файлы и сведения о приложении').click();
  await see(page, 'help@masterskaya.example');
  await page.keyboard.press('Escape');
  await press(page, 'Назад в профиль');
  // Coming back must put the focus on the link that led away, so that someone at the keyboard goes
  // on from the same place.
  await expect.poll(() => page.locator(':focus').getAttribute('data-profile-link')).toBe('help');

  await press(page, 'Оформление и звуки');
  await look(page, 'settings');
  await page.getByRole('button', { name: /Тёплый свет/ }).click();
  await page.getByText('Настроить детали').click();
  await page.getByLabel('Размер текста').fill('18');
  await look(page, 'settings-details');
  await page.getByLabel('Звонки в приложении').uncheck();
  await page.getByRole('radio', { name: 'Тёмное' }).check();
  // The language comes last, because the labels looked for before it are Russian.
  await page.getByRole('radio', { name: 'English' }).check();
  await see(page, 'Interface language updated');

  await page.reload();
  // The English labels are themselves the proof that the language outlived the reload.
  await press(page.locator('[data-tour="app-dock"]'), 'Profile');
  await press(page, 'Appearance and sounds');
  await page.getByRole('radio', { name: 'Dark', checked: true }).waitFor();
  expect(await page.getByLabel('Calls in the app').isChecked()).toBe(false);
  const bubble = page.locator('p.chat-bubble-mine');
  // Reads the computed style, so the 18 filled in above has to reach the text on the screen and
  // not merely the settings.
  expect(
    await bubble.evaluate((shown) => [getComputedStyle(shown).fontSize, getComputedStyle(shown).borderTopLeftRadius]),
  ).toEqual(['18px', '24px']);
  await page.context().close();
});

test('stock goes out as a file and comes back edited', async () => {
  const { id, anna } = await gatherTeam(journeys);
  // A spreadsheet would take the leading = for a formula. The repeats make the name 1034
  // characters long, which also puts the layout to the test.
  const name = `=Цемент ${'М500 Д0 навалом, '.repeat(60)}Лесная`;
  await dataOf(anna.client.from('assets').insert({ workspace_id: id, name, unit: 'мешок', quantity: 10 }).select());
  const page = await openProfile(anna, 'Данные и интеграции');
  await press(page, 'Открыть обмен');
  await look(page, 'exchange');
  await page.getByLabel('База или портал').fill('Основная');
  // The wait for the download starts together with the press. Begun afterwards, it could miss the
  // event.
  const [download] = await Promise.all([page.waitForEvent('download'), press(page, 'Выгрузить из Dudov')]);
  const exported = readFileSync(await download.path(), 'utf8');
  // The export puts an apostrophe before the = to keep it text. The import has to take it off
  // again, or the unchanged file below would count as a change.
  expect(exported).toContain(`"'=Цемент`);

  async function check(text: string) {
    await page
      .getByLabel('Файл для обмена')
      .setInputFiles({ name: 'stock.csv', mimeType: 'text/csv', buffer: Buffer.from(text) });
    await press(page, 'Проверить изменения');
  }
  await check(exported);
  await see(page, 'Без изменений: 1');
  expect(await page.getByRole('button', { name: 'Подтвердить импорт' }).isDisabled()).toBe(true);
  await check(`${exported}7;Песок;;кг;много;\n`);
  await see(page, 'Строка 3: остаток должен быть');
  // Changes the quoted 10 to 7,5 with a decimal comma, which is read as 7.5. The added row is
  // valid this time, so the preview has one change and one new entry.
  await check(`${exported.replace('"10"', '7,5')}7;Песок;;кг;200;\n`);
  await page.getByText('Остаток: 10 → 7.5').scrollIntoViewIfNeeded();
  await look(page, 'exchange-preview');
  await page.context().setOffline(true);
  // Aligns the button with the lower edge of the view, where the dock lies, so that a message near
  // it could end up covered.
  await page.getByRole('button', { name: 'Подтвердить импорт' }).evaluate((button) => button.scrollIntoView(false));
  await press(page, 'Подтвердить импорт');
  const refusal = page.getByText('Для обмена подключитесь к интернету.');
  const dockTop = (await page.locator('[data-tour="app-dock"]').boundingBox())!.y;
  // The lower edge of the message is its top plus its height: at 600 and 40 it ends at 640, which
  // is clear of a dock that starts at 700.
  await expect.poll(() => refusal.boundingBox().then((box) => box!.y + box!.height)).toBeLessThan(dockTop);
  await page.context().setOffline(false);
  await press(page, 'Подтвердить импорт');
  await see(page, 'Импорт завершён: 2 записей обработано.');
  // Sorted by quantity, so 7.5 comes before 200. The name must be back without the apostrophe of
  // the export.
  expect(await dataOf(anna.client.from('assets').select('name, quantity').order('quantity'))).toEqual([
    { name, quantity: 7.5 },
    { name: 'Песок', quantity: 200 },
  ]);
  await press(page, 'Журнал завершённых обменов');
  await see(page, 'Выгрузка подготовлена · 1');
  await page.context().close();
});

test('a connection with another system is saved, switched on and reported', async () => {
  const { anna } = await gatherTeam(journeys);
  const page = await openProfile(anna, 'Данные и интеграции');
  await press(page, 'Открыть обмен');
  await page.getByText('Добавить подключение').click();
  await page.getByLabel('Система').selectOption('1c');
  await page.getByLabel('Название подключения').fill('Склад');
  // The check refuses this address because it is not a public one. Saving does not depend on the
  // check, so the connection can still be stored on pause and switched on.
  await page.getByLabel('Адрес HTTP-сервиса 1С').fill('https://127.0.0.1/hs/doroz/');
  await page.getByLabel('Токен доступа 1С').fill('a-token-of-the-base');
  await press(page, 'Проверить подключение');
  await see(page, 'Нужен её публичный адрес HTTPS');
  await press(page, 'Сохранить на паузе');
  await press(page, 'Включить обмен');
  await see(page, 'В очереди');
  await look(page, 'exchange-connection');
  // The requirements open in a window of their own, so the wait for it has to start along with the
  // click.
  const [contract] = await Promise.all([
    page.waitForEvent('popup'),
    page.getByText('Требования к подключению 1С').click(),
  ]);
  await see(contract, 'Подключение 1С к Zerud');
  await page.context().close();
});
