/*
 * Starts the whole server as a child process on an empty data folder and leads two phones through
 * one day: sign-up, a team, stock, a task, a call, its completion, cash and the statement. The
 * functions are steps of the single test at the end, and each relies on the numbers and the open
 * screens that the earlier ones left. Cement shows the thread: 20 bags from the template, 5 issued
 * by the task, 15 in the last report.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Locator, Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { readMails } from '../server/mail/keptMails.ts';
import { readFacts } from '../server/runningServer.ts';
import { lastMail, newEmail, PASSWORD } from '../src/core/testing/accounts.ts';
import { assistantOf } from './assistant.ts';
import { expectEnded, expectMedia } from './calls/callers.ts';
import { installProbe } from './calls/probe.ts';
import { bubble, chatRow, dockChats } from './chats.ts';
import { findBrowser } from './findBrowser.ts';
import { launchBrowser, PHONE } from './journey.ts';
import { chosenFile, wordFile } from './sampleFiles.ts';
import { button, dock, press } from './screen.ts';
import { dialog, pdfText, plain, rowText } from './warehouse.ts';

/** What `npm start` runs, in a folder of its own. Nothing here reaches past the screens, except for the mails. */
const dataDir = mkdtempSync(join(tmpdir(), 'duroz-day-'));
/**
 * Port 0 lets the system choose a free one, so the address is known only from the facts that the
 * server leaves in the data folder.
 */
const server = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts'], {
  env: { ...process.env, NODE_ENV: 'production', PORT: '0', DATA_DIR: dataDir },
  stdio: ['ignore', 'ignore', 'inherit'],
});
const browser = await launchBrowser({ program: findBrowser() });
afterAll(async () => {
  await browser.close();
  // kill answers false when the process has already ended; its exit event would then never come
  // and the wait would hang. The folder is removed last, when the server no longer writes to it.
  if (server.kill()) await once(server, 'exit');
  rmSync(dataDir, { recursive: true, force: true });
});

/**
 * Hidden copies of a text are passed over, so this waits for something that a person could see.
 */
const see = (within: Page | Locator, text: string | RegExp) =>
  within.getByText(text).filter({ visible: true }).first().waitFor();
/**
 * Returns a function, as expect.poll needs one to read the text again at each try.
 */
const textOf = (place: Locator) => async () => plain(await place.innerText());
/**
 * The title expected of the task that the assistant makes from the order in the test. The task's
 * button, its act and the stock movement are all found by it.
 */
const TASK = 'Подготовить';

async function openTab(page: Page, name: string): Promise<void> {
  await press(page, 'Разделы пространства');
  // The name is looked for inside the navigation only, so that a button of the same name elsewhere
  // on the page is not pressed.
  await press(page.getByRole('navigation', { name: 'Разделы пространства' }), name);
}

async function signUp(name: string): Promise<Page> {
  // Each person gets a browser context, with storage of its own, so both can be signed in at once
  // in one browser.
  const device = await browser.newContext({ viewport: PHONE, locale: 'ru-RU', reducedMotion: 'reduce' });
  // Has to come before the first goto: init scripts run ahead of the scripts of pages loaded
  // later.
  await device.addInitScript(installProbe);
  const page = await device.newPage();
  const email = newEmail();
  await page.goto(readFacts(dataDir)!.APP_URL);
  await press(page, 'Создать аккаунт');
  for (const [label, text] of Object.entries({ ФИО: name, 'Электронная почта': email, Пароль: PASSWORD }))
    await page.getByLabel(label, { exact: true }).fill(text);
  await press(page, 'Зарегистрироваться');
  await see(page, 'Код отправлен');
  // Read only after the screen says that the code was sent; earlier the mail might not be in the
  // folder.
  await page.getByLabel('6-значный код из письма').fill(lastMail({ mails: () => readMails(dataDir) }, email).code);
  await press(page, 'Перейти к Zerud');
  await press(dialog(page, 'Разрешите уведомления и звонки'), 'Позже');
  return page;
}

/**
 * Anna founds the team and Semyon applies with the code read from her screen; she can accept only
 * after he has applied. Both must then change over to the team's space, he through the offer on
 * his page and she through the workspace switch, since the later steps work there.
 */
async function foundTeam(anna: Page, semyon: Page): Promise<void> {
  for (const page of [anna, semyon]) {
    await press(dock(page), 'Профиль');
    await page.getByRole('button', { name: 'Пространства и участники' }).click();
  }
  await anna.getByRole('radio', { name: 'Команда' }).check();
  await anna.getByLabel('Название пространства').fill('Бригада «Лес»');
  await press(anna, 'Создать пространство команды');
  await semyon.getByLabel('Код пространства').fill(await anna.locator('code').innerText());
  await press(semyon, 'Подать заявку');
  await press(anna, 'Принять');
  await press(anna.getByRole('dialog', { name: /Соколов/ }), 'Задачи');
  await semyon.getByText('Переключить').click();
  await button(dock(semyon), 'Работа').waitFor();
  await anna.keyboard.press('Escape');
  await anna.locator('[data-tour="workspace-switch"]').click();
  await anna.locator('[data-popover]').getByText('Бригада «Лес»').click();
}

/**
 * The sample goods have to be chosen before the template is applied, because the order that
 * follows issues cement and drywall from them. The 20 bags checked here are what compareRecords
 * later counts down from.
 */
async function takeTemplate(anna: Page): Promise<void> {
  await press(dock(anna), 'Работа');
  await openTab(anna, 'Склад');
  await press(anna, 'Отраслевые шаблоны');
  await press(anna, 'Стройка и отделка');
  await anna.getByText('Добавить примеры товаров').click();
  await press(anna, 'Применить шаблон');
  await expect.poll(rowText(anna, 'Цемент')).toContain(' 20 мешков');
}

/** On a phone the dock gives way to the keyboard, and comes back when the field is left. */
async function order(page: Page, text: string): Promise<void> {
  await press(dock(page), 'Duroz');
  const { say, field } = assistantOf(page);
  await say(text);
  await field.blur();
}

/**
 * The pattern requires a comma after the word, so a button named just «Уведомления» does not match
 * and the click waits. The card must show both goods with the amounts of the spoken order.
 * «Завершить» appearing proves that the task was accepted before the card is closed.
 */
async function acceptFromInbox(semyon: Page): Promise<void> {
  await semyon.getByRole('button', { name: /^Уведомления, / }).click();
  await press(dialog(semyon, 'Уведомления'), 'Новая задача');
  const card = dialog(semyon, 'Задача');
  await expect.poll(textOf(card)).toMatch(/Цемент М500 50 кг 5 мешков Выдача Гипсокартон 12,5 мм 10 шт Выдача/);
  await press(card, 'Принять');
  await button(card, 'Завершить').waitFor();
  await press(card, 'Закрыть');
}

/**
 * Semyon writes first, and Anna calls him from the chat that his message created. Sound and
 * picture are checked on both sides before she hangs up, and the end on both sides after it. Both
 * then leave the chat, as the next steps begin at the dock.
 */
async function askAndCall(semyon: Page, anna: Page): Promise<void> {
  await dockChats(semyon).click();
  await press(semyon, 'Новый чат');
  await press(semyon, 'Написать');
  await semyon.getByRole('textbox', { name: 'Сообщение', exact: true }).fill('Цемент везти сегодня?');
  await press(semyon, 'Отправить');
  await dockChats(anna).click();
  await chatRow(anna, 'Цемент везти сегодня?').click();
  await bubble(anna, 'Цемент везти сегодня?').waitFor();
  await press(anna, 'Позвонить');
  await press(semyon, 'Ответить');
  await expectMedia([anna, semyon]);
  await press(anna, 'Завершить звонок');
  await expectEnded(anna, semyon);
  for (const page of [anna, semyon]) await press(page, 'К списку чатов');
}

async function completeWithProof(semyon: Page): Promise<void> {
  await press(dock(semyon), 'Работа');
  await semyon.getByRole('button', { name: TASK }).first().click();
  const card = dialog(semyon, 'Задача');
  await card.getByText('Обсуждение и история').click();
  await press(card, 'Решение');
  const comment = card.getByLabel('Комментарий');
  await comment.fill('Всё на объекте');
  // The file chooser is awaited before the press that opens it, or its event could be missed.
  const [picker] = await Promise.all([semyon.waitForEvent('filechooser'), press(card, 'Документ')]);
  await picker.setFiles(chosenFile('накладная.docx', await wordFile('Принято без замечаний')));
  await button(card, 'Удалить файл накладная.docx').waitFor();
  await comment.press('Enter');
  // The file leaves the draft once the comment is sent. Finishing the task sooner could overtake
  // its proof.
  await button(card, 'Удалить файл накладная.docx').waitFor({ state: 'detached' });
  await press(card, 'Завершить');
  await see(card, 'Соколов С. · выполнил');
}

/**
 * One completed task must have left matching traces in the balances, the movements, the act and
 * the history. Cement goes from 20 to 15 bags by a movement of −5, and drywall is down to 20 after
 * −10.
 */
async function compareRecords(anna: Page): Promise<void> {
  await press(dock(anna), 'Работа');
  await openTab(anna, 'Склад');
  await expect.poll(rowText(anna, 'Цемент')).toContain(' 15 мешков');
  await expect.poll(rowText(anna, 'Гипсокартон')).toContain(' 20 шт');
  await anna.getByRole('radio', { name: 'Движения' }).check();
  // The minus is the typographic sign, not a hyphen; a pattern typed with a hyphen would not
  // match.
  await expect.poll(rowText(anna, 'Цемент')).toMatch(/−5 мешков .* По задаче «Подготовить» .* Соколов С\./);
  await expect.poll(rowText(anna, 'Гипсокартон')).toContain('−10 шт');

  await openTab(anna, 'Документы');
  await press(anna, `Акт: ${TASK}`);
  await expect
    .poll(textOf(dialog(anna, `Акт: ${TASK}`)))
    .toMatch(/Цемент М500 50 кг 5 Выдача .* Гипсокартон 12,5 мм 10 Выдача .* Семён Соколов Выполнено успешно/);
  await anna.keyboard.press('Escape');

  await openTab(anna, 'Отчёты');
  await anna.getByRole('button', { name: /История пространства/ }).click();
  const history = dialog(anna, 'История пространства');
  for (const step of ['Принято в работу', 'Завершено'])
    await history.getByRole('article').filter({ hasText: step }).getByText('Соколов С.').waitFor();
  await anna.keyboard.press('Escape');
}

/**
 * The first entry is booked online and puts 20 000 on the account. The second is ordered without a
 * network: its card must show at once as still being written, and be booked after the connection
 * returns, with no second order. The balance then reads 20 000 − 1 500 = 18 500.
 */
async function spendOffline(anna: Page): Promise<void> {
  const { card } = assistantOf(anna);
  await order(anna, 'Внеси 20000 в кассу объекта');
  // \s stands for whichever space groups the thousands.
  await see(card(/\+20\s000/), 'Проведено в кассу');
  await anna.context().setOffline(true);
  await order(anna, 'Расход 1500 руб из кассы объекта');
  await see(card(/−1\s500/), 'Запись в кассу...');
  await anna.context().setOffline(false);
  await expect.poll(textOf(card(/−1\s500/))).toMatch(/На счёте: 18 500 ₽.* Проведено в кассу/);
}

/**
 * The summary and two PDFs must agree with the day. The first PDF carries the money: 20 000 in, 1
 * 500 out, 18 500 left. The second, after the switch to «shift», carries the goods: 5 bags out, 15
 * left.
 */
async function readStatements(anna: Page): Promise<void> {
  await press(dock(anna), 'Работа');
  await openTab(anna, 'Отчёты');
  await press(anna, 'Период');
  await anna.getByRole('option', { name: 'Месяц' }).click();
  await expect
    .poll(textOf(anna.getByRole('region', { name: 'Краткая сводка' })))
    .toContain('Задач создано 1 Из них выполнено 1 Поступления 20 000 ₽ Расходы 1 500 ₽');
  expect(await pdfText(anna)).toContain('+20 000 ₽ −1 500 ₽ +18 500 ₽ 18 500 ₽');
  await anna.getByLabel('Содержание отчёта').selectOption('shift');
  expect(await pdfText(anna)).toMatch(/Цемент М500 50 кг Выдача −5 мешки.* Цемент М500 50 кг мешки 15 /);
}

test('a working day of two people, from signing up to the statement of the month', async () => {
  // signUp takes the address from the facts without checking that they exist, so nothing may start
  // before them. This wait may use four of the test's ten minutes.
  await expect.poll(() => readFacts(dataDir), { timeout: 240_000 }).toBeDefined();
  const [anna, semyon] = await Promise.all([signUp('Анна Крылова'), signUp('Семён Соколов')]);
  await foundTeam(anna, semyon);
  await takeTemplate(anna);
  await order(anna, 'Семёну завтра задачу подготовить 5 цемент и 10 гипсокартон на выдачу со склада на объект');
  await acceptFromInbox(semyon);
  await askAndCall(semyon, anna);
  await completeWithProof(semyon);
  await compareRecords(anna);
  await spendOffline(anna);
  await readStatements(anna);
}, 600_000);
