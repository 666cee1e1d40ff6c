/*
 * Lets four people act on the same tasks and calls at the same moment, and checks that they do not
 * block each other and that a task's status fits their answers. The first two tests draw random
 * acts with fast-check, send them together through Promise.all and accept only success or a
 * refusal with code P0001. The third repeats a fixed course of calls and accepts no refusal.
 * Server, people and space are shared by all runs, so each run of the first two makes tasks of its
 * own, and members who have left must be brought back.
 */
import { randomUUID } from 'node:crypto';
import fc from 'fast-check';
import { expect, test } from 'vitest';
import { gatherParallelTeam } from './parallelTeam.ts';
import { call, dataOf } from './people.ts';

const { server, people, space } = await gatherParallelTeam();

/**
 * An index into people, from 0 to 3 with both ends included.
 */
const person = fc.nat(3);
/** What somebody does with the task, whatever the others do to it at the same moment. */
const step = fc.oneof(
  fc.record({ name: fc.constant('assign'), by: person, to: fc.uniqueArray(person, { maxLength: 3 }) }),
  fc.record({ name: fc.constant('answer'), by: person, accept: fc.boolean() }),
  fc.record({ name: fc.constant('report'), by: person, outcome: fc.constantFrom('done', 'failed') }),
  fc.record({ name: fc.constant('finalize'), by: person }),
  fc.record({ name: fc.constant('retry'), by: person, whom: person }),
  fc.record({
    name: fc.constant('advance'),
    by: person,
    event: fc.constantFrom('solution', 'host_done', 'host_reopen'),
  }),
  fc.record({ name: fc.constant('save'), by: person }),
);
type Step = { name: string; by: number } & Record<string, unknown>;

/**
 * Sends one step as the person it names and hands back the answer with its error instead of
 * throwing, so that a refusal does not cut short the rest of a round. The names have to match
 * those in step, since an unknown one falls through to the plain save.
 */
async function perform(taskId: string, { name, by, ...values }: Step) {
  const { client } = people[by];
  const task = { p_entity_type: 'task', p_entity_id: taskId };
  const idOf = (place: unknown) => people[place as number].id;
  switch (name) {
    case 'assign':
      return client.rpc('set_entity_assignees', { ...task, p_user_ids: (values.to as number[]).map(idOf) });
    case 'answer':
      return client.rpc('respond_to_assignment', { ...task, p_accept: values.accept });
    case 'report':
      return client.rpc('report_assignee_outcome', { p_task_id: taskId, p_outcome: values.outcome, p_reason: null });
    case 'finalize':
      return client.rpc('finalize_task_outcome', { p_task_id: taskId });
    case 'retry':
      return client.rpc('retry_task_assignee', { p_task_id: taskId, p_user_id: idOf(values.whom) });
    case 'advance':
      return client.rpc('advance_card_status', { ...task, p_event: values.event });
    default:
      // The title is the one the task already has. The update still writes the row, and so
      // competes with the other steps for it.
      return client.from('tasks').update({ title: 'Крыша' }).eq('id', taskId).select('id');
  }
}

/**
 * The status that the answers alone lead to, leaving out whoever declined. One accepted with an
 * outcome and one declined give review; one accepted without an outcome and one yet to answer give
 * in_progress. Outcomes are looked at first, or review could not be reached once somebody has
 * accepted. With nobody left it returns undefined, which claims nothing.
 */
function statusByAnswers(rows: { status: string; outcome: string | null }[]): string | undefined {
  const live = rows.filter(({ status }) => status !== 'declined');
  if (live.length === 0) return undefined;
  if (live.every(({ outcome }) => outcome)) return 'review';
  return live.some(({ status }) => status === 'accepted') ? 'in_progress' : 'todo';
}

test('whatever people do to a task at once, nobody waits for ever and its status says what they answered', async () => {
  await fc.assert(
    fc.asyncProperty(fc.array(fc.array(step, { minLength: 1, maxLength: 5 }), { maxLength: 6 }), async (rounds) => {
      const task = { workspace_id: space, title: 'Крыша', assignee_id: people[1].id };
      const { id } = await dataOf(people[0].client.from('tasks').insert(task).select('id').single());
      for (const round of rounds) {
        // Steps of a round run together, rounds one after another, so a later round meets whatever
        // state the earlier ones left.
        const answers = await Promise.all(round.map((one) => perform(id, one)));
        // Refusals are sentences; anything else is a fault of the database, such as two people in each other's way.
        for (const { error } of answers) expect(error === null || error.code === 'P0001', error?.message).toBe(true);
      }
      const { status } = await dataOf(people[0].client.from('tasks').select('status').eq('id', id).single());
      const rows = await dataOf(people[0].client.from('entity_assignees').select().eq('entity_id', id));
      const isSetByHand = rounds.flat().some(({ name }) => name === 'advance');
      // An advance sets the status directly, and done and blocked do not follow from the answers,
      // so these cases are left out. Where statusByAnswers gives undefined, the status is compared
      // with itself and passes.
      if (!isSetByHand && !['done', 'blocked'].includes(status)) expect(status).toBe(statusByAnswers(rows) ?? status);
    }),
    { numRuns: 60 },
  );
});

const ACTS = ['leave', 'remind', 'read notices', 'assign', 'plan'] as const;

/** Whoever has left is a member again, with all rights. */
const bringBack = () =>
  server.database.query(
    `insert into team_members (workspace_id, member_id, status, can_edit, visible_tabs)
     select $1, unnest($2::uuid[]), 'active', true, null on conflict do nothing`,
    [space, people.slice(1).map(({ id }) => id)],
  );

test('who leaves, reminds or plans many tasks at once is in nobody’s way', async () => {
  const [{ client: owner }] = people;
  const everybody = people.map(({ id }) => id);
  await fc.assert(
    fc.asyncProperty(
      fc.array(fc.record({ by: person, name: fc.constantFrom(...ACTS) }), { minLength: 5, maxLength: 12 }),
      async (acts) => {
        // Whoever left the time before is back.
        await bringBack();
        const titles = ['Крыша', 'Полы', 'Стены'].map((title) => ({ workspace_id: space, title }));
        const tasks = await dataOf(owner.from('tasks').insert(titles).select('id, updated_at'));
        const assign = (id: string) => ({ p_entity_type: 'task', p_entity_id: id, p_user_ids: everybody });
        for (const { id } of tasks) await dataOf(owner.rpc('set_entity_assignees', assign(id)));
        // Moves the assignments back in time, so that nudge_stale_assignments meets old ones and
        // not those made a moment ago.
        await server.database.query(`update entity_assignees set assigned_at = now() - interval '30 hours'`);

        const answers = await Promise.all(
          acts.map(({ by, name }, index) => {
            const { client, id } = people[by];
            if (name === 'leave') return client.from('team_members').delete().eq('member_id', id).select('id');
            if (name === 'remind') return client.rpc('nudge_stale_assignments');
            if (name === 'read notices') return client.rpc('vudo_all_my_notifications_read');
            // The owner sends this one, whoever was drawn, and the empty list replaces everybody.
            // The index spreads such acts over the three tasks: the acts at 0 and 3 meet on the
            // first.
            if (name === 'assign')
              return owner.rpc('set_entity_assignees', { ...assign(tasks[index % 3].id), p_user_ids: [] });
            return client.rpc('bulk_plan_tasks', {
              p_workspace_id: space,
              p_tasks: tasks,
              p_due: null,
              p_priority: 'high',
            });
          }),
        );
        // A deadlock in Postgres has a code of its own, 40P01, and would fail here.
        for (const { error } of answers) expect(error === null || error.code === 'P0001', error?.message).toBe(true);
      },
    ),
    { numRuns: 60 },
  );
});

test('whoever dials again while the other declines, or gives up together with the other, is refused nothing', async () => {
  const [anna, boris] = people;
  await bringBack();
  const chat = await call(anna, 'open_or_create_direct_chat', { p_other: boris.id });
  const ring = async ({ client }: typeof anna, id: string) =>
    client.rpc('ring_dm_call', { p_conversation_id: chat, p_kind: 'audio', p_started_at: new Date(), p_call_id: id });
  const end = async ({ client }: typeof anna, id: string) =>
    client.rpc('end_dm_call', { p_call_id: id, p_device_id: id, p_outcome: 'cancelled' });

  for (let round = 0; round < 60; round++) {
    const [first, again, back] = [randomUUID(), randomUUID(), randomUUID()];
    // The elements are awaited from top to bottom, so only the two calls inside each Promise.all
    // overlap. Анна's second call meets the end of her first, and later each ends the call they
    // started themselves.
    const answers = [
      await ring(anna, first),
      ...(await Promise.all([ring(anna, again), end(boris, first)])),
      await ring(boris, back),
      ...(await Promise.all([end(anna, again), end(boris, back)])),
    ];
    // Stricter than the tests above: even a refusal in words fails.
    expect(answers.flatMap(({ error }) => error ?? [])).toEqual([]);
    // Nobody may ring this often.
    await server.database.query(`update notifications set created_at = created_at - interval '2 hours'`);
  }
});
