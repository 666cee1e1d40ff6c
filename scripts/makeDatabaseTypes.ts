/*
 * Runs the migrations in an embedded database and describes the result twice: as TypeScript types
 * for clients and as SQL to read. `describeDatabase` queries tables and procedures, and the
 * `write…` functions turn the rows into source text. `describeMigrations` returns the texts by
 * file and writes nothing, which lets the test compare them; only a direct run of the script
 * stores them.
 */
import { writeFileSync } from 'node:fs';
import { pathToFileURL } from 'node:url';
import { openEmbedded } from '../server/database/embedded.ts';
import { migrate, readSchema } from '../server/database/migrate.ts';
import type { Database } from '../server/database/types.ts';
import { describeSchema, SCHEMA_FILE } from './describeSchema.ts';

/** Types of the tables and procedures that clients may use, made from the migrations. */
const TYPES_FILE = 'src/core/backend/databaseTypes.ts';

/**
 * `Optional` names the columns that an insert may leave out, while an update may leave out any.
 * The keys are worked out per table in `describeDatabase`.
 */
const HEAD = `// Made from the migrations by \`npm run types\`.

interface Table<Row, Optional extends keyof Row> {
  Row: Row;
  Insert: Omit<Row, Optional> & Partial<Pick<Row, Optional>>;
  Update: Partial<Row>;
  Relationships: [];
}
`;

/**
 * Keys are Postgres's internal names (`int4`, not `integer`). A type that is absent here stops the
 * making with an error, so a new column type needs a line first.
 */
const SIMPLE_TYPES: Record<string, string> = {
  bool: 'boolean',
  int2: 'number',
  int4: 'number',
  int8: 'number',
  float8: 'number',
  numeric: 'number',
  date: 'string',
  text: 'string',
  uuid: 'string',
  timestamptz: 'string',
  // What a column of records holds is its reader's to check.
  jsonb: 'unknown',
  anyelement: 'unknown',
  void: 'undefined',
};

/**
 * Serves for columns, parameters and named results alike. Parameters always count as nullable and
 * named results never do, as `PROCEDURES` sets it.
 */
interface Field {
  name: string;
  type: string;
  nullable: boolean;
  /**
   * For a column: it has a default, is an identity or takes null. For a parameter: it has a
   * default, so with three parameters and one default only the third is optional.
   */
  optional: boolean;
  /** The only texts that the column takes. */
  choices?: string[] | null;
}

interface Procedure {
  name: string;
  parameters: Field[];
  /** Named results: of one object, or of the rows of a list. */
  results: Field[] | null;
  /**
   * The type's internal name; for a function that returns rows of a table, this is the table's
   * name.
   */
  answer: string;
  is_list: boolean;
}

const TABLES = `
  select c.relname as name, json_agg(json_build_object(
    'name', a.attname, 'type', t.typname, 'nullable', not a.attnotnull,
    'optional', a.atthasdef or a.attidentity <> '' or not a.attnotnull,
    'choices', (
      select json_agg(choice[1] order by place)
      from pg_constraint k, regexp_matches(pg_get_constraintdef(k.oid), '''([^'']+)''::text', 'g') with ordinality as found (choice, place)
      where k.conrelid = c.oid and k.contype = 'c' and k.conkey = array[a.attnum]
        and pg_get_constraintdef(k.oid) ~ '^CHECK \\(\\(\\w+ = ANY \\(ARRAY'
    )
  ) order by a.attnum) as columns
  from pg_class c
  join pg_attribute a on a.attrelid = c.oid and a.attnum > 0 and not a.attisdropped
  join pg_type t on t.oid = a.atttypid
  where c.relnamespace = 'public'::regnamespace and c.relkind = 'r'
    and has_any_column_privilege('authenticated', c.oid, 'select')
  group by c.relname order by c.relname`;

// Whatever only access rules ask is no call of a client.
const PROCEDURES = `
  select p.proname as name, p.proretset as is_list, answer.typname as answer,
    coalesce(json_agg(parameter order by place) filter (where parameter ->> 'mode' = 'i'), '[]') as parameters,
    json_agg(parameter order by place) filter (where parameter ->> 'mode' in ('o', 't')) as results
  from pg_proc p
  join pg_type answer on answer.oid = p.prorettype
  left join lateral (
    select place, json_build_object(
      'name', p.proargnames[place], 'type', t.typname, 'mode', coalesce(p.proargmodes[place], 'i'),
      'nullable', coalesce(p.proargmodes[place], 'i') = 'i', 'optional', place > p.pronargs - p.pronargdefaults
    ) as parameter
    from unnest(coalesce(p.proallargtypes, p.proargtypes::oid[])) with ordinality as argument (type, place)
    join pg_type t on t.oid = argument.type
  ) as parameters on true
  where p.pronamespace = 'public'::regnamespace and has_function_privilege('authenticated', p.oid, 'execute')
    and p.provolatile <> 'i'
    and not exists (select from pg_depend where refobjid = p.oid and classid = 'pg_policy'::regclass)
  group by p.oid, p.proname, answer.typname order by p.proname`;

/**
 * Postgres names an array type after its element with an underscore in front: `_text` becomes
 * `string[]`.
 */
function typeOf(name: string): string {
  if (name.startsWith('_')) return `${typeOf(name.slice(1))}[]`;
  const type = SIMPLE_TYPES[name];
  if (!type) throw new Error(`SIMPLE_TYPES has no line for ${name}`);
  return type;
}

/**
 * Brings its own leading space, because the long form starts on a new line right after the colon.
 * Up to 100 characters it gives ` 'a' | 'b' | null`; beyond that each text gets a line, and the
 * null stays on the last.
 */
function writeChoices(choices: readonly string[], orNull: string, indent: string): string {
  const texts = choices.map((choice) => `'${choice}'`);
  const line = ` ${texts.join(' | ')}${orNull}`;
  return line.length <= 100 ? line : texts.map((text) => `\n${indent}| ${text}`).join('') + orNull;
}

/**
 * With `areSent`, the fields are arguments: optional ones get a question mark, and arrays become
 * `readonly` so that callers may pass either kind. Rows go without the mark, since a column that
 * is optional on insert is still present when read.
 */
function writeFields(fields: Field[], indent: string, areSent = false): string {
  const lines = fields.map(({ name, type, nullable, optional, choices }) => {
    const mark = areSent && optional ? '?' : '';
    // `unknown` includes null already. An array of it does not, so `_jsonb` still becomes
    // `unknown[] | null`.
    const orNull = nullable && typeOf(type) !== 'unknown' ? ' | null' : '';
    const sent = areSent && type.startsWith('_') ? 'readonly ' : '';
    if (choices) return `${indent}  ${name}${mark}:${writeChoices(choices, orNull, `${indent}    `)};\n`;
    return `${indent}  ${name}${mark}: ${sent}${typeOf(type)}${orNull};\n`;
  });
  return `{\n${lines.join('')}${indent}}`;
}

function writeAnswer({ name, answer, results, is_list }: Procedure, tables: string[]): string {
  // Postgres lets everyone execute a new function by default, so a trigger function turns up among
  // the procedures until a migration revokes that right.
  if (answer === 'trigger') throw new Error(`Revoke execute on ${name} from public, anon, authenticated`);
  // Named results come first, because a function with several of them answers with `record`, for
  // which `typeOf` would throw. A table counts only if clients may select from it; the name of
  // another one ends in the same error.
  const one = results
    ? writeFields(results, '        ')
    : tables.includes(answer)
      ? `Tables['${answer}']['Row']`
      : typeOf(answer);
  return is_list ? `${one}[]` : one;
}

function wrapKeys(names: string[]): string {
  const keys = names.map((name) => `'${name}'`);
  const line = keys.join(' | ');
  // With the indent of 4, a line of 116 makes 120 characters. No optional column gives an empty
  // line, and `never` takes its place.
  return line.length <= 116 ? `    ${line || 'never'}` : keys.map((key) => `    | ${key}`).join('\n');
}

export async function describeDatabase(database: Database): Promise<string> {
  const tables = (await database.query<{ name: string; columns: Field[] }>(TABLES)).rows;
  const procedures = (await database.query<Procedure>(PROCEDURES)).rows;
  const names = tables.map(({ name }) => name);
  const tableTypes = tables.map(({ name, columns }) => {
    // With `id` by default, a required `title` and a nullable `note`, this leaves `'id' | 'note'`.
    const optional = columns.filter((column) => column.optional).map((column) => column.name);
    return `  ${name}: Table<\n    ${writeFields(columns, '    ')},\n${wrapKeys(optional)}\n  >;\n`;
  });
  const procedureTypes = procedures.map((procedure) => {
    // Without parameters the type refuses any key, where a plain `{}` would accept nearly
    // everything.
    const values = procedure.parameters.length
      ? writeFields(procedure.parameters, '        ', true)
      : 'Record<PropertyKey, never>';
    return `      ${procedure.name}: {\n        Args: ${values};\n        Returns: ${writeAnswer(procedure, names)};\n      };\n`;
  });
  return `${HEAD}
export type Tables = {
${tableTypes.join('')}};

export type Database = {
  public: {
    Tables: Tables;
    Views: Record<never, never>;
    Functions: {
${procedureTypes.join('')}    };
  };
};
`;
}

/** What is made from the migrations, by file. */
export async function describeMigrations(): Promise<Record<string, string>> {
  // Opened outside the `try`: if this fails, there is nothing to close. After it, the database is
  // closed even when a migration or a query throws.
  const database = await openEmbedded();
  try {
    await migrate(database, readSchema('supabase'));
    return { [TYPES_FILE]: await describeDatabase(database), [SCHEMA_FILE]: await describeSchema(database) };
  } finally {
    await database.close();
  }
}

// True only when the script is started directly. Without this condition, the test's import would
// overwrite the kept files before comparing them.
if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href) {
  // Both texts are finished before the first is written, so an error while making them leaves both
  // files as they were.
  for (const [file, text] of Object.entries(await describeMigrations())) {
    writeFileSync(file, text);
    console.log(`${file}: ${text.split('\n').length} lines`);
  }
}
