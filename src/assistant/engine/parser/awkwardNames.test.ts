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
  expect(isStockInfoRequest(order)).toBe(false);
  expect(converse(PRINT_SHOP)(order)?.actions).toMatchObject([{ payload: expected }]);
});

test('answers name them, too', () => {
  const say = converse(PRINT_SHOP);
  say('выдай 2 бумаги');
  expect(say('А4')?.say).toMatch(/^Откуда выдаём «Бумага А4 80 г»/);
  expect(say('из коробки с фурнитурой Юле')?.actions).toMatchObject([
    { payload: { source_location: 'Коробка с фурнитурой', target_location: 'Юле', quantity_change: 2 } },
  ]);
});
