import type { Database } from '../database/types.ts';
import { type ReadableTable, readingFunction } from './readingFunction.ts';

export interface PublishedTable {
  schema: string;
  table: string;
  /** Quoted for statements, like the names of the two functions. */
  name: string;
  columns: { name: string; type: string }[];
  /** Made by `readingFunction`. */
  reading: string;
  /** The backend's `<table>_readers(row)`, if it has one: the ids of all users who could read a row. */
  readers: string | null;
}

interface TableRow extends PublishedTable, ReadableTable {
  is_watched: boolean;
}

const TABLES = `
  select schemaname as schema, tablename as table, format('%I.%I', schemaname, tablename) as name,
    format('realtime.%I', 'read_' || schemaname || '_' || tablename) as reading,
    to_regprocedure(format('%1$I.%2$I(%1$I.%3$I)', schemaname, tablename || '_readers', tablename))::regproc::text
      as readers,
    realtime.reading_rules(class.oid) as rules,
    (select json_agg(json_build_object('name', attname, 'type', typname) order by attnum)
     from pg_attribute join pg_type on pg_type.oid = atttypid
     where attrelid = class.oid and attnum > 0 and not attisdropped) as columns,
    (select json_agg(attname) from pg_index join pg_attribute on attrelid = indrelid and attnum = any (indkey)
     where indrelid = class.oid and indisprimary) as key,
    exists (select from pg_trigger where tgrelid = class.oid and tgname = 'tell_change') as is_watched
  from pg_publication_tables
  join pg_class as class on class.oid = format('%I.%I', schemaname, tablename)::regclass
  where pubname = 'supabase_realtime'`;

/** Tables whose changes are told. Each gets its trigger and its reading function here; the platform has neither. */
export async function watchPublishedTables(database: Database): Promise<PublishedTable[]> {
  const tables = (await database.query<TableRow>(TABLES, [])).rows.filter(({ key }) => key);
  await database.transaction(async (statements) => {
    for (const table of tables) {
      if (!table.is_watched) await statements.query(tellingTrigger(table));
      await statements.query(readingFunction(table.reading, table));
    }
  });
  return tables;
}

function tellingTrigger({ name, key }: TableRow): string {
  const columns = key.map((column) => `'${column.replaceAll("'", "''")}'`).join(', ');
  return `create trigger tell_change after insert or update or delete on ${name}
    for each row execute function realtime.tell_change(${columns})`;
}
