/*
 * Checks how columns share the room of a table: words and figures stay whole, letters shrink when
 * they must, and tables under the same headers get equal widths. A letter is 6 wide throughout, so
 * a need is the length of a word times 6.
 */
import { expect, test } from 'vitest';
import { fitColumns, fitTables } from './columnWidths.ts';

const tableOf = (...texts: string[]) => ({
  kind: 'table' as const,
  rows: [texts.map((text) => ({ text, colSpan: 1, rowSpan: 1, header: false, numeric: false }))],
  columns: texts.length,
  headerRows: 0,
  signature: false,
});

test('a long text gives way to the words and figures beside it', () => {
  // By weight alone the figure would get about 72 of the 400, but its 15 characters need 90; the
  // long text gives up the difference.
  const table = tableOf('Дрель ударная с набором свёрл по бетону и металлу', 'Ответственный', '−1 234 567,50 ₽');
  const { widths, scale } = fitColumns(table, 400, 6);
  expect(widths[1]).toBeGreaterThanOrEqual(13 * 6);
  expect(widths[2]).toBeGreaterThanOrEqual(15 * 6);
  expect(widths[0] + widths[1] + widths[2]).toBeCloseTo(400);
  expect(scale).toBe(1);
});

test('a table too wide for its words gets smaller letters', () => {
  const { widths, scale } = fitColumns(tableOf(...Array(10).fill('Ответственный')), 600, 6);
  // Ten words of 13 letters need 780, so the scale is 600 / 780, about 0.77, and each column gets
  // 78 × 0.77 = 60.
  expect(scale).toBeCloseTo(600 / (10 * 13 * 6));
  expect(widths[0]).toBeCloseTo(60);
});

test('the tables of all sections line up', () => {
  const section = (item: string) => {
    const [headers, row] = [tableOf('Наименование', 'Кол-во'), tableOf(item, '2')];
    return { ...headers, headerRows: 1, rows: [...headers.rows, ...row.rows] };
  };
  // The third table has no header row, so it forms a group of its own.
  const [short, long, other] = [section('Клей'), section('Клей плиточный усиленный морозостойкий'), tableOf('a', 'b')];
  const fits = fitTables([short, long, other], () => 400, 6);
  expect(fits.get(short)).toEqual(fits.get(long));
  expect(fits.get(short)).not.toEqual(fits.get(other));
  expect(fits.get(short)!.widths[1]).toBeGreaterThanOrEqual('Кол-во'.length * 6);
});
