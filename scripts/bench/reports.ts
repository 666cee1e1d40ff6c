import { openBenchPage } from './pages/openPage.ts';
import type { WrittenStatement } from './pages/reports.ts';

const MOVEMENTS = 20_000;
const LONGEST_HOLD_MS = 100;

/** A statement over a whole season is built and written while the page goes on answering. */
export async function measureReports(): Promise<boolean> {
  const { page, close } = await openBenchPage();
  const write = (movements: number): Promise<WrittenStatement> =>
    page.evaluate(async ({ module, movements }) => (await import(module)).writeStatement(2000, movements), {
      module: '/scripts/bench/pages/reports.ts',
      movements,
    });
  try {
    // The first one loads the libraries.
    await write(10).catch(() => page.waitForTimeout(2000));
    await write(10);
    const { seconds, kilobytes, longestHold } = await write(MOVEMENTS);
    console.log(`${MOVEMENTS} movements as XLSX: ${seconds.toFixed(1)} s, ${kilobytes} kB`);
    console.log(`longest hold of the page: ${Math.round(longestHold)} ms (at most ${LONGEST_HOLD_MS})`);
    return longestHold <= LONGEST_HOLD_MS;
  } finally {
    await close();
  }
}
