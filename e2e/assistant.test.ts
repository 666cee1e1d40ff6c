/*
 * Drives the assistant's chat in a browser and checks an order from both ends: by what its card
 * says and by what the database holds afterwards. The tests share the server started at the top,
 * but each has users of its own, so their stock doesn't mix. Within a test the steps build on one
 * another: quantities carry over, and a step that is moved or dropped changes the numbers expected
 * later. Requests are held back, tabs closed or the network cut to fix the moment at which
 * something else happens.
 */
import { readFileSync } from 'node:fs';
import type { Locator, Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { dataOf } from '../supabase/tests/people.ts';
import { assistantOf } from './assistant.ts';
import { findFaults, launchBrowser, startJourneys, takePictures } from './journey.ts';
import { dock, press } from './screen.ts';
import { step } from './step.ts';
import { gatherTeam, openWork } from './team.ts';

const journeys = await startJourneys();
/**
 * Asks the database past the page, so an expectation shows what was stored and not just what is
 * displayed. The values fill $1, $2 and so on in their order.
 */
const rows = async (sql: string, ...values: unknown[]) => (await journeys.server.database.query(sql, values)).rows;

/**
 * Lays in the stock that the sums in the tests start from: 11 of cement with a minimum of 10, 20
 * of plywood without a minimum, and 9000 in a till that belongs to no section.
 */
async function stockUp(workspaceId: string): Promise<void> {
  // One statement makes the section and its items, because the items need the id that the first
  // insert returns.
  await rows(
    `with shelf as (insert into asset_sections (workspace_id, name) values ($1, 'Склад') returning id)
     insert into assets (workspace_id, section_id, name, quantity, min_quantity, unit, category)
     select $1, shelf.id, item.* from shelf,
       (values ('Цемент М500', 11, 10, 'шт', 'material'), ('Фанера 18 мм', 20, null, 'шт', 'material')) item`,
    workspaceId,
  );
  await rows(
    `insert into assets (workspace_id, name, quantity, unit, category) values ($1, 'Касса Основная', 9000, '₽', 'Касса')`,
    workspaceId,
  );
}

/**
 * The cast gives a JavaScript number, which the strict `toBe` needs. An unknown name gives
 * undefined, so a poll goes on asking in place of throwing.
 */
const quantityOf = async (workspaceId: string, name: string) =>
  (await rows('select quantity::float from assets where workspace_id = $1 and name = $2', workspaceId, name))[0]
    ?.quantity;

/**
 * The pixels of the feed that are still hidden below: with a height of 1000, scrolled by 600 in a
 * window of 400, it is 0. Rounded, since `scrollTop` can be a fraction.
 */
const distanceToEnd = (page: Page) =>
  page.getByRole('log').evaluate((feed) => Math.round(feed.scrollHeight - feed.scrollTop - feed.clientHeight));

/** As a finger does: it stays for a moment, in which the page could move. */
async function touch(target: Locator): Promise<void> {
  // Until nothing moves any more, since it has been found on the screen.
  await target.tap({ trial: true });
  // Measured after the trial tap, which has also made sure that the target is visible; a hidden
  // one would have no box.
  const { x, y, width, height } = (await target.boundingBox())!;
  const touchPoints = [{ x: x + width / 2, y: y + height / 2 }];
  // Raw touch events are needed because `tap` leaves no pause between start and end. This protocol
  // exists in Chromium browsers only.
  const finger = await target.page().context().newCDPSession(target.page());
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
  await target.page().waitForTimeout(100);
  // The end of a touch lists the fingers that are still down, so here none.
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

test('Without any model, orders are done, asked about where they must be, and seen by a colleague', async () => {
  const team = await gatherTeam(journeys, { canEdit: true });
  await stockUp(team.id);
  const colleague = await openWork(journeys, team, team.petr);
  const page = await journeys.open({ user: team.anna, workspaceId: team.id });
  const { say, card, field } = assistantOf(page);

  await step('The welcome offers a first order', async () => {
    await page.getByRole('heading', { name: /^Привет, / }).waitFor();
    expect(await findFaults(page)).toEqual([]);
    await takePictures(page, 'assistant-welcome');
    await page.getByRole('button', { name: 'Поручить работу' }).click();
    await field.press('Enter');
    await card(/оборудование/i)
      .getByText('Создано Dudedu')
      .waitFor();
    // The colleague's page has been open since before the order and is not reloaded, so the task
    // has to reach it by itself.
    await colleague.getByText(/^Проверить оборудование/).waitFor();
  });

  await step('Clear orders are done at once, and can be taken back', async () => {
    await say('Выдай 3 цемента со склада на Лесную');
    // 11 − 3 = 8, which is below the minimum of 10, so the card warns but the order goes through.
    await card('Цемент М500').getByText('Меньше нормы (10)').waitFor();
    await expect
      .poll(() => card('Цемент М500').textContent())
      .toMatch(/3 шт.*Склад → Лесн.*На складе: 8 шт.*Проведено/);
    // Exact, since a name is otherwise matched as a part of longer ones too.
    await page.getByRole('button', { name: 'Отменить', exact: true }).click();
    await card('Цемент М500').getByText('Операция отменена').waitFor();
    // Taking back returns the goods: 8 + 3 = 11.
    await expect.poll(() => quantityOf(team.id, 'Цемент М500')).toBe(11);

    await say('Внеси 1500 на кассу Основная');
    await card('Касса').getByText('Проведено в кассу').waitFor();
    await expect.poll(() => quantityOf(team.id, 'Касса Основная')).toBe(10_500);
  });

  await step('A correction shows what was and what will be, of her own last operation', async () => {
    // Пётр's receipt of 70 is newer than Анна's of 1500 and on the same till. Were the last
    // operation looked up without regard to its user, the correction would start from 70.
    const colleagues = {
      ...{ workspace_id: team.id, asset_name: 'Касса Основная', event_type: 'received', quantity_change: 70 },
      ...{ source_location: 'Поступление', target_location: 'Касса Основная', note: '' },
    };
    const till = await rows('select id from assets where workspace_id = $1 and name = $2', team.id, 'Касса Основная');
    // Sent through Пётр's own client and not through `rows`, so that it is booked as his
    // operation.
    await dataOf(
      team.petr.client
        .from('inventory_events')
        .insert({ ...colleagues, asset_id: till[0].id })
        .select('id'),
    );
    await say('Исправь последнюю операцию на 5500');
    // `\s` also matches the no-break spaces that number formats put between thousands.
    await card('Ответьте, чтобы продолжить')
      .getByText(/^1\s500 → 5\s500 ₽$/)
      .waitFor();
    expect(await findFaults(page)).toEqual([]);
    await page.getByRole('button', { name: 'Подтвердить' }).click();
    await page.getByText(/«Касса Основная»: 1\s500 → 5\s500 ₽/).waitFor();
    // 10 500 + 70 from Пётр + the difference of 5500 − 1500 = 14 570. His receipt stays as it was.
    await expect.poll(() => quantityOf(team.id, 'Касса Основная')).toBe(14_570);
  });

  await step('An unclear one waits for a confirmation, which counts once', async () => {
    await say('Спиши 2 фанеры со склада, причина: брак');
    await card('Ответьте, чтобы продолжить').getByText('Фанера 18 мм').waitFor();
    expect(await findFaults(page)).toEqual([]);
    await takePictures(page, 'assistant-proposal');
    // The proposal has to outlive a reload, and neither asking nor reloading may book anything:
    // the stock is still 20.
    await page.reload();
    expect(await quantityOf(team.id, 'Фанера 18 мм')).toBe(20);
    // Two devices confirm it at the same moment: it is done once, and both show it.
    const devices = [page, await journeys.open({ user: team.anna, workspaceId: team.id })];
    const buttons = devices.map((device) => device.getByRole('button', { name: 'Подтвердить' }));
    // Both buttons must be there before either is clicked, or the first confirmation could take
    // the second button away.
    await Promise.all(buttons.map((button) => button.waitFor()));
    // Clicked inside the pages, because Playwright's own click first waits for the button to be
    // ready, which would pull the two clicks apart.
    await Promise.all(buttons.map((button) => button.evaluate((element: HTMLElement) => element.click())));
    for (const device of devices) await assistantOf(device).card('На складе: 18 шт').waitFor();
    // The cards show 20 − 2 = 18 on both devices; the single event shows that the second
    // confirmation booked nothing.
    expect(
      await rows(`select id from inventory_events where workspace_id = $1 and event_type = 'written_off'`, team.id),
    ).toHaveLength(1);
  });

  await step('The feed keeps its end when a card has grown and when the keyboard opens', async () => {
    await expect.poll(() => distanceToEnd(page)).toBeLessThan(2);
    // The lower window does what an opening keyboard does: the feed gets shorter, and unless it is
    // scrolled on, its end slips out of sight by the lost height.
    await page.setViewportSize({ width: 390, height: 480 });
    await expect.poll(() => distanceToEnd(page)).toBeLessThan(2);
  });

  await step('The history is cleared', async () => {
    await page.getByRole('button', { name: 'Вложения и действия' }).click();
    await page.getByText('Очистка истории').click();
    await page.getByRole('button', { name: 'Очистить', exact: true }).click();
    await page.getByRole('heading', { name: /^Привет, / }).waitFor();
    // The greeting shows that the page is empty; the table has to be empty too, or the messages
    // could come back from there.
    await expect.poll(() => rows('select id from chat_messages where user_id = $1', team.anna.user.id)).toEqual([]);
  });
});

test('On a phone the first tap after typing counts, though the dock comes back', async () => {
  const anna = await journeys.signUp();
  const [{ id }] = await rows('select id from workspaces where owner_id = $1', anna.user.id);
  await stockUp(String(id));
  // `tap` works only in a context that has touch.
  const page = await journeys.open({ user: anna, hasTouch: true, isMobile: true });
  const { say, field } = assistantOf(page);
  // Two ways to be busy in the composer, with the keyboard and with the emoji panel. Either one
  // hides the dock.
  const beforeTheTap = [
    () => field.fill('Ещё купить гвозди'),
    () => page.getByRole('button', { name: 'Эмодзи и стикеры' }).tap(),
  ];
  for (const [index, act] of beforeTheTap.entries()) {
    await say('Спиши 2 фанеры со склада, причина: брак');
    await page.getByRole('button', { name: 'Подтвердить' }).waitFor();
    await field.tap();
    await act();
    // The dock must be gone before the tap, or nothing could come back and move the button under
    // the finger.
    await dock(page).waitFor({ state: 'hidden' });
    await touch(page.getByRole('button', { name: 'Подтвердить' }));
    // The first round leaves 20 − 2 = 18, the second 16, which is 18 − 2 · 1. A lost tap would
    // leave the number unchanged.
    await expect.poll(() => quantityOf(String(id), 'Фанера 18 мм')).toBe(18 - 2 * index);
    await dock(page).waitFor();
  }
});

test('Without https, too, another tab leaves an order alone that is under way, and takes over from one that closed', async () => {
  const anna = await journeys.signUp();
  const [{ id }] = await rows('select id from workspaces where owner_id = $1', anna.user.id);
  await stockUp(String(id));
  const host = 'shop.test';
  const browser = await launchBrowser({ devices: [`--host-resolver-rules=MAP ${host} 127.0.0.1`] });
  onTestFinished(() => browser.close());
  const first = await journeys.open({ user: anna, host, on: browser });
  // In the same context, so both tabs share the sign-in and the storage.
  const second = await first.context().newPage();
  let release = () => {};
  // The promise runs its function at once, so `release` is the real one before the first request
  // is held.
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  let bookings = 0;
  // Holds whatever this tab asks of the table, but counts just the bookings. Going on fails if the
  // page has closed meanwhile, which is no matter here.
  await first.route('**/rest/v1/inventory_events*', async (route) => {
    if (route.request().method() === 'POST') bookings += 1;
    await held;
    await route.continue().catch(() => {});
  });
  const order = async (text: string) => {
    await assistantOf(first).field.fill(text);
    await press(first, 'Отправить');
    await press(first, 'Подтвердить');
  };

  await order('Спиши 2 фанеры со склада, причина: брак');
  // From here on the order is surely under way: its booking was sent and is being held.
  await expect.poll(() => bookings).toBe(1);
  await second.goto(first.url());
  await second.getByText('Спиши 2 фанеры').waitFor();
  // That something doesn't appear can't be polled for, so the second tab gets five seconds in
  // which to offer the order wrongly.
  await second.waitForTimeout(5000);
  expect(await second.getByRole('button', { name: 'Подтвердить' }).count()).toBe(0);
  release();
  await assistantOf(second).card('Фанера 18 мм').getByText('Проведено Dudedu в склад').waitFor();
  // 20 − 2 = 18; had both tabs booked it, 16 would be left.
  await expect.poll(() => quantityOf(String(id), 'Фанера 18 мм')).toBe(18);

  await first.unrouteAll();
  // A booking is now neither passed on nor answered. It hangs until the tab closes, so the server
  // hears nothing of this order.
  await first.route('**/rest/v1/inventory_events*', (route) => {
    if (route.request().method() !== 'POST') return route.continue();
    bookings += 1;
  });
  await order('Спиши 3 фанеры со склада, причина: брак');
  await expect.poll(() => bookings).toBe(2);
  await first.close();
  await second.reload();
  await press(second, 'Подтвердить');
  // 18 − 3 = 15: the second tab has booked what the closed one could not.
  await expect.poll(() => quantityOf(String(id), 'Фанера 18 мм')).toBe(15);
});

test('Another device shows the conversation, and no greeting before it', async () => {
  const anna = await journeys.signUp();
  // Written straight to the database, so this browser has no copy and has to fetch the message.
  await rows(
    `insert into chat_messages (workspace_id, user_id, role, content)
     select id, owner_id, 'assistant', 'Клей: 7 вёдер.' from workspaces where owner_id = $1`,
    anna.user.id,
  );
  // A text file of the same site: Анна is signed in, but the route below can still be set before
  // the application asks for messages.
  const page = await journeys.open({ user: anna, path: '/licenses.txt' });
  let answer = () => {};
  const isAnswered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  await page.route('**/rest/v1/chat_messages?*', (request) => isAnswered.then(() => request.continue()));
  await page.goto(journeys.server.url);
  await assistantOf(page).field.waitFor();
  // Checked while the answer is held: the composer is ready, but whether there is a history isn't
  // known yet.
  expect(await page.getByRole('heading', { name: /^Привет, / }).count()).toBe(0);
  answer();
  await page.getByText('Клей: 7 вёдер.').waitFor();
  await page.context().close();
});

test('Orders given without a network arrive once when it is back, and so does the conversation', async () => {
  const anna = await journeys.signUp();
  const [{ id }] = await rows('select id from workspaces where owner_id = $1', anna.user.id);
  await stockUp(String(id));
  const page = await journeys.open({ user: anna });
  const { say, card } = assistantOf(page);
  await say('Сколько цемента на складе?');
  await page.getByText('Цемент М500: 11 шт.').waitFor();
  await say('Создай задачу: проверить весы 5 марта в 10');
  await card(/весы/)
    .getByText(/^Срок: 05\.03/)
    .waitFor();

  await page.context().setOffline(true);
  await say('Выдай 3 цемента со склада на Лесную');
  // The card already reckons with 11 − 3 = 8, though the booking is still waiting.
  await card('На складе: 8 шт').getByText('Запись в склад...').waitFor();
  await say('Создай задачу: купить гвозди');
  await card(/гвозди/)
    .getByText('Создание задачи...')
    .waitFor();
  // What only the service can answer waits for it, and holds up no other order.
  await say('Как дела у поставщика?');
  await page.getByText('Сеть пропала — продолжу, как появится связь.').waitFor();
  await say('Создай задачу: вынести мусор 6 марта');
  await card(/мусор/)
    .getByText(/^Срок: 06\.03/)
    .waitFor();
  // The later task with a date of its own has not changed the earlier card.
  expect(await card(/весы/).textContent()).toContain('Срок: 05.03');
  await takePictures(page, 'assistant-offline');

  await page.context().setOffline(false);
  await card('Цемент М500').getByText('Проведено Dudedu в склад').waitFor();
  await card(/гвозди/)
    .getByText('Создано Dudedu')
    .waitFor();
  await page.getByText(/^Свободный разговор пока недоступен/).waitFor();
  // 8 and not 5, and three tasks below: what waited was sent once.
  await expect.poll(() => quantityOf(String(id), 'Цемент М500')).toBe(8);
  await expect.poll(() => rows('select id from tasks where workspace_id = $1', id)).toHaveLength(3);

  const otherDevice = await journeys.open({ user: anna });
  // Comparing the whole list proves the order of the messages as well as that none is missing or
  // doubled.
  await expect
    .poll(() => otherDevice.locator('.chat-bubble-mine p').allTextContents())
    .toEqual([
      'Сколько цемента на складе?',
      'Создай задачу: проверить весы 5 марта в 10',
      'Выдай 3 цемента со склада на Лесную',
      'Создай задачу: купить гвозди',
      'Как дела у поставщика?',
      'Создай задачу: вынести мусор 6 марта',
    ]);
  for (const text of [/гвозди/, /мусор/]) await assistantOf(otherDevice).card(text).waitFor();
  await otherDevice.getByText(/^Свободный разговор пока недоступен/).waitFor();
  const thread = await otherDevice.locator('main').innerText();
  // The answer came last but stands beneath its question, before the order given after it.
  // `indexOf` gives −1 for a missing text, so the waits above have to come first.
  expect(thread.indexOf('Свободный разговор пока недоступен')).toBeLessThan(thread.indexOf('вынести мусор'));
});

test('A list becomes stock; its sheet is downloaded, and changed by wishes also after a reload', async () => {
  const page = await journeys.open({ user: await journeys.signUp() });
  const { say } = assistantOf(page);
  // Semicolons part the columns, as the comma is the decimal sign: 2,5 is two and a half. The
  // second item lacks a section and is still taken; the last line has no quantity and is the one
  // skipped.
  const list = 'Название;Количество;Ед;Раздел\nКабель ВВГ;2,5;м;Электрика\nЛопаты;4;шт\nбез числа';
  await page
    .getByLabel('Файл с устройства')
    .setInputFiles({ name: 'склад.csv', mimeType: 'text/csv', buffer: Buffer.from(list) });
  await page.getByRole('button', { name: 'Удалить файл склад.csv' }).waitFor();
  await press(page, 'Отправить');
  await page.getByText('Разобрала 2 позиций, пропустила 1.').waitFor();
  await page.getByText(/Готово:.*Кабель ВВГ.*Лопаты/).waitFor();

  // Listening starts before the wish is sent, since the file may arrive before `say` has returned.
  const download = async (wish: string) => (await Promise.all([page.waitForEvent('download'), say(wish)]))[0];
  const sheet = await download('Документ с остатками склада в excel');
  expect(sheet.suggestedFilename()).toMatch(/\.xlsx$/);
  // The flag `s` lets the dot cross line breaks.
  expect(await page.locator('.doc-preview').textContent()).toMatch(/Кабель ВВГ.*2[.,]5/s);
  await takePictures(page, 'assistant-sheet');

  await page.reload();
  await page.locator('.doc-preview').waitFor();
  // The wish names no document, so after the reload the assistant has to find the sheet in the
  // stored conversation.
  await download('Добавь колонку поставщик');
  // The changed sheet is a second preview; the first one stays.
  await page.locator('.doc-preview').nth(1).getByText('Поставщик').first().waitFor();
  const pdf = await download('Сделай pdf');
  // latin1 turns each byte into one character, so binary content can be read as text.
  expect(readFileSync(await pdf.path(), 'latin1')).toMatch(/^%PDF/);
  expect(await findFaults(page)).toEqual([]);
});
