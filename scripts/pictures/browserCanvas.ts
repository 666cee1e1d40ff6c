/*
 * Draws HTML into PNG buffers with one Chromium that is launched once. The style sheet, with two
 * typefaces as data URLs and the theme's tokens, is also built once and goes into the page of each
 * drawing; openPage hands out a page without it. Whoever opens the canvas has to close it, or the
 * browser keeps running.
 */
import { readFile } from 'node:fs/promises';
import { type Browser, chromium, type Page } from 'playwright-core';
import { findBrowser } from '../../e2e/findBrowser.ts';

interface Drawing {
  /** What stands in the body of the page. */
  html: string;
  width: number;
  height: number;
}

export interface BrowserCanvas {
  /** A PNG of the drawing, transparent where nothing is drawn. */
  draw: (drawing: Drawing) => Promise<Buffer>;
  /** An empty page for what one picture cannot hold. */
  openPage: () => Promise<Page>;
  close: () => Promise<void>;
}

/** Pictures are drawn by a browser, in the application's own typefaces and colours. */
export async function openBrowserCanvas(): Promise<BrowserCanvas> {
  const browser: Browser = await chromium.launch({ executablePath: findBrowser(), args: ['--no-sandbox'] });
  const styles = `<style>${await typeface('onest')}${await typeface('unbounded')}${await tokens()}
    * { box-sizing: border-box; margin: 0 } body { font-family: var(--font-text) }</style>`;

  return {
    async draw({ html, width, height }) {
      // The screenshot covers just the viewport, so this sets the size of the PNG.
      const page = await browser.newPage({ viewport: { width, height } });
      await page.setContent(`<!doctype html>${styles}<body>${html}`);
      // A screenshot taken before the typefaces have loaded would show the text in a fallback
      // face.
      await page.evaluate(() => document.fonts.ready);
      // Otherwise the browser lays white behind the page, and rounded corners lose their
      // transparency.
      const picture = await page.screenshot({ omitBackground: true });
      await page.close();
      return picture;
    },
    openPage: () => browser.newPage(),
    close: () => browser.close(),
  };
}

async function typeface(name: 'onest' | 'unbounded'): Promise<string> {
  const folder = new URL(`../../node_modules/@fontsource-variable/${name}/files/`, import.meta.url);
  const faces = ['latin', 'cyrillic'].map(async (script) => {
    const file = await readFile(new URL(`${name}-${script}-wght-normal.woff2`, folder), 'base64');
    // Both files carry one family name, and the range picks between them: "D" (U+0044) comes from
    // the latin file, "Д" (U+0414) from the cyrillic one.
    const range = script === 'latin' ? 'U+0000-02FF' : 'U+0400-04FF';
    const family = `${name[0]!.toUpperCase()}${name.slice(1)} Variable`;
    return `@font-face{font-family:"${family}";font-weight:100 900;src:url(data:font/woff2;base64,${file});unicode-range:${range}}`;
  });
  return (await Promise.all(faces)).join('');
}

function tokens(): Promise<string> {
  return readFile(new URL('../../src/ui/theme/tokens.css', import.meta.url), 'utf8');
}
