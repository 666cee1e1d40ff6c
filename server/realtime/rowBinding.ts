import type { PublishedTable } from './publishedTables.ts';
import { type RowFilter, readRowFilter } from './rowFilter.ts';

/** One kind of row change that a channel asked for. */
export interface RowBinding {
  id: number;
  event: string;
  schema: string;
  table?: string;
  filter?: RowFilter;
}

/** A changed row as the trigger tells it. */
export interface RowChange {
  schema: string;
  table: string;
  type: 'INSERT' | 'UPDATE' | 'DELETE';
  at: string;
  key: Record<string, unknown>;
  /** Only the short ones. */
  values: Record<string, unknown>;
}

/** Undefined when no change could ever fit: no such table is told, or its filter cannot be read. */
export function readRowBinding(
  asked: Record<string, unknown>,
  id: number,
  tables: PublishedTable[],
): RowBinding | undefined {
  const { event, schema, table, filter } = asked;
  const source = tables.find((known) => known.schema === schema && (!table || known.table === table));
  const readFilter = typeof filter === 'string' && filter ? readRowFilter(filter) : undefined;
  if (!source || (filter && !readFilter)) return undefined;
  if (readFilter && !source.columns.some(({ name }) => name === readFilter.column)) return undefined;
  return {
    id,
    event: String(event ?? '*').toUpperCase(),
    schema: source.schema,
    table: table ? source.table : undefined,
    filter: readFilter,
  };
}

export function wantsChange({ event, schema, table, filter }: RowBinding, change: RowChange): boolean {
  return (
    (event === '*' || event === change.type) &&
    schema === change.schema &&
    (!table || table === change.table) &&
    (!filter || filter.fits(change.values))
  );
}
