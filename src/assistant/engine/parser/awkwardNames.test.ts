/*
 * Runs orders whose item, shelf or person names contain words that the parser also reads as
 * commands, prepositions or topics. Two sets of records, a print shop and a stationer, supply such
 * names, and whole messages are sent through `converse`, so that every step before the right one
 * has its chance to misread them. The tables expect a single action with the right fields; the
 * last one makes sure that a real second order is still noticed.
 */
import { expect, test } from 'vitest';
import { isStockInfoRequest } from '../requests/stockMove.ts';
import { converse } from '../testing/converse.ts';
import { card, section } from '../testing/shop.ts';

/** A print shop, whose things are called as such things are: with prepositions, and with words that mean reports. */
const PRINT_SHOP = {
  workspaceId: 'ws',
  sections: [section('s1', 'Зал выдачи'), section('s2', 'Коробка с фурнитурой'), section('s3', 'Полка на входе')],
  assets: [
    card('paper', 'Бумага А4 80 г'),
    card('large', 'Бумага А3 80 г'),
    card('film', 'Плёнка для ламинации А4'),
    card('cup', 'Кружка белая'),
  ],
  events: [],
  people: ['Юля Власова'],
};

// The shelves «Зал выдачи» and «Полка на входе» hold a word of issuing and a preposition inside
// their names. In «спиши 2 кружки из зала выдачи, забыли в коробке с фурнитурой» the second shelf
// is part of the reason, not a place to move goods to.
test.each([
  ['выдай Юле 2 бумаги А4 из зала выдачи', { asset_id: 'paper', source_location: 'Зал выдачи' }],
  ['спиши 3 плёнки для ламинации из зала выдачи, смялись', { asset_id: 'film', note: 'смялись' }],
  ['пришло 5 белых кружек в коробку с фурнитурой', { asset_id: 'cup', target_location: 'Коробка с фурнитурой' }],
  ['перемести 5 кружек с полки на входе в коробку с фурнитурой', { source_location: 'Полка на входе' }],
  ['спиши 2 кружки из зала выдачи, забыли в коробке с фурнитурой', { note: 'забыли в коробке с фурнитурой' }],
  ['добавь товар Стикеры 300 шт в раздел Зал выдачи', { name: 'Стикеры', quantity: 300, section_id: 's1' }],
  ['выдай 2 белые кружки из зала выдачи Юле, пожалуйста!!', { source_location: 'Зал выдачи', target_location: 'Юле' }],
  ['остаток бумаги А4: 40', { id: 'paper', quantity: 40 }],
])('%s', (order, expected) => {
  // Checked apart from the dialogue: an order taken for a question about stock would get a report
  // in place of a movement, and «остаток бумаги А4: 40» comes close to one.
  expect(isStockInfoRequest(order)).toBe(false);
  // The expected list has one element, so a second action would fail the test, while the fields
  // inside are matched as a subset.
  expect(converse(PRINT_SHOP)(order)?.actions).toMatchObject([{ payload: expected }]);
});

// Both messages need the same `say`: «А4» picks the paper for the 2 asked earlier, and the next
// answer gives shelf and receiver at once. The shelf's own «с фурнитурой» must not be cut off as
// another place.
test('answers name them, too', () => {
  const say = converse(PRINT_SHOP);
  say('выдай 2 бумаги');
  expect(say('А4')?.say).toMatch(/^Откуда выдаём «Бумага А4 80 г»/);
  expect(say('из коробки с фурнитурой Юле')?.actions).toMatchObject([
    { payload: { source_location: 'Коробка с фурнитурой', target_location: 'Юле', quantity_change: 2 } },
  ]);
});

/**
 * Spreads the print shop and replaces its shelves, cards and people. The new names imitate
 * requests: «Сборник задач» looks like tasks, «Что Где Когда» like a question, «Приходько» like an
 * incoming delivery, and «450 мл» like an amount.
 */
const STATIONER = {
  ...PRINT_SHOP,
  sections: [section('s1', 'Сметы и договоры'), section('s2', 'Товары на продажу'), section('s3', 'Ткани в рулонах')],
  assets: [
    card('file', 'Файлы А4'),
    card('tasks', 'Сборник задач', 'шт', { section_id: 's1' }),
    card('lotion', 'Лосьон после бритья', 'шт', { section_id: 's1' }),
    card('game', 'Игра Что Где Когда', 'шт', { section_id: 's1' }),
    card('mug', 'Термокружка 450 мл'),
  ],
  tasks: [{ id: 't1', title: 'Разобрать задачи недели' }],
  people: ['Анна Приходько'],
};

// In «поставь остаток Термокружка 450 мл 3» the 450 belongs to the name and the balance is 3.
// «Приём и выдача» is one section name in spite of its «и», whereas the table below has orders
// where «и» does start a second one.
test.each([
  ['добавь позицию шампунь в раздел Сметы и договоры', { name: 'шампунь', section_id: 's1' }],
  ['добавь позицию шампунь в раздел Товары на продажу', { name: 'шампунь', section_id: 's2' }],
  ['добавь позицию Крем для проблемной кожи', { name: 'Крем для проблемной кожи' }],
  ['добавь товар Уход и выдача', { name: 'Уход и выдача' }],
  ['создай раздел Накладные', { name: 'Накладные' }],
  ['создай раздел Приём и выдача', { name: 'Приём и выдача' }],
  ['ну создай раздел Задачи на неделю', { name: 'Задачи на неделю' }],
  ['создай раздел Если пригодится', { name: 'Если пригодится' }],
  ['переименуй Сборник задач в Задачник', { id: 'tasks', name: 'Задачник' }],
  ['поставь остаток Сборник задач 7', { id: 'tasks', quantity: 7 }],
  ['поставь остаток Термокружка 450 мл 3', { id: 'mug', quantity: 3 }],
  ['выдай 10 файлов со склада на объект', { asset_id: 'file', quantity_change: 10 }],
  ['выдай Приходько 2 файла со склада', { asset_id: 'file', target_location: 'Приходько' }],
  ['спиши 2 лосьона после бритья со склада, протекли', { asset_id: 'lotion' }],
  ['спиши 1 игру Что Где Когда со склада, порвалась', { asset_id: 'game' }],
  [
    'перемести 1 сборник задач на полку Ткани в рулонах с полки Сметы и договоры',
    { target_location: 'Ткани в рулонах' },
  ],
  ['разобрать задачи недели готово', { id: 't1', status: 'done' }],
])('No name makes another request of «%s»', (order, expected) =>
  expect(converse(STATIONER)(order)?.actions).toMatchObject([{ payload: expected }]),
);

// The counterpart of the names above: after «и» comes a verb with its own object, so the reply has
// to say that not all was understood, instead of making a section called «Накладные и выдай 5
// файлов».
test.each(['создай раздел Крепёж и перенеси туда саморезы', 'создай раздел Накладные и выдай 5 файлов'])(
  '«%s» holds another order all the same',
  (orders) => expect(converse(STATIONER)(orders)?.say).toMatch(/^Поняла не всё/),
);
