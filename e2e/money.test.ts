/*
 * Plays one or two people working with accounts, debts and stock in real browser pages, and checks
 * the outcome in the page summaries, the exported files and the stored balances. Small helpers
 * open a tab, begin a form, fill it and send it; the tests chain them into stories in which later
 * figures rest on earlier steps, so steps can't be reordered freely. Several stories cut the
 * network or lose an answer, to show that no amount is booked twice or below zero. One story keeps
 * its own books beside the system's and compares both at the end.
 */
import ExcelJS from 'exceljs';
import type { Locator, Page } from 'playwright-core';
import { expect, test, vi } from 'vitest';
import { dataOf } from '../supabase/tests/people.ts';
import { assistantOf } from './assistant.ts';
import { look, startJourneys } from './journey.ts';
import { press } from './screen.ts';
import { step } from './step.ts';
import { gatherTeam, openWork, type Team } from './team.ts';
import { balances, beginMovement, dialog, download, fillStock, pdfText, plain, rowText, stored } from './warehouse.ts';

/**
 * The ending is reserved and never resolves, so a rate request that no test intercepts fails
 * instead of bringing in a real, changing rate.
 */
const RATES = 'https://rates.invalid';
// Set before the journeys start, so that whatever they start can already see it.
vi.stubEnv('EXCHANGE_RATES_URL', RATES);
const journeys = await startJourneys();

const TABS = { sklad: 'Склад', kassa: 'Касса', otchety: 'Отчёты' };

/**
 * Switches tabs by the page's own event rather than by clicks, then waits for the main heading, so
 * that the next step can't act on the tab before. The heading differs for somebody without a team,
 * hence the separate name.
 */
async function showTab(page: Page, tab: keyof typeof TABS, name = TABS[tab]): Promise<void> {
  await page.evaluate((detail) => dispatchEvent(new CustomEvent('navigate', { detail })), {
    view: tab === 'sklad' ? 'resources' : 'tasks',
    tab,
  });
  await page.getByRole('heading', { level: 1, name }).waitFor();
}

async function openMoney(team: Team, user: Team['anna']): Promise<Page> {
  const page = await openWork(journeys, team, user);
  // A fixed rate of 80 roubles to the dollar makes the dollar figures below exact: a debt of 48
  // 000 ₽ must show as 600 $. It has to be in place before the tab is shown.
  await page.route(`${RATES}/v6/latest/USD`, (route) => route.fulfill({ json: { rates: { RUB: 80 } } }));
  await showTab(page, 'kassa');
  await page.getByText('Счета, выплаты и структура расходов').click();
  return page;
}

const region = (page: Page, name: string) => page.getByRole('region', { name, exact: true });
/**
 * Gives back a function and not the text, because expect.poll must read the region anew at each
 * try.
 */
const textOf = (page: Page, name: string) => async () => plain(await region(page, name).innerText());
const summary = (page: Page) => textOf(page, 'Баланс и движение денег');
const entry = (page: Page, block: string, name: string) =>
  region(page, block).getByRole('listitem').filter({ hasText: name });

async function fill(form: Locator, fields: Record<string, string>): Promise<Locator> {
  // Before it is drawn, none of its fields is visible.
  await form.waitFor();
  // Fields are filled in the order they are written, which is why beginOperation puts the type
  // first. Labels match by part, so 'Сумма операции' is still found when the currency is added
  // behind it.
  for (const [label, text] of Object.entries(fields)) {
    const field = form.getByLabel(label).first();
    // A field that is not visible is taken to be in the folded part of the form. Once that is open
    // the following fields are visible, so the summary is not clicked again, which would close it.
    if (!(await field.isVisible())) await form.locator('summary').click();
    await ((await field.evaluate(({ tagName }) => tagName === 'SELECT')) ? field.selectOption(text) : field.fill(text));
  }
  return form;
}

async function beginOperation(page: Page, account: string, type: string, fields: Record<string, string>) {
  // The form is opened through the expense button whatever the type; the wanted type is then
  // chosen inside it.
  await press(entry(page, 'Кассы и Счета', account), 'Расход');
  return fill(dialog(page, 'Финансовая операция'), { 'Тип операции': type, ...fields });
}

async function beginAccrual(page: Page, name: string, amount: string) {
  await press(page, 'Начислить долг');
  return fill(dialog(page, 'Новое начисление'), { 'Кому должны': name, 'Сумма начисления': amount });
}

/** Presses twice before the page can answer; a later second press would land on whatever lies under the form. */
async function submit(form: Locator, name = 'Провести операцию'): Promise<void> {
  const button = form.getByRole('button', { name, exact: true });
  // A trial click waits until the button can really be pressed but does not press it. The scripted
  // clicks below do no waiting of their own, and a disabled button would swallow them.
  await button.click({ trial: true });
  await button.evaluate((element: HTMLElement) => {
    element.click();
    element.click();
  });
  // A closed form shows only that the operation went through; that the double press booked it once
  // is seen in the balances the tests compare afterwards.
  await form.waitFor({ state: 'hidden' });
}

test('Somebody without any account records the first money, and nothing typed is lost on the way', async () => {
  const page = await journeys.open({ user: await journeys.signUp() });
  await page.locator('[data-tour="app-dock"]').getByRole('button').nth(2).click();
  await showTab(page, 'kassa', 'Мои деньги');
  await press(page, 'Приход');
  // The income is filled in while there is still no account to put it on. The account is created
  // from within this form, and the sum must survive that detour.
  const income = await fill(dialog(page, 'Финансовая операция'), { 'Сумма операции': '1 500,50', 'От кого': 'Ольга' });
  await press(income, 'Создать счёт');
  await submit(await fill(dialog(page, 'Новый счёт'), { 'Название счёта': 'Наличные' }), 'Создать счёт');
  // Options of a closed select do not count as visible, so the wait is for their presence. The
  // form may be sent only when the new account can be chosen in it.
  await income.getByRole('option', { name: /^Наличные · 0/ }).waitFor({ state: 'attached' });
  await submit(income);
  await expect.poll(summary(page)).toContain('Деньги на счетах 1 500,50 ₽');
});

test('A cash book is kept by hand, in roubles and in dollars, and its history tells who did what', async () => {
  const team = await gatherTeam(journeys);
  const anna = await openMoney(team, team.anna);
  await step('Анна opens two accounts and enters a debt', async () => {
    await look(anna, 'money-empty');
    // The equals sign at the start of the second name is deliberate: the CSV check further down
    // needs a name that a spreadsheet would take for a formula.
    for (const [name, balance] of Object.entries({ 'Расчётный счёт': '200 000', '=Наличные': '0' })) {
      await press(anna, 'Создать счёт');
      const form = await fill(dialog(anna, 'Новый счёт'), { 'Название счёта': name, 'Текущий остаток': balance });
      if (balance === '0') await look(anna, 'money-new-account');
      await submit(form, 'Создать счёт');
    }
    const accrual = await beginAccrual(anna, 'Соколов П.', '48000');
    await accrual.locator('datalist option[value="Соколов П."]').waitFor({ state: 'attached' });
    await look(anna, 'money-new-debt');
    await submit(accrual, 'Начислить');
  });

  await step('A transfer whose answer is lost is booked once', async () => {
    // The server books the transfer and its answer never arrives; by the repetition the account is too low for another.
    const transfer = await beginOperation(anna, 'Расчётный', 'Перевод', { 'Сумма операции': '200000,01' });
    await press(transfer, 'Провести операцию');
    await anna.getByText('На счёте «Расчётный счёт» только 200 000 ₽').waitFor();
    await fill(transfer, { 'Сумма операции': '170 000' });
    // The request is really carried out by the server, and only then does the page see a broken
    // connection. This happens once, so the repetition gets its answer.
    await anna.route('**/rest/v1/inventory_events?*', (route) => route.fetch().then(() => route.abort()), { times: 1 });
    await press(transfer, 'Провести операцию');
    await anna.getByText('Сервер не подтвердил все части операции').waitFor();
    // By now 170 000 of the 200 000 has left the account. Sending the same 170 000 again can
    // succeed only if it is recognised as the transfer already booked; as a new one it would
    // exceed the 30 000 that is left.
    await transfer.getByRole('option', { name: 'Расчётный счёт · 30 000 ₽' }).waitFor({ state: 'attached' });
    await submit(transfer);
  });

  // Пётр may record operations, and change no account.
  const petr = await openMoney(team, team.petr);
  await petr.getByText('Счета и начисления меняют те, кому владелец включил редактирование.').waitFor();
  // Counting does not wait, so on a page still loading it would give zero for the wrong reason.
  // The note awaited just before shows that the section has been drawn.
  expect(await petr.getByRole('button', { name: /Создать счёт|Начислить долг|Редактировать/ }).count()).toBe(0);
  const account = dialog(anna, 'Управление счётом');
  await step('Пётр records an income while Анна has the account open', async () => {
    await press(entry(anna, 'Кассы и Счета', 'Расчётный'), 'Редактировать или удалить счёт');
    const income = { 'Сумма операции': '180000,5', Статья: 'Оплата от заказчика', 'От кого': 'ООО «Северстрой»' };
    const receipt = await beginOperation(petr, 'Расчётный', 'Приход', { ...income, Комментарий: 'Второй этап' });
    await look(petr, 'money-operation');
    await petr.context().setOffline(true);
    // The refusal must leave the form open with its contents, since the very same form is sent
    // once the network is back.
    await press(receipt, 'Провести операцию');
    await petr.getByText('Для связанной финансовой операции нужно подключение к сети.').waitFor();
    await petr.context().setOffline(false);
    await submit(receipt);
    await fill(account, { Название: 'Банк', 'Текущий остаток': '1,2,3' });
    await look(anna, 'money-account');
    await press(account, 'Сохранить');
    await anna.getByText('Укажите корректную сумму').waitFor();
    // Анна opened the card at 30 000, and the income has since raised the account to 210 000,50. A
    // changed balance typed over the old figure must be refused, or it would wipe out the income.
    await press(await fill(account, { 'Текущий остаток': '31000' }), 'Сохранить');
    await anna.getByText('Карточка изменилась или больше недоступна').waitFor();
    // With the balance as it was when the card was opened, only the new name counts as a change.
    // That the account later holds 210 000,50 and not 30 000 shows that the income survived the
    // renaming.
    await submit(await fill(account, { 'Текущий остаток': '30000' }), 'Сохранить');
  });

  await step('They go on in dollars', async () => {
    const typedInRoubles = await beginOperation(petr, 'Банк', 'Расход', { 'Сумма операции': '500' });
    await press(anna, 'Настроить вид');
    await press(anna, 'Валюта учёта: RUB');
    await anna.getByRole('option', { name: 'USD' }).click();
    // The sum typed in roubles has to vanish when the currency changes under the open form;
    // otherwise 500 ₽ would silently become 500 $.
    await expect.poll(() => typedInRoubles.getByLabel('Сумма операции · $').inputValue()).toBe('');
    await press(typedInRoubles, 'Отмена');
    await expect.poll(summary(anna)).toContain('К выплате: 600 $');
    await press(entry(anna, 'Выплаты команде', 'Соколов'), 'Выплатить');
    await submit(await fill(dialog(anna, 'Выплатить долг'), { 'Сумма операции': '100' }), 'Выплатить');
    // Balances stay in roubles whatever is displayed. The payment of 100 $ is 8 000 ₽, which takes
    // the cash from 170 000 to 162 000 and the debt from 48 000 to 40 000.
    expect(await balances(journeys, team)()).toEqual([
      ['=Наличные', 162_000],
      ['Банк', 210_000.5],
      ['Соколов П.', 40_000],
    ]);
    // The income of 180 000,50 ₽ divided by 80 gives 2 250,01 $ after rounding. The transfer
    // between the accounts is neither income nor expense, so the total is 2 250,01 less 100.
    await expect.poll(summary(anna)).toContain('+2 250,01 $ Расходы за всё время −100 $ Итог: 2 150,01 $');
  });

  await step('An account is deleted', async () => {
    await press(anna, 'Настроить вид');
    await look(anna, 'money-accounts');
    await press(entry(anna, 'Кассы и Счета', 'Наличные'), 'Редактировать или удалить счёт');
    await press(account, 'Удалить счёт');
    await submit(account, 'Точно удалить?');
    // The money on the deleted account leaves the balance, so 210 000,50 ₽ or 2 625,01 $ remains,
    // while the totals of all time keep the operations made on it.
    await expect.poll(summary(anna)).toMatch(/счетах 2 625,01 \$ .* Итог: 2 150,01 \$/);
  });

  await step('The journal is searched', async () => {
    await anna.getByText('Счета, выплаты и структура расходов').click();
    await look(anna, 'money-journal');
    // The two words stand in different fields of the same income, the comment and the payer, and
    // the search must combine them.
    await anna.getByRole('searchbox', { name: 'Поиск', exact: true }).fill('этап северстрой');
    await expect.poll(() => anna.getByRole('article').count()).toBe(1);
  });

  await step("Totals that can't be read are not shown", async () => {
    await anna.route('**/rpc/warehouse_versions', (route) => route.fulfill({ status: 500, json: { message: 'down' } }));
    await press(anna, 'Обновить журнал');
    await anna.getByText('Не удалось загрузить учёт. Итоги временно недоступны.').waitFor();
    // Without this the steps that follow would still get the failed answer.
    await anna.unroute('**/rpc/warehouse_versions');
  });

  await step('The history is read and exported', async () => {
    // Old entries are written straight into the log, far more than the 100 the dialog shows at
    // first, so that an export limited to what is on screen would be noticed.
    await stored(
      journeys,
      team,
      `insert into public.activity_log (entity_type, action, title, details, user_id, created_at)
       select 'task', 'completed', 'Давняя задача', jsonb_build_object('workspace_id', id), owner_id, '2026-01-01'
       from public.workspaces, generate_series(1, 600) where id = $1`,
    );
    await showTab(anna, 'otchety');
    await press(anna, /История пространства/);
    const history = dialog(anna, 'История пространства');
    await history.getByText('Показано 100 из 100 событий').waitFor();
    await press(history, 'Подробности: =Наличные');
    await look(anna, 'money-history');
    await press(history, 'Расход (1)');
    const [header, ...lines] = (await download(anna, 'Экспорт CSV')).toString().split('\n');
    expect(header).toBe('\uFEFFДата и время;Автор;Раздел;Действие;Название объекта;Детали операции');
    // Exactly one line is expected, because the CSV follows the chosen filter. The apostrophe
    // before the equals sign makes a spreadsheet read the name as text and not as a formula.
    expect(lines).toEqual([expect.stringContaining(`"Расход";"Создано";"'=Наличные";"Расход: −100 $`)]);
    const archive = JSON.parse((await download(anna, 'Архив JSON')).toString());
    // The archive ignores the filter: it holds the 600 inserted entries and the 7 from this story.
    // The two assets are the remaining account and the debt.
    expect([archive.assets_count, archive.audit_trail.length]).toEqual([2, 607]);
  });
  await Promise.all([anna, petr].map((page) => page.context().close()));
});

/** The same mix in every run; another one with SEED. */
function randomNumbers(seed = Number(process.env.SEED ?? 16)) {
  let state = seed;
  return (below: number): number => {
    // The next number depends on the last one alone, so one seed gives one sequence. The product
    // stays below about 1.04e14, well within what a number holds exactly. From seed 16 the first
    // state is 772 336, and random(7) gives 5.
    state = (state * 48_271) % 2_147_483_647;
    return state % below;
  };
}

const ACCOUNTS = ['Банк', 'Касса'];
const GOODS = ['Краска бюджетная', 'Счётчик воды'];
const NAMES = [...ACCOUNTS, 'Иванов', 'Петров', ...GOODS];

/** Books kept apart from the system's, in whole thousandths, and the operations that go into both. */
function createMix() {
  const random = randomNumbers();
  // Each name starts at 1e6 thousandths, which must equal the quantity of 1000 that the test puts
  // into stock. Whole numbers keep long sums free of rounding errors.
  const books: Record<string, number> = { ...Object.fromEntries(NAMES.map((name) => [name, 1e6])), in: 0, out: 0 };
  const add = (changes: Record<string, number>) => {
    for (const [name, change] of Object.entries(changes)) books[name] += change;
  };
  const typed = (thousandths: number) => String(thousandths / 1000).replace('.', ',');
  // Gives 10 to 99 990 thousandths in steps of ten, that is 0,01 to 99,99 ₽. Even if every
  // outgoing sum of both online rounds hit one account, six of them stay under 600 ₽, so the
  // starting 1000 can't run out.
  const kopecks = () => 10 * (1 + random(9999));

  const move = (type: string, sign: number, fields: Record<string, string>) => async (page: Page) => {
    // Random values are drawn when the step runs, not when the list is made. Steps therefore have
    // to run one after another in a fixed order for a seed to repeat the same mix.
    const [item, quantity] = [GOODS[random(2)], 1 + random(99_999)];
    await showTab(page, 'sklad');
    await submit(await beginMovement(page, item, type, { Количество: typed(quantity), ...fields }));
    // Entered only after the form has closed, so the books hold what the page accepted. A sign of
    // 0, used for moving goods elsewhere, leaves the quantity as it was.
    add({ [item]: sign * quantity });
  };
  const book =
    (type: string, changes: (account: string, other: string, amount: number) => Record<string, number>) =>
    async (page: Page) => {
      const [at, amount] = [random(2), kopecks()];
      await showTab(page, 'kassa');
      await submit(await beginOperation(page, ACCOUNTS[at], type, { 'Сумма операции': typed(amount) }));
      // With two accounts, 1 - at is always the other one. The form is given no destination for a
      // transfer, and the books expect it there.
      add(changes(ACCOUNTS[at], ACCOUNTS[1 - at], amount));
    };
  const accrue = (name: string) => async (page: Page) => {
    const amount = kopecks();
    await showTab(page, 'kassa');
    await submit(await beginAccrual(page, name, typed(amount)), 'Начислить');
    add({ [name]: amount });
  };
  const payDebt = async (page: Page) => {
    const amount = kopecks();
    await showTab(page, 'kassa');
    await press(entry(page, 'Выплаты команде', 'Иванов'), 'Выплатить');
    await submit(await fill(dialog(page, 'Выплатить долг'), { 'Сумма операции': typed(amount) }), 'Выплатить');
    // Paying a debt lowers the account and the debt alike and counts as an expense, whereas
    // accruing one touches neither the accounts nor the totals. No account is chosen in the form;
    // the books expect the first.
    add({ Банк: -amount, Иванов: -amount, out: amount });
  };

  const goods = [move('Приход', 1, {}), move('Выдача', -1, { 'Кому / куда': 'Лесная, 8' })];
  // Takes a random step out of the shrinking list until none is left. The map runs over a copy,
  // because splice empties the original meanwhile.
  const shuffled = <Step>(steps: Step[]) => [...steps].map(() => steps.splice(random(steps.length), 1)[0]);
  return {
    books,
    online: () =>
      shuffled([
        ...goods,
        book('Приход', (account, _, amount) => ({ [account]: amount, in: amount })),
        book('Расход', (account, _, amount) => ({ [account]: -amount, out: amount })),
        book('Перевод', (account, other, amount) => ({ [account]: -amount, [other]: amount })),
        accrue('Иванов'),
        payDebt,
      ]),
    // No account is touched here, since the operation form was seen above to refuse without a
    // network. Two accruals for the same name check that both arrive and are added up.
    offline: () => shuffled([...goods, move('Перемещение', 0, { Куда: 'Цех' }), accrue('Петров'), accrue('Петров')]),
  };
}

const written = (thousandths: number, options: Intl.NumberFormatOptions = {}) =>
  plain((thousandths / 1000).toLocaleString('ru-RU', options));
/**
 * Whole roubles are written without decimals and other sums with two: 1 500 000 becomes 1 500 ₽
 * and 1 500 500 becomes 1 500,50 ₽. The hyphen gives way to the true minus sign that the page
 * uses.
 */
const roubles = (thousandths: number) =>
  `${written(thousandths, { minimumFractionDigits: thousandths % 1000 && 2 })} ₽`.replace('-', '−');

/** The rows of all sheets, with numbers as numbers. */
async function excelRows(page: Page): Promise<unknown[][]> {
  // A Node buffer may be a slice of a larger shared block. Copying it first gives an ArrayBuffer
  // with the bytes of this file and nothing else.
  const workbook = await new ExcelJS.Workbook().xlsx.load(new Uint8Array(await download(page, 'Excel')).buffer);
  // Sheet values are counted from 1 and have gaps for missing rows; the filter leaves only real
  // rows.
  return workbook.worksheets.flatMap((sheet) => sheet.getSheetValues().filter(Array.isArray));
}

test('After a mix of operations by two people, one offline for a while, tabs, files and database agree', async () => {
  const team = await gatherTeam(journeys, { canEdit: true });
  const item = (columns: object) => (name: string) => ({ name, quantity: 1000, ...columns });
  await fillStock(team, {
    Материалы: GOODS.map(item({ unit: 'кг' })),
    'Счета и кассы': [
      ...ACCOUNTS.map(item({ unit: '₽' })),
      ...['Иванов', 'Петров'].map(item({ unit: '₽', category: 'Долг / Обязательство' })),
    ],
  });
  const tasks = ['todo', 'done'].map((status) => ({ workspace_id: team.id, title: 'Принять кабель', status }));
  await team.anna.client.from('tasks').insert(tasks);
  const [anna, petr] = await Promise.all([openMoney(team, team.anna), openMoney(team, team.petr)]);
  const { books, online, offline } = createMix();

  await step('Анна and Пётр book the mix, Пётр partly offline', async () => {
    // The seven steps alternate, beginning with Пётр, who gets four of them.
    for (const [turn, step] of online().entries()) await step(turn % 2 ? anna : petr);
    // Here no service worker keeps the tabs that were never opened.
    await showTab(petr, 'sklad');
    await expect.poll(rowText(petr, GOODS[0])).toContain('кг');
    await showTab(petr, 'otchety');
    await expect.poll(textOf(petr, 'Краткая сводка')).toContain('Задач создано 2 Из них выполнено 1');
    await petr.context().setOffline(true);
    // Without a network the number of tasks can't be known, so a dash is expected and not the last
    // figure or a zero.
    await expect.poll(textOf(petr, 'Краткая сводка')).toMatch(/Нет интернета.* Задач создано — /);
    const waiting = offline();
    // Both people's steps interleave while Пётр is offline. He has five waiting steps against
    // seven, so in the last two rounds pop finds nothing and only Анна acts.
    for (const step of online()) {
      await waiting.pop()?.(petr);
      await step(anna);
    }
    await petr.context().setOffline(false);
  });

  const expected = NAMES.toSorted().map((name) => [name, books[name] / 1000]);
  // Polling gives the queued operations time to be sent after the network returns; the balances
  // match only when all of them have arrived, each once.
  await expect.poll(balances(journeys, team)).toEqual(expected);
  const [income, expense, total] = [books.in, books.out, books.Банк + books.Касса].map(roubles);
  await step('Every tab agrees', async () => {
    for (const page of [petr, anna]) {
      await showTab(page, 'kassa');
      // The whole text is compared, so an unexpected extra line fails too. The shortage appears
      // only when debts exceed the accounts: 2 050 owed against 1 980 would add a lack of 70.
      await expect
        .poll(summary(page))
        .toBe(
          `Деньги на счетах ${total} Поступления за всё время +${income} Расходы за всё время −${expense} ` +
            `Итог: ${roubles(books.in - books.out)} К выплате: ${roubles(books.Иванов + books.Петров)}` +
            (books.Иванов + books.Петров > books.Банк + books.Касса
              ? ` Не хватает ${roubles(books.Иванов + books.Петров - books.Банк - books.Касса)} на выплаты`
              : ''),
        );
      await showTab(page, 'otchety');
      await expect.poll(textOf(page, 'Краткая сводка')).toContain(`Поступления ${income} Расходы ${expense}`);
      await showTab(page, 'sklad');
      // The space in front keeps 12,5 from being found inside 112,5.
      for (const name of GOODS) await expect.poll(rowText(page, name)).toContain(` ${written(books[name])} кг`);
    }
  });

  await step('Every file agrees', async () => {
    await press(petr, 'Ещё');
    await press(petr, 'Скачать PDF выписку');
    await petr.getByRole('checkbox', { name: 'Остатки' }).waitFor();
    await look(petr, 'money-reports');
    const kind = petr.getByLabel('Содержание отчёта');
    const expectRows = (rows: unknown[][], names: string[]) => {
      for (const name of names) expect(rows).toContainEqual(expect.arrayContaining([name, books[name] / 1000]));
    };
    for (const report of ['shift', 'stock']) {
      await kind.selectOption(report);
      const text = await pdfText(petr);
      for (const name of GOODS) expect(text).toContain(`${name} кг ${written(books[name])} `);
      // Reports on goods must not let accounts or debts slip in.
      expect(text).not.toMatch(/Банк|Иванов/);
      expectRows(await excelRows(petr), GOODS);
    }
    await kind.selectOption('financial');
    const text = await pdfText(petr);
    for (const figure of [`+${income}`, `−${expense}`, total]) expect(text).toContain(figure);
    expectRows(await excelRows(petr), ACCOUNTS);
    const library = () =>
      stored(journeys, team, 'select source_message, format from public.documents where workspace_id = $1');
    // Three kinds of report, each fetched as PDF and as Excel, make six stored documents.
    await expect.poll(library).toHaveLength(6);
    expect(await library()).toContainEqual(['аналитика: financial', 'pdf']);
  });
});

test('An expense told to the assistant offline is taken back when the account no longer covers it', async () => {
  const team = await gatherTeam(journeys, { canEdit: true });
  const till = { workspace_id: team.id, name: 'Касса объекта', quantity: 2000, unit: '₽', category: 'Касса' };
  const [account] = await dataOf(team.anna.client.from('assets').insert(till).select('id'));
  const petr = await openMoney(team, team.petr);
  await expect.poll(summary(petr)).toContain('2 000 ₽');
  await petr.context().setOffline(true);
  await petr.evaluate(() => dispatchEvent(new CustomEvent('navigate', { detail: 'chat' })));
  await assistantOf(petr).say('Расход 1500 руб из кассы объекта');
  await showTab(petr, 'kassa');
  // The expense is not sent yet but already counted on this device: 2 000 less 1 500.
  await expect.poll(summary(petr)).toContain('Деньги на счетах 500 ₽');

  // The amount is positive and the type makes it an outflow. It leaves 1 000 on the server, too
  // little for the 1 500 still waiting.
  const expense = { workspace_id: team.id, asset_id: account.id, event_type: 'consumed', quantity_change: 1000 };
  await dataOf(team.anna.client.from('inventory_events').insert(expense).select('id'));
  await petr.context().setOffline(false);
  await petr.getByText('Нельзя уйти в минус').filter({ visible: true }).first().waitFor();
  await petr.evaluate(() => dispatchEvent(new CustomEvent('navigate', { detail: 'chat' })));
  await assistantOf(petr)
    .card(/−1\s500/)
    .getByText('Нельзя уйти в минус')
    .waitFor();
  await showTab(petr, 'kassa');
  await press(petr.getByRole('article').filter({ hasText: 'Ещё не отправлено' }), 'Удалить');
  await press(petr.getByRole('dialog'), 'Удалить');
  // Once the refused expense is removed, the page shows the server's 1 000 and nothing of the
  // local 1 500.
  await expect.poll(summary(petr)).toContain('Деньги на счетах 1 000 ₽');
  await petr.context().close();
});

test('A debt that was typed wrongly is corrected, and one that never was is deleted', async () => {
  const team = await gatherTeam(journeys);
  const page = await openMoney(team, team.anna);
  for (const name of ['Соколов П.', 'Иванов']) await submit(await beginAccrual(page, name, '300 000'), 'Начислить');
  await press(entry(page, 'Выплаты команде', 'Соколов'), 'Редактировать или удалить долг');
  await submit(await fill(dialog(page, 'Управление счётом'), { 'Сумма долга': '30000' }), 'Сохранить');
  await press(entry(page, 'Выплаты команде', 'Иванов'), 'Редактировать или удалить долг');
  await press(dialog(page, 'Управление счётом'), 'Удалить счёт');
  // Deletion takes two presses: the first only turns the button into a question, and the form
  // closes after the second.
  await submit(dialog(page, 'Управление счётом'), 'Точно удалить?');
  await expect.poll(balances(journeys, team)).toEqual([['Соколов П.', 30000]]);
  await expect.poll(summary(page)).toContain('К выплате: 30 000 ₽');
});

test('One debt is paid once, and what was overpaid before is found and corrected', async () => {
  const team = await gatherTeam(journeys, { canEdit: true });
  // The three debts stand for different cases: one that both pay at once, one paid while the other
  // person is offline, and a negative one, which means overpaid.
  const debts = { Семёнов: 3000, Орлов: 500, Белов: -700 };
  await fillStock(team, {
    'Счета и кассы': [
      { name: 'Касса', unit: '₽', quantity: 20_000 },
      ...Object.entries(debts).map(([name, quantity]) => ({ name, quantity, unit: '₽', kind: 'debt' })),
    ],
  });
  const [anna, petr] = await Promise.all([openMoney(team, team.anna), openMoney(team, team.petr)]);
  const beginPayment = async (page: Page) => {
    await press(entry(page, 'Выплаты команде', 'Семёнов'), 'Выплатить');
    return fill(dialog(page, 'Выплатить долг'), { 'Сумма операции': '3000' });
  };

  await step('Анна and Пётр pay Семёнов at the same moment', async () => {
    const forms = await Promise.all([anna, petr].map(beginPayment));
    // Pressed directly and not through submit, which waits for the form to close: the form of
    // whoever comes second stays open and is cancelled below.
    await Promise.all(forms.map((form) => press(form, 'Выплатить')));
    const refusalOn = async (page: Page) => {
      await page.getByText('Долг уже погашен. Обновите данные перед оплатой.').first().waitFor();
      return page;
    };
    // Either page may lose the race, so the first to show the refusal is taken. The wait on the
    // other page may fail later without harming the test.
    const late = await Promise.any([anna, petr].map(refusalOn));
    await press(dialog(late, 'Выплатить долг'), 'Отмена');
    await expect.poll(summary(anna)).toContain('Деньги на счетах 17 000 ₽');
    await expect.poll(summary(petr)).toContain('Расходы за всё время −3 000 ₽');
  });

  await step('Пётр pays Орлов offline, and Анна has paid him when the network returns', async () => {
    await petr.context().setOffline(true);
    await petr.evaluate(() => dispatchEvent(new CustomEvent('navigate', { detail: 'chat' })));
    await assistantOf(petr).say('погаси долг 500 по Орлову');
    await press(entry(anna, 'Выплаты команде', 'Орлов'), 'Выплатить');
    await submit(await fill(dialog(anna, 'Выплатить долг'), { 'Сумма операции': '500' }), 'Выплатить');
    await petr.context().setOffline(false);
    await petr.getByText('Долг уже погашен. Обновите данные перед оплатой.').first().waitFor();
  });

  await step('Анна finds what Белов got too much', async () => {
    const overpaid = entry(anna, 'Выплаты команде', 'Белов');
    await overpaid.getByText('Переплачено').waitFor();
    // With two debts at zero and one below it, nothing may be offered for payment.
    expect(await anna.getByRole('button', { name: 'Выплатить', exact: true }).count()).toBe(0);
    await look(anna, 'money-overpaid');
    await press(overpaid, 'Редактировать или удалить долг');
    await submit(await fill(dialog(anna, 'Управление счётом'), { 'Сумма долга': '0' }), 'Сохранить');
    await anna.getByText('Все обязательства закрыты.').waitFor();
  });
  // The account has paid 3 000 and 500 once each, 20 000 down to 16 500. Correcting the overpaid
  // debt to zero moved no money.
  expect(await balances(journeys, team)()).toEqual([
    ['Белов', 0],
    ['Касса', 16_500],
    ['Орлов', 0],
    ['Семёнов', 0],
  ]);
  await Promise.all([anna, petr].map((page) => page.context().close()));
});
