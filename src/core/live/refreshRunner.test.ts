/*
 * Checks the runner with refreshes that the test ends by hand, and the two pure helpers with plain
 * values. No timers or server are involved.
 */
import { expect, test, vi } from 'vitest';
import { createRefreshRunner, pollingPeriod, tableSignature } from './refreshRunner.ts';

test('Ten changes during one refresh lead to exactly one more', async () => {
  let finish = () => {};
  const refresh = vi.fn(
    () =>
      new Promise<void>((resolve) => {
        // Holds the end of the newest refresh only; the second run replaces it.
        finish = resolve;
      }),
  );
  const run = createRefreshRunner(refresh, () => true);
  const first = run();
  // The first run is still going, so these calls only set a flag and return at once.
  for (let change = 0; change < 10; change++) void run();
  finish();
  // The second refresh starts a little after `finish()`, and only then does `finish` belong to it.
  await vi.waitFor(() => expect(refresh).toHaveBeenCalledTimes(2));
  finish();
  // The extra run happens inside the first call, whose promise therefore settles after both.
  await first;
  expect(refresh).toHaveBeenCalledTimes(2);
});

test('A failed refresh does not end the refreshing, a hidden page does not begin one', async () => {
  const refresh = vi.fn().mockRejectedValueOnce(new Error('no network'));
  let visible = true;
  const run = createRefreshRunner(refresh, () => visible);
  // Would throw here if the runner passed the rejection on.
  await run();
  await run();
  visible = false;
  await run();
  expect(refresh).toHaveBeenCalledTimes(2);
});

// 8000 is raised to the floor of 15,000, or 30,000 on a slow or saving connection; 60,000 is above
// both and stays. Below 250 there is no polling.
test.each([
  [8000, undefined, 15_000],
  [8000, { effectiveType: '3g' }, 30_000],
  [20_000, { saveData: true }, 30_000],
  [60_000, undefined, 60_000],
  [0, undefined, null],
  [100, undefined, null],
])('A view that asks for %d ms on %j polls every %d ms', (asked, connection, period) =>
  expect(pollingPeriod(asked, connection)).toBe(period),
);

test('The order of the tables makes no other subscription, a filter does', () => {
  const tasks = { table: 'tasks', filter: 'workspace_id=eq.1' };
  const comments = { table: 'comments' };
  // A missing event counts as `*`, so these two lists are equal.
  expect(tableSignature([tasks, comments])).toBe(tableSignature([{ ...comments, event: '*' }, tasks]));
  expect(tableSignature([tasks])).not.toBe(tableSignature([{ table: 'tasks' }]));
});
