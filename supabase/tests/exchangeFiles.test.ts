/*
 * Tests the team_exchange procedure, which exports a team's tasks or assets as rows and loads such
 * rows back. A load has two steps: preview compares the rows with the stored data and returns an
 * action for each and a token, then apply takes the same rows with that token and a request id.
 * openExchange makes a team with an owner and an editor for each test and wraps these steps. Rows
 * are matched by provider, source and external_id, and a conflict marks a row that would overwrite
 * work done here.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, expect, test } from 'vitest';
import { startTestServer } from '../../server/testing/testServer.ts';
import { call, dataOf, makeTeam, signUp } from './people.ts';

const server = await startTestServer();
afterAll(() => server.close());

type Row = Record<string, unknown>;

async function openExchange(entity: 'tasks' | 'assets') {
  const { owner, editor } = await signUp(server, 'owner', 'editor');
  const workspace_id = await makeTeam(owner, editor);
  const scope = { p_workspace_id: workspace_id, p_provider: '1c', p_source: 'База', p_entity: entity };
  // more is spread last, so a call can replace the provider or the source of the scope as well as
  // add parameters.
  const run = <Answer>(p_mode: string, more = {}, person = owner) =>
    call<Answer>(person, 'team_exchange', { ...scope, p_mode, ...more });
  const preview = (p_rows: Row[]) => run<{ rows: Row[]; token: string }>('preview', { p_rows });
  return {
    owner,
    editor,
    workspace_id,
    run,
    preview,
    actions: async (rows: Row[]) => (await preview(rows)).rows.map(({ action }) => action),
    // Previews the very rows it applies, so the token is fresh, and draws a new request id, so two
    // loads never count as a repeat of one request.
    load: async (p_rows: Row[]) =>
      run('apply', { p_rows, p_token: (await preview(p_rows)).token, p_request_id: randomUUID() }),
    exportRows: async () => (await run<{ rows: Row[] }>('export', { p_request_id: randomUUID() })).rows,
    stored: () => dataOf(owner.client.from(entity).select().eq('workspace_id', workspace_id).order('created_at')),
    // A function rather than a value, so that each use starts a new query.
    table: () => owner.client.from(entity),
  };
}

test('an export comes back unchanged, also after work went on here; an edit writes only its field', async () => {
  const { table, workspace_id, exportRows, actions, load, stored } = await openExchange('tasks');
  const due_date = '2026-03-05T10:00:00.123456+00:00';
  // Holds what an export tidies away: a trailing space, a Windows line break, a hidden comment and
  // microseconds. The expectations below show that the stored values survive this.
  await dataOf(table().insert({ workspace_id, title: 'Стяжка ', description: 'Этаж\r\n2 <!--zv:[]-->', due_date }));
  await dataOf(table().insert({ workspace_id, title: 'Кровля' }));
  // The export puts the newer task first, the reverse of stored.
  const [roof, floor] = await exportRows();
  // The same moment in another offset: 10:00 UTC is 13:00 at +03:00.
  expect(floor).toMatchObject({ title: 'Стяжка', description: 'Этаж\n2', due_date: '2026-03-05T13:00:00+03:00' });

  // The work moves on here while the file keeps the old status. A row is judged by what changed in
  // the file since the export, so it stays unchanged and does not reset the status.
  await dataOf(table().update({ status: 'done' }).eq('id', roof.external_id));
  expect(await actions([roof, floor])).toEqual(['unchanged', 'unchanged']);
  // The title was edited in the file after the task had changed here, hence the conflict. An
  // external_id that is not known yet means a new task.
  expect(
    await actions([
      { ...roof, title: 'Крыша' },
      { ...roof, external_id: 'новая' },
    ]),
  ).toEqual(['conflict', 'create']);
  await load([roof, { ...floor, description: 'Подвал' }]);
  // Just the description was written: the title keeps its space, the date its microseconds, and
  // the hidden comment is carried over to the new text.
  expect(await stored()).toMatchObject([
    { title: 'Стяжка ', description: 'Подвал<!--zv:[]-->', due_date },
    { status: 'done' },
  ]);
  expect(await actions([roof])).toEqual(['unchanged']);

  await dataOf(table().update({ is_archived: true }).eq('id', floor.external_id));
  expect(await actions([floor])).toEqual(['conflict']);
  // The token is fresh here; a row in conflict is enough to stop the load.
  await expect(load([floor])).rejects.toThrow('Данные изменились после проверки');
});

test('names of several lines and the highest priority of a portal come back unchanged', async () => {
  const { table, workspace_id, actions, load, run } = await openExchange('tasks');
  const row = { external_id: '7', title: 'Крыша\n\tдом\u00ad 8', status: 'todo' };
  await load([row]);
  await dataOf(table().update({ status: 'done' }).eq('workspace_id', workspace_id));
  expect(await actions([row])).toEqual(['unchanged']);
  expect(await actions([{ ...row, description: 'Шифер' }])).toEqual(['conflict']);
  const long = { external_id: '8', title: 'Заменить трубы '.repeat(32).trim() };
  await load([long]);
  // A title cut to its first 150 characters is taken for the stored one and not for an edit, so it
  // does not shorten the stored title.
  expect(await actions([{ ...long, title: long.title.slice(0, 150) }])).toEqual(['unchanged']);

  const scope = { p_provider: 'bitrix24' };
  await dataOf(table().insert({ workspace_id, title: 'Кран', priority: 'critical' }));
  const { rows } = await run<{ rows: Row[] }>('export', { ...scope, p_request_id: randomUUID() });
  // This provider's rows may bring critical back as high; that must not count as a lowered
  // priority.
  const tap = { ...rows.find(({ title }) => title === 'Кран'), priority: 'high' };
  const preview = await run<{ rows: Row[] }>('preview', { ...scope, p_rows: [tap] });
  expect(preview.rows).toMatchObject([{ action: 'unchanged' }]);
});

test('an export comes back whatever it holds, and others send no such values', async () => {
  const { table, workspace_id, exportRows, actions, load, stored } = await openExchange('assets');
  // The name and the description exceed what a new row may hold, and the unit is one that marks
  // cash, though the kind is goods.
  const item = { name: 'Я'.repeat(1500), description: 'Ю'.repeat(20_000), unit: 'руб', kind: 'goods', quantity: 5 };
  await dataOf(table().insert({ workspace_id, ...item }));
  const [exported] = await exportRows();
  expect(await actions([exported])).toEqual(['unchanged']);
  await load([{ ...exported, quantity: 7 }]);
  expect(await stored()).toMatchObject([{ ...item, quantity: 7 }]);
  await expect(load([{ ...exported, external_id: 'новый' }])).rejects.toThrow(/Строка 2: (слишком|касса)/);
});

test('an export loaded under another name of the base doubles nothing and overwrites nothing', async () => {
  const { table, workspace_id, run, actions, load, stored } = await openExchange('assets');
  await dataOf(table().insert({ workspace_id, name: 'Цемент', quantity: 10 }));
  // The export is made under one source name, while the checks below run under the default one.
  // The item must still be recognised, or the load would create a second cement.
  const { rows } = await run<{ rows: Row[] }>('export', { p_source: 'Другая', p_request_id: randomUUID() });
  expect(await actions([{ ...rows[0], quantity: 3 }])).toEqual(['conflict']);
  await load([...rows, { external_id: randomUUID(), name: 'Песок' }]);
  expect(await stored()).toMatchObject([{ name: 'Цемент', quantity: 10 }, { name: 'Песок' }]);
});

test('a base is known by its name however that is typed', async () => {
  const { run, load, stored } = await openExchange('tasks');
  const p_rows = [{ external_id: '7', title: 'Стяжка' }];
  const request = { p_source: 'Основная база 1С', p_rows, p_request_id: randomUUID() };
  const { token } = await run<{ token: string }>('preview', request);
  await run('apply', { ...request, p_token: token });
  // With a Latin C.
  const again = await run<{ rows: Row[] }>('preview', { p_rows, p_source: ' основная  база 1C' });
  expect(again.rows).toMatchObject([{ action: 'unchanged' }]);
  await load(p_rows);
  // The load ran under the default source, where external_id 7 is a different record, so there are
  // two.
  expect(await stored()).toHaveLength(2);
});

test('a level is reached by one movement, however often the request is repeated', async () => {
  const { owner, run, preview, load, stored, exportRows, table, workspace_id } = await openExchange('assets');
  // The cash account is there to be left out: the export below lists the cement alone.
  await dataOf(table().insert({ workspace_id, name: 'Касса', unit: '₽', quantity: 100 }));
  await load([{ external_id: '7', name: 'Цемент', unit: 'мешок', description: 'М500', quantity: 0.3 }]);
  // Unit and description are missing from the row, which leaves them as they are; it does not
  // clear them.
  const p_rows = [{ external_id: '7', name: 'Цемент', quantity: 0.1 }];
  // Both calls below share one request id, so they count as one load: each gets the same answer
  // and one movement is written.
  const request = { p_rows, p_token: (await preview(p_rows)).token, p_request_id: randomUUID() };
  expect(await Promise.all([run('apply', request), run('apply', request)])).toEqual([{ count: 1 }, { count: 1 }]);

  expect((await stored())[1]).toMatchObject({ quantity: 0.1, unit: 'мешок', description: 'М500' });
  const movements = await dataOf(owner.client.from('inventory_events').select().order('created_at'));
  // The difference is booked, not the level: 0.3 - 0.1 must be exactly 0.2, which binary floating
  // point would miss. The array must match in length too, so a second write-off would fail here.
  expect(movements).toMatchObject([
    { event_type: 'received', quantity_change: 0.3 },
    { event_type: 'written_off', quantity_change: 0.2, silent: true, user_id: owner.id },
  ]);
  expect(await exportRows()).toEqual([
    { external_id: '7', name: 'Цемент', unit: 'мешок', description: 'М500', quantity: 0.1 },
  ]);
  // Newest first. The doubled request has left one entry, and the empty object stands for the
  // first load.
  expect(await run('history')).toMatchObject([
    { direction: 'export' },
    { direction: 'import', result: { count: 1 } },
    {},
  ]);
});

test('nothing is applied when data changed after the preview, a row is bad, or somebody else asks', async () => {
  const { run, preview, load, stored, table, workspace_id, editor, exportRows } = await openExchange('assets');
  const sand = { external_id: '1', name: 'Песок', quantity: 5 };
  await load([sand]);
  const p_rows = [
    { external_id: '2', name: 'Щебень' },
    { ...sand, quantity: 6 },
  ];
  const { token } = await preview(p_rows);
  // The stock changes to the very quantity the file asks for, and the token is void all the same.
  await dataOf(table().update({ quantity: 6 }).eq('workspace_id', workspace_id));
  const apply = (rows: Row[]) => run('apply', { p_rows: rows, p_token: token, p_request_id: randomUUID() });

  await expect(apply(p_rows)).rejects.toThrow('Данные изменились после проверки');
  // The token is stale by now, yet the faulty row is what gets reported, so rows are checked
  // before the token. The good first row must not be stored either.
  await expect(apply([p_rows[0], { ...sand, unit: 'руб' }])).rejects.toThrow('Строка 3: касса');
  await expect(apply([p_rows[0], { ...sand, quantity: -1 }])).rejects.toThrow('Строка 3: остаток');
  await expect(apply([sand, sand])).rejects.toThrow('Строка 3: внешний ID повторяется.');
  await expect(run('history', {}, editor)).rejects.toThrow('Обмен настраивает владелец команды.');
  expect(await stored()).toHaveLength(1);

  // 501 rows are one too many; slice(1) leaves exactly the 500 that are allowed. Together with the
  // sand that makes 501 items, which is too many for an export.
  const many = Array.from({ length: 501 }, (_, at) => ({ external_id: `м${at}`, name: 'Болт', quantity: at }));
  await expect(preview(many)).rejects.toThrow('до 500 записей');
  expect(await load(many.slice(1))).toEqual({ count: 500 });
  await expect(exportRows()).rejects.toThrow('больше 500');
});

test('goods come under any name and stay goods', async () => {
  const { load, stored } = await openExchange('assets');
  // Names and the description contain words for money or debt, which must not turn the goods into
  // an account.
  const names = ['Касса букв', 'Бланк счёта', 'Набор «Деньги»', 'Лента для кассы'];
  await load(names.map((name) => ({ external_id: name, name, quantity: 30, description: 'Взято в долг' })));
  expect(await stored()).toHaveLength(names.length);
  const { rows } = await server.database.query('select distinct kind from public.assets where name = any ($1)', [
    names,
  ]);
  expect(rows).toEqual([{ kind: 'goods' }]);
});

test('a file closes its tasks with their materials, or none of them, and names the line that lacks some', async () => {
  const { owner, workspace_id, table, exportRows, load, stored } = await openExchange('tasks');
  const goods = owner.client.from('assets');
  const cement = { workspace_id, name: 'Цемент', unit: 'мешок', quantity: 10 };
  const { id } = await dataOf(goods.insert(cement).select('id').single());
  const materials = (qty: number) =>
    `<!--zv:${JSON.stringify([{ op: 'issued', qty, n: 'Цемент', id, s: 'Склад', t: 'Лесная' }])}-->`;
  // The tasks need 6 + 3 + 2 = 11 of the 10 bags, so one of them has to fail.
  await dataOf(
    table().insert([6, 3, 2].map((qty) => ({ workspace_id, title: `${qty} мешка`, description: materials(qty) }))),
  );
  const left = async () => (await dataOf(goods.select('quantity').eq('id', id).single())).quantity;
  const done = (await exportRows()).map((row): Row => ({ ...row, status: 'done' }));
  const short = done.findIndex(({ title }) => title === '6 мешка');

  const inOrder = [...done.toSpliced(short, 1), done[short]];
  await expect(load(inOrder)).rejects.toThrow('Строка 4: Нельзя уйти в минус: «Цемент» — на складе 5');
  // The two tasks that could have closed are rolled back with the third.
  expect([await left(), ...(await stored()).map(({ status }) => status)]).toEqual([10, 'todo', 'todo', 'todo']);
  await load(inOrder.slice(0, 2));
  expect(await left()).toBe(5);
});
