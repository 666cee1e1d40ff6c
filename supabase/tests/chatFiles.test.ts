/*
 * Checks who can store, open and lose the files of a team chat, by acting as signed-in people
 * against a test server. Each test starts with four people, a team of three of them and its group
 * chat, held in shared variables that beforeEach refills, while one server serves the whole run. A
 * test uploads a file, usually names it in a message, and then asks `readers` who can still
 * download it. Steps such as moving an expiry or storing an oversized message go straight to the
 * database.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeEach, describe, expect, test } from 'vitest';
import { startJobs } from '../../server/functions/jobs.ts';
import { startTestServer } from '../../server/testing/testServer.ts';
import { messageBody, say } from './chats.ts';
import { call, dataOf, makeTeam, type Person, refusalOf, signUp } from './people.ts';

const server = await startTestServer();
afterAll(() => server.close());

let anna: Person;
let boris: Person;
let vera: Person;
let stranger: Person;
let team: string;
let chat: string;

beforeEach(async () => {
  // Глеб signs up like the others but is left out of makeTeam, which is what makes him the
  // stranger.
  ({ Анна: anna, Борис: boris, Вера: vera, Глеб: stranger } = await signUp(server, 'Анна', 'Борис', 'Вера', 'Глеб'));
  team = await makeTeam(anna, boris, vera);
  chat = await call(anna, 'ensure_team_group_conversation', { p_workspace_id: team });
});

const files = (person: Person) => person.client.storage.from('chat-attachments');

/**
 * Resolves to undefined on a refusal instead of throwing, so that a test can expect either
 * outcome. The random name keeps uploads apart; the folder is the team and its chat unless a test
 * tries another place.
 */
async function upload(person: Person, folder = `${team}/${chat}`): Promise<string | undefined> {
  const path = `team-chat/${folder}/${randomUUID()}.jpg`;
  const { error } = await files(person).upload(path, new Blob(['photo']), { contentType: 'image/jpeg' });
  return error ? undefined : path;
}

/** Names of those who can open the file. */
async function readers(path: string): Promise<string> {
  // The order of this object is the order of the names in the answer, whichever download ends
  // first, because Promise.all keeps positions. If Anna and Boris can open the file, ['anna'],
  // ['boris'], [] and [] flatten to 'anna boris'; if nobody can, the result is an empty string.
  const people = { anna, boris, vera, stranger };
  const able = await Promise.all(
    Object.entries(people).map(async ([name, person]) => ((await files(person).download(path)).data ? [name] : [])),
  );
  return able.flat().join(' ');
}

/**
 * The id is drawn here because the caller needs it for later calls; `say` spreads these fields
 * last, so they replace its own id and its body without attachments.
 */
async function sendPhoto(person: Person, path: string, more: Record<string, unknown>): Promise<string> {
  const id = randomUUID();
  const attachments = [{ name: 'photo.jpg', type: 'image/jpeg', size: 5, path, nonce: 'plain' }];
  const ciphertext = messageBody('', { attachments });
  await dataOf(say(person, chat, 'Фото', { id, workspace_id: team, ciphertext, ...more }));
  return id;
}

test('files go into conversations of one’s own, and members read them', async () => {
  const path = (await upload(boris)) as string;
  expect(await readers(path)).toBe('anna boris vera');
  expect(await upload(stranger)).toBeUndefined();
  // Three wrong places for a member: the prefix `direct` with the id of a team's chat, the right
  // team with an unknown chat, and a folder whose name is no id.
  expect(await upload(boris, `direct/${chat}`)).toBeUndefined();
  expect(await upload(boris, `${team}/${randomUUID()}`)).toBeUndefined();
  expect(await upload(boris, `${team}/plans`)).toBeUndefined();
  // The answer is an empty list and not an error: nothing was removed, although Boris uploaded the
  // file himself.
  expect((await files(boris).remove([path])).data).toEqual([]);

  // Called with a member's id, this also ends Vera's access to files from before, as the next
  // check shows.
  await dataOf(anna.client.rpc('rotate_team_chat_keys', { p_workspace_id: team, p_member_id: vera.id }));
  expect(await readers(path)).toBe('anna boris');
});

test('a photo to be seen once opens for one person, and after that for nobody', async () => {
  const path = (await upload(anna)) as string;
  const id = await sendPhoto(anna, path, { ephemeral_mode: 'view_once', ephemeral_media_kind: 'image' });
  expect(await readers(path)).toBe('anna');
  const begin = (person: Person) => call<object>(person, 'begin_ephemeral_chat_media', { p_message_id: id });
  const consume = (person: Person) => person.client.rpc('consume_ephemeral_chat_media', { p_message_id: id });

  // This has to come before the first `begin`, since the refusal is about a photo that nobody has
  // opened yet.
  expect(await refusalOf(consume(boris))).toBe('Это вложение ещё не открывали.');
  await expect(begin(anna)).rejects.toThrow('Это вложение нельзя открыть.');
  const first = await begin(boris);
  expect(first).toMatchObject({ first_open: true, expires_at: null, consumed_at: null });
  // Vera's call succeeds with the same data, but the file stays with Boris, who was first: the
  // next check does not list her.
  expect(await begin(vera)).toEqual({ ...first, first_open: false });
  expect(await readers(path)).toBe('anna boris');

  const burned = await dataOf(consume(boris));
  expect(burned).toMatchObject({
    id,
    nonce: 'burned',
    ciphertext: '',
    notify_preview: null,
    ephemeral_media_kind: 'image',
  });
  // Asking a second time gives the same burned message and no refusal, so a repeated request
  // changes nothing. After that even the sender can no longer open the file.
  expect(await dataOf(consume(boris))).toEqual(burned);
  expect(await readers(path)).toBe('');
});

test('a timed photo is there for members until its time is up', async () => {
  const path = (await upload(anna)) as string;
  const timed = { ephemeral_mode: 'timed', ephemeral_ttl_seconds: 30, ephemeral_media_kind: 'image' };
  const id = await sendPhoto(anna, path, timed);
  await call(boris, 'begin_ephemeral_chat_media', { p_message_id: id });
  expect(await readers(path)).toBe('anna boris vera');
  // Moves the end to the present instead of waiting 30 seconds. The downloads below come after
  // that moment, so they fail for the members, while the sender keeps access.
  await server.database.query('update team_chat_messages set ephemeral_expires_at = now() where id = $1', [id]);
  expect(await readers(path)).toBe('anna');
});

test('a message takes no more files than it has room for; one from before can still be edited and deleted', async () => {
  // The attachments are empty objects, since it is their number that counts here.
  const body = (text: string, count: number) =>
    messageBody(text, { attachments: Array.from({ length: count }, () => ({})) });
  const refusal = 'В одном сообщении может быть до 500 файлов. Отправьте остальные следующим.';
  expect(await refusalOf(say(anna, chat, '', { workspace_id: team, ciphertext: body('', 501) }))).toBe(refusal);

  const id = randomUUID();
  // Under this role ordinary triggers do not fire, so a message with 600 files gets in as if it
  // had been written before the limit. `set local` ends with the transaction, and the edits below
  // meet the triggers again.
  await server.database.transaction(async ({ query }) => {
    await query('set local session_replication_role = replica');
    await query(
      `insert into team_chat_messages (id, conversation_id, workspace_id, author_id, author_name, ciphertext, nonce)
       values ($1, $2, $3, $4, 'Анна', $5, 'plain')`,
      [id, chat, team, anna.id, body('Смета', 600)],
    );
  });
  const edit = (ciphertext: string) =>
    anna.client.from('team_chat_messages').update({ ciphertext }).eq('id', id).select('id').single();
  // Above the limit an edit may keep the number of files but not raise it: 601 against the stored
  // 600 is refused, while 600 with a new text goes through.
  expect(await refusalOf(edit(body('Смета', 601)))).toBe(refusal);
  await dataOf(edit(body('Смета на май', 600)));
  await call(anna, 'soft_delete_team_chat_messages', { p_message_ids: [id] });
});

describe('a deleted message', () => {
  test('takes its files along at once, also for those who hold their address', async () => {
    const path = (await upload(anna)) as string;
    const id = await sendPhoto(anna, path, {});
    // Signed for an hour, so that the 400 below comes from the deletion and not from an address
    // that ran out.
    const { signedUrl } = await dataOf(files(boris).createSignedUrl(path, 3600));
    expect((await fetch(signedUrl)).status).toBe(200);
    const jobs = await startJobs({ database: server.database, url: server.url }, 'supabase');
    await call(anna, 'soft_delete_team_chat_messages', { p_message_ids: [id] });
    expect(await readers(path)).toBe('');
    expect((await fetch(signedUrl)).status).toBe(400);
    // A `select from` without columns still returns one empty row per match, so the number of rows
    // is the number of stored objects. It is polled because the object may go later than the
    // access to it.
    const stored = async () =>
      (await server.database.query('select from storage.objects where name = $1', [path])).rows.length;
    await expect.poll(stored).toBe(0);
    await jobs.close();
  });

  test('takes a file along once, however many others are deleted that name it', async () => {
    const path = (await upload(anna)) as string;
    const ids = await Promise.all(Array.from({ length: 5 }, () => sendPhoto(anna, path, {})));
    await call(anna, 'soft_delete_team_chat_messages', { p_message_ids: ids });
    expect(await readers(path)).toBe('');
    // This test starts no jobs, so what the deletion noted down is still in the table to be
    // counted: five messages, one row.
    const { rows } = await server.database.query('select from file_removals where prefix = $1', [path]);
    expect(rows).toHaveLength(1);
  });

  test('takes nobody else’s file along, though it names it', async () => {
    const path = (await upload(anna)) as string;
    // Boris names Anna's file in a view-once message of his own. Neither sending nor deleting it
    // may change who can open the file, so all three members still read it at the end.
    const id = await sendPhoto(boris, path, { ephemeral_mode: 'view_once', ephemeral_media_kind: 'image' });
    await call(boris, 'soft_delete_team_chat_messages', { p_message_ids: [id] });
    expect(await readers(path)).toBe('anna boris vera');
  });
});
