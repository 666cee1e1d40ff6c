import type { Page } from 'playwright-core';

/** The assistant's chat on a page. */
export function assistantOf(page: Page) {
  const field = page.locator('[data-tour="chat-input"] textarea');
  return {
    field,
    card: (hasText: string | RegExp) => page.getByRole('article').filter({ hasText }),
    /** Sends a text and waits until it has been answered. */
    async say(text: string): Promise<void> {
      await field.fill(text);
      await page.getByRole('button', { name: 'Отправить', exact: true }).click();
      await page.getByRole('log').getByText(text, { exact: true }).last().waitFor();
      await page.getByRole('status', { name: 'Duroz печатает' }).waitFor({ state: 'detached' });
    },
  };
}
