import { setTimeout as wait } from 'node:timers/promises';
import type { Database } from '../database/types.ts';
import { Refusal } from './refusal.ts';

export interface Column {
  name: string;
  type: string;
}

interface StoredColumn extends Column {
  /** A text that no index holds can have any length. */
  long: boolean;
}

export interface Table {
  name: string;
  columns: StoredColumn[];
  primaryKey: string[];
}

interface Argument extends Column {
  optional: boolean;
}

export interface Procedure {
  name: string;
  arguments: Argument[];
  answers: 'nothing' | 'value' | 'row';
  /** Answers any number of them. */
  many: boolean;
}

/** The only source of names that get into a statement: what a request calls is looked up here. */
export interface Catalogue {
  tables: Map<string, Table>;
  procedures: Procedure[];
}

/** The request names something that the catalogue lacks; a migration may have added it meanwhile. */
class UnknownName extends Refusal {}

const TABLES = `
  select relation.relname as name,
    json_agg(json_build_object(
      'name', attribute.attname,
      'type', format_type(attribute.atttypid, attribute.atttypmod),
      'long', attribute.atttypid = 'text'::regtype and not exists (
        select from pg_index where indrelid = relation.oid and attribute.attnum = any(indkey::smallint[])
      )
    ) order by attribute.attnum) as columns,
    coalesce(json_agg(attribute.attname) filter (where attribute.attnum = any(key.conkey)), '[]') as "primaryKey"
  from pg_class relation
  join pg_attribute attribute
    on attribute.attrelid = relation.oid and attribute.attnum > 0 and not attribute.attisdropped
  left join pg_constraint key on key.conrelid = relation.oid and key.contype = 'p'
  where relation.relnamespace = 'public'::regnamespace and relation.relkind in ('r', 'p', 'v', 'm')
  group by relation.relname`;

const PROCEDURES = `
  select procedure.proname as name, procedure.proretset as many,
    case
      when procedure.prorettype = 'void'::regtype then 'nothing'
      when result.typtype = 'c' or procedure.prorettype = 'record'::regtype then 'row'
      else 'value'
    end as answers,
    coalesce((
      select json_agg(json_build_object(
        'name', procedure.proargnames[argument.number],
        'type', format_type(argument.type, null),
        'optional', argument.number > procedure.pronargs - procedure.pronargdefaults
      ) order by argument.number)
      from unnest(procedure.proargtypes::oid[]) with ordinality as argument (type, number)
    ), '[]') as arguments
  from pg_proc procedure
  join pg_type result on result.oid = procedure.prorettype
  where procedure.pronamespace = 'public'::regnamespace and procedure.prokind = 'f'
    and procedure.prorettype <> 'trigger'::regtype`;

async function readCatalogue(database: Database): Promise<Catalogue> {
  const tables = await database.query<Table>(TABLES, []);
  const procedures = await database.query<Procedure>(PROCEDURES, []);
  return { tables: new Map(tables.rows.map((table) => [table.name, table])), procedures: procedures.rows };
}

/** Reading takes as long as many requests, and anybody can ask for what doesn't exist. */
const BETWEEN_READINGS = 1000;

/** Plans a statement with the names known now, and once more with fresh ones when one of them is missing. */
export function openCatalogue(database: Database) {
  let known: Promise<Catalogue> | undefined;
  let next: Promise<Catalogue> | undefined;
  let readAt = Number.NEGATIVE_INFINITY;

  /** One reading for all who miss something meanwhile. */
  function readAgain(): Promise<Catalogue> {
    next ??= wait(Math.max(0, readAt + BETWEEN_READINGS - performance.now())).then(() => {
      next = undefined;
      readAt = performance.now();
      known = readCatalogue(database);
      return known;
    });
    return next;
  }

  return async function planWith<Plan>(plan: (catalogue: Catalogue) => Plan): Promise<Plan> {
    known ??= readCatalogue(database);
    try {
      return plan(await known);
    } catch (error) {
      if (!(error instanceof UnknownName)) {
        // A failed reading must not be remembered.
        if (!(error instanceof Refusal)) known = undefined;
        throw error;
      }
      return plan(await readAgain());
    }
  };
}

export function findTable({ tables }: Catalogue, name: string): Table {
  const table = tables.get(name);
  if (table) return table;
  throw new UnknownName(404, 'PGRST205', `Could not find the table 'public.${name}' in the schema cache`);
}

export function findColumn(table: Table, name: string): StoredColumn {
  const column = table.columns.find((column) => column.name === name);
  if (column) return column;
  throw new UnknownName(400, '42703', `column ${table.name}.${name} does not exist`);
}

/** For columns that the body of a write names. */
export function findWrittenColumn(table: Table, name: string): Column {
  const column = table.columns.find((column) => column.name === name);
  if (column) return column;
  const message = `Could not find the '${name}' column of '${table.name}' in the schema cache`;
  throw new UnknownName(400, 'PGRST204', message);
}

/** The one that takes exactly the named arguments, apart from those with a default. */
export function findProcedure({ procedures }: Catalogue, name: string, given: string[]): Procedure {
  const fitting = procedures.filter(
    ({ name: called, arguments: taken }) =>
      called === name &&
      given.every((key) => taken.some((argument) => argument.name === key)) &&
      taken.every((argument) => argument.optional || given.includes(argument.name)),
  );
  if (fitting.length === 1) return fitting[0];
  const called = `public.${name}${given.length > 0 ? `(${given.join(', ')})` : ''}`;
  if (fitting.length > 1) {
    throw new Refusal(300, 'PGRST203', `Could not choose the best candidate function between: ${called}`);
  }
  const call = given.length > 0 ? called : `${called} without parameters`;
  throw new UnknownName(404, 'PGRST202', `Could not find the function ${call} in the schema cache`);
}
