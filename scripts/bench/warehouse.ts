import { execSync } from 'node:child_process';
import { chromium } from 'playwright-core';
import { createServer } from 'vite';
import type { HoldTime } from './pages/warehouse.ts';

/** How long a large warehouse holds the page in a browser: when it is stored, opened, and moved without a network. */
const ITEMS = 20_000;
const MOVEMENTS = 100_000;
const LONGEST_HOLD_MS = 100;

const PAGE = `<!doctype html><title>Warehouse</title><script>
  localStorage.setItem('sb-bench-auth-token', JSON.stringify({ access_token: 'x', user: { id: 'u' } }));
</script>`;

export async function measureWarehouse(): Promise<boolean> {
  const vite = await createServer({
    appType: 'custom',
    logLevel: 'error',
    server: { port: 0, host: '127.0.0.1', hmr: false, watch: null },
    cacheDir: '.cache/bench',
  });
  vite.middlewares.use((request, response, next) =>
    request.url === '/' ? response.setHeader('Content-Type', 'text/html').end(PAGE) : next(),
  );
  await vite.listen();
  const address = vite.httpServer?.address();
  const port = typeof address === 'object' ? address?.port : undefined;
  const browser = await chromium.launch({ executablePath: execSync('which chromium').toString().trim() });
  try {
    const page = await browser.newPage();
    await page.goto(`http://127.0.0.1:${port}/`);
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
    await browser.close();
    await vite.close();
  }
}
