/*
 * Checks the CSV path in both directions: parsing, automatic column mapping and validation of
 * foreign files, and the round trip of text that buildCsvText has written. Fixed tables cover
 * accepted and refused input, and a fast-check property covers awkward characters.
 */
import fc from 'fast-check';
import { expect, test } from 'vitest';
import { autoMapExchangeColumns, type ExchangeEntity } from './csvFields.ts';
import { parseExchangeCsv, readExchangeFile } from './csvReader.ts';
import { validateExchangeRows } from './csvValidate.ts';
import { buildCsvText } from './csvWriter.ts';

/**
 * Joins the three reading steps but skips the File step with its extension and encoding checks.
 * Columns are mapped automatically, so the headings in the samples must be known aliases.
 */
function read(text: string, entity: ExchangeEntity = 'assets') {
  const file = parseExchangeCsv(text);
  return validateExchangeRows(file, autoMapExchangeColumns(file.headers, entity), entity);
}

/**
 * A blank line follows each record, so many(500) also proves that blank lines do not count towards
 * the limit.
 */
const many = (count: number) => `id;name\n${Array.from({ length: count }, (_, at) => `${at};Болт\n\n`).join('')}`;

// The cases fix several conversions: "1,5" becomes 1.5, a date alone becomes 18:00 at +03:00, and
// an unmapped column is ignored. The apostrophe in '=1+1 stays because that file has no service
// column.
test.each([
  ['Код;Номенклатура;Остаток\r\n1;Цемент;1,5', 'assets', { external_id: '1', name: 'Цемент', quantity: 1.5 }],
  ['id,name,"a;b;c"\n1,"Труба 1/2""\nстальная",x', 'assets', { external_id: '1', name: 'Труба 1/2"\nстальная' }],
  ["id\tname\n1\t'=1+1", 'assets', { external_id: '1', name: "'=1+1" }],
  [
    'ID;Название;Статус;Приоритет;Срок\n7;Стяжка;В РАБОТЕ;2;2026-03-05',
    'tasks',
    {
      external_id: '7',
      title: 'Стяжка',
      status: 'in_progress',
      priority: 'high',
      due_date: '2026-03-05T18:00:00+03:00',
    },
  ],
] as const)('%j is read', (text, entity, row) => expect(read(text, entity)).toEqual([row]));

test.each([
  ['id;name\n1;Труба 1/2"', 'Некорректные кавычки'],
  ['id;name\n1;"Труба" ', 'Некорректные кавычки'],
  ['id;name\n1;"Труба', 'не закрыты кавычки'],
  ['id;ID\n1;2', 'разными названиями колонок'],
  ['id;name\n ; ', 'В файле нет записей.'],
  ['id;name\n1;2;3', 'Число колонок'],
  ['id;Название;Наименование\n1;а;б', 'Сопоставьте внешний ID и название.'],
  ['id;name\n1;а\n\n2;б\n1;в', 'Строка 4: внешний ID повторяется.'],
  ['id;name\n1; ', 'Строка 2: ID и название обязательны.'],
  ['id;name;quantity\n1;а;1e3', 'Строка 2: остаток должен быть'],
  ['id;name;quantity\n1;а;1000000000001', 'слишком большой остаток.'],
  ['id;title;status\n1;а;', 'Строка 2: неизвестное значение поля «Статус».'],
  ['id;title;срок\n1;а;2026-03-05T10:00:00', 'срок нужен в формате'],
  ['id;title;срок\n1;а;2026-02-29', 'несуществующая дата.'],
])('%j is refused', (text, message) => {
  // Samples with a title column are read as tasks and the rest as assets.
  expect(() => read(text, text.includes('title') ? 'tasks' : 'assets')).toThrow(message);
});

test('500 records are read, 501 and a Windows code page are not', async () => {
  expect(read(many(500))).toHaveLength(500);
  expect(() => read(many(501))).toThrow('до 500 записей');
  // The bytes after the text are not valid UTF-8, as 0xe5 cannot continue a sequence begun by
  // 0xd6. The upper-case extension is accepted, so the refusal comes from the decoder.
  const cement = new File(['id;name\n1;', Uint8Array.of(0xd6, 0xe5, 0xec, 0xe5, 0xed, 0xf2)], 'ОСТАТКИ.CSV');
  await expect(readExchangeFile(cement)).rejects.toThrow('Сохраните файл в кодировке UTF-8');
});

test('what is written holds no formula and reads back the same', () => {
  // Mixes formula starters, quotes, separators and line breaks. The closing я keeps a value from
  // being blank, and leading spaces are removed, so the exact round trip is claimed for such
  // values only.
  const text = fc
    .string({ unit: fc.constantFrom(...'=+-@\'";,\t\r\n я1') })
    .map((start) => `${start.replace(/^ +/, '')}я`);
  // Gives quantities with up to six decimal places.
  const quantity = fc.nat().map((millionths) => millionths / 1e6);
  fc.assert(
    fc.property(fc.record({ external_id: text, name: text, description: text, unit: text, quantity }), (row) => {
      const written = buildCsvText([row], 'assets');
      // Looks at the raw cells before validation: none may begin with a formula sign, even after
      // whitespace, nor with a tab or line break.
      for (const cell of parseExchangeCsv(written).records[0]) expect(cell).not.toMatch(/^(\s*[=+@-]|[\t\r\n])/);
      expect(read(written)).toEqual([row]);
    }),
  );
});

test('what we have written reads back however long it is; from others a name has up to 500 characters', () => {
  const row = { external_id: '1', name: 'Я'.repeat(2000), description: 'Ю'.repeat(50_000), unit: 'шт', quantity: 1 };
  const written = buildCsvText([row], 'assets');
  expect(read(written)).toEqual([row]);
  // Cuts the final "1" of the service column. The row then no longer counts as ours, and the
  // length limit for foreign files applies to the same data.
  expect(() => read(written.replace(/1\r\n$/, ''))).toThrow('Строка 2: слишком длинное значение.');
});

test('a description of blank lines comes back empty', () => {
  const row = { external_id: '1', name: 'Цемент', unit: 'мешок', quantity: 1 };
  // The one loss in the round trip pinned here: '\n\n' returns as ''.
  expect(read(buildCsvText([{ ...row, description: '\n\n' }], 'assets'))).toEqual([{ ...row, description: '' }]);
});
