/*
 * Checks the placement on a phone 390 wide and 844 high, with anchors 100 by 44.
 */
import { expect, test } from 'vitest';
import { popoverPlace } from './popoverPlace.ts';

const PHONE = { width: 390, height: 844 };
const anchorAt = (left: number, top: number) =>
  ({ left, top, width: 100, bottom: top + 44 }) as Parameters<typeof popoverPlace>[0];

test.each([
  ['under its anchor', anchorAt(16, 100), { left: 16, top: 150 }],
  ['above an anchor near the bottom', anchorAt(16, 780), { left: 16, top: 780 - 300 - 6 }],
  ['8 pixels from the right edge', anchorAt(280, 100), { left: 390 - 256 - 8, top: 150 }],
])('hangs %s', (_, anchor, place) => {
  expect(popoverPlace(anchor, 300, 256, PHONE)).toEqual({ ...place, width: 256 });
});

// The anchor ends at 104, which leaves 390 - 104 - 12 = 274 below and 60 above. The lower limit of
// 82 then wins over 104 + 6 = 110.
test('covers its anchor where there is room neither below nor above', () => {
  expect(popoverPlace(anchorAt(16, 60), 300, 256, { width: 844, height: 390 }).top).toBe(390 - 300 - 8);
});
