/*
 * Measures what a visitor without an account has to load and wait for, and checks the licence
 * notices that are served with the pages. The figures come from the browser's own performance
 * entries, so each test first waits until the loading it measures is over. The upper limits are
 * paired with a check that something was measured at all.
 */
import { expect, test } from 'vitest';
import { startJourneys } from './journey.ts';

const journeys = await startJourneys();

test('the sign-in screen needs at most 200 KB of script', async () => {
  const page = await journeys.open();
  await page.getByLabel('Электронная почта').waitFor();
  await page.waitForLoadState('networkidle');
  // The encoded size is that of the body as it was transferred, compressed if the server
  // compresses: 204800 bytes make exactly 200 KB and still pass.
  const sizes = await page.evaluate(() =>
    (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
      .filter(({ name }) => name.endsWith('.js'))
      .map(({ encodedBodySize }) => encodedBodySize),
  );
  const kilobytes = sizes.reduce((sum, size) => sum + size, 0) / 1024;
  // The libraries alone are more than 50: a smaller figure would mean that nothing was measured.
  expect(kilobytes).toBeGreaterThan(50);
  expect(kilobytes).toBeLessThanOrEqual(200);
  await page.context().close();
});

test('a long Russian text is laid out as quickly as in a font of the system, from one file', async () => {
  const page = await journeys.open();
  await page.getByLabel('Электронная почта').waitFor();
  await page.evaluate(() => document.fonts.ready);
  const quickest = (family: string) =>
    page.evaluate((family) => {
      // Five new paragraphs, each with another number in its text. The least time counts, which
      // leaves out turns that something else slowed down.
      const times = Array.from({ length: 5 }, (_, turn) => {
        const text = document.createElement('p');
        text.style.cssText = `width:300px;font-family:${family}`;
        text.textContent = `Привезли ${turn} поддона, завтра примем кабель. `.repeat(450);
        document.body.append(text);
        const began = performance.now();
        // Appending lays nothing out yet; asking for the box forces it at once, between the two
        // clock readings.
        text.getBoundingClientRect();
        const time = performance.now() - began;
        text.remove();
        return time;
      });
      return Math.min(...times);
    }, family);
  // Letters and blanks from different files take fifty times as long.
  expect(await quickest('"Onest Variable"')).toBeLessThan(10 * (await quickest('sans-serif')));
  const fonts = await page.evaluate(() =>
    performance.getEntriesByType('resource').flatMap(({ name }) => name.match(/onest.+woff2$/) ?? []),
  );
  // A second file of the font would be a second entry and fail.
  expect(fonts).toEqual([expect.stringContaining('onestJoined')]);
  await page.context().close();
});

test('the pages carry the notices of their fonts and of what their workers bring', async () => {
  const notices = await (await fetch(`${journeys.server.url}/licenses.txt`)).text();
  // The blank after the name matters: without it "react" would be satisfied by "react-dom".
  for (const name of ['@fontsource-variable/onest', 'dejavu-fonts-ttf', 'mammoth', 'workbox-core', 'react'])
    expect(notices).toContain(`## ${name} `);
  expect(notices).toContain('SIL OPEN FONT LICENSE');
});
