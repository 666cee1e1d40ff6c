import { randomUUID } from 'node:crypto';
import { afterAll, beforeEach, expect, test } from 'vitest';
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

let cement: string;
let taskId: string;

/** As the screens keep them. */
const lines = (...entries: object[]) => `Этаж 2<!--zv:${JSON.stringify({ lines: entries })}-->`;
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

async function loadFile() {
  const scope = { p_workspace_id: space, p_provider: '1c', p_source: randomUUID(), p_entity: 'tasks' };
  const run = (p_mode: string, more: object) => call<never>(host, 'team_exchange', { ...scope, p_mode, ...more });
  const { rows } = (await run('export', { p_request_id: randomUUID() })) as { rows: { external_id: string }[] };
  const p_rows = rows.map((row) => (row.external_id === taskId ? { ...row, status: 'done' } : row));
  const { token } = (await run('preview', { p_rows })) as { token: string };
  await run('apply', { p_rows, p_token: token, p_request_id: randomUUID() });
}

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
  ['only guessed', undefined, 10, [{ qty: 3, id: undefined, s: '', t: '' }]],
])('materials %s', async (_, refusal, quantity, entries) => {
  await describeTask(lines(...entries.map((entry) => line(1, entry))));
  const closing = await refusalOf(host.client.from('tasks').update({ status: 'done' }).eq('id', taskId));
  expect(closing?.slice(0, refusal?.length)).toBe(refusal);
  expect([await statusOf(), await left()]).toEqual([refusal ? 'todo' : 'done', quantity]);
});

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
