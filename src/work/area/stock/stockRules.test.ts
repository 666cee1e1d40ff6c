/*
 * Checks the rules of the stock tab without a screen or a backend: how typed numbers are read,
 * which items and movements are listed, what a past day's balance was, and what the two forms
 * write. Most cases are tables whose rows hold an input and the expected result. The small
 * builders below supply the fields that a case doesn't care about, and the form tests send a
 * stored record through its form and back to see which columns change.
 */
import { describe, expect, test } from 'vitest';
import { setLanguage } from '../../../core/i18n/language.ts';
import { parseMoneyText, parseQuantityText } from '../../../core/text/quantityText.ts';
import { findShortage } from '../../../core/warehouse/findShortage.ts';
import { isStockItem } from '../../../core/warehouse/stockItems.ts';
import type { Asset, AssetSection, InventoryEvent, ItemKind } from '../../../core/warehouse/warehouseTypes.ts';
import { groupByDay, stockMovementTest } from './movementDays.ts';
import { changedColumns, formOfMovement, movementOf, placesFor } from './movementForm.ts';
import { balancesAt, groupItems, itemTest } from './stockGroups.ts';
import { findItemFault, formOfItem, itemPatch } from './stockItemForm.ts';

/**
 * The name is also the id, so movements and sections refer to items by name. Ten pieces are in
 * stock unless a case says otherwise, and the sums below count on that.
 */
const item = (name: string, fields: Partial<Asset> = {}) =>
  ({ id: name, name, kind: 'goods', quantity: 10, unit: 'шт', created_at: '2026-01-01T00:00:00Z', ...fields }) as Asset;
const section = (name: string) => ({ id: name, name }) as AssetSection;
/**
 * What a movement keeps of an item that was deleted.
 */
const kept = (kind: ItemKind) => ({ kind, unit: 'шт', category: '', description: '' });
/**
 * By default the bolt moves from "Склад" to "Цех"; `fields` comes last and overrides that.
 */
const moved = (event_type: string, quantity_change: number, fields: Partial<InventoryEvent> = {}) =>
  ({
    asset_id: 'Болт',
    asset_name: 'Болт',
    source_location: 'Склад',
    target_location: 'Цех',
    note: '',
    event_type,
    quantity_change,
    ...fields,
  }) as InventoryEvent;

// Text that is no number must give NaN and not 0, since an empty field already means 0 and would
// hide the mistake.
test.each([
  ['1,125', 1.125],
  ['0.500', 0.5],
  ['1 500', 1500],
  ['', 0],
  ['7 шт', Number.NaN],
  ['1e3', Number.NaN],
  ['9'.repeat(20), Number.NaN],
  ['0,0000001', 0],
  ['2.500.000', Number.NaN],
])('a number field that holds "%s" means %d', (text, number) => expect(parseQuantityText(text)).toBe(number));

// Money reads three digits after a single separator as thousands: "1,200" is 1200 here, while
// "1,125" above is 1.125. A leading zero makes it a fraction again.
test.each([
  ['1,200', 1200],
  ['25.000', 25_000],
  ['-1 200,50', -1200.5],
  ['0,125', 0.125],
  ['1.200,50', Number.NaN],
])('a field for money that holds "%s" means %d', (text, number) => expect(parseMoneyText(text)).toBe(number));

test.each([
  ['1,200', 1200],
  ['1,200.50', 1200.5],
  ['-12,345,678', -12_345_678],
  ['1,5', 1.5],
  ['0,125', Number.NaN],
  ['1,20050', Number.NaN],
])('on an English screen "%s" means %d', (text, number) => {
  setLanguage('en');
  const read = parseQuantityText(text);
  // The language is shared by all tests here, so it is set back before the expectation, which may
  // throw.
  setLanguage('ru');
  expect(read).toBe(number);
});

describe('balances', () => {
  const sections = [section('Крепёж'), section('Деньги'), section('Пусто')];
  // The water meter names a section that doesn't exist, and the rubber bands are goods although
  // their section is called "Деньги". The account and the debt must not get into the list at all.
  const items = [
    item('Болт', { section_id: 'Крепёж', sort_order: 1, serial_numbers: ['SN-77'], min_quantity: 10 }),
    item('Гайка', { section_id: 'Крепёж', sort_order: 0, quantity: 0, min_quantity: 0 }),
    item('Счётчик воды', { section_id: 'раздел, который удалили' }),
    item('Резинки для купюр', { section_id: 'Деньги' }),
    item('Сбер', { kind: 'account' }),
    item('Иванов', { kind: 'debt' }),
  ];
  const goods = items.filter(isStockItem);

  // The bolt has 10 with a minimum of 10 and counts as low; the nut has 0 with a minimum of 0 and
  // doesn't.
  test.each([
    [
      '',
      'all',
      { Крепёж: ['Гайка', 'Болт'], Деньги: ['Резинки для купюр'], Пусто: [], 'Без раздела': ['Счётчик воды'] },
    ],
    ['крепеж sn-7', 'all', { Крепёж: ['Болт'] }],
    ['сбер', 'all', {}],
    ['', 'low_stock', { Крепёж: ['Болт'], Деньги: [], Пусто: [] }],
    ['', 'zero', { Крепёж: ['Гайка'], Деньги: [], Пусто: [] }],
  ] as const)('search "%s" with filter %s', (search, filter, expected) => {
    // `itemTest` gives null when nothing is filtered, and `Boolean` then keeps every item. Only a
    // search counts as narrowing here, so the filter rows still expect empty sections.
    const groups = groupItems(goods.filter(itemTest(search, filter, sections) ?? Boolean), sections, search !== '');
    const names = groups.map((group) => [group.section?.name ?? 'Без раздела', group.items.map(({ name }) => name)]);
    expect(Object.fromEntries(names)).toEqual(expected);
  });

  test('a past day ends at Moscow midnight; transfers change nothing, later items are not there yet', () => {
    // 21:00 UTC is midnight in Moscow: the receipt of 2.2 belongs to 6 March, and the one a
    // millisecond earlier to 5 March.
    const events = [
      moved('transferred', 4, { created_at: '2026-03-07T10:00:00+00:00' }),
      moved('issued', 0.1, { created_at: '2026-03-06T09:00:00+00:00' }),
      moved('received', 2.2, { created_at: '2026-03-05T21:00:00+00:00' }),
      moved('received', 5, { created_at: '2026-03-05T20:59:59.999+00:00' }),
    ];
    const stock = [item('Болт'), item('Новое', { created_at: '2026-03-06T08:00:00Z' })];
    // Today's 10 goes back to 10 + 0.1 - 2.2 = 7.9. The transfer of 4 changes nothing, and the
    // receipt of 5 is already part of that day.
    expect(balancesAt(stock, events, '2026-03-05')).toMatchObject([{ name: 'Болт', quantity: 7.9 }]);
    expect(groupByDay(events).map(({ key, items: rows }) => [key, rows.length])).toEqual([
      ['2026-03-07', 1],
      ['2026-03-06', 2],
      ['2026-03-05', 1],
    ]);
  });

  // Words in a name decide nothing: "Бланк счёта" is goods. Without an item, the kind kept from
  // the deleted one or the note of a money transfer rules a movement out.
  test.each([
    [{ asset_id: 'Счётчик воды' }, true],
    [{ asset_id: null, asset_name: 'Краска долговечная' }, true],
    [{ asset_id: 'Сбер' }, false],
    [{ asset_id: null, asset_name: 'Бланк счёта' }, true],
    [{ asset_id: null, deleted_item: kept('account') }, false],
    [{ asset_id: null, note: '[Перевод] Перевод на счёт Сбер.' }, false],
  ])('a movement with %o is listed: %s', (fields, isListed) => {
    // The map needs the accounts too, or the movement of "Сбер" would not be recognised by its
    // item.
    const isOfGoods = stockMovementTest(new Map(items.map((one) => [one.id, one])));
    expect(isOfGoods(moved('received', 1, fields))).toBe(isListed);
  });
});

describe('the form of a movement', () => {
  // A correction first gives back what the stored movement did: 10 + 5 leaves 15 to issue, while a
  // receipt of 8 leaves only 10 - 8 = 2. Plain addition makes 0.1 + 0.7 slightly less than 0.8, so
  // the sum has to be rounded.
  test.each([
    ['an issue of 5 becomes 15 of the 10 left', 10, moved('issued', 5), 15, false],
    ['… but not 16', 10, moved('issued', 5), 16, true],
    ['a stored transfer had taken nothing', 10, moved('transferred', 8), 10, false],
    ['a stored receipt is not there to issue', 10, moved('received', 8), 3, true],
    ['another item gives only what it has', 10, moved('issued', 5, { asset_id: 'Гайка' }), 11, true],
    ['fractions add up', 0.1, moved('issued', 0.7), 0.8, false],
    ['an item in the red still takes a corrected note', -2, moved('issued', 5), 5, false],
  ])('%s', (_, quantity, stored, issued, isShort) => {
    const bolts = item('Болт', { quantity });
    // The amount comes from the table, not from the form's own quantity text.
    const movement = movementOf({ ...formOfMovement(stored), type: 'issued' }, bolts, issued, stored);
    expect(findShortage(movement, bolts, stored) !== null).toBe(isShort);
  });

  test('a corrected material stays with its task, and only what was changed is written', () => {
    const mark = 'task:0b6f3c1e-52a4-4c3b-9d11-7e0a2f9c8b44';
    const stored = moved('issued', 5, { note: `${mark}\nНа объект` });
    // The form never shows the task's mark; `movementOf` takes it from the stored note and puts it
    // back.
    const form = { ...formOfMovement(stored), note: 'На Лесную' };
    expect(changedColumns(movementOf(form, item('Болт'), 5, stored), stored)).toEqual({ note: `${mark}\nНа Лесную` });
  });

  // "Полка А" is the former shelf in every row. It is dropped wherever it stands, while "Иванов"
  // and "Машина" were typed and stay.
  test.each([
    ['issued', ['', 'Полка А'], 'Полка А', ['Полка А', '']],
    ['received', ['Полка А', ''], 'Полка А', ['', 'Полка А']],
    ['issued', ['Полка А', 'Иванов'], 'Полка Б', ['Полка Б', 'Иванов']],
    ['issued', ['Машина', ''], 'Полка Б', ['Машина', '']],
  ])('%s with the places %j, now from %s', (type, [source, target], shelf, expected) => {
    const form = { type, source, target, assetId: '', quantity: '', note: '' };
    expect(Object.values(placesFor(form, shelf, 'Полка А'))).toEqual(expected);
  });
});

describe('the form of an item', () => {
  const stored = item('Клей', { quantity: -1.125, unit: 'мешок', status: 'available', serial_number: 'A1' });
  // Both sides of the comparison pass through the form, so its defaults, such as "other" for the
  // missing category, don't count as changes.
  const patchOf = (fields: object) => itemPatch({ ...formOfItem(stored), ...fields }, stored);

  // A new name is accepted although the balance is -1.125, because the quantity isn't in the
  // patch. Serial numbers are trimmed and freed of repeats, and the first also becomes
  // `serial_number`.
  test.each([
    [{}, {}],
    [{ name: 'Сейф для денег' }, { name: 'Сейф для денег' }],
    [{ category: 'tool' }, { category: 'tool', asset_type: 'tool' }],
    [{ serials: [' B2 ', '', 'B2', 'A1'] }, { serial_numbers: ['B2', 'A1'], serial_number: 'B2' }],
    [
      { quantity: '', minQuantity: '0,5' },
      { quantity: 0, min_quantity: 0.5 },
    ],
  ])('%j writes %j', (fields, patch) => {
    expect([patchOf(fields), findItemFault(patchOf(fields))]).toEqual([patch, null]);
  });

  // "много" becomes NaN, which stays in the patch and fails the check for `>= 0`.
  test.each([{ name: ' ' }, { quantity: '-1' }, { quantity: 'много' }, { minQuantity: 'пять' }])(
    '%j is refused',
    (fields) => expect(findItemFault(patchOf(fields))).not.toBeNull(),
  );
});
