import { expect, test } from 'vitest';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import { card, SHOP, section } from '../../testing/shop.ts';
import { parseLocalIntent } from '../parseLocalIntent.ts';

const KITCHEN = {
  ...SHOP,
  sections: [section('kitchen', 'Кухня'), section('pantry', 'Кладовая'), section('bar', 'Бар')],
  assets: [
    card('oil', 'Масло', 'л', { section_id: 'kitchen' }),
    card('olive', 'Масло оливковое', 'л', { section_id: 'pantry' }),
    card('milk', 'Молоко', 'л', { section_id: 'kitchen' }),
    card('almond', 'Молоко миндальное', 'л', { section_id: 'bar' }),
    card('coconut', 'Молоко кокосовое', 'л', { section_id: 'bar' }),
    card('water', 'Вода', 'л', { section_id: 'pantry' }),
    card('filter', 'Фильтр для воды', 'шт', { section_id: 'bar' }),
  ],
};

test.each([
  ['спиши 2 л масла с полки Кладовая, прокисло', 'Масло оливковое'],
  ['спиши 2 л масла с кухни, прокисло', 'Масло'],
  ['спиши 2 л масла со склада, прокисло', 'Масло'],
  ['выдай 1 л масла из кладовой Петру', 'Масло оливковое'],
  ['перемести 1 л масла из кладовой в бар', 'Масло оливковое'],
  ['создай задачу: подготовить 2 л масла с полки Кладовая на объект', 'Масло оливковое'],
  ['выдай 1 л молока из бара на объект', 'Какая позиция: Молоко кокосовое, Молоко миндальное?'],
  ['пришло 5 л масла на полку Кладовая', 'Какая позиция: Масло, Масло оливковое?'],
  ['выдай 1 л воды из бара на объект', 'Вода'],
  ['поставь остаток масла в кладовой 5', 'Масло оливковое'],
  ['переименуй масло в кладовой в Масло для салата', 'Масло оливковое'],
  ['описание для масла в кладовой: испанское', 'Масло оливковое'],
  ['положи масло из кладовой на полку Бар', 'Масло оливковое'],
])('«%s» means what stands on that shelf', (order, meant) => {
  const { say, actions = [] } = parseLocalIntent(order, KITCHEN) ?? {};
  const [payload] = actions.flatMap(({ payload }) => [payload.items ?? payload].flat() as ActionPayload[]);
  expect(payload?.asset_name ?? payload?.name_match ?? say).toBe(meant);
});
