/*
 * Feeds files built in memory to the text readers and compares the exact text that comes out. The
 * first half covers plain text and web pages, where the encoding and the real content must be
 * found from the bytes; the second covers workbooks, with their number formats, merged cells and
 * limits. Input that can't be read ends in an empty text, null or a rejection, depending on the
 * function called.
 */
import { utils, write } from '@e965/xlsx';
import JSZip from 'jszip';
import { expect, test } from 'vitest';
import { extractFileText, readFileText } from './extractFileText.ts';
import { htmlToPlainText } from './htmlToPlainText.ts';
import { extractSpreadsheetText } from './spreadsheetText.ts';

// The readers that need a browser's workers are tried in e2e/documents.test.ts.

const CEMENT_IN_1251 = new Uint8Array([0xd6, 0xe5, 0xec, 0xe5, 0xed, 0xf2, 0x3b, 0x35]);
/**
 * Both arrays must read as «Цемент;5» though only their last two bytes agree, so the code page has
 * to be told from the bytes themselves.
 */
const CEMENT_OF_DOS = new Uint8Array([0x96, 0xa5, 0xac, 0xa5, 0xad, 0xe2, 0x3b, 0x35]);

// The extension outranks the type, so a `.png` called `text/plain` gives nothing. Texts stop at
// 16,000 UTF-16 units: the thumb takes two units after 15,999 letters, and is dropped whole rather
// than cut in half. A character number above 1,114,111, the end of Unicode, stays as it was
// written.
test.each([
  ['смета.csv', '', 'Кабель;5', 'Кабель;5'],
  ['из 1С.csv', 'text/csv', CEMENT_IN_1251, 'Цемент;5'],
  ['из Excel.txt', 'text/plain', new Uint8Array(Buffer.from('\uFEFFЦемент\t5', 'utf16le')), 'Цемент\t5'],
  ['без метки.csv', '', new Uint8Array(Buffer.from('Цемент;5', 'utf16le')), 'Цемент;5'],
  ['с рамкой.txt', '', new Uint8Array(Buffer.from('── Смета ──', 'utf16le')), '── Смета ──'],
  ['из банка.txt', 'text/plain', CEMENT_OF_DOS, 'Цемент;5'],
  ['с битым байтом.csv', '', new Uint8Array([...Buffer.from('Цемент;5;'), 0xff]), 'Цемент;5;\uFFFD'],
  ['письмо', 'text/plain', 'Привет\0', 'Привет'],
  ['фото.png', 'text/plain', 'bytes', ''],
  ['constructor', '', 'bytes', ''],
  [
    'страница.doc',
    '',
    '<html><style>p{}</style><p>Акт&nbsp;№ 1</p><p>a &amp;lt; b<br/>конец',
    'Акт № 1\n a < b\nконец',
  ],
  ['старая страница.doc', '', '<HTML><BODY><P>Акт № 1</P></BODY></HTML>', 'Акт № 1'],
  [
    'знаки.doc',
    '',
    '<html><p>&laquo;Дюйм&raquo; &quot;A&quot; &#8470;&#160;7&#x2014;&#9999999; &copy;',
    '«Дюйм» "A" № 7—&#9999999; &copy;',
  ],
  ['двоичный.doc', '', new Uint8Array([0xd0, 0xcf, 0x11, 0xe0]), ''],
  ['длинный.txt', '', `${'я'.repeat(15_999)}👍`, 'я'.repeat(15_999)],
  ['ещё длиннее.txt', '', `1${'я'.repeat(50_000)}`, `1${'я'.repeat(15_999)}`],
])('%s', async (name, type, content, text) =>
  expect(await extractFileText(new File([content], name, { type }))).toBe(text),
);

test.each([
  ['архив.doc', null],
  ['видео.mp4', ''],
])('a huge %s counts as unread only if files of its kind are read', async (name, text) =>
  expect(await readFileText(new File([new Uint8Array(41 * 1024 * 1024)], name))).toBe(text),
);

// Nothing is compared here. A reader that searched the rest of the text again for each of the
// 500,000 pieces would run into the test's time limit.
test('markup that never closes is read in one pass', () => {
  for (const piece of ['<script ', '<', ' ', '<br ']) htmlToPlainText(piece.repeat(500_000));
});

/**
 * The sheets follow the order of the object's keys, on which the expected texts below rely.
 */
function workbook(sheets: Record<string, unknown[][]>, bookType: 'xlsx' | 'xls' = 'xlsx'): Uint8Array<ArrayBuffer> {
  const book = utils.book_new();
  for (const [name, rows] of Object.entries(sheets)) utils.book_append_sheet(book, utils.aoa_to_sheet(rows), name);
  return new Uint8Array(write(book, { type: 'array', bookType }));
}

// Sheet headings appear only when more than one sheet has content. A text cell that looks like a
// number is quoted, which keeps "1.200" apart from the number 1.2. The leading zeros of 007
// survive even when the file is plain text.
test.each([
  ['one sheet', workbook({ Смета: [['Цемент, М500', 14.5]] }), '"Цемент, М500",14.5'],
  ['a text that looks like a number', workbook({ Смета: [['Болт; М8', '1.200', 1.2]] }), '"Болт; М8","1.200",1.2'],
  ['a blank sheet among others', workbook({ А: [[1]], Б: [], В: [['два']] }, 'xls'), 'Лист «А»\n1\n\nЛист «В»\nдва'],
  ['a cell that looks like a web page', workbook({ А: [['<table>']] }, 'xls'), '<table>'],
  ['a saved web page', '<table><tr><td>Цемент</td><td>14</td></tr></table>', 'Цемент 14'],
  ['an old web page', '<TABLE><TR><TD>Цемент<TD>14</TABLE>', 'Цемент 14'],
  ['text under the name of a workbook', 'Цемент\t007\nПесок\t2', 'Цемент,007\nПесок,2'],
])('a workbook with %s', async (_, content, text) =>
  expect(await extractSpreadsheetText(new Blob([content]))).toBe(text),
);

// Rounding and grouping are ignored: 2.5 under the format `0` would show as 3, yet 2.5 is read.
// What the format adds to the meaning is kept: percent, leading zeros, dates and units.
test('a number is read as it is, not as its cell shows it', async () => {
  const cells = [
    [1200, '#,##0'],
    [2.5, '0'],
    [0.1 + 0.2, 'General'],
    [0.15, '0%'],
    [7, '000'],
    [46_000, 'dd.mm.yyyy'],
    [1234.5, '#,##0.00\\ "м2"'],
    [15, '0" кг"'],
  ].map(([v, z]) => ({ t: 'n', v, z }));
  const text = await extractSpreadsheetText(new Blob([workbook({ Цены: [cells] })]));
  expect(text).toBe('1200,2.5,0.3,15%,007,09.12.2025,1234.5 м2,15 кг');
});

test.each(['xlsx', 'xls'] as const)('a merged cell of an %s file holds for all its rows', async (bookType) => {
  const sheet = utils.aoa_to_sheet([
    ['Остатки мастерской'],
    [],
    ['Полка', 'Товар', 'Остаток'],
    ['Подвал', 'Лак', 5],
    [null, 'Кисть', 7],
    [7, 'Валик', 2],
    [null, 'Ведро', 3],
    [null, 'Шпатель', 4],
  ]);
  // The title's merge covers three columns and two rows but is written once. The shelves in A4:A5
  // and A6:A7 are repeated on each row, while A8 lies outside any merge and so stays empty.
  sheet['!merges'] = ['A1:C2', 'A4:A5', 'A6:A7'].map(utils.decode_range);
  const book = utils.book_new();
  utils.book_append_sheet(book, sheet, 'Склад');
  const text = await extractSpreadsheetText(new Blob([write(book, { type: 'array', bookType })]));
  expect(text.split('\n')).toEqual([
    'Остатки мастерской',
    'Полка,Товар,Остаток',
    'Подвал,Лак,5',
    'Подвал,Кисть,7',
    '7,Валик,2',
    '7,Ведро,3',
    ',Шпатель,4',
  ]);
});

test('random bytes are not taken for a sheet', () =>
  expect(extractSpreadsheetText(new Blob([new Uint8Array([7, 200, 3, 99, 1])]))).rejects.toThrow('no workbook'));

test('only the first six sheets are read', async () => {
  // Seven sheets go in, and the last one, «ж», must be missing from the answer.
  const sheets = Object.fromEntries([...'абвгдеж'].map((name) => [name, [[1]]]));
  expect((await extractSpreadsheetText(new Blob([workbook(sheets)]))).match(/«.»/g)?.join('')).toBe(
    '«а»«б»«в»«г»«д»«е»',
  );
});

test('an archive that unpacks to far more than it says is not opened', async () => {
  const archive = new JSZip().file('xl/workbook.xml', new Uint8Array(160 * 1024 * 1024));
  const bytes = await archive.generateAsync({
    type: 'uint8array',
    compression: 'DEFLATE',
    compressionOptions: { level: 1 },
  });
  // `PK\x01\x02` opens a record of the ZIP central directory, and the four bytes at offset 24 hold
  // the unpacked size, lowest byte first. Writing 1000 there makes the archive understate itself,
  // so the stated sizes can't be relied on.
  new DataView(bytes.buffer).setUint32(Buffer.from(bytes).indexOf('PK\x01\x02') + 24, 1000, true);
  await expect(extractSpreadsheetText(new Blob([bytes as BlobPart]))).rejects.toThrow('unpacks to more');
});
