/*
 * Feeds small lists as text through parseAssetSheet and checks the rows, the skipped count and the
 * Russian report that come back. Each case is a whole table, because the reader judges a line by
 * its heading, by the other cells of its column and by the lines below it. The first table of
 * cases holds lists that must be read without loss; the later tests cover sums, movements, cut
 * texts, ambiguous numbers and what the user is told.
 */
import { expect, test } from 'vitest';
import { EXTRACTED_TEXT_MAX } from '../../../core/files/kinds.ts';
import { parseAssetSheet } from './assetSheet.ts';

// toMatchObject compares only the properties that a case names, but the number of rows must agree,
// so an extra or a lost row fails. A property written as undefined asserts that nothing was put
// there: a supplier must not turn up as maybeSection, nor a date as serial. With skipped at 0,
// every line that isn't a heading has to become an item.
test.each([
  ['Название;Количество;Ед\nКабель;2,5;м', [{ name: 'Кабель', quantity: 2.5, unit: 'м', section: undefined }]],
  ['Колесо;4;шт\r\nКольцо\t7', [{ name: 'Колесо' }, { name: 'Кольцо', quantity: 7, unit: 'шт' }]],
  [`Название;Остаток\nКрепёж ${'М8 '.repeat(60)}цинк;7`, [{ name: `Крепёж ${'М8 '.repeat(60)}цинк`, quantity: 7 }]],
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
  ['Код;Товар;Цена;В наличии\n100045;Лак;7;7', [{ name: 'Лак', quantity: 7 }]],
  ['Товар;Диаметр;Розничная цена;Наличие\nТруба;32;450;10', [{ name: 'Труба', quantity: 10 }]],
  ['Товар;Закупочная цена;Шт\nЛампа;90;6', [{ name: 'Лампа', quantity: 6 }]],
  ['Наименование\tПоставщик\tКол-во\nЦемент\tЛесторг\t12', [{ name: 'Цемент', quantity: 12, maybeSection: undefined }]],
  [
    'Товар,Остаток\nМука,15 кг\nТосол,50%\nКабель,"2,5 м"',
    [
      { quantity: 15, unit: 'кг' },
      { quantity: 50, unit: '%' },
      { quantity: 2.5, unit: 'м' },
    ],
  ],
  ['Товар;Закупка;Розница;На складе\nКофе;1450;2100;14', [{ name: 'Кофе', quantity: 14 }]],
  ['Товар;Начальный остаток;Приход;Расход;Конечный остаток\nКраска;100;5;65;40', [{ quantity: 40 }]],
  ['Товар;Мин. остаток;Остаток;Ед\nКраска;5;18;шт', [{ quantity: 18 }]],
  ['Товар;Кол-во в упаковке;Кол-во упаковок\nСалфетки;100;12', [{ quantity: 12, unit: 'упаковок' }]],
  ['Товар;По учёту;Факт;Разница\nКлюч;5;6;1', [{ quantity: 6 }]],
  ['Товар;Остаток на 01.12;Остаток на 30.12\nКраска;10;4', [{ quantity: 4 }]],
  ['name,qty,unit,location\nOil,60,l,Rack-B2', [{ quantity: 60, section: 'Rack-B2', serial: undefined }]],
  ['Товар;Магазин\nКлюч;5', [{ quantity: 5 }]],
  ['Артикул;Модель;Приход\nAB-100;Ключ;5', [{ name: 'Ключ', quantity: 5 }]],
  ['Поставщик:;Лесторг\nКабель;5;350', [{ name: 'Кабель', quantity: 5 }]],
  ['Дата;Товар;Кол-во\n12.12.2026;Тюль;25', [{ name: 'Тюль', quantity: 25, serial: undefined }]],
  ['Товар;Остаток, кг\nМука;12', [{ quantity: 12, unit: 'кг' }]],
  ['Сахар;15 кг\nКабель;3 м;10', [{ quantity: 15, unit: 'кг' }, { quantity: 10 }]],
  ['Товар,Остаток,Ед\nБолт М8; цинк,10,шт\nГайка,5,шт', [{ name: 'Болт М8; цинк', quantity: 10 }, { quantity: 5 }]],
  ['"Доска\nстроганая",10,шт\nБрус,4,шт', [{ name: 'Доска строганая', quantity: 10 }, { name: 'Брус' }]],
])('%j', (text, rows) => expect(parseAssetSheet(text)).toMatchObject({ rows, skipped: 0 }));

test.each(['Раздел', 'Полка', 'Место хранения', 'Стеллаж'])('a shelf may stand under «%s»', (title) => {
  // The second line leaves price and supplier empty. A title is reported when at least one line
  // has text under it, and the titles gather in a set, so each is told once.
  const { rows, report } = parseAssetSheet(
    `Товар;Остаток;Цена;${title};Поставщик\nЛак;5;350;Подвал;Лесторг\nКисть;7;;Зал;`,
  );
  expect(rows.map(({ section }) => section)).toEqual(['Подвал', 'Зал']);
  expect(report).toBe('Разобрала 2 позиций. Не вошло в учёт: «Цена», «Поставщик».');
});

test('lines that give no item are counted', () => {
  // Four lines fall out for different reasons: a negative quantity, a name of one letter, no
  // number at all, and a total. «-5» is dropped without being listed as unclear, so the report
  // ends after the counts.
  expect(parseAssetSheet('Гвозди;-5\nА;3\nбез числа\nКлей;2\nИтого:;2').report).toBe(
    'Разобрала 1 позиций, пропустила 4.',
  );
  // An empty stock cell is not filled from the price beside it; 350 must not become a quantity.
  expect(parseAssetSheet('Название;Количество;Цена\nЛак;;350').rows).toEqual([]);
  // With a column of names in the heading, an empty name stays empty. Neither «10-3» nor the shelf
  // «Подвал» may stand in for it.
  expect(parseAssetSheet('Артикул;Товар;Остаток;Полка\n10-3;;3;Подвал').rows).toEqual([]);
  // Both columns with numbers are ruled out by their titles, which leaves an empty list of
  // columns. That differs from null, which would let the line be read by its look and take 100045
  // for the stock.
  expect(parseAssetSheet('Артикул;Название;Цена, руб.\n100045;Лак;350').rows).toEqual([]);
});

// In the first list «Склад» is proven by its four different figures: 20+100, 10+20, 5+15 and
// 25+105. The second has one figure a line, so the empty unit marks a group: 100+5 gives
// «Фурнитура», 25+15 gives «Ткани», and «Склад» is 145 from the four goods alone, since groups
// already found are not added again.
test.each([
  'Номенклатура;Начальный остаток;Приход;Расход;Конечный остаток\nСклад;120;30;20;130\nТюль;20;10;5;25\nНитки;100;20;15;105',
  'Номенклатура;Ед.;Остаток\nСклад;;145\nТкани;;40\nТюль;м;25\nШёлк;м;15\nФурнитура;;105\nНитки;шт;100\nИглы;шт;5',
])('the sums of warehouses and groups are no goods: %j', (list) => {
  const names = parseAssetSheet(list).rows.map(({ name }) => name);
  // Only the names that occur in the given list are expected, so one assertion serves both lists.
  expect(names).toEqual(['Тюль', 'Шёлк', 'Нитки', 'Иглы'].filter((name) => list.includes(name)));
});

test('of a statement with its movements only what there is becomes goods', () => {
  // «Операция» in the first heading makes the lines under it movements, so the 3 metres that came
  // in are dropped. The next heading names columns again and ends that state, and the 25 metres
  // below it are read as stock.
  const list = [
    'Складская выписка;;;;;',
    'Поступления;;Списания;;Позиций склада;',
    '+1 опер.;;−4 опер.;;18 шт.;',
    'Время;Наименование;Операция;Кол-во;Ед.;',
    '28 дек., 07:37;Тюль;Приход;3;м;',
    '№;Наименование ТМЦ / Статья;Ед. изм.;Кол-во;Ответственный;Примечание',
    '1;Тюль;м;25;—;—',
  ];
  expect(parseAssetSheet(list.join('\n')).rows).toMatchObject([{ name: 'Тюль', quantity: 25 }]);
});

test('a number that happens to be the sum of the next two is a quantity', () => {
  // 10 equals 4+6 in two columns, yet the line of «Болты» has only two different figures, 1 and
  // 10, where three are needed as proof. It has no empty cell either, so it can't pass for a
  // group.
  expect(parseAssetSheet('№;Товар;Остаток;Цена\n1;Болты;10;10\n2;Гайки;4;4\n3;Шайбы;6;6').rows).toHaveLength(3);
});

test('goods come whatever they and their sections are called', () => {
  // Both lines fill only columns that an item keeps, and so the report has no sentence about what
  // was left out.
  const { rows, report } = parseAssetSheet('Название;Остаток;Ед;Раздел\nБланк счёта;30;шт;\nЖвачка;50;шт;Касса');
  expect(rows.map(({ name, section }) => [name, section])).toEqual([
    ['Бланк счёта', undefined],
    ['Жвачка', 'Касса'],
  ]);
  expect(report).toBe('Разобрала 2 позиций.');
});

test('a text that was cut loses its half line, and says so', () => {
  // The slice may stop inside a number, and «123» would look like a valid quantity. Everything
  // after the last line break is dropped, so 12345 must be the only value left.
  const { rows, report } = parseAssetSheet('Саморезы;12345\n'.repeat(2000).slice(0, EXTRACTED_TEXT_MAX));
  expect(new Set(rows.map(({ quantity }) => quantity))).toEqual(new Set([12_345]));
  expect(report).toContain('не до конца');
});

test('a line without numbers is no new heading', () => {
  // «Болт» has no number but names no columns either, so it is skipped and «Шайба» still reads its
  // third column. The second real heading swaps stock and price: under the old one «Винт» would
  // get 3 instead of 40.
  const list = 'Название;Цена;Остаток\nГайка;5;300\nБолт;;под заказ\nШайба;2;700\nНазвание;Остаток;Цена\nВинт;40;3';
  expect(parseAssetSheet(list)).toMatchObject({
    rows: [{ quantity: 300 }, { name: 'Шайба', quantity: 700 }, { name: 'Винт', quantity: 40 }],
    skipped: 1,
  });
});

// «1,200» may be 1200 or 1.2, and the rest of the column decides. «0,500» beside it shows a
// decimal comma, «1,234.5» shows a comma between thousands. Where nothing settles it, as next to a
// plain 3, the cell gives no row at all, which is why some results are shorter than their input.
test.each([
  [
    ['1,200;шт', '2,000;шт'],
    [1200, 2000],
  ],
  [
    ['1,200;кг', '0,500;кг'],
    [1.2, 0.5],
  ],
  [
    ['1,200;кг', '1,234.5;кг'],
    [1200, 1234.5],
  ],
  [
    ['1.200;кг', '2 000,5;кг'],
    [1200, 2000.5],
  ],
  [['1,200;кг', '3;кг'], [3]],
  [['2,000;шт', '5;шт'], [5]],
  [['1,250;га', '3;га'], [3]],
  [['1,200;шт', '0,500;кг'], [0.5]],
  [['1,200;шт', '1,200;кг'], [1200]],
])('a column shows how its numbers are written: %j', (cells, quantities) => {
  const lines = ['Название;Остаток;Ед', ...cells.map((cell, at) => `Товар ${at};${cell}`)];
  expect(parseAssetSheet(lines.join('\n')).rows.map(({ quantity }) => quantity)).toEqual(quantities);
});

test('where the heading names no stock, none of several numbers is taken for it', () => {
  expect(parseAssetSheet('Товар;Опт;Розница\nКисть;60;99').rows).toEqual([]);
  // The untitled column holds only «БУ» and «Кол.», no numbers, so the titles still decide, and
  // debit and credit are both ruled out.
  expect(parseAssetSheet('Номенклатура;;Дебет;Кредит\nТюль;БУ;12 000,00;3 000,00\n;Кол.;120;30').rows).toEqual([]);
  // «Кол-во в коробке» begins like a stock title, but the words about the box exclude it.
  expect(parseAssetSheet('Товар;Цена;Кол-во в коробке\nКисть;60;24').rows).toEqual([]);
  // Neither «Север» nor «Юг» is known as stock or excluded, so both stay possible. A line with two
  // numbers goes to the user, while «Валик» has just one and is accepted.
  const { rows, report } = parseAssetSheet('Товар;Север;Юг\nКисть;60;99\nВалик;7;');
  expect(rows).toMatchObject([{ name: 'Валик' }]);
  expect(report).toContain('«Кисть» (60 или 99)');
});

test('the user is told which quantities are not clear', () => {
  // One reason a line: an undecided comma, a date, a measure in kilograms where the unit column
  // counts sacks, and a sum of money. Only «Соль» is plain.
  const list = 'Товар;Остаток;Ед\nМука;1,200;кг\nЛак;12.05.2026;шт\nЦемент;15 кг;меш\nКлей;350 руб;шт\nСоль;3;кг';
  const { rows, report } = parseAssetSheet(list);
  expect(rows.map(({ name }) => name)).toEqual(['Соль']);
  // Unclear lines are part of the skipped 4, and each is quoted as it was written in the cell.
  expect(report).toBe(
    'Разобрала 1 позиций, пропустила 4. Не поняла количество: «Мука» (1,200), «Лак» (12.05.2026), «Цемент» (15 кг), «Клей» (350 руб). Эти позиции не записаны.',
  );
});
