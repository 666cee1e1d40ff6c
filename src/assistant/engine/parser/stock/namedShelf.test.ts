/*
 * Checks that a shelf named in an order decides which of several similar cards is meant. The same
 * small stock goes through single orders, whole conversations and the advice that rewords a
 * sentence as an order. Where the shelf leaves a doubt, the expected result is the question
 * itself. The tests in the middle also fix which shelf the goods leave, which depends on earlier
 * events and not only on the card.
 */
import { expect, test } from 'vitest';
import type { InventoryEvent } from '../../../../core/warehouse/warehouseTypes.ts';
import { orderExamples } from '../../advice/orderExamples.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import { converse } from '../../testing/converse.ts';
import { card, SHOP, section } from '../../testing/shop.ts';
import { parseLocalIntent } from '../parseLocalIntent.ts';

/**
 * Oil lies on two shelves under different names, the bar holds two milks, and water has its only
 * card in the pantry. The filter in the bar has «воды» in its name, so it must not be taken for
 * water there.
 */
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

// With «из кладовой» the two oils narrow to the one whose section is the pantry. The bar has no
// oil, so both are offered, and water is asked about even though only one card fits. A receipt on
// a shelf narrows only cards of one name: the oils differ in name, so «пришло 5 л масла на полку
// Кладовая» still asks.
test.each([
  ['спиши 2 л масла с полки Кладовая, прокисло', 'Масло оливковое'],
  ['спиши 2 л масла в кладовой, прокисло', 'Масло оливковое'],
  ['спиши 2 л масла с кухни, прокисло', 'Масло'],
  ['спиши 2 л масла со склада, прокисло', 'Масло'],
  ['спиши 2 л масла из бара, прокисло', 'Какая позиция: Масло, Масло оливковое?'],
  ['выдай 1 л масла из кладовой Петру', 'Масло оливковое'],
  ['перемести 1 л масла из кладовой в бар', 'Масло оливковое'],
  ['создай задачу: подготовить 2 л масла с полки Кладовая на объект', 'Масло оливковое'],
  ['выдай 1 л молока из бара на объект', 'Какая позиция: Молоко кокосовое, Молоко миндальное?'],
  ['пришло 5 л масла на полку Кладовая', 'Какая позиция: Масло, Масло оливковое?'],
  ['выдай 1 л воды из бара на объект', 'Какая позиция: Вода (Кладовая)?'],
  ['спиши 1 л воды с полки Бар, пролили', 'Какая позиция: Вода (Кладовая)?'],
  ['создай задачу: подготовить 2 л воды с полки Бар на объект', 'Какая позиция: Вода (Кладовая)?'],
  ['поставь остаток масла в кладовой 5', 'Масло оливковое'],
  ['переименуй масло в кладовой в Масло для салата', 'Масло оливковое'],
  ['описание для масла в кладовой: испанское', 'Масло оливковое'],
  ['положи масло из кладовой на полку Бар', 'Масло оливковое'],
])('«%s» means what stands on that shelf', (order, meant) => {
  const { say, actions = [] } = parseLocalIntent(order, KITCHEN) ?? {};
  // A task keeps its goods in a list of items, while a movement is its own payload; flattening
  // lets one check read both.
  const [payload] = actions.flatMap(({ payload }) => [payload.items ?? payload].flat() as ActionPayload[]);
  // The spoken reply is compared only when no payload names goods, which is how the rows with
  // questions work.
  expect(payload?.asset_name ?? payload?.name_match ?? say).toBe(meant);
});

// The shelf may come before or after the amount and the recipient, and what was said earlier must
// survive: «3 л» is still 3 after «из кладовой». In the row that ends with «да», the bar has no
// oil and the answer accepts the plain one.
test.each([
  [['спиши 2 л масла', 'из кладовой', 'прокисло'], 'Масло оливковое', 2],
  [['выдай 2 л масла Петру', 'из кладовой'], 'Масло оливковое', 2],
  [['выдай масло Петру', '3 л', 'из кладовой'], 'Масло оливковое', 3],
  [['выдай 2 л масла', 'из кладовой', 'Петру'], 'Масло оливковое', 2],
  [['выдай 2 л масла Петру', 'с кухни'], 'Масло', 2],
  [['выдай 2 л масла Петру', 'со склада'], 'Масло', 2],
  [['выдай 2 л масла Петру', 'из бара', 'да'], 'Масло', 2],
  [['выдай 1 л воды из бара на объект', 'кладовая'], 'Вода', 1],
  [['выдай 1 л молока Петру', 'из бара', 'кокосовое'], 'Молоко кокосовое', 1],
  [['пришло 5 л масла', 'в кладовую', 'Масло оливковое'], 'Масло оливковое', 5],
  [['выдай всё масло из кладовой Петру', '6 л'], 'Масло оливковое', 6],
  [['выдай Петру всю воду', '6 л', 'из кладовой'], 'Вода', 6],
  [['спиши всю воду из кладовой, протухла', '6 л'], 'Вода', 6],
  [['создай задачу подготовить 2 л масла', 'из кладовой Петру'], 'Масло оливковое', 2],
])('%j: a shelf that is named in an answer decides as well', (messages, name, amount) => {
  // One conversation serves all messages of a row, and only the reply to the last one is checked.
  const { actions = [] } = messages.map(converse(KITCHEN)).at(-1) ?? {};
  const [moved] = actions.flatMap(({ payload }) => [payload.items ?? payload].flat() as ActionPayload[]);
  expect([moved?.asset_name ?? moved?.name_match, moved?.quantity_change ?? moved?.quantity]).toEqual([name, amount]);
});

test('Goods that were brought to another shelf leave it without a question', () => {
  // The card still says pantry; only this event puts 2 litres in the bar, and that is enough for
  // the order to go through at once.
  const brought = { id: 'e', asset_id: 'water', event_type: 'transferred', quantity_change: 2, target_location: 'Бар' };
  const say = converse({ ...KITCHEN, events: [brought as InventoryEvent] });
  expect(say('выдай 1 л воды из бара на объект')?.actions[0].payload).toMatchObject({ source_location: 'Бар' });
});

// The same order without that event: the first reply is a question, «да» takes the water offered,
// and the source becomes its own shelf, not the bar that was named.
test('Goods that are chosen from another shelf than the named one leave their own', () => {
  const say = converse(KITCHEN);
  say('выдай 1 л воды из бара на объект');
  expect(say('да')?.actions[0].payload).toMatchObject({ asset_id: 'water', source_location: 'Кладовая' });
});

// In «выдали 2 л масла в кладовую» the pantry is where the oil goes, so the oil meant is the one
// that is not there yet, from the kitchen.
test.each([
  ['вчера выдали 2 л масла из кладовой Петру', 'выдай 2 л Масло оливковое с полки Кладовая Петру'],
  ['перевезли 2 л масла из кладовой в бар', 'перемести 2 л Масло оливковое с полки Кладовая на полку Бар'],
  ['вчера выдали 2 л масла в кладовую', 'выдай 2 л Масло с полки Кухня на полку Кладовая'],
  ['масла в кладовой осталось 4 л', 'поставь остаток Масло оливковое 4'],
  ['привезли 3 л масла в кладовую', 'пришло 3 л Масло оливковое на полку Кладовая'],
])('«%s» is advised what stands on that shelf', (text, advice) =>
  expect(orderExamples(text, KITCHEN, () => true)[0]).toBe(advice),
);

test.each([
  ['продали 2 мыла из раздела Товары на продажу', 'выдай 2 шт Мыло с полки Товары на продажу на объект'],
  ['привезли 20 мыла на полку Товары на продажу', 'пришло 20 шт Мыло на полку Товары на продажу'],
])('The name of a shelf tells neither sale nor receipt: «%s»', (text, advice) => {
  // With one shelf and one card there is nothing to choose between, so the advice depends only on
  // how «продажу» in the shelf's name is read.
  const sections = [section('sale', 'Товары на продажу')];
  const shop = { ...SHOP, sections, assets: [card('soap', 'Мыло', 'шт', { section_id: 'sale' })] };
  expect(orderExamples(text, shop, () => true)[0]).toBe(advice);
});
