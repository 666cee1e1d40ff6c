/*
 * Calls the procedures open to signed-in people as a stranger who knows the real ids, and checks
 * that other people's rows stay as they were. The list of procedures is read from the database
 * itself, so a new one is tested without being added here. For each, fresh data is made, the rows
 * are written out as text before and after the call, and the two texts are compared.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, expect, test } from 'vitest';
import { startTestServer } from '../../server/testing/testServer.ts';
import { gatherCast } from './cast.ts';
import { say } from './chats.ts';
import { call, dataOf } from './people.ts';

/**
 * Awaited at the top and not in beforeAll, because test.each needs the list of procedures while
 * the tests are still being collected.
 */
const server = await startTestServer();
afterAll(() => server.close());
const { owner, member, applicant, invited, stranger, service, spaceId } = await gatherCast(server);

/**
 * Takes volatile functions alone, as those declared stable or immutable may not write. Of the
 * argument names it keeps those that begin with p_, which leaves out names of returned columns
 * without that prefix; the backslashes make the underscore a plain letter in the pattern.
 */
const procedures = await server.database.query<{ name: string; parameters: string[] }>(
  `select p.proname as name, coalesce(array(
       select parameter from unnest(p.proargnames) as parameter where parameter like 'p\\_%'
     ), '{}') as parameters
   from pg_proc p
   where p.pronamespace = 'public'::regnamespace and p.provolatile = 'v'
     and has_function_privilege('authenticated', p.oid, 'execute')
   order by 1`,
);

test('nothing can be called without signing in', async () => {
  const open = await server.database.query(
    `select proname from pg_proc where pronamespace = 'public'::regnamespace and has_function_privilege('anon', oid, 'execute')`,
  );
  expect(open.rows).toEqual([]);
});

test('what only triggers and jobs call is closed to everybody', async () => {
  const INNER = ['notify_people', 'wake_job', 'furnish_account', 'activate_member', 'shift_balances', 'close_task'];
  for (const name of [...INNER, 'finish_assistant_request', 'make_next_repeat', 'release_assignee']) {
    expect(procedures.rows.map((procedure) => procedure.name)).not.toContain(name);
    const { error } = await owner.client.rpc(name);
    // The call sends no arguments, so a function that needs some is answered as not found,
    // PGRST202, and one that fits as not permitted, 42501.
    expect(error?.code, name).toMatch(/PGRST202|42501/);
  }
});

/** What a stranger who got to know every id would send. */
async function idsOfOthers(): Promise<Record<string, unknown>> {
  const task = { id: randomUUID(), workspace_id: spaceId, title: 'Стяжка', checklist: [{ id: 'a', done: false }] };
  const { id: taskId, updated_at } = await dataOf(owner.client.from('tasks').insert(task).select().single());
  const assignees = { p_entity_type: 'task', p_entity_id: taskId, p_user_ids: [member.id] };
  await call(owner, 'set_entity_assignees', assignees);
  const conversation = await call(owner, 'open_or_create_direct_chat', { p_other: member.id });
  const messageId = randomUUID();
  await dataOf(say(owner, conversation, 'Ключ под ковриком', { id: messageId }));
  const memberships = await dataOf(service.from('team_members').select('id, member_id'));
  const rowOf = (userId: string) => memberships.find(({ member_id }) => member_id === userId)?.id;
  // The values fit together so that a call fails for want of rights and not for stale data: the
  // true updated_at, and item 'a' which is indeed not done yet. Keys are the names of parameters,
  // so a new name may need a value here.
  return {
    p_workspace_id: spaceId,
    p_task_id: taskId,
    p_entity_id: taskId,
    p_entity_type: 'task',
    p_tasks: [{ id: taskId, updated_at }],
    p_expected_updated_at: updated_at,
    p_item_id: 'a',
    p_expected: false,
    p_done: true,
    p_user_id: member.id,
    p_user_ids: [member.id],
    p_member_id: member.id,
    p_caller_id: member.id,
    p_other: member.id,
    p_row_id: rowOf(applicant.id),
    p_team_member_id: rowOf(member.id),
    p_invite_id: rowOf(invited.id),
    p_accept: true,
    p_tabs: [],
    p_conversation_id: conversation,
    p_message_id: messageId,
    p_message_ids: [messageId],
    p_request_id: randomUUID(),
    p_call_id: randomUUID(),
    p_started_at: new Date().toISOString(),
    p_duration_sec: 5,
    p_kind: 'audio',
    p_emoji: '👍',
    p_event: 'host_done',
    p_outcome: 'done',
    p_type: 'task',
    p_purpose: 'team',
    p_priority: 'high',
    p_currency: 'USD',
    p_platform: 'web',
    p_due: null,
    p_reason: null,
    p_file_size: 1,
    p_details: { workspace_id: spaceId },
  };
}

/** All rows but those that are the stranger's own. */
async function othersRows(): Promise<string> {
  const { rows } = await server.database.query<{ name: string }>(
    `select relname as name from pg_class where relnamespace = 'public'::regnamespace and relkind = 'r' order by 1`,
  );
  // Each row becomes one line of text, and a line that holds the stranger's id anywhere is left
  // out, so what the call writes about the stranger alone does not count. push_queue is left out
  // too.
  const all = rows.map(
    ({ name }) => `select '${name}' as name, t::text as line from public."${name}" t
      where '${name}' <> 'push_queue' and t::text not like '%${stranger.id}%'`,
  );
  // Ordered by table and line, because Postgres promises no order of rows and a mere shuffle would
  // look like a change.
  const content = await server.database.query<{ content: string }>(
    `select string_agg(name || line, chr(10) order by name, line) as content from (${all.join(' union all ')}) as lines`,
  );
  return content.rows[0].content;
}

/**
 * Kept out of the table below, whose cases all call as the same stranger and need that account.
 */
const OWN_ACCOUNT = 'delete_own_account';

test.each(procedures.rows.filter(({ name }) => name !== OWN_ACCOUNT))(
  'a stranger changes nothing with $name',
  async ({ name, parameters }) => {
    // This writes rows itself, so it must come before the first snapshot.
    const values = await idsOfOthers();
    // Looks for the key and not for a value, so that p_due and p_reason go out as null. A
    // parameter unknown to the list gets a plain word.
    const sent = Object.fromEntries(
      parameters.map((parameter) => [parameter, parameter in values ? values[parameter] : 'текст']),
    );
    const before = await othersRows();
    // The answer is ignored: a refusal and a quiet success are equally good, as long as the rows
    // stay the same.
    await stranger.client.rpc(name, sent);
    expect(await othersRows()).toBe(before);
  },
);
