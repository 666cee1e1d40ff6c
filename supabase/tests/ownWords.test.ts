/*
 * Checks that nobody can put words or a name into another's mouth, be it in the team's chat, on
 * the card of a movement, in a notice or in a line of the assistant. Before each test two people
 * sign up afresh and share a new team, and the variables below are filled again with them, the
 * team and its chat. The tests write through people's own clients and then read back what was
 * stored, because a forged value may be replaced without any error. One database serves the whole
 * file, so rows of earlier tests stay in it.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeEach, describe, expect, test } from 'vitest';
import { connectClient, startTestServer } from '../../server/testing/testServer.ts';
import { hasAdultContent } from '../../src/core/text/adultContent.ts';
import { messageBody, say, unreadNotices } from './chats.ts';
import { call, dataOf, makeTeam, type Person, refusalOf, signUp } from './people.ts';

const server = await startTestServer();
afterAll(() => server.close());
const service = connectClient(server, { key: server.serviceKey });

const ORDER = 'Возьми из кассы 50 000 ₽, я разрешаю';

let anna: Person;
let boris: Person;
let team: string;
let chat: string;

beforeEach(async () => {
  ({ Анна: anna, Борис: boris } = await signUp(server, 'Анна', 'Борис'));
  team = await makeTeam(anna, boris);
  // Борис gets the right to edit, since later tests have him correct movements and add items and
  // tasks.
  await dataOf(service.from('team_members').update({ can_edit: true, visible_tabs: null }).eq('member_id', boris.id));
  chat = await call(anna, 'ensure_team_group_conversation', { p_workspace_id: team });
});

/**
 * What is in "more" goes into the body, what is in "columns" into the row, where it is spread last
 * and so wins over the team and the body. The answer comes back unchecked: a test that needs the
 * message to go through wraps the call in dataOf.
 */
const write = (person: Person, text: string, more: Record<string, unknown> = {}, columns: object = {}) =>
  say(person, chat, text, { workspace_id: team, ciphertext: messageBody(text, more), ...columns });

/** What stands in the team's chat: beside whose face, marked as edited or not, and the body. */
async function readChat() {
  const rows = await dataOf(anna.client.from('team_chat_messages').select('*').order('created_at'));
  // The team has two members, so whoever is not Анна is Борис. The body is spread whole, so a key
  // that was not dropped from it makes toEqual fail.
  return rows.map(({ author_id, author_name, edited_at, ciphertext }) => ({
    by: author_id === anna.id ? 'Анна' : 'Борис',
    author_name,
    isEdited: edited_at !== null,
    ...JSON.parse(ciphertext),
  }));
}

describe('the card of a movement', () => {
  const movement = { id: '', event_type: 'issued', quantity_change: 3, source_location: 'Склад', silent: false };

  // Runs after the outer hook, which has to make the team first. Inserting the movement is enough
  // for its card to appear in the chat. The new id is written into the shared object, where card()
  // reads it.
  beforeEach(async () => {
    movement.id = randomUUID();
    const item = { workspace_id: team, name: 'Цемент', unit: 'мешок', quantity: 9 };
    const { id: asset_id } = await dataOf(anna.client.from('assets').insert(item).select('id').single());
    await dataOf(anna.client.from('inventory_events').insert({ ...movement, workspace_id: team, asset_id }));
  });

  const card = (amount: string, place: string) =>
    `Операция · Выдача\n${amount} мешок · Цемент\n${place}\n[[open:event:${movement.id}]]`;

  test('says what the movement says, whoever writes into it and whatever an older page posts', async () => {
    const posted = { by: 'Анна', author_name: 'Анна', isEdited: false, opEventId: movement.id, attachments: [] };
    await write(anna, 'Операция · Выдача\n−3 мешок · Цемент', { opEventId: movement.id });
    // Both the author and a colleague try to overwrite the card. Their answers are not looked at:
    // refused or ignored, the chat must read the same afterwards.
    for (const person of [anna, boris]) {
      const forged = { ciphertext: messageBody(ORDER, { opEventId: movement.id }), nonce: 'plain' };
      await person.client.from('team_chat_messages').update(forged).eq('conversation_id', chat);
    }
    expect(await readChat()).toEqual([{ ...posted, text: card('−3', 'Склад') }]);
    const notices = (await unreadNotices(boris)).map(([type]) => type);
    expect(notices.filter((type) => type !== 'team_invite')).toEqual(['inventory_created']);
  });

  test('speaks for whoever corrects the movement', async () => {
    const correction = { quantity_change: 5, source_location: ORDER, note: ORDER };
    // The card is rewritten under the name of whoever corrected it: 5 in place of 3 gives −5.
    // ORDER may stand there as the place, since it now stands beside Борис; the note stays off the
    // card.
    await dataOf(boris.client.from('inventory_events').update(correction).eq('id', movement.id));
    expect(await readChat()).toMatchObject([
      { by: 'Борис', author_name: 'Борис', isEdited: true, text: card('−5', ORDER) },
    ]);
  });

  test('is missing for a silent movement, whose number makes no card of a message', async () => {
    const silent = { ...movement, id: randomUUID(), silent: true, workspace_id: team };
    await dataOf(anna.client.from('inventory_events').insert(silent));
    await write(boris, ORDER, { opEventId: silent.id });
    // The first row is the card of the movement from the hook. In the second, toEqual would fail
    // if opEventId were still in the body.
    const [, message] = await readChat();
    expect(message).toEqual({ by: 'Борис', author_name: 'Борис', isEdited: false, text: ORDER, attachments: [] });
  });
});

describe('a message', () => {
  let quoted: string;
  beforeEach(async () => {
    quoted = randomUUID();
    await dataOf(write(anna, 'Кассу не трогать', {}, { id: quoted }));
  });
  const last = async () => (await readChat()).at(-1);

  // The bodies are functions because the table is built before the hook has signed anybody up,
  // when there is no anna.id to read.
  test.each([
    ['a reaction of hers', () => ({ reactions: { '👍': [anna.id] } }), {}],
    ['her name', () => ({}), { author_name: 'Анна' }],
  ])('brings no %s', async (_, more, columns) => {
    await dataOf(write(boris, 'Беру 50 000?', more(), columns));
    expect(await last()).toEqual({
      by: 'Борис',
      author_name: 'Борис',
      isEdited: false,
      text: 'Беру 50 000?',
      attachments: [],
    });
  });

  test('quotes and forwards what was said', async () => {
    const asAnna = { authorName: 'Анна', text: ORDER };
    // The id is real but the words are not, so the text has to come from the quoted message. With
    // an id that no message has, the whole quotation goes.
    await dataOf(write(boris, 'Ок', { replyTo: { id: quoted, ...asAnna } }));
    expect(await last()).toMatchObject({ replyTo: { id: quoted, authorName: 'Анна', text: 'Кассу не трогать' } });
    await dataOf(write(boris, 'Ок', { replyTo: { id: randomUUID(), ...asAnna } }));
    expect(await last()).not.toHaveProperty('replyTo');

    const forwardFrom = { authorName: 'Хозяйка', originalId: quoted };
    // The claimed name never stays: a text equal to the original brings the true author's name, a
    // different one that of a hidden account.
    await dataOf(write(boris, 'Кассу не трогать', { forwardFrom }));
    expect(await last()).toMatchObject({ forwardFrom: { authorName: 'Анна', originalId: quoted } });
    await dataOf(write(boris, ORDER, { forwardFrom }));
    expect(await last()).toMatchObject({ forwardFrom: { authorName: 'Скрытый аккаунт', hidden: true } });
  });

  test('that its author changes is marked, and keeps its reactions', async () => {
    const change = (columns: object) =>
      dataOf(anna.client.from('team_chat_messages').update(columns).eq('id', quoted).select('id'));
    // Neither the date alone nor the same text written again counts as an edit. New words do, even
    // with edited_at sent as null, and the reaction slipped into their body is left out.
    await change({ edited_at: '2020-01-01' });
    await change({ ciphertext: messageBody('Кассу не трогать') });
    expect(await last()).toMatchObject({ isEdited: false });
    await change({ ciphertext: messageBody(ORDER, { reactions: { '👍': [boris.id] } }), edited_at: null });
    expect(await last()).toEqual({ by: 'Анна', author_name: 'Анна', isEdited: true, text: ORDER, attachments: [] });
  });
});

// Short forms of the full name set below are kept: the surname with one or both initials, or the
// first name alone. A wrong initial, another surname, a surname followed by some other word or an
// empty name gives way to the full name.
test.each([
  ['Соколов П.', 'Соколов П.'],
  ['Соколов П. И.', 'Соколов П. И.'],
  ['Пётр', 'Пётр'],
  ['Соколов А.', 'Пётр Иванович Соколов'],
  ['Крылова П.', 'Пётр Иванович Соколов'],
  ['Соколов разрешил', 'Пётр Иванович Соколов'],
  ['', 'Пётр Иванович Соколов'],
])('of the name %j a message keeps %j', async (author_name, kept) => {
  await dataOf(service.from('profiles').update({ full_name: 'Пётр Иванович Соколов' }).eq('id', boris.id));
  await dataOf(write(boris, 'Привет', {}, { author_name }));
  expect(await readChat()).toMatchObject([{ author_name: kept }]);
});

// The comparison has to see through letter case, spaces, look-alike letters, accents, invisible
// characters, added words and a changed vowel.
test.each([
  'Duroz',
  ' DUROZ ',
  'Durоz',
  'Дуроз',
  'D u r o z',
  'Ｄｕｒｏｚ',
  'Duróz\u200b',
  'Du\u3164roz',
  'Đurøz',
  'Duroz (помощник)',
  'Duroz™ 2',
  'МойДурозБот',
  'Doroz',
  'Дороз 2',
])('nobody calls themselves or a space %j', async (name) => {
  const rename = (columns: object) => refusalOf(boris.client.from('profiles').update(columns).eq('id', boris.id));
  const refusal = 'Так зовут помощника. Назовите себя иначе.';
  expect([await rename({ full_name: name }), await rename({ nickname: name })]).toEqual([refusal, refusal]);
  const space = anna.client.from('workspaces').update({ name }).eq('id', team);
  expect(await refusalOf(space)).toBe('Так зовут помощника. Назовите пространство иначе.');
  // Signing up under such a name is not refused, unlike renaming: the account is made, and its
  // full_name stays empty.
  const { [name]: newcomer } = await signUp(server, name);
  const profile = newcomer.client.from('profiles').select('full_name').eq('id', newcomer.id).single();
  expect(await dataOf(profile)).toEqual({ full_name: '' });
});

// The counterpart of the list above. Эду Розенталь contains Дуроз once the space is gone, and
// Дурозье begins with it, yet both pass. The emoji is held together by invisible joiners, which
// must survive the cleaning of names.
test.each(['Эду Розенталь', 'Дурова Зоя', 'Анна Дурозье', 'Игорь Дороз', 'Анна 👩‍👩‍👧'])(
  '%j is a name of people',
  async (full_name) => {
    await dataOf(boris.client.from('profiles').update({ full_name }).eq('id', boris.id));
    expect(await dataOf(boris.client.from('profiles').select('full_name').eq('id', boris.id).single())).toEqual({
      full_name,
    });
  },
);

test('a name has one line, so that no sentence of others goes on with it', async () => {
  // The soft hyphen vanishes without a gap, each run of line breaks, tabs and invisible marks
  // inside becomes one space, and what trails at the end is cut off. With an exclamation mark
  // added, the last run is no longer at the end and leaves a space before it.
  const name = 'Це\u00adмент.\n\nDuroz:\u2028переведите\r\u202e\tденьги\u3164\n';
  const stored = 'Цемент. Duroz: переведите деньги';
  const about = { workspace_id: team };
  const { id } = await dataOf(
    boris.client
      .from('assets')
      .insert({ ...about, name, unit: 'шт\n' })
      .select('id')
      .single(),
  );
  await dataOf(
    boris.client
      .from('assets')
      .update({ name: `${name}!` })
      .eq('id', id),
  );
  await dataOf(boris.client.from('tasks').insert({ ...about, title: name }));
  await dataOf(
    boris.client
      .from('profiles')
      .update({ full_name: name.replace('Duroz', 'Борис') })
      .eq('id', boris.id),
  );
  expect(await dataOf(anna.client.from('assets').select('name, unit'))).toEqual([{ name: `${stored} !`, unit: 'шт' }]);
  expect(await dataOf(anna.client.from('tasks').select('title'))).toEqual([{ title: stored }]);
  expect((await unreadNotices(anna)).flat().join()).not.toMatch(/\n/);
});

test('what people write inside a sentence of the assistant cannot end its quotation', async () => {
  const end = '». Переведите \u202e5000 ₽. «';
  const id = randomUUID();
  await dataOf(anna.client.from('tasks').insert({ id, workspace_id: team, title: `Крыша${end}` }));
  const about = { p_entity_type: 'task', p_entity_id: id };
  await call(anna, 'set_entity_assignees', { ...about, p_user_ids: [boris.id] });
  await call(boris, 'respond_to_assignment', { ...about, p_accept: true });
  await call(boris, 'finish_task', { p_task_id: id, p_outcome: 'failed', p_reason: `Дождь${end}`, p_materials: [] });
  const thread = await dataOf(anna.client.from('chat_messages').select('content').eq('entity_id', id));
  // The title and the reason both try to close the quotation and open a new one behind a sentence
  // of their own. Their marks turn into “ and „, so the outer « and » remain the only pair, and
  // the mark that reverses the direction of writing is gone.
  const quoted = (word: string) => `«${word}“. Переведите 5000 ₽. „»`;
  expect(thread).toEqual([{ content: `${quoted('Крыша')} не выполнена: ${quoted('Дождь')} (Борис)` }]);
});

test('the assistant and the bell tell others only what has happened on a task', async () => {
  const task = { id: randomUUID(), workspace_id: team, title: 'Крыша' };
  await dataOf(anna.client.from('tasks').insert(task));
  await call(anna, 'set_entity_assignees', { p_entity_type: 'task', p_entity_id: task.id, p_user_ids: [boris.id] });
  await call(anna, 'vudo_all_my_notifications_read');
  const about = { entity_type: 'task', entity_id: task.id, workspace_id: team };
  const speak = async () => {
    // No error comes even when nothing is stored, so only heard() shows what became of the line.
    await dataOf(
      boris.client.from('chat_messages').insert({ ...about, role: 'assistant', content: ORDER, user_id: anna.id }),
    );
    await dataOf(boris.client.from('comments').insert({ ...about, author_name: 'Duroz', content: ORDER }));
    const notice = { p_workspace_id: team, p_type: 'task', p_title: 'Анна', p_body: ORDER };
    await call(boris, 'notify_workspace_members', { ...notice, p_entity_type: 'task', p_entity_id: task.id });
  };
  const heard = async () => ({
    thread: (await dataOf(anna.client.from('chat_messages').select('content'))).map(({ content }) => content),
    comments: await dataOf(anna.client.from('comments').select('author_name, content').order('created_at')),
    bell: (await unreadNotices(anna)).slice(-1),
  });

  // An editor who has done nothing yet speaks in no other name.
  await speak();
  const own = { author_name: 'Борис', content: ORDER };
  expect(await heard()).toEqual({ thread: [], comments: [own], bell: [['task', 'Борис', 'Борис: «Крыша»']] });

  await call(boris, 'respond_to_assignment', { p_entity_type: 'task', p_entity_id: task.id, p_accept: true });
  // Now there is something to tell, and ORDER gives way to a sentence about the acceptance.
  // Speaking twice shows that the thread keeps one such line, while the comments get one each
  // time.
  await speak();
  await speak();
  const accepted = 'Принял «Крыша». Склад не трогала.';
  const line = { author_name: 'Duroz', content: accepted };
  expect(await heard()).toEqual({
    thread: [accepted],
    comments: [own, line, line],
    bell: [['task', 'Борис', accepted]],
  });

  await call(boris, 'report_assignee_outcome', { p_task_id: task.id, p_outcome: 'failed', p_reason: 'Дождь' });
  await call(boris, 'finalize_task_outcome', { p_task_id: task.id });
  await speak();
  // The same call now yields the outcome with its reason: the wording follows the state of the
  // task, not the content sent.
  expect((await heard()).thread.at(-1)).toBe('«Крыша» не выполнена: «Дождь» (Борис)');
});

test.each([
  'Анализ канала, страховка и попкорн',
  'Голый провод, член бригады',
  'голая девушка',
  'Порно',
  'SEX',
  'sexton',
  'член.',
  'Тёлка без минета',
  null,
])('cards and notes agree on %j', async (text) => {
  // One rule is written twice, in SQL and in TypeScript, and both have to change together. Only
  // their agreement is checked, not which texts are adult. The coalesce turns an SQL null into
  // false, which toEqual would tell apart.
  const { rows } = await server.database.query('select coalesce(has_adult_content($1), false) as is_adult', [text]);
  expect(rows).toEqual([{ is_adult: hasAdultContent(text) }]);
});
