/*
 * Exercises the finish_task procedure: who may end a task, when it closes, and what then happens
 * to stock, comments, chat, notices and acts. One server and one team serve all tests, while a new
 * task and a new stock item are made before each, so the helpers look up rows by the current
 * taskId and gloves. Tests build material lines with line, send them through finish, and then read
 * the effects back as one of the three people. Stock starts at 10 and moves when the task closes,
 * not when one assignee reports.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { startTestServer, type TestServer } from '../../server/testing/testServer.ts';
import { unreadNotices } from './chats.ts';
import { call, dataOf, makeTeam, type Person, refusalOf, signUp } from './people.ts';

let server: TestServer;
let host: Person;
let boris: Person;
let vera: Person;
let space: string;
let taskId: string;
let gloves: string;

beforeAll(async () => {
  server = await startTestServer();
  ({ Хозяйка: host, Борис: boris, Вера: vera } = await signUp(server, 'Хозяйка', 'Борис', 'Вера'));
  space = await makeTeam(host, boris, vera);
});
afterAll(() => server.close());

/** Boris has the task; ten pairs of gloves lie in the stock. */
beforeEach(async () => {
  const item = { workspace_id: space, name: 'Перчатки', quantity: 10, unit: 'пар' };
  gloves = (await dataOf(host.client.from('assets').insert(item).select('id').single())).id;
  taskId = (await dataOf(host.client.from('tasks').insert({ workspace_id: space, title: 'Забор' }).select().single()))
    .id;
  // The order matters: Boris can answer only once he is assigned. His acceptance also leaves the
  // first entry in the history and the first comment, which the tests below expect.
  await call(host, 'set_entity_assignees', { p_entity_type: 'task', p_entity_id: taskId, p_user_ids: [boris.id] });
  await call(boris, 'answer_assignment', { p_task_id: taskId, p_accept: true });
  // Clears the notices that the preparation caused, so that a test counts just those that come
  // from finishing.
  for (const person of [host, boris, vera]) await call(person, 'vudo_all_my_notifications_read');
});

/**
 * Every call draws a new id, so reusing one array repeats the same request, while calling line
 * again makes a new line of equal content. It reads gloves when called and therefore belongs
 * inside a test. Whatever is in more wins over the defaults.
 */
const line = (quantity: number, more: { [column: string]: unknown } = {}) => ({
  id: randomUUID(),
  place: 0,
  asset_id: gloves,
  asset_name: 'Перчатки',
  event_type: 'issued',
  quantity,
  source_location: 'Склад',
  target_location: 'Лесная',
  ...more,
});
/**
 * Resolves to the raw answer of the procedure, error included, for dataOf or refusalOf to unpack.
 * A null outcome asks to close the task without reporting a part of one's own.
 */
async function finish(
  person: Person,
  outcome: 'done' | 'failed' | null,
  materials: ReturnType<typeof line>[] | null,
  reason?: string,
) {
  // Whoever sees no stock moves what the task itself keeps.
  const kept = materials?.map(({ asset_id: id, asset_name: n, event_type: op, quantity: qty, ...places }) => {
    return { id, n, op, qty, s: places.source_location, t: places.target_location };
  });
  // The same lines go into the task's description under short keys, so the task and the request
  // agree. Null materials are kept as an empty list there, but are sent to the procedure as null.
  const description = `<!--zv:${JSON.stringify(kept ?? [])}-->`;
  // Written as the host, so the rights of the person who finishes play no part here. The neq
  // filter leaves the row untouched when the same lines are sent again.
  await dataOf(host.client.from('tasks').update({ description }).eq('id', taskId).neq('description', description));
  return person.client.rpc('finish_task', {
    p_task_id: taskId,
    p_outcome: outcome,
    p_reason: reason ?? null,
    p_materials: materials,
  });
}
const left = async () =>
  (await dataOf(host.client.from('assets').select('quantity').eq('id', gloves).single())).quantity;
/**
 * Reads with the rights of the given person, oldest first, so at(-1) is the latest text.
 */
const contents = async (person: Person, table: 'comments' | 'chat_messages') =>
  (await dataOf(person.client.from(table).select('content').eq('entity_id', taskId).order('created_at'))).map(
    ({ content }) => content,
  );
const history = async () =>
  (await dataOf(host.client.from('activity_log').select('action').eq('entity_id', taskId).order('created_at'))).map(
    ({ action }) => action,
  );
/**
 * Gives 1 or 0: tasks of earlier tests may be waiting too, so the list is narrowed to the current
 * one.
 */
const awaited = async (person: Person) =>
  (await call<{ id: string }[]>(person, 'tasks_awaiting_acts')).filter(({ id }) => id === taskId).length;

test('one request ends a task with all that follows, and the same again adds nothing', async () => {
  const accepted = 'Принял «Забор». Склад не трогала.';
  const done = 'Ресурсы обновлены: 4 × Перчатки · Выдача.';
  const lines = [line(4)];
  // Two equal requests run at once under the same line ids. Both must report success, yet the
  // stock may fall only once: 10 - 4 = 6, also after the host's repeat below.
  const ends = await Promise.all([dataOf(finish(boris, 'done', lines)), dataOf(finish(boris, 'done', lines))]);
  for (const end of ends) expect(end).toMatchObject({ status: 'done', closed: true });
  await dataOf(finish(host, null, lines));

  expect(await left()).toBe(6);
  for (const person of [host, boris]) expect(await contents(person, 'chat_messages')).toEqual([accepted, done]);
  expect(await contents(host, 'comments')).toEqual([accepted, done]);
  // The two lists are joined because one notice in all is expected, not one per person.
  expect([...(await unreadNotices(host)), ...(await unreadNotices(boris))]).toHaveLength(1);
  expect((await history())[0]).toBe('accepted');
  // Vera was never assigned in this test, so no act is expected from her.
  expect([await awaited(boris), await awaited(host), await awaited(vera)]).toEqual([1, 1, 0]);
});

test('a task that is given again moves what is missing, and its act tells the new result', async () => {
  const saveAct = async (person: Person, content: string) => {
    // The save names the version of the task it was based on, so updated_at is read afresh right
    // before each call.
    const { updated_at } = await dataOf(person.client.from('tasks').select('updated_at').eq('id', taskId).single());
    const act = { p_task_id: taskId, p_expected_updated_at: updated_at, p_content: content, p_file_size: 1 };
    return call<{ id: string; created: boolean }>(person, 'save_completed_task_act', act);
  };
  await call(host, 'set_entity_assignees', {
    p_entity_type: 'task',
    p_entity_id: taskId,
    p_user_ids: [boris.id, vera.id],
  });
  await call(vera, 'answer_assignment', { p_task_id: taskId, p_accept: true });
  await dataOf(finish(boris, 'failed', [line(4)], 'Дождь'));
  // Boris's failure moves nothing while Vera still has her part to do.
  expect(await left()).toBe(10);
  await dataOf(finish(vera, 'done', [line(4)]));
  const act = await saveAct(vera, 'Борис: не выполнено');
  // The first act for a result is created; a second one for the same result is not, even with
  // other text.
  expect([act.created, (await saveAct(host, 'ещё раз')).created]).toEqual([true, false]);

  await call(host, 'retry_task_assignee', { p_task_id: taskId, p_user_id: boris.id });
  await call(boris, 'answer_assignment', { p_task_id: taskId, p_accept: true });
  await dataOf(finish(boris, 'done', [line(9)]));
  // Vera's closing took 4. The new line asks for 9 in total, so just 5 more leave: 10 - 4 - 5 = 1.
  // The comment still names the full 9.
  expect(await left()).toBe(1);
  expect((await contents(host, 'comments')).at(-1)).toBe('Ресурсы обновлены: 9 × Перчатки · Выдача.');
  // A new result lets the act be written again, but under the old id, so its content is replaced
  // and no second document appears.
  expect(await saveAct(boris, 'Борис: выполнено')).toEqual({ id: act.id, created: true });
  const [document] = await dataOf(host.client.from('documents').select('content').eq('id', act.id));
  expect(document).toEqual({ content: 'Борис: выполнено' });
});

test('a task that is closed without its materials tells what it gives back', async () => {
  // The rounds build on each other: 4 are issued, then 3 + 2 = 5, and then an empty list gives
  // those 5 back. The middle round also splits the goods between two places, which must appear as
  // two lines in the order of place.
  const closings: [ReturnType<typeof line>[], string][] = [
    [[line(4)], '4 × Перчатки · Выдача'],
    [[line(3), line(2, { target_location: 'Садовая', place: 1 })], '3 × Перчатки · Выдача\n2 × Перчатки · Выдача'],
    [[], '5 × Перчатки · Возврат'],
  ];
  for (const [lines, told] of closings) {
    await dataOf(host.client.from('tasks').update({ status: 'todo' }).eq('id', taskId).select('id'));
    expect(await dataOf(finish(host, null, lines))).toMatchObject({ status: 'done', has_moved_stock: true });
    expect((await contents(host, 'comments')).at(-1)).toBe(`Ресурсы обновлены: ${told}.`);
  }
  // All that was issued has come back, so repeated closing neither loses nor creates stock.
  expect(await left()).toBe(10);
});

test('materials are named in the order of their lines', async () => {
  const item = { workspace_id: space, name: 'Анкер', quantity: 10 };
  const { id } = await dataOf(host.client.from('assets').insert(item).select('id').single());
  await dataOf(finish(boris, 'done', [line(1), line(2, { asset_id: id, place: 1 })]));
  expect((await contents(host, 'comments')).at(-1)).toBe(
    'Ресурсы обновлены: 1 × Перчатки · Выдача\n2 × Анкер · Выдача.',
  );
});

test('the reason of somebody who failed is the last word on a task only until it goes on without it', async () => {
  const lastWords = async () =>
    (await dataOf(host.client.from('comments').select('content').eq('entity_id', taskId).eq('kind', 'unresolved'))).map(
      ({ content }) => content,
    );
  // A comment of the same kind that belongs to nobody's failure; it must outlive the removal of
  // Boris.
  const word = { workspace_id: space, entity_type: 'task', entity_id: taskId, author_name: '', kind: 'unresolved' };
  await dataOf(
    host.client
      .from('comments')
      .insert({ ...word, content: 'Ворота потом' })
      .select('id'),
  );
  // The spaces around the reason are there to be trimmed.
  await dataOf(finish(boris, 'failed', [], ' Дождь '));
  expect(await lastWords()).toEqual(['Ворота потом', 'Дождь']);

  await call(host, 'set_entity_assignees', { p_entity_type: 'task', p_entity_id: taskId, p_user_ids: [] });
  expect(await lastWords()).toEqual(['Ворота потом']);
  // The reason loses its standing as an open matter, but its text stays in the comments.
  expect(await contents(host, 'comments')).toContain('Дождь');
});

test('what a task brings is there for what it takes, also when its receipt is changed later', async () => {
  await call(host, 'set_entity_assignees', {
    p_entity_type: 'task',
    p_entity_id: taskId,
    p_user_ids: [boris.id, vera.id],
  });
  await call(vera, 'answer_assignment', { p_task_id: taskId, p_accept: true });
  // The receipt has the later place although the issue needs it: 15 are taken from 10, which works
  // only if the 8 count first, 10 + 8 - 15 = 3.
  const receipt = (target_location: string) => line(8, { event_type: 'received', target_location, place: 1 });
  await dataOf(finish(boris, 'failed', null, 'Дождь'));
  expect(await dataOf(finish(vera, 'done', [line(15), receipt('Двор')]))).toMatchObject({ closed: true });
  expect(await left()).toBe(3);

  await call(host, 'retry_task_assignee', { p_task_id: taskId, p_user_id: boris.id });
  await call(boris, 'answer_assignment', { p_task_id: taskId, p_accept: true });
  // Equal amounts with another target replace the earlier lines, so 3 remain. Undoing the old
  // receipt alone would lead to 3 - 8 = -5, so the change has to be weighed as a whole.
  expect(await dataOf(finish(boris, 'done', [line(15), receipt('Подвал')]))).toMatchObject({ closed: true });
  expect(await left()).toBe(3);
});

test('a finished task that lacks materials stays open, and its owner hears once what is missing', async () => {
  // 12 pairs are asked for and 10 are there, so 2 are missing. The glue names no asset at all, so
  // its whole quantity is missing.
  const lines = [line(12), line(2, { asset_id: null, asset_name: 'Клей', place: 1 })];
  // The second request meets the same shortage, and must not send a second notice.
  for (const outcome of ['done', null] as const) {
    expect(await dataOf(finish(boris, outcome, lines))).toMatchObject({
      status: 'review',
      refusal: 'Не нашла «Клей» на складе',
    });
  }
  expect(await left()).toBe(10);
  // The missing goods are listed by name, not in the order of the lines, and a unit appears where
  // the item has one.
  const missing = '«Забор» не закрыта. Не хватает: Клей, 2; Перчатки, 2 пар';
  expect(await unreadNotices(host)).toEqual([['task', 'Задача ждёт материалов', missing]]);
});

test('who has done their part does not end the work of the others', async () => {
  const people = { p_entity_type: 'task', p_entity_id: taskId, p_user_ids: [boris.id, vera.id] };
  await call(host, 'set_entity_assignees', people);
  // Once Boris has reported, his null outcome is accepted but closes nothing, as Vera still
  // remains. The host's null outcome below closes the task without waiting for her.
  for (const outcome of ['done', null] as const) {
    expect(await dataOf(finish(boris, outcome, [line(4)]))).toMatchObject({ closed: false, remaining: 1 });
  }
  expect(await left()).toBe(10);
  expect(await dataOf(finish(host, null, [line(4)]))).toMatchObject({ closed: true });
});

test('only editors and those who took a task finish it, and only with goods of its own space', async () => {
  expect(await refusalOf(finish(vera, 'done', []))).toBe('Недостаточно прав.');
  expect(await refusalOf(finish(vera, null, []))).toBe('Недостаточно прав.');
  // Boris took the task, but has not reported his part yet, so he may not close it with a null
  // outcome.
  expect(await refusalOf(finish(boris, null, []))).toBe('Недостаточно прав.');
  const cash = { workspace_id: space, name: 'Касса', unit: '₽', quantity: 500, kind: 'account' };
  const { id } = await dataOf(host.client.from('assets').insert(cash).select('id').single());
  // A money account is no material: the request itself succeeds, but the task stays open.
  expect(await dataOf(finish(boris, 'done', [line(100, { asset_id: id })]))).toMatchObject({ closed: false });
  // What stands in the way of the server's own notes is ignored.
  const movement = { workspace_id: space, asset_id: gloves, event_type: 'issued', quantity_change: 1 };
  // takes_back is a column that clients may not fill. The insert goes through and the value is
  // dropped.
  const sent = { ...movement, takes_back: 'received' };
  expect(await dataOf(host.client.from('inventory_events').insert(sent).select('takes_back'))).toEqual([
    { takes_back: null },
  ]);
});
