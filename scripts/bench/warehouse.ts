import { openBenchPage } from './pages/openPage.ts';
import type { HoldTime } from './pages/warehouse.ts';

/** How long a large warehouse holds the page in a browser: when it is stored, opened, and moved without a network. */
const ITEMS = 20_000;
const MOVEMENTS = 100_000;
const LONGEST_HOLD_MS = 100;

const PAGE = `<!doctype html><title>Warehouse</title><script>
  localStorage.setItem('sb-bench-auth-token', JSON.stringify({ access_token: 'x', user: { id: 'u' } }));
</script>`;

export async function measureWarehouse(): Promise<boolean> {
  const { page, close } = await openBenchPage(PAGE);
  try {
    // The first load bundles the libraries, which may reload the page.
    await page.waitForTimeout(500);
    const measured = await page.evaluate(async (size) => (await import(size.module)).holdTimes(size), {
      module: '/scripts/bench/pages/warehouse.ts',
      items: ITEMS,
      movements: MOVEMENTS,
    });
    console.table(measured);
    return Object.values<HoldTime>(measured).every((time) => time['longest hold, ms'] <= LONGEST_HOLD_MS);
  } finally {
    await close();
  }
}
