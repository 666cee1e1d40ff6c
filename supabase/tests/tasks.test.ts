/*
 * Checks the rules that the database keeps for tasks by acting on a running test server as three
 * people: the host, Boris and Vera. Server, people and space are set up once and shared, so rows
 * pile up, and the tests find theirs by the ids of the tasks they add. `dataOf` is used where a
 * request must succeed, and `refusalOf` where its refusal is compared. One helper adds a plain
 * task of the host, the other a task that Boris has accepted, which leaves Vera as a member
 * without a part in it.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestServer, type TestServer } from '../../server/testing/testServer.ts';
import { unreadNotices } from './chats.ts';
import { call, dataOf, makeTeam, type Person, refusalOf, signUp } from './people.ts';

/**
 * Assigned once, so what a test changes on a person lasts into the next ones. The comments test
 * blanks Boris's name and has to put it back, because later tests expect notices that begin with
 * it.
 */
let server: TestServer;
let host: Person;
let boris: Person;
let vera: Person;
let space: string;

beforeAll(async () => {
  server = await startTestServer();
  ({ Хозяйка: host, Борис: boris, Вера: vera } = await signUp(server, 'Хозяйка', 'Борис', 'Вера'));
  space = await makeTeam(host, boris, vera);
});
afterAll(() => server.close());

async function addTask(more: object = {}) {
  return dataOf(
    host.client
      .from('tasks')
      .insert({ workspace_id: space, title: 'Забор', ...more })
      .select()
      .single(),
  );
}

/** A task that Boris took; he may edit nothing and sees no section. */
async function addTaskOfBoris(more: object = {}) {
  const task = await addTask(more);
  // Naming an assignee is not enough: Boris has to accept as well. `task` still holds the row as
  // inserted, so a test that needs the version after these calls reads it anew.
  await call(host, 'set_entity_assignees', { p_entity_type: 'task', p_entity_id: task.id, p_user_ids: [boris.id] });
  await call(boris, 'respond_to_assignment', { p_entity_type: 'task', p_entity_id: task.id, p_accept: true });
  return task;
}

test('a guarded save goes through once, and the server stamps a write that names no time', async () => {
  const task = await addTask();
  // The filter on `updated_at` is the guard: it matches only while the row still has the version
  // that was read on insert. A save that comes too late matches no row and gives an empty list,
  // not an error.
  const save = (title: string, more = {}) =>
    host.client
      .from('tasks')
      .update({ title, workspace_id: space, ...more })
      .eq('id', task.id)
      .eq('updated_at', task.updated_at)
      .select('updated_at');
  const [saved] = await dataOf(save('Новый забор', { updated_at: '2026-09-10T12:00:00.123Z' }));
  expect(saved.updated_at).toBe('2026-09-10T12:00:00.123+00:00');
  expect(await dataOf(save('Старый забор'))).toEqual([]);
  const [stamped] = await dataOf(
    host.client.from('tasks').update({ title: 'Ограда' }).eq('id', task.id).select('updated_at'),
  );
  expect(stamped.updated_at).not.toBe(saved.updated_at);
});

test('a task stays with its space and its creator', async () => {
  // The host inserts the task but names Boris as `user_id`. The third change below passes with
  // `host.id` and the same space, so repeating the values that the task already has is no move.
  const { id } = await addTask({ user_id: boris.id });
  const other = await call(host, 'configure_shared_workspace', { p_purpose: 'family', p_name: null });
  const move = (change: object) => refusalOf(host.client.from('tasks').update(change).eq('id', id));
  expect(await move({ workspace_id: other })).toBe('Нельзя изменять принадлежность карточки.');
  expect(await move({ user_id: null })).toBe('Нельзя изменять принадлежность карточки.');
  expect(await move({ user_id: host.id, workspace_id: space })).toBeUndefined();
  expect(await move({ status: 'почти готово' })).toBe('Неизвестный статус задачи.');
});

test('many tasks are planned together or not at all', async () => {
  const tasks = [await addTask(), await addTask(), await addTask()];
  const plan = (chosen: object[], p_due: string | null = '2026-09-10') =>
    host.client.rpc('bulk_plan_tasks', { p_workspace_id: space, p_tasks: chosen, p_due, p_priority: 'high' });
  const versions = tasks.map(({ id, updated_at }) => ({ id, updated_at }));
  const changed = 'Задачи уже изменились. Обновите выбор задач.';
  // Three tasks are current and one does not exist, which refuses the lot. The next call succeeds
  // with the same `versions`, so the refused one changed nothing; the call after that fails,
  // because planning has given the tasks new versions.
  expect(await refusalOf(plan([...versions, { id: randomUUID(), updated_at: tasks[0].updated_at }]))).toBe(changed);
  expect(await dataOf(plan(versions))).toBe(3);
  expect(await refusalOf(plan(versions))).toBe(changed);
  const planned = await dataOf(host.client.from('tasks').select('due_date, priority').eq('id', tasks[0].id));
  expect(planned).toEqual([{ due_date: '2026-09-10T00:00:00+00:00', priority: 'high' }]);

  // The series ends on 5 September: without a date it has no start, and with the default of 10
  // September it would start after its end.
  const repeating = await addTask({ due_date: '2026-09-01', repeat_rule: { frequency: 'daily', until: '2026-09-05' } });
  expect(await refusalOf(plan([repeating], null))).toBe('Для повторения укажите первый срок.');
  expect(await refusalOf(plan([repeating]))).toBe('Конец повторения не может быть раньше первого срока.');

  // The series goes on from the new date, not from where this repeat stood before somebody moved it.
  const moved = { frequency: 'weekly', interval: 1, scheduled_due: '2026-08-03T00:00:00Z' };
  // Planned for 10 September and repeated weekly, the next task falls on the 17th. Counted in
  // weeks from `scheduled_due`, 3 August, it would be the 14th.
  const { id, updated_at } = await addTask({ due_date: '2026-08-05', repeat_rule: moved });
  await dataOf(plan([{ id, updated_at }]));
  await dataOf(host.client.from('tasks').update({ status: 'done' }).eq('id', id).select('id'));
  const next = host.client.from('tasks').select('due_date').eq('repeat_source_id', id).single();
  expect((await dataOf(next)).due_date).toBe('2026-09-17T00:00:00+00:00');
});

test('who took a task ticks its steps, each against what they saw', async () => {
  const checklist = [
    { id: 'a', text: 'Купить', done: false },
    { id: 'b', text: 'Красить', done: false },
  ];
  const { id } = await addTaskOfBoris({ checklist });
  // `p_expected` is the state that the person saw on this one item. The check concerns the item
  // and not the version of the whole task, so two people can tick different items at once.
  const tick = (person: Person, item: string, p_expected: boolean, p_done: boolean) =>
    person.client.rpc('set_task_checklist_item', { p_task_id: id, p_item_id: item, p_expected, p_done });
  // Both start from the same list. If either call wrote back the whole list as it had read it, one
  // tick would be lost and the comparison below would fail.
  await Promise.all([dataOf(tick(boris, 'a', false, true)), dataOf(tick(host, 'b', false, true))]);
  // An answer that got lost: the same call again finds it done.
  expect(await dataOf(tick(boris, 'a', false, true))).toMatchObject({
    id,
    checklist: checklist.map((item) => ({ ...item, done: true })),
  });
  expect(await refusalOf(tick(boris, 'c', false, true))).toBe('Пункт уже изменён. Обновите карточку.');
  expect(await refusalOf(tick(vera, 'a', true, false))).toBe('Недостаточно прав.');
});

test('a finished task has one act, made from the task as it stands', async () => {
  const { id } = await addTaskOfBoris();
  const save = (person: Person, version: string, language?: string) =>
    person.client.rpc('save_completed_task_act', {
      p_task_id: id,
      p_expected_updated_at: version,
      p_content: '<p>Акт</p>',
      p_file_size: 10,
      p_language: language,
    });
  // The version is wrong in these two calls as well, but rights and status are looked at first:
  // Boris may not write an act yet, and the host may, but not for an unfinished task. Once the
  // task is done, the same wrong version is what gets Boris refused.
  expect(await refusalOf(save(boris, '2026-09-10'))).toBe('Недостаточно прав.');
  expect(await refusalOf(save(host, '2026-09-10'))).toBe('Задача ещё не завершена');
  await call(boris, 'report_assignee_outcome', { p_task_id: id, p_outcome: 'done', p_reason: null });
  await call(boris, 'finalize_task_outcome', { p_task_id: id });
  const { updated_at } = await dataOf(boris.client.from('tasks').select('updated_at').eq('id', id).single());

  expect(await refusalOf(save(boris, '2026-09-10'))).toBe('Задача изменилась. Создайте акт ещё раз.');
  // Two people save at the same moment: one call creates the act and the other gets the id of the
  // same one. Which of them wins is open, hence the sorting, which puts `false` first.
  const acts = await Promise.all([dataOf(save(boris, updated_at)), dataOf(save(host, updated_at))]);
  expect(acts.map(({ created }) => created).sort()).toEqual([false, true]);
  expect(acts[0].id).toBe(acts[1].id);
  const documents = () => host.client.from('documents');
  const [document] = await dataOf(documents().select().eq('source_message', `task:${id}`));
  expect(document).toMatchObject({ title: 'Акт: Забор', format: 'pdf', content: '<p>Акт</p>', parent_id: null });

  // Whoever writes it again in English finds it under an English name.
  await dataOf(documents().update({ is_archived: true }).eq('id', document.id).select());
  const again = await dataOf(save(host, updated_at, 'en'));
  const titles = await dataOf(documents().select('title').eq('id', again.id));
  expect(titles).toEqual([{ title: 'Certificate: Забор' }]);
});

test('nobody comments in the name of another', async () => {
  const { id } = await addTaskOfBoris();
  // Signed with the host's id unless `more` says otherwise, so Boris tries to pass for her. The
  // stored row has his own id and name instead.
  const comment = (person: Person, more: object) =>
    person.client
      .from('comments')
      .insert({ workspace_id: space, entity_type: 'task', entity_id: id, author_id: host.id, ...more })
      .select('author_id, author_name')
      .single();
  const signed = { author_id: boris.id, author_name: 'Борис' };
  expect(await dataOf(comment(boris, { author_name: 'Хозяйка', kind: 'solution' }))).toEqual(signed);
  expect(await dataOf(comment(boris, { author_name: 'Duroz', kind: 'solution' }))).toEqual(signed);
  expect(await refusalOf(comment(vera, { author_name: 'Вера' }))).toContain('row-level security');

  // With a blank profile name Boris's comments get a general word: the host's name is replaced by
  // «Участник», while «Исполнитель» is kept as sent.
  await dataOf(boris.client.from('profiles').update({ full_name: ' ' }).eq('id', boris.id).select('id'));
  expect(await dataOf(comment(boris, { author_name: 'Хозяйка' }))).toMatchObject({ author_name: 'Участник' });
  expect(await dataOf(comment(boris, { author_name: 'Исполнитель' }))).toMatchObject({ author_name: 'Исполнитель' });
  await dataOf(boris.client.from('profiles').update({ full_name: 'Борис' }).eq('id', boris.id).select('id'));
});

test('a request that the browser has sent twice leaves one notice and one line of history', async () => {
  const { id } = await addTaskOfBoris();
  // Taking the task and the tests before may have left the host notices, so these are cleared to
  // count only what follows.
  await call(host, 'vudo_all_my_notifications_read');
  const task = { p_entity_type: 'task', p_entity_id: id };
  const notice = { p_workspace_id: space, p_type: 'comment', p_title: 'Новый комментарий', p_body: 'Красим?', ...task };
  const sendTwice = (procedure: string, values: object) =>
    Promise.all([call(boris, procedure, values), call(boris, procedure, values)]);
  await sendTwice('notify_workspace_members', notice);
  await sendTwice('log_activity', { ...task, p_action: 'completed', p_title: 'Забор' });
  await call(boris, 'log_activity', { ...task, p_action: 'reopened', p_title: 'Забор' });
  // Boris sent the type `comment` and the body «Красим?», but the notice has the type `task` and a
  // body made of his name and the task's title.
  expect(await unreadNotices(host)).toEqual([['task', 'Новый комментарий', 'Борис: «Забор»']]);
  const history = host.client.from('activity_log').select('action').eq('entity_id', id).order('created_at');
  expect(await dataOf(history)).toEqual([{ action: 'completed' }, { action: 'reopened' }]);
});

test('a word to the space reaches who can open the task, and cannot pass for a call', async () => {
  const { id } = await addTaskOfBoris();
  for (const person of [host, boris, vera]) await call(person, 'vudo_all_my_notifications_read');
  const tell = (person: Person, p_type: string) =>
    person.client.rpc('notify_workspace_members', {
      p_workspace_id: space,
      p_type,
      p_title: 'Новый комментарий',
      p_body: 'Красим?',
      p_entity_type: 'task',
      p_entity_id: id,
    });
  expect(await refusalOf(tell(boris, 'dm_call'))).toBe('Так можно сообщать только о задачах.');
  expect(await refusalOf(tell(vera, 'comment'))).toBe('Недостаточно прав.');
  // Reports count the tasks of whoever sees them, and open none.
  await server.database.query('update public.team_members set visible_tabs = $1 where member_id = $2', [
    ['resources', 'analytics'],
    vera.id,
  ]);
  // Vera now has two tabs, yet neither opens tasks, so she gets no notice, and Boris gets none of
  // his own word; only the host is told.
  await dataOf(tell(boris, 'comment'));
  const notices = await Promise.all([host, boris, vera].map(unreadNotices));
  expect(notices).toEqual([[['task', 'Новый комментарий', 'Борис: «Забор»']], [], []]);

  // Marking by what it is about touches nobody else's.
  await dataOf(boris.client.from('notifications').update({ is_read: true }).eq('entity_id', id).select('id'));
  expect(await unreadNotices(host)).toHaveLength(1);
  await call(host, 'vudo_entity_notifications_read', { p_entity_id: id });
  expect(await unreadNotices(host)).toEqual([]);
});

// The pairs show what is cut: an ordinary HTML comment stays, while the marked ones go from the
// middle as well as from the end, even with a line break inside. The line break before a mark is
// kept when there is text. `null` gives an empty string.
test.each([
  ['Покрасить забор', 'Покрасить забор'],
  ['Забор <!-- у ворот -->\n<!--zv:{"n":"Краска"}-->', 'Забор <!-- у ворот -->\n'],
  ['Забор<!--zv:{}--><!--ztc:1:%7B%7D--> и дом<!--zv-fail:нет\nкраски-->', 'Забор и дом'],
  [`<!--zv:[]--> \ndoroz-hold:${randomUUID()}`, ''],
  [null, ''],
])('of a description %j people see %j', async (description, visible) => {
  const { rows } = await server.database.query('select visible_description($1) as visible', [description]);
  expect(rows).toEqual([{ visible }]);
});
