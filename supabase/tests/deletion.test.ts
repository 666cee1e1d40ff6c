/*
 * Deletes accounts and spaces on a real test server and looks at what is left in the database. One
 * server serves all the tests. Anna's account is used up by the first of them, so the later ones
 * sign up people of their own. fillSpace writes through the people's own clients, while tablesWith
 * and brokenReferences take the tables and keys from the catalog, so a new table is covered
 * without a change here.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { startTestServer, type TestServer } from '../../server/testing/testServer.ts';
import { say } from './chats.ts';
import { call, dataOf, makeTeam, type Person, signUp } from './people.ts';

let server: TestServer;
let anna: Person;
let boris: Person;

beforeAll(async () => {
  server = await startTestServer();
  ({ Анна: anna, Борис: boris } = await signUp(server, 'Анна', 'Борис'));
});
afterAll(() => server.close());

/** Everything that a space can hold, written by both of them. */
async function fillSpace(owner: Person, member: Person): Promise<string> {
  const space = await makeTeam(owner, member);
  // The loop below lets the member write the same kinds of rows as the owner, so edit rights have
  // to be there first.
  await server.database.query('update team_members set can_edit = true, visible_tabs = null where workspace_id = $1', [
    space,
  ]);
  const add = async (person: Person, table: string, row: object) =>
    (
      await dataOf(
        person.client
          .from(table)
          .insert({ workspace_id: space, ...row })
          .select()
          .single(),
      )
    ).id;

  // Everything is made once by each, so whichever account ends, the space holds rows of the one
  // who goes beside rows of the one who stays.
  for (const person of [owner, member]) {
    const section_id = await add(person, 'asset_sections', { name: 'Стеллаж' });
    const asset_id = await add(person, 'assets', { name: 'Доска', section_id });
    await add(person, 'inventory_events', { asset_id, event_type: 'received', quantity_change: 5, silent: false });
    const parent_id = await add(person, 'documents', { title: 'Акты', is_folder: true });
    const document = await add(person, 'documents', { title: 'Акт', parent_id });
    // A changed title leaves a version of the old one, so the history of documents has rows to
    // delete too.
    await dataOf(person.client.from('documents').update({ title: 'Акт 2' }).eq('id', document).select('id'));
    const task = await add(person, 'tasks', {
      title: 'Пол',
      due_date: '2026-09-10',
      repeat_rule: { frequency: 'daily', interval: 1 },
    });
    const assignees = { p_entity_type: 'task', p_entity_id: task, p_user_ids: [owner.id, member.id] };
    await call(person, 'set_entity_assignees', assignees);
    await add(person, 'comments', { entity_type: 'task', entity_id: task, author_name: '', content: 'Готово' });
    await call(person, 'advance_card_status', { p_entity_type: 'task', p_entity_id: task, p_event: 'host_done' });
    await call(person, 'log_activity', { p_entity_type: 'task', p_entity_id: task, p_action: 'updated' });
    // The id stands inside free text here, where no foreign key leads to it. Only a search through
    // the text of whole rows can tell whether it is gone.
    await add(person, 'memory_events', { event_type: 'doroz_fact', title: `Любит чай ${person.id}` });
    const chat = await call(person, 'ensure_team_group_conversation', { p_workspace_id: space });
    await dataOf(say(person, chat, 'Привет', { workspace_id: space }));
  }
  return space;
}

/** Tables in which a text still stands somewhere. */
async function tablesWith(text: string): Promise<string[]> {
  // Sorted by name, so the expected lists can be compared in a fixed order.
  const { rows } = await server.database.query<{ name: string }>(
    `select relname as name from pg_class where relnamespace = 'public'::regnamespace and relkind = 'r' order by 1`,
  );
  const found = [];
  for (const { name } of rows) {
    // Casting the whole row to text searches every column at once, JSON included. A % or _ in the
    // text would act as a wildcard; the ids searched for here contain neither.
    const hits = await server.database.query(`select from public."${name}" t where t::text like $1 limit 1`, [
      `%${text}%`,
    ]);
    if (hits.rows.length > 0) found.push(name);
  }
  return found;
}

/** Columns that name rows which are gone. A copy of such a database could not be read. */
async function brokenReferences(): Promise<string[]> {
  // Builds one query for each foreign key. For a key from child.x to parent.y it reads: select
  // from child a where x is not null and not exists (select from parent b where b.y = a.x) limit
  // 1. Postgres enforces such keys by triggers, so a deletion that skips triggers can leave rows
  // like these without an error.
  const { rows } = await server.database.query<{ place: string; sql: string }>(
    `select format('%s.%s', conrelid::regclass, a.attname) as place, format(
       'select from %s a where %3$I is not null and not exists (select from %2$s b where b.%4$I = a.%3$I) limit 1',
       conrelid::regclass, confrelid::regclass, a.attname, b.attname
     ) as sql
     from pg_constraint join pg_attribute a on a.attrelid = conrelid and a.attnum = conkey[1]
       join pg_attribute b on b.attrelid = confrelid and b.attnum = confkey[1]
     where contype = 'f'`,
    [],
  );
  const broken = [];
  for (const { place, sql } of rows) {
    // The query selects no columns, but a hit still counts as a row.
    if ((await server.database.query(sql, [])).rows.length > 0) broken.push(place);
  }
  return broken;
}

test('an account takes its own spaces along, and leaves its work in those of others without its name', async () => {
  const hers = await fillSpace(anna, boris);
  const his = await fillSpace(boris, anna);
  const chat = await call(anna, 'open_or_create_direct_chat', { p_other: boris.id });
  await dataOf(say(anna, chat, 'Между нами'));
  await call(anna, 'upsert_push_token', { p_token: randomUUID(), p_platform: 'web' });
  // A member can read the tasks of her space, so he can take one of them as the source of a task
  // in his own.
  const [{ id: repeat_source_id }] = await dataOf(boris.client.from('tasks').select('id').eq('workspace_id', hers));
  // This task points from the space that stays into the one that goes. Afterwards brokenReferences
  // must not find it, and countWork must still see it with its old updated_at.
  await dataOf(boris.client.from('tasks').insert({ workspace_id: his, title: 'Как у неё', repeat_source_id }));
  // A row that names both people outside any space; tablesWith must not find her id in it later.
  await server.database.query('insert into askings values ($1, $2, 1, now())', [boris.id, anna.id]);
  // Besides the counts it compares the stock and each updated_at, ordered by id. Taking her name
  // off the rows must therefore neither book goods again nor make them look freshly edited.
  const countWork = async () =>
    (
      await server.database.query(
        `select (select count(*) from tasks where workspace_id = $1) as tasks,
           (select count(*) from assets where workspace_id = $1) as assets,
           (select sum(quantity) from assets where workspace_id = $1) as stock,
           (select array_agg(updated_at order by id) from assets where workspace_id = $1) as versions,
           (select array_agg(updated_at order by id) from tasks where workspace_id = $1) as task_versions,
           (select array_agg(updated_at order by id) from documents where workspace_id = $1) as document_versions,
           (select count(*) from inventory_events where workspace_id = $1) as movements,
           (select count(*) from documents where workspace_id = $1) as documents,
           (select count(*) from comments where workspace_id = $1) as comments,
           (select count(*) from team_chat_messages where workspace_id = $1) as messages`,
        [his],
      )
    ).rows;
  const before = await countWork();
  expect(before).toMatchObject([{ tasks: expect.anything(), messages: expect.anything() }]);

  await call(anna, 'delete_own_account');

  // The files themselves go later.
  expect(await tablesWith(hers)).toEqual(['file_removals']);
  // What she wrote in his chat stays hers.
  expect(await tablesWith(anna.id)).toEqual(['file_removals', 'team_chat_messages']);
  expect(await countWork()).toEqual(before);
  expect(await brokenReferences()).toEqual([]);
  expect(await dataOf(boris.client.from('workspaces').select('id').eq('type', 'team'))).toEqual([{ id: his }]);
});

test('a space with 20,000 tasks goes in a moment', async () => {
  const { Вера } = await signUp(server, 'Вера');
  // A busy machine may take its time: any quick deletion will do.
  await vi.waitFor(async () => {
    // A failed expectation makes waitFor run all this again, so each try fills a new space.
    const space = await makeTeam(Вера);
    await server.database.transaction(async (statements) => {
      // In this role ordinary triggers do not fire, which keeps the filling quick. The setting
      // ends with the transaction, so the timed deletion below runs with triggers on.
      await statements.query('set local session_replication_role = replica');
      await statements.query(
        "insert into tasks (workspace_id, title) select $1, 'Пол' from generate_series(1, 20000)",
        [space],
      );
    });
    const began = performance.now();
    await server.database.query('delete from workspaces where id = $1', [space]);
    // With the triggers of each it takes 2.5 seconds on an idle machine.
    expect(performance.now() - began).toBeLessThan(1500);
    expect(await tablesWith(space)).toEqual(['file_removals']);
  });
});

test('nothing refers to what is deleted without its triggers', async () => {
  // Lists tables that would be left with dangling keys. If one of the two functions deletes from a
  // table, every table with a key to it must be deleted from in the same function. The check reads
  // the source text, so it recognises only statements spelled "delete from public.name where".
  const { rows } = await server.database.query(
    `select proname, conrelid::regclass as left_over from pg_proc, pg_constraint
     where proname in ('empty_space', 'empty_conversation') and contype = 'f'
       and prosrc like format('%%delete from public.%s where%%', confrelid::regclass)
       and prosrc not like format('%%delete from public.%s where%%', conrelid::regclass)`,
    [],
  );
  expect(rows).toEqual([]);
});

test('an account goes also when what changes with it would count as its own', async () => {
  const { Вера: vera, Глеб: gleb } = await signUp(server, 'Вера', 'Глеб');
  await makeTeam(gleb, vera);
  const { rows } = await server.database.query<{ written: string }>(
    "select pg_get_functiondef('public.count_bytes'::regproc) as written",
  );
  // Of so short rows one in thousands counts.
  const countingAll = rows[0]!.written.replace('100000', '1');
  // If the number no longer stood in the function, replace would change nothing and the test would
  // prove nothing.
  expect(countingAll).not.toBe(rows[0]!.written);
  // The definition is a "create or replace", so the changed function stays in place for the rest
  // of this server's life.
  await server.database.query(countingAll);
  await call(vera, 'delete_own_account');
});

test('of thousands of files that nobody needs any longer, only the next ones are looked for', async () => {
  const { query, transaction } = server.database;
  await query(`
    insert into storage.objects (bucket_id, name) select 'chat-attachments', 'generated/left-' || at from generate_series(1, 3000) at;
    insert into file_removals (bucket, prefix) select bucket_id, name from storage.objects where name like 'generated/left-%'`);
  const listed = await transaction(async (statements) => {
    // Function calls are counted only while track_functions is on. The forced flush makes the
    // counts visible right after the transaction, where the query below reads them.
    await statements.query("set local track_functions = 'all'; select pg_stat_force_next_flush()");
    return statements.query('select jsonb_array_length(files_to_remove()) as files', []);
  });
  expect(listed.rows).toEqual([{ files: 500 }]);
  const looked = "select calls::int from pg_stat_user_functions where funcname = 'files_of_removal'";
  // Looking at each waiting removal would take 3000 calls. Fewer than 1000 shows that the work
  // stops soon after the 500 files are found.
  expect((await query<{ calls: number }>(looked, [])).rows[0].calls).toBeLessThan(1000);
  await query("delete from storage.objects where name like 'generated/left-%'");
});
