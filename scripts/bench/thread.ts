/*
 * Measures a chat between two people in two parts that share one server, browser and conversation.
 * The first times a message from one page's send button to the other page's bubble, and compares
 * it with a bare insert heard by a second pair who have no pages. The second fills the
 * conversation with thousands of messages, loads them into one page and measures typing, scrolling
 * and a new arrival. Both parts run even if the first misses its aim, and both must pass.
 */
import { type Browser, chromium, type Page } from 'playwright-core';
import { bubble, chatRow, dockChats } from '../../e2e/chats.ts';
import { findBrowser } from '../../e2e/findBrowser.ts';
import { button } from '../../e2e/screen.ts';
import { buildPages } from '../../server/pages/buildPages.ts';
import { startTestServer, type TestServer } from '../../server/testing/testServer.ts';
import { messageBody, say } from '../../supabase/tests/chats.ts';
import { call, dataOf, makeTeam, type Person, signUp } from '../../supabase/tests/people.ts';
import { LONGEST_STEP_MS, measureSteps, wheel } from './pages/longestStep.ts';
import { openSignedIn } from './pages/openSignedIn.ts';

const SENDS = 25;
/** From the send button to the other person's bubble, in bare inserts with their row change. */
const SLOWEST_SEND = 3;
const MESSAGES = 10_000;

/** How soon a message stands on the other person's screen, and how a thread of ten thousand loaded messages behaves. */
export async function measureThread(): Promise<boolean> {
  const server = await startTestServer({ pagesDir: await buildPages() });
  const browser = await chromium.launch({ executablePath: findBrowser(), args: ['--no-sandbox'] });
  const { Анна: anna, Пётр: petr } = await signUp(server, 'Анна', 'Пётр');
  try {
    await makeTeam(anna, petr);
    const chat = await call(anna, 'open_or_create_direct_chat', { p_other: petr.id });
    const scene = { server, browser, anna, petr, chat };
    // Sending goes first, while the conversation doesn't yet hold the ten thousand messages of the
    // second part.
    return [await measureSending(scene), await measureLongThread(scene)].every(Boolean);
  } finally {
    await browser.close();
    await server.close();
  }
}

interface Scene {
  server: TestServer;
  browser: Browser;
  anna: Person;
  petr: Person;
  chat: string;
}

async function openChat({ server, browser }: Scene, person: Person, peer: string): Promise<Page> {
  const page = await openSignedIn(browser, server.url, person.client);
  await page.goto(server.url);
  await dockChats(page).click();
  await chatRow(page, peer).click();
  await field(page).waitFor();
  return page;
}

const field = (page: Page) => page.locator('textarea.chat-kb-input:visible');

/** The two are timed in turns, so that whatever else the machine does slows both alike. */
async function measureSending(scene: Scene): Promise<boolean> {
  const pages = await Promise.all([openChat(scene, scene.anna, 'Пётр'), openChat(scene, scene.petr, 'Анна')]);
  const others = await meetWithoutPages(scene.server);
  const times = { bare: [] as number[], sent: [] as number[] };
  for (let round = 0; round < SENDS; round++) {
    await rest();
    times.bare.push(await others.timeInsert());
    // The number sets each text apart from earlier ones, and the full stop keeps round 1 from
    // matching rounds 10 to 19.
    times.sent.push(await timeSend(pages[0], pages[1], `Привезли цемент, машина ${round}.`));
  }
  // Closed here so that these pages don't go on working while the long thread is measured.
  await Promise.all([others.leave(), ...pages.map((page) => page.context().close())]);

  const [bare, sent] = [median(times.bare), median(times.sent)];
  console.log(`  bare insert with its row change: ${bare.toFixed(1)} ms`);
  console.log(
    `  send button to the other's bubble: ${sent.toFixed(1)} ms, ×${(sent / bare).toFixed(1)} (aim: ×${SLOWEST_SEND})`,
  );
  // With medians of 20 ms bare and 50 ms sent the ratio is 2.5, which passes; 70 ms would make 3.5
  // and fail.
  return sent / bare <= SLOWEST_SEND;
}

/** People don't write in one breath: each message finds the server at rest. */
const rest = () => new Promise((resolve) => setTimeout(resolve, 800));
const median = (times: number[]) => times.sort((a, b) => a - b)[Math.floor(times.length / 2)];

/** Both pages note their moment on the machine's one clock. */
async function timeSend(sender: Page, reader: Page, text: string): Promise<number> {
  // `performance.now()` counts from the start of each page, so the moments of two pages can be
  // compared only with `timeOrigin` added.
  const now = 'performance.timeOrigin + performance.now()';
  await field(sender).fill(text);
  // Capturing on the window notes the moment before the button's own handler runs.
  await sender.evaluate(`addEventListener('click', () => (window.sentAt = ${now}), { capture: true, once: true })`);
  // The observer has to watch before the click, or a quick bubble would be missed. `void` lets
  // this call return at once, leaving the promise on the window to be awaited later. The text is
  // pasted into a quoted string, so it mustn't contain an apostrophe.
  await reader.evaluate(`void (window.shownAt = new Promise((resolve) => new MutationObserver((changes, observer) => {
    if (!changes.some(({ addedNodes }) => [...addedNodes].some((node) => node.textContent.includes('${text}')))) return;
    observer.disconnect();
    resolve(${now});
  }).observe(document.querySelector('[aria-label="Сообщения"]'), { childList: true, subtree: true })))`);
  await rest();
  await button(sender, 'Отправить').click();
  const shownAt = await reader.evaluate<number>('window.shownAt');
  // Waits for the read mark too, so that the rest of this message's traffic doesn't fall into the
  // next round.
  await bubble(sender, text).getByRole('img', { name: 'Прочитано' }).waitFor();
  return shownAt - (await sender.evaluate<number>('window.sentAt'));
}

/** Two other people with nothing but the backend client: one inserts, the other hears the row change. */
async function meetWithoutPages(server: TestServer) {
  const { Вера: vera, Олег: oleg } = await signUp(server, 'Вера', 'Олег');
  await makeTeam(vera, oleg);
  const chat = await call(vera, 'open_or_create_direct_chat', { p_other: oleg.id });
  // Replaced for each timed insert; until the first one, row changes are ignored.
  let hear = (_moment: number) => {};
  const rows = { schema: 'public', table: 'team_chat_messages', filter: `conversation_id=eq.${chat}` };
  const channel = oleg.client
    .channel('bare')
    .on('postgres_changes', { event: 'INSERT', ...rows }, () => hear(performance.now()));
  // An insert before the subscription stands could go unheard, and `timeInsert` would wait for it
  // without end.
  await new Promise((resolve) => channel.subscribe((status) => status === 'SUBSCRIBED' && resolve(status)));

  return {
    async timeInsert() {
      // Set before the insert, because the row change may arrive ahead of the insert's own answer.
      // Begun at 100, heard at 112 and answered at 115 makes 12 ms.
      const heard = new Promise<number>((resolve) => {
        hear = resolve;
      });
      const began = performance.now();
      await dataOf(say(vera, chat, 'Привезли цемент'));
      return (await heard) - began;
    },
    leave: () => oleg.client.realtime.disconnect(),
  };
}

async function measureLongThread(scene: Scene): Promise<boolean> {
  const { server, anna, petr, chat } = scene;
  // Message 1 is the newest, and each further one is 20 minutes older. Anna writes each third,
  // Пётр the others, and lengths vary: message 7 is by Пётр and repeats the added phrase twice.
  await server.database.query(
    `insert into public.team_chat_messages (conversation_id, author_id, author_name, ciphertext, nonce, created_at)
     select $1, case when n % 3 = 0 then $2::uuid else $3::uuid end, 'Участник',
       replace($4, '#', n || repeat('. Подъезд со двора', n % 5)), 'plain', now() - n * interval '20 minutes'
     from generate_series(1, $5::int) n`,
    [chat, anna.id, petr.id, messageBody('Отгрузить столешницы, заказ #'), MESSAGES],
  );
  const page = await openChat(scene, anna, 'Пётр');
  // The loop below ends as soon as it finds no button, so without this wait it could stop before
  // loading anything.
  await page.getByText('Показать предыдущие сообщения').waitFor();
  // Within the page: looking for the button from outside would take longer than loading what it asks for.
  await page.evaluate(`(async () => {
    for (let older; (older = document.querySelector('[aria-label="Сообщения"] .tg-chat-feed > button')); ) {
      older.click();
      await new Promise((resolve) => setTimeout(resolve, 30));
    }
  })()`);
  const loaded = await page.locator('[data-chat-message-id]').count();
  await field(page).focus();

  const measured = {
    typing: await measureSteps(page, () => page.keyboard.type('Vyezzhaem v tri, vstrechaite', { delay: 60 })),
    scrolling: await measureSteps(page, () => wheel(page, -900)),
    'a new message': await measureSteps(page, async () => {
      await dataOf(say(petr, chat, 'Встречаю'));
      // Polled every 200 ms rather than on each frame, so that counting thousands of elements
      // weighs little on the steps being measured.
      await page.waitForFunction(`document.querySelectorAll('[data-chat-message-id]').length > ${loaded}`, null, {
        polling: 200,
      });
    }),
  };
  console.log(`  a thread with ${loaded} messages loaded (aim for typing and scrolling: ${LONGEST_STEP_MS} ms)`);
  console.table(measured);
  // The new message is printed but doesn't decide the outcome.
  return [measured.typing, measured.scrolling].every((steps) => steps['longest step, ms'] <= LONGEST_STEP_MS);
}
