import { IDBFactory } from 'fake-indexeddb';
import { beforeEach, expect, test, vi } from 'vitest';
import { chatScene, ids } from '../testing/chatScene.ts';

const scene = await chatScene();
// The scene connects its model before each test.
beforeEach(() => void vi.stubEnv('ASSISTANT_API_URL', ''));

test('A question waits for the next message, and a corrected answer takes the place of the proposal', async () => {
  const chat = await scene.openChat();
  await chat.send('выдай 2 цемента со склада');
  await chat.send('сколько у нас кабеля?');
  expect(chat.transcript()).toMatch(/Кабель ВВГ.*100 м/);
  await chat.send('петру');
  expect(chat.waiting()).toEqual([]);
  await chat.send('выдай 2 цемента со склада');
  await chat.send('петру');
  await chat.send('нет, глебу');
  expect(chat.waiting()).toMatchObject([{ payload: { target_location: 'глебу', quantity_change: 2 } }]);
  await chat.answer(true);
  const issued = await scene.rows(`select target_location from inventory_events where target_location <> 'Лесная'`);
  expect(issued).toEqual([{ target_location: 'глебу' }]);

  await chat.send('нет, петру');
  expect(chat.waiting()).toEqual([]);
  expect(chat.transcript()).toMatch(/Прежнее поручение уже в учёте/);
});

test('A question that begins with «стоп» leaves the proposal, and «не надо» withdraws it', async () => {
  const chat = await scene.openChat();
  for (const text of ['выдай 2 цемента со склада', 'петру', 'стоп, а сколько у нас кабеля?']) await chat.send(text);
  expect(chat.waiting()).toHaveLength(1);
  for (const text of ['выдай 3 цемента со склада', 'глебу', 'не надо']) await chat.send(text);
  expect(chat.waiting()).toMatchObject([{ payload: { target_location: 'петру' } }]);
});

test('A correction that was not understood leaves the proposals to the user', async () => {
  const chat = await scene.openChat();
  for (const text of ['выдай 2 цемента со склада', 'петру', 'выдай 3 м кабеля ВВГ со склада', 'глебу'])
    await chat.send(text);
  await chat.send('нет, цемента не два, а один');
  expect(chat.waiting()).toHaveLength(2);
});

test('An answer in Russian has its dates and sums in Russian, whatever the interface speaks', async () => {
  localStorage.setItem('app_language', 'en');
  const chat = await scene.openChat();
  for (const question of ['Что выдали вчера?', 'пересменка за вчера', 'сколько денег в кассе'])
    await chat.send(question);
  localStorage.removeItem('app_language');
  expect(chat.transcript()).toMatch(/\d{4} г\. складских операций/);
  expect(chat.transcript()).toMatch(/10\s000\s₽/);
  expect(chat.transcript()).not.toMatch(/[A-Z][a-z]+ \d|₽\d/);
});

test('What is said behind «Что открыть?» is a shelf only if it names one', async () => {
  const chat = await scene.openChat();
  for (const text of ['сколько абракадабры', 'покажи последние операции', 'спасибо', 'сколько абракадабры'])
    await chat.send(text);
  expect(chat.transcript()).not.toMatch(/«(?:покажи|спасибо)» в названиях нет/);

  const otherDevice = await scene.openChat();
  globalThis.indexedDB = new IDBFactory();
  await otherDevice.open();
  await otherDevice.send('кабеля');
  expect(otherDevice.transcript()).toMatch(/Кабель ВВГ.*100 м/);
});

test('An order about records is carried out also behind a report', async () => {
  const chat = await scene.openChat();
  await chat.send('Отчёт по складу за месяц в excel');
  expect(chat.session.memory.sheet?.kind).toBe('shift');
  for (const order of ['добавь счёт Сбер', 'добавь раздел Краски', 'запомни: цемент возят только утром'])
    await chat.send(order);
  const made = await scene.rows(
    `select name as said from assets where name = 'Сбер' union all select name from asset_sections where name = 'Краски'
     union all select title from memory_events where title like 'цемент%'`,
  );
  expect(made).toEqual(['Сбер', 'Краски', 'цемент возят только утром'].map((said) => ({ said })));
});

test('Each account that a question names is told of, and a part that a sheet leaves out comes back', async () => {
  const chat = await scene.openChat();
  for (const text of ['сколько на расчётном счёте и в кассе', 'отчёт за неделю в excel', 'только ушло', 'верни пришло'])
    await chat.send(text);
  expect(chat.transcript()).toMatch(/Расчётный счёт: 0\s₽\. Касса: 10\s000\s₽/);
  expect(chat.session.memory.sheet?.modifiers).toMatchObject({ onlySection: null, hideIn: false, hideLeft: true });
});

test('Whoever writes English is answered in English, with Russian orders that work', async () => {
  localStorage.setItem('app_language', 'en');
  const chat = await scene.openChat();
  await (await import('../../../core/i18n/englishTexts.ts')).loadEnglishTexts();
  for (const text of ['hello', 'please buy some milk']) await chat.send(text);
  localStorage.removeItem('app_language');
  expect(chat.transcript()).toMatch(/^Hello! How can I help\?$/m);
  expect(chat.transcript()).toMatch(/in Russian only, for example:(?:\n• «[^»]+»){2}$/);
});

test('Without a network a greeting is answered', async () => {
  const chat = await scene.openChat();
  scene.device.isOnline = false;
  await chat.send('привет');
  expect(chat.transcript()).toMatch(/Здравствуйте! Чем помочь\?$/);
});

test('Without a network and without a copy of the stock nothing is claimed about it', async () => {
  const chat = await scene.openChat();
  scene.device.isOnline = false;
  await chat.send('сколько денег на счетах');
  expect(chat.transcript()).toMatch(/Без сети вижу только кэш/);
});

test('Whoever orders several things at once is told what was not understood', async () => {
  const chat = await scene.openChat();
  await chat.send('выдай 2 цемента и 5 м кабеля ВВГ со склада Петру');
  expect(chat.transcript()).toMatch(/Поняла не всё\. Пришлите поручения по одному/);
});

test('A note joins what a task or an item says already', async () => {
  const chat = await scene.openChat();
  for (const place of ['в задаче покрасить забор примечание', 'описание для цемента'])
    for (const note of ['взять у Петра', 'до пятницы', 'до пятницы']) await chat.send(`${place}: ${note}`);
  const texts = await scene.rows(
    'select description from tasks where id = $1 union all select description from assets where id = $2',
    ids.fence,
    ids.cement,
  );
  expect(texts).toEqual([{ description: 'взять у Петра\nдо пятницы' }, { description: 'взять у Петра\nдо пятницы' }]);
});
