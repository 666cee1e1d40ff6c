/*
 * Checks how a finger's path becomes an axis, and how its distance picks a neighbour in the dock.
 */
import { expect, test } from 'vitest';
import { neighbourDockSlot } from '../dock/dockOrder.ts';
import { swipeAxis, swipeDirection } from './swipe.ts';

// For 13 by 12 the bar is 1.15 × 12 = 13.8, so it is vertical.
test.each([
  [11, 11, null],
  [13, 0, 'horizontal'],
  [13, 12, 'vertical'],
  [-20, 12, 'horizontal'],
  [3, 40, 'vertical'],
])('a finger that went %i sideways and %i down moves: %s', (dx, dy, axis) => {
  expect(swipeAxis(dx, dy)).toBe(axis);
});

// -50 falls short of 56 and gives null.
test.each([
  ['chat', -60, 'work'],
  ['chat', 60, 'direct_chat'],
  ['chat', -50, null],
  ['team_chat', -60, 'chat'],
  ['direct_chat', 60, null],
  ['resources', -60, 'profile'],
  ['learning', -60, null],
] as const)('from %s a swipe by %i leads to %s', (view, dx, slot) => {
  const direction = swipeDirection(dx);
  expect(direction && neighbourDockSlot(view, direction)).toBe(slot);
});
