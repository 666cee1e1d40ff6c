import { supabase } from '../backend/client.ts';
import { type OfflineMutation, readLiveMutations } from '../offline/queueStore.ts';
import { groupBy } from '../records/groupBy.ts';
import { fetchAllPages, TOO_MUCH_AT_ONCE } from '../records/pagedReads.ts';
import { type ListName, newestFirst, type Portion, type Portions, portionOf, WAREHOUSE_TABLES } from './portions.ts';
import { applyUnsent } from './unsentWrites.ts';
import type { WarehouseSnapshot } from './warehouseTypes.ts';

export interface PortionVersion {
  list: ListName;
  name: string;
  /** How many rows it has. */
  size: number;
  version: string;
}

/** What one answer may hold, so that receiving, parsing and storing it does not hold up the page of a phone. */
const ROWS_AT_ONCE = 500;

export async function readVersions(workspaceId: string, withMovements: boolean): Promise<PortionVersion[]> {
  const asked = { p_workspace_id: workspaceId, p_with_movements: withMovements };
  const { data, error } = await supabase.rpc('warehouse_versions', asked);
  if (error) throw new Error(error.message);
  return data as unknown as PortionVersion[];
}

/** The names of the portions in which the device differs from the server, in batches of one request each; the newest days first. */
export async function findStalePortions(
  workspaceId: string,
  list: ListName,
  known: ReadonlyMap<string, Portion>,
  versions: readonly PortionVersion[],
): Promise<string[][]> {
  const onServer = new Map(versions.filter((portion) => portion.list === list).map((one) => [one.name, one]));
  const unsent = insertsOf(list, await readLiveMutations(workspaceId)).map(({ payload }) =>
    portionOf(list, payload as { id: string }),
  );
  const isCurrent = (name: string) => onServer.has(name) && onServer.get(name)?.version === known.get(name)?.version;

  const batches: string[][] = [];
  let room = 0;
  const names = new Set([...onServer.keys(), ...known.keys(), ...unsent]);
  for (const name of [...names].sort().reverse()) {
    if (isCurrent(name)) continue;
    const size = onServer.get(name)?.size ?? 0;
    if (batches.length === 0 || size > room) {
      batches.push([]);
      room = ROWS_AT_ONCE;
    }
    batches.at(-1)?.push(name);
    room -= size;
  }
  return batches;
}

/** The named portions as the server has them, with what this device has written and not yet sent. */
export async function readPortions(workspaceId: string, list: ListName, names: string[]): Promise<Portions> {
  const asked = { p_workspace_id: workspaceId, p_list: list, p_names: names };
  const { data, error } = await supabase.rpc('warehouse_portions', asked);
  if (error?.code === TOO_MUCH_AT_ONCE && names.length > 1) {
    const middle = Math.ceil(names.length / 2);
    const newer = await readPortions(workspaceId, list, names.slice(0, middle));
    return new Map([...newer, ...(await readPortions(workspaceId, list, names.slice(middle)))]);
  }
  if (error && error.code !== TOO_MUCH_AT_ONCE) throw new Error(error.message);
  const read = error
    ? [await readHugePortion(workspaceId, list, names[0]!)]
    : (data as unknown as (Portion & { name: string })[]);

  const unsent = await readLiveMutations(workspaceId);
  const document = { assets: [], sections: [], events: [], [list]: read.flatMap(({ rows }) => rows) };
  const touched = await applyUnsent(workspaceId, list, document as WarehouseSnapshot, unsent);

  const rowsOf = groupBy<Portion['rows'][number], string>(document[list], (row) => portionOf(list, row));
  return new Map(
    names.map((name) => {
      const rows = rowsOf.get(name) ?? [];
      if (list === 'events') rows.sort(newestFirst);
      // Without a version it is read again, also when the server refuses the write and so never changes.
      const isOwn = rows.some(({ id }) => touched.has(id));
      return [name, { rows, version: isOwn ? undefined : read.find((portion) => portion.name === name)?.version }];
    }),
  );
}

const idOf = (start: string, fill: string): string =>
  start.padEnd(32, fill).replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');

/** One day of movements can hold more text than an answer. Its version is from before, so what changes meanwhile is read again. */
async function readHugePortion(workspaceId: string, list: ListName, name: string): Promise<Portion & { name: string }> {
  const versions = await readVersions(workspaceId, true);
  const rows = await fetchAllPages<Portion['rows'][number]>((first, last) => {
    const all = supabase.from(WAREHOUSE_TABLES[list]).select('*').eq('workspace_id', workspaceId);
    const withIds = () => all.gte('id', idOf(name, '0')).lte('id', idOf(name, 'f'));
    const named = {
      sections: () => all,
      assets: withIds,
      deletedItems: withIds,
      events: () => all.gte('created_at', `${name}T00:00:00Z`).lte('created_at', `${name}T23:59:59.999999Z`),
    }[list]();
    return named.order('id').range(first, last).returns<Portion['rows'][number][]>();
  });
  // Of a deleted item, the row holds what it was.
  const whole = rows.map((row) => ('item' in row ? { ...row, ...Object(row.item) } : row));
  const version = versions.find((portion) => portion.list === list && portion.name === name)?.version;
  return { name, rows: whole, version };
}

const insertsOf = (list: ListName, entries: readonly OfflineMutation[]): OfflineMutation[] =>
  entries.filter(({ table, op }) => table === WAREHOUSE_TABLES[list] && op === 'insert');
