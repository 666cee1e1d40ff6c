/*
 * Follows tasks with assignees on a test server from giving and answering to reporting, closing,
 * reopening, reminding and repeating, and checks both the returned state and the notices people
 * get. One server and one space serve the whole file, so rows of earlier tests stay in the
 * database. Before each test a new task is added and the notices of the three members are marked
 * read. The helpers act on whatever taskId holds at that moment, and the common path is assign,
 * answer, report and finalize, where a report is refused until its author has accepted.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest';
import { startTestServer, type TestServer } from '../../server/testing/testServer.ts';
import { unreadNotices } from './chats.ts';
import { call, dataOf, makeTeam, type Person, refusalOf, signUp } from './people.ts';

let server: TestServer;
let host: Person;
let boris: Person;
let vera: Person;
let stranger: Person;
let space: string;
/**
 * The helpers read this when they are called, so a test that puts another id here turns assign,
 * answer, report, finalize and advance to that task.
 */
let taskId: string;

beforeAll(async () => {
  server = await startTestServer();
  ({
    Хозяйка: host,
    Борис: boris,
    Вера: vera,
    Чужой: stranger,
  } = await signUp(server, 'Хозяйка', 'Борис', 'Вера', 'Чужой'));
  // The stranger signs up as well but is left out of the team, for the refusals that depend on not
  // belonging.
  space = await makeTeam(host, boris, vera);
});
afterAll(() => server.close());
beforeEach(async () => {
  // Adding the task comes before marking notices read, so nothing left by its creation or by an
  // earlier test shows up in unreadNotices.
  taskId = await addTask();
  for (const person of [host, boris, vera]) await call(person, 'vudo_all_my_notifications_read');
});

async function addTask(more: object = {}): Promise<string> {
  // The extra fields are spread last, so a test can add columns or replace the defaults.
  const task = { workspace_id: space, title: 'Забор', ...more };
  return (await dataOf(host.client.from('tasks').insert(task).select('id').single())).id;
}
/**
 * The default is evaluated at each call, so a taskId changed in the middle of a test is followed.
 */
const task = async (id = taskId) => dataOf(host.client.from('tasks').select().eq('id', id).single());
/** Boris first. */
const people = async (id = taskId) =>
  (await dataOf(host.client.from('entity_assignees').select().eq('entity_id', id)))
    .sort((one, other) => Number(other.user_id === boris.id) - Number(one.user_id === boris.id))
    .map(({ user_id, status, outcome }) => [user_id, status, outcome]);
/**
 * Sends the complete list, not an addition: whoever is not named is taken off, and a call without
 * arguments empties the task. It returns the raw call, so a test picks dataOf for success or
 * refusalOf for the expected message.
 */
const assign = (...to: Person[]) =>
  host.client.rpc('set_entity_assignees', {
    p_entity_type: 'task',
    p_entity_id: taskId,
    p_user_ids: to.map(({ id }) => id),
  });
const answer = (person: Person, accept: boolean) =>
  person.client.rpc('respond_to_assignment', { p_entity_type: 'task', p_entity_id: taskId, p_accept: accept });
const report = (person: Person, outcome: string, reason: string | null = null) =>
  person.client.rpc('report_assignee_outcome', { p_task_id: taskId, p_outcome: outcome, p_reason: reason });
const finalize = (person: Person) => person.client.rpc('finalize_task_outcome', { p_task_id: taskId });
/**
 * Moves the task by a named event as the host; the data that comes back is the resulting status
 * itself, such as in_progress.
 */
const advance = (event: string) =>
  host.client.rpc('advance_card_status', { p_entity_type: 'task', p_entity_id: taskId, p_event: event });

test('a task given to two people is answered, reported and closed', async () => {
  await dataOf(assign(boris, vera));
  expect(await unreadNotices(boris)).toEqual([['task_assigned', 'Новая задача', 'Забор']]);
  // Read after the assignment, so the later comparison covers just the answers and reports.
  const { updated_at } = await task();

  await dataOf(answer(boris, true));
  expect(await unreadNotices(host)).toEqual([['assignment_accepted', 'Задача принята', 'Борис: «Забор»']]);
  // One acceptance is enough to start the task, since Vera has not answered yet.
  expect((await task()).status).toBe('in_progress');
  await dataOf(answer(vera, true));
  // Two people are assigned and one has reported, so 2 - 1 = 1 remains. Finalizing at this point
  // is no error, but it leaves the task open.
  expect(await dataOf(report(boris, 'done'))).toMatchObject({ state: 'waiting', remaining: 1, needs_finalize: false });
  expect(await dataOf(finalize(boris))).toMatchObject({ state: 'waiting', closed: false });
  // toEqual fixes the complete answer: 1 done + 1 failed = 2 reported out of 2, so nothing
  // remains, yet the task stays open until somebody finalizes it.
  expect(await dataOf(report(vera, 'failed', 'Нет краски'))).toEqual({
    state: 'ready',
    status: 'review',
    closed: false,
    needs_finalize: true,
    total: 2,
    reported: 2,
    remaining: 0,
    done: 1,
    failed: 1,
    has_moved_stock: false,
  });
  // Whoever had the card open meanwhile can still save it.
  expect((await task()).updated_at).toBe(updated_at);

  // Both people finalize at the same moment, and the call that comes second must also get the
  // closed state instead of a refusal.
  const closings = await Promise.all([dataOf(finalize(boris)), dataOf(finalize(host))]);
  for (const closing of closings) expect(closing).toMatchObject({ state: 'done', status: 'done', closed: true });
  // Closing does change the task row, unlike the answers and reports before it.
  expect((await task()).updated_at > updated_at).toBe(true);
});

test('the same call again changes and tells nothing', async () => {
  await dataOf(assign(boris));
  await dataOf(answer(boris, true));
  await dataOf(report(boris, 'done'));
  // Marked read between the two rounds, so an unread notice at the end could only come from the
  // repeated calls.
  await call(boris, 'vudo_all_my_notifications_read');
  const before = await people();

  // Naming Boris again must keep his acceptance and his report; a reset to pending would show in
  // the comparison with before.
  await dataOf(assign(boris));
  await dataOf(answer(boris, true));
  expect(await dataOf(report(boris, 'done'))).toMatchObject({ state: 'ready' });
  expect(await people()).toEqual(before);
  expect(await unreadNotices(boris)).toEqual([]);
});

test('only people of the space are put on a task, and nothing changes otherwise', async () => {
  await dataOf(assign(boris));
  // One outsider refuses the whole list: Vera belongs to the space, yet she is not added either.
  expect(await refusalOf(assign(vera, stranger))).toBe('Выберите участников этого пространства');
  expect(await people()).toEqual([[boris.id, 'pending', null]]);
  // The two refusals differ: a member learns that the task is not assigned to her, while an
  // outsider is told only that it is unavailable.
  expect(await refusalOf(answer(vera, true))).toBe('Вы не назначены на эту задачу.');
  expect(await refusalOf(answer(stranger, true))).toBe('Задача недоступна в этом пространстве.');
  // The list is empty, so the refusal must come from the caller's rights and not from the people
  // named.
  const byMember = { p_entity_type: 'task', p_entity_id: taskId, p_user_ids: [] };
  expect(await refusalOf(boris.client.rpc('set_entity_assignees', byMember))).toBe('Недостаточно прав.');
});

test('who is taken off a task loses its notices and its first place', async () => {
  await dataOf(assign(boris, vera));
  // The first person named becomes assignee_id, and the column has to follow when that person is
  // taken off.
  expect((await task()).assignee_id).toBe(boris.id);
  await dataOf(assign(vera));
  expect((await task()).assignee_id).toBe(vera.id);
  // The first assignment left Boris an unread notice, which must not outlive his place on the
  // task.
  expect(await unreadNotices(boris)).toEqual([]);
  await dataOf(assign());
  expect((await task()).assignee_id).toBeNull();
});

test('an answer or a report is given once', async () => {
  await dataOf(assign(boris));
  // Boris is still pending here; only an accepted assignment can be reported on.
  expect(await refusalOf(report(boris, 'done'))).toBe('Отчитаться может только принявший исполнитель');
  await dataOf(answer(boris, true));
  // A different answer is refused, whereas repeating the same one passes, as the test of repeated
  // calls shows. Reports keep the same rule.
  expect(await refusalOf(answer(boris, false))).toBe('Вы уже ответили на это назначение.');
  await dataOf(report(boris, 'failed'));
  expect(await refusalOf(report(boris, 'done'))).toBe('Вы уже отчитались по этой задаче.');
});

test('a task that all failed is closed as blocked, and opens when somebody is asked again', async () => {
  await dataOf(assign(boris));
  await dataOf(answer(boris, true));
  await dataOf(report(boris, 'failed', 'Дождь'));
  // With no successful report among them, finalizing ends in blocked instead of done.
  expect(await dataOf(finalize(host))).toMatchObject({ state: 'failed', status: 'blocked', failed: 1 });

  const retry = { p_task_id: taskId, p_user_id: boris.id };
  expect(await dataOf(host.client.rpc('retry_task_assignee', retry))).toMatchObject({
    state: 'waiting',
    status: 'todo',
  });
  // A retry wipes the outcome and the acceptance too, so Boris has to accept again before he can
  // report.
  expect(await people()).toEqual([[boris.id, 'pending', null]]);
  // Asking again is the host's right; the person concerned cannot do it for himself.
  expect(await refusalOf(boris.client.rpc('retry_task_assignee', retry))).toBe('Недостаточно прав.');
});

test('the host sends a task back, and the people on it report again', async () => {
  await dataOf(assign(boris));
  await dataOf(answer(boris, true));
  await dataOf(report(boris, 'done'));
  expect(await dataOf(advance('host_reopen'))).toBe('in_progress');
  // Sending back clears the outcome but keeps the acceptance, so Boris can report at once. A
  // retry, in contrast, returns him to pending.
  expect(await people()).toEqual([[boris.id, 'accepted', null]]);
  await dataOf(report(boris, 'done'));
  expect(await dataOf(advance('host_done'))).toBe('done');
  // Closing a closed task again gives the same status without an error, but another event on it is
  // refused.
  expect(await dataOf(advance('host_done'))).toBe('done');
  expect(await refusalOf(advance('solution'))).toBe('Задача уже закрыта.');
});

test('a task that names its person in one column counts as taken by that person', async () => {
  // There is no assign and no answer in this test: being named in assignee_id alone lets Boris see
  // the task and report on it.
  taskId = await addTask({ assignee_id: boris.id });
  expect((await dataOf(boris.client.from('tasks').select('id'))).map(({ id }) => id)).toContain(taskId);
  expect(await dataOf(report(boris, 'done'))).toMatchObject({ state: 'ready', total: 1 });
});

test('nobody waits for a member who left', async () => {
  await dataOf(assign(boris, vera));
  await dataOf(answer(boris, true));
  await dataOf(report(boris, 'done'));
  const { Глеб: gleb } = await signUp(server, 'Глеб');
  await makeMember(gleb);
  // The list names Boris and Vera again, because leaving them out would take them off; his earlier
  // report survives this, as the rows below show.
  await dataOf(assign(boris, vera, gleb));
  // Gleb ends his own membership here. single() gives an error unless exactly one row was deleted,
  // so a delete that matched nothing cannot pass unnoticed.
  await dataOf(gleb.client.from('team_members').delete().eq('member_id', gleb.id).select('id').single());
  expect(await people()).toEqual([
    [boris.id, 'accepted', 'done'],
    [vera.id, 'pending', null],
  ]);
  // Leaving the space also takes away the sight of its tasks.
  expect(await dataOf(gleb.client.from('tasks').select('id'))).toEqual([]);
});

describe('a task that goes on', () => {
  let gleb: Person;
  beforeEach(async () => {
    // Gleb signs up anew for each test because the tests remove him from the space. He has to be a
    // member before assign, which refuses outsiders.
    ({ Глеб: gleb } = await signUp(server, 'Глеб'));
    await makeMember(gleb);
    await dataOf(assign(boris, gleb));
    for (const person of [boris, gleb]) await dataOf(answer(person, true));
  });
  // The host removes the members here, while in the test above Gleb deletes his own row.
  const leave = (...people: Person[]) =>
    dataOf(
      host.client
        .from('team_members')
        .delete()
        .in(
          'member_id',
          people.map(({ id }) => id),
        )
        .select('id'),
    );
  const reportAll = async (outcome: string) => {
    for (const person of [boris, gleb]) await dataOf(report(person, outcome));
  };
  // Writes the status straight into the table, past the database functions, as a change by hand
  // does. With another argument it also closes or reopens the task.
  const putOff = (status = 'blocked') =>
    dataOf(host.client.from('tasks').update({ status }).eq('id', taskId).select('id').single());

  // Each row holds a name, a way to stop the task and a way to set it going again; Gleb leaves
  // between the two. The steps are functions so that they run inside the test, once beforeEach has
  // prepared the task and its people.
  test.each<[string, () => Promise<unknown>, () => Promise<unknown>]>([
    ['sent back from review', () => reportAll('done'), () => dataOf(advance('host_reopen'))],
    [
      'that all failed',
      () => reportAll('failed').then(() => dataOf(finalize(host))),
      () => dataOf(advance('host_reopen')),
    ],
    ['that was put off', () => putOff(), () => dataOf(advance('host_reopen'))],
    [
      'that was closed and gets another status by hand',
      () => reportAll('done').then(() => putOff('done')),
      () => putOff('in_progress'),
    ],
  ])('%s waits for those alone who are still there', async (_, close, reopen) => {
    await close();
    await leave(gleb);
    await reopen();
    // Gleb's row is gone, and Boris keeps his acceptance with the outcome cleared, so he can
    // report without a new answer.
    expect(await people()).toEqual([[boris.id, 'accepted', null]]);
    expect((await task()).status).toBe('in_progress');
    // Total is 1, not the original 2, so the report of Boris alone makes the task ready.
    expect(await dataOf(report(boris, 'done'))).toMatchObject({ state: 'ready', total: 1 });
  });

  test('without anybody who is still there is free for others', async () => {
    // Gleb accepted in beforeEach and that acceptance stands when the list shrinks to him, which
    // is why he can report right away.
    await dataOf(assign(gleb));
    await dataOf(report(gleb, 'failed'));
    await dataOf(finalize(host));
    await leave(gleb);
    expect(await dataOf(advance('host_reopen'))).toBe('in_progress');
    // The task is in progress with nobody on it, and assignee_id must be null instead of pointing
    // at someone who left.
    expect([await people(), (await task()).assignee_id]).toEqual([[], null]);
    await dataOf(assign(vera));
    expect((await task()).assignee_id).toBe(vera.id);
    await dataOf(answer(vera, true));
    expect(await dataOf(report(vera, 'done'))).toMatchObject({ state: 'ready', total: 1 });
  });
});

/**
 * Takes a person into the shared space by the usual two steps. The person reads the invite code
 * through their own client, the host invites with it, and the person accepts.
 */
async function makeMember(person: Person): Promise<void> {
  const { invite_code } = await dataOf(
    person.client.from('profiles').select('invite_code').eq('id', person.id).single(),
  );
  await call(host, 'invite_team_member', { p_invite_code: invite_code, p_workspace_id: space });
  // The invite is named by the id of the workspace, and the host's call has to come first because
  // it creates what is accepted here.
  await call(person, 'accept_team_invite', { p_invite_id: space });
}

test('who does not answer is reminded once a day, and after three days the giver hears of it', async () => {
  await dataOf(assign(boris));
  // Makes the assignment look the given number of hours old, counted from now, so successive calls
  // do not add up. It also moves the last reminder back by 24 hours, which lets the next one fall
  // due; a null nudged_at stays null.
  const waitSince = (hours: number) =>
    server.database.query(
      `update entity_assignees set assigned_at = now() - $2 * interval '1 hour',
         nudged_at = nudged_at - interval '24 hours' where entity_id = $1`,
      [taskId, hours],
    );
  // Three calls run at once, two of them by the same person, so the single notices expected below
  // also show that parallel calls do not send duplicates.
  const nudge = () => Promise.all([vera, vera, host].map((person) => call(person, 'nudge_stale_assignments')));

  await nudge();
  expect(await unreadNotices(boris)).toEqual([['task_assigned', 'Новая задача', 'Забор']]);
  // 25 hours is just past one day. The list then holds the reminder alone, so the first notice no
  // longer counts as unread.
  await waitSince(25);
  await nudge();
  expect(await unreadNotices(boris)).toEqual([['assignment_nudge', 'Ответьте на назначение', 'Забор']]);
  // 73 hours is just past three days, which are 72 hours.
  await waitSince(73);
  await nudge();
  // Even much later the host must not hear of the same assignment again: the list below still
  // holds one entry.
  await waitSince(200);
  await nudge();
  expect(await unreadNotices(host)).toEqual([['assignment_escalation', 'Нет ответа на назначение', 'Борис: «Забор»']]);
});

describe('a repeating task', () => {
  // Closes by a plain status update, without reports or finalize, and that alone must bring the
  // next repeat.
  const close = async (id: string) =>
    dataOf(host.client.from('tasks').update({ status: 'done' }).eq('id', id).select('id').single());
  const successors = async (id: string) => dataOf(host.client.from('tasks').select().eq('repeat_source_id', id));

  // Rows hold a name, the due date, the rule and the next due date, undefined meaning no
  // successor. Months are cut to their length: 31 January gives 28 February, and month_day 31 then
  // leads back to 31 March. A scheduled_due outranks a moved due date, so 10 March plus a week is
  // 17 March. Days are Moscow days: 30 January 22:00 UTC is 31 January 01:00 there, and 28
  // February 01:00 is 27 February 22:00 UTC. The until day itself still counts.
  test.each([
    ['a day later', '2026-03-10T06:00:00Z', { frequency: 'daily', interval: 1 }, '2026-03-11T06:00:00+00:00'],
    ['two weeks later', '2026-03-10T06:00:00Z', { frequency: 'weekly', interval: 2 }, '2026-03-24T06:00:00+00:00'],
    [
      'on the last day of a shorter month',
      '2027-01-31',
      { frequency: 'monthly', interval: 1 },
      '2027-02-28T00:00:00+00:00',
    ],
    [
      'back on the 31st',
      '2027-02-28',
      { frequency: 'monthly', interval: 1, month_day: 31 },
      '2027-03-31T00:00:00+00:00',
    ],
    [
      "by the series' own date when this repeat was moved",
      '2026-03-15T06:00:00Z',
      { frequency: 'weekly', interval: 1, scheduled_due: '2026-03-10T06:00:00.000Z' },
      '2026-03-17T06:00:00+00:00',
    ],
    [
      // 22:00 UTC is already the next day in Moscow.
      'by Moscow days',
      '2026-01-30T22:00:00Z',
      { frequency: 'monthly', interval: 1 },
      '2026-02-27T22:00:00+00:00',
    ],
    [
      'on the last allowed day',
      '2026-03-10',
      { frequency: 'daily', interval: 1, until: '2026-03-11' },
      '2026-03-11T00:00:00+00:00',
    ],
    ['no more after its end', '2026-03-10', { frequency: 'daily', interval: 1, until: '2026-03-10' }, undefined],
    ['never, when its rule cannot be read', '2026-03-10', { frequency: 'hourly', interval: 'x' }, undefined],
  ])('comes again %s', async (_, due_date, repeat_rule, next) => {
    const id = await addTask({ due_date, repeat_rule });
    await close(id);
    // Comparing the whole list also catches a second successor, and an undefined date demands an
    // empty list.
    expect((await successors(id)).map((successor) => successor.due_date)).toEqual(next ? [next] : []);
  });

  test('comes again whatever tasks elsewhere call themselves its successor', async () => {
    const id = await addTask({ due_date: '2026-03-10', repeat_rule: { frequency: 'daily', interval: 1 } });
    const home = await dataOf(boris.client.from('workspaces').select('id').eq('type', 'personal').single());
    // This task sits in Boris's personal workspace but names the host's task as its source. It
    // must not be taken for the repeat that already exists, or closing would create none.
    const rival = { workspace_id: home.id, title: 'Забор', repeat_source_id: id };
    await dataOf(boris.client.from('tasks').insert(rival).select('id'));
    await close(id);
    expect(await successors(id)).toHaveLength(1);
  });

  test('asks the same people again, with a clean list and without the marks of this time', async () => {
    // The successor keeps these two marks in its description and loses only the zv-fail one added
    // below.
    const marks = '<!--zv:{"op":"issued","qty":2,"n":"Краска"}--><!--ztc:1:%7B%7D-->';
    taskId = await addTask({
      due_date: '2026-03-10',
      repeat_rule: { frequency: 'monthly', interval: 1, scheduled_due: '2026-03-10T00:00:00Z', colour: 'red' },
      description: `Покрасить${marks}<!--zv-fail:нет краски-->`,
      checklist: [{ id: 'a', text: 'Купить', done: true }],
    });
    await dataOf(assign(boris));
    await dataOf(answer(boris, true));
    await dataOf(report(boris, 'failed'));
    // Cleared here so that the final check sees only what the end of the task and its repeat tell
    // Boris.
    await call(boris, 'vudo_all_my_notifications_read');
    // Failed, yet the series goes on.
    await dataOf(finalize(host));
    await dataOf(host.client.from('tasks').update({ status: 'todo' }).eq('id', taskId).select('id'));
    await close(taskId);

    const [next, ...others] = await successors(taskId);
    expect(others).toEqual([]);
    // The rule gains month_day 10, the day of 10 March, and a key it does not know, colour, is
    // carried along. The checklist keeps its items but starts unticked.
    expect(next).toMatchObject({
      status: 'todo',
      description: `Покрасить${marks}`,
      checklist: [{ id: 'a', text: 'Купить', done: false }],
      repeat_rule: { frequency: 'monthly', interval: 1, month_day: 10, colour: 'red' },
      assignee_id: boris.id,
    });
    // Boris had accepted the old task, yet the repeat asks him anew.
    expect(await people(next.id)).toEqual([[boris.id, 'pending', null]]);
    expect(await unreadNotices(boris)).toEqual([
      ['task_assigned', 'Новая задача', 'Забор'],
      ['task', 'Задача выполнена', 'Задача завершена. Ресурсы без изменений.'],
    ]);
  });
});

test('a failed task that is given to somebody else waits for his answer; one that is done is not given again', async () => {
  await dataOf(assign(boris));
  await dataOf(answer(boris, true));
  await dataOf(report(boris, 'failed', 'Дождь'));
  await dataOf(finalize(host));
  await dataOf(assign(vera));
  expect((await task()).status).toBe('todo');
  expect(await unreadNotices(vera)).toEqual([['task_assigned', 'Новая задача', 'Забор']]);
  await dataOf(answer(vera, true));
  await dataOf(report(vera, 'done'));
  await dataOf(finalize(host));

  await call(boris, 'vudo_all_my_notifications_read');
  await dataOf(assign(vera, boris));
  // Assigning on a finished task raises no error, but it neither reopens the task nor sends Boris
  // a notice.
  expect([(await task()).status, await unreadNotices(boris)]).toEqual(['done', []]);
});

describe('the end of a task tells', () => {
  const NO_PAINT = 'Причина: «Нет краски» (Борис)';
  // Each of these pairs is a title and a body, in the order lastNews returns them.
  const PARTLY = ['Исполнитель не справился', `«Забор» завершена, но справились не все. ${NO_PAINT}`];
  const ALL_FAILED = ['Задача не выполнена', '«Забор» не выполнена: «Нет краски» (Борис)'];
  const ALL_DONE = ['Задача завершена', 'Задача завершена. Ресурсы без изменений.'];
  // Gives the report and ends the task in one call once nobody is left to wait for. A null outcome
  // reports nothing, and from the host it ends the task without the missing reports.
  const finish = (person: Person, p_outcome: 'done' | 'failed' | null) =>
    call(person, 'finish_task', {
      p_task_id: taskId,
      p_outcome,
      p_reason: p_outcome === 'failed' ? 'Нет краски' : null,
      p_materials: [],
    });
  /** What everybody reads last: the notice, and the line on the task. */
  const lastNews = async () => {
    const newest = { ascending: false };
    const lines = host.client.from('comments').select('content').eq('author_name', 'Duroz').eq('entity_id', taskId);
    const notices = vera.client.from('notifications').select('title, body').eq('type', 'task').eq('entity_id', taskId);
    const [line] = await dataOf(lines.order('created_at', newest));
    const [notice] = await dataOf(notices.order('created_at', newest));
    // The notice and the line on the task must carry the same text; as the check sits in the
    // helper, each test that reads the news makes it.
    expect(line!.content).toBe(notice!.body);
    return [notice!.title, notice!.body];
  };
  // The host is an assignee here too, so three reports are needed before the task ends by itself.
  const giveToAll = async () => {
    await dataOf(assign(boris, vera, host));
    for (const person of [boris, vera, host]) await dataOf(answer(person, true));
  };
  const setStatus = (status: string) =>
    dataOf(host.client.from('tasks').update({ status }).eq('id', taskId).select('id'));

  // The keys serve as the titles of the cases below. The values are functions, so nothing is
  // called until a test reaches its step.
  const STEPS = {
    'Борис failed': () => finish(boris, 'failed'),
    'Борис done': () => finish(boris, 'done'),
    'Вера failed': () => finish(vera, 'failed'),
    'Вера done': () => finish(vera, 'done'),
    'Хозяйка failed': () => finish(host, 'failed'),
    'Хозяйка done': () => finish(host, 'done'),
    'Хозяйка waits for nobody': () => finish(host, null),
    'Хозяйка sets the status': () => setStatus('done'),
    'Борис tries again': async () => {
      // The retry puts Boris back to pending, and without a new acceptance his next report would
      // be refused.
      await call(host, 'retry_task_assignee', { p_task_id: taskId, p_user_id: boris.id });
      await dataOf(answer(boris, true));
    },
  };
  // The first three rows place the failure of Boris first, second and last, and the text must not
  // depend on it. Only when all three failed does the task count as not done. In the last row his
  // second try succeeds, so the earlier failure is no longer mentioned.
  test.each<[(keyof typeof STEPS)[], string[]]>([
    [['Борис failed', 'Вера done', 'Хозяйка done'], PARTLY],
    [['Вера done', 'Борис failed', 'Хозяйка done'], PARTLY],
    [['Вера done', 'Хозяйка done', 'Борис failed'], PARTLY],
    [['Борис failed', 'Хозяйка waits for nobody'], PARTLY],
    [['Борис failed', 'Хозяйка sets the status'], PARTLY],
    [['Вера failed', 'Хозяйка failed', 'Борис failed'], ALL_FAILED],
    [['Борис done', 'Вера done', 'Хозяйка done'], ALL_DONE],
    [['Борис failed', 'Борис tries again', 'Вера done', 'Хозяйка done', 'Борис done'], ALL_DONE],
  ])('%j', async (steps, news) => {
    await giveToAll();
    // Awaited one by one, because the order of the steps is what the rows compare.
    for (const step of steps) await STEPS[step]();
    expect(await lastNews()).toEqual(news);
  });

  test('what moved, also beside a failure', async () => {
    const paint = { workspace_id: space, name: 'Краска', quantity: 5 };
    const { id } = await dataOf(host.client.from('assets').insert(paint).select('id').single());
    // The mark carries the id of the asset just created, so the task issues 2 out of the 5 in
    // stock.
    const line = { op: 'issued', qty: 2, n: 'Краска', id, s: 'Склад', t: 'Лесная' };
    taskId = await addTask({ description: `<!--zv:${JSON.stringify(line)}-->` });
    await giveToAll();
    await finish(boris, 'failed');
    await setStatus('done');
    // The movement is added after the failure text and does not replace it; the 2 is qty from the
    // mark.
    expect(await lastNews()).toEqual([PARTLY[0], `${PARTLY[1]}. Ресурсы обновлены: 2 × Краска · Выдача.`]);
  });

  // Points taskId at the successor, so finish and lastNews go on with the new task. Its people
  // start as pending and must accept before they can report.
  const nextRepeat = async () => {
    const next = host.client.from('tasks').select('id').eq('repeat_source_id', taskId).single();
    taskId = (await dataOf(next)).id;
    for (const person of [boris, vera, host]) await dataOf(answer(person, true));
  };
  // Both ways of going on leave the three people accepted and without outcomes: reopening keeps
  // the acceptances, and nextRepeat accepts for them.
  test.each([
    ['was reopened', () => setStatus('todo')],
    ['repeats', nextRepeat],
  ])('nothing of an older failure when it %s', async (_, goOn) => {
    // The rule is needed for the case that repeats, as closing the task must leave a successor for
    // nextRepeat to find.
    taskId = await addTask({ due_date: '2026-03-10', repeat_rule: { frequency: 'daily', interval: 1 } });
    await giveToAll();
    await finish(boris, 'failed');
    for (const person of [vera, host]) await finish(person, 'done');
    await goOn();
    for (const person of [boris, vera, host]) await finish(person, 'done');
    // The reason Boris gave in the first round must be gone from the text once everybody has
    // succeeded.
    expect(await lastNews()).toEqual(ALL_DONE);
  });
});
