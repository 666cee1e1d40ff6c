import type { Page } from 'playwright-core';

/** A plain phone in a mobile network: 10 Mbit/s, and a processor four times slower than this one. */
const NETWORK = { offline: false, latency: 60, downloadThroughput: 1_250_000, uploadThroughput: 600_000 };
const PROCESSOR_SLOWDOWN = 4;

/** Lets the page run as on such a phone, and gives its session with the browser's own tools. */
export async function slowDown(page: Page) {
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Network.enable');
  await devtools.send('Network.emulateNetworkConditions', NETWORK);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: PROCESSOR_SLOWDOWN });
  return devtools;
}
