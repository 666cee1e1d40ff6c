import { supabase } from '../backend/client.ts';
import { inSlices } from './idSlices.ts';
import { fetchAllPages, LONGEST_PAGE } from './pagedReads.ts';
import { sameItems } from './sameItems.ts';

export interface CardTable<Row> {
  table: string;
  /** The columns of which one moves with every change of a row. */
  version: readonly (keyof Row & string)[];
  /** Ends in a unique column. */
  order: readonly (keyof Row & string)[];
  /** How many whole rows one answer may hold without holding up the page. Shorter lists are always read whole. */
  pageSize: number;
}

const MOST_CHANGED = 500;

/** The columns of each table, as this page has seen them. What a device has known for long may lack the newest. */
const seenColumns = new Map<string, string[]>();

function noteColumns<Row extends object>(table: string, rows: readonly Row[]): readonly Row[] {
  if (rows[0]) seenColumns.set(table, Object.keys(rows[0]));
  return rows;
}

/**
 * The live or the trashed cards of a space. Those that are known and have not changed stay the same objects, and so does
 * the list when nothing has changed. Of a long list only the changes are sent: somebody with ten thousand tasks and a
 * phone would otherwise pay for all of them with every change of a colleague.
 */
export async function readCardRows<Row extends { id: string }>(
  { table, version, order, pageSize }: CardTable<Row>,
  workspaceId: string,
  isArchived: boolean,
  known: readonly Row[],
): Promise<readonly Row[]> {
  const readPages = (columns: string, size: number) =>
    fetchAllPages<Row>((first, last) => {
      const list = supabase.from(table).select(columns).eq('workspace_id', workspaceId).eq('is_archived', isArchived);
      for (const column of order) list.order(column);
      return list.range(first, last).overrideTypes<unknown[], { merge: false }>() as PromiseLike<Page<Row>>;
    }, size);
  const rows = new Map(known.map((row) => [row.id, row]));
  const isCurrent = (row: Row) => {
    const before = rows.get(row.id);
    const isWhole = before && seenColumns.get(table)?.every((column) => column in before);
    return isWhole && version.every((column) => row[column] === before[column]);
  };
  const readAll = async () =>
    noteColumns(table, await readPages('*', pageSize)).map((row) => (isCurrent(row) ? rows.get(row.id)! : row));
  if (known.length < pageSize) return keepList(known, await readAll());

  if (!seenColumns.has(table)) noteColumns(table, await readByIds<Row>(table, [known[0]!.id]));
  const versions = await readPages(['id', ...version].join(','), LONGEST_PAGE);
  const changed = versions.filter((row) => !isCurrent(row)).map(({ id }) => id);
  if (changed.length > MOST_CHANGED) return readAll();
  for (const ids of inSlices(changed)) {
    for (const row of await readByIds<Row>(table, ids)) rows.set(row.id, row);
  }
  return keepList(
    known,
    versions.flatMap(({ id }) => rows.get(id) ?? []),
  );
}

type Page<Row> = { data: Row[] | null; error: { message: string } | null };

const keepList = <Row>(known: readonly Row[], rows: Row[]): readonly Row[] => (sameItems(rows, known) ? known : rows);

const readByIds = <Row>(table: string, ids: string[]): Promise<Row[]> =>
  fetchAllPages<Row>(
    (first, last) => supabase.from(table).select('*').in('id', ids).order('id').range(first, last),
    ids.length + 1,
  );
