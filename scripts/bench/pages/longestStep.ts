import type { Page } from 'playwright-core';

/** A page that is held for longer is felt to stutter. */
export const LONGEST_STEP_MS = 50;

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** Time that the processor spent on it, in microseconds: what else runs on this machine doesn't count. */
  tdur?: number;
  args?: { name?: string };
}

/** How long the page could not have answered its user, at the most, while it did the work. */
export async function measureSteps(page: Page, work: () => Promise<unknown>) {
  const browser = page.context().browser()!;
  await browser.startTracing(page, { categories: ['toplevel', '__metadata'] });
  const began = performance.now();
  await work();
  const total = Math.round(performance.now() - began);
  const { traceEvents } = JSON.parse((await browser.stopTracing()).toString()) as { traceEvents: TraceEvent[] };
  const pages = traceEvents.filter(({ name, args }) => name === 'thread_name' && args?.name === 'CrRendererMain');
  const steps = traceEvents
    .filter(
      ({ name, pid, tid }) => name.endsWith('RunTask') && pages.some((page) => page.pid === pid && page.tid === tid),
    )
    .map(({ tdur = 0 }) => tdur / 1000);
  return {
    'longest step, ms': Math.round(Math.max(0, ...steps)),
    'long steps': steps.filter((step) => step > LONGEST_STEP_MS).length,
    'processor, ms': Math.round(steps.reduce((sum, step) => sum + step, 0)),
    'in all, ms': total,
  };
}

/** Sixty turns of the mouse wheel over the middle of a phone's screen; upwards for a negative distance. */
export async function wheel(page: Page, distance: number): Promise<void> {
  await page.mouse.move(200, 500);
  for (let turn = 0; turn < 60; turn++) {
    await page.mouse.wheel(0, distance);
    await page.waitForTimeout(16);
  }
}
