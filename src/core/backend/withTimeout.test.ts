/*
 * Runs the time limits against real timers of a few milliseconds: work that ends first keeps its
 * own result or error, and slower work gives way to the limit's error or to the fallback.
 */
import { expect, test } from 'vitest';
import { withFallbackTimeout, withTimeout } from './withTimeout.ts';

const after = (ms: number, end: (resolve: (value: string) => void, fail: (error: Error) => void) => void) =>
  new Promise<string>((resolve, fail) => setTimeout(() => end(resolve, fail), ms));

test('Work in time gives its own end, late work the time limit and nothing afterwards', async () => {
  expect(
    await withTimeout(
      after(1, (resolve) => resolve('done')),
      50,
    ),
  ).toBe('done');
  await expect(
    withTimeout(
      after(1, (_, fail) => fail(new Error('own'))),
      50,
    ),
  ).rejects.toThrow('own');
  const late = after(20, (_, fail) => fail(new Error('nobody hears this')));
  await expect(withTimeout(late, 1, 'Слишком долго')).rejects.toThrow('Слишком долго');
  // Waits until the late failure has happened, so that an unhandled rejection would still fall
  // within the test.
  await late.catch(() => undefined);
  expect(
    await withFallbackTimeout(
      after(20, (resolve) => resolve('late')),
      1,
      'fallback',
    ),
  ).toBe('fallback');
});
