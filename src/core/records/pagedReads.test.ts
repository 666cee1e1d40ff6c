/*
 * Checks that `fetchAllPages` halves a refused range until it is answered, and still returns every
 * row in order.
 */
import { expect, test } from 'vitest';
import { fetchAllPages } from './pagedReads.ts';

test('a list with very long texts arrives whole, in the portions that the server lets through', async () => {
  const all = Array.from({ length: 23 }, (_, id) => ({ id }));
  // Three rows at most: 0–9 and 0–4 are refused, 0–2 passes.
  const readPage = async (first: number, last: number) =>
    last - first >= 3
      ? { data: null, error: { message: 'Слишком много данных за один раз.', code: '54R00' } }
      : { data: all.slice(first, last + 1), error: null };
  expect(await fetchAllPages(readPage, 10)).toEqual(all);
});
