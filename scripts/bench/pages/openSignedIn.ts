import type { SupabaseClient } from '@supabase/supabase-js';
import type { Browser, Page } from 'playwright-core';
import { APP_VERSION } from '../../../src/core/appIdentity.ts';
import { PUSH_OS_PROMPT_DONE_KEY } from '../../../src/push/registration/pushFlags.ts';

/** An empty page on a phone of its own, which holds the client's session for the server at `origin`. */
export async function openSignedIn(browser: Browser, origin: string, client: SupabaseClient): Promise<Page> {
  const { data } = await client.auth.getSession();
  const localStorage = [
    { name: 'sb-localhost-auth-token', value: JSON.stringify(data.session) },
    { name: `doroz_onboarding:${data.session?.user.id}`, value: 'done' },
    { name: 'doroz:seen-release', value: APP_VERSION },
    { name: PUSH_OS_PROMPT_DONE_KEY, value: '1' },
  ];
  const device = await browser.newContext({
    viewport: { width: 390, height: 844 },
    locale: 'ru-RU',
    storageState: { cookies: [], origins: [{ origin, localStorage }] },
  });
  return device.newPage();
}
