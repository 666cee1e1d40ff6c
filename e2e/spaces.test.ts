/*
 * Follows a member whose space disappears, because the owner removes him or deletes her account.
 * The loss is caused through the owner's client, straight at the server, while the member's pages
 * are watched in a browser. Each test gathers a team of its own and shares only the started
 * journeys. Order matters throughout: a page must have shown or stored the team before the loss,
 * or a later absence would prove nothing.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { say } from '../supabase/tests/chats.ts';
import { makeTeam } from '../supabase/tests/people.ts';
import { chatRow, dockChats, openChatList, personOf } from './chats.ts';
import { DESKTOP, startJourneys, takePictures } from './journey.ts';
import { gatherTeam, openWork } from './team.ts';

const journeys = await startJourneys();

/** Where the device holds a text, in any of its storages. */
const findStored = (page: Page, text: string) =>
  page.evaluate(async (text) => {
    // Key and value are searched as one string, so an id that occurs only in the name of an entry
    // is found too.
    const found = Object.keys(localStorage).filter((key) => (key + localStorage[key]).includes(text));
    for (const { name } of await indexedDB.databases()) {
      const database = await new Promise<IDBDatabase>((resolve) => {
        // Without a version the database opens at the one it has, and no upgrade runs.
        const request = indexedDB.open(name!);
        request.onsuccess = () => resolve(request.result);
      });
      for (const store of database.objectStoreNames) {
        const objects = database.transaction(store).objectStore(store);
        // Both requests start before anything is awaited, so the transaction cannot end between
        // them. Both answers come in key order, which lets one index pair a key with its value.
        const [keys, values] = await Promise.all(
          [objects.getAllKeys(), objects.getAll()].map(
            (request) => new Promise<unknown[]>((resolve) => (request.onsuccess = () => resolve(request.result))),
          ),
        );
        keys!.forEach((key, at) => {
          if (JSON.stringify([key, values![at]]).includes(text)) found.push(`${name}: ${key}`);
        });
      }
      // A connection left open would hold back a deletion or an upgrade of the database by the app
      // itself.
      database.close();
    }
    return found;
  }, text);

test('the device of a removed member keeps nothing of the team', async () => {
  const team = await gatherTeam(journeys, { canEdit: true });
  const { anna, petr } = team;
  const chat = await anna.client.rpc('ensure_team_group_conversation', { p_workspace_id: team.id });
  // The message, the task and the item all contain the same word, so one search covers the three
  // kinds of data.
  await say(personOf(anna), chat.data, 'Тайный код сейфа', { workspace_id: team.id });
  await anna.client.from('tasks').insert({ workspace_id: team.id, title: 'Тайный заказ' });
  await anna.client.from('assets').insert({ workspace_id: team.id, name: 'Тайный товар', unit: 'шт' });

  const page = await openWork(journeys, team, petr);
  await page.getByText('Тайный заказ').first().waitFor();
  await dockChats(page).click();
  await chatRow(page, 'Стройка').click();
  await page.locator('[data-chat-message-id]').filter({ hasText: 'Тайный код' }).waitFor();
  // This is the counterproof for the empty lists below: at least three places hold the word before
  // the removal. It is polled because storing may end later than drawing.
  await expect.poll(async () => (await findStored(page, 'Тайный')).length).toBeGreaterThan(2);

  const { data: row } = await anna.client.from('team_members').select('id').eq('member_id', petr.user.id).single();
  expect((await anna.client.rpc('remove_team_member', { p_row_id: row!.id })).error).toBeNull();
  await page.getByText('Больше недоступно: «Стройка»').waitFor();
  // The id is looked for as well as the word, since a leftover record or key could name the team
  // without any of its texts.
  await expect.poll(async () => [await findStored(page, 'Тайный'), await findStored(page, team.id)]).toEqual([[], []]);
  await page.context().close();
});

test('whoever loses the chat of a team while writing there lands in no other chat, and a chosen space stays', async () => {
  const [{ anna, petr, id }, other] = [await gatherTeam(journeys), await journeys.signUp({ name: 'Олег Рябов' })];
  // The second team gives him another chat in which he could wrongly land.
  const second = await makeTeam(personOf(other), personOf(petr));
  await other.client.from('workspaces').update({ name: 'Автосервис' }).eq('id', second);
  const page = await openChatList(journeys, { user: petr, workspaceId: id, viewport: DESKTOP });
  const field = page.getByRole('textbox', { name: 'Сообщение или задача' });
  const space = page.locator('[data-tour="workspace-switch"]');
  const expectList = async (name: string) => {
    await space.filter({ hasText: name }).waitFor();
    await field.waitFor({ state: 'detached' });
    // Waiting for a state cannot show that nothing follows it. This second leaves time for a late
    // jump into a chat or another space, and then both are read again.
    await page.waitForTimeout(1000);
    expect([await field.count(), await space.innerText()]).toEqual([0, expect.stringContaining(name)]);
    await chatRow(page, 'Автосервис').waitFor();
  };
  const choose = async (tab: Page, name: string) => {
    await tab.locator('[data-tour="workspace-switch"]').click();
    await tab.locator('[data-popover]').getByText(name).click();
  };

  await chatRow(page, 'Стройка').click();
  // The text is typed and not sent, so the team is lost in the middle of writing.
  await field.fill('Ключ от склада лежит');
  // What another tab has chosen takes the place of the team.
  const otherTab = await page.context().newPage();
  // A tab of the same context shares its storage with the first page.
  await otherTab.goto(page.url());
  await choose(otherTab, 'Автосервис');
  await otherTab.locator('[data-tour="workspace-switch"]').filter({ hasText: 'Автосервис' }).waitFor();
  await otherTab.close();
  const { data: row } = await anna.client.from('team_members').select('id').eq('member_id', petr.user.id).single();
  expect((await anna.client.rpc('remove_team_member', { p_row_id: row!.id })).error).toBeNull();
  await expectList('Автосервис');

  await chatRow(page, 'Автосервис').click();
  await field.waitFor();
  // The menu lists his own space under his name, while the switch reads «Личное» once it is
  // chosen.
  await choose(page, 'Соколов П.');
  await expectList('Личное');
});

test('a member hears that a space is gone with its owner, and finds himself in his own', async () => {
  const team = await gatherTeam(journeys);
  // One page stays open during the loss; the other is away and meets it only on its return.
  const [open, closed] = await Promise.all([openWork(journeys, team, team.petr), openWork(journeys, team, team.petr)]);
  for (const page of [open, closed]) await page.getByText('Стройка').first().waitFor();
  // This has to be read before leaving, because afterwards the page's address is the blank one.
  const address = closed.url();
  await closed.goto('about:blank');
  expect((await team.anna.client.rpc('delete_own_account')).error).toBeNull();
  await closed.goto(address);
  for (const page of [open, closed]) {
    await page.getByText('Больше недоступно: «Стройка»').waitFor();
    await page.getByText('Личное', { exact: true }).filter({ visible: true }).first().waitFor();
  }
  await takePictures(open, 'space-lost');
  await Promise.all([open, closed].map((page) => page.context().close()));
});
