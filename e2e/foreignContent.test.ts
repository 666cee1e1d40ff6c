/*
 * Shows a reader what somebody else wrote and checks that the page neither runs it, nor calls on a
 * foreign site for it, nor leaves for that site. A small server of its own plays the foreign site
 * and notes each path it is asked for, so a picture that was loaded in secret shows up in the
 * list. The second test is the other side: the content policy must still let an attached file be
 * opened.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, expect, test } from 'vitest';
import { messageBody, say } from '../supabase/tests/chats.ts';
import { call, dataOf } from '../supabase/tests/people.ts';
import { bubble, chatRow, dockChats, personOf } from './chats.ts';
import { findBrowser } from './findBrowser.ts';
import { startJourneys } from './journey.ts';
import { press } from './screen.ts';
import { gatherTeam, openWork } from './team.ts';

/**
 * The second test shows a PDF, so both take the whole browser.
 */
const journeys = await startJourneys({ program: findBrowser() });

const visits: string[] = [];
/**
 * Port 0 lets the system choose a free one. The address is known only once the server listens,
 * which is why it is read by a function at each use.
 */
const foreignHost = createServer((request, response) => {
  visits.push(request.url ?? '');
  response.setHeader('Content-Type', 'text/plain; charset=utf-8').end('Чужой сайт');
}).listen(0);
afterAll(() => foreignHost.close());
const foreign = () => `http://127.0.0.1:${(foreignHost.address() as AddressInfo).port}`;

test('what others write runs nothing, tells no foreign site of its readers, and does not take the application away', async () => {
  const team = await gatherTeam(journeys, { canEdit: true });
  const petr = personOf(team.petr);
  const photo = { name: 'Стена.png', type: 'image/png', size: 9, path: `${foreign()}/photo.png`, nonce: 'plain' };
  const chat = await call(petr, 'open_or_create_direct_chat', { p_other: team.anna.user.id });
  await dataOf(say(petr, chat, '', { ciphertext: messageBody('Смотрите', { attachments: [photo] }) }));
  const page = await openWork(journeys, team, team.anna);
  await dataOf(
    petr.client.from('documents').insert({
      workspace_id: team.id,
      title: 'Прайс',
      format: 'html',
      source_message: 'файл',
      content: `<p>Цены <img src="${foreign()}/dot.png"></p><a href="${foreign()}/prices">Все цены</a>`,
    }),
  );
  const address = page.url();

  await press(page, 'Разделы пространства');
  await press(page, 'Документы');
  await press(page, 'Прайс');
  // The wait for the new window begins before the click, or the window could open unnoticed.
  const [site] = await Promise.all([page.waitForEvent('popup'), page.getByRole('link', { name: 'Все цены' }).click()]);
  await site.getByText('Чужой сайт').waitFor();
  // The link opened beside the application, which stayed where it was.
  expect(page.url()).toBe(address);
  await press(page, 'Закрыть');

  await dockChats(page).click();
  await chatRow(page, 'Соколов').click();
  // A photo that can't be shown stands there as a file.
  await bubble(page, 'Смотрите').getByText('Стена.png').waitFor();
  // Neither "/photo.png" nor "/dot.png" may be here: only the link that was pressed. The browser
  // asks for the icon by itself when it shows the site.
  expect(visits.filter((path) => path !== '/favicon.ico')).toEqual(['/prices']);

  // An inline script runs while it is being appended, if the policy allows it, so the answer is
  // already final in the next line.
  const hasRun = await page.evaluate(() => {
    const script = document.createElement('script');
    script.textContent = 'window.hasRun = true';
    document.head.append(script);
    return 'hasRun' in window;
  });
  expect(hasRun).toBe(false);
});

test('a file that is held in the page can be opened', async () => {
  const team = await gatherTeam(journeys);
  const task = { workspace_id: team.id, title: 'Подписать договор' };
  const { id } = await dataOf(team.anna.client.from('tasks').insert(task).select('id').single());
  // The content policy has to let it be fetched and framed.
  const scan = { url: `data:application/pdf;base64,${btoa('%PDF-1.4')}`, name: 'скан.pdf', type: 'application/pdf' };
  const comment = { workspace_id: team.id, entity_type: 'task', entity_id: id, author_name: 'Анна' };
  await dataOf(
    team.anna.client
      .from('comments')
      .insert({ ...comment, attachments: [scan] })
      .select(),
  );
  const page = await openWork(journeys, team, team.anna);
  const refusals: string[] = [];
  // Set before the file is opened, so that a refusal to fetch or to frame it is caught.
  page.on('console', (line) => line.text().includes('Content Security Policy') && refusals.push(line.text()));
  await page.getByRole('button', { name: task.title }).first().click();
  await page.getByText('Обсуждение и история').click();
  await page.getByRole('button', { name: scan.name }).click();
  // The attachment is a data address, but the frame gets a blob.
  await page.locator('iframe[src^="blob:"]').waitFor();
  await press(page.getByRole('dialog', { name: 'Просмотр файла' }), 'Закрыть');
  expect(refusals).toEqual([]);
});
