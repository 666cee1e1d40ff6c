/*
 * Plays whole conversations in Russian against one shared scene while no language model is
 * connected, so the answers come from the rules on the device. A test opens a chat, sends messages
 * in order and then looks at the transcript, the proposals still waiting, the sheet kept in the
 * session memory or the rows in the database. The order of messages matters, since an answer may
 * depend on a question left open or on the last sheet.
 */
import { randomUUID } from 'node:crypto';
import { IDBFactory } from 'fake-indexeddb';
import { beforeEach, expect, test, vi } from 'vitest';
import { toMoscowDate } from '../../../core/time/moscowDays.ts';
import { chatScene, ids } from '../testing/chatScene.ts';

/**
 * Has to stay above the hook below: hooks before a test run in the order they were registered, so
 * the stub has the last word over what the scene sets.
 */
const scene = await chatScene();
// The scene connects its model before each test.
beforeEach(() => void vi.stubEnv('ASSISTANT_API_URL', ''));

test('A question waits for the next message, and a corrected answer takes the place of the proposal', async () => {
  const chat = await scene.openChat();
  await chat.send('выдай 2 цемента со склада');
  await chat.send('сколько у нас кабеля?');
  expect(chat.transcript()).toMatch(/Кабель ВВГ.*100 м/);
  await chat.send('петру');
  // The question about cable came in between, so the bare name no longer completes the order, and
  // no proposal may arise from it.
  expect(chat.waiting()).toEqual([]);
  await chat.send('выдай 2 цемента со склада');
  await chat.send('петру');
  await chat.send('нет, глебу');
  // The correction names only the recipient and keeps the quantity 2. The array is compared by
  // length too, so this also proves that the card for «петру» is gone.
  expect(chat.waiting()).toMatchObject([{ payload: { target_location: 'глебу', quantity_change: 2 } }]);
  await chat.answer(true);
  // The condition drops the issues to «Лесная», and rows with no target as well, because comparing
  // null gives no match in SQL.
  const issued = await scene.rows(`select target_location from inventory_events where target_location <> 'Лесная'`);
  expect(issued).toEqual([{ target_location: 'глебу' }]);

  // A confirmed order can no longer be replaced. The correction makes no new card, and the user
  // hears that the former order is already booked.
  await chat.send('нет, петру');
  expect(chat.waiting()).toEqual([]);
  expect(chat.transcript()).toMatch(/Прежнее поручение уже в учёте/);
});

test('What records are called asks for no file, no picture and no report', async () => {
  // Both names hold a word that could be taken for a wish, a picture or files.
  const called = ['Картинка детская', 'Файлы А4'].map((name) => ({ id: randomUUID(), name, quantity: 9, unit: 'шт' }));
  await scene.insert('assets', called);
  const chat = await scene.openChat();
  for (const text of [
    'создай раздел Накладные',
    'добавь раздел Отчётность за год',
    'выдай 2 картинки со склада на объект',
  ])
    await chat.send(text);
  // «Накладные» and «Отчётность за год» sound like documents but must become sections. «Склад» was
  // not asked for here and belongs to the scene.
  expect(await scene.rows('select name from asset_sections order by name')).toMatchObject([
    { name: 'Накладные' },
    { name: 'Отчётность за год' },
    { name: 'Склад' },
  ]);
  // The issue of «2 картинки» is booked against the item, 9 - 2 = 7, instead of drawing a picture.
  expect(await scene.rows(`select quantity::float from assets where name = 'Картинка детская'`)).toEqual([
    { quantity: 7 },
  ]);
  await chat.send('сколько осталось файлов');
  expect(chat.session.thread.messages.at(-1)?.content).toBe('Файлы А4: 9 шт.');
});

test('A question that begins with «стоп» leaves the proposal, and «не надо» withdraws it', async () => {
  const chat = await scene.openChat();
  for (const text of ['выдай 2 цемента со склада', 'петру', 'стоп, а сколько у нас кабеля?']) await chat.send(text);
  // The question mark in «стоп, а сколько…?» keeps withdrawReplaced from taking it as a refusal.
  expect(chat.waiting()).toHaveLength(1);
  for (const text of ['выдай 3 цемента со склада', 'глебу', 'не надо']) await chat.send(text);
  // «не надо» reaches only the newest answer, so the card for «глебу» is withdrawn and the older
  // one for «петру» remains.
  expect(chat.waiting()).toMatchObject([{ payload: { target_location: 'петру' } }]);
  expect(chat.transcript()).toMatch(/Карточка выше ещё ждёт решения/);
  // Neither the question in between nor the refused one takes the first card away.
  for (const text of ['сколько цемента?', 'не надо', 'выдай 3 цемента со склада', 'не надо']) await chat.send(text);
  // The first «не надо» follows an answer without proposals, so there is nothing for it to
  // withdraw. The second one refuses an order that was still lacking its recipient.
  expect(chat.waiting()).toHaveLength(1);
  // While a card still waits, it would be untrue to tell the user that nothing is being recorded.
  expect(chat.transcript()).not.toMatch(/ничего не записываю/);
  await chat.answer(false);
  for (const text of ['выдай 2 цемента со склада', 'петру', 'да', 'не надо']) await chat.send(text);
  expect(chat.waiting()).toEqual([]);
  // Without the m flag the dollar sign means the end of the whole transcript, so this has to be
  // the very last answer.
  expect(chat.transcript()).toMatch(/ничего не записываю\.$/);
});

test('A correction that was not understood leaves the proposals to the user', async () => {
  const chat = await scene.openChat();
  for (const text of ['выдай 2 цемента со склада', 'петру', 'выдай 3 м кабеля ВВГ со склада', 'глебу'])
    await chat.send(text);
  // Two cards are open and the correction gives its numbers in words. As it yields no replacement,
  // withdrawing either card would lose an order that the user has not refused.
  await chat.send('нет, цемента не два, а один');
  expect(chat.waiting()).toHaveLength(2);
});

test('«А вчера?» asks the last question anew, and a wish that changes no sheet is not called fulfilled', async () => {
  const chat = await scene.openChat();
  for (const text of ['Сколько цемента пришло сегодня?', 'а за вчера?']) await chat.send(text);
  // The second question names no goods. That the answer still speaks of cement shows that the
  // subject was carried over and only the day changed.
  expect(chat.session.thread.messages.at(-1)?.content).toMatch(/цемента/);
  for (const text of ['остатки в excel', 'добавь колонку цена', 'убери списания']) await chat.send(text);
  // The answer has to begin with an offer to rebuild the sheet, not with a claim that the change
  // was made.
  expect(chat.session.thread.messages.at(-1)?.content).toMatch(/^Могу пересобрать/);
});

test('An answer in Russian has its dates and sums in Russian, whatever the interface speaks', async () => {
  localStorage.setItem('app_language', 'en');
  const chat = await scene.openChat();
  for (const question of ['Что выдали вчера?', 'пересменка за вчера', 'сколько денег в кассе'])
    await chat.send(question);
  // Reset before the checks, so that a failing one does not leave the English setting behind for
  // the tests that follow.
  localStorage.removeItem('app_language');
  expect(chat.transcript()).toMatch(/\d{4} г\. складских операций/);
  expect(chat.transcript()).toMatch(/10\s000\s₽/);
  // Rules out the English forms, a month name before the day and the currency sign before the sum.
  expect(chat.transcript()).not.toMatch(/[A-Z][a-z]+ \d|₽\d/);
});

test('Behind «Уточните период» the whole request may be said anew, or a day alone', async () => {
  const chat = await scene.openChat();
  // A function, because the newest message has to be read afresh after each round.
  const last = () => chat.session.thread.messages.at(-1)?.content;
  for (const text of ['отчёт за каникулы', 'отчёт за сегодня']) await chat.send(text);
  // The second message is a complete request, so it must not be squeezed into the first one as its
  // missing period.
  expect(last()).toMatch(/^📊 Оперативный отчёт за/);
  for (const text of ['остатки на начало года', 'на вчера']) await chat.send(text);
  // Here the day alone is enough: «на вчера» fills the gap in the request for the stock.
  expect(last()).toMatch(/^На конец дня /);
});

test.each(['Сводка по остаткам склада за сегодня', 'отчёт по складу за неделю'])(
  '«%s» is answered, though a question of an order is still open',
  async (report) => {
    const chat = await scene.openChat();
    for (const text of ['выдай 2 цемента', report]) await chat.send(text);
    // Proves that the order really did leave a question open. Otherwise the report would have
    // nothing to get past, and the next check would show little.
    expect(chat.transcript()).toMatch(/Откуда выдаём/);
    expect(chat.session.thread.messages.at(-1)?.content).toMatch(/Оперативный отчёт|складских операций/);
  },
);

test('What is said behind «Что открыть?» is a shelf only if it names one', async () => {
  const chat = await scene.openChat();
  for (const text of ['сколько абракадабры', 'покажи последние операции', 'спасибо', 'сколько абракадабры'])
    await chat.send(text);
  // The words sent after the question are requests of their own. Looking them up as names would
  // produce just this complaint.
  expect(chat.transcript()).not.toMatch(/«(?:покажи|спасибо)» в названиях нет/);
  for (const text of ['приход 700 в кассу', 'сколько абракадабры', 'напомни заказать цемент']) await chat.send(text);
  const written =
    'select quantity::int as said from assets where id = $1 union all select 1 from tasks where title = $2';
  // The till holds 10 000 in the scene, and the receipt of 700 makes it 10 700. The second row
  // appears only if the reminder became a task.
  expect(await scene.rows(written, ids.till, 'Заказать цемент')).toEqual([{ said: 10_700 }, { said: 1 }]);
  await chat.send('сколько абракадабры');

  const otherDevice = await scene.openChat();
  // A new factory starts with empty databases, so nothing stored locally by the first chat helps
  // here. The bare «кабеля» makes sense only if the open question comes back with the thread.
  globalThis.indexedDB = new IDBFactory();
  await otherDevice.open();
  await otherDevice.send('кабеля');
  expect(otherDevice.transcript()).toMatch(/Кабель ВВГ.*100 м/);
});

test('What somebody has counted is no wish for a list', async () => {
  const chat = await scene.openChat();
  for (const text of ['инвентаризация: цемент 8, кабель 90', 'остатки: цемент 8 мешков']) {
    await chat.send(text);
    // Both messages state a count, though the second begins like a request for the stock list. The
    // answer has to suggest the wording that sets a quantity.
    expect(chat.session.thread.messages.at(-1)?.content).toContain('«поставь остаток Цемент');
  }
});

test('«Сегодня» is the day of the message, also where its answer comes after midnight', async () => {
  const chat = await scene.openChat();
  for (const text of ['остатки за сегодня в pdf', 'отчёт в pdf за сегодня по полке Абракадабра']) await chat.send(text);
  // Moves the conversation back by a day, which stands in for midnight passing between the
  // question and its answer.
  await scene.rows(`update chat_messages set created_at = created_at - interval '1 day'`);
  // Drops the local copies, which would still carry the times from before the update.
  globalThis.indexedDB = new IDBFactory();
  const nextDay = await scene.openChat();
  await nextDay.open();
  await nextDay.send('Склад');
  const yesterday = toMoscowDate(Date.now() - 86_400_000);
  // «Склад» only supplies the missing shelf. The period comes from the earlier message, whose
  // «сегодня» is now yesterday.
  expect(nextDay.session.memory.sheet?.period).toEqual({ from: yesterday, to: yesterday });
  // All goods of the scene are of today.
  const { composeDocument } = await import('../executor/composeDocument.ts');
  // The same words now mean the end of yesterday, when none of these goods existed yet. An empty
  // stock is therefore the proof that the right day was used.
  await expect(composeDocument(nextDay.session, {}, 'остатки за сегодня в pdf')).rejects.toThrow('На складе пусто');
});

test('An order about records is carried out also behind a report', async () => {
  const chat = await scene.openChat();
  await chat.send('Отчёт по складу за месяц в excel');
  // Makes sure that a report is the last thing discussed, since «добавь…» could then be taken for
  // a change to that sheet.
  expect(chat.session.memory.sheet?.kind).toBe('shift');
  for (const order of ['добавь счёт Сбер', 'добавь раздел Краски', 'запомни: цемент возят только утром'])
    await chat.send(order);
  const made = await scene.rows(
    `select name as said from assets where name = 'Сбер' union all select name from asset_sections where name = 'Краски'
     union all select title from memory_events where title like 'цемент%'`,
  );
  // One row for each order, in the order of the three selects. The note is stored without its
  // leading «запомни:».
  expect(made).toEqual(['Сбер', 'Краски', 'цемент возят только утром'].map((said) => ({ said })));
});

test('Each account that a question names is told of, and a part that a sheet leaves out comes back', async () => {
  const chat = await scene.openChat();
  for (const text of ['сколько на расчётном счёте и в кассе', 'отчёт за неделю в excel', 'только ушло', 'верни пришло'])
    await chat.send(text);
  expect(chat.transcript()).toMatch(/Расчётный счёт: 0\s₽\. Касса: 10\s000\s₽/);
  // «верни пришло» lifts the limit to one part and shows again what came in. hideLeft stays true,
  // so the wish does not bring back everything.
  expect(chat.session.memory.sheet?.modifiers).toMatchObject({ onlySection: null, hideIn: false, hideLeft: true });
});

test('Whoever writes English is answered in English, with Russian orders that work', async () => {
  localStorage.setItem('app_language', 'en');
  const chat = await scene.openChat();
  // The English texts have to be loaded before the first message, because the answers expected
  // below are in English.
  await (await import('../../../core/i18n/englishTexts.ts')).loadEnglishTexts();
  for (const text of ['hello', 'please buy some milk']) await chat.send(text);
  localStorage.removeItem('app_language');
  expect(chat.transcript()).toMatch(/^Hello! How can I help\?$/m);
  // Exactly two examples must close the transcript: the pattern allows no third bullet and no text
  // behind them.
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
  // The answer may only say that it sees no more than the cache. A sum, even zero, would be a
  // claim it cannot support.
  expect(chat.transcript()).toMatch(/Без сети вижу только кэш/);
});

test('Whoever orders several things at once is told what was not understood', async () => {
  const chat = await scene.openChat();
  // Two goods in one order: carrying out just one of them in silence would mislead the user.
  await chat.send('выдай 2 цемента и 5 м кабеля ВВГ со склада Петру');
  expect(chat.transcript()).toMatch(/Поняла не всё\. Пришлите поручения по одному/);
});

test('A note joins what a task or an item says already', async () => {
  const chat = await scene.openChat();
  // Each place gets three notes, and the third repeats the second. The expected text has two
  // lines, so new notes are appended and a repeated one is not.
  for (const place of ['в задаче покрасить забор примечание', 'описание для цемента'])
    for (const note of ['взять у Петра', 'до пятницы', 'до пятницы']) await chat.send(`${place}: ${note}`);
  const texts = await scene.rows(
    'select description from tasks where id = $1 union all select description from assets where id = $2',
    ids.fence,
    ids.cement,
  );
  expect(texts).toEqual([{ description: 'взять у Петра\nдо пятницы' }, { description: 'взять у Петра\nдо пятницы' }]);
});

// The columns are the message, the kind of sheet and the words it leaves unread. Those words keep
// the form the user wrote, as in «Глеба», because they are shown back to the user.
test.each([
  ['финансовый отчёт по клиентам за месяц', 'financial', ['клиентам']],
  ['финансовый отчёт за месяц по Долгу Лесторгу', 'financial', ['Долгу', 'Лесторгу']],
  ['доходы от Петра за декабрь в pdf', 'financial', ['Петра']],
  ['пересменка для Глеба', 'shift', ['Глеба']],
  ['подробный отчёт за неделю в pdf для бухгалтера', 'shift', ['подробный', 'бухгалтера']],
  ['отчёт за неделю в двух томах, pdf', 'shift', ['двух', 'томах']],
  ['складская выписка за неделю', 'shift', ['складская']],
  ['остатки меньше 10 штук в pdf', 'catalog', ['меньше', '10']],
  ['выгрузи аналитику за сегодня', 'shift', []],
  ['скачать отчёт за неделю', 'shift', []],
  ['весь отчёт за смену в pdf, только полку Склад', 'shift', []],
  ['остатки без кассы в pdf', 'catalog', []],
  ['остатки за неделю в pdf', 'catalog', ['за неделю']],
  ['выгрузи остатки, кроме цемента', 'catalog', []],
])('A sheet is made whatever else is said, and knows what it leaves out: %s', async (text, kind, unread) => {
  const chat = await scene.openChat();
  await chat.send(text);
  // Arrays are compared whole, so an empty list is a claim too: in those rows every word must have
  // been taken into account.
  expect(chat.session.memory.sheet).toMatchObject({ kind, unread });
});

// The counterpart of the table above. In «остатки муки» and «по муке» the unknown word says what
// the sheet is about, so leaveOut returns null and the word is not dropped.
test.each([
  ['остатки муки в pdf', /«муки» на полках нет/],
  ['отчёт за неделю только по муке в pdf', /«муке» на полках нет/],
  ['накладная 125 оплачена', /«создай задачу/],
])('No sheet of everything takes the place of what was meant: %s', async (text, reply) => {
  const chat = await scene.openChat();
  await chat.send(text);
  expect(chat.session.memory.sheet).toBeFalsy();
  expect(chat.transcript()).toMatch(reply);
});

test.each([
  ['долги в pdf', /«сколько у нас долгов»/],
  ['отчёт по задачам за неделю в excel', /«покажи задачи»/],
  ['покажи задачи Петра', /список всех дел/],
])('What makes no file or no choice is said: %s', async (text, reply) => {
  const chat = await scene.openChat();
  await chat.send(text);
  // Each of these names something that no sheet covers, so the answer points to a wording that
  // works or says what it can show instead.
  expect(chat.session.memory.sheet).toBeFalsy();
  expect(chat.transcript()).toMatch(reply);
});

test('Behind a month a report still hears the next word, and the number in a name is no date', async () => {
  await scene.insert('assets', [{ id: randomUUID(), name: 'Вода 1.5', quantity: 6, unit: 'шт', category: 'material' }]);
  const chat = await scene.openChat();
  await chat.send('отчёт за декабрь кроме цемента в pdf');
  // «кроме» comes straight after the month, and the exclusion must not be lost when the period is
  // read.
  expect(chat.session.memory.sheet?.modifiers?.excludeTokens).toEqual(['цемента']);
  await chat.send('остатки воды 1.5 в pdf');
  // «1.5» could be read as the first of May. The title shows that it was kept as part of the name.
  expect(chat.session.memory.sheet?.title).toBe('Остатки · Вода 1.5');
});

test('A sheet of one numbered shelf holds nothing of the others', async () => {
  const shelves = ['Шкаф 1', 'Шкаф 2', 'Шкаф 3'].map((name) => ({ id: randomUUID(), name }));
  // Goods and shelves are paired by position: «Пемза» lies on «Шкаф 1», «Крем» on «Шкаф 2» and
  // «Хна» on «Шкаф 3».
  const goods = ['Пемза', 'Крем', 'Хна'].map((name, at) => ({ id: randomUUID(), name, section_id: shelves[at].id }));
  await scene.insert('asset_sections', shelves);
  await scene.insert(
    'assets',
    goods.map((item) => ({ ...item, quantity: 6 })),
  );
  const chat = await scene.openChat();
  // Returns every occurrence in the order of the sheet, so a list with one name also proves that
  // it is printed once.
  const listed = () => chat.session.memory.sheet?.html.match(/Пемза|Крем|Хна/g);
  await chat.send('остатки шкафа 2 в pdf');
  expect(listed()).toEqual(['Крем']);
  await chat.send('остатки шкафа 1 и шкафа 3 в pdf');
  // Two numbers in one request select both shelves, and «Крем» from the shelf between them stays
  // out.
  expect(listed()).toEqual(['Пемза', 'Хна']);
  const sheets = [
    'пересменка по шкафу 2',
    'операции шкафа 1 за неделю в excel',
    'выписка по шкафу 2 в чат',
    'пересменка шкафа 1',
  ];
  const shown: unknown[] = [];
  for (const text of sheets) {
    await chat.send(text);
    shown.push(listed());
  }
  // Compared after the loop, so a failure shows the result of all four wordings at once.
  expect(shown).toEqual([['Крем'], ['Пемза'], ['Крем'], ['Пемза']]);
});

test('A shelf called «Товары на продажу» has its sheet, though nothing was sold', async () => {
  const [shelf, soap] = [randomUUID(), randomUUID()];
  await scene.insert('asset_sections', [{ id: shelf, name: 'Товары на продажу' }]);
  await scene.insert('assets', [{ id: soap, name: 'Мыло', quantity: 6, section_id: shelf }]);
  const chat = await scene.openChat();
  for (const text of ['выгрузи Товары на продажу в excel', 'верни всё', 'только полку Товары на продажу']) {
    await chat.send(text);
    expect(chat.session.memory.sheet?.html).toContain('Мыло');
    // «продажу» in the name must not become a filter for sales: nothing was sold, and such a sheet
    // would be empty.
    expect(chat.session.memory.sheet?.modifiers).toMatchObject({ onlySection: null, eventTypes: null });
  }
  // Checked after «только полку…», the request that limits the sheet to this shelf.
  expect(chat.session.memory.sheet?.html).not.toContain('Цемент');
});

// Each name holds something that could steer the parser: an «и» that seems to join two shelves, a
// number, or a word for a kind of document.
test.each([
  ['Термоэтикетки и зип-пакеты', 'выгрузи остатки раздела Термоэтикетки и зип-пакеты'],
  ['Касса 2', 'остатки полки касса 2 в xlsx'],
  ['Отчётность', 'остатки раздела отчётность в excel'],
  ['Накладные', 'список товаров на полке накладные'],
])('The name of the shelf «%s» decides nothing about «%s»', async (name, text) => {
  const shelf = randomUUID();
  await scene.insert('asset_sections', [{ id: shelf, name }]);
  await scene.insert('assets', [{ id: randomUUID(), kind: 'goods', name: 'Мыло', quantity: 6, section_id: shelf }]);
  const chat = await scene.openChat();
  await chat.send(text);
  // A request may be answered with a sheet or in the chat itself, so the transcript is used where
  // no sheet was made.
  const answer = chat.session.memory.sheet?.html ?? chat.transcript();
  expect(answer).toContain('Мыло');
  expect(answer).not.toMatch(/Цемент|Финансовый/);
});

test('A sheet of what went to «12 номер» holds nothing of «7 номер»', async () => {
  const issue = { event_type: 'issued', quantity_change: 1, source_location: 'Склад' };
  await scene.insert('inventory_events', [
    { id: randomUUID(), asset_id: ids.cement, asset_name: 'Цемент М500', target_location: '7 номер', ...issue },
    { id: randomUUID(), asset_id: ids.cable, asset_name: 'Кабель ВВГ', target_location: '12 номер', ...issue },
  ]);
  const chat = await scene.openChat();
  await chat.send('выдачи в 8 номер в pdf');
  // No issue went to number 8. The sheet is still made, but the number is listed as unread and not
  // matched to a similar place.
  expect(chat.session.memory.sheet?.unread).toEqual(['8']);
  await chat.send('выдачи в 12 номер в pdf');
  expect(chat.session.memory.sheet?.html).toMatch(/Кабель ВВГ/);
  // Both places share the word «номер», so only the number can keep the cement sent to «7 номер»
  // out.
  expect(chat.session.memory.sheet?.html).not.toMatch(/Цемент/);
});
