import { mkdirSync } from 'node:fs';
import { join, resolve } from 'node:path';
import type { Browser } from 'playwright-core';

const FAILURES = resolve('.cache/failures');

const browsers = new Set<Browser>();

/** The pages of this browser are in the pictures of a failure. */
export const showInFailures = (browser: Browser) => void browsers.add(browser);

/** A named part of a journey. Its failure tells the name, and where the pictures of all open pages are. */
export async function step<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
  try {
    return await work();
  } catch (failure) {
    if (failure instanceof Error) failure.message = `${name}: ${failure.message}\n${await takeFailurePictures(name)}`;
    throw failure;
  }
}

async function takeFailurePictures(name: string): Promise<string> {
  mkdirSync(FAILURES, { recursive: true });
  const pages = [...browsers].flatMap((browser) => browser.contexts()).flatMap((device) => device.pages());
  const pictures = pages.map(async (page, at) => {
    const path = join(FAILURES, `${name.replace(/[^\p{L}\d]+/gu, '-')}-${at + 1}.png`);
    return page.screenshot({ path, timeout: 10_000 }).then(
      () => path,
      () => `${page.url()} gave no picture`,
    );
  });
  return (await Promise.all(pictures)).join('\n');
}
