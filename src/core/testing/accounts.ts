import { expect } from 'vitest';
import type { TestServer } from '../../../server/testing/testServer.ts';
import type { createDevice } from './page.ts';

export const PASSWORD = 'лесной-дом-7';

/** What the newest mail to an address carries: its code, and the path its link leads to. */
export function lastMail(server: Pick<TestServer, 'mails'>, email: string): { code: string; path: string } {
  const { html } = server.mails().find(({ to }) => to === email)!;
  const link = new URL(html.match(/href="([^"]+)"/)![1].replaceAll('&amp;', '&'));
  return { code: html.match(/>(\d{6})</)?.[1] ?? '', path: link.pathname + link.search };
}

let people = 0;
export const newEmail = () => `person${process.pid}-${++people}@example.com`;

type Device = Awaited<ReturnType<typeof createDevice>>;
export type Page = Awaited<ReturnType<Device['open']>>;

/** A person who signs up on the page and confirms the address by the code. */
export async function signUpOn(page: Page, server: TestServer, name = 'Анна Лесная') {
  const email = newEmail();
  expect(await page.auth().signUp(email, PASSWORD, name)).toEqual({ error: null, needsConfirmation: true });
  expect(await page.auth().verifyEmailOtp(email, lastMail(server, email).code)).toEqual({ error: null });
  return { email, page, id: page.auth().user!.id };
}

export async function signUp(server: TestServer, device: Device, name?: string) {
  return signUpOn(await device.open(), server, name);
}
