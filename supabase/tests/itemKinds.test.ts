/*
 * Holds the figures of an older space against stored ones after its items are given a kind, then
 * checks the rules of that kind on a running server. The first test fills an embedded database
 * that is migrated up to a certain name, migrates it the rest of the way, and compares what tabs
 * and reports tell with a JSON file. The later tests share one server and one cast and add their
 * items to the same space, so they look items up by id or name and do not count them.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest';
import { openEmbedded } from '../../server/database/embedded.ts';
import { migrate, readSchema } from '../../server/database/migrate.ts';
import type { Database } from '../../server/database/types.ts';
import { startTestServer, type TestServer } from '../../server/testing/testServer.ts';
import { readCashBook } from '../../src/core/money/cashBook.ts';
import { sumBalances, sumOperations } from '../../src/core/money/moneyTotals.ts';
import { kindFromWords } from '../../src/core/warehouse/kindFromWords.ts';
import { isStockItem } from '../../src/core/warehouse/stockItems.ts';
import type { Asset, InventoryEvent, WarehouseSnapshot } from '../../src/core/warehouse/warehouseTypes.ts';
import { buildFinancialReport } from '../../src/reports/financialReport.ts';
import { buildStockSheet } from '../../src/reports/stockSheet.ts';
import { buildWarehouseStatement } from '../../src/reports/warehouseStatement.ts';
import { stockMovementTest } from '../../src/work/area/stock/movementDays.ts';
import { groupItems } from '../../src/work/area/stock/stockGroups.ts';
import { openAwkwardSpace } from './awkwardSpace.ts';
import { type Cast, gatherCast } from './cast.ts';
import { dataOf, refusalOf } from './people.ts';

/**
 * An aggregate without grouping gives exactly one row, so rows[0] exists for an empty table too,
 * and coalesce turns its null into an empty list.
 */
async function readAll(database: Database): Promise<WarehouseSnapshot> {
  const rowsOf = async (table: string, order: string) => {
    // Table and order go into the SQL as they are, so they must be names written in this code.
    // Ordering the assets by id is what lets two readings be compared position by position.
    const text = `select coalesce(jsonb_agg(t order by ${order}), '[]') as rows from public.${table} t`;
    return (await database.query<{ rows: never[] }>(text)).rows[0].rows;
  };
  return {
    assets: await rowsOf('assets', 'id'),
    sections: await rowsOf('asset_sections', 'sort_order'),
    events: await rowsOf('inventory_events', 'created_at desc'),
  };
}

/**
 * The s flag lets a cell run over several lines. Tags are dropped and a non-breaking space becomes
 * a plain one, so a row with a bold Касса and a 5 reads "Касса | 5".
 */
const cellsOf = (row: string): string =>
  Array.from(row.matchAll(/<t[dh][^>]*>(.*?)<\/t[dh]>/gs), ([, cell]) =>
    cell
      .replace(/<[^>]+>/g, '')
      .replace(/\s/g, ' ')
      .trim(),
  ).join(' | ');
/**
 * A missing report gives an empty list instead of an error, and the comparison of figures then
 * shows the difference.
 */
const tableRows = (report: { content: string } | null): string[] =>
  Array.from((report?.content ?? '').matchAll(/<tr[^>]*>(.*?)<\/tr>/gs), ([, row]) => cellsOf(row));

/** Whatever the tabs of stock and money and the reports tell of a space. */
async function figuresOf(data: WarehouseSnapshot) {
  const { assets, sections, events } = data;
  const balances = (items: readonly Asset[]) => items.map(({ name, quantity }) => `${name}: ${quantity}`);
  const lines = (moved: readonly InventoryEvent[]) =>
    moved.map((event) => `${event.asset_name} ${event.event_type} ${event.quantity_change}`);
  const { accounts, debts, operations } = await readCashBook(data, { from: '', to: '' });
  const groups = groupItems(assets.filter(isStockItem), sections, true);
  // The statement and the financial report share this fixed month; the stock sheet takes no
  // period.
  const march = { data, period: { from: '2026-03-01', to: '2026-03-31' } };
  // These keys, with those that sumOperations adds, are compared as a whole with the stored JSON,
  // so renaming one here means renaming it there.
  return {
    accounts: balances(accounts),
    debts: balances(debts),
    balance: sumBalances(accounts, 'RUB'),
    owed: sumBalances(debts, 'RUB'),
    ...(await sumOperations(operations, 'RUB')),
    journal: lines(operations),
    stock: Object.fromEntries(groups.map(({ section, items }) => [section?.name ?? '', balances(items)])),
    movements: lines(events.filter(stockMovementTest(new Map(assets.map((item) => [item.id, item]))))),
    stockSheet: tableRows(await buildStockSheet({ data, message: 'остатки склада' })),
    statement: tableRows(await buildWarehouseStatement({ ...march, message: 'выписка' })),
    financialReport: tableRows(await buildFinancialReport({ ...march, workspaceId: '' })),
  };
}

test('a space of before opens with the figures that it had, and devices find the same kinds', async () => {
  const database = await openEmbedded();
  try {
    const schema = readSchema('supabase');
    // Names are compared as strings. A name that begins with this very number is longer, sorts
    // after it and is left out together with later ones.
    const ofBefore = schema.migrations.filter(({ name }) => name < '20261227121737');
    await migrate(database, { ...schema, migrations: ofBefore });
    await openAwkwardSpace(database);
    const old = await readAll(database);
    // The old rows have to be read before this step, since it works on the same database.
    await migrate(database, schema);
    const now = await readAll(database);

    // Days of the running year are written without it.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.UTC(2026, 11, 27) });
    // Only Date is faked, so whatever waits on timers goes on running. Months count from zero,
    // which makes 11 December. Registered with the test, the return to the real clock happens even
    // when an expect fails.
    onTestFinished(() => void vi.useRealTimers());
    // Written by the last version that told money by its words, but for gloves whose note holds a tag of money: they are goods.
    const before = JSON.parse(readFileSync(join(import.meta.dirname, 'awkwardSpace.figures.json'), 'utf8'));
    expect(await figuresOf(now)).toEqual(before);
    const sectionName = new Map(now.sections.map(({ id, name }) => [id, name]));
    // The words as the client code reads them must lead to the kinds that the migration stored.
    // Both lists are ordered by id, so the pairs line up.
    expect(old.assets.map((item) => [item.name, kindFromWords(item, sectionName.get(item.section_id ?? ''))])).toEqual(
      now.assets.map(({ name, kind }) => [name, kind]),
    );
    // Being given a kind must not look like an edit of the item.
    expect(now.assets.map(({ updated_at }) => updated_at)).toEqual(old.assets.map(({ updated_at }) => updated_at));
  } finally {
    await database.close();
  }
});

describe('what an item is', () => {
  let server: TestServer;
  let cast: Cast;
  beforeAll(async () => {
    server = await startTestServer();
    cast = await gatherCast(server);
  });
  afterAll(() => server.close());

  // Without a kind the insert leaves the column out, and the database has to choose one itself.
  const add = (item: { name: string; kind?: string; unit?: string }) =>
    dataOf(
      cast.owner.client
        .from('assets')
        .insert({ workspace_id: cast.spaceId, ...item })
        .select('id, kind')
        .single(),
    );
  // Gives back the query unsent; it goes out when awaited, so the caller may ask for its data or
  // for its refusal.
  const change = (id: string, patch: object) =>
    cast.owner.client.from('assets').update(patch).eq('id', id).select('kind').single();

  test('is said by its writer, else told once by its words, and kept whatever it is called later', async () => {
    // The name speaks of an account, yet the kind that came with the insert wins.
    const blank = await add({ name: 'Бланк счёта', kind: 'goods' });
    const till = await add({ name: 'Касса', unit: '₽' });
    expect([blank.kind, till.kind]).toEqual(['goods', 'account']);
    const debt = { name: 'Долги', unit: '₽', category: 'Обязательство', description: 'Дали в долг' };
    expect(await dataOf(change(blank.id, debt))).toEqual({ kind: 'goods' });
    // An account keeps its kind even when its unit is no longer money and its words speak of a
    // debt.
    expect(await dataOf(change(till.id, { ...debt, unit: 'шт' }))).toEqual({ kind: 'account' });
    expect(await dataOf(change(till.id, { kind: 'debt' }))).toEqual({ kind: 'debt' });
    // Account and debt may change places, but the border between money and goods is closed in both
    // directions.
    expect(await refusalOf(change(till.id, { kind: 'goods' }))).toContain('не может стать');
    expect(await refusalOf(change(blank.id, { kind: 'account' }))).toContain('не может стать');
  });

  test('follows the choice in the form of an account on a page that knows no kinds yet', async () => {
    const till = await add({ name: 'Сейф', kind: 'account', unit: '₽' });
    const blank = await add({ name: 'Бланк', kind: 'goods' });
    // No kind is sent here. This category alone turns an account into a debt, while the shorter
    // "Обязательство" of the test above left one as it was.
    const choice = { name: 'Орлов', category: 'Долг / Обязательство' };
    expect(await dataOf(change(till.id, choice))).toEqual({ kind: 'debt' });
    expect(await dataOf(change(till.id, { name: 'Долг Орлова', category: choice.category }))).toEqual({ kind: 'debt' });
    // The choice works backwards too: another category makes the debt an account again. Goods,
    // checked next, do not follow it at all.
    expect(await dataOf(change(till.id, { category: 'Банк' }))).toEqual({ kind: 'account' });
    expect(await dataOf(change(blank.id, choice))).toEqual({ kind: 'goods' });
  });

  test('decides who sees it and how its history reads', async () => {
    const { owner, member, service, spaceId } = cast;
    // Name and unit contradict the kinds: an account counted in pieces, and goods that are called
    // a till. A rule that went by words would hide the wrong one from the member.
    const safe = await add({ name: 'Сейф', kind: 'account', unit: 'шт' });
    await add({ name: 'Касса букв', kind: 'goods' });
    const tasksOnly = service.from('team_members').update({ visible_tabs: ['tasks'] });
    await dataOf(tasksOnly.eq('member_id', member.id).select('id'));
    const seen = await dataOf(member.client.from('assets').select('name').eq('workspace_id', spaceId));
    expect(seen.map(({ name }) => name)).toContain('Касса букв');
    expect(seen.map(({ name }) => name)).not.toContain('Сейф');

    // The item is gone before its deletion is logged, so the log cannot look the kind up in the
    // assets any more. Reading with single also demands exactly one line for this id.
    await owner.client.from('assets').delete().eq('id', safe.id);
    await owner.client.rpc('log_activity', { p_entity_type: 'asset', p_entity_id: safe.id, p_action: 'deleted' });
    const line = owner.client.from('activity_log').select('details').eq('entity_id', safe.id).single();
    expect(await dataOf(line)).toEqual({ details: { kind: 'finance' } });
  });
});
