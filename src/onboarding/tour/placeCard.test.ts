/*
 * Checks placeCard with plain numbers and no DOM, one row for each way a place is found.
 */
import { expect, test } from 'vitest';
import { placeCard, type Rect, type Side } from './placeCard.ts';

const CARD = { width: 336, height: 240 };
const PHONE = { width: 360, height: 640, topBand: 56 };
const PHONE_ON_ITS_SIDE = { width: 844, height: 390, topBand: 56 };
/**
 * Nearly as wide as the phone, so a centred card lands at left 16 + (328 - 336) / 2 = 12.
 */
const row = (top: number, height: number): Rect => ({ top, height, left: 16, width: 328 });

// In the low, wide case, below is clamped to 138 and above to 56, and both overlap the target.
// Right is free: top 60 + (300 - 240) / 2 = 90, left 16 + 328 + 12 = 356.
test.each<[string, Rect | null, Side, typeof PHONE, number, number]>([
  ['above its target, by its real height', row(400, 60), 'top', PHONE, 148, 12],
  ['below a target right under the header', row(110, 200), 'top', PHONE, 322, 12],
  ['above a target at the very bottom', row(560, 60), 'bottom', PHONE, 308, 12],
  ['at the side on a low, wide screen', row(60, 300), 'bottom', PHONE_ON_ITS_SIDE, 90, 356],
  ['on the screen even where there is no room for both', row(60, 560), 'top', PHONE, 388, 12],
  ['in the middle without a target', null, 'top', PHONE, 200, 12],
])('The card stands %s', (_, target, side, screen, top, left) => {
  expect(placeCard(target, side, CARD, screen)).toEqual({ top, left });
});
