import type { Locator, Page } from 'playwright-core';

export const button = (within: Page | Locator, name: string | RegExp): Locator =>
  within.getByRole('button', { name, exact: true });

export const dock = (page: Page): Locator => page.locator('[data-tour="app-dock"]');

/** Of several buttons with that name the last one: dialogs stand behind the screen that opened them. */
export const press = (within: Page | Locator, name: string | RegExp): Promise<void> =>
  button(within, name).last().click();

/** From now on toasts stay: a slow machine would find the place under one free again. */
export const keepToasts = (page: Page): Promise<void> =>
  page.evaluate(() => {
    const { setTimeout } = window;
    Object.assign(window, {
      setTimeout: (work: TimerHandler, ms = 0, ...values: unknown[]) =>
        ms < 4000 ? setTimeout(work, ms, ...values) : 0,
    });
  });
