import { expect, test } from 'vitest';
import { EXTRACTED_TEXT_MAX } from '../../../core/files/kinds.ts';
import { parseAssetSheet } from './assetSheet.ts';

test.each([
  ['Название;Количество;Ед\nКабель;2,5;м', [{ name: 'Кабель', quantity: 2.5, unit: 'м', section: undefined }]],
  ['Колесо;4;шт\r\nКольцо\t7', [{ name: 'Колесо' }, { name: 'Кольцо', quantity: 7, unit: 'шт' }]],
  ['12,Сахар,кг', [{ name: 'Сахар', quantity: 12, unit: 'кг' }]],
  ['№ п/п,Наименование,Кол-во,Цена\n1,Какао,40,350\n2,Мёд,7,900', [{ name: 'Какао', quantity: 40 }, { quantity: 7 }]],
  ['Синтетика;3;Масла', [{ unit: 'шт', section: 'Масла' }]],
  ['"Болт 8,5; ""М""",10,уп.', [{ name: 'Болт 8,5; "М"', quantity: 10, unit: 'уп.' }]],
  ['Дрель;1;Инструмент;SN-4471', [{ section: 'Инструмент', serial: 'SN-4471' }]],
])('%j', (text, rows) => expect(parseAssetSheet(text)).toMatchObject({ rows, skipped: 0 }));

test('lines that give no item are counted', () => {
  expect(parseAssetSheet('Гвозди;-5\nА;3\nбез числа\nКлей;2').report).toBe('Разобрала 1 позиций, пропустила 3.');
});

test('a text that was cut loses its half line, and says so', () => {
  const { rows, report } = parseAssetSheet('Саморезы;12345\n'.repeat(2000).slice(0, EXTRACTED_TEXT_MAX));
  expect(new Set(rows.map(({ quantity }) => quantity))).toEqual(new Set([12_345]));
  expect(report).toContain('не до конца');
});
