import { chromium, type Page } from 'playwright-core';
import { createServer } from 'vite';
import { findBrowser } from '../../../e2e/findBrowser.ts';

/** A page in a real browser from which modules of the application can be imported as they stand in the sources. */
export async function openBenchPage(markup = '<!doctype html>'): Promise<{ page: Page; close(): Promise<void> }> {
  const vite = await createServer({
    appType: 'custom',
    logLevel: 'error',
    server: { port: 0, host: '127.0.0.1', hmr: false, watch: null },
    cacheDir: '.cache/bench',
  });
  vite.middlewares.use((request, response, next) =>
    request.url === '/' ? response.setHeader('Content-Type', 'text/html').end(markup) : next(),
  );
  await vite.listen();
  const address = vite.httpServer?.address();
  const browser = await chromium.launch({ executablePath: findBrowser() });
  const page = await browser.newPage();
  await page.goto(`http://127.0.0.1:${typeof address === 'object' ? address?.port : ''}/`);
  return {
    page,
    close: async () => {
      await browser.close();
      await vite.close();
    },
  };
}
