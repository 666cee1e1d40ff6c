/*
 * Runs parsed sheets through settleRows to check which rows may become new cards and what the
 * refusal says of the rest. One test covers items already in stock, the other sections that do not
 * exist.
 */
import { expect, test } from 'vitest';
import type { Asset, AssetSection } from '../../../core/warehouse/warehouseTypes.ts';
import { parseAssetSheet } from './assetSheet.ts';
import { settleRows } from './settleRows.ts';

test('a list that is sent again brings only what is not there yet', () => {
  const { rows } = parseAssetSheet(
    'Название;Остаток;Раздел;Серийный номер\nБолт М8 60;500;Метизы;\nБолт М8 60;20;Витрина;\nДрель;1;Метизы;SN-2\nЛампа;5;;A-1001\nКлей;3;;',
  );
  const sections = [
    { id: 'm', name: 'Метизы' },
    { id: 'v', name: 'Витрина' },
  ] as AssetSection[];
  // Each card tries one rule: a doubled space in the name changes nothing, another serial number
  // means another tool, a row without a section matches a card on any shelf, and a written-off
  // card does not block a new one.
  const assets = [
    { name: 'Болт М8  60', section_id: 'm' } as Asset,
    { name: 'Дрель', section_id: 'm', serial_number: 'SN-1' } as Asset,
    { name: 'Лампа', section_id: 'v' } as Asset,
    { name: 'Клей', section_id: null, status: 'written_off' } as Asset,
  ];
  const fresh = settleRows(rows, { assets, sections });
  expect(fresh.rows.map(({ name, quantity }) => [name, quantity])).toEqual([
    ['Болт М8 60', 20],
    ['Дрель', 1],
    ['Клей', 3],
  ]);
  expect(fresh.refusal).toContain(' Не добавила «Болт М8 60», «Лампа»: уже есть в учёте.');
});

test('sections that are not there are told at once, and their goods wait', () => {
  const { rows } = parseAssetSheet(
    'Название;Остаток;Раздел\nБолт;5;Метизы\nЛак;3;Краски\nГайка;7;Метизы\nКлей;1;Химия',
  );
  // Only «Химия» exists, so three of four rows wait; «Метизы» has two of them but is named once.
  const settled = settleRows(rows, { assets: [], sections: [{ id: 'c', name: 'Химия' } as AssetSection] });
  expect(settled.rows.map(({ name }) => name)).toEqual(['Клей']);
  expect(settled.refusal).toContain('нет разделов: «Метизы», «Краски».');
});
