/*
 * Checks how a list of goods gets its shelf: `ontoSaidShelf` fills in the one named in the order,
 * and `missingShelves` then tells which shelves must be made first. Each order runs through both
 * in turn, with two shelves already present.
 */
import { expect, test } from 'vitest';
import type { AssetSection } from '../../../core/warehouse/warehouseTypes.ts';
import { missingShelves, ontoSaidShelf } from './listShelves.ts';

/**
 * Only the id and the name are filled in; the cast hides the other fields.
 */
const shelves = ['Витрина', 'Новые поступления'].map((name) => ({ id: name, name }) as AssetSection);
const line = (section_name?: string) => ({
  type: 'CREATE_ASSET_DRAFT',
  payload: { name: 'Роза', ...(section_name && { section_name }) },
});

test.each([
  ['Добавь эти товары на склад в раздел Цветы', 'Цветы', ['Цветы']],
  ['занеси в раздел «Срезка и зелень» всё из файла', 'Срезка и зелень', ['Срезка и зелень']],
  ['это лежит на витрине', 'Витрина', []],
  ['добавь в раздел новые поступления эти товары', 'Новые поступления', []],
  // Where the name of a shelf that isn't there ends, nobody can tell.
  ['добавь в раздел Цветы эти товары', undefined, []],
  ['добавь эти товары на склад', undefined, []],
])('%s', (order, shelf, missing) => {
  const lines = ontoSaidShelf([line()], order, shelves);
  expect(lines[0]!.payload.section_name).toBe(shelf);
  expect(missingShelves(lines, shelves)).toEqual(missing);
});

test('a list that names its shelves keeps them, and each new one is made once', () => {
  // «витрина» is found despite its small letter, and «посуда » falls together with «Посуда», whose
  // first spelling is kept.
  const lines = ontoSaidShelf([line('Посуда'), line('посуда '), line('витрина'), line('Земля')], 'на витрину', shelves);
  expect(missingShelves(lines, shelves)).toEqual(['Посуда', 'Земля']);
});
