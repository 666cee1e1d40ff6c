/*
 * Runs the task actions of two people against a test server and checks both what the actions tell
 * and what the database then holds. Before each test a team is made with scene.userId as its owner
 * and Пётр as an active member. A test opens a tab to get the action modules, prepares its rows
 * with makeTask and giveTo, acts, and then reads the result with query or statusOf. Lost
 * connections come from two places: scene.device switches the whole device off or decides how its
 * sending ends, while breakRequests spoils chosen requests of fetch.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { signUpUser } from '../../../../server/testing/testServer.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { offlineScene } from '../../../core/testing/offlineDevice.ts';
import type { TaskActor } from './taskActor.ts';

const scene = offlineScene();
let actor: TaskActor;
let petr: Awaited<ReturnType<typeof signUpUser>>;

/**
 * Asks the database itself instead of going through a signed-in client, so the checks rest on what
 * is stored and not on what the app reports.
 */
const query = async <Row extends object>(sql: string, ...values: unknown[]) =>
  (await scene.server.database.query<Row>(sql, values)).rows;

beforeEach(async () => {
  const [team] = await query<{ id: string }>(
    `insert into public.workspaces (name, type, owner_id) values ('Бригада', 'team', $1) returning id`,
    scene.userId,
  );
  scene.workspaceId = team!.id;
  actor = { userId: scene.userId, name: 'Анна' };
  petr = await signUpUser(scene.server, { name: 'Пётр Соколов' });
  await query(
    `insert into public.team_members (workspace_id, member_id, status) values ($1, $2, 'active')`,
    team!.id,
    petr.user.id,
  );
});

/**
 * The modules are imported only once the device has opened its tab; static imports would load them
 * before any test has begun. All exports land in one object, so if two modules exported the same
 * name, the later one in this list would win.
 */
const openTab = async () => ({
  ...(await scene.device.openTab()),
  ...(await import('./completeTask.ts')),
  ...(await import('./reportFailure.ts')),
  ...(await import('./attachProof.ts')),
  ...(await import('./trashTask.ts')),
  ...(await import('./bulkPlan.ts')),
  ...(await import('../../../core/tasks/workItems/workRecords.ts')),
  ...(await import('../../../core/tasks/workItems/overlay.ts')),
});

/**
 * The given fields come last and can replace the title and the workspace. A refused insert throws
 * here, so that a broken setup is not mistaken for a failure of the action under test.
 */
async function makeTask(fields: object = {}): Promise<string> {
  const row = { title: 'Щиток', workspace_id: scene.workspaceId, ...fields };
  const { data, error } = await scene.tab.supabase.from('tasks').insert(row).select('id').single();
  if (error) throw error;
  return data.id;
}

/** They have all accepted it. */
async function giveTo(taskId: string, ...people: string[]) {
  // Both people answer, even when only one of them was assigned, as in the test with scene.userId
  // alone. That does not stop the setup, since rpc hands back an error in its result instead of
  // throwing it, and the results are not read here.
  const task = { p_entity_type: 'task', p_entity_id: taskId };
  await scene.tab.supabase.rpc('set_entity_assignees', { ...task, p_user_ids: people });
  await scene.tab.supabase.rpc('respond_to_assignment', { ...task, p_accept: true });
  await petr.client.rpc('respond_to_assignment', { ...task, p_accept: true });
}

const statusOf = async (taskId: string) =>
  (await query<{ status: string }>('select status from public.tasks where id = $1', taskId))[0]!.status;

describe('a task stays open', () => {
  test.each([
    [
      'with an open step',
      { checklist: [{ id: 'a', text: 'Отключить ток', done: false }] },
      'Сначала отметьте все пункты списка',
    ],
    ['behind an unfinished one', { depends_on: 'todo' }, 'Сначала завершите предшествующие задачи'],
    ['without the proof of an important one', { priority: 'high' }, 'Нужно доказательство'],
  ])('%s', async (_, fields, title) => {
    const { completeTask } = await openTab();
    // Only the second case names depends_on, and there it is the status of the predecessor to
    // create, not an id. The other cases get an empty list, so nothing but their own obstacle can
    // stop them.
    const depends_on = 'depends_on' in fields ? [await makeTask({ status: fields.depends_on })] : [];
    const id = await makeTask({ ...fields, depends_on });
    await expect(completeTask(id, actor)).rejects.toMatchObject({ tone: 'warning', title });
    // A refusal must leave no trace, so the status is still the one the task had when it was
    // inserted.
    expect(await statusOf(id)).toBe('todo');
  });
});

test('a title that only sounds like materials closes like any other', async () => {
  const { completeTask } = await openTab();
  const id = await makeTask({ title: 'Подготовить 3 договора' });
  // This title comes from endOf when hasMovedStock is false. Had the number 3 in the task's title
  // been taken for an amount of material, the news would say 'Завершено · ресурсы обновлены'.
  expect(await completeTask(id, actor)).toMatchObject({ title: 'Задача завершена' });
  expect(await statusOf(id)).toBe('done');
});

test('nobody is waited for on a task in the trash', async () => {
  await openTab();
  const { loadTeamBriefing } = await import('../../../core/tasks/briefing.ts');
  const id = await makeTask();
  // Assigned by hand and not with giveTo, which would also accept for Пётр. He has to remain
  // without an answer to be counted as silent: 1 before the task is archived, 0 after.
  await scene.tab.supabase.rpc('set_entity_assignees', {
    p_entity_type: 'task',
    p_entity_id: id,
    p_user_ids: [petr.user.id],
  });
  expect((await loadTeamBriefing(scene.workspaceId)).silent).toBe(1);
  await scene.tab.supabase.from('tasks').update({ is_archived: true }).eq('id', id);
  expect((await loadTeamBriefing(scene.workspaceId)).silent).toBe(0);
});

test('a comment is stored only with a list of files, and odd names do not break its card', async () => {
  await openTab();
  const { loadComments } = await import('../../../core/tasks/comments.ts');
  const id = await makeTask();
  const row = {
    entity_type: 'task',
    entity_id: id,
    workspace_id: scene.workspaceId,
    author_name: 'Анна',
    kind: 'solution',
  };
  // Gives the error code of the insert, or undefined when the row was stored. The cast lets shapes
  // through that the column's type would forbid, so that the database has to judge them.
  const write = async (attachments: unknown) =>
    (await scene.tab.supabase.from('comments').insert({ ...row, attachments } as never)).error?.code;
  // In turn: no list, a bare string, a null entry, an address that is a number, a list within the
  // list, and a good entry followed by one without an address. The last one shows that a valid
  // first entry is not enough. 23514 is the PostgreSQL code for a violated check constraint.
  for (const malformed of [{}, 'x', [null], [{ url: 5 }], [[{ url: 'a' }]], [{ url: 'a' }, {}]]) {
    expect(await write(malformed)).toBe('23514');
  }
  // Only the address has to be a string for the row to be stored. A name or type of another kind
  // gets in, and loadComments turns it into an empty string, so a card can count on text.
  expect(await write([{ url: 'a.png', name: { odd: true }, type: 7 }])).toBeUndefined();
  const [comment] = await loadComments({ entityType: 'task', entityId: id });
  expect(comment.attachments).toEqual([{ url: 'a.png', name: '', type: '' }]);
});

test('a finished task counts for those behind it, also from the trash', async () => {
  const { completeTask } = await openTab();
  // The predecessor is both done and archived: its status has to count although it is in the
  // trash, or the new task could not be closed.
  const id = await makeTask({ depends_on: [await makeTask({ status: 'done', is_archived: true })] });
  expect(await completeTask(id, actor)).toMatchObject({ title: 'Задача завершена', message: 'Щиток' });
  expect(await statusOf(id)).toBe('done');
});

test('the last one to report closes the task; those before hear who is missing', async () => {
  const { completeTask } = await openTab();
  const id = await makeTask();
  await giveTo(id, scene.userId, petr.user.id);
  // Two people were assigned and one has reported, so one is left. The task must not be closed by
  // this report, hence in_progress.
  expect(await completeTask(id, actor)).toMatchObject({ title: 'Ваш результат сохранён', message: 'Ждём ещё 1' });
  expect(await statusOf(id)).toBe('in_progress');
  // A second report by the same person is turned down; if it were counted, one person could close
  // the task for two.
  await expect(completeTask(id, actor)).rejects.toMatchObject({ title: 'Ваш ответ принят' });

  await petr.client.rpc('report_assignee_outcome', { p_task_id: id, p_outcome: 'failed', p_reason: 'Нет кабеля' });
  // The same call that was refused a moment ago now closes the task, because Пётр has reported in
  // between. His failure makes progress.failed greater than zero, so newsOfClosing picks the mixed
  // title and moves the closing words into the message.
  const news = await completeTask(id, actor);
  expect(news).toMatchObject({ title: 'Справились не все', message: 'Задача завершена' });
  // Checked apart, since toMatchObject passes over properties it was not given and would not
  // notice a sound.
  expect(news.sound, 'a success has one').toBeUndefined();
  expect(await statusOf(id)).toBe('done');
});

test('a part that failed is told as a failure, also when the others have finished the task', async () => {
  const { reportTaskFailure } = await openTab();
  const id = await makeTask();
  await giveTo(id, scene.userId, petr.user.id);
  await petr.client.rpc('report_assignee_outcome', { p_task_id: id, p_outcome: 'done', p_reason: '' });
  const news = await reportTaskFailure(id, 'Нет кабеля', actor);
  // One done and one failed is not a failed task: progress.state is something other than 'failed'
  // and progress.closed holds, so newsOfFailure reports the stored reason together with the
  // closing. toEqual also rules out a sound here.
  expect(news).toEqual({ title: 'Причина сохранена', message: 'Задача завершена' });
  const notices = await query('select title, body from public.notifications where user_id = $1', petr.user.id);
  // The pattern is tied to the start of the text only, so whatever follows the reason is left
  // open.
  expect(notices).toContainEqual({
    title: 'Исполнитель не справился',
    body: expect.stringMatching(/^«Щиток» завершена, но справились не все\. Причина: «Нет кабеля»/),
  });
});

test('a task that nobody managed is never called finished, also when its proof comes later', async () => {
  const { reportTaskFailure, attachProof, completeTask, supabase } = await openTab();
  const id = await makeTask({ priority: 'critical' });
  await giveTo(id, scene.userId);
  await expect(reportTaskFailure(id, 'Нет кабеля', actor)).rejects.toMatchObject({ title: 'Нужно доказательство' });
  // The refusal is not without effect here: the task has moved to review and waits for its proof,
  // and the reported failure is kept for the later closing.
  expect(await statusOf(id)).toBe('review');

  // Read only now, after the report has changed the status, so that attachProof gets the row as it
  // stands.
  const { data: task } = await supabase.from('tasks').select('*').eq('id', id).single<Task>();
  await attachProof(task!, new File(['x'], 'щиток.jpg', { type: 'image/jpeg' }), actor);
  // completeTask ends in the news of a failure, with the reason given earlier. The only person
  // assigned had failed, so adding the proof does not turn the outcome into a success, and the
  // status becomes blocked and not done.
  expect(await completeTask(id, actor)).toEqual({ title: 'Задача не выполнена', message: 'Нет кабеля' });
  expect(await statusOf(id)).toBe('blocked');
  const notes = await query<{ content: string }>('select content from public.comments where entity_id = $1', id);
  expect(notes.map(({ content }) => content)).toEqual(expect.arrayContaining(['Нет кабеля', '']));
});

test('a failure whose answer was lost counts, and its reason stands there once', async () => {
  const { reportTaskFailure } = await openTab();
  const id = await makeTask();
  await giveTo(id, scene.userId, petr.user.id);
  // The first request is carried out on the server but its answer is dropped, and the second never
  // leaves. Later ones pass. The server therefore knows of the failure while the caller gets an
  // error, and the repeated call has to accept that the report is already there.
  breakRequests('finish_task', 'answer lost', 'not sent');
  await expect(reportTaskFailure(id, 'Нет ключа', actor)).rejects.toThrow('Failed to fetch');
  expect(await reportTaskFailure(id, 'Нет ключа', actor)).toMatchObject({ title: 'Причина сохранена' });
  const comments = await query<{ content: string }>('select content from public.comments where entity_id = $1', id);
  expect(comments.filter(({ content }) => content.includes('Нет ключа'))).toHaveLength(2);
});

test('a photo whose answer was lost is sent again, and stands on its task once', async () => {
  const { attachProof, supabase } = await openTab();
  const id = await makeTask();
  const { data: task } = await supabase.from('tasks').select('*').eq('id', id).single<Task>();
  const photo = new File(['x'], 'щиток.jpg', { type: 'image/jpeg' });
  // Only requests to the comments are hit. The row is stored but the caller does not learn of it,
  // so the same task and photo are sent again below, and exactly one comment may result.
  breakRequests('/rest/v1/comments', 'answer lost');
  await expect(attachProof(task!, photo, actor)).rejects.toMatchObject({
    title: 'Не удалось привязать доказательство',
  });
  await attachProof(task!, photo, actor);
  expect(await query('select kind from public.comments where entity_id = $1', id)).toEqual([{ kind: 'solution' }]);
});

/** How the next requests to a procedure end. */
function breakRequests(procedure: string, ...fates: ('not sent' | 'answer lost')[]): void {
  // A second call wraps the stub of the first and does not replace it. That works because a stub
  // with no fates left just passes requests on.
  const ordinaryFetch = globalThis.fetch;
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    // The order matters: shift runs only for a matching request, so other traffic does not use up
    // a fate.
    const fate = String(request[0]).includes(procedure) && fates.shift();
    // A lost answer still goes to the server and is dropped afterwards, so its changes stand. A
    // request that is not sent leaves the server untouched. Both then end in the TypeError that a
    // browser's fetch gives for a broken connection.
    const answer = fate !== 'not sent' && (await ordinaryFetch(...request));
    if (fate || !answer) throw new TypeError('Failed to fetch');
    return answer;
  });
}

test('without a connection nothing leaves the stock, and a lost answer takes it only once', async () => {
  const [cable] = await query<{ id: string }>(
    `insert into public.assets (workspace_id, name, quantity) values ($1, 'Кабель', 10) returning id`,
    scene.workspaceId,
  );
  const line = { op: 'issued', qty: 3, n: 'Кабель', id: cable!.id, s: 'Склад', t: 'Лесная' };
  // The material line travels as JSON inside an HTML comment in the description. Its quantity of 3
  // is to be taken from the 10 in stock.
  const id = await makeTask({ description: `<!--zv:${JSON.stringify(line)}-->` });
  const { completeTask } = await openTab();
  // The cast to float gives a JavaScript number, which can be compared with 10 and 7 directly.
  const left = async () =>
    (await query<{ left: number }>('select quantity::float as left from public.assets where id = $1', cable!.id))[0];

  scene.device.isOnline = false;
  await expect(completeTask(id, actor)).rejects.toThrow('когда появится интернет');
  expect(await left()).toEqual({ left: 10 });

  scene.device.isOnline = true;
  // A query of the client is sent only when it is awaited, so this helper starts nothing until its
  // result is awaited below.
  const trash = (is_archived: boolean) =>
    scene.tab.supabase.from('tasks').update({ is_archived }).eq('id', id).select();
  await trash(true);
  await expect(completeTask(id, actor)).rejects.toThrow('Задача в корзине.');
  expect(await left()).toEqual({ left: 10 });
  await trash(false);

  breakRequests('finish_task', 'not sent', 'not sent');
  await expect(completeTask(id, actor)).rejects.toThrow('Failed to fetch');
  // Stock and status are checked together because they must change together: with no request
  // delivered, neither may have moved.
  expect([await left(), await statusOf(id)]).toEqual([{ left: 10 }, 'todo']);

  // The server has finished the task, yet the answer is lost. The call still has to succeed, and
  // the stock must be 10 - 3 = 7. If the materials were taken again on a repeated request, 4 would
  // be left.
  breakRequests('finish_task', 'answer lost');
  expect(await completeTask(id, actor)).toMatchObject({ title: 'Завершено · ресурсы обновлены' });
  expect([await left(), await statusOf(id)]).toEqual([{ left: 7 }, 'done']);
});

test('whoever sees only the tasks of a team still takes the materials of their own from its stock', async () => {
  const { completeTask } = await openTab();
  // The roles are turned round: Пётр owns this workspace, and scene.userId is a member whose
  // visible_tabs hold only tasks.
  const [space] = await query<{ id: string }>(
    `insert into public.workspaces (name, type, owner_id) values ('Склад', 'team', $1) returning id`,
    petr.user.id,
  );
  await query(
    `insert into public.team_members (workspace_id, member_id, status, visible_tabs) values ($1, $2, 'active', '{tasks}')`,
    space!.id,
    scene.userId,
  );
  const item = { workspace_id: space!.id, name: 'Кабель', quantity: 10 };
  // Пётр creates the stock and the task as the owner, so the member's narrow view plays a part
  // only in accepting and completing.
  const { data: cable } = await petr.client.from('assets').insert(item).select('id').single();
  const line = { op: 'issued', qty: 3, n: 'Кабель', id: cable!.id, s: 'Склад', t: 'Лесная' };
  const row = { workspace_id: space!.id, title: 'Щиток', description: `<!--zv:${JSON.stringify(line)}-->` };
  const { data: task } = await petr.client.from('tasks').insert(row).select('id').single();
  const assignment = { p_entity_type: 'task', p_entity_id: task!.id };
  await petr.client.rpc('set_entity_assignees', { ...assignment, p_user_ids: [scene.userId] });
  // The member has to accept through their own client. The completion that follows must reach the
  // stock all the same: 10 - 3 = 7.
  await scene.tab.supabase.rpc('respond_to_assignment', { ...assignment, p_accept: true });

  expect(await completeTask(task!.id, actor)).toMatchObject({ title: 'Завершено · ресурсы обновлены' });
  expect(await query('select quantity::float from public.assets where id = $1', cable!.id)).toEqual([{ quantity: 7 }]);
});

test('a task that never reached the server is taken back instead of trashed', async () => {
  const tab = await openTab();
  // Without a connection the new task stays on the device, which is what lets moveTaskToTrash
  // withdraw it instead of archiving it.
  scene.device.isOnline = false;
  const { id } = await tab.createWorkRecord('tasks', scene.workspaceId, { title: 'Передумали' });
  // With an empty list from the server, the merge gives just the rows that this device holds
  // itself.
  const [own] = await tab.mergeWithWorkOverlay<never>('tasks', scene.workspaceId, []);
  await tab.moveTaskToTrash(own!);
  expect(await tab.mergeWithWorkOverlay('tasks', scene.workspaceId, [])).toEqual([]);

  scene.device.isOnline = true;
  // The connection returns and the queue is sent. Were the withdrawn task still in it, the row
  // would appear on the server now.
  await tab.flush(scene.workspaceId);
  expect(await query('select id from public.tasks where id = $1', id)).toEqual([]);
});

test('a task whose sending has begun is deleted on the server, too, or stays', async () => {
  const tab = await openTab();
  const ownTask = async () => (await tab.mergeWithWorkOverlay<Task>('tasks', scene.workspaceId, []))[0]!;
  const left = () =>
    query('select title from public.tasks where workspace_id = $1 and not is_archived', scene.workspaceId);
  // The task is stored on the server, but the device does not hear of it and still holds its own
  // copy. Such a row can no longer simply be withdrawn.
  scene.device.fates = ['answer lost'];
  await tab.createWorkRecord('tasks', scene.workspaceId, { title: 'Передумали' });
  scene.device.isOnline = false;
  // Offline the deletion must fail aloud. Dropping only the local copy would look like success
  // while the task lives on in the team.
  await expect(tab.moveTaskToTrash(await ownTask())).rejects.toThrow('Нет сети');
  expect(await left()).toEqual([{ title: 'Передумали' }]);

  scene.device.isOnline = true;
  // Sending and deleting run at the same time on purpose: whichever gets ahead, no open task may
  // be left.
  await Promise.all([tab.flush(scene.workspaceId), tab.moveTaskToTrash(await ownTask())]);
  expect(await left()).toEqual([]);
});

test('many tasks are planned together, or none when one has changed', async () => {
  const { applyBulkPlan, supabase } = await openTab();
  const ids = [await makeTask(), await makeTask()];
  // These rows are the state that the plan is based on, and they are handed over with the ids for
  // comparison.
  const { data: rows } = await supabase.from('tasks').select('*').in('id', ids).returns<Task[]>();
  const plan = { due: '2026-03-05T15:00:00.000Z', priority: 'high' } as const;
  await applyBulkPlan(scene.workspaceId, ids, rows!, plan);
  // The first plan has changed both tasks, so the rows read before it are out of date. Using them
  // again must be refused, and both priorities stay high with none turned low.
  await expect(applyBulkPlan(scene.workspaceId, ids, rows!, { ...plan, priority: 'low' })).rejects.toThrow(
    'Обновите выбор задач',
  );
  const priorities = await query('select priority from public.tasks where id = any ($1)', ids);
  expect(priorities).toEqual([{ priority: 'high' }, { priority: 'high' }]);
});
