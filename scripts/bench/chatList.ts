/*
 * Measures the longest steps of a page while a long chat list is opened, scrolled and searched.
 * The list is first opened with the server's answer, then the page is reloaded with that answer
 * blocked and the chats written into IndexedDB, so the later measurements work on the stored copy.
 * The same rows serve both ways: they are inserted into the database and returned in the form the
 * copy needs. Only scrolling and typing decide the result; the two openings are just printed.
 */
import type { Page } from 'playwright-core';
import type { TestServer } from '../../server/testing/testServer.ts';
import { LONGEST_STEP_MS, measureSteps, wheel } from './pages/longestStep.ts';
import { withWorkPage } from './pages/workPage.ts';

/**
 * How the list behaves for somebody with 500 chats. The server gives it the newest 50 direct ones, so for typing and
 * scrolling all 500 are put into the device's copy, and the server's answer is held back.
 */
const CHATS = 500;

export const measureChatList = () =>
  withWorkPage(async ({ server, user, page }) => {
    const chats = await makeChats(server, user.id);
    await page.goto(server.url);
    const fromServer = await measureSteps(page, () => openList(page));

    // The handler neither answers nor continues the request, so it stays pending and can't replace
    // the stored copy with a shorter list.
    await page.route('**/rest/v1/team_conversations*', () => undefined);
    // The reload starts the page afresh with the block already in place; the copy is written after
    // it and before the list is opened.
    await page.reload();
    await storeCopy(page, `direct-chats:${user.id}`, chats);
    const fromDevice = await measureSteps(page, () => openList(page));
    // Waits until the list reports 500 entries, so that scrolling and typing aren't measured on a
    // part of it.
    await page.locator(`[aria-setsize="${CHATS}"]`).first().waitFor();

    const scrolling = await measureSteps(page, () => wheel(page, 500));
    const search = page.getByRole('searchbox');
    const typing = await measureSteps(page, () => search.pressSequentially('заказ готов 47', { delay: 60 }));
    console.table({ 'from the server': fromServer, 'from the device': fromDevice, scrolling, typing });
    return [scrolling, typing].every((steps) => steps['longest step, ms'] <= LONGEST_STEP_MS);
  });

/** Each with another person, who has written once. Gives them as the list keeps them. */
async function makeChats({ database }: TestServer, userId: string): Promise<unknown[]> {
  await database.query(
    `insert into auth.users (email, raw_user_meta_data)
     select n || '@example.com', jsonb_build_object('full_name', 'Заказчик' || n) from generate_series(1, $1::int) n`,
    [CHATS],
  );
  // Each user but this one gets a chat, so the wait for 500 entries relies on there being no
  // others in auth.users. least and greatest put the pair in order.
  await database.query(
    `insert into public.team_conversations (kind, member_lo, member_hi)
     select 'direct', least(id, $1), greatest(id, $1) from auth.users where id <> $1`,
    [userId],
  );
  // Names come from profiles, so a person without a profile would get no message and be missing
  // from the result. The numbered previews differ from chat to chat, and the quoted aliases are
  // the field names of the stored list.
  const { rows } = await database.query(
    `insert into public.team_chat_messages (conversation_id, author_id, author_name, ciphertext, nonce, notify_preview)
     select c.id, p.id, p.full_name, '{"text":"Заказ готов","attachments":[]}', 'plain', 'Заказ готов ' || row_number() over ()
     from public.team_conversations c join public.profiles p on p.id in (c.member_lo, c.member_hi) and p.id <> $1
     returning conversation_id as "conversationId", author_id as "otherId", author_name as name,
       to_json(created_at) as "updatedAt", notify_preview as preview, 1 as "unreadCount"`,
    [userId],
  );
  return rows;
}

async function openList(page: Page): Promise<void> {
  await page.locator('[data-tour="app-dock"]').getByRole('button').first().click();
  await page.getByText('Заказ готов').first().waitFor();
}

function storeCopy(page: Page, key: string, data: unknown): Promise<unknown> {
  // The function runs in the browser and sees nothing of this module, so key and data are passed
  // as its argument.
  return page.evaluate(
    (snapshot) =>
      new Promise((stored) => {
        // Opened without a version, the database keeps the one it has; the page must already have
        // created the store.
        const opening = indexedDB.open('doroz-offline-v1');
        opening.addEventListener('success', () => {
          const writing = opening.result.transaction('snapshots', 'readwrite');
          writing.objectStore('snapshots').put(snapshot);
          // Resolves on the transaction's completion, not on the put, so the copy is committed
          // before the list is opened. Closing the connection keeps it from blocking a later
          // upgrade.
          writing.addEventListener('complete', () => stored(opening.result.close()));
        });
      }),
    { key, data, at: Date.now() },
  );
}
