/*
 * Checks the computed spring positions and the CSS text made from them.
 */
import { expect, test } from 'vitest';
import { SPRING_PRESS, springPositions } from './springs.ts';

test('a spring ends at its goal, a weakly damped one after passing it', () => {
  // Critical damping here is 2·√300 ≈ 34.6, so 40 cannot overshoot; the next spring's 16 is far
  // below its 34.9.
  const calm = springPositions({ stiffness: 300, damping: 40 });
  const lively = springPositions({ stiffness: 380, damping: 16, mass: 0.8 });
  expect(calm.at(-1)).toBe(1);
  expect(lively.at(-1)).toBe(1);
  expect(Math.max(...calm)).toBeLessThanOrEqual(1);
  expect(Math.max(...lively)).toBeGreaterThan(1.05);
});

test('is written as browsers read it', () => {
  expect(SPRING_PRESS).toMatch(/^\d+ms linear\(0, [\d., ]+ 1\)$/);
});
