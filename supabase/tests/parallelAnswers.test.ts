import fc from 'fast-check';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type OrdinaryPostgres, startOrdinaryPostgres } from '../../server/testing/ordinaryPostgres.ts';
import { startTestServer, type TestServer } from '../../server/testing/testServer.ts';
import { dataOf, makeTeam, type Person, signUp } from './people.ts';

let postgres: OrdinaryPostgres;
let server: TestServer;
let people: Person[];
let space: string;

beforeAll(async () => {
  postgres = await startOrdinaryPostgres();
  server = await startTestServer({ databaseUrl: await postgres.createDatabase() });
  people = Object.values(await signUp(server, 'Анна', 'Борис', 'Вера', 'Глеб'));
  space = await makeTeam(people[0], ...people.slice(1));
  await server.database.query('update team_members set can_edit = true, visible_tabs = null');
});
afterAll(async () => {
  await server?.close();
  await postgres?.close();
});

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
      return client.from('tasks').update({ title: 'Крыша' }).eq('id', taskId).select('id');
  }
}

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
        const answers = await Promise.all(round.map((one) => perform(id, one)));
        // Refusals are sentences; anything else is a fault of the database, such as two people in each other's way.
        for (const { error } of answers) expect(error === null || error.code === 'P0001', error?.message).toBe(true);
      }
      const { status } = await dataOf(people[0].client.from('tasks').select('status').eq('id', id).single());
      const rows = await dataOf(people[0].client.from('entity_assignees').select().eq('entity_id', id));
      const isSetByHand = rounds.flat().some(({ name }) => name === 'advance');
      if (!isSetByHand && !['done', 'blocked'].includes(status)) expect(status).toBe(statusByAnswers(rows) ?? status);
    }),
    { numRuns: 60 },
  );
}, 120_000);
