/*
 * Plays the keeping of a stock through real pages and checks the result on the screen and in the
 * database. The first test is one chain over two pages, where each step starts from the quantity
 * and the open view that the step before has left, so its steps cannot be reordered or run alone.
 * The other tests gather their own team and fill the stock directly. Networks are cut and answers
 * dropped on purpose, and exact quantities then show whether a movement was lost or counted twice.
 */
import { execFileSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader';
import type { SignedUpUser } from '../server/testing/testServer.ts';
import { dataOf } from '../supabase/tests/people.ts';
import { look, type OpenOptions, startJourneys } from './journey.ts';
import { button, dock, keepToasts, press } from './screen.ts';
import { step } from './step.ts';
import { gatherTeam, openWork, type Team } from './team.ts';
import { balances, beginMovement, dialog, fillStock, row, rowText, stored } from './warehouse.ts';

const journeys = await startJourneys();

async function openStock(team: Team, user: SignedUpUser, options?: OpenOptions): Promise<Page> {
  const page = await openWork(journeys, team, user, options);
  await chooseStock(page);
  return page;
}

/**
 * Kept apart from opening the page, because a second tab that was opened by hand needs the same
 * two presses.
 */
async function chooseStock(page: Page): Promise<void> {
  await press(page, 'Разделы пространства');
  await press(page, 'Склад');
}

/**
 * Gives back a function, so that `expect.poll` can read afresh each time; a single reading is
 * `await lines(page)()`. Shelves and items come in one list, in the order of the screen. A shelf's
 * heading includes its number of items, and the whitespace is folded so that it reads «Инструмент
 * 2».
 */
const lines = (page: Page) => async () =>
  (await page.locator('[data-tour="resources-list"]').getByRole('heading').allInnerTexts()).map((text) =>
    text.replace(/\s+/g, ' '),
  );

// The quantity through the steps: 1.125 entered, + 10.2 received = 11.325, − 0.1 issued = 11.225,
// − 3 written off = 8.225, + 0.2 received = 8.425. Correcting the write-off from 3 to 11.4 leaves
// 0.025, and deleting it leaves 11.425. Whoever changes one number has to change those after it.
test('Two people keep a stock, one of them offline for a while, and every movement is booked once', async () => {
  const team = await gatherTeam(journeys);
  const anna = await openStock(team, team.anna);
  await step('Анна enters an item into an empty stock', () => enterCement(anna));
  await step('A receipt is booked once though its answer is lost', () => receiveCement(anna));
  const petr = await openStock(team, team.petr);
  await step('Пётр may record movements, and change nothing', () => readCard(petr));
  await step('Without a network he issues what the stock covers', () => issueOffline(petr));
  await step('Анна goes on meanwhile, and both see the same when he is back', () => moveMeanwhile(anna, petr));
  await step('A card begun before a movement does not write its old quantity back', () =>
    keepOwnDraft(team, anna, petr),
  );
  await step('A correction is booked once though its answer is lost', () => correctWriteOff(team, anna));
  await step('Пётр opens the write-off from its card in the chat, and cannot change it', () =>
    openFromChat(team, petr),
  );
  await step('A deleted write-off gives its goods back', () => deleteWriteOff(team, anna, petr));
});

async function enterCement(anna: Page): Promise<void> {
  await anna.getByText('Склад пуст').waitFor();
  await look(anna, 'stock-empty');

  await press(anna, 'Ещё');
  await press(anna, 'Новый раздел');
  await anna.getByLabel('Название шапки *').fill('Сухие смеси');
  await anna.keyboard.press('Enter');
  await anna.getByText('Перетащите позицию в этот раздел.').waitFor();
  await press(anna, 'Добавить');
  const newItem = dialog(anna, 'Новая позиция');
  await newItem.getByLabel('Название *').fill('Цемент');
  // A word in place of a number has to be refused with a message, while the form keeps the other
  // entries for the second attempt.
  await newItem.getByLabel('Количество').fill('много');
  await newItem.getByLabel('Ед. измерения').selectOption('кг');
  await newItem.getByLabel('Раздел склада').selectOption('Сухие смеси');
  await newItem.getByText('Описание и характеристики').click();
  // The minimum of 2 lies above the 1.125 entered below, which is why the new row must carry the
  // warning.
  await newItem.getByLabel('Предупредить, если осталось меньше').fill('2');
  await newItem.getByLabel('Сер. № 1').fill('M500');
  await look(anna, 'stock-new-item');
  await press(newItem, 'Добавить');
  await anna.getByText('Укажите корректное количество').waitFor();
  await newItem.getByLabel('Количество').fill('1,125');
  // The second click must not create a second item. The balances compared later in this test are
  // whole lists with a single «Цемент», so a duplicate would show there.
  await newItem.getByRole('button', { name: 'Добавить', exact: true }).dblclick();
  await expect.poll(rowText(anna, 'Цемент')).toContain('Ниже минимума 1,125 кг');
}

async function receiveCement(anna: Page): Promise<void> {
  // The server books the receipt, and its answer never arrives.
  await anna.route('**/rest/v1/inventory_events', (route) => route.fetch().then(() => route.abort()), { times: 1 });
  const receipt = await beginMovement(anna, 'Цемент', 'Приход', { Количество: '10,2', 'От кого': 'База' });
  await look(anna, 'stock-movement');
  // A double click and a lost answer are two chances to book twice. 1.125 + 10.2 = 11.325 is
  // right, while a second booking would give 21.525. The interception works once, so a repeated
  // request gets through.
  await receipt.getByRole('button', { name: 'Провести операцию' }).dblclick();
  await expect.poll(rowText(anna, 'Цемент')).toContain('11,325 кг');
}

async function readCard(petr: Page): Promise<void> {
  await expect.poll(rowText(petr, 'Цемент')).toContain('11,325 кг');
  await petr.getByText('Вы можете оформлять движения.').waitFor();
  // The count is taken at once, without waiting. It means something only because the row and the
  // note about his rights are on the screen by now.
  expect(await petr.getByRole('button', { name: 'Добавить', exact: true }).count()).toBe(0);
  await press(petr, 'Цемент');
  await dialog(petr, 'Ресурс').getByText('Вы можете оформлять движения.').waitFor();
  await look(petr, 'stock-card-read-only');
  // The whole list is compared, so any further button, such as one for saving, would fail here.
  // The empty text belongs to a button without words.
  expect(await dialog(petr, 'Ресурс').getByRole('button').allInnerTexts()).toEqual(['', 'Этикетка']);
  await petr.keyboard.press('Escape');
}

async function issueOffline(petr: Page): Promise<void> {
  await petr.context().setOffline(true);
  // A section that was never opened waits for the network, and the others go on.
  for (const section of ['Документы', 'Склад']) {
    await press(petr, 'Разделы пространства');
    await press(petr, section);
    // Without a network this section can only show that it is loading. The second round of the
    // loop then proves that one can still leave it for the stock.
    if (section === 'Документы') await petr.getByRole('status', { name: 'Загрузка...' }).waitFor();
  }
  // 12 is more than the 11.325 in stock, and the refusal has to come from the device itself, as
  // there is no network to ask.
  const issue = await beginMovement(petr, 'Цемент', 'Выдача', { Количество: '12' });
  await press(issue, 'Провести операцию');
  await petr.getByText('Не хватает по позиции').waitFor();
  // The quantity is now covered, and the next refusal is about the missing recipient. The same
  // form is used for all three attempts.
  await issue.getByLabel('Количество').fill('0,1');
  await press(issue, 'Провести операцию');
  await issue.getByText('Куда или кому выдать «Цемент»?').waitFor();
  await issue.getByLabel('Кому / куда').fill('Лесная, 8');
  await press(issue, 'Провести операцию');
  // 11.325 − 0.1 = 11.225 shows on his page while the server knows nothing of the issue yet.
  await expect.poll(rowText(petr, 'Цемент')).toContain('11,225 кг');
}

async function moveMeanwhile(anna: Page, petr: Page): Promise<void> {
  const writeOff = await beginMovement(anna, 'Цемент', 'Списание', {
    Количество: '3',
    'Примечание / Основание': 'Отсырел',
  });
  // This puts a card of the write-off into the team chat. The later steps that read the card's
  // text and open it depend on it.
  await writeOff.getByLabel('Уведомлять команду в общем чате').check();
  await press(writeOff, 'Провести операцию');
  // The quantity is left as the form offers it. A move between places does not change the total,
  // so it has no part in the sum below.
  await press(await beginMovement(anna, 'Цемент', 'Перемещение', { Куда: 'Цех' }), 'Провести операцию');
  await petr.context().setOffline(false);
  // 11.325 − 0.1 − 3 = 8.225: her write-off and his delayed issue must both have reached both
  // pages.
  for (const page of [anna, petr]) await expect.poll(rowText(page, 'Цемент')).toContain('8,225 кг');
}

async function keepOwnDraft(team: Team, anna: Page, petr: Page): Promise<void> {
  await press(anna, 'Цемент');
  const card = dialog(anna, 'Ресурс');
  // The 9 is typed over 8.225 and not saved, so the card is now older than the movement that
  // follows.
  await card.getByLabel('Количество').fill('9');
  await card.getByText('История изменений').click();
  await card.getByText('Соколов П.').waitFor();
  await look(anna, 'stock-card');
  // Typed over the offered 1, and not behind it.
  const second = await beginMovement(petr, 'Цемент', 'Приход', {});
  await second.getByLabel('Количество').click();
  // Real keys are needed here: `fill` would empty the field first and hide a 1 that was still
  // standing there. With it, 10.2 would be booked and not 0.2.
  await petr.keyboard.type('0,2');
  await press(second, 'Провести операцию');
  // The receipt must be on the server before the card is saved, otherwise there would be no
  // conflict to refuse: 8.225 + 0.2 = 8.425.
  await expect.poll(balances(journeys, team)).toEqual([['Цемент', 8.425]]);
  await press(card, 'Сохранить');
  await anna.getByText('Карточка изменилась или больше недоступна').waitFor();
  // Closing the card must not lose the 9. The locator is looked up anew at each use, so `card`
  // also fits the dialog that is opened next.
  await card.press('Escape');
  await press(anna, 'Цемент');
  expect(await card.getByLabel('Количество').inputValue()).toBe('9');
  // The draft is dropped and the 9 never becomes the balance; the sum in the next step starts from
  // 8.425.
  await press(card, 'Удалить черновик');
}

async function correctWriteOff(team: Team, anna: Page): Promise<void> {
  await anna.getByRole('radio', { name: 'Движения' }).check();
  // The minus is the typographic sign and not a hyphen. The shelf of the item stands as the place
  // the goods came from.
  await expect.poll(rowText(anna, 'Лесная, 8')).toMatch(/−0,1 кг Выдача · Сухие смеси → Лесная, 8 .* Соколов П\./);
  await press(row(anna, 'Отсырел'), 'Ещё');
  await look(anna, 'stock-movements');
  await press(anna, 'Изменить');
  const correction = dialog(anna, 'Редактировать операцию');
  await correction.getByLabel('Количество').fill('');
  await press(correction, 'Сохранить');
  await anna.getByText('Уточни количество для операции.').waitFor();
  // 11.4 is more than the 8.425 at hand, yet it is covered: the correction replaces the old 3, so
  // 8.425 + 3 = 11.425 is available and 0.025 remains. Counting the old write-off as well would
  // refuse it.
  await correction.getByLabel('Количество').fill('11,4');
  await look(anna, 'stock-correction');
  // The answer to the correction is lost too; its repetition meets its own row.
  await anna.route('**/rest/v1/inventory_events?id=*', (route) => route.fetch().then(() => route.abort()), {
    times: 1,
  });
  await press(correction, 'Сохранить');
  // Read from the database, this shows that the first save was booked although the page got no
  // answer. Only then is the same save pressed again.
  await expect.poll(balances(journeys, team)).toEqual([['Цемент', 0.025]]);
  await expect.poll(rowText(anna, 'Отсырел')).toContain('−11,4 кг');
  await press(correction, 'Сохранить');
  await anna.getByText('Операция обновлена').waitFor();
  const cards = () =>
    stored(journeys, team, 'select ciphertext from public.team_chat_messages where workspace_id = $1');
  // One row with the new quantity: the correction changed the card in the chat and added no second
  // one, even though it was sent twice.
  await expect.poll(cards).toEqual([[expect.stringMatching(/−11[.,]4 кг · Цемент/)]]);
}

async function openFromChat(team: Team, petr: Page): Promise<void> {
  // The page listens for this event on its window and opens the chat of the team named in
  // `detail`.
  await petr.evaluate((detail) => dispatchEvent(new CustomEvent('open-team-chat', { detail })), {
    workspaceId: team.id,
  });
  // The name of the button may give the kind of movement and the item in either order. The last
  // match is the latest in the page.
  await petr
    .getByRole('button', { name: /Списание.*Цемент|Цемент.*Списание/ })
    .last()
    .click();
  await dialog(petr, 'Редактировать операцию').getByText('У вас нет прав для изменения операций').waitFor();
  await press(petr, 'Отмена');
  // The next step reads his row among the balances, so he has to be back in that view.
  await petr.getByRole('radio', { name: 'Остатки' }).check();
}

async function deleteWriteOff(team: Team, anna: Page, petr: Page): Promise<void> {
  // Her page still shows the movements, where the correction left it.
  await press(row(anna, 'Отсырел'), 'Удалить');
  await press(dialog(anna, 'Удалить операцию?'), 'Удалить');
  await expect.poll(rowText(petr, 'Цемент')).toContain('11,425 кг');
  // 0.025 + 11.4 = 11.425: what returns is the corrected quantity and not the first 3.
  expect(await balances(journeys, team)()).toEqual([['Цемент', 11.425]]);
  // Four movements remain: the receipts of 10.2 and 0.2, the issue of 0.1 and the move. The
  // quantity entered with the new item is not among them.
  await expect.poll(() => anna.getByRole('article').count()).toBe(4);
}

test('On a phone the menu of a low row opens clear of the toast that stands there', async () => {
  const team = await gatherTeam(journeys);
  // The names run from «Краска 10» to «Краска 21». With two digits in each, no name is the
  // beginning of another, and a search for one finds one row.
  await fillStock(team, { Склад: Array.from({ length: 12 }, (_, place) => ({ name: `Краска ${place + 10}` })) });
  const page = await openStock(team, team.anna);
  await keepToasts(page);
  await press(page, 'Добавить');
  const form = dialog(page, 'Новая позиция');
  await form.getByLabel('Название *').fill('Кисть');
  await press(form, 'Добавить');
  const toast = page.getByRole('status').filter({ hasText: 'Позиция создана' });
  await toast.waitFor();
  await press(page, 'Действия с позицией Краска 17');
  // A trial click makes all the checks of a click without clicking. It fails if something else,
  // such as the toast, would receive it at that point, and the menu stays open for the next entry.
  for (const item of await page.locator('[data-popover] button').all()) await item.click({ trial: true });
  // Had the toast gone in the meantime, the clicks above would have proved nothing.
  expect(await toast.isVisible()).toBe(true);
});

test('A movement made offline that the stock no longer covers is refused, and its author takes it back', async () => {
  const team = await gatherTeam(journeys);
  const ids = await fillStock(team, { Склад: [{ name: 'Цемент' }] });
  const petr = await openStock(team, team.petr);
  await expect.poll(rowText(petr, 'Цемент')).toContain('10 шт');
  await petr.context().setOffline(true);
  // Offline the issue is covered by the 10 he knows of, and his page counts on with 2.
  const issue = await beginMovement(petr, 'Цемент', 'Выдача', { Количество: '8', 'Кому / куда': 'Лесная' });
  await press(issue, 'Провести операцию');
  await expect.poll(rowText(petr, 'Цемент')).toContain('2 шт');

  // An issue is stored with a positive quantity, and `event_type` gives the direction. On the
  // server 10 − 5 = 5 is left, so his waiting 8 no longer fits.
  const movement = { workspace_id: team.id, asset_id: ids.Цемент, event_type: 'issued', quantity_change: 5 };
  await dataOf(team.anna.client.from('inventory_events').insert(movement).select('id'));
  await petr.context().setOffline(false);
  await petr.getByText('Нельзя уйти в минус').waitFor();
  await petr.getByRole('radio', { name: 'Движения' }).check();
  // The refused movement stays in the list, marked as unsent, until its author removes it.
  await press(row(petr, 'Ещё не отправлено'), 'Ещё');
  await look(petr, 'stock-unsent');
  await press(row(petr, 'Лесная'), 'Удалить');
  await press(petr.getByRole('dialog'), 'Удалить');
  await petr.getByText('Операция удалена').waitFor();
  await petr.getByRole('radio', { name: 'Остатки' }).check();
  // 5 is the server's balance. His own 8 no longer counts, and the colleague's 5 has arrived.
  await expect.poll(rowText(petr, 'Цемент')).toContain('5 шт');
  await petr.context().close();
});

test('Shelves are arranged by finger and mouse, and a past day has its own balances', async () => {
  const team = await gatherTeam(journeys);
  // Only the cement has a creation day in the past, so it alone exists yesterday. It gets the
  // usual 10, and the receipt below makes it 14 today. Two items lie below their minimum, 3 of 10
  // and 0 of 1, which is the number in the warning.
  const ids = await fillStock(team, {
    'Сухие смеси': [
      { name: 'Цемент М500', unit: 'упак.', created_at: '2026-01-01' },
      { name: 'Штукатурка гипсовая', quantity: 3, min_quantity: 10, unit: 'упак.' },
      { name: 'Клей плиточный', quantity: 0, min_quantity: 1 },
    ],
    Инструмент: [{ name: 'Лазерный уровень', category: 'tool', status: 'maintenance', quantity: 1 }],
    Касса: [{ name: 'Наличные', unit: '₽' }],
  });
  const receipt = { workspace_id: team.id, event_type: 'received', quantity_change: 4, target_location: 'Склад' };
  await dataOf(
    team.anna.client
      .from('inventory_events')
      .insert({ ...receipt, asset_id: ids['Цемент М500'], asset_name: 'Цемент М500' }),
  );
  const page = await openStock(team, team.anna, { hasTouch: true });
  await page.getByText('Внимание: 2 позиции ниже неснижаемого остатка').waitFor();
  await look(page, 'stock-balances');
  // Reads the order from the database, so a drag counts only once it is stored. The left join
  // keeps items without a shelf, and the cash item is left out, as it is from the list on the
  // screen.
  const order = () =>
    stored(
      journeys,
      team,
      `select s.name, string_agg(a.name, ', ' order by a.sort_order) from public.assets a
       left join public.asset_sections s on s.id = a.section_id where a.workspace_id = $1 and a.unit <> '₽'
       group by s.name, s.sort_order order by s.sort_order`,
    );
  // Measured anew at each call, because rows shift during a drag. The share is the height within
  // the row: 0.8 is near its lower edge, so the drop falls behind it, and 0.2 is near the upper
  // one, so it falls before it.
  const pointIn = async (name: string, share: number) => {
    const box = (await row(page, name).boundingBox())!;
    return { x: box.x + 60, y: box.y + box.height * share };
  };

  await step('A finger moves an item within its shelf', async () => {
    // Playwright's own touchscreen can only tap, so the held and moving finger is sent through the
    // browser's debugging protocol.
    const devtools = await page.context().newCDPSession(page);
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
      devtools.send('Input.dispatchTouchEvent', { type, touchPoints });
    await touch('touchStart', await pointIn('Цемент', 0.5));
    // The finger rests until the card has lifted, and moves only after that.
    await page.locator('.resource-card-lift').waitFor();
    await touch('touchMove', await pointIn('Штукатурка', 0.8));
    // Index 0 is the heading of the shelf, so 1 is its first item. The finger leaves the screen
    // only when the list has already made room.
    await expect.poll(async () => (await lines(page)())[1]).toBe('Штукатурка гипсовая');
    await touch('touchEnd');
    await expect.poll(order).toContainEqual(['Сухие смеси', 'Штукатурка гипсовая, Цемент М500, Клей плиточный']);
  });

  await step('The mouse moves one to another shelf', async () => {
    // The next drag begins once the server's order has come back.
    await page.locator('[data-tour="resources-list"] [aria-busy="false"]').waitFor();
    const [from, to] = [await pointIn('Клей', 0.5), await pointIn('Лазерный', 0.2)];
    await page.mouse.move(from.x, from.y);
    await page.mouse.down();
    await page.mouse.move(to.x, to.y);
    await page.mouse.up();
    await expect.poll(order).toContainEqual(['Инструмент', 'Клей плиточный, Лазерный уровень']);
    // Letting go of the mouse must end the drag and not also count as a click that opens the card.
    expect(await page.getByRole('dialog').count()).toBe(0);
  });

  await step('A shelf and an item are deleted', async () => {
    await button(page, 'Раздел').first().click();
    await press(page, 'Ниже');
    // The two items are the level and the glue that was just moved there. This shelf now comes
    // first, as the other has gone below it.
    await expect.poll(async () => (await lines(page)())[0]).toBe('Инструмент 2');
    await press(page, 'Удалить раздел');
    await press(dialog(page, 'Удалить раздел?'), 'Удалить');
    await press(page, 'Действия с позицией Клей плиточный');
    await press(page, 'Удалить');
    await press(dialog(page, 'Удалить безвозвратно?'), 'Удалить');
    // The items of a deleted shelf are not deleted with it: they go to «Без раздела» and keep
    // their order. The first shelf counts one item less, since the glue is gone.
    await expect
      .poll(lines(page))
      .toEqual(['Инструмент 1', 'Лазерный уровень', 'Без раздела 2', 'Штукатурка гипсовая', 'Цемент М500']);
  });

  await step('Yesterday has its own balances', async () => {
    await page.getByRole('radio', { name: 'Движения' }).check();
    // The period is chosen among the movements and also holds for the balances that are read
    // afterwards.
    await press(page, /Период/);
    await page.getByText('Вчера').click();
    await page.getByText('Операций нет').waitFor();
    await page.getByRole('radio', { name: 'Остатки' }).check();
    // The shelves are those of today, while the items are those that existed yesterday. The level
    // was created today, so its shelf stands there with 0.
    await expect.poll(lines(page)).toEqual(['Инструмент 0', 'Без раздела 1', 'Цемент М500']);
    // Today's 14 less today's receipt of 4.
    expect(await rowText(page, 'Цемент')()).toContain('10 упак.');
  });
});

test('What one tab writes offline the other shows, and a card outlives the deletion of its item', async () => {
  const team = await gatherTeam(journeys);
  await fillStock(team, { 'Сухие смеси': [{ name: 'Клей плиточный' }, { name: 'Цемент М500' }] });
  const page = await openStock(team, team.anna);
  const tab = await page.context().newPage();
  await tab.goto(page.url());
  // This tab did not come through `openWork`, so it first has to reach the work view by the third
  // button of the dock; `nth` counts from 0.
  await dock(tab).getByRole('button').nth(2).click();
  await chooseStock(tab);
  for (const one of [page, tab]) await expect.poll(rowText(one, 'Клей')).toContain('10 шт');

  await step('A receipt without a network counts in both tabs', async () => {
    // The whole context goes offline, so both tabs do. The 14 in the second tab can therefore come
    // only from the device and not from the server.
    await page.context().setOffline(true);
    const receipt = await beginMovement(page, 'Клей плиточный', 'Приход', { Количество: '4', 'От кого': 'База' });
    // It was opened from an item: there is no other to choose.
    expect(await receipt.getByText('Цемент М500').count()).toBe(0);
    await press(receipt, 'Провести операцию');
    for (const one of [page, tab]) await expect.poll(rowText(one, 'Клей')).toContain('14 шт');
    await page.context().setOffline(false);
    await expect.poll(balances(journeys, team)).toContainEqual(['Клей плиточный', 14]);
  });

  await step('What was typed stays when a colleague deletes the item', async () => {
    await press(page, 'Клей плиточный');
    const card = dialog(page, 'Ресурс');
    await card.getByLabel('Количество').fill('15');
    // The item is deleted past the open card, which has to learn of it from the server.
    await dataOf(team.anna.client.from('assets').delete().eq('name', 'Клей плиточный').select('id'));
    await card.getByText('Эту позицию только что удалили').waitFor();
    expect(await card.getByLabel('Количество').inputValue()).toBe('15');
    // There is nothing left to save to. The typed 15 stays readable, and the button is gone.
    expect(await button(card, 'Сохранить').count()).toBe(0);
  });
});

test('A printed label is read at 203 dpi, whatever the serial number', async () => {
  const wasm = readFileSync(createRequire(import.meta.url).resolve('zxing-wasm/reader/zxing_reader.wasm'));
  // Must come before the first reading. The module is handed over as bytes, so nothing is fetched
  // for it. The copy is needed because a Node buffer may be a part of a larger one, and `.buffer`
  // would then give more than the file.
  prepareZXingModule({ overrides: { wasmBinary: new Uint8Array(wasm).buffer } });
  const team = await gatherTeam(journeys);
  // `isInBars` tells whether the bars hold the serial number itself. For 40 characters, for
  // Cyrillic letters, which Code 128 cannot hold, and for no number at all they hold a part of the
  // id. The name with markup must appear as plain text.
  const items = [
    { name: 'Дрель', serial_number: 'A7', isInBars: true },
    { name: '<img src=x> Пила & "диск"', serial_number: 'SN-2026/00<&>', isInBars: true },
    { name: 'Перфоратор аккумуляторный с набором буров и кейсом', serial_number: 'ZX'.repeat(20), isInBars: false },
    { name: 'Уровень', serial_number: 'ИНВ-0042', isInBars: false },
    { name: 'Лом', serial_number: null, isInBars: false },
  ];
  // The ids differ in their first digit and are fixed here, so each item has its own short code.
  // `isInBars` is taken out because it belongs to the test and not to the item.
  const ids = await fillStock(team, {
    Инструмент: items.map(({ isInBars: _, ...item }, at) => ({
      ...item,
      id: `${at}b6f3c1e-52a4-4c3b-9d11-7e0a2f9c8b44`,
    })),
  });
  const page = await openStock(team, team.anna);
  // The browser's own printing would stand in the way of the PDF.
  await page.evaluate(() => {
    // The original function is kept before it is replaced. Each label window gets a `print` that
    // only leaves a mark, which the test waits for below.
    const { open } = window;
    window.open = (...asked) => {
      const label = open(...asked)!;
      return Object.assign(label, { print: () => Object.assign(label, { wasPrinted: true }) });
    };
  });

  for (const { name, serial_number, isInBars } of items) {
    await press(page, name);
    await press(page, 'Этикетка');
    if (name === 'Дрель') await look(page, 'stock-label');
    // The wait for the window starts before the press, so a window that opens at once is not
    // missed.
    const [label] = await Promise.all([page.waitForEvent('popup'), press(page, 'Печать этикетки (58×40)')]);
    // Its content policy refuses `waitForFunction`.
    await expect.poll(() => label.evaluate(() => 'wasPrinted' in window)).toBe(true);
    expect(await label.getByRole('heading').innerText()).toBe(name);
    const pdf = await label.pdf({ preferCSSPageSize: true });
    // 58 by 40 mm are about 164.4 by 113.4 points, at 72 points to 25.4 mm. The label must fill
    // exactly one page of that size. `pdfinfo` and `pdftoppm` have to be installed on the machine.
    expect(execFileSync('pdfinfo', ['-'], { input: pdf }).toString()).toMatch(/Pages: +1\n.*size: +16[34]\S* x 113/s);
    // At 203 dpi the label is about 464 by 320 dots, and `-mono` makes each of them black or
    // white, with no grey to help the reader.
    const dots = execFileSync('pdftoppm', ['-r', '203', '-mono', '-png', '-'], { input: pdf });
    const read = await readBarcodes(new Uint8Array(dots), { formats: ['Code128'], textMode: 'Plain' });
    const idValue = ids[name].replaceAll('-', '').slice(0, 12).toUpperCase();
    // For the third item the id gives «2B6F3C1E52A4», its first twelve digits without hyphens. The
    // list has one entry, so a second code on the label would fail too.
    expect(read.map(({ text }) => text)).toEqual([isInBars ? serial_number : idValue]);
    await label.close();
    await press(dialog(page, 'Маркировка и этикетка'), 'Закрыть');
    await press(dialog(page, 'Ресурс'), 'Закрыть');
  }
});
