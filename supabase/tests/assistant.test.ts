/*
 * Checks, against one test server shared by the tests, what the database stores and refuses for
 * assistant threads, assistant requests and remembered facts. Before each test three people sign
 * up and Anna's workspace id goes into `home`, which the helpers read when they are called. People
 * act through their own clients, so access rules apply to them, while `service` holds the server's
 * key and plays the server. Most helpers return unsent queries: the request goes out when a test
 * awaits it, and the test then unwraps the data or looks at the error code.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeEach, describe, expect, test } from 'vitest';
import { connectClient, startTestServer } from '../../server/testing/testServer.ts';
import { dataOf, makeTeam, type Person, refusalOf, signUp } from './people.ts';

const server = await startTestServer();
afterAll(() => server.close());
const service = connectClient(server, { key: server.serviceKey });

let anna: Person;
let boris: Person;
let stranger: Person;
let home: string;

beforeEach(async () => {
  ({ Анна: anna, Борис: boris, Глеб: stranger } = await signUp(server, 'Анна', 'Борис', 'Глеб'));
  // single() accepts exactly one row, so Anna must see one workspace right after signing up.
  home = (await dataOf(anna.client.from('workspaces').select('id').single())).id;
});

/**
 * `more` is spread last and so overrides the defaults, even the author or the workspace. A
 * conflict on `id` is ignored and an ignored row is not returned, so writing an existing id yields
 * an empty list instead of an error.
 */
function write(person: Person, more: Record<string, unknown> = {}) {
  return person.client
    .from('chat_messages')
    .upsert(
      { id: randomUUID(), role: 'user', content: 'Купи цемент', workspace_id: home, user_id: person.id, ...more },
      { onConflict: 'id', ignoreDuplicates: true },
    )
    .select();
}

describe('threads', () => {
  test('a repeated message is stored once, and a photo with an address does not stand in the row as well', async () => {
    const id = randomUUID();
    const attachments = [
      { url: 'a/1.jpg', dataUrl: 'data:image/jpeg;base64,AAAA', name: '1.jpg' },
      { url: '', dataUrl: 'data:image/jpeg;base64,BBBB', name: '2.jpg' },
    ];
    const [row] = await dataOf(write(anna, { id, attachments }));
    // The dataUrl is dropped from the attachment that has an address and kept in the other, where
    // it is the sole copy of the picture.
    expect(row.attachments).toEqual([{ url: 'a/1.jpg', name: '1.jpg' }, attachments[1]]);
    expect(await dataOf(write(anna, { id, content: 'Другое' }))).toEqual([]);
  });

  test('nobody reads or writes the thread of another, and only members write', async () => {
    await dataOf(write(anna));
    // Reading is not refused: rows of others are just filtered out. Writing fails with 42501,
    // PostgreSQL's code for insufficient privilege, and naming Anna as the author does not help
    // the stranger.
    expect(await dataOf(stranger.client.from('chat_messages').select('*'))).toEqual([]);
    expect((await write(stranger)).error?.code).toBe('42501');
    expect((await write(stranger, { user_id: anna.id })).error?.code).toBe('42501');
  });

  test('whoever may comment on a task reports to the owner through the assistant, and nobody else', async () => {
    const team = await makeTeam(anna, boris);
    await dataOf(anna.client.from('team_members').update({ can_edit: true }).eq('member_id', boris.id).select('id'));
    // The function below takes the id of the membership row, not Boris's user id, so that id is
    // read first.
    const [member] = await dataOf(anna.client.from('team_members').select('id').eq('member_id', boris.id));
    await dataOf(anna.client.rpc('set_team_member_visible_tabs', { p_team_member_id: member.id, p_tabs: ['tasks'] }));
    const task = { id: randomUUID(), workspace_id: team, title: 'Крыша', status: 'done' };
    await dataOf(anna.client.from('tasks').insert(task).select('id'));
    const line = {
      role: 'assistant',
      content: 'Борис закончил',
      workspace_id: team,
      user_id: anna.id,
      entity_type: 'task',
      entity_id: task.id,
    };
    // No select() follows the insert, because returning the row would need the right to read it,
    // and Boris sees nothing of Anna's thread.
    const report = (person: Person, more = {}) => person.client.from('chat_messages').insert({ ...line, ...more });
    await dataOf(report(boris));
    expect(await dataOf(boris.client.from('chat_messages').select('id'))).toEqual([]);
    // This is not the text that Boris sent: his words are replaced on the way into the table.
    const content = 'Задача завершена. Ресурсы без изменений.';
    expect(await dataOf(anna.client.from('chat_messages').select('content'))).toEqual([{ content }]);
    // The first five cases change one field of the line that was just accepted, and the last
    // changes the writer, so a refusal comes from that single difference. The loop sends the
    // queries one after another.
    for (const refused of [
      report(boris, { role: 'user' }),
      report(boris, { workspace_id: home }),
      report(boris, { attachments: [{ url: 'x' }] }),
      report(boris, { proposed_actions: [{ type: 'ARCHIVE_TASKS_BATCH', payload: { all: true } }] }),
      report(boris, { user_id: stranger.id }),
      report(stranger),
    ]) {
      expect((await refused).error?.code).toBe('42501');
    }
  });
});

describe('requests', () => {
  const proposals = [
    { type: 'CREATE_TASK_DRAFT', payload: { title: 'Крыша' }, confidence: 'HIGH' },
    { type: 'CREATE_TASK_DRAFT', payload: { title: 'Забор' }, confidence: 'MEDIUM' },
  ];
  const response = { user_message: 'Подготовлю две задачи.', proposed_actions: proposals, mode: 'personal_assistant' };
  let request: string;
  let question: string;

  // Runs after the outer beforeEach, so `anna` and `home` are already set. The server's client
  // inserts the request because people may not.
  beforeEach(async () => {
    request = randomUUID();
    question = randomUUID();
    await dataOf(write(anna, { id: question }));
    await dataOf(service.from('doroz_requests').insert({ id: request, user_id: anna.id }));
  });

  // The default is evaluated at the call, so it is the Anna of the current test.
  const poll = (person = anna) => person.client.from('doroz_requests').select('response, status').eq('id', request);
  const finish = (client = service) =>
    client.rpc('finish_assistant_request', {
      p_request_id: request,
      p_user_message_id: question,
      p_workspace_id: home,
      p_message: 'Заведи крышу и забор',
      p_content: 'Подготовлю две задачи.',
      p_response: response,
      p_status: 'done',
    });

  test('an answer is stored once, with its actions in order, and only then seen', async () => {
    // The request row already exists, so the empty list means that an unfinished request is hidden
    // even from its owner.
    expect(await dataOf(poll())).toEqual([]);
    const answer = await dataOf(finish());
    expect((await finish()).data).toBeNull();
    expect(await dataOf(poll())).toEqual([{ response: answer, status: 'done' }]);
    expect(await dataOf(poll(stranger))).toEqual([]);

    const replies = anna.client.from('chat_messages').select('id, content').eq('role', 'assistant');
    expect(await dataOf(replies)).toEqual([{ id: answer.server_message_id, content: 'Подготовлю две задачи.' }]);
    // One call writes both actions, so their created_at must differ in the order of the proposals
    // for this sort to return Крыша before Забор.
    const actions = await dataOf(anna.client.from('pending_actions').select('*').order('created_at'));
    expect(actions.map(({ id, payload }) => ({ id, payload }))).toEqual(
      answer.proposed_actions.map(({ id, payload }: Record<string, unknown>) => ({ id, payload })),
    );
    expect(actions.map(({ payload }) => payload.title)).toEqual(['Крыша', 'Забор']);
    expect(actions[0]).toMatchObject({
      message_id: answer.server_message_id,
      status: 'pending',
      result: { target_workspace_id: home, awaiting_client: true },
    });
  });

  test('a thread that was cleared meanwhile stays empty', async () => {
    await dataOf(anna.client.from('chat_messages').delete().eq('user_id', anna.id).select('id'));
    // With the question gone, the response comes back as it was sent, without a message id, and
    // neither a reply nor an action is stored.
    expect(await dataOf(finish())).toEqual(response);
    expect(await dataOf(anna.client.from('pending_actions').select('id'))).toEqual([]);
    expect(await dataOf(anna.client.from('chat_messages').select('id'))).toEqual([]);
  });

  test('a request whose worker died answers by itself, and a late answer changes nothing', async () => {
    // Moving ready_at into the past lets the poll see the row although nothing has finished it. It
    // then reads as a failure, and the later finish gets null.
    await service.from('doroz_requests').update({ ready_at: '2026-01-01' }).eq('id', request);
    const [seen] = await dataOf(poll());
    expect(seen.response.user_message).toBe('Модель не ответила. Повтори ещё раз.');
    expect((await finish()).data).toBeNull();
    expect(await dataOf(anna.client.from('pending_actions').select('id'))).toEqual([]);
  });

  test('nobody but the server answers', async () => {
    expect((await finish(anna.client)).error?.code).toBe('42501');
    const own = { id: randomUUID(), user_id: anna.id };
    expect((await anna.client.from('doroz_requests').insert(own)).error?.code).toBe('42501');
  });
});

describe('memory', () => {
  let team: string;
  beforeEach(async () => {
    team = await makeTeam(anna, boris);
  });

  const remember = (person: Person, row: Record<string, unknown>) =>
    person.client.from('memory_events').insert({ workspace_id: team, user_id: person.id, ...row });
  const titles = async (person: Person) =>
    (await dataOf(person.client.from('memory_events').select('title'))).map(({ title }) => title);

  test('facts belong to one person, and each stands there once', async () => {
    const fact = { event_type: 'doroz_fact', title: 'Склад закрыт по средам' };
    await dataOf(remember(anna, fact).select('id'));
    // 23505 is a unique violation. Boris can store the same title next, so the rule holds per
    // person.
    expect((await remember(anna, fact)).error?.code).toBe('23505');
    await dataOf(remember(boris, fact).select('id'));
    expect(await titles(anna)).toEqual([fact.title]);
    // The filter names just the title, which Anna's row shares; the returned rows show that the
    // update reached Boris's row alone.
    const forgotten = boris.client.from('memory_events').update({ is_archived: true }).eq('title', fact.title);
    expect(await dataOf(forgotten.select('user_id'))).toEqual([{ user_id: boris.id }]);
    // An archived fact no longer counts as a duplicate, so it can be learned again.
    expect(await refusalOf(remember(boris, fact))).toBeUndefined();
  });

  test('two devices that teach slang at once leave one dictionary, which every member improves', async () => {
    const slang = { event_type: 'note', title: 'doroz:jargon', note: 'jargon' };
    // The results are not checked, since one of the two writes may be refused; what counts is the
    // single row left.
    await Promise.all([
      remember(anna, { ...slang, description: '{"синие":"АКБ"}' }),
      remember(boris, { ...slang, description: '{"синие":"АКБ 60"}' }),
    ]);
    const dictionary = (person: Person) =>
      dataOf(person.client.from('memory_events').select('description').eq('title', 'doroz:jargon'));
    expect(await dictionary(anna)).toHaveLength(1);
    // The race decides who wrote the row, so Boris may be changing Anna's.
    const taught = boris.client
      .from('memory_events')
      .update({ description: '{}', note: 'jargon', event_type: 'note' })
      .eq('title', 'doroz:jargon');
    expect(await dataOf(taught.select('id'))).toHaveLength(1);
    expect(await dictionary(anna)).toEqual([{ description: '{}' }]);

    expect(await dictionary(stranger)).toEqual([]);
    expect((await remember(stranger, { ...slang, description: '{"x":"y"}' })).error?.code).toBe('42501');
    expect(await dictionary(anna)).toEqual([{ description: '{}' }]);
    // 23514 is a check violation: a doroz_fact may not take the dictionary's title.
    expect((await remember(anna, { event_type: 'doroz_fact', title: 'doroz:jargon' })).error?.code).toBe('23514');
  });
});
