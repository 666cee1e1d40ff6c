/*
 * Drives a running server past its allowances and checks both sides of each border: what still
 * passes and what is refused. Questions to the models, uploads, long records, wrong codes,
 * repeated invitations and calls are counted per account, so new people are signed up before each
 * test. The server and its database are shared, and time passes by moving stored dates back. Some
 * tests empty or shift account_uses for everybody, so these tests must not run side by side.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { beforeEach, expect, test } from 'vitest';
import { setFileLimits } from '../../server/storage/fileLimits.ts';
import { MODEL_LIMIT } from '../../src/assistant/engine/orchestrator/withoutModel.ts';
import { answerJson, words } from '../functions/_shared/testing/modelPeer.ts';
import { serverWithModels } from '../functions/_shared/testing/serverWithModels.ts';
import { ask, chatRequest } from '../functions/orchestrator/testing/askAssistant.ts';
import { call, dataOf, makeTeam, type Person, refusalOf, signUp } from './people.ts';
import { stayWithinHour } from './stayWithinHour.ts';

// Uses are counted by the hour. If the clock struck in the middle of a test, a request that should
// be refused would find a fresh hour and pass.
stayWithinHour();
/**
 * The first number holds within one hour, the second over a longer time: with 2/3, two questions
 * pass now and one more an hour later.
 */
const { server, model } = await serverWithModels(({ address }) => ({
  ASSISTANT_API_URL: address,
  ASSISTANT_MODEL: 'small',
  ASSISTANT_LIMITS: '2/3',
  SPEECH_MODEL: 'ears',
  SPEECH_LIMITS: '1/9',
  IMAGE_MODEL: 'brush',
  IMAGE_LIMITS: '1/9',
}));

let anna: Person;
let boris: Person;
let home: string;
// Reading the space with single works because a newly signed up Анна sees exactly one.
beforeEach(async () => {
  ({ Анна: anna, Борис: boris } = await signUp(server, 'Анна', 'Борис'));
  home = (await dataOf(anna.client.from('workspaces').select('id').single())).id;
});

/**
 * Calls the function by plain fetch so that the status can be checked together with the body. No
 * content type is set, because for a form fetch has to write it itself with the boundary of the
 * parts.
 */
async function post(name: string, body: FormData | string): Promise<[number, { error?: string }]> {
  const token = (await anna.client.auth.getSession()).data.session?.access_token;
  const headers = { Authorization: `Bearer ${token}` };
  const response = await fetch(`${server.url}/functions/v1/${name}`, { method: 'POST', headers, body });
  return [response.status, await response.json()];
}

test('whoever has talked enough is told so in the chat, and still gives orders', async () => {
  const say = async (message: string, more: object = {}) =>
    (await ask(server, anna, chatRequest({ message, workspace_id: home, ...more }))).answer;
  // Makes the uses of all accounts an hour older, which stands for waiting.
  const lastHour = () => server.database.query("update account_uses set hour = hour - interval '1 hour'");
  for (const reply of ['Раз', 'Два']) {
    model.replies.push(words(reply));
    expect((await say('Расскажи о себе')).user_message).toBe(reply);
  }
  // No reply is queued for this question, since the refusal must come without asking the model.
  expect((await say('Расскажи о себе')).user_message).toBe(MODEL_LIMIT);
  expect((await say('Расскажи о себе', { request_id: randomUUID() })).user_message).toBe(MODEL_LIMIT);
  // A plain order is understood without the model, so it gives its draft while the limit is still
  // reached.
  expect((await say('создай задачу: купить цемент')).proposed_actions).toMatchObject([{ type: 'CREATE_TASK_DRAFT' }]);

  await lastHour();
  model.replies.push(words('Три'));
  expect((await say('Расскажи о себе')).user_message).toBe('Три');
  // This hour is empty again, but 2 + 1 questions have used up the longer allowance of 3, so the
  // fourth is refused.
  await lastHour();
  expect((await say('Расскажи о себе')).user_message).toBe(MODEL_LIMIT);
  // Three answered questions, three requests: neither the refusals nor the order reached the
  // model.
  expect(model.received).toHaveLength(3);
});

test('many requests at once pass no further', async () => {
  // There are replies enough for all twelve, so the limit alone can hold the number down to two.
  // Checking the count first and raising it afterwards would let several through at once.
  model.replies.push(...Array.from({ length: 12 }, () => words('Да')));
  const asked = chatRequest({ message: 'Расскажи о себе', workspace_id: home });
  await Promise.all(Array.from({ length: 12 }, () => ask(server, anna, asked)));
  expect(model.received).toHaveLength(2);
});

test('recordings and pictures have their own counts', async () => {
  const voice = new FormData();
  voice.set('file', new Blob(['aaaaa'], { type: 'audio/mp4' }));
  model.replies.push(answerJson({ text: 'Купи цемент' }));
  expect((await post('doroz-stt', voice))[0]).toBe(200);
  expect(await post('doroz-stt', voice)).toEqual([429, { error: expect.stringContaining('надиктовали') }]);

  // The spoken minute is used up by now, and the first picture still passes.
  const picture = JSON.stringify({ query: 'кот', workspace_id: home });
  model.replies.push(answerJson({ data: [{ b64_json: 'iVBORw0KGgoAAAANSUhEUg==' }] }));
  expect((await post('search-image', picture))[0]).toBe(200);
  expect(await post('search-image', picture)).toEqual([429, { error: expect.stringContaining('картинок') }]);
});

test('nobody fills the storage', async () => {
  const store = (person: Person, megabytes: number) =>
    person.client.storage
      .from('chat-attachments')
      .upload(`generated/${randomUUID()}.bin`, Buffer.alloc(megabytes * 1024 * 1024));
  // The first number is the largest single attachment and the second what one account may upload
  // within an hour, both in megabytes. The third does not come into play here.
  await setFileLimits(server.database, [2, 3, 9]);
  expect(await refusalOf(store(anna, 2.1))).toMatch(/maximum allowed size/);
  expect(await refusalOf(store(anna, 2))).toBeUndefined();
  // 2 + 1 fills the 3 megabytes exactly, which also shows that the refused file of 2.1 was not
  // counted. The next one would make 4.
  expect(await refusalOf(store(anna, 1))).toBeUndefined();
  expect(await refusalOf(store(anna, 1))).toBe('Вы загрузили очень много файлов. Продолжите через час или завтра.');
  expect(await refusalOf(store(boris, 1))).toBeUndefined();
});

test('pictures that replace smaller ones of days ago count like new ones', async () => {
  await setFileLimits(server.database, [2, 3, 9]);
  const keep = (name: string, megabytes: number) =>
    anna.client.storage.from('avatars').upload(`${anna.id}/avatar.${name}`, Buffer.alloc(megabytes * 1024 * 1024), {
      upsert: true,
      contentType: 'image/png',
    });
  await dataOf(keep('png', 0.01));
  await dataOf(keep('jpg', 0.01));
  // Now both pictures look two days old, so what they weighed then no longer matters for this
  // hour.
  await server.database.query(
    "update storage.objects set created_at = created_at - interval '2 days', updated_at = updated_at - interval '2 days'",
  );
  // Three megabytes pass although a chat attachment may have only two; the size of a single avatar
  // is not held by that number. The second replacement would make 6 of 3. Counted by the day of
  // their first upload, both would go through.
  expect(await refusalOf(keep('png', 3))).toBeUndefined();
  expect(await refusalOf(keep('jpg', 3))).toBe('Вы загрузили очень много файлов. Продолжите через час или завтра.');
});

test('thousands of tiny files fill no disk, whatever they say of their kind', async () => {
  await setFileLimits(server.database, [2, 1, 9]);
  // The content type carries 6000 characters of its own behind a file of one byte.
  const keep = (name: string) =>
    anna.client.storage
      .from('chat-attachments')
      .upload(`generated/${name}`, Buffer.alloc(1), { contentType: `image/png;${randomBytes(3000).toString('hex')}` });
  expect(await refusalOf(keep(randomUUID()))).toBeUndefined();
  const { rows } = await server.database.query<{ size: number }>(
    'select length(metadata::text) as size from storage.objects where owner_id = $1',
    [anna.id],
  );
  // The file is accepted, but its long content type must not end up in the stored row, where it
  // would take space that nobody counts.
  expect(rows[0].size).toBeLessThan(500);
  // By their bytes these files are far below the one megabyte allowed. With the first and the next
  // upload they are 132, so a file has to weigh nearly 8 kilobytes in the count, however small it
  // is, for the refusal to come.
  await server.database.query(
    `insert into storage.objects (bucket_id, name, owner_id, metadata)
     select 'chat-attachments', 'generated/tiny-' || at, $1::text, '{"size": 1}' from generate_series(1, 130) as at`,
    [anna.id],
  );
  expect(await refusalOf(keep(randomUUID()))).toBe('Вы загрузили очень много файлов. Продолжите через час или завтра.');
});

test('whoever has stored thousands of files waits no longer for the next one', async () => {
  const { query } = server.database;
  const dora = (await signUp(server, 'Дора')).Дора;
  // Nine days old, these files lie outside the allowance; what matters is whether an upload still
  // reads through them.
  await query(
    `insert into storage.objects (bucket_id, name, owner_id, metadata, created_at, updated_at)
     select 'chat-attachments', 'generated/old-' || at, $1::text, '{"size": 1}', now() - interval '9 days', now() - interval '9 days'
     from generate_series(1, 5000) as at`,
    [dora.id],
  );
  // Measures work in rows and not in time, so the result does not depend on the speed of the
  // machine. PostgreSQL publishes these counters with a delay, hence the forced flush before
  // reading.
  const filesRead = async () => {
    await query('select pg_stat_force_next_flush()', []);
    const read = `select (seq_tup_read + idx_tup_fetch)::int as read from pg_stat_user_tables
      where schemaname = 'storage' and relname = 'objects'`;
    return (await query<{ read: number }>(read, [])).rows[0].read;
  };
  const before = await filesRead();
  await dataOf(dora.client.storage.from('chat-attachments').upload('generated/new.bin', Buffer.alloc(1)));
  // The counters run on from earlier tests, so the difference counts. Going through all the files
  // of this account would add at least 5000.
  expect((await filesRead()) - before).toBeLessThan(1000);
});

test('long documents and their versions count with the files', async () => {
  await setFileLimits(server.database, [2, 3, 9]);
  const [carl] = Object.values(await signUp(server, 'Карл'));
  const { id: workspace_id } = await dataOf(carl.client.from('workspaces').select('id').limit(1).single());
  // Half a million bytes make a million characters in hex, about one megabyte for each version.
  // Random text keeps compression from making it small.
  const content = randomBytes(500_000).toString('hex');
  const document = { workspace_id, title: 'Договор', content };
  const { id } = await dataOf(carl.client.from('documents').insert(document).select('id').single());
  // Sends the title alone, yet the whole document has to count again with its new version.
  const rename = (title: string) => refusalOf(carl.client.from('documents').update({ title }).eq('id', id));
  const refusals: unknown[] = [];
  // What is shorter than a portion counts by chance, so one may still fit behind a refused one.
  for (const title of ['Первый', 'Второй', 'Третий', 'Четвёртый', 'Пятый']) refusals.push(await rename(title));
  // Does not say which rename is refused, only that one of the five is; the first must still fit.
  expect(refusals).toContain('Вы загрузили очень много файлов. Продолжите через час или завтра.');
  expect(refusals[0]).toBeUndefined();
});

test('a long text in many records and many short records count with the files as well', async () => {
  await setFileLimits(server.database, [2, 1, 9]);
  const tasks = anna.client.from('tasks');
  // Two hex characters come from one byte, so halving gives a description of exactly the size
  // asked for.
  const task = (size: number) => ({
    workspace_id: home,
    title: 'Стяжка',
    description: randomBytes(size / 2).toString('hex'),
  });
  // Stops at the first refusal and gives undefined when there is none within the most allowed
  // tries. Emptying account_uses lets the next round start from zero.
  const untilRefused = async (most: number, write: () => PromiseLike<{ data: unknown; error: Error | null }>) => {
    let refusal: string | undefined;
    for (let sent = 0; sent < most && !refusal; sent++) refusal = await refusalOf(write());
    await server.database.query('delete from account_uses');
    return refusal;
  };
  // The first round writes many short records, up to 3.6 megabytes against an allowance of one.
  // The second needs the tasks that the first left behind: one update puts the long text into all
  // of them at once.
  const refusals = [
    await untilRefused(400, () => tasks.insert(task(9000))),
    await untilRefused(40, () => tasks.update(task(90_000)).eq('workspace_id', home)),
  ];
  // A round without a refusal would put undefined into the set and fail the comparison.
  expect(new Set(refusals)).toEqual(new Set(['Вы загрузили очень много файлов. Продолжите через час или завтра.']));
});

test('whoever has uploaded many files, and saves a long document all day, goes on working', async () => {
  await setFileLimits(server.database, [2, 40, 60]);
  const upload = (megabytes: number) =>
    anna.client.storage
      .from('chat-attachments')
      .upload(`generated/${randomUUID()}.bin`, Buffer.alloc(megabytes * 1024 * 1024));
  // 20 files of 2 megabytes fill the 40 of the hour exactly, so one more megabyte is refused.
  for (let count = 0; count < 20; count++) await dataOf(upload(2));
  expect(await refusalOf(upload(1))).toBe('Вы загрузили очень много файлов. Продолжите через час или завтра.');

  const documents = anna.client.from('documents');
  const { id } = await dataOf(documents.insert({ workspace_id: home, title: 'Смета' }).select('id').single());
  // Sixty saves of a million characters would not fit beside the files in either number. They must
  // pass all the same: a used up allowance for files does not stop the work on a document.
  for (let count = 0; count < 60; count++) {
    const content = randomBytes(500_000).toString('hex');
    expect(await refusalOf(documents.update({ content }).eq('id', id))).toBeUndefined();
  }
});

test('a picture that travels inside a message to the assistant counts as well', async () => {
  // The sum below goes over all accounts, so uses left by earlier tests have to go first.
  await server.database.query('delete from account_uses');
  // Base64 turns 3 bytes into 4 characters: 3,000,000 bytes travel as 4,000,000, about 3900
  // kilobytes.
  const original_attachments = [{ url: `data:image/png;base64,${randomBytes(3_000_000).toString('base64')}` }];
  const ids = { request_id: randomUUID(), user_message_id: randomUUID() };
  model.replies.push(words('Кот'));
  await ask(server, anna, chatRequest({ message: 'Кто это?', workspace_id: home, original_attachments, ...ids }));
  const { rows } = await server.database.query<{ size: number }>(
    "select sum(times)::int as size from account_uses where what = 'kilobytes'",
  );
  expect(rows[0].size).toBeGreaterThan(3500);
});

test('answers of the assistant do not pile up', async () => {
  // One request for each of the last 700 minutes, the newest written last. Nothing but this
  // statement runs before the count, so the database itself does the trimming.
  await server.database.query(
    `insert into doroz_requests (id, user_id, created_at)
     select gen_random_uuid(), $1, now() - number * interval '1 minute' from generate_series(700, 1, -1) number`,
    [anna.id],
  );
  const { rows } = await server.database.query(
    "select count(*)::int as kept, max(created_at) > now() - interval '2 minutes' as newest from doroz_requests where user_id = $1",
    [anna.id],
  );
  // The row of one minute ago is among those kept, so the surplus was not taken from the new end.
  expect(rows).toEqual([{ kept: 501, newest: true }]);
});

test('of the devices of a person the newest 20 get pushes', async () => {
  // Registered one after another, so that the order of their age is certain.
  for (let number = 1; number <= 22; number += 1) {
    await call(anna, 'upsert_push_token', { p_token: `phone ${number}`, p_platform: 'android' });
  }
  const tokens = (await dataOf(anna.client.from('push_tokens').select('token'))).map(({ token }) => token);
  expect(tokens).toHaveLength(20);
  // Items of a list are compared whole, so "phone 20" and "phone 22" do not count as this one.
  expect(tokens).not.toContain('phone 2');
  expect(tokens).toContain('phone 22');
});

const codeOf = async ({ client, id }: Person) =>
  (await dataOf(client.from('profiles').select('invite_code').eq('id', id).single())).invite_code;

test('codes cannot be guessed', async () => {
  const guess = (p_join_code: string) => refusalOf(anna.client.rpc('apply_to_team', { p_join_code }));
  // Sent at once, the 40 guesses still get just ten answers about the code itself; the others must
  // be refused for another reason.
  const refusals = await Promise.all(Array.from({ length: 40 }, (_, number) => guess(`GUESS${number}`)));
  expect(refusals.filter((text) => text === 'Пространство с таким кодом не найдено.')).toHaveLength(10);
  // Even a right code is refused now, and by another function, so both share one count of wrong
  // codes. Борис, who guessed nothing, is not held up.
  expect(await refusalOf(anna.client.rpc('invite_direct_chat', { p_invite_code: await codeOf(boris) }))).toContain(
    'Слишком много неверных кодов.',
  );
  expect(
    await refusalOf(boris.client.rpc('invite_direct_chat', { p_invite_code: await codeOf(anna) })),
  ).toBeUndefined();
});

const AGAIN = 'Вы уже спрашивали и не получили согласия. Повторите позже.';

test('who was declined asks again after longer and longer pauses, also in a new chat', async () => {
  const p_invite_code = await codeOf(boris);
  const invite = () => anna.client.rpc('invite_direct_chat', { p_invite_code });
  // Deleting the conversation before it is accepted counts as being declined. Two such rounds pass
  // at once, the third has to wait.
  for (const _ of [1, 2]) {
    await call(anna, 'delete_direct_conversation', { p_conversation_id: await dataOf(invite()) });
  }
  expect(await refusalOf(invite())).toBe(AGAIN);
  await server.database.query("update askings set asked_at = asked_at - interval '1 day'");
  await call(anna, 'delete_direct_conversation', { p_conversation_id: await dataOf(invite()) });
  // One day was enough after the second time but is not after the third, so the pause grows.
  await server.database.query("update askings set asked_at = asked_at - interval '1 day'");
  expect(await refusalOf(invite())).toBe(AGAIN);

  const p_join_code = randomUUID().slice(0, 8).toUpperCase();
  const space = await call(boris, 'configure_shared_workspace', { p_purpose: 'team', p_name: 'Стройка' });
  await server.database.query('update workspaces set join_code = $2 where id = $1', [space, p_join_code]);
  // The pause for the chat with Борис is still running, yet applying to his team starts from its
  // own count: two applications pass, the third is refused.
  for (const _ of [1, 2]) {
    const p_row_id = await call(anna, 'apply_to_team', { p_join_code });
    await call(boris, 'decide_team_application', { p_row_id, p_accept: false });
  }
  expect(await refusalOf(anna.client.rpc('apply_to_team', { p_join_code }))).toBe(AGAIN);
});

test('nobody rings without end', async () => {
  await makeTeam(anna, boris);
  const p_conversation_id = await call(anna, 'open_or_create_direct_chat', { p_other: boris.id });
  const ring = () =>
    refusalOf(
      anna.client.rpc('ring_dm_call', { p_conversation_id, p_kind: 'audio', p_started_at: new Date().toISOString() }),
    );
  // Sent at once, so that counting must hold for calls that arrive together: five ring, fifteen
  // are refused.
  const rings = await Promise.all(Array.from({ length: 20 }, ring));
  expect(rings.filter((refusal) => refusal === undefined)).toHaveLength(5);
});
