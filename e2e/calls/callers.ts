import type { Page } from 'playwright-core';
import { expect, onTestFinished } from 'vitest';
import type { SignedUpUser } from '../../server/testing/testServer.ts';
import { say } from '../../supabase/tests/chats.ts';
import { call } from '../../supabase/tests/people.ts';
import { chatRow, dockChats, personOf } from '../chats.ts';
import type { Journeys, OpenOptions } from '../journey.ts';
import { button } from '../screen.ts';
import { gatherTeam } from '../team.ts';
import { installProbe } from './probe.ts';

export const callScreen = (page: Page) => page.getByRole('dialog', { name: /^Звонок: / });
export const press = (page: Page, name: string) => button(callScreen(page), name).click();
export const shown = (page: Page, text: string) => page.getByText(text, { exact: true }).last().waitFor();
export const held = (page: Page) => page.evaluate(() => window.probe.held());
export const received = (page: Page) => page.evaluate(() => window.probe.received());

export const dial = (page: Page, key = 'Позвонить') => button(page, key).click();
export const ringing = (page: Page) => button(callScreen(page), 'Ответить').waitFor();
/** A toast can be gone before a busy machine has reported the end of what caused it. */
export const tells = (page: Page, toast: string, cause: Promise<unknown>) => Promise.all([shown(page, toast), cause]);

export const refuseMicrophone = (page: Page) =>
  page.evaluate(() => {
    window.probe.permission = () => Promise.reject(new DOMException('Permission denied', 'NotAllowedError'));
  });

/** As the notification of a call does, on a page that may have heard nothing of it. */
export const declineByPush = (page: Page, conversationId: string) =>
  page.evaluate((detail) => window.dispatchEvent(new CustomEvent('doroz-call-decline', { detail })), {
    conversationId,
  });

/** Анна with her chat with Пётр open; he has no page yet. */
export async function annaCallsPetr(journeys: Journeys) {
  const { anna, petr } = await gatherTeam(journeys);
  const chat = await beginChat(anna, petr);
  const annas = await openChatWith(journeys, anna, 'Соколов П.');
  const expectRecords = (...expected: unknown[]) => expect.poll(() => outcomes(journeys, chat)).toEqual(expected);
  return { anna, petr, chat, annas, expectRecords };
}

export async function twoInAChat(journeys: Journeys) {
  const scene = await annaCallsPetr(journeys);
  return { ...scene, petrs: await openChatWith(journeys, scene.petr, 'Крылова А.') };
}

/** A direct chat that stands in both lists. The callee has a device for pushes, so a call waits for a slow page. */
export async function beginChat(caller: SignedUpUser, callee: SignedUpUser): Promise<string> {
  const chat = await call(personOf(caller), 'open_or_create_direct_chat', { p_other: callee.user.id });
  await say(personOf(caller), chat, 'Созвонимся?');
  await callee.client.from('push_tokens').insert({ user_id: callee.user.id, token: chat, platform: 'android' });
  return chat;
}

/** A device with the probe, on which the application is not open yet. */
export async function newDevice(journeys: Journeys, user: SignedUpUser, options?: OpenOptions): Promise<Page> {
  const page = await journeys.open({ user, hasSound: true, path: '/manifest.webmanifest', ...options });
  onTestFinished(() => page.context().close());
  await page.addInitScript(installProbe);
  return page;
}

export async function openChatWith(
  journeys: Journeys,
  user: SignedUpUser,
  name: string,
  options?: OpenOptions,
): Promise<Page> {
  const page = await newDevice(journeys, user, options);
  await page.goto(journeys.server.url);
  await dockChats(page).click();
  await chatRow(page, name).click();
  await button(page, 'Позвонить').waitFor();
  return page;
}

export async function expire(page: Page, ms: number): Promise<void> {
  await expect.poll(() => page.evaluate((length) => window.probe.expire(length), ms)).toBe(true);
}

/** Sound, and frames if asked, arrive from now on. */
export async function expectMedia(pages: Page[], { video = false } = {}): Promise<void> {
  for (const page of pages) {
    await shown(page, 'Звонок зашифрован');
    const before = await received(page);
    await expect.poll(async () => (await received(page)).energy).toBeGreaterThan(before.energy + 0.001);
    if (video) await expect.poll(async () => (await received(page)).frames).toBeGreaterThan(before.frames + 5);
  }
}

export async function expectEnded(...pages: Page[]): Promise<void> {
  for (const page of pages) {
    await callScreen(page).waitFor({ state: 'detached' });
    await expect.poll(() => held(page)).toEqual({ tracks: 0, connections: 0, ringtones: 0, wakeLocks: 0 });
  }
}

/** The outcomes of a chat's call records, oldest first. */
export async function outcomes({ server }: Journeys, chat: string): Promise<string[]> {
  const { rows } = await server.database.query<{ outcome: string }>(
    `select ciphertext::jsonb #>> '{callEvent,outcome}' as outcome from public.team_chat_messages
     where conversation_id = $1 and call_event_id is not null order by created_at`,
    [chat],
  );
  return rows.map(({ outcome }) => outcome);
}
