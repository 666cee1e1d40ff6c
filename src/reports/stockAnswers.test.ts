// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { bindBookCurrency } from '../core/money/bookCurrency.ts';
import type { ItemKind } from '../core/warehouse/warehouseTypes.ts';
import { answerStockQuestion } from './stockAnswers.ts';
import type { ReportWarehouse } from './warehouseRows.ts';

/**
 * Noon UTC is 15:00 in Moscow, so both clocks stand on 5 March 2026. The movements made by moved
 * are of 08:00 UTC and so belong to «сегодня».
 */
const NOW = new Date('2026-03-05T12:00:00Z');

/**
 * The unit decides the kind: «₽» makes an account, anything else makes goods. Debts are also in
 * «₽», so the fixtures that need one set the kind again after the spread.
 */
const item = (id: string, name: string, quantity: number, unit = 'шт', section_id: string | null = null) => ({
  kind: (unit === '₽' ? 'account' : 'goods') as ItemKind,
  ...{ id, name, quantity, unit, section_id, category: '', status: 'available', description: '', is_archived: false },
  created_at: '2026-01-01T00:00:00Z',
});

/**
 * The id is put together from the item and the type, so two movements of one item with the same
 * type share it. An empty asset_id stands for a movement that has lost its item.
 */
const moved = (asset_id: string, asset_name: string, event_type: string, quantity_change: number) => ({
  ...{ id: `${asset_id}-${event_type}`, asset_id, asset_name, event_type, quantity_change, note: '' },
  created_at: '2026-03-05T08:00:00Z',
  source_location: 'Склад',
  target_location: 'Объект 1',
});

/**
 * One object that the tests share and change for a while, so whoever changes it has to put it
 * back. The two debts make 900 + 15 = 915 ₽. The archived account with its 500 ₽ must not show up
 * in the budget of 9 150 ₽. Quantities are those after the movements: 40 screws are left once 10
 * have gone.
 */
const warehouse: ReportWarehouse = {
  sections: [{ id: 's', name: 'Метизы', sort_order: 0 }],
  assets: [
    item('drill', 'Дрель', 3),
    item('nails', 'Гвозди', 2, 'упак.', 's'),
    item('screws', 'Саморезы', 40, 'шт', 's'),
    item('gloves', 'Перчатки', 6, 'пар'),
    item('cash', 'Касса', 9150, '₽'),
    { ...item('debt', 'Семёнов', 900, '₽'), kind: 'debt' },
    { ...item('owed', 'Анна Белова', 15, '₽'), kind: 'debt' },
    { ...item('closed', 'Старая касса', 500, '₽'), is_archived: true },
  ],
  events: [moved('screws', 'Саморезы', 'issued', 10), moved('cash', 'Касса', 'issued', 915)],
};

// Vitest lifts this call above the imports. That works because the warehouse is read when the
// loader is called, not when the mock is set up. The loader hands out the live object, so a change
// made inside a test reaches the next question.
vi.mock('./warehouseData.ts', () => ({ loadReportWarehouse: async () => warehouse }));

const answerTo = async (message: string) => (await answerStockQuestion({ workspaceId: 'w', message }))?.text;

beforeEach(() => {
  // Faking just Date leaves the real timers running, so code that waits for a timer still goes on.
  vi.useFakeTimers({ now: NOW, toFake: ['Date'] });
  localStorage.setItem('app_language', 'ru');
  // Bound anew before each test, since the one about dollars changes it.
  bindBookCurrency('w', 'RUB');
});

// The answers are compared whole. A shelf is summed per unit, so 40 шт of screws and 2 упак. of
// nails stay apart. Where no day is named, movements are those of 5 March: the 10 шт come from the
// one issue of screws.
test.each([
  ['сколько дрелей осталось', 'Дрель: 3 шт.'],
  ['сколько гвоздей осталось', 'Гвозди: 2 упак.'],
  ['сколько перчаток', 'Перчатки: 6 пар.'],
  ['сколько у нас осталось саморезов', 'Саморезы: 40 шт.'],
  ['сколько на полке метизы, всего по метизам', 'По метизам осталось: 40 шт, 2 упак.'],
  ['сколько гвоздей в метизах', 'Гвозди: 2 упак.'],
  ['сколько дрелей в метизах', '«дрелей» сейчас нет на полке «Метизы».'],
  ['отчёт по полке Метизы в pdf', 'По Метизы 5 марта 2026: ничего не приходило, ушло 10 шт, осталось 40 шт, 2 упак.'],
  ['сколько денег в кассе', 'Общий бюджет (остаток по счетам): 9 150 ₽. Долги / обязательства: 915 ₽.'],
  ['сколько абракадабры', '«абракадабры» в названиях нет. В учёте: Метизы. Что открыть?'],
  ['какой у нас бюджет', 'Общий бюджет (остаток по счетам): 9 150 ₽. Долги / обязательства: 915 ₽.'],
  ['выдачи по дрелям', 'По дрелям 5 марта 2026 ничего не уходило.'],
  ['выдачи по метизам', 'По метизам 5 марта 2026: 10 шт.'],
  ['сколько саморезов выдали', 'По саморезов 5 марта 2026: 10 шт.'],
  ['Сколько штук саморезов осталось?', 'Саморезы: 40 шт.'],
  ['сколько упаковок гвоздей', 'Гвозди: 2 упак.'],
  ['сколько дрелей, перчаток и сколько саморезов?', 'Дрель: 3 шт. Перчатки: 6 пар. Саморезы: 40 шт.'],
  ['сколько дрелей, скажи пожалуйста', 'Дрель: 3 шт.'],
  ['сколько выдали саморезов за сегодня', 'По саморезов 5 марта 2026: 10 шт.'],
])('«%s»: %s', async (message, answer) => {
  const text = await answerTo(message);
  // Formatted numbers can hold no-break spaces, wide or narrow. They are made plain here so that
  // the table can be typed with ordinary ones.
  expect(text?.replace(/[\u00A0\u202F]/g, ' ')).toBe(answer);
});

// Where a full name is said, that item alone answers: 14 for «Болт М8 60». Where none is, the
// fitting ones are added: paper 45 + 12 = 57, bolts 1000 + 14 + 26 = 1 040, lamps 5 + 7 = 12. The
// 5 of «5 марта» must not pick «Лампа 5», and «чая» must not bring in «Чайник».
test.each([
  ['сколько осталось болт М8 60', 'Болт М8 60: 14 шт.'],
  ['сколько болтов М8 100 и болтов М8 60?', 'По Болт М8 60, Болт М8 100 осталось: 40 шт.'],
  ['сколько гвоздей строительных 3,0х70 осталось?', 'Гвоздь строительный 3,0х70: 1 726 кг.'],
  ['сколько осталось кран шаровой 1/2', 'Кран шаровой 1/2: 9 шт.'],
  ['сколько выдали болтов М8 60 5 марта', 'По Болт М8 60 5 марта 2026: 2 шт.'],
  ['остатки болт М8 60', 'По Болт М8 60 5 марта 2026: ничего не приходило, ушло 2 шт, осталось 14 шт.'],
  // Nothing is named in full: all that fit are meant, as ever.
  ['сколько пачек бумаги', 'По бумаги осталось: 57 шт.'],
  ['сколько осталось бумаги А3?', 'Бумага А3 80 г: 12 шт.'],
  ['сколько болтов', 'По болтов осталось: 1 040 шт.'],
  ['сколько осталось ламп 5 марта', 'По ламп осталось: 12 шт.'],
  ['сколько ламп осталось на 5.03', 'По ламп осталось: 12 шт.'],
  ['Сколько порошка осталось?', 'Порошок: 37 кг.'],
  ['сколько чая?', 'Чай чёрный: 12 шт.'],
  ['сколько осталось яиц', 'Яйца С1: 90 шт.'],
  ['сколько мешков муки', 'По муки осталось: Мука 25 кг 4 мешка, Мука ржаная 2 мешка.'],
  ['сколько кило порошка', 'Порошок: 37 кг.'],
  ['сколько ящиков гвоздей 4,0 осталось', 'Гвоздь строительный 4,0х100: 536 кг.'],
  ['сколько ламп на полке Метизы', '«ламп» сейчас нет на полке «Метизы».'],
  ['что осталось на полке метизы?', 'По Метизы:\nМетизы:\n• Болт М8 — 1 000 шт'],
])('one of many alike — «%s»: %s', async (message, answer) => {
  const { assets, events } = warehouse;
  warehouse.assets = [
    item('b', 'Болт М8', 1000, 'шт', 's'),
    item('m', 'Ящик для метизов', 1),
    item('f', 'Мука 25 кг', 4, 'мешок'),
    item('r', 'Мука ржаная', 2, 'мешок'),
    item('b60', 'Болт М8 60', 14),
    item('b100', 'Болт М8 100', 26),
    item('n70', 'Гвоздь строительный 3,0х70', 1726, 'кг'),
    item('n100', 'Гвоздь строительный 4,0х100', 536, 'кг'),
    item('k12', 'Кран шаровой 1/2', 9),
    item('k34', 'Кран шаровой 3/4', 4),
    item('a4', 'Бумага А4 80 г', 45),
    item('a3', 'Бумага А3 80 г', 12),
    item('l5', 'Лампа 5', 5),
    item('l7', 'Лампа 7', 7),
    item('p', 'Порошок', 37, 'кг'),
    item('t', 'Чай чёрный', 12),
    item('e', 'Яйца С1', 90),
    item('c', 'Чайник', 2),
  ];
  // Replaces the events as well, so the screws and cash of the common fixture don't mix in.
  warehouse.events = [
    moved('b60', 'Болт М8 60', 'issued', 2),
    moved('b100', 'Болт М8 100', 'issued', 9),
    moved('k12', 'Кран шаровой 1/2', 'received', 9),
  ];
  const text = await answerTo(message);
  // Put back before the comparison, so that a row with a wrong answer doesn't spoil the stock of
  // the rows after it.
  Object.assign(warehouse, { assets, events });
  expect(text?.replace(/[\u00A0\u202F]/g, ' ')).toBe(answer);
});

// A named account answers with its own balance. A question about accounts in general gets the sum,
// 9150 + 500 = 9 650 ₽, with the debts of 915 ₽ told apart from it.
test.each([
  ['сколько денег на сбере?', 'Сбер: 500 ₽.'],
  ['какой баланс на сбере', 'Сбер: 500 ₽.'],
  ['сколько на счёте сбер сейчас', 'Сбер: 500 ₽.'],
  ['сколько сбер?', 'Сбер: 500 ₽.'],
  ['сколько должен Семёнов?', 'Семёнов: 900 ₽.'],
  ['сколько осталось на полке Метизы', 'По Метизы осталось: 40 шт, 2 упак.'],
  ['какой остаток на кассе', 'Касса: 9 150 ₽.'],
  ['сколько денег на счетах?', 'Общий бюджет (остаток по счетам): 9 650 ₽. Долги / обязательства: 915 ₽.'],
  ['сколько у нас денег', 'Общий бюджет (остаток по счетам): 9 650 ₽. Долги / обязательства: 915 ₽.'],
])('of several accounts the one that is named — «%s»: %s', async (message, answer) => {
  const { assets } = warehouse;
  // A new array, so that the common one keeps its length and can be put back by reference.
  warehouse.assets = [...assets, item('bank', 'Сбер', 500, '₽')];
  const text = await answerTo(message);
  Object.assign(warehouse, { assets });
  expect(text?.replace(/[\u00A0\u202F]/g, ' ')).toBe(answer);
});

test('«сколько долгов» asks for all, also where one is called so', async () => {
  const { assets } = warehouse;
  warehouse.assets = [...assets, { ...item('loan', 'Долг Ромашке', 85, '₽'), kind: 'debt' }];
  // Both are asked while the third debt is there: 900 + 15 + 85 = 1 000 for the general question,
  // 85 for the one that names it.
  const answers = [await answerTo('сколько у нас долгов?'), await answerTo('сколько долга Ромашке?')];
  Object.assign(warehouse, { assets });
  expect(answers).toEqual([
    expect.stringMatching(/обязательства: 1\s000\s₽/),
    expect.stringMatching(/^Долг Ромашке: 85\s₽/),
  ]);
});

test('what happened today is told as a list with its route', async () => {
  const text = await answerTo('что ушло сегодня');
  // The upper list tells what moved, the lower one what there is now: 10 screws went and 40 are
  // left.
  expect(text?.replace(/[\u00A0\u202F]/g, ' ')).toBe(
    '📊 Оперативный отчёт за 5 марта 2026:\n\n📤 Выдано и перемещено:\n• Саморезы — 10 шт. (Склад → Объект 1)\n' +
      '• Касса — 915 ₽ (Склад → Объект 1)\n\n' +
      '📦 Актуальный срез по затронутым позициям:\n• Саморезы — 40 шт.\n• Касса — 9 150 ₽',
  );
  // She is owed money, and the question is not about that.
  expect(await answerTo('что выдали сегодня Анне Беловой')).toBe(text);
});

test('what there is of everything is told item by item', async () => {
  const text = await answerTo('Покажи остатки материалов');
  expect(text).toContain('Метизы:\n• Саморезы — 40 шт\n• Гвозди — 2 упак.');
  // Naming today changes nothing for a list of balances.
  expect(await answerTo('остатки сегодня')).toBe(text);
  expect(await answerTo('остатки метизов')).toBe('Метизы:\n• Саморезы — 40 шт\n• Гвозди — 2 упак.');
  expect(await answerTo('остатки гвоздей')).toBe('Метизы:\n• Гвозди — 2 упак.');
  expect(await answerTo('остатки гвоздей и дрелей')).toBe(text);
});

test('money counts as in the books: no transfer, and a paid debt once', async () => {
  const { events } = warehouse;
  // This note is what sets the pair of 200 apart from ordinary movements of the same account.
  const transfer = { note: '[Перевод] Перевод на счёт Сейф.' };
  // Of these, 30 + 5 = 35 ₽ count as spent. Both halves of the transfer drop out, and the 30 on
  // the debt are the same money as the 30 from the account. The last 5 have no item any more, and
  // deleted_item alone tells that they were money.
  warehouse.events = [
    { ...moved('cash', 'Касса', 'consumed', 200), ...transfer },
    { ...moved('cash', 'Касса', 'received', 200), ...transfer },
    moved('cash', 'Касса', 'consumed', 30),
    moved('owed', 'Анна Белова', 'consumed', 30),
    {
      ...moved('', 'Сейф', 'issued', 5),
      deleted_item: { kind: 'account', unit: '₽', category: 'Касса', description: '' },
    },
  ];
  expect(await answerTo('сколько денег ушло в марте')).toBe('С 1 марта 2026 по 5 марта 2026: 35 ₽.');
  // The one arrival is the second half of the transfer, so nothing came. The month ends at today,
  // not at the 31st.
  expect(await answerTo('сколько денег пришло в марте')).toBe('С 1 марта 2026 по 5 марта 2026 ничего не приходило.');
  expect((await answerTo('остатки с деньгами'))?.replace(/\s/g, ' ')).toContain('Касса — 9 150 ₽');
  warehouse.events = events;
});

// Past balances are worked back from those of today by undoing the issues of 5 March: 40 + 10 = 50
// screws, 9150 + 915 = 10 065 ₽.
test.each([
  ['сколько саморезов осталось на 4 марта', 'Саморезы: 50 шт.'],
  ['сколько денег было в кассе 4 марта', 'Общий бюджет (остаток по счетам): 10 065 ₽. Долги / обязательства: 915 ₽.'],
])('a past day is told as it was: «%s»', async (message, answer) => {
  const text = await answerTo(message);
  expect(text?.replace(/\s/g, ' ')).toBe(answer);
});

test('a balance in the red is told as one', async () => {
  const [drill] = warehouse.assets;
  // Changes the shared item itself, not a copy, so the quantity and the added event are both
  // undone below.
  drill.quantity = -3;
  warehouse.events.push(moved('drill', 'Дрель', 'issued', 4));
  expect(await answerTo('что ушло сегодня')).toMatch(/Дрель — -3 шт\./);
  warehouse.events.pop();
  drill.quantity = 3;
});

test('the budget is told in the currency of the books', async () => {
  bindBookCurrency('w', 'USD');
  const text = await answerTo('какой у нас бюджет');
  // The amounts of the fixture come out round: 9150 ₽ as 100 $ and 915 ₽ as 10 $, which is 91.5 to
  // the dollar in both.
  expect(text?.replace(/[\u00A0\u202F]/g, ' ')).toContain('100 $. Долги / обязательства: 10 $.');
});
