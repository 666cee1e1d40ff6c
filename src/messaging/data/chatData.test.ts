/*
 * Runs the chat data modules as several people against one shared test server and checks what each
 * of them can send, read and hear. `openChats` signs up three people, makes a team of the first
 * two and opens a group chat and a direct one. Each person gets through `pageOf` a separate copy
 * of the modules bound to that person's client, so what one sends reaches another only through the
 * backend. After each test the channels are removed and the stubbed globals put back, while the
 * server runs until the end.
 */
import { afterAll, afterEach, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { startTestServer } from '../../../server/testing/testServer.ts';
import { messageBody } from '../../../supabase/tests/chats.ts';
import { call, dataOf, makeTeam, type Person, signUp } from '../../../supabase/tests/people.ts';

const server = await startTestServer();
/**
 * Kept before a test stubs `fetch`, so that the stub can still reach the server without calling
 * itself.
 */
const ordinaryFetch = globalThis.fetch;
const pages: { supabase: { removeAllChannels(): unknown } }[] = [];

afterEach(async () => {
  // `splice(0)` empties the list as it hands the pages over, so the next test's cleanup starts
  // with none of them.
  await Promise.all(pages.splice(0).map(({ supabase }) => supabase.removeAllChannels()));
  vi.unstubAllGlobals();
});
afterAll(() => server.close());

/** The data layer as one person's page has it, with a backend client of its own. */
async function pageOf(person: Person) {
  // The order matters: without the reset, the imports below would give the modules cached for the
  // previous person, with that person's client inside.
  vi.resetModules();
  vi.stubGlobal('WebSocket', WebSocket);
  // `doMock` isn't hoisted as `vi.mock` is, so the factory can use `person`, but it affects only
  // imports that come after it.
  vi.doMock('../../core/backend/client.ts', () => ({ supabase: person.client }));
  const page = {
    supabase: person.client,
    ...(await import('./attachments.ts')),
    ...(await import('./callLog.ts')),
    ...(await import('./channels.ts')),
    ...(await import('./chatLists.ts')),
    ...(await import('./chatPreviews.ts')),
    ...(await import('./conversations.ts')),
    ...(await import('./editMessage.ts')),
    ...(await import('./ephemeralMedia.ts')),
    ...(await import('./history.ts')),
    ...(await import('./messageActions.ts')),
    ...(await import('./messageDecode.ts')),
    ...(await import('./sendMessage.ts')),
  };
  pages.push(page);
  return {
    ...page,
    id: person.id,
    // `more` is spread last and so wins over the defaults; this is how a test sets its own text,
    // files or message id.
    send: async (conversationId: string, more: Partial<Parameters<typeof page.sendConversationMessage>[0]>) =>
      (await page.sendConversationMessage({
        conversationId,
        authorId: person.id,
        authorName: 'Имя',
        text: '',
        ...more,
      }))!,
    // Gives the newest page as stored: what a user hid or cleared is not filtered out here.
    read: async (conversationId: string) => page.decodeMessages(null, await page.loadMessagePage(conversationId)),
  };
}

async function openChats() {
  const people = await signUp(server, 'anna', 'petr', 'stranger');
  const team = await makeTeam(people.anna, people.petr);
  // One after another on purpose: the module reset and the mock are shared, and overlapping calls
  // could bind one person's modules to another's client.
  const [anna, petr, stranger] = [await pageOf(people.anna), await pageOf(people.petr), await pageOf(people.stranger)];
  const [group, direct] = [await anna.ensureTeamGroupConversation(team), await anna.openOrCreateDirectChat(petr.id)];
  return { people, anna, petr, stranger, team, group, direct };
}

const photo = () => new File(['точки'], 'объект.jpg', { type: 'image/jpeg' });

test('a message whose answer was lost is stored once when it is sent again', async () => {
  const { anna, petr, direct } = await openChats();
  // The id is chosen here, so both sends carry the same one and the second can be matched to the
  // row of the first.
  const message = { id: crypto.randomUUID(), text: 'Смета', files: [photo()] };
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    // The request is carried out before the error is thrown, so the message is stored and only its
    // answer is lost. Requests to addresses without the table's name get their answer as usual.
    const answer = await ordinaryFetch(...request);
    if (String(request[0]).includes('team_chat_messages')) throw new TypeError('Load failed');
    return answer;
  });
  await expect(anna.send(direct, message)).rejects.toThrow();
  vi.stubGlobal('fetch', ordinaryFetch);

  const row = await anna.send(direct, message);
  const stored = await petr.read(direct);
  // An array in `toMatchObject` must also match in length, so a second copy would fail here. The
  // equal times show that the repeated send answers with the stored row.
  expect(stored).toMatchObject([{ id: message.id, text: 'Смета', created_at: row.created_at }]);
  const { blob, name } = await petr.downloadChatAttachment(null, stored[0].attachments[0]);
  expect([name, blob.type, await blob.text()]).toEqual(['объект.jpg', 'image/jpeg', 'точки']);
});

test('paging skips and repeats nothing, though many messages share their time', async () => {
  const { anna, direct } = await openChats();
  await server.database.query(
    `insert into team_chat_messages (conversation_id, author_id, author_name, ciphertext, nonce)
     select $1, $2, 'Анна', $3, 'plain' from generate_series(1, 150)`,
    [direct, anna.id, messageBody('Да')],
  );
  // Leaves at most three distinct times among 150 messages: an id that starts with "a" has code
  // 97, and 97 % 3 adds 1 microsecond. A cursor passed through a `Date` would lose that
  // difference, as it holds only milliseconds.
  await server.database.query(
    `update team_chat_messages set created_at = now() + (ascii(id::text) % 3) * interval '1 microsecond'
     where conversation_id = $1`,
    [direct],
  );
  const loaded = await anna.loadMessagePage(direct);
  // A page is oldest first, so `loaded[0]` is the cursor for the one before it. With pages of 60
  // the reads give 60, 60, 30 and 0 rows, the last showing that nothing follows the end.
  for (let page = 0; page < 3; page++) loaded.unshift(...(await anna.loadMessagePage(direct, loaded[0])));
  const { rows } = await server.database.query(
    'select id from team_chat_messages where conversation_id = $1 order by created_at, id',
    [direct],
  );
  expect(loaded.map(({ id }) => ({ id }))).toEqual(rows);
});

test('others hear of a message by its id and one ping, and of an edit without a ping', async () => {
  const { anna, petr, team, group } = await openChats();
  const heard: unknown[] = [];
  for (const name of [petr.teamChatChannelName(group), petr.inboxChannelName(petr.id)]) {
    // Waits for each subscription, since a broadcast sent before the channel is joined would be
    // missed.
    await new Promise<void>((joined) =>
      petr.listenToChannel(name, {
        onBroadcast: (event, payload) => heard.push([event, payload]),
        onStatus: (status) => status === 'SUBSCRIBED' && joined(),
      }),
    );
  }
  const { id } = await anna.send(group, { workspaceId: team, text: 'В восемь' });
  const ping = ['ping', { conversationId: group, authorId: anna.id, kind: 'team' }];
  // The two events come over different channels, so either may be first.
  await expect.poll(() => heard).toEqual(expect.arrayContaining([['msg', { id }], ping]));

  const previous = { text: 'В восемь', attachments: [] };
  // Nothing differs from `previous`, so nothing is written or announced; otherwise the check of
  // `heard` below would find one more event.
  expect(await anna.editConversationMessage({ messageId: id, ...previous, previous })).toBeNull();
  await anna.editConversationMessage({ messageId: id, text: 'В девять', attachments: [], previous });
  // Skips the message and its ping; a ping caused by the edit would show up beside `msg_edit`.
  await expect.poll(() => heard.slice(2)).toEqual([['msg_edit', { id }]]);
  expect(await petr.read(group)).toMatchObject([{ text: 'В девять', edited: true }]);
  // Anna listens to nothing, so a channel left here would be one that sending had opened and not
  // removed.
  expect(anna.supabase.getChannels()).toEqual([]);
});

test('a channel that is left can be joined again at once', async () => {
  const { anna, petr, direct } = await openChats();
  const name = petr.teamChatChannelName(direct);
  const heard: string[] = [];
  const join = () =>
    new Promise<() => void>((joined) => {
      const leave = petr.listenToChannel(name, {
        onBroadcast: (event) => heard.push(event),
        onStatus: (status) => status === 'SUBSCRIBED' && joined(leave),
      });
    });
  // Leaves without waiting and joins the same name right away. One "typing" is expected: the first
  // listener must stay silent and the second must hear.
  (await join())();
  await join();
  await anna.broadcastToChannel(name, 'typing', {});
  await expect.poll(() => heard).toEqual(['typing']);
});

test('a stranger and a removed member get no text and no file, and can write nothing', async () => {
  const { people, anna, petr, stranger, team, group } = await openChats();
  const { id } = await anna.send(group, { workspaceId: team, text: 'Цены', files: [photo()] });
  // Read while Petr is still a member, so the downloads below are refused for a real attachment.
  const [{ attachments }] = await petr.read(group);
  const membership = await dataOf(anna.supabase.from('team_members').select('id').eq('member_id', petr.id).single());
  await call(people.anna, 'remove_team_member', { p_row_id: membership.id });

  // Petr had access and lost it, the stranger never had any. For both, reads come back empty,
  // while downloads and writes fail.
  for (const outsider of [petr, stranger]) {
    expect(await outsider.read(group)).toEqual([]);
    expect(await outsider.loadMessageRow(group, id)).toBeNull();
    expect(await outsider.loadTeamChatList([team], outsider.id)).toEqual([]);
    await expect(outsider.downloadChatAttachment(null, attachments[0])).rejects.toThrow();
    await expect(outsider.send(group, { workspaceId: team, text: 'Я тут' })).rejects.toThrow();
    await expect(outsider.toggleMessageReaction({ messageId: id, emoji: '👍' })).rejects.toThrow();
    await expect(outsider.editConversationMessage({ messageId: id, text: 'Нет', attachments })).rejects.toThrow();
    // Nor does an id that is taken hand over the message that has it.
    await expect(outsider.send(group, { id, workspaceId: team, text: 'Цены' })).rejects.toThrow();
  }
});

// One case is stored as `view_once` without a time limit, the other as `timed` with 30 seconds.
// Neither waits for a timer: the test burns the photo itself.
test.each([{ viewOnce: true }, { timerSec: 30 }])(
  'a photo sent with %j opens once and is gone after',
  async (burns) => {
    const { anna, petr, direct } = await openChats();
    const { id } = await anna.send(direct, { files: [photo()], ...burns });
    const [{ attachments }] = await petr.read(direct);
    const download = (page: typeof anna) => page.downloadChatAttachment(null, attachments[0]);
    // The recipient already has the attachment's details, but gets no file until the message is
    // opened.
    await expect(download(petr)).rejects.toThrow();

    expect(await petr.beginEphemeralMedia(id)).toMatchObject({ first_open: true });
    expect(await (await download(petr)).blob.text()).toBe('точки');
    await petr.consumeEphemeralMedia(id);

    expect(await petr.beginEphemeralMedia(id)).toMatchObject({ first_open: false });
    // Burning holds for the sender too: the message stays with a replacement text, and details
    // kept from before no longer fetch the file.
    for (const page of [anna, petr]) {
      expect(await page.read(direct)).toMatchObject([{ text: 'Фото сгорело', attachments: [] }]);
      await expect(download(page)).rejects.toThrow();
    }
  },
);

test('the list previews a quiet chat beside a lively one, and neither shows nor counts what was deleted', async () => {
  const { anna, petr, team, group, direct } = await openChats();
  await anna.send(direct, { text: 'Позвони мне' });
  const mistake = await anna.send(direct, { text: 'Пароль 1234' });
  await anna.deleteMessagesForAll([mistake.id]);
  // For two chats the preview batch is max(40, 4 × 2) = 40 rows, so 45 newer group messages fill
  // it and the direct chat has to be read alone.
  await server.database.query(
    `insert into team_chat_messages (conversation_id, workspace_id, author_id, author_name, ciphertext, nonce)
     select $1, $2, $3, 'Анна', $4, 'plain' from generate_series(1, 45)`,
    [group, team, anna.id, messageBody('Да')],
  );
  const chats = [...(await petr.loadDirectChatList(petr.id)), ...(await petr.loadTeamChatList([team], petr.id))];
  expect(await petr.attachChatPreviews(chats, petr.id)).toMatchObject([
    { otherId: anna.id, name: 'anna', preview: 'Позвони мне', unreadCount: 1 },
    { workspaceId: team, preview: 'Да', unreadCount: 45 },
  ]);
});

test('a call that both sides record stands in the chat once', async () => {
  const { anna, petr, direct } = await openChats();
  const about = { conversationId: direct, callId: crypto.randomUUID(), callerId: anna.id, startedAt: Date.now() };
  // 65.9 seconds must come back as 65: the fraction is dropped, not rounded up.
  const call = { ...about, kind: 'audio', outcome: 'completed', durationSec: 65.9 } as const;
  // Both sides write at the same time with one `callId`; only the author differs.
  await Promise.all([anna, petr].map((page) => page.logDirectCallEvent({ ...call, authorId: page.id })));
  expect(await petr.read(direct)).toMatchObject([{ callEvent: { outcome: 'completed', durationSec: 65 } }]);
});
