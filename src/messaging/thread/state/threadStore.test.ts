/*
 * Puts a thread and its composer through gaps, lost answers and closed pages, and checks the feed,
 * the composer's state and the stored rows. Before each test the conversations are deleted and one
 * direct chat is made, while the server and the users serve all tests. `count` writes the other
 * user's rows straight into the database, and the thread learns of them through `open`, `receive`,
 * `catchUp` or `loadOlder`. `tab.network.fates` is set before a send to decide how its writes end,
 * and a second conversation from the same tab plays a reloaded page or another tab.
 */
import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { messageBody } from '../../../../supabase/tests/chats.ts';
import { call, dataOf, makeTeam, signUp } from '../../../../supabase/tests/people.ts';
import { getSnapshot, snapshotKey } from '../../../core/offline/snapshots.ts';
import { openServer } from '../../../core/testing/server.ts';
import type { ChatMessage } from '../../data/messageTypes.ts';
import { VIEW_ONCE } from '../ephemeral/burnTimer.ts';
import { type ChatTab, chatTabsOf } from '../testing/chatTabs.ts';
import type { Conversation } from './conversations.ts';

const server = await openServer();
const { Анна, Пётр } = await signUp(server, 'Анна', 'Пётр');
await makeTeam(Анна, Пётр);
const sender = { authorName: 'Анна', workspaceId: null };
const photo = () => new File(['png'], 'стена.png', { type: 'image/png' });

let tab: ChatTab;
let chat: string;
let thread: Conversation['thread'];
let composer: Conversation['composer'];

beforeEach(async () => {
  await server.database.query('delete from public.team_conversations');
  chat = await call(Анна, 'open_or_create_direct_chat', { p_other: Пётр.id });
  tab = await chatTabsOf(server)(Анна.id);
  ({ thread, composer } = tab.newConversation(chat));
});
afterAll(() => tab.supabase.realtime.disconnect());

/** Пётр writes the numbers from `first` to `last`. */
const count = (first: number, last: number) =>
  server.database.query(
    `insert into public.team_chat_messages (conversation_id, author_id, author_name, ciphertext, nonce, created_at)
     select $1, $2, 'Пётр', replace($3, '#', n::text), 'plain', '2020-01-01'::date + n * interval '1 second'
     from generate_series($4::int, $5::int) n`,
    [chat, Пётр.id, messageBody('#'), first, last],
  );
/**
 * Both ends are included: `numbers(141, 800)` gives 660 texts.
 */
const numbers = (first: number, last: number) => Array.from({ length: last - first + 1 }, (_, n) => `${first + n}`);
const shown = () => thread.getState().messages.map(({ text }) => text);
const stored = () => dataOf(Анна.client.from('team_chat_messages').select().order('created_at'));

/**
 * Overwrites the draft and the files but leaves the timer and the reply target, so a test sets
 * those beforehand. The promise is handed back so that several sends can be started without
 * waiting.
 */
function send(draft: string, files: File[] = []) {
  composer.set({ draft, files });
  return composer.sendDraft(sender);
}

test('a gap of more than a page is closed, and what was deleted before it goes too', async () => {
  await count(1, 5);
  await thread.open();
  // The thread isn't told of this deletion, so the catch-up has to reach back past the 145 new
  // rows to notice it.
  await call(Пётр, 'soft_delete_team_chat_message', { p_message_id: thread.getState().messages[0].id });
  await count(6, 150);
  // A row that arrives before the load must not pass for the end of the gap.
  await thread.receive((await stored()).at(-1));
  await thread.catchUp();
  // A deleted message keeps its place with an empty text: one blank and 149 numbers make 150
  // entries.
  expect(shown()).toEqual(['', ...numbers(2, 150)]);
});

test('an empty chat that many write in during a break has all of it, whichever row arrives first', async () => {
  await thread.open();
  await count(1, 100);
  // Row 100 comes alone while 1 to 99 are still unknown. If it passed for the point up to which
  // the thread is complete, those 99 would never be fetched.
  await thread.receive((await stored()).at(-1));
  await thread.catchUp();
  expect(shown()).toEqual(numbers(1, 100));
  await tab.supabase.rpc('clear_chat_history_for_me', { p_conversation_id: chat });
  await thread.catchUp();
  // The rows are dated 2020 and so lie before the clearing. `readPage` then gives no `from`, and
  // there is nothing older left to load.
  expect(thread.getState()).toMatchObject({ messages: [], hasOlder: false });
});

test('after a very long absence the thread starts from its newest pages, without a hole', async () => {
  await count(1, 5);
  await thread.open();
  await count(6, 800);
  await thread.catchUp();
  // Opening a chat of 70 shows 60 messages, as a later test checks, so these 660 are eleven such
  // pages. Messages 1 to 5 leave the feed although they were loaded, because 6 to 140 are missing
  // in between.
  expect(shown()).toEqual(numbers(141, 800));
  while (thread.getState().hasOlder) await thread.loadOlder();
  expect(shown()).toEqual(numbers(1, 800));
});

test('a change of a message that is not loaded does not put it into the feed', async () => {
  await count(1, 70);
  await thread.open();
  // Opening loads 11 to 70. The change to message 1 is older than that stretch, and
  // `KnownMessages.list` leaves it out, since it would stand before 11 as if 2 to 10 didn't exist.
  await thread.receive({ ...(await stored())[0], reactions: { '👍': [Пётр.id] } });
  expect(shown()).toEqual(numbers(11, 70));
});

test('what came before the first load is in the copy for a start without a network', async () => {
  await count(1, 2);
  for (const row of await stored()) await thread.receive(row);
  await thread.open();
  const copy = async () => (await getSnapshot<ChatMessage[]>(snapshotKey(['e2ee-chat', Анна.id, chat])))?.data;
  // The copy need not be written yet when `open` resolves, so it is polled.
  await vi.waitFor(async () => expect((await copy())?.map(({ text }) => text)).toEqual(['1', '2']));
});

test('an answer that was overtaken by a row change does not bring the old text back', async () => {
  await count(1, 1);
  const [row] = await stored();
  await thread.open();
  // This tick is older than the one that the corrected text gets. The late answer carries it, and
  // `KnownMessages.learn` drops what was asked for before the present entry was learnt.
  const asked = thread.now();
  await thread.receive({ ...row, ciphertext: messageBody('исправлено') });
  await thread.receive(row, asked);
  expect(shown()).toEqual(['исправлено']);
});

test('quick sends are stored in the order in which they were written', async () => {
  await thread.open();
  const sends = numbers(1, 8).map((text) => send(text));
  // No send has been awaited yet, so this checks the temporary bubbles. The same check after the
  // catch-up is about the stored rows.
  expect(shown()).toEqual(numbers(1, 8));
  await Promise.all(sends);
  await thread.catchUp();
  expect(shown()).toEqual(numbers(1, 8));
});

test('failed sends come back in their order, before what was typed since, and none is doubled by the next try', async () => {
  tab.network.fates = ['answer lost'];
  const sends = [send('первое'), send('второе')];
  composer.set({ draft: 'третье' });
  // A failed send doesn't reject. It puts its text back into the draft and sets `error`, so
  // waiting for all of them is fine here.
  await Promise.all(sends);
  expect(composer.getState()).toMatchObject({ draft: 'первое\nвторое\nтретье', error: expect.any(String) });
  expect(shown()).toEqual([]);
  // The draft is one text of three lines by now, yet its first two lines are still known as sends
  // of their own. The result is three messages, and the first, which was stored at the first try,
  // isn't stored again.
  await composer.sendDraft(sender);
  await thread.open();
  expect(shown()).toEqual(['первое', 'второе', 'третье']);
});

test('once a text has arrived, nothing is called unsent that the user has taken out of the field', async () => {
  await thread.open();
  tab.network.fates = ['not sent', 'answer lost'];
  await send('передумала');
  // Setting this draft overwrites the first text, which had come back unsent. That counts as
  // taking it out, so only the second text can still keep the error alive, and the catch-up finds
  // that one stored.
  await send('дошло');
  expect(composer.getState().error).toEqual(expect.any(String));
  await thread.catchUp();
  expect(composer.getState()).toMatchObject({ draft: '', error: null });
});

test('a text that had arrived before the chat was cleared holds up nothing that is written after it', async () => {
  tab.network.fates = ['answer lost'];
  await send('дошло');
  await tab.supabase.rpc('clear_chat_history_for_me', { p_conversation_id: chat });
  // The draft now has two lines. The first belongs to a row that the clearing has put out of the
  // user's sight, so the composer can't wait for it to appear in the feed.
  composer.set({ draft: `${composer.getState().draft}\nпосле` });
  await composer.sendDraft(sender);
  expect(composer.getState()).toMatchObject({ draft: '', error: null });
  expect((await stored()).map((row) => JSON.parse(row.ciphertext).text)).toEqual(['после']);
});

test('texts wait behind one that the network holds up, and all go out in the order in which they were written', async () => {
  await thread.open();
  tab.network.fates = ['held up'];
  const sends = [send('первое'), send('второе')];
  // Gives the first send time to hang, so that the third one is written while others are already
  // waiting.
  await new Promise((resolve) => setTimeout(resolve, 3000));
  sends.push(send('третье'));
  await Promise.all(sends);
  expect(composer.getState().draft).toBe('первое\nвторое\nтретье');
  // What was given up must not arrive behind the user's back.
  await new Promise((resolve) => setTimeout(resolve, 3000));
  expect(await stored()).toEqual([]);
  // A single call sends all three lines again, and each becomes its own message as it was first
  // written.
  await composer.sendDraft(sender);
  await thread.catchUp();
  expect(shown()).toEqual(['первое', 'второе', 'третье']);
}, 40_000);

test('a page that closes in the middle of a send loses nothing, and what had arrived is not doubled', async () => {
  // The first fate is for the send that succeeds. The second is for the next one, which is stored
  // but whose answer never comes.
  tab.network.fates = ['answered', 'answer lost'];
  await send('дошло');
  tab.network.delays = [3000, 3000];
  void send('дошло без ответа');
  void send('не ушло');
  composer.set({ draft: 'дописать' });
  // Two rows mean that the second text has reached the database while its send is still running.
  // The third is waiting behind it, which is the moment at which the page closes.
  await vi.waitFor(async () => expect(await stored()).toHaveLength(2));

  const next = tab.newConversation(chat);
  // Before the feed is loaded, the new page can't tell what has arrived, so it restores all three
  // texts. Opening the thread then removes the one that turns out to be stored.
  await vi.waitFor(() => expect(next.composer.getState().draft).toBe('дошло без ответа\nне ушло\nдописать'));
  await next.thread.open();
  expect(next.composer.getState()).toMatchObject({ draft: 'не ушло\nдописать', error: expect.any(String) });
  await next.composer.sendDraft(sender);
  expect((await stored()).map((row) => JSON.parse(row.ciphertext).text)).toEqual([
    ...['дошло', 'дошло без ответа', 'не ушло', 'дописать'],
  ]);
});

test('a photo to burn, sent in answer while the page closed, keeps its timer and what it answers', async () => {
  await count(1, 1);
  await thread.open();
  composer.set({ timer: VIEW_ONCE, replyTarget: thread.getState().messages[0] });
  tab.network.fates = ['not sent'];
  void send('вот', [photo()]);
  // Each try makes a new conversation and gives it 500 ms to restore the draft. If it was made too
  // early, before the draft was saved, the outer loop tries again with another one.
  await vi.waitFor(async () => {
    const { composer: next } = tab.newConversation(chat);
    await vi.waitFor(() => expect(next.getState().draft).toBe('вот'), 500);
    expect(next.getState()).toMatchObject({ timer: VIEW_ONCE, replyTarget: { text: '1' } });
  });
});

test('a photo whose answer was lost comes back with its timer, and its repeat is stored once', async () => {
  const files = [photo()];
  tab.network.fates = ['answer lost'];
  composer.set({ timer: VIEW_ONCE });
  await send('стена', files);
  expect(composer.getState()).toMatchObject({ draft: 'стена', files, timer: VIEW_ONCE });
  await composer.sendDraft(sender);
  // An array pattern also compares the length, so this proves that there is exactly one row: the
  // one from the first try, to which the repeat added nothing.
  expect(await stored()).toMatchObject([{ ephemeral_mode: 'view_once' }]);
  expect(composer.getState()).toMatchObject({ draft: '', files: [], timer: 0, error: null });
});

test('a timer holds for the photo that failed and for the one added to it, and an answer stays what it was', async () => {
  await count(1, 2);
  await thread.open();
  const [first, second] = thread.getState().messages;
  tab.network.fates = ['not sent'];
  composer.set({ timer: VIEW_ONCE, replyTarget: first });
  await send('', [photo()]);
  // The second photo joins one that has already failed, without the timer being set again. Both
  // must still burn.
  composer.set({ files: [...composer.getState().files, photo()] });
  await composer.sendDraft(sender);

  tab.network.fates = ['not sent'];
  await send('просто так');
  // The first line failed as a plain message and the second is new. The reply target chosen now
  // may apply to the new line only.
  composer.set({ draft: 'просто так\nв ответ', replyTarget: second });
  await composer.sendDraft(sender);
  const sent = (await stored()).filter(({ author_id }) => author_id === Анна.id);
  const quoted = new Map(
    sent.map((row) => [JSON.parse(row.ciphertext).text, JSON.parse(row.ciphertext).replyTo?.text]),
  );
  // The two photos become two rows with the timer, followed by the two texts without one. The
  // other user's rows were filtered out above.
  expect(sent.map((row) => row.ephemeral_mode)).toEqual(['view_once', 'view_once', null, null]);
  expect([quoted.get('просто так'), quoted.get('в ответ')]).toEqual([undefined, '2']);
});

test('what another tab writes replaces the draft, but not a file that only this tab has', async () => {
  const { composer: other } = tab.newConversation(chat);
  // A browser doesn't fire `storage` in the window that did the writing, and both composers live
  // in one window here. The event is repeated at each try, because the draft may not be saved yet.
  const tellTabs = () => window.dispatchEvent(Object.assign(new Event('storage'), { key: null }));
  // The size is overridden, so the test needs no real 60 MB.
  const video = Object.defineProperty(new File([], 'стена.mp4', { type: 'video/mp4' }), 'size', { value: 60_000_000 });
  composer.set({ draft: 'Снял', files: [video] });
  await vi.waitFor(() => {
    tellTabs();
    expect(other.getState()).toMatchObject({ draft: 'Снял', files: [] });
  });
  other.set({ draft: 'Снял стену' });
  await vi.waitFor(() => {
    tellTabs();
    // The other composer never had the video, so its empty file list must not be taken for a
    // removal.
    expect(composer.getState()).toMatchObject({ draft: 'Снял стену', files: [video] });
  });
});

test('a send that seemed to fail leaves the composer when it shows up, and can then be written again', async () => {
  tab.network.fates = ['answer lost'];
  await send('да');
  // The returned text is one line and the addition another. Opening shows the first as stored, so
  // just that line leaves the draft.
  composer.set({ draft: 'да\nи ещё' });
  await thread.open();
  expect(composer.getState()).toMatchObject({ draft: 'и ещё', error: null });
  // The same text again is a new message, not a repeat of the one that was found, so two rows are
  // expected.
  await send('да');
  expect(shown()).toEqual(['да', 'да']);
});

test('a send that fails during an edit stays out of that message, and waits with the draft until the edit ends', async () => {
  await thread.open();
  await send('в два');
  const files = [photo()];
  tab.network.fates = ['not sent'];
  // Not awaited, so that the edit begins while this send is still under way and its failure falls
  // into the edit.
  const failing = send('стена', files);
  composer.set({ draft: 'и ещё' });
  composer.startEdit(thread.getState().messages[0]);
  composer.set({ draft: 'в три' });
  await failing;
  expect(composer.getState()).toMatchObject({ draft: 'в три', files: [], error: expect.any(String) });
  // This saves the edit. Only then does the composer show what it had set aside: the failed text
  // with its photo, followed by the unfinished draft.
  await composer.sendDraft(sender);
  expect(shown()).toEqual(['в три']);
  expect(composer.getState()).toMatchObject({ draft: 'стена\nи ещё', files, editingId: null });
});

test('an edit that was stored although its answer was lost ends as soon as the message shows it', async () => {
  await thread.open();
  await send('в два');
  composer.set({ draft: 'и ещё' });
  composer.startEdit(thread.getState().messages[0]);
  composer.set({ draft: 'в три' });
  tab.network.fates = ['answer lost'];
  await composer.sendDraft(sender);
  expect(composer.getState()).toMatchObject({ draft: 'в три', error: expect.any(String) });
  // The stored text now equals the one being edited, which is how the composer can tell that the
  // edit went through. The draft from before the edit then returns.
  await thread.catchUp();
  expect(composer.getState()).toMatchObject({ editingId: null, draft: 'и ещё', error: null });
});

test('a chat that is not open finds out that a message has arrived after all', async () => {
  tab.network.fates = ['answer lost'];
  await send('дошло');
  const { composer: next } = tab.newConversation(chat);
  // No feed is opened for this conversation, so the stored row can't show up there. The composer
  // has to ask for it.
  await next.findDelivered();
  expect(next.getState()).toMatchObject({ draft: '', error: null });
});

test('an edit finds its message again after a visit elsewhere, and never becomes a new one', async () => {
  await send('в два');
  // It is the only row so far. Dating it before the 2020 rows of `count` makes it the oldest of
  // 261, out of reach of the page that opening loads.
  await server.database.query(`update public.team_chat_messages set created_at = '2019-01-01'`);
  await count(1, 260);
  await thread.open();
  while (thread.getState().hasOlder) await thread.loadOlder();
  const message = thread.getState().messages.find(({ author_id }) => author_id === Анна.id)!;
  composer.startEdit(message);
  composer.set({ draft: 'в три' });
  thread.close();
  await thread.open();
  // Makes sure that the test is about the right case: the edit can no longer find its message in
  // the thread's memory.
  expect(thread.knows(message.id)).toBe(false);
  await composer.sendDraft(sender);
  const own = async () => (await stored()).filter(({ author_id }) => author_id === Анна.id);
  expect((await own()).map(({ ciphertext }) => JSON.parse(ciphertext).text)).toEqual(['в три']);

  composer.startEdit(message);
  composer.set({ draft: 'в пять' });
  await tab.deleteForEveryone(thread, [message.id]);
  await composer.sendDraft(sender);
  // The deleted message keeps its row, so one row means that the edit wasn't stored as a new
  // message. The typed text stays in the draft and isn't lost.
  expect(await own()).toHaveLength(1);
  expect(composer.getState()).toMatchObject({ editingId: null, draft: 'в пять', error: 'Сообщение удалено' });
});

test('photos that burn go out apart, so that closing one takes nothing else along', async () => {
  composer.set({ timer: VIEW_ONCE });
  await send('кухня', [photo(), new File(['pdf'], 'смета.pdf'), photo()]);
  const bodies = (await stored()).map((row) => [row.ephemeral_mode, JSON.parse(row.ciphertext)]);
  // Three files give three rows: the PDF without a timer, and two burning photos, one of which
  // carries the text. Sorting keeps the order of the rows out of this check.
  expect(bodies.map(([mode, { text, attachments }]) => [mode, text, attachments.length]).sort()).toEqual([
    [null, '', 1],
    ['view_once', '', 1],
    ['view_once', 'кухня', 1],
  ]);
});

test('a timer waits for a photo, and media that burns is not forwarded', async () => {
  await thread.open();
  composer.set({ timer: 10 });
  await send('', [new File(['pdf'], 'смета.pdf', { type: 'application/pdf' })]);
  await send('', [photo()]);
  // The PDF goes out without a timer and doesn't use it up, so the photo sent next still gets the
  // 10 seconds.
  expect((await stored()).map((row) => row.ephemeral_ttl_seconds)).toEqual([null, 10]);
  const envelope = { conversationId: chat, authorId: Анна.id, authorName: 'Анна' };
  const refusal = tab.forwardMessages(thread.getState().messages, () => envelope);
  await expect(refusal).rejects.toThrow('Не удалось переслать');
  // The PDF comes first and could be forwarded by itself. Still two rows means that the check ran
  // over the whole batch before the first send.
  expect(await stored()).toHaveLength(2);
});

test('forwarded messages keep their order, and do not name an author who forbids it', async () => {
  await count(1, 2);
  await thread.open();
  await dataOf(Пётр.client.from('profiles').update({ block_chat_share: true }).eq('id', Пётр.id));
  const envelope = { conversationId: chat, authorId: Анна.id, authorName: 'Анна' };
  await tab.forwardMessages(thread.getState().messages, () => envelope);
  const forwardFrom = { authorName: 'Скрытый аккаунт', hidden: true };
  // The first two rows are the originals. An additional key would fail the comparison, so the
  // copies hold no id of the original either.
  expect((await stored()).slice(2).map((row) => JSON.parse(row.ciphertext))).toEqual([
    { text: '1', attachments: [], forwardFrom },
    { text: '2', attachments: [], forwardFrom },
  ]);
});

test('a reply quotes what the message says now, and nothing of a deleted one', async () => {
  await count(1, 2);
  await thread.open();
  const [first, second] = thread.getState().messages;
  composer.set({ replyTarget: first });
  await thread.receive({ ...(await stored())[0], ciphertext: messageBody('исправлено') });
  // The target was chosen before the correction, so the quote has to follow the row change and
  // can't stay a copy of the old text.
  expect(composer.getState().replyTarget).toMatchObject({ text: 'исправлено' });
  composer.set({ replyTarget: second });
  await call(Пётр, 'soft_delete_team_chat_message', { p_message_id: second.id });
  await thread.catchUp();
  expect(composer.getState().replyTarget).toBeNull();
});

test('a hidden message does not keep the chat unread', async () => {
  await count(1, 2);
  await call(Анна, 'hide_team_chat_messages', { p_message_ids: [(await stored())[1].id] });
  // Started before the thread is open, when there is no newest row to mark. The mark follows once
  // the thread tells its subscribers of one, and that row counts even when hidden.
  const stop = tab.keepMarkingRead(thread);
  await thread.open();
  await vi.waitFor(async () => expect((await tab.loadUnreadCounts(Анна.id, [chat])).get(chat) ?? 0).toBe(0));
  stop();
});
