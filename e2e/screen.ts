import type { Locator, Page } from 'playwright-core';

export const button = (within: Page | Locator, name: string | RegExp): Locator =>
  within.getByRole('button', { name, exact: true });

export const dock = (page: Page): Locator => page.locator('[data-tour="app-dock"]');

/** Of several buttons with that name the last one: dialogs stand behind the screen that opened them. */
export const press = (within: Page | Locator, name: string | RegExp): Promise<void> =>
  button(within, name).last().click();
