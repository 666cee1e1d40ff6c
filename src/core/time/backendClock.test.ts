// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { followBackendClock } from './backendClock.ts';
import { currentTime } from './currentTime.ts';

const MINUTE = 60_000;
let realTime: number;
beforeEach(() => {
  realTime = Date.parse('2026-03-05T09:00:00.400Z');
  vi.useFakeTimers({ toFake: ['Date'] });
});
afterEach(() => void vi.useRealTimers());

/** A request that takes 300 ms, on a device whose clock is wrong by that much. */
function ask(wrong: number): void {
  vi.setSystemTime(realTime + wrong);
  const askedAt = Date.now();
  // `toUTCString` drops the milliseconds: sent at 09:00:00.600, the header says 09:00:00. The lead
  // can therefore be told only to within a range.
  const answer = new Response('', { headers: { Date: new Date(realTime + 200).toUTCString() } });
  realTime += 300;
  vi.setSystemTime(realTime + wrong);
  followBackendClock(answer, askedAt);
}

test('Moments follow the clock of the backend, however the device sets its own', () => {
  const told: number[] = [];
  for (const wrong of [0, 90 * MINUTE, 90 * MINUTE, -10 * MINUTE, 0]) {
    ask(wrong);
    told.push(currentTime().getTime());
    expect(Math.abs(told.at(-1)! - realTime)).toBeLessThan(1500);
  }
});

test('What is made one after the other keeps its order while answers come late', () => {
  ask(90 * MINUTE);
  const before = currentTime();
  // This answer alone would give a lead 300 ms greater, 350 instead of 50 beyond the 90 minutes,
  // and both moments would come out equal. The known lead still fits within the tolerance, so it
  // stays.
  ask(90 * MINUTE);
  expect(currentTime().getTime() - before.getTime()).toBe(300);
});

test('A page that starts without a network knows how wrong the clock was', async () => {
  ask(-72 * 60 * MINUTE);
  vi.resetModules();
  // Loading the module anew reads the stored lead. `currentTime` must come from the same fresh set
  // of modules, since the one imported above keeps its own lead.
  await import('./backendClock.ts');
  const page = await import('./currentTime.ts');
  expect(Math.abs(page.currentTime().getTime() - realTime)).toBeLessThan(1500);
});
