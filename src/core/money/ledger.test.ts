/*
 * Checks which account the bare word «кассе» picks: a name beginning with «Касса» goes before
 * «Основная», that before «Наличные», and two of the same rank give none.
 */
import { expect, test } from 'vitest';
import { tillMeant } from './ledger.ts';

test.each([
  ['Наличные, Сбер', 'Наличные'],
  ['Сбер, Основная, Наличные', 'Основная'],
  ['Основная, Касса кафе', 'Касса кафе'],
  ['Касса кафе, Касса бара, Наличные', undefined],
  ['Сбер, Наличные в сейфе', undefined],
])('beside the accounts «%s» the till is «%s»', (names, till) => {
  const accounts = names.split(', ').map((name) => ({ name }));
  expect(tillMeant('кассе', accounts)?.name).toBe(till);
});
