/*
 * Gives chat journeys their shared locators and gestures. openChatList opens a page, clicks the
 * dock's chat button and returns it once the list region is visible, so chatRow can be used on it
 * straight away.
 */
import type { Locator, Page } from 'playwright-core';
import type { SignedUpUser } from '../server/testing/testServer.ts';
import type { Journeys, OpenOptions } from './journey.ts';
import { button } from './screen.ts';

export const personOf = ({ user, client }: SignedUpUser) => ({ id: user.id, client });

export const dockChats = (page: Page, name: string | RegExp = /^Чаты/) =>
  button(page.locator('[data-tour="app-dock"]'), name);
export const chatList = (page: Page) => page.getByRole('region', { name: 'Список чатов' });
export const chatRow = (page: Page, name: string) => chatList(page).getByRole('button').filter({ hasText: name });
export const bubble = (page: Page, text: string | RegExp) =>
  page.locator('[data-chat-message-id]').filter({ hasText: text });

export async function openChatList(journeys: Journeys, options: OpenOptions): Promise<Page> {
  const page = await journeys.open(options);
  await dockChats(page).click();
  await chatList(page).waitFor();
  return page;
}

export async function chooseInMenu(page: Page, action: string): Promise<void> {
  await button(page, 'Ещё').click();
  await button(page, action).click();
}

/** By holding a message. */
export async function select(row: Locator): Promise<void> {
  // A row whose id starts with "tmp-" does not match, so the hover waits until the message carries
  // another id.
  await row.and(row.page().locator(':not([data-chat-message-id^="tmp-"])')).hover();
  // The button stays down until the toolbar appears; an earlier release would make this an
  // ordinary click.
  await row.page().mouse.down();
  await row.page().getByRole('toolbar', { name: 'Реакции' }).waitFor();
  await row.page().mouse.up();
}
