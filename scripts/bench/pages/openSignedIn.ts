import type { SupabaseClient } from '@supabase/supabase-js';
import type { Browser, Page } from 'playwright-core';

/** An empty page on a phone of its own, which holds the client's session for the server at `origin`. */
export async function openSignedIn(browser: Browser, origin: string, client: SupabaseClient): Promise<Page> {
  const { data } = await client.auth.getSession();
  const localStorage = [{ name: 'sb-localhost-auth-token', value: JSON.stringify(data.session) }];
  const device = await browser.newContext({
    viewport: { width: 390, height: 844 },
    locale: 'ru-RU',
    storageState: { cookies: [], origins: [{ origin, localStorage }] },
  });
  return device.newPage();
}
