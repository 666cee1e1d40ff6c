/*
 * Takes a newly signed-up user through the first steps in a browser and then asks the database
 * what came of them. Both journeys open a page as a first visit and go by the texts on it; the
 * text that is waited for holds the next step back until the page is ready. The first ends in an
 * order to the assistant, the second in a reload that may request nothing of the first steps.
 */
import { expect, test } from 'vitest';
import { dataOf } from '../supabase/tests/people.ts';
import { look, startJourneys } from './journey.ts';
import { dock, press } from './screen.ts';

const journeys = await startJourneys();

test('a newcomer gives a name, takes a template and orders from it; no device greets them again', async () => {
  // The name of the account is a phone number, which doesn't count as a name: the first press must
  // end in the request for one.
  const user = await journeys.signUp({ name: '+79001234567' });
  const page = await journeys.open({ user, isFirstVisit: true });
  await press(page, 'Сохранить и продолжить');
  await page.getByText('Пожалуйста, укажите имя или ФИО').waitFor();
  await page.getByLabel('Ваше имя или ФИО').fill('Сергей Петров');
  await page.getByLabel('Компания или проект').fill('Бригада №1');
  await look(page, 'wizard-name');
  await page.keyboard.press('Enter');
  await page.getByText('Начните с полезного').waitFor();
  await look(page, 'wizard-choice');
  await press(page, 'Настроить для бизнеса');
  await look(page, 'wizard-offer');
  await press(page, 'Выбрать шаблон бизнеса');

  // Without a model the keywords answer.
  await page.getByText('Подобрать с Dudedu').click();
  // These words share nothing with the title awaited below, so a search of titles alone would not
  // find it.
  await page.getByLabel('Ваша деятельность').fill('продаю букеты');
  await look(page, 'templates');
  await press(page, 'Подобрать шаблон');
  await page.getByRole('heading', { name: 'Цветочный салон и флористика' }).waitFor();
  await press(page, 'Все шаблоны');
  await page.getByPlaceholder('Найти шаблон').fill('квартир');
  await press(page, 'Стройка и отделка');
  await page.getByText('Добавить примеры товаров').click();
  await page.getByText('Посмотреть примеры').click();
  await look(page, 'template');
  await press(page, 'Применить шаблон');
  await page.getByText('Создано разделов: 4, счетов: 3, позиций: 8').waitFor();

  await page
    .locator('[data-tour="chat-input"]')
    .getByRole('textbox')
    .fill('Выдай 5 мешков цемента со склада на объект');
  await page.keyboard.press('Enter');
  const cement = () => dataOf(user.client.from('assets').select('quantity').like('name', 'Цемент%').single());
  // Polled, because the order is carried out after Enter returns. Five sacks taken leave 15, so
  // the examples of the template had put 20 in stock.
  await expect.poll(cement).toEqual({ quantity: 15 });
  expect(await page.getByRole('dialog').count()).toBe(0);
  expect(await dataOf(user.client.from('profiles').select().single())).toMatchObject({
    full_name: 'Сергей Петров',
    onboarding_completed: true,
  });
  expect(await dataOf(user.client.from('workspaces').select('name'))).toEqual([{ name: 'Бригада №1' }]);
  await page.context().close();
});

test('slides that end without a network are not shown again, and then nothing of the first steps is loaded', async () => {
  const user = await journeys.signUp();
  const page = await journeys.open({ user, isFirstVisit: true });
  await press(page, 'Короткое знакомство');
  await look(page, 'wizard-slide');
  for (const _ of [1, 2, 3]) await press(page, 'Дальше');
  // The network goes before the last press, so the end of the slides can't reach the server yet,
  // and the dock has to appear all the same.
  await page.context().setOffline(true);
  await press(page, 'Начать');
  await dock(page).waitFor();
  await page.context().setOffline(false);

  const loaded: string[] = [];
  // Listening starts after the first load, so the list holds just what the reload requests.
  page.on('request', (request) => loaded.push(request.url()));
  await page.reload();
  // The server learns of the end only now that the network is back.
  await expect
    .poll(() => dataOf(user.client.from('profiles').select('onboarding_completed').single()))
    .toEqual({ onboarding_completed: true });
  await dock(page).waitFor();
  expect(loaded.filter((url) => /Onboarding|Learning|TemplatesPanel|tourCourse/.test(url))).toEqual([]);

  await press(dock(page), 'Профиль');
  await press(page, 'Помощь и приложение');
  await press(page, 'Как пользоваться Dudedu');
  await page.getByText('0/7').waitFor();
  await look(page, 'learning');
  await page.context().close();
});
