/*
 * Checks how goods are reordered by dragging, found in the picker and kept apart from money, and
 * how movements are signed and worded. The items come from one small factory, and each test
 * overrides only the fields it is about. Results are flattened to strings or ids, so one
 * comparison covers both which items are there and their order.
 */
import { describe, expect, test } from 'vitest';
import { groupPickerItems, toPickerItems } from './pickerItems.ts';
import { NO_SECTION_KEY, reorderAsset } from './reorderAsset.ts';
import { stockSections } from './stockSections.ts';
import {
  formatQuantityChange,
  isCancelledInventoryEvent,
  negativeStockMessage,
  signedQuantity,
} from './stockVocabulary.ts';
import type { Asset } from './warehouseTypes.ts';

/**
 * The name equals the id, so the picker test can search by it. Without a `kind`, an item counts as
 * goods.
 */
const asset = (id: string, section_id: string | null, sort_order: number, more: Partial<Asset> = {}) =>
  ({ id, name: id, section_id, sort_order, is_archived: false, updated_at: 'old', ...more }) as Asset;

describe('dragging an item', () => {
  // «gone» shares section and number with «a» but is archived, so it must keep its 0 whenever the
  // section is numbered anew.
  const items = [
    asset('a', 's', 0),
    asset('b', 's', 1),
    asset('c', 's', 2),
    asset('d', null, 7),
    asset('gone', 's', 0, { is_archived: true }),
  ];
  // Items stay in their input order and a move shows only in `sort_order`. A null result becomes
  // undefined here.
  const order = (result: Asset[] | null) =>
    result?.map(({ id, section_id, sort_order }) => `${id} ${section_id} ${sort_order}`);

  // «d» dropped before «b» makes a, d, b, c, numbered 0 to 3. When «b» leaves, its old section
  // keeps the gap: 0 and 2. «b» before «c» is where it already stands, so nothing changes.
  test.each([
    ['to the end of its section', 'a', 's', null, ['a s 2', 'b s 0', 'c s 1', 'd null 7', 'gone s 0']],
    ['into another section', 'd', 's', 'b', ['a s 0', 'b s 2', 'c s 3', 'd s 1', 'gone s 0']],
    ['out of all sections', 'b', NO_SECTION_KEY, 'd', ['a s 0', 'b null 0', 'c s 2', 'd null 1', 'gone s 0']],
    ['before itself', 'b', 's', 'b', undefined],
    ['to where it is', 'b', 's', 'c', undefined],
  ])('%s', (_, moved, section, before, expected) =>
    expect(order(reorderAsset(items, moved, section, before, 'now'))).toEqual(expected),
  );
});

test('the picker finds goods by their name or section and never offers money', () => {
  const sections = [{ id: 's', name: 'Шурупы и саморезы' }];
  const items = toPickerItems([
    asset('Дюбель', 's', 0),
    asset('Шурупы 4x40', null, 0),
    asset('Шурупы Иванову', 's', 0, { kind: 'debt' }),
    asset('Шурупный счёт', null, 0, { kind: 'account' }),
  ]);
  // «Дюбель» matches only through its section's name. The debt and the account match by their own
  // names, so their kind alone keeps them out.
  const found = groupPickerItems(items, sections, ' шуруп').map(({ label, items }) => [
    label,
    ...items.map(({ name }) => name),
  ]);
  expect(found).toEqual([
    ['Шурупы и саморезы', 'Дюбель'],
    ['Без раздела', 'Шурупы 4x40'],
  ]);
});

test('sections for goods are all but those in which accounts stand alone', () => {
  // An empty section stays unless it is marked `is_money`; goods beside an account keep «Деньги».
  const sections = [
    ...['Счета и кассы', 'Деньги', 'Пусто'].map((id) => ({ id })),
    { id: 'Без последнего счёта', is_money: true },
  ];
  const items = [
    asset('Сбер', 'Счета и кассы', 0, { kind: 'account' }),
    asset('Наличные', 'Деньги', 0, { kind: 'account' }),
    asset('Резинки для купюр', 'Деньги', 1, { kind: 'goods' }),
  ];
  expect(stockSections(sections, items).map(({ id }) => id)).toEqual(['Деньги', 'Пусто']);
});

// A known direction overrides the sign given; a transfer keeps its own, and text that is no number
// counts as 0.
test.each([
  ['Списание', 5, -5],
  ['приёмка', -5, 5],
  ['transferred', -3, -3],
  ['audited', 'x', 0],
])('%s of %s counts as %s', (type, quantity, signed) => expect(signedQuantity(type, quantity)).toBe(signed));

// Taking exactly what is there, 5 of 5, is allowed. A note cancels only when the word ends it or
// punctuation follows.
test('a movement is worded with its direction and refused when the stock is short', () => {
  expect([5, -2.5, 0].map((value) => formatQuantityChange(value, 'кг'))).toEqual(['↑ +5 кг', '↓ −2,5 кг', '0 кг']);
  expect(negativeStockMessage(7.5, 'issued', 20, ' Ключ ')).toContain('«Ключ» — на складе 7,5, пытаетесь списать 20');
  expect(negativeStockMessage(5, 'issued', 5, 'Ключ')).toBeNull();
  expect(isCancelledInventoryEvent({ note: 'Отменено.' })).toBe(true);
  expect(isCancelledInventoryEvent({ note: 'Отмена операции' })).toBe(false);
});
