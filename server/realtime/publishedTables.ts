import type { Database } from '../database/types.ts';

export interface PublishedTable {
  schema: string;
  table: string;
  /** Quoted, for statements. */
  name: string;
  columns: { name: string; type: string }[];
}

interface TableRow extends PublishedTable {
  key: string[];
  is_watched: boolean;
}

/** Tables whose changes are told. Each gets its trigger when this server first meets it; the platform has none. */
export async function watchPublishedTables(database: Database): Promise<PublishedTable[]> {
  const { rows } = await database.query<TableRow>(
    `select schemaname as schema, tablename as table, format('%I.%I', schemaname, tablename) as name,
       (select json_agg(json_build_object('name', attname, 'type', typname) order by attnum)
        from pg_attribute join pg_type on pg_type.oid = atttypid
        where attrelid = class.oid and attnum > 0 and not attisdropped) as columns,
       (select json_agg(attname) from pg_index join pg_attribute on attrelid = indrelid and attnum = any (indkey)
        where indrelid = class.oid and indisprimary) as key,
       exists (select from pg_trigger where tgrelid = class.oid and tgname = 'tell_change') as is_watched
     from pg_publication_tables
     join pg_class as class on class.oid = format('%I.%I', schemaname, tablename)::regclass
     where pubname = 'supabase_realtime'`,
    [],
  );
  const watchable = rows.filter(({ key }) => key);
  for (const { name, key } of watchable.filter((table) => !table.is_watched)) {
    const columns = key.map((column) => `'${column.replaceAll("'", "''")}'`).join(', ');
    await database.query(
      `create trigger tell_change after insert or update or delete on ${name}
       for each row execute function realtime.tell_change(${columns})`,
    );
  }
  return watchable.map(({ schema, table, name, columns }) => ({ schema, table, name, columns }));
}
