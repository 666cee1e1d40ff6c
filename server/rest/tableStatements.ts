import type { Statement } from '../database/types.ts';
import { type Catalogue, type Column, findTable, findWrittenColumn, type Table } from './catalogue.ts';
import { Refusal } from './refusal.ts';
import type { SentRows } from './sentRows.ts';
import { conditions, isPacked, order, quote, selectedColumns, selection, source, Values } from './statement.ts';
import type { TableRequest } from './tableRequest.ts';

/** In bytes. A thousand shorter ones are no burden. */
const LONG_ROW = 10_000;

/** `body` is made by the database: times and numbers then have the form that clients send back in filters. */
export function rowsAnswer(rows: string, single: boolean, fits = 'true'): string {
  const list = `json_agg(${rows}) filter (where ${fits})`;
  return `${single ? `(${list} -> 0)` : `coalesce(${list}, '[]')`}::text as body, count(*)::int as rows`;
}

/** Whether a row of this size still fits into the answer. Only long ones are counted. */
export function fitsIfLong(size: string): string {
  return `case when ${size} > ${LONG_ROW} then rest.fits(${size}) else true end`;
}

/** By sizes that cost no reading. */
function fitsIn(rows: string, columns: readonly Column[]): string {
  const sizes = columns.flatMap(({ name, type }) => {
    const value = `${rows}.${quote(name)}`;
    if (type === 'text') return `coalesce(octet_length(${value}), 0)`;
    // Compressed, a few hundred bytes may hold a hundred thousand.
    return isPacked(type)
      ? `case when pg_column_size(${value}) > 1000 or pg_column_compression(${value}) <> '' then length(${value}::text) else 0 end`
      : [];
  });
  if (sizes.length === 0) return 'true';
  return fitsIfLong(sizes.join(' + '));
}

export function readRows(catalogue: Catalogue, name: string, request: TableRequest): Statement {
  const table = findTable(catalogue, name);
  const values = new Values();
  const where = conditions(table, request.filters, values);
  const columns = selectedColumns(table, request.select);
  const page = `select ${selection(columns)} from ${source(table)}${where}${order(table, request.order, values)} limit ${request.limit} offset ${request.offset}`;
  const total = request.counted ? `, (select count(*)::int from ${source(table)}${where}) as total` : '';
  return {
    sql: `with found as (${page}) select ${rowsAnswer('found', request.single, fitsIn('found', columns))}${total} from found`,
    values: values.list,
  };
}

/** The columns that a write names, quoted, alone and with their types. */
function writtenColumns(table: Table, { columns }: TableRequest, { keys }: SentRows) {
  const written = (columns ?? keys).map((key) => findWrittenColumn(table, key));
  return {
    names: written.map(({ name }) => quote(name)),
    types: written.map(({ name, type }) => `${quote(name)} ${type}`).join(', '),
  };
}

export function insertRows(catalogue: Catalogue, name: string, request: TableRequest, sent: SentRows): Statement {
  const table = findTable(catalogue, name);
  const values = new Values();
  const { names, types } = writtenColumns(table, request, sent);
  const json = `${values.bind(sent.isList ? sent.json : `[${sent.json}]`)}::json`;
  // Rows without any value consist of their defaults.
  const rows =
    names.length > 0
      ? `(${names}) select ${names} from json_to_recordset(${json}) as sent (${types}) where rest.counts(0)`
      : `select from json_array_elements(${json}) where rest.counts(0)`;
  return written(table, request, `insert into ${source(table)} ${rows}${onConflict(table, request, names)}`, values);
}

function onConflict(table: Table, { duplicates, conflictColumns }: TableRequest, names: string[]): string {
  const key = conflictColumns?.map((name) => findWrittenColumn(table, name).name) ?? table.primaryKey;
  if (duplicates === 'refuse' || key.length === 0) return '';
  const target = ` on conflict (${key.map(quote)})`;
  if (duplicates === 'ignore' || names.length === 0) return `${target} do nothing`;
  return `${target} do update set ${names.map((name) => `${name} = excluded.${name}`)} where rest.counts(${storedSize(table)})`;
}

export function updateRows(catalogue: Catalogue, name: string, request: TableRequest, sent: SentRows): Statement {
  const table = findTable(catalogue, name);
  const values = new Values();
  const { names, types } = writtenColumns(table, request, sent);
  const changes = names.map((name) => `${name} = sent.${name}`);
  const rows = `json_to_record(${values.bind(sent.json)}::json) as sent (${types})`;
  const sql = `update ${source(table)} set ${changes} from ${rows}`;
  const size = `${values.bind(String(sent.json.length))}::int`;
  return written(table, request, sql + someRows('UPDATE', table, request, values, size), values);
}

export function deleteRows(catalogue: Catalogue, name: string, request: TableRequest): Statement {
  const table = findTable(catalogue, name);
  const values = new Values();
  return written(table, request, `delete from ${source(table)}${someRows('DELETE', table, request, values)}`, values);
}

/** A forgotten filter must not change a whole table. */
function someRows(verb: string, table: Table, { filters }: TableRequest, values: Values, sentSize = '0'): string {
  if (filters.length === 0) throw new Refusal(400, '21000', `${verb} requires a WHERE clause`);
  return `${conditions(table, filters, values)} and rest.counts(${sentSize} + ${storedSize(table)})`;
}

/** Of a row's long values, by what costs no reading. */
function storedSize({ columns }: Table): string {
  const sizes = columns.flatMap(({ name, type, long }) =>
    long || isPacked(type) ? `coalesce(pg_column_size(t.${quote(name)}), 0)` : [],
  );
  return sizes.join(' + ') || '0';
}

function written(table: Table, request: TableRequest, sql: string, values: Values): Statement {
  if (!request.returned) return { sql, values: values.list };
  const columns = selectedColumns(table, request.select);
  const rows = `${sql} returning ${selection(columns)}`;
  return {
    sql: `with changed as (${rows}) select ${rowsAnswer('changed', request.single, fitsIn('changed', columns))} from changed`,
    values: values.list,
  };
}
