/*
 * Checks that finishing a task books its materials once, whichever way it is finished: by status,
 * an older call, a file or the card. The materials stand in the description as JSON inside a
 * comment, and closing the task turns them into `inventory_events`, which move the quantity of the
 * goods. People and space are shared by the tests, while `beforeEach` gives them new cement, 10 in
 * stock, and a new task. Later tests reopen and close again after corrections, and the last ones
 * bound what closing reads and how long it takes.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { connectClient, startTestServer } from '../../server/testing/testServer.ts';
import { unreadNotices } from './chats.ts';
import { call, dataOf, makeTeam, refusalOf, signUp } from './people.ts';

const server = await startTestServer();
afterAll(() => server.close());
const { Хозяйка: host, Борис: boris } = await signUp(server, 'Хозяйка', 'Борис');
const space = await makeTeam(host, boris);
const service = connectClient(server, { key: server.serviceKey });
const show = (visible_tabs: string[]) =>
  dataOf(service.from('team_members').update({ visible_tabs }).eq('member_id', boris.id).select('id'));

type Answer = Awaited<ReturnType<typeof host.client.rpc>>;

/**
 * These have values only from `beforeEach` on. What runs while the file loads, such as a table of
 * cases, finds them undefined, so the ways to finish and the corrections are functions.
 */
let cement: string;
let taskId: string;

/** As the screens keep them. */
const lines = (...entries: object[]) => `Этаж 2<!--zv:${JSON.stringify({ lines: entries })}-->`;
/**
 * `more` is spread last, and JSON leaves out what is undefined, so `{ id: undefined }` makes a
 * line without an id, which has to be found by its name.
 */
const line = (qty: number, more: object = {}) => ({
  op: 'issued',
  qty,
  n: 'Цемент',
  id: cement,
  s: 'Склад',
  t: 'Лесная',
  ...more,
});
const describeTask = (description: string) =>
  dataOf(host.client.from('tasks').update({ description }).eq('id', taskId).select('id'));
const left = async () =>
  (await dataOf(host.client.from('assets').select('quantity').eq('id', cement).single())).quantity;
const statusOf = async () =>
  (await dataOf(host.client.from('tasks').select('status').eq('id', taskId).single())).status;

beforeEach(async () => {
  await server.database.query('delete from public.assets');
  const item = { workspace_id: space, name: 'Цемент М500', quantity: 10, unit: 'мешок' };
  cement = (await dataOf(host.client.from('assets').insert(item).select('id').single())).id;
  const task = { workspace_id: space, title: 'Стяжка' };
  taskId = (await dataOf(host.client.from('tasks').insert(task).select('id').single())).id;
  await show(['tasks']);
  for (const person of [host, boris]) await call(person, 'vudo_all_my_notifications_read');
});

/**
 * Goes the way of an exchange: export the rows, set this task to done, preview the same rows and
 * apply them with the token from the preview. `scope` stays the same for the three calls, with a
 * new source for each file.
 */
async function loadFile() {
  const scope = { p_workspace_id: space, p_provider: '1c', p_source: randomUUID(), p_entity: 'tasks' };
  const run = (p_mode: string, more: object) => call<never>(host, 'team_exchange', { ...scope, p_mode, ...more });
  const { rows } = (await run('export', { p_request_id: randomUUID() })) as { rows: { external_id: string }[] };
  const p_rows = rows.map((row) => (row.external_id === taskId ? { ...row, status: 'done' } : row));
  const { token } = (await run('preview', { p_rows })) as { token: string };
  await run('apply', { p_rows, p_token: token, p_request_id: randomUUID() });
}

/**
 * Several tests pick a way by its key. The card sends its materials along, while the other three
 * rely on those in the description, so a line must be described first.
 */
const WAYS: Record<string, () => Promise<unknown>> = {
  'a status alone': () => dataOf(host.client.from('tasks').update({ status: 'done' }).eq('id', taskId).select('id')),
  'an older device': () =>
    call(host, 'advance_card_status', { p_entity_type: 'task', p_entity_id: taskId, p_event: 'host_done' }),
  'a CSV file': loadFile,
  'the card': () =>
    call(host, 'finish_task', {
      p_task_id: taskId,
      p_outcome: null,
      p_reason: null,
      p_materials: [
        {
          id: randomUUID(),
          place: 0,
          asset_id: cement,
          asset_name: 'Цемент',
          event_type: 'issued',
          quantity: 4,
          source_location: 'Склад',
          target_location: 'Лесная',
        },
      ],
    }),
};

test.each(Object.entries(WAYS))('a task finished by %s has its materials, notices and act', async (_, finish) => {
  await describeTask(lines(line(4)));
  await finish();
  expect([await statusOf(), await left()]).toEqual(['done', 6]);
  expect(await unreadNotices(boris)).toEqual([
    ['task', 'Задача выполнена', 'Ресурсы обновлены: 4 × Цемент М500 · Выдача.'],
  ]);
  expect(await dataOf(host.client.from('awaited_acts').select().eq('task_id', taskId))).toHaveLength(1);
  // Reopened and closed again, it takes nothing twice.
  await dataOf(host.client.from('tasks').update({ status: 'todo' }).eq('id', taskId).select('id'));
  await finish();
  expect(await left()).toBe(6);
});

// Name of the case, beginning of the refusal, balance afterwards, and what differs from an
// ordinary line of 1. A form of the word such as «цемента» finds the cement, but «Мент», a mere
// part of it, does not. A line without id and places closes the task and takes nothing.
test.each<[string, string | undefined, number, object[]]>([
  ['more than there is', 'Нельзя уйти в минус: «Цемент М500»', 10, [{ qty: 11 }]],
  ['without a place', 'Уточните, откуда и куда идёт «Цемент»', 10, [{ qty: 1, t: '' }]],
  ['goods that nobody has', 'Не нашла «Гипс»', 10, [{ qty: 1, id: undefined, n: 'Гипс' }]],
  [
    'named in words',
    undefined,
    7,
    [
      { qty: 3, id: undefined, n: 'мешка цемента' },
      { qty: 3, id: undefined, n: 'цемента' },
    ].slice(1),
  ],
  ...['Цемент 5', 'Мент'].map((n): [string, string, number, object[]] => [
    `of another name, ${n}`,
    `Не нашла «${n}»`,
    10,
    [{ qty: 1, id: randomUUID(), n }],
  ]),
  ['only guessed', undefined, 10, [{ qty: 3, id: undefined, s: '', t: '' }]],
])('materials %s', async (_, refusal, quantity, entries) => {
  await describeTask(lines(...entries.map((entry) => line(1, entry))));
  const closing = await refusalOf(host.client.from('tasks').update({ status: 'done' }).eq('id', taskId));
  // A refusal is compared by its beginning only. Where none is expected, slicing to `undefined`
  // keeps the whole text, so an unexpected refusal still fails the test.
  expect(closing?.slice(0, refusal?.length)).toBe(refusal);
  expect([await statusOf(), await left()]).toEqual([refusal ? 'todo' : 'done', quantity]);
});

// Broken JSON, a character that `jsonb` cannot hold and values of the wrong shape: none of them
// may stop the status from changing.
test.each(['', '<!--zv:{"lines":-->', '<!--zv:"\\u0000"-->', '<!--zv:[1,null,{"qty":{}}]-->', '<!--zv:null-->'])(
  'a description with %j keeps no task open',
  async (description) => {
    await describeTask(description);
    await WAYS['a status alone']();
    expect(await statusOf()).toBe('done');
  },
);

test('whoever sees no stock moves what the task says, and nothing else', async () => {
  const people = { p_entity_type: 'task', p_entity_id: taskId, p_user_ids: [boris.id] };
  await call(host, 'set_entity_assignees', people);
  await call(boris, 'answer_assignment', { p_task_id: taskId, p_accept: true });
  // Boris accepts while he still sees tasks, and then loses every tab. He reports 900 received,
  // yet the balance goes from 10 to 6, by the 4 issued in the description.
  await show([]);
  await describeTask(lines(line(4)));
  const given = {
    id: randomUUID(),
    place: 0,
    asset_id: cement,
    asset_name: 'Цемент',
    event_type: 'received',
    quantity: 900,
    target_location: 'Склад',
  };
  await call(boris, 'finish_task', { p_task_id: taskId, p_outcome: 'done', p_reason: null, p_materials: [given] });
  expect(await left()).toBe(6);
});

test.each(['a status alone', 'a CSV file'])(
  'a task that was put off takes its materials with %s, once',
  async (way) => {
    await describeTask(lines(line(4)));
    const setStatus = (status: string) =>
      dataOf(host.client.from('tasks').update({ status }).eq('id', taskId).select('id'));
    for (let time = 0; time < 2; time++) {
      await setStatus('blocked');
      await WAYS[way]();
      expect([await statusOf(), await left()]).toEqual(['done', 6]);
    }
    expect(await dataOf(host.client.from('awaited_acts').select().eq('task_id', taskId))).toHaveLength(1);
  },
);

const movements = () => host.client.from('inventory_events');
// After the correction the balance is 10 − 5, 10 − 4, 10 + 4 or 10. It holds through further
// closings as long as the line says 4; a line of 2 then gives 10 − 2 = 8, whatever was corrected.
test.each<[string, () => PromiseLike<Answer>, number, number]>([
  ['5 instead of 4', () => movements().update({ quantity_change: 5 }).eq('task_id', taskId).select('id'), 5, 8],
  ['another place', () => movements().update({ target_location: 'Садовая' }).eq('task_id', taskId).select('id'), 6, 8],
  ['a return', () => movements().update({ event_type: 'returned' }).eq('task_id', taskId).select('id'), 14, 8],
  ['nothing at all', () => movements().delete().eq('task_id', taskId).select('id'), 10, 8],
])('what was corrected to %s stays so until the line changes', async (_, correct, corrected, changed) => {
  await describeTask(lines(line(4)));
  await WAYS['a status alone']();
  await dataOf(correct());
  for (const [way, description, quantity] of [
    ['the card', null, corrected],
    ['a status alone', null, corrected],
    ['a status alone', lines(line(2)), changed],
    ['a CSV file', null, changed],
  ] as const) {
    await dataOf(host.client.from('tasks').update({ status: 'todo' }).eq('id', taskId).select('id'));
    if (description) await describeTask(description);
    await WAYS[way]();
    expect([way, await statusOf(), await left()]).toEqual([way, 'done', quantity]);
  }
});

test('a task that was finished before it reached the server takes its materials, too', async () => {
  const task = { workspace_id: space, title: 'Стяжка', status: 'done', description: lines(line(4)) };
  const { id } = await dataOf(host.client.from('tasks').insert(task).select('id').single());
  expect(await left()).toBe(6);
  expect(await dataOf(host.client.from('awaited_acts').select().eq('task_id', id))).toHaveLength(1);
});

/**
 * Replaces all lines, so a call without any gives everything back. The closing books the
 * difference from what the task has already taken: after 4, a line of 3 brings 1 back.
 */
const closeWith = async (...entries: object[]) => {
  await dataOf(host.client.from('tasks').update({ status: 'todo' }).eq('id', taskId).select('id'));
  await describeTask(lines(...entries));
  await WAYS['a status alone']();
  return left();
};

test.each(['source_location', 'target_location'])(
  'a return with another %s still counts for its task',
  async (column) => {
    expect([await closeWith(line(4)), await closeWith(line(3))]).toEqual([6, 7]);
    // With the return of 1 counted, 3 are out, and a line of 5 takes 2 more: 7 − 2 = 5. If the
    // return were lost by its new place, only 1 more would go and 6 would stay.
    await dataOf(
      movements()
        .update({ [column]: 'Двор' })
        .eq('event_type', 'returned')
        .eq('task_id', taskId)
        .select('id'),
    );
    expect([await closeWith(line(5)), await closeWith(line(1))]).toEqual([5, 9]);
  },
);

test('goods that were not brought back after all are not brought back by the next closing', async () => {
  expect([await closeWith(line(4)), await closeWith()]).toEqual([6, 10]);
  // Deleting the return is a correction like the others: the 4 are gone from the stock again, and
  // a closing with no lines must not return them a second time.
  await dataOf(movements().delete().eq('event_type', 'returned').eq('task_id', taskId).select('id'));
  expect([await left(), await closeWith()]).toEqual([6, 6]);
});

// These lines are built while the file loads, before `cement` is set, so they have no id and find
// the cement by its name.
test.each([
  [[line(2)], 8],
  [[line(2), line(1)], 7],
  [[], 10],
])('goods that were given back, but never taken, are in no stock: then %j', async (planned, quantity) => {
  expect([await closeWith(line(4)), await closeWith(line(1))]).toEqual([6, 9]);
  // Without the issue of 4 the lone return of 3 makes 13, more than there was. The next closing
  // does not keep that surplus: the balance becomes 10 less the planned lines, and stays so when
  // repeated.
  await dataOf(movements().delete().eq('event_type', 'issued').eq('task_id', taskId).select('id'));
  expect([await left(), await closeWith(...planned), await closeWith(...planned)]).toEqual([13, quantity, quantity]);
});

test('a return that was corrected to an issue counts as taken', async () => {
  expect([await closeWith(line(4)), await closeWith(line(1))]).toEqual([6, 9]);
  // The 3 that came back now count as taken: 9 − 3 − 3 = 3, with 7 out in all. A line of 2
  // therefore brings 5 back, which makes 8.
  await dataOf(
    movements().update({ event_type: 'issued' }).eq('event_type', 'returned').eq('task_id', taskId).select(),
  );
  expect([await left(), await closeWith(line(2))]).toEqual([3, 8]);
});

test('what was corrected to other goods, which are deleted by now, is none of those that the task names', async () => {
  expect(await closeWith(line(4))).toBe(6);
  const assets = host.client.from('assets');
  const lime = { workspace_id: space, name: 'Известь', quantity: 10 };
  const { id } = await dataOf(assets.insert(lime).select('id').single());
  // The 4 go to the lime and the cement is whole again. After the lime is deleted, its movement
  // must not be held for cement: a line of 5 takes all 5, not just 1 more.
  await dataOf(movements().update({ asset_id: id }).eq('task_id', taskId).select('id'));
  await dataOf(assets.delete().eq('id', id).select('id'));
  expect([await left(), await closeWith(line(5))]).toEqual([10, 5]);
});

test('a task gives back a thousand materials at once', async () => {
  // Each movement goes to a place of its own, so none can be merged with another by place.
  // Together they make 1000 × 0.001 = 1, which leaves 9 and then 10 again.
  await server.database.query(
    `insert into public.inventory_events
       (workspace_id, asset_id, task_id, task_item_id, event_type, quantity_change, target_location)
     select $1, $2, $3, $2, 'issued', 0.001, 'Объект ' || number from generate_series(1, 1000) number`,
    [space, cement, taskId],
  );
  expect(await left()).toBe(9);
  // The server gives up on what would keep everybody waiting, and on a busy machine that can be anything once.
  await vi.waitFor(async () => expect(await closeWith()).toBe(10), 60_000);
});

test('more materials than a task can hold are refused before anything is moved', async () => {
  const p_materials = Array.from({ length: 5000 }, (_, place) => ({ place, asset_id: cement, quantity: 0.001 }));
  const order = { p_task_id: taskId, p_outcome: null, p_reason: null, p_materials };
  expect(await refusalOf(host.client.rpc('finish_task', order))).toContain('Слишком много данных');
  expect([await statusOf(), await left()]).toEqual(['todo', 10]);
});

/** Closes these tasks at once and answers what that took. The database also counts what its connection did just before. */
const costOfClosing = (...tasks: { id: string }[]) =>
  server.database.transaction(async ({ query }) => {
    // These counters cover the current transaction, so the closing is measured as the difference
    // between two readings taken inside it.
    const countUntilNow = async () => {
      const { rows } = await query<{ name: string; read: number; changed: number }>(
        `select relname as name, (seq_tup_read + idx_tup_fetch)::int as read, n_tup_upd::int as changed
         from pg_stat_xact_user_tables where schemaname = 'public'`,
        [],
      );
      return new Map(rows.map((row) => [row.name, row]));
    };
    const claims = JSON.stringify({ sub: host.id, role: 'authenticated' });
    await query("select set_config('request.jwt.claims', $1, true)", [claims]);
    const before = await countUntilNow();
    await query("update public.tasks set status = 'done' where id = any ($1)", [tasks.map(({ id }) => id)]);
    const after = await countUntilNow();
    return (table: string) => {
      const [earlier, now] = [before.get(table), after.get(table)];
      return { read: (now?.read ?? 0) - (earlier?.read ?? 0), changed: (now?.changed ?? 0) - (earlier?.changed ?? 0) };
    };
  });

/** A small table is read as a whole, whatever is asked of it. */
const addManyMovements = () =>
  server.database.transaction(async (statements) => {
    // With triggers off the 20,000 rows leave balances alone. They make reading the whole table
    // dear enough to show in the counters.
    await statements.query('set local session_replication_role = replica');
    await statements.query(
      `insert into public.inventory_events (workspace_id, event_type, quantity_change)
       select $1, 'received', 1 from generate_series(1, 20000)`,
      [space],
    );
  });

test('closing a task reads no movements but its own', async () => {
  await addManyMovements();
  for (const [amount, remains] of [
    [4, 6],
    [1, 9],
  ]) {
    await dataOf(host.client.from('tasks').update({ status: 'todo' }).eq('id', taskId).select('id'));
    await describeTask(lines(line(amount)));
    expect((await costOfClosing({ id: taskId }))('inventory_events').read).toBeLessThan(1000);
    expect(await left()).toBe(remains);
  }
});

test('each of many tasks that close at once reads its own materials, not the whole stock or those of the others', async () => {
  const { query } = server.database;
  const TASKS = 100;
  await query("insert into public.assets (workspace_id, name) select $1, 'Деталь' from generate_series(1, 5000)", [
    space,
  ]);
  await addManyMovements();
  await query('analyze public.assets, public.inventory_events', []);
  // Each task takes 0.01 + 0.02, and 100 of them take 3, leaving 7. One look through the 5000
  // goods, or through the 200 movements of all these tasks, would exceed the bound of 100 per
  // task.
  const tasks = Array.from({ length: TASKS }, () => ({
    workspace_id: space,
    title: 'Партия',
    description: lines(line(0.01), line(0.02, { t: 'Садовая' })),
  }));
  const rows = await dataOf(host.client.from('tasks').insert(tasks).select('id'));
  const costOf = await costOfClosing(...rows);
  expect(await left()).toBe(7);
  expect(costOf('assets').read / TASKS).toBeLessThan(100);
  expect(costOf('inventory_events').read / TASKS).toBeLessThan(100);
});

test('many tasks that close at once move a balance once, and take no more than there is', async () => {
  const tasks = [4, 4, 3].map((amount) => ({ workspace_id: space, title: 'Смена', description: lines(line(amount)) }));
  const rows = await dataOf(host.client.from('tasks').insert(tasks).select('id'));
  const close = host.client.from('tasks').update({ status: 'done' }).eq('title', 'Смена').select('id');
  // The three need 11 of 10. The balance runs on within the statement, so the last one finds 3
  // left; the refusal then undoes the other two as well.
  expect(await refusalOf(close)).toContain('«Цемент М500» — на складе 3, пытаетесь списать 4');
  expect(await left()).toBe(10);

  await dataOf(
    host.client
      .from('tasks')
      .update({ description: lines(line(2)) })
      .eq('id', rows[0]?.id)
      .select('id'),
  );
  // With the first task down to 2, the sum is 9 and leaves 1. The goods get one update for all
  // three tasks.
  const costOf = await costOfClosing(...rows);
  expect([costOf('assets').changed, await left()]).toEqual([1, 1]);
});

test('materials and goods whose names never end are compared in a moment', async () => {
  // Long runs of one letter are hard on a comparison by similarity: the 20 names agree with the
  // 200 goods over 900 letters and differ only at the end.
  await server.database.query(
    "insert into public.assets (workspace_id, name) select $1, repeat('а', 1900) from generate_series(1, 200)",
    [space],
  );
  const materials = Array.from({ length: 20 }, (_, n) => ({
    n: `${'а'.repeat(900)}б${n}вгд`,
    op: 'issued',
    qty: 1,
    s: 'Склад',
    t: 'Цех',
  }));
  const task = {
    workspace_id: space,
    title: 'Ремонт',
    status: 'done',
    description: `<!--zv:${JSON.stringify(materials)}-->`,
  };
  // CPU time, not time on the clock, so waiting does not count. The figure is in microseconds,
  // hence the division; the bound is 4 seconds.
  const before = process.cpuUsage();
  expect(await refusalOf(host.client.from('tasks').insert(task))).toContain('Не нашла');
  expect(process.cpuUsage(before).user / 1e6).toBeLessThan(4);
});

test('a hundred materials are found by some of their words among thousands of goods', async () => {
  await server.database.query(
    `insert into public.assets (workspace_id, name, quantity)
     select $1, 'Саморез универсальный оцинкованный ' || number || ' мм, упаковка', 5 from generate_series(1, 10000) number`,
    [space],
  );
  // The words differ from the stock in order and ending, and the number tells the goods apart.
  // Each line takes 2 of 5, so 100 goods with 3 left prove that each found its own.
  const materials = Array.from({ length: 100 }, (_, n) => ({ id: '', n: `оцинкованные саморезы ${n + 1} мм`, qty: 2 }));
  await describeTask(lines(...materials.map((material) => line(2, material))));
  await WAYS['a status alone']();
  const { rows } = await server.database.query('select from public.assets where quantity = 3', []);
  expect(rows).toHaveLength(100);
});

test('a thousand materials are found in a large, newly imported stock as fast as they are moved', async () => {
  const { query } = server.database;
  const { rows } = await query<{ id: string }>(
    "insert into public.assets (workspace_id, name, quantity) select $1, 'Деталь', 90 from generate_series(1, 15000) returning id",
    [space],
  );
  const ids = rows.slice(0, 1400).map(({ id }) => id);
  const materials = ids.map((asset_id, place) => ({
    ...{ id: randomUUID(), place, asset_id, asset_name: 'Деталь', event_type: 'issued', quantity: 2 },
    ...{ source_location: 'Склад', target_location: 'Лесная' },
  }));
  const timeOf = async (sql: string, values: unknown[]) => {
    const began = performance.now();
    await query(sql, values);
    return performance.now() - began;
  };
  // A plain insert of the same movements is the yardstick, so that the bound does not hang on the
  // speed of the machine. It already takes 2 from each of the goods, so 90 − 2 − 2 = 86 shows at
  // the end that both steps did their work.
  const moving = await timeOf(
    `insert into public.inventory_events (workspace_id, asset_id, event_type, quantity_change)
     select $1, item, 'issued', 2 from unnest($2::uuid[]) as item`,
    [space, ids],
  );
  const closing = await timeOf('select public.settle_materials(array[$1::uuid], array[$2::jsonb])', [
    taskId,
    JSON.stringify(materials),
  ]);
  // Where each was compared with all others, it took 70 times as long.
  expect(closing).toBeLessThan(12 * moving);
  expect((await query('select from public.assets where quantity = 86')).rows).toHaveLength(1400);
});
