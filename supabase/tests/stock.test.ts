/*
 * Tests what the database does with stock: who may record a movement, who sees it and hears of it,
 * how balances are corrected, and what sorting leaves untouched. People act through their own
 * clients, so row rights apply, while the service is used just to set which sections a member
 * sees. All tests share one database and run in order, and some lean on what earlier ones left:
 * the second expects cement and cash to be the only items so far.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestServer, type TestServer } from '../../server/testing/testServer.ts';
import { type Cast, gatherCast } from './cast.ts';
import { unreadNotices } from './chats.ts';
import { call, dataOf, type Person, refusalOf } from './people.ts';

let server: TestServer;
let cast: Cast;
let cement: string;
let cash: string;

beforeAll(async () => {
  server = await startTestServer();
  cast = await gatherCast(server);
  cement = await addItem('Цемент', 'мешок');
  // Capitals, spaces and the dot must not keep this unit from counting as money: the second test
  // expects the item to be hidden from who sees tasks alone.
  cash = await addItem('Касса', ' РУБ. ');
});
afterAll(() => server.close());

const addItem = async (name: string, unit: string): Promise<string> =>
  (
    await dataOf(
      cast.owner.client.from('assets').insert({ workspace_id: cast.spaceId, name, unit }).select('id').single(),
    )
  ).id;
/**
 * What is given in more comes last and so replaces the defaults: { event_type: 'issued',
 * quantity_change: 12500.5 } turns the receipt of 2.5 into an issue. The request is returned
 * unsent, so that the caller can wait for its data or for its refusal.
 */
const move = (person: Person, asset_id: string, more: object = {}) =>
  person.client
    .from('inventory_events')
    .insert({ workspace_id: cast.spaceId, asset_id, event_type: 'received', quantity_change: 2.5, ...more })
    .select('id')
    .single();

test('who took a task writes its materials by finishing it, sees them, and touches nothing else', async () => {
  const { owner, blindMember, spaceId } = cast;
  // The materials travel inside the task's description, as JSON in an HTML comment. finish_task
  // below gets an empty p_materials, so the movement it writes comes from here.
  const kept = { op: 'received', qty: 2, n: 'Цемент', id: cement, t: 'Склад' };
  const task = { workspace_id: spaceId, title: 'Стяжка', description: `<!--zv:${JSON.stringify(kept)}-->` };
  const { id } = await dataOf(owner.client.from('tasks').insert(task).select('id').single());
  await call(owner, 'set_entity_assignees', { p_entity_type: 'task', p_entity_id: id, p_user_ids: [blindMember.id] });
  await call(blindMember, 'respond_to_assignment', { p_entity_type: 'task', p_entity_id: id, p_accept: true });

  // The note is the very one that finishing writes, and the task is the person's own, yet a direct
  // insert is refused for both items. The movement must come from the procedure.
  for (const item of [cash, cement]) {
    const note = `task:${id}:${item}\nПо задаче «Стяжка»`;
    expect(await refusalOf(move(blindMember, item, { note, task_id: id }))).toContain('row-level security');
  }
  await call(blindMember, 'finish_task', { p_task_id: id, p_outcome: 'done', p_reason: '', p_materials: [] });
  // The list is exact: one movement, and nothing else of the space's stock shows.
  expect(await dataOf(blindMember.client.from('inventory_events').select('note'))).toEqual([
    { note: `task:${id}:${cement}\nПо задаче «Стяжка»` },
  ]);
});

test('who sees tasks alone sees materials, but no money', async () => {
  const { owner, member, service } = cast;
  const show = (visible_tabs: string[]) =>
    dataOf(service.from('team_members').update({ visible_tabs }).eq('member_id', member.id).select('id'));
  // Without a movement of money there would be nothing to hide from the member below.
  await dataOf(move(owner, cash, { note: 'Аванс' }));
  await show(['tasks']);
  expect(await dataOf(member.client.from('assets').select('name'))).toEqual([{ name: 'Цемент' }]);
  const notes = await dataOf(member.client.from('inventory_events').select('note'));
  expect(notes.every(({ note }) => note.startsWith('task:'))).toBe(true);
  // Opening the section brings the cash back into view, and leaves the member with it for the
  // tests that follow.
  await show(['tasks', 'resources']);
  expect(await dataOf(member.client.from('assets').select('name'))).toHaveLength(2);
});

test('the team hears of a movement that is not silent, money in roubles', async () => {
  const { owner, editor, blindMember } = cast;
  const dollars = await addItem('Сейф', '$');
  // Marks earlier notices as read, so that the exact list below holds just what this test causes.
  await call(editor, 'vudo_all_my_notifications_read');
  await dataOf(move(owner, cement, { silent: false }));
  // Sent without the silent flag, and no notice is expected of it: three movements, two notices.
  await dataOf(move(owner, cement));
  await dataOf(move(owner, dollars, { silent: false, event_type: 'issued', quantity_change: 12500.5 }));
  // The quantity is written the Russian way, 2.5 as 2,5. Money gets two decimals, a no-break space
  // between thousands and the rouble sign, even though this item's unit is a dollar.
  expect(await unreadNotices(editor)).toEqual([
    ['inventory_created', 'Приход', 'Цемент, 2,5 мешок · owner'],
    ['inventory_created', 'Выдача', 'Сейф, 12\u00a0500,50 ₽ · owner'],
  ]);
  // One does not see the stock, the other made the movements; neither is told.
  for (const unaware of [blindMember, owner]) {
    expect((await unreadNotices(unaware)).map(([type]) => type)).not.toContain('inventory_created');
  }
});

// Sent as strings, since JSON has no such numbers and would turn them into null. Postgres reads
// both words as numbers, and whatever is added to NaN stays NaN.
test.each([
  ['quantity_change', 'NaN'],
  ['quantity_change', 'Infinity'],
])('a movement with %s %s would spoil the balance for good, and is refused', async (column, value) => {
  expect(await refusalOf(move(cast.owner, cement, { [column]: value }))).toBeDefined();
});

test('an item goes into a section of its own space, and names its kind once', async () => {
  const { owner, stranger, spaceId } = cast;
  const other = await call(stranger, 'configure_shared_workspace', { p_purpose: 'team', p_name: null });
  const section = { workspace_id: other, name: 'Чужой стеллаж' };
  const { id } = await dataOf(stranger.client.from('asset_sections').insert(section).select('id').single());
  const add = (more: object) =>
    owner.client
      .from('assets')
      .insert({ workspace_id: spaceId, name: 'Лом', ...more })
      .select('category, asset_type')
      .single();
  expect(await refusalOf(add({ section_id: id }))).toBe('Выберите раздел этого пространства');
  // One of the two columns is enough to fill both; with neither given, both become 'material'.
  expect(await dataOf(add({ category: 'Инструмент' }))).toEqual({ category: 'Инструмент', asset_type: 'Инструмент' });
  expect(await dataOf(add({}))).toEqual({ category: 'material', asset_type: 'material' });
});

test('what is added by hand is kept with the item, and what a movement adds is not', async () => {
  const { client } = cast.owner;
  const flour = await addItem('Мука', 'кг');
  const row = () => client.from('assets').select('quantity, corrections').eq('id', flour).single();
  const change = (columns: object) => dataOf(client.from('assets').update(columns).eq('id', flour).select('id'));
  await change({ quantity: 10 });
  await dataOf(move(cast.owner, flour));
  await change({ quantity: 12, corrections: [] });
  await change({ name: 'Мука ржаная', corrections: [] });
  expect(await dataOf(row())).toEqual({
    quantity: 12,
    corrections: [{ change: 9.5, at: expect.any(String) }],
  });
});

test('what a movement had as its item, and how a balance was corrected, is for the database alone to write', async () => {
  const { client } = cast.owner;
  const deleted_item = { unit: '₽', category: 'Касса' };
  const { id } = await dataOf(move(cast.owner, cement, { deleted_item }));
  const movements = client.from('inventory_events');
  const read = () => dataOf(movements.select('note, deleted_item').eq('id', id).single());
  expect(await read()).toEqual({ note: '', deleted_item: null });
  // The update is not refused: the note is taken, and the column that clients may not write
  // quietly stays null.
  await dataOf(movements.update({ deleted_item, note: 'Брак' }).eq('id', id).select('id'));
  expect(await read()).toEqual({ note: 'Брак', deleted_item: null });

  const item = { workspace_id: cast.spaceId, name: 'Гипс', corrections: 'x' };
  expect(await dataOf(client.from('assets').insert(item).select('corrections'))).toEqual([{ corrections: [] }]);
});

// A member may record movements, so the refusal comes from the day and not from missing rights.
// The expected text is the name of the rule that was broken.
test.each(['infinity', '20000-01-01', '0044-03-15 BC'])(
  'a movement of %s would change the balance and stand in no list',
  async (created_at) =>
    expect(await refusalOf(move(cast.member, cement, { created_at }))).toContain('movement_of_a_listed_day'),
);

test('the movements of a deleted item keep what they show of it, and none of its long texts', async () => {
  const { client } = cast.owner;
  const wallet = await addItem('Кошелёк', '$');
  const description = 'Я'.repeat(40_000);
  await dataOf(client.from('assets').update({ description }).eq('id', wallet).select('id'));
  const { id } = await dataOf(move(cast.owner, wallet));
  await dataOf(client.from('assets').delete().eq('id', wallet).select('id'));
  const left = await dataOf(client.from('inventory_events').select('asset_id, deleted_item').eq('id', id).single());
  // The comparison is exact, so the description of 40,000 letters would fail it if it were kept.
  // The kind 'account' goes with the unit, which is money.
  const deleted_item = { id: wallet, kind: 'account', unit: '$', category: 'material' };
  expect(left).toEqual({ asset_id: null, deleted_item });
});

test('sorting shelves changes no version, and every step of a section counts', async () => {
  const { client } = cast.owner;
  const names = ['Крепёж', 'Клей', 'Краска', 'Кабель'];
  const rows = names.map((name) => ({ workspace_id: cast.spaceId, name }));
  const sections = await dataOf(client.from('asset_sections').insert(rows).select());
  const shown = sections.map(({ id }) => id);
  const items = ['Гвоздь', 'Шуруп'].map((name) => ({ workspace_id: cast.spaceId, name, section_id: shown[0] }));
  const [nail, screw] = await dataOf(client.from('assets').insert(items).select());
  // Ordered by name, so that two readings can be compared item by item.
  const versions = async () =>
    (await dataOf(client.from('assets').select('updated_at').in('id', [nail!.id, screw!.id]).order('name'))).map(
      ({ updated_at }) => updated_at,
    );
  const before = await versions();

  const step = { p_section_id: shown[0], p_shown: shown };
  // Sent all at once, so each step must build on what the others have saved. If two read the same
  // place, one of them would be lost.
  await Promise.all([1, 1, 1, 1, -1].map((p_step) => dataOf(client.rpc('move_section', { ...step, p_step }))));
  const ordered = await dataOf(client.from('asset_sections').select('name').in('id', shown).order('sort_order'));
  // From place 0 of four, the steps down end at 3. If the step up comes last, it leads back to 2;
  // if it comes earlier, a later step down makes up for it and the place is 3. A lost step could
  // leave the section higher.
  const place = ordered.findIndex(({ name }) => name === 'Крепёж');
  // The fourth step down finds no place below, unless the one up came before it.
  expect([2, 3]).toContain(place);
  expect(ordered.map(({ name }) => name).filter((name) => name !== 'Крепёж')).toEqual(['Клей', 'Краска', 'Кабель']);

  const order = { p_asset_id: screw!.id, p_section_id: shown[0], p_ids: [screw!.id, nail!.id] };
  await call(cast.owner, 'place_item', order);
  await dataOf(client.from('asset_sections').delete().eq('id', shown[0]).select('id'));
  // Placing the items and deleting their section leave both versions as they were. The renaming
  // below does change one, which shows that the comparison can notice a change.
  expect(await versions()).toEqual(before);
  await dataOf(client.from('assets').update({ name: 'Гвоздь 100' }).eq('id', nail!.id).select('id'));
  expect(await versions()).not.toEqual(before);
});
