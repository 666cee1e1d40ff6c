/*
 * Asks the system catalogs of a migrated database for its tables, views and functions and writes
 * the answers as one SQL text. Postgres words the definitions through its `pg_get_…` functions,
 * and `writeTable` puts the parts of one table together. The queries sort their rows by name, so
 * the same migrations give the same text and the kept file can be compared with it.
 */
import type { Database } from '../server/database/types.ts';

/** Every table with its rules, and every function, as the migrations leave them. To be read, never to be run. */
export const SCHEMA_FILE = 'supabase/schema.sql';

const HEAD = `-- Made from the migrations by \`npm run types\`, to be read: each table with its indexes, rights, access rules and
-- triggers, then the views and the functions. A change is a new migration.
`;

/**
 * What stands in one table, line by line, in the order in which Postgres keeps it; of the platform's own tables, what we
 * have added.
 */
const TABLES = `
  select name, is_ours, c.relrowsecurity as has_rules,
    (select json_agg(concat_ws(' ', quote_ident(a.attname), format_type(a.atttypid, a.atttypmod),
        case when a.attnotnull then 'not null' end,
        case when a.attidentity <> '' then 'generated always as identity' end,
        'default ' || pg_get_expr(d.adbin, d.adrelid)) order by a.attnum)
      from pg_attribute a left join pg_attrdef d on d.adrelid = a.attrelid and d.adnum = a.attnum
      where a.attrelid = c.oid and a.attnum > 0 and not a.attisdropped) as columns,
    (select json_agg(pg_get_constraintdef(oid, true) order by contype desc, conname)
      from pg_constraint where conrelid = c.oid and contype <> 'n' and contype <> 't') as constraints,
    (select json_agg(pg_get_indexdef(i.indexrelid) order by i.indexrelid::regclass::text)
      from pg_index i where i.indrelid = c.oid
        and not exists (select from pg_constraint where conindid = i.indexrelid and contype in ('p', 'u', 'x'))) as indexes,
    (select json_agg(format('grant %s on %s to %s', what, name, grantee) order by grantee, what) from (
      select grantee::regrole::text as grantee, string_agg(lower(privilege_type), ', ' order by privilege_type) as what
      from aclexplode(c.relacl) where grantee::regrole::text in ('anon', 'authenticated') group by grantee
      union all
      select grantee::regrole::text, format('%s (%s)', lower(privilege_type), string_agg(quote_ident(attname), ', ' order by attnum))
      from pg_attribute a, aclexplode(a.attacl) where a.attrelid = c.oid and grantee::regrole::text in ('anon', 'authenticated')
      group by grantee, privilege_type) as rights) as grants,
    (select json_agg(concat_ws(E'\\n  ',
        format('create policy %I on %s%s for %s to %s', p.polname, name,
          case when not p.polpermissive then ' as restrictive' end,
          case p.polcmd when 'r' then 'select' when 'a' then 'insert' when 'w' then 'update' when 'd' then 'delete' else 'all' end,
          (select string_agg(role::regrole::text, ', ') from unnest(p.polroles) as role)),
        'using (' || pg_get_expr(p.polqual, p.polrelid, true) || ')',
        'with check (' || pg_get_expr(p.polwithcheck, p.polrelid, true) || ')') order by p.polcmd, p.polname)
      from pg_policy p where p.polrelid = c.oid) as policies,
    (select json_agg(pg_get_triggerdef(pg_trigger.oid, true) order by tgname)
      from pg_trigger join pg_proc on pg_proc.oid = tgfoid
      where tgrelid = c.oid and not tgisinternal and pronamespace = 'public'::regnamespace) as triggers
  from pg_class c, format('%s.%I', c.relnamespace::regnamespace, c.relname) as name,
    lateral (select c.relnamespace = 'public'::regnamespace as is_ours) as place
  where c.relkind = 'r' and (is_ours or c.relnamespace::regnamespace::text in ('auth', 'storage', 'realtime'))
  order by is_ours desc, name`;

/**
 * A view without options has null in `reloptions`; the concatenation is then null as a whole, and
 * `format` writes nothing for it, so no empty `with ()` appears.
 */
const VIEWS = `
  select format(E'create view public.%I%s as\\n%s', relname, ' with (' || array_to_string(reloptions, ', ') || ')',
    pg_get_viewdef(oid, true)) as text
  from pg_class where relnamespace = 'public'::regnamespace and relkind = 'v' order by relname`;

/**
 * Aggregates are left out by `prokind`, because `pg_get_functiondef` fails on them, and so are
 * functions that belong to an extension (`deptype = 'e'`). The arguments decide the order of
 * functions that share a name.
 */
const FUNCTIONS = `
  select pg_get_functiondef(p.oid) as text from pg_proc p
  where p.pronamespace = 'public'::regnamespace and p.prokind in ('f', 'p')
    and not exists (select from pg_depend where objid = p.oid and deptype = 'e')
  order by p.proname, pg_get_function_identity_arguments(p.oid)`;

/**
 * One row of `TABLES`. `json_agg` over no rows gives null, not an empty list, hence the nulls
 * below.
 */
interface Table {
  name: string;
  /**
   * True for the schema `public`, false for tables of `auth`, `storage` and `realtime`.
   */
  is_ours: boolean;
  has_rules: boolean;
  columns: string[];
  constraints: string[] | null;
  indexes: string[] | null;
  grants: string[] | null;
  policies: string[] | null;
  triggers: string[] | null;
}

/**
 * A table outside `public` gets only its policies and triggers. With neither, the result is an
 * empty string, which `describeSchema` drops.
 */
function writeTable({ name, is_ours, has_rules, columns, constraints, indexes, grants, policies, triggers }: Table) {
  // Columns and constraints share one list, as in `create table`, so the comma goes between them
  // and not after the last. "Not null" is already in the column's line; the query therefore skips
  // constraints of that kind.
  const body = [...columns, ...(constraints ?? [])].map((line) => `  ${line}`).join(',\n');
  const access = has_rules ? [`alter table ${name} enable row level security`] : [];
  const own = [`create table ${name} (\n${body}\n)`, ...(indexes ?? []), ...access, ...(grants ?? [])];
  const added = [...(policies ?? []), ...(triggers ?? [])];
  // The statements arrive without a semicolon and get it here, one place for all kinds.
  return [...(is_ours ? own : []), ...added].map((statement) => `${statement};\n`).join('');
}

/**
 * Expects the migrations to have run already; it reads the database and changes nothing.
 */
export async function describeSchema(database: Database): Promise<string> {
  // A view's definition ends with a semicolon and a function's does not, so one is cut off before
  // one is added. The trim must come first: `$` matches only at the very end, and a trailing line
  // break would hide the semicolon.
  const textsOf = async (sql: string) =>
    (await database.query<{ text: string }>(sql)).rows.map(({ text }) => `${text.trim().replace(/;$/, '')};\n`);
  const tables = (await database.query<Table>(TABLES)).rows.map(writeTable).filter(Boolean);
  // Each part ends with a line break, so joining with another leaves one empty line between parts.
  return [HEAD, ...tables, ...(await textsOf(VIEWS)), ...(await textsOf(FUNCTIONS))].join('\n');
}
