/*
 * Checks the REST interface from outside, mostly through the Supabase client, against a running
 * test server. The whole suite runs twice, once on the embedded database and once on an ordinary
 * Postgres, and must give the same answers on both. Anna owns the three goods that are laid out
 * anew before each test, while Boris stands for another signed-in user who must not reach them.
 * Most expectations name codes, quantities or counts of these three rows, so a change to them
 * touches many tests.
 */
import { join } from 'node:path';
import type { PostgrestFilterBuilder, SupabaseClient } from '@supabase/supabase-js';
import { afterAll, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { type OrdinaryPostgres, startOrdinaryPostgres } from '../testing/ordinaryPostgres.ts';
import { connectClient, signUpUser, startTestServer, type TestServer } from '../testing/testServer.ts';
import { findTable, openCatalogue } from './catalogue.ts';

/**
 * Narrows the client's builder to what the filter cases need: methods for filtering, and rows that
 * carry a code.
 */
type Query = PostgrestFilterBuilder<object, never, never, { code: string }[]>;

const backendDir = join(import.meta.dirname, '../testing/backend');

/**
 * One ordinary Postgres serves the whole run; the suite that needs it creates a database of its
 * own there.
 */
let postgres: OrdinaryPostgres;
beforeAll(async () => {
  postgres = await startOrdinaryPostgres();
});
afterAll(() => postgres.close());

describe.each(['embedded', 'ordinary'])('tables and procedures on the %s Postgres', (kind) => {
  let server: TestServer;
  let anna: SupabaseClient;
  let boris: SupabaseClient;
  // A function rather than a value: it reads anna only when called, after beforeAll has signed her
  // in, and starts a new query each time.
  const goods = () => anna.from('goods');

  beforeAll(async () => {
    server = await startTestServer({
      backendDir,
      databaseUrl: kind === 'ordinary' ? await postgres.createDatabase() : undefined,
    });
    anna = (await signUpUser(server)).client;
    boris = (await signUpUser(server, { name: 'Борис Речной' })).client;
  });
  afterAll(() => server.close());

  // The deletion goes straight to the database and so removes the rows of all owners, also those
  // that a test added. The insert goes through the API as Anna, which makes her the owner. A3
  // leaves out sold, which is therefore null, and the filters below count on that.
  beforeEach(async () => {
    await server.database.query('delete from goods', []);
    const { error } = await goods().insert([
      { code: 'A1', name: 'Кабель ВВГ', quantity: 12.5, sold: true, details: { shelf: 'left', place: { row: 4 } } },
      { code: 'A2', name: 'Саморезы, 100%', quantity: 1000, sold: false, tags: ['мелочь', 'a"b'], details: {} },
      { code: 'A3', name: 'Цемент (М500)', quantity: 3, details: {} },
    ]);
    expect(error).toBeNull();
  });

  // Would set all three quantities to 0 if it were carried out, so any write that slips through
  // shows in the quantities read afterwards.
  const emptying = () => goods().update({ quantity: 0 }).gt('quantity', 0);
  // Each request is wrapped in a function, because this list is built before beforeAll has
  // connected anybody.
  test.each<[string, () => PromiseLike<{ status: number }>]>([
    ['a filter on a procedure', () => anna.rpc('goods_named', { p_name: '' }).eq('code', 'A1')],
    ['a limit on a procedure', () => anna.rpc('goods_named', { p_name: '' }).limit(1)],
    ['some columns of a procedure', () => anna.rpc('goods_named', { p_name: '' }).select('code')],
    ['a count of a procedure', () => anna.rpc('goods_named', { p_name: '' }, { count: 'exact' })],
    ['a limit on an update', () => emptying().limit(1)],
    ['a limit on a deletion', () => goods().delete().gt('quantity', 0).order('code').limit(1)],
    ['a most of changed rows', () => emptying().setHeader('Prefer', 'handling=strict, max-affected=1')],
    ['an update on trial', () => emptying().rollback()],
    ['the plan of an update', () => emptying().explain()],
    ['a filter on an insert', () => goods().insert({ name: 'Гвозди' }).eq('code', 'A1')],
    ['defaults for missing values', () => goods().insert([{ name: 'Гвозди' }], { defaultToNull: false })],
    ['an answer as a table', () => goods().select().csv()],
  ])('not supported, so refused and not ignored: %s', async (_, ask) => {
    expect((await ask()).status).toBe(400);
    // The status alone would not prove that nothing was written. A changed or deleted row alters
    // this list, and an inserted one adds a fourth quantity.
    expect((await goods().select('quantity').order('code')).data?.map(({ quantity }) => quantity)).toEqual([
      12.5, 1000, 3,
    ]);
  });

  // The expected codes stand in the order of the codes, as the query sorts by them. In the case
  // "either", A1 passes by its code and A3 because sold is null and 3 is less than 5; A2 fails
  // both, as its sold is false.
  test.each<[string, (query: Query) => Query, string[]]>([
    ['equal', (query) => query.eq('code', 'A1'), ['A1']],
    ['a number in quotes of the address', (query) => query.eq('quantity', 12.5), ['A1']],
    ['not equal leaves out what is empty', (query) => query.neq('sold', true), ['A2']],
    ['a range of one column', (query) => query.gt('quantity', 3).lte('quantity', 1000), ['A1', 'A2']],
    ['one of a list', (query) => query.in('name', ['Цемент (М500)', 'Саморезы, 100%']), ['A2', 'A3']],
    ['one of an empty list', (query) => query.in('code', []), []],
    ['empty', (query) => query.is('sold', null), ['A3']],
    ['not empty', (query) => query.not('sold', 'is', null), ['A1', 'A2']],
    ['not one of a list', (query) => query.not('code', 'in', '(A1,A2)'), ['A3']],
    ['contains, any case', (query) => query.ilike('name', '%кабель%'), ['A1']],
    ['a percent sign meant as such', (query) => query.like('name', '%100\\%'), ['A2']],
    ['inside JSON', (query) => query.eq('details->>shelf', 'left'), ['A1']],
    ['deeper inside JSON', (query) => query.eq('details->place->>row', '4'), ['A1']],
    ['either', (query) => query.or('code.eq.A1,and(sold.is.null,quantity.lt.5)'), ['A1', 'A3']],
    ['either, with quotes', (query) => query.or('name.eq."Цемент (М500)",name.eq."Саморезы, 100%"'), ['A2', 'A3']],
  ])('filter: %s', async (_, filter, expected) => {
    const codes = goods().select('code').order('code') as unknown as Query;
    // The filter is added after select and order; the request is sent only when the query is
    // awaited.
    const { data, error } = await filter(codes);
    expect(error).toBeNull();
    expect(data?.map(({ code }) => code)).toEqual(expected);
  });

  test('order, pages and the whole number of rows', async () => {
    const page = await goods()
      .select('code,quantity', { count: 'exact' })
      .order('quantity', { ascending: false })
      .range(1, 2);
    // By falling quantity the rows are A2, A1, A3. The range 1 to 2 includes both ends and skips
    // A2, while count still tells of all three.
    expect(page).toMatchObject({
      data: [
        { code: 'A1', quantity: 12.5 },
        { code: 'A3', quantity: 3 },
      ],
      count: 3,
    });
    // A HEAD request has no body, so the count can come only from the Content-Range header.
    expect(await goods().select('*', { count: 'exact', head: true })).toMatchObject({
      data: null,
      count: 3,
      error: null,
    });
    // Nothing found is no error: the offset 0 does not exceed the total 0, so readReply gives an
    // empty list instead of 416.
    expect(await goods().select('*', { count: 'exact' }).eq('code', 'none')).toMatchObject({ data: [], count: 0 });
  });

  test('a long list travels compressed to whoever takes that', async () => {
    await goods().insert(Array.from({ length: 200 }, (_, index) => ({ name: `Кабель ${index}` })));
    // Asks with fetch itself, to choose the accepted encodings freely. The service key sees the
    // rows of every owner, here the 3 from beforeEach and the 200 just added.
    const ask = async (query: string, encodings: string) => {
      const headers = { apikey: server.serviceKey, 'accept-encoding': encodings };
      const answer = await fetch(`${server.url}/rest/v1/goods?select=name&${query}`, { headers });
      return { encoding: answer.headers.get('content-encoding'), rows: (await answer.json()).length };
    };
    expect(await ask('', 'gzip, deflate, br')).toEqual({ encoding: 'gzip', rows: 203 });
    // A weight of q=0 forbids gzip, so finding the word in the header is not enough to compress.
    expect(await ask('', 'br, gzip;q=0')).toEqual({ encoding: null, rows: 203 });
    expect(await ask('code=eq.A1', 'gzip')).toEqual({ encoding: null, rows: 1 });
  });

  test('a time comes back with all its digits and finds its row again', async () => {
    // Six digits after the point. A JavaScript Date keeps only three, so passing the value through
    // one would give .952 and the filter would miss the row.
    const created_at = '2026-09-10T12:02:12.952107+00:00';
    await goods().update({ created_at }).eq('code', 'A2');
    expect((await goods().select('code,created_at').eq('created_at', created_at)).data).toEqual([
      { code: 'A2', created_at },
    ]);
  });

  test('exactly one row, at most one row', async () => {
    expect((await goods().select('code').eq('code', 'A1').single()).data).toEqual({ code: 'A1' });
    // Without a filter three rows match, which is as wrong for single as none would be.
    expect(await goods().select('code').single()).toMatchObject({ status: 406, error: { code: 'PGRST116' } });
    expect((await goods().select('code').eq('code', 'none').maybeSingle()).data).toBeNull();
  });

  test('an insert gives its rows back, absent values of a list are empty', async () => {
    const one = await goods().insert({ name: 'Гвозди' }).select('name,quantity,tags').single();
    // In a single object an absent column takes its default, hence the quantity 0; tags has none
    // and stays null.
    expect(one).toMatchObject({ status: 201, data: { name: 'Гвозди', quantity: 0, tags: null } });
    expect(await goods().insert({ name: 'Гвозди' })).toMatchObject({ status: 201, data: null, error: null });
    const list = await goods()
      .insert([
        { name: 'Доска', quantity: 1 },
        { name: 'Брус', quantity: 2, code: 'B1' },
      ])
      .select('name,code');
    // The first object has no code but the second has, so the column belongs to the whole insert
    // and the first row gets null.
    expect(list.data).toEqual([
      { name: 'Доска', code: null },
      { name: 'Брус', code: 'B1' },
    ]);
    // An empty object is still tried as a row, and the database refuses it because a required
    // column is missing.
    expect(await goods().insert({}).select()).toMatchObject({ status: 400, error: { code: '23502' } });
  });

  test('an upsert meets the row of the same key', async () => {
    const merged = await goods()
      .upsert({ code: 'A1', name: 'Кабель', quantity: 7 }, { onConflict: 'code' })
      .select('name,quantity,sold');
    // Only the sent columns are overwritten: sold was not sent and keeps its true.
    expect(merged.data).toEqual([{ name: 'Кабель', quantity: 7, sold: true }]);
    const ignored = await goods()
      .upsert(
        [
          { code: 'A1', name: 'Другое' },
          { code: 'A9', name: 'Новое' },
        ],
        { onConflict: 'code', ignoreDuplicates: true },
      )
      .select('name');
    // A row that was skipped as a duplicate is not given back, so only A9 appears.
    expect(ignored.data).toEqual([{ name: 'Новое' }]);
  });

  test('update and delete take the filtered rows only', async () => {
    const changed = await goods()
      .update({ quantity: 5, tags: ['x'] })
      .eq('code', 'A1')
      .select('code,quantity,tags');
    expect(changed).toMatchObject({ status: 200, data: [{ code: 'A1', quantity: 5, tags: ['x'] }] });
    expect(await goods().update({ quantity: 6 }).eq('code', 'A3')).toMatchObject({ status: 204, data: null });
    expect(await goods().delete().eq('code', 'A3')).toMatchObject({ status: 204, error: null });
    // A1 keeps the 5 from the first update, A3 is gone, and A2 was met by none of the filters.
    expect((await goods().select('code,quantity').order('code')).data).toEqual([
      { code: 'A1', quantity: 5 },
      { code: 'A2', quantity: 1000 },
    ]);
    // A deletion without any filter is refused, so that a forgotten condition does not empty the
    // table.
    expect(await goods().delete()).toMatchObject({ status: 400, error: { code: '21000' } });
  });

  test('a write that should meet one row and meets more is taken back', async () => {
    expect(await goods().update({ quantity: 0 }).gt('quantity', 0).select().single()).toMatchObject({ status: 406 });
    // performOnOneRow counts the rows inside the transaction and throws there, which undoes the
    // update. Counting after the commit would answer the same 406 but leave three zeros behind.
    expect((await goods().select('code').eq('quantity', 0)).data).toEqual([]);
  });

  test('rows of others are out of reach', async () => {
    // Rows of others look as if they did not exist: reading and updating them gives an empty list,
    // not an error. Only writing a row in another's name is refused outright.
    expect((await boris.from('goods').select()).data).toEqual([]);
    expect(await boris.from('goods').update({ name: 'Моё' }).eq('code', 'A1').select()).toMatchObject({
      status: 200,
      data: [],
    });
    const { data } = await goods().select('owner_id').limit(1).single();
    const foreign = await boris.from('goods').insert({ name: 'Подброшено', owner_id: data?.owner_id });
    expect(foreign).toMatchObject({ status: 403, error: { code: '42501' } });
    expect(await anna.from('ledger').select()).toMatchObject({ status: 403, error: { code: '42501' } });
    // The same database code as for Anna, but 401 instead of 403, since statusOf tells a guest to
    // sign in first.
    expect(await connectClient(server).from('ledger').select()).toMatchObject({
      status: 401,
      error: { code: '42501' },
    });
    const service = connectClient(server, { key: server.serviceKey });
    // Three rows, and no fourth, also show that the insert Boris tried was not kept.
    expect((await service.from('goods').select('code').order('code')).data).toHaveLength(3);
  });

  test('procedures answer a value, an object, a list or nothing', async () => {
    const { data: cable } = await goods().select('id').eq('code', 'A1').single();
    // 12.5 + 1000 + 3 makes 1015.5. With a minimum of 10 the 3 drops out, leaving 1012.5; the
    // first call shows that the argument may be left out.
    expect((await anna.rpc('total_quantity')).data).toBe(1015.5);
    expect((await anna.rpc('total_quantity', { p_minimum: 10 })).data).toBe(1012.5);
    expect((await anna.rpc('describe_goods', { p_id: cable?.id })).data).toEqual({ name: 'Кабель ВВГ', price: 12.5 });
    // A procedure that answers null still sends a body, the JSON word null.
    expect((await anna.rpc('describe_goods', { p_id: null })).data).toBeNull();
    expect((await anna.rpc('goods_named', { p_name: 'ц' })).data).toMatchObject([{ code: 'A3', quantity: 3 }]);
    expect((await anna.rpc('goods_named', { p_name: 'ц' }).single()).data).toMatchObject({ code: 'A3' });
    expect((await anna.rpc('names_and_codes')).data).toHaveLength(3);
    expect(await anna.rpc('rename_goods', { p_id: cable?.id, p_name: 'Провод' })).toMatchObject({
      status: 204,
      error: null,
    });
    expect((await goods().select('name').eq('code', 'A1').single()).data).toEqual({ name: 'Провод' });
  });

  test.each<[string, number, () => PromiseLike<unknown>]>([
    ['rows of a table', 5_000_000, () => goods().select()],
    ['rows of a procedure', 5_000_000, () => anna.rpc('goods_named', { p_name: '' })],
    [
      'a value of a procedure',
      61_000_000,
      async () => {
        const { data } = await goods().select('id').eq('code', 'A1').single();
        return anna.rpc('describe_goods', { p_id: data?.id });
      },
    ],
  ])('more than an answer may hold: %s', async (_, size, ask) => {
    // All three rows get the long name, so a list holds about 15 million letters. Repeated letters
    // are stored packed, which makes the rows look far smaller on disk than they are in an answer.
    await server.database.query("update goods set name = repeat('a', $1)", [size]);
    expect(await ask()).toMatchObject({ status: 400, error: { code: '54R00' } });
  });

  // Codes such as 22P02 and 42703 match no line of STATUS and fall back to 400. P0001 has a line
  // of its own, which must stay before the general one for P0, or a sentence meant for the user
  // would become a 500.
  test.each<[string, () => PromiseLike<unknown>, number, string]>([
    ['a duplicate', () => goods().insert({ code: 'A1', name: 'Ещё один' }), 409, '23505'],
    ['a sentence of a procedure', () => anna.rpc('rename_goods', { p_id: null, p_name: '' }), 400, 'P0001'],
    ['an unknown table', () => anna.from('nothing').select(), 404, 'PGRST205'],
    ['an unknown column', () => goods().select('nothing'), 400, '42703'],
    ['an unknown column in a filter', () => goods().select().eq('nothing', 1), 400, '42703'],
    ['an unknown column in a row', () => goods().insert({ nothing: 1 }), 400, 'PGRST204'],
    ['an unknown procedure', () => anna.rpc('nothing'), 404, 'PGRST202'],
    ['an unknown argument', () => anna.rpc('total_quantity', { nothing: 1 }), 404, 'PGRST202'],
    ['no number', () => goods().select().eq('quantity', 'many'), 400, '22P02'],
    ['no truth value', () => goods().select().eq('sold', 'perhaps'), 400, '22P02'],
    ['no id', () => goods().select().in('id', ['x']), 400, '22P02'],
    ['half a filter', () => goods().select().or('code.eq.A1,and(name'), 400, 'PGRST100'],
    ['a zero byte', () => goods().select().eq('name', 'a\u0000b'), 400, '22021'],
  ])('refused: %s', async (_, request, status, code) => {
    expect(await request()).toMatchObject({ status, error: { code } });
  });

  test('rows are ordered by values inside JSON, unless these are so long that others would wait', async () => {
    // The code always comes last, so that rows with equal values keep a fixed order.
    const ordered = (...columns: string[]) =>
      columns.reduce((query, column) => query.order(column), goods().select('code')).order('code');
    expect((await ordered('details->>shelf')).data?.[0]).toEqual({ code: 'A1' });
    expect((await ordered('details')).status).toBe(400);
    // Each text has 700,000 letters and differs from the others only in the number at its end, so
    // comparing two of them means reading them through.
    await server.database.query(
      `insert into goods (code, name, details, owner_id)
       select 'L' || number, '', jsonb_build_object('text', repeat('длинно ', 100000) || number), owner_id
       from goods, generate_series(1, 300) as number where code = 'A1'`,
    );
    // The block is tried again when an expectation fails, so one slow attempt does not decide the
    // test.
    await vi.waitFor(async () => {
      const began = performance.now();
      const { error } = await ordered(...Array.from({ length: 7 }, () => 'details->>text'));
      // A refusal and a full answer are both accepted; what matters is that neither takes long.
      expect(['54000', undefined]).toContain(error?.code);
      // Twenty seconds without that.
      expect(performance.now() - began).toBeLessThan(10_000);
    });
  });

  test('long values are compared for a second at most, and short ones that unpack to long ones count as such', async () => {
    // Each name has 2.4 million letters. The 90,000 equal letters in details pack down to very
    // little, but unpacked the 200 rows hold 18 million.
    await server.database.query(
      `insert into goods (code, name, details, owner_id)
       select 'L' || number, repeat('длинно', 400000) || number, jsonb_build_object('text', repeat('a', 90000)), owner_id
       from goods, generate_series(1, 200) as number where code = 'A1'`,
    );
    expect(await goods().select('details')).toMatchObject({ status: 400, error: { code: '54R00' } });
    // A hundred conditions are exactly as many as boundFilters allows, and without wildcards they
    // add no searched letters. Neither of those limits stops this request, so the length of the
    // stored names has to count.
    const comparisons = Array.from({ length: 100 }, (_, number) => `name.like.x${number}`).join(',');
    const began = performance.now();
    const { error } = await goods().select('code').or(comparisons);
    expect(['54000', undefined]).toContain(error?.code);
    // Half a minute without that.
    expect(performance.now() - began).toBeLessThan(10_000);
  });

  test('a request without a key, or with a forged one, is refused', async () => {
    const ask = async (headers: Record<string, string>) => {
      const answer = await fetch(`${server.url}/rest/v1/goods`, { headers });
      return [answer.status, ((await answer.json()) as { code: string }).code];
    };
    expect(await ask({})).toEqual([401, 'PGRST302']);
    // The valid guest key beside it must not rescue the request: a spoiled bearer token is
    // refused, not passed over.
    expect(await ask({ apikey: server.anonKey, authorization: `Bearer ${server.serviceKey}x` })).toEqual([
      401,
      'PGRST301',
    ]);
  });

  test('pages of other addresses may ask', async () => {
    const headers = { apikey: server.anonKey, 'access-control-request-headers': 'apikey,x-client-info' };
    const asked = await fetch(`${server.url}/rest/v1/goods`, { method: 'OPTIONS', headers });
    // The names of the headers asked for come back as they were sent.
    expect([asked.status, asked.headers.get('access-control-allow-headers')]).toEqual([204, 'apikey,x-client-info']);
    const answer = await fetch(`${server.url}/rest/v1/goods`, { headers });
    expect(answer.headers.get('access-control-allow-origin')).toBe('*');
    // Browsers hide this header from scripts of another origin unless it is exposed, and the
    // client would then find no count.
    expect(answer.headers.get('access-control-expose-headers')).toContain('Content-Range');
  });

  test('a table made meanwhile is found', async () => {
    // Made behind the server's back, after it has already answered many requests. An empty list
    // instead of PGRST205 shows that it looked again without a restart.
    await server.database.query('create table if not exists late (id int); grant select on late to authenticated;');
    expect((await anna.from('late').select()).data).toEqual([]);
  });

  test('many who ask for what does not exist cost the database no more than one', async () => {
    const sent: string[] = [];
    // Notes each statement and passes it on. Only the catalogue opened below uses it, so
    // statements of the running server are not counted.
    const query = ((sql, values) => {
      sent.push(sql);
      return server.database.query(sql, values);
    }) as TestServer['database']['query'];
    const planWith = openCatalogue({ ...server.database, query });
    // The refusal is turned into its code, so that Promise.all gathers all fifty instead of
    // failing at the first.
    const ask = () => planWith((names) => findTable(names, 'nothing')).catch(({ code }) => code);
    const refusals = await Promise.all(Array.from({ length: 50 }, ask));
    // A set of one code means that all were refused alike. The four statements are the sum for
    // fifty asks at once, so a change that lets each ask read the catalogue for itself shows up
    // here.
    expect([new Set(refusals), sent.length]).toEqual([new Set(['PGRST205']), 4]);
  });
});
