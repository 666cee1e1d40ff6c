/*
 * Checks the limits of the sample till: spending stops the cash at zero, and a transfer moves no
 * more than is left.
 */
import { expect, test } from 'vitest';
import { FIRST_FIGURES, spend, transfer } from './cashFigures.ts';

/**
 * `Array.from` fills the array with undefined, which `reduce` still visits; `spend` ignores the
 * extra arguments. A count of 0 returns FIRST_FIGURES.
 */
const afterPayments = (count: number) => Array.from({ length: count }).reduce(spend, FIRST_FIGURES);

test('The till never goes below zero, though the expense counts in full', () => {
  // 94,240 − 21 × 4,500 would be −260, so cash is 0, while expense is 97,800 + 94,500 = 192,300.
  expect(afterPayments(21)).toMatchObject({ cash: 0, expense: 192_300 });
});

// The rows cover a full transfer of 5,000, a partial one of the remaining 4,240, and none from an
// empty till.
test.each([
  [0, { cash: 89_240, account: 158_760 }],
  [20, { cash: 0, account: 158_000 }],
  [21, { cash: 0, account: 153_760 }],
])('After %i payments a transfer moves no more than the till holds', (count, expected) => {
  expect(transfer(afterPayments(count))).toMatchObject(expected);
});
