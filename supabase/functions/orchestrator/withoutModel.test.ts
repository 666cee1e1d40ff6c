/*
 * Sends chat messages to a running test server and checks the drafts, questions and refusals that
 * come back. One server and one team with its stock serve the whole run, so they have to be in
 * place before the first message. Orders that are answered go through `said`, which insists on
 * status 200; tests that expect another status call `ask` themselves. A conversation of several
 * turns works by sending the earlier turns along as history.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { startTestServer } from '../../../server/testing/testServer.ts';
import { sanitizeAssistantReply } from '../../../src/assistant/engine/actions/sanitizeReply.ts';
import { TEAM_ACCESS_DENIED_TEXT } from '../../../src/core/errors/errorCodes.ts';
import { dataOf, makeTeam, type Person, signUp } from '../../tests/people.ts';
import { ask, chatRequest } from './testing/askAssistant.ts';

const server = await startTestServer();
afterAll(() => server.close());

/**
 * These are filled in `beforeAll`, after the tables of `test.each` have been built. Only code that
 * runs inside a test or a hook may read them; in a table they would still be undefined.
 */
let anna: Person;
let boris: Person;
let team: string;
let drill: string;

beforeAll(async () => {
  ({ Анна: anna, Борис: boris } = await signUp(server, 'Анна', 'Борис'));
  team = await makeTeam(anna, boris);
  const shelf = randomUUID();
  await dataOf(anna.client.from('asset_sections').insert({ id: shelf, workspace_id: team, name: 'Склад' }).select());
  drill = randomUUID();
  // The defaults stand before `...item`, so the till keeps its own unit and category while the
  // rest get «шт» and an empty category, and each row ends up with the same columns. Two cards
  // begin with «Кабель» on purpose: the word alone must not settle which one is meant.
  const items = [
    { id: drill, name: 'Дрель', section_id: shelf, quantity: 5 },
    { id: randomUUID(), name: 'Кабель ВВГ', section_id: shelf, quantity: 5 },
    { id: randomUUID(), name: 'Кабель UTP', section_id: shelf, quantity: 5 },
    { id: randomUUID(), name: 'Касса', category: 'Касса', unit: '₽', quantity: 1000 },
  ].map((item) => ({ section_id: null, category: '', unit: 'шт', ...item, workspace_id: team }));
  await dataOf(anna.client.from('assets').insert(items).select());
});

/**
 * `more` is spread last and may replace the message or the team. The status is checked here, so a
 * refused request fails in this helper before its answer is looked at.
 */
const said = async (person: Person, message: string, more = {}) => {
  const { status, answer } = await ask(server, person, chatRequest({ message, workspace_id: team, ...more }));
  expect(status).toBe(200);
  return answer;
};

test.each([
  ['создай задачу: купить цемент', 'CREATE_TASK_DRAFT', { title: 'Купить цемент' }],
  [
    'выдай 2 дрели со склада для Бориса',
    'CREATE_INVENTORY_EVENT_DRAFT',
    { quantity_change: 2, source_location: 'Склад', target_location: 'Бориса' },
  ],
  ['внеси 500 руб на кассу', 'CREATE_INVENTORY_EVENT_DRAFT', { quantity_change: 500, event_type: 'received' }],
])('%s', async (text, type, payload) => {
  // The list must hold exactly one action, while its payload may carry more fields than the row
  // names.
  const { proposed_actions, mode } = await said(anna, text);
  expect(proposed_actions).toEqual([expect.objectContaining({ type, payload: expect.objectContaining(payload) })]);
  expect(proposed_actions[0]).not.toHaveProperty('id');
  expect(mode).toBe('team_assistant');
});

test('what an answer has completed is shown first, also on a page that was opened before an upgrade', async () => {
  const order = 'пришло 3 дрели';
  const question = await said(anna, order);
  // «Склад» alone is no order. It completes one only together with the order and the question that
  // was asked about it.
  const history = [
    { role: 'user', content: order },
    { role: 'assistant', content: question.user_message },
  ];
  const [action] = (await said(anna, 'Склад', { history })).proposed_actions;
  expect(action).toMatchObject({ shown_first: true, payload: { quantity_change: 3, target_location: 'Склад' } });
  expect(action.payload).not.toHaveProperty('_to_confirm');
  // For a client that lists just these two capabilities the payload must be the same as before
  // plus `_to_confirm`, so that the mark also travels inside the payload.
  const client_capabilities = ['PAY_DEBT', 'TEXT_EDITS'];
  const older = await said(anna, 'Склад', { history, client_capabilities });
  expect(older.proposed_actions[0].payload).toEqual({ ...action.payload, _to_confirm: true });
});

test('the answer to «Какой брать?» finishes the order before it', async () => {
  const order = 'создай задачу: подготовить 2 кабель и 1 дрель со склада на объект';
  const question = await said(anna, order);
  expect(question.user_message).toMatch(/Какой брать\?$/);
  const history = [
    { role: 'user', content: order },
    { role: 'assistant', content: question.user_message },
  ];
  // «UTP» picks one of the two cables. The name is looked for in the whole JSON, so it does not
  // matter which field of the draft holds it.
  const { proposed_actions } = await said(anna, 'UTP', { history });
  expect(proposed_actions).toEqual([expect.objectContaining({ type: 'CREATE_TASK_DRAFT' })]);
  expect(JSON.stringify(proposed_actions)).toContain('Кабель UTP');
});

// Boris belongs to the team, so he gets an ordinary answer with the denial as its text and no
// actions. The stranger is turned away with 403, which `said` would not let pass.
test('a member without rights is told so, and a stranger gets nothing', async () => {
  for (const order of ['создай задачу: купить цемент', 'выдай 2 дрели Анне']) {
    expect(await said(boris, order)).toMatchObject({ user_message: TEAM_ACCESS_DENIED_TEXT, proposed_actions: [] });
  }
  const { Глеб: stranger } = await signUp(server, 'Глеб');
  expect(await ask(server, stranger, chatRequest({ message: 'привет', workspace_id: team }))).toMatchObject({
    status: 403,
    text: 'У вас нет доступа к этому пространству.',
  });
});

// The limit is four, and the first four are not carried out either: five orders give an empty
// list.
test('five orders at once are none', async () => {
  const { user_message, proposed_actions } = await said(
    anna,
    ['Бориса', 'Глеба', 'Олега', 'Игоря', 'Павла'].map((name) => `выдай 1 дрель со склада для ${name}`).join(', '),
  );
  expect(user_message).toMatch('не больше 4 действий, а здесь их 5');
  expect(proposed_actions).toEqual([]);
});

describe('beside a task', () => {
  // The id is made while the tests are collected, but the row is inserted in a hook, which runs
  // after the outer one has set `anna` and `team`.
  const task = { id: randomUUID(), title: 'Покрасить забор' };
  beforeAll(async () => {
    await dataOf(
      anna.client
        .from('tasks')
        .insert({ ...task, workspace_id: team })
        .select(),
    );
  });
  // The default `anna` is read at each call, not when the helper is defined, so it is set by then.
  const beside = (message: string, person = anna) =>
    said(person, message, {
      context_type: 'card',
      action_mode: 'discuss',
      // The title is the database's: a page may have been open for a while.
      context: { entity_type: 'task', entity_id: task.id, entity_title: 'Старое название', entity_context: '' },
    });

  // Times are expected three hours earlier than they are said: 15:00 becomes T12:00. A day without
  // a time gives T15:00. A deadline that is taken away is an empty string, not a missing field.
  test.each([
    ['закрой задачу', { status: 'done' }],
    ['Закрой эту задачу, пожалуйста', { status: 'done' }],
    ['закрой задачу «Покрасить забор»', { status: 'done' }],
    ['отложи задачу', { status: 'blocked' }],
    ['поставь задаче высокий приоритет', { priority: 'high' }],
    ['переименуй задачу в Покрасить ворота', { title: 'Покрасить ворота' }],
    ['отложи', { status: 'blocked' }],
    ['Закрой!', { status: 'done' }],
    ['Закрыла', { status: 'done' }],
    ['Выполнена', { status: 'done' }],
    ['высокий приоритет', { priority: 'high' }],
    ['поставь приоритет низкий', { priority: 'low' }],
    ['срок пятница 15:00', { due_date: expect.stringMatching(/T12:00/) }],
    ['срок завтра', { due_date: expect.stringMatching(/T15:00/) }],
    ['Перенеси срок на конец месяца', { due_date: expect.stringMatching(/T15:00/) }],
    ['перенеси на среду, клиент: Орлов', { client_context: 'Орлов' }],
    ['срок убери', { due_date: '' }],
    ['Убери срок, пожалуйста', { due_date: '' }],
    ['сними дедлайн у этой задачи', { due_date: '' }],
    ['назначь Бориса', { assignee_name: 'Бориса' }],
    ['примечание: взять валик', { description: 'взять валик' }],
    ['переименуй в Покрасить ворота', { title: 'Покрасить ворота' }],
  ])('%s', async (text, changes) => {
    const { proposed_actions } = await beside(text);
    expect(proposed_actions).toEqual([
      expect.objectContaining({
        type: 'UPDATE_TASK_DRAFT',
        payload: expect.objectContaining({ id: task.id, ...changes }),
      }),
    ]);
  });

  // The verbs are those of the table above, but each has an object of its own. «отложи» alone
  // means the open task, «отложи 5 досок» does not.
  test('What is no order about the task changes nothing', async () => {
    for (const text of ['закрой окно', 'отложи 5 досок', 'срок годности вышел']) {
      expect((await beside(text)).proposed_actions).toEqual([]);
    }
  });

  // Another title, quoted or not, must lead to a refusal and not to a change of the task that
  // happens to be open.
  test.each(['закрой задачу «Купить цемент»', 'закрой задачу купить цемент'])('%s: not this one', async (text) => {
    expect(await beside(text)).toMatchObject({
      user_message: 'Здесь я меняю только открытую задачу.',
      proposed_actions: [],
    });
  });

  test('a member who may only read changes nothing', async () => {
    expect((await beside('закрой задачу', boris)).proposed_actions).toEqual([]);
  });
});

test('talk is answered honestly, in words that the application leaves as they are', async () => {
  const photo = { url: 'data:image/png;base64,AA==', name: '1.png', type: 'image/png' };
  // The last message stands beside a task whose id has just been made up, so there is no such row
  // to talk about.
  const answers = [
    await said(anna, 'как дела?'),
    await said(anna, 'что на фото?', { attachments: [photo] }),
    await said(anna, 'как дела?', { context_type: 'card', context: { entity_type: 'task', entity_id: randomUUID() } }),
  ];
  for (const { user_message, proposed_actions } of answers) {
    expect(user_message).toMatch(/языковая модель/);
    // Cleaning the text for a reply without actions must give back the very same string, or the
    // user would read something other than what was answered.
    expect(sanitizeAssistantReply(user_message, [])).toBe(user_message);
    expect(proposed_actions).toEqual([]);
  }
});

test('whoever sends a list that holds no goods learns what it lacks', async () => {
  // The file has a name and a type but no text, so neither an order beside it nor an empty message
  // can yield goods.
  const list = { url: 'w/chat/a.csv', name: 'a.csv', type: 'text/csv', text: '' };
  for (const text of ['занеси на склад', '']) {
    expect((await said(anna, text, { attachments: [list] })).user_message).toMatch(/нужны название и количество/);
  }
});

test('the longest text is answered and kept', async () => {
  // Twelve characters 16,000 times make 192,000, just below the 200,000 beyond which a text is
  // refused.
  const message = 'Доска 5 шт, '.repeat(16_000);
  // The ids are made once, outside the retry, so that each attempt repeats the same request. A
  // status other than 200 throws in `said`, and `vi.waitFor` then tries again.
  const request = { request_id: randomUUID(), user_message_id: randomUUID(), original_message: message };
  // A slow answer is fetched by asking again.
  await vi.waitFor(async () => expect((await said(anna, message, request)).user_message).toBeTruthy());
  const thread = anna.client.from('chat_messages').select('content').eq('id', request.user_message_id).single();
  expect(await dataOf(thread)).toEqual({ content: message });
});

const fileSaying = (text: string) => ({ url: 'w/chat/a.txt', name: 'a.txt', type: 'text/plain', text });

// Both bodies are too long and must be refused before any costly search through them. The forty
// files differ from the message by a single letter in 24,001; the file name goes on for 510,000
// characters without its closing line.
test.each([
  [
    'files that nearly stand in it',
    {
      message: 'а'.repeat(199_000),
      attachments: Array(40).fill(fileSaying(`${'а'.repeat(12_000)}б${'а'.repeat(12_000)}`)),
    },
  ],
  [
    'a file whose name has no end',
    { message: `Факт: в этом чате уже лежит файл «${'» (карточка выше)'.repeat(30_000)}\nда` },
  ],
])('nobody waits for a message with %s', async (_, body) => {
  // This counts processor time of the process in microseconds, so waiting does not add to it;
  // divided by 1e6 it must stay below four seconds.
  const before = process.cpuUsage();
  expect((await ask(server, anna, chatRequest({ workspace_id: team, ...body }))).status).toBe(413);
  expect(process.cpuUsage(before).user / 1e6).toBeLessThan(4);
});

// Only the first row gives a person, and it is null, which does not trigger the default; the other
// rows fall back to `anna` when the test runs. Limits are also tested in sum: two files of 150,000
// characters would each fit, but 300,000 together do not, and 41 empty files fail by their number
// alone.
test.each([
  ['no sign-in', 401, {}, null],
  ['no request', 400, 'текст'],
  ['an id that is none', 400, { request_id: "1' or '1" }],
  ['no space', 400, { workspace_id: null }],
  ['more than 40 MB', 413, { message: 'a'.repeat(41 * 1024 * 1024) }],
  ['a text that no thread keeps', 413, { message: 'а'.repeat(200_001) }],
  [
    'files that say as much together',
    413,
    { attachments: ['а', 'б'].map((letter) => fileSaying(letter.repeat(150_000))) },
  ],
  ['files that no thread keeps', 413, { original_attachments: Array(40).fill({ url: 'a'.repeat(200_000) }) }],
  ['a crowd of files', 413, { attachments: Array(41).fill(fileSaying('')) }],
  ['a template', 422, { force_mode: 'action', workspace_id: null }],
  ['descriptions', 422, { message: '[план 1/1] Только JSON.' }],
])('refused: %s', async (_what, status, body, person: Person | null = anna) => {
  // A string is sent as it stands, in place of a request; an object only overrides fields of a
  // valid one, so each row has a single reason to be refused.
  const request = typeof body === 'string' ? body : chatRequest({ message: 'привет', workspace_id: team, ...body });
  const answer = await ask(server, person, request);
  expect(answer.status).toBe(status);
  // A refusal is one Russian sentence of 7 to 102 characters. Without braces in it, no raw JSON
  // can have slipped through.
  expect(answer.text).toMatch(/^[А-Я][^{}]{5,100}\.$/);
});
