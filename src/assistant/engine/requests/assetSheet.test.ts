import { expect, test } from 'vitest';
import { EXTRACTED_TEXT_MAX } from '../../../core/files/kinds.ts';
import type { Asset, AssetSection } from '../../../core/warehouse/warehouseTypes.ts';
import { parseAssetSheet, withoutKnownItems } from './assetSheet.ts';

test.each([
  ['Название;Количество;Ед\nКабель;2,5;м', [{ name: 'Кабель', quantity: 2.5, unit: 'м', section: undefined }]],
  ['Колесо;4;шт\r\nКольцо\t7', [{ name: 'Колесо' }, { name: 'Кольцо', quantity: 7, unit: 'шт' }]],
  [';12,5;Сахар;кг', [{ name: 'Сахар', quantity: 12.5, unit: 'кг' }]],
  ['12,Сахар,кг', [{ name: 'Сахар', quantity: 12, unit: 'кг' }]],
  ['№ п/п,Наименование,Кол-во,Цена\n1,Какао,40,350\n2,Мёд,7,900', [{ name: 'Какао', quantity: 40 }, { quantity: 7 }]],
  ['Синтетика;3;Масла', [{ unit: 'шт', maybeSection: 'Масла' }]],
  ['"Болт 8,5; ""М""",10,уп.', [{ name: 'Болт 8,5; "М"', quantity: 10, unit: 'уп.' }]],
  ['Дрель;1;Инструмент;SN-4471', [{ maybeSection: 'Инструмент', serial: 'SN-4471' }]],
  [
    'Артикул;Название;Цена;Остаток;Ед.;Раздел\nК-1;Носки;90;1 200;пар;Обувь',
    [{ name: 'Носки', quantity: 1200, unit: 'пар', section: 'Обувь' }],
  ],
  ['Наименование\tПоставщик\tКол-во\nЦемент\tЛесторг\t12', [{ name: 'Цемент', quantity: 12, maybeSection: undefined }]],
])('%j', (text, rows) => expect(parseAssetSheet(text)).toMatchObject({ rows, skipped: 0 }));

test('lines that give no item are counted', () => {
  expect(parseAssetSheet('Гвозди;-5\nА;3\nбез числа\nКлей;2\nИтого:;2').report).toBe(
    'Разобрала 1 позиций, пропустила 4.',
  );
  expect(parseAssetSheet('Название;Количество;Цена\nЛак;;350').rows).toEqual([]);
});

test('goods whose name would make them money are left out by name, the others come', () => {
  const { rows, report } = parseAssetSheet(
    'Название;Остаток;Ед;Раздел\nКасса букв;30;шт;\nЛента для кассы;12;рул;\nЖвачка;50;шт;Касса\nСейф;5000;₽;',
  );
  expect(rows.map(({ name, section }) => [name, section])).toEqual([
    ['Лента для кассы', undefined],
    ['Жвачка', undefined],
    ['Сейф', undefined],
  ]);
  expect(report).toContain('Разобрала 3 позиций, пропустила 1. Не добавила «Касса букв»: слова «касса»');
});

test('a list that is sent again brings only what is not there yet', () => {
  const { rows } = parseAssetSheet(
    'Название;Остаток;Раздел;Серийный номер\nБолт М8 60;500;Метизы;\nБолт М8 60;20;Витрина;\nДрель;1;Метизы;SN-2\nЛампа;5;;A-1001\nКлей;3;;',
  );
  const sections = [
    { id: 'm', name: 'Метизы' },
    { id: 'v', name: 'Витрина' },
  ] as AssetSection[];
  const assets = [
    { name: 'Болт М8  60', section_id: 'm' } as Asset,
    { name: 'Дрель', section_id: 'm', serial_number: 'SN-1' } as Asset,
    { name: 'Лампа', section_id: 'v' } as Asset,
    { name: 'Клей', section_id: null, status: 'written_off' } as Asset,
  ];
  const fresh = withoutKnownItems(rows, { assets, sections });
  expect(fresh.rows.map(({ name, quantity }) => [name, quantity])).toEqual([
    ['Болт М8 60', 20],
    ['Дрель', 1],
    ['Клей', 3],
  ]);
  expect(fresh.refusal).toContain(' Не добавила «Болт М8 60», «Лампа»: уже есть в учёте.');
});

test('a text that was cut loses its half line, and says so', () => {
  const { rows, report } = parseAssetSheet('Саморезы;12345\n'.repeat(2000).slice(0, EXTRACTED_TEXT_MAX));
  expect(new Set(rows.map(({ quantity }) => quantity))).toEqual(new Set([12_345]));
  expect(report).toContain('не до конца');
});
