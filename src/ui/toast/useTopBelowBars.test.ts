/*
 * Checks how far down notices start: a header that ends at 48 gives 56, and a sheet from 69 to 129
 * pushes that to 137.
 */
import { expect, test } from 'vitest';
import { topBelowBars } from './useTopBelowBars.ts';

test.each([
  ['a page without bars', [], 0],
  ['the header', [[0, 48]], 56],
  [
    'the header under a tall sheet',
    [
      [69, 129],
      [0, 48],
    ],
    137,
  ],
  [
    'the header over a low sheet',
    [
      [0, 48],
      [405, 465],
    ],
    56,
  ],
])('below %s', (_, bars, top) => {
  expect(topBelowBars(bars.map(([top = 0, bottom = 0]) => ({ top, bottom })))).toBe(top);
});
