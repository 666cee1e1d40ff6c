import type { PublishedTable } from './publishedTables.ts';
import { type RowFilter, readRowFilter } from './rowFilter.ts';

/** One kind of row change that a channel asked for. */
export interface RowBinding {
  id: number;
  event: string;
  /** One, or all of a schema. */
  tables: PublishedTable[];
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

const EVENTS = ['*', 'INSERT', 'UPDATE', 'DELETE'];

/** Undefined when no change could ever fit: no such table or event is told, or its filter cannot be read. */
export function readRowBinding(
  asked: Record<string, unknown>,
  id: number,
  published: PublishedTable[],
): RowBinding | undefined {
  const event = String(asked.event ?? '*').toUpperCase();
  const tables = published.filter(
    ({ schema, table }) => schema === asked.schema && (!asked.table || table === asked.table),
  );
  if (tables.length === 0 || !EVENTS.includes(event)) return undefined;
  if (!asked.filter) return { id, event, tables };
  const filter = readRowFilter(String(asked.filter), tables[0].columns);
  return filter && { id, event, tables, filter };
}

/** Of a deleted row only ids can be asked for: a filter on anything else would let a listener guess its values. */
export function wantsChange({ event, tables, filter }: RowBinding, change: RowChange): boolean {
  return (
    (event === '*' || event === change.type) &&
    tables.some(({ schema, table }) => schema === change.schema && table === change.table) &&
    (!filter || ((change.type !== 'DELETE' || filter.ids !== undefined) && filter.fits(change.values)))
  );
}
