import { type Column, findColumn, type Table } from './catalogue.ts';
import type { Comparison, Filter } from './filter.ts';
import { longestSearchedText } from './filterBounds.ts';
import { malformed, Refusal, tooIntricate } from './refusal.ts';

const MOST_JSON_STEPS = 8;
const MOST_ORDER_TERMS = 8;
const LONGEST_SORT_KEY = 200;

/** Values of a request get into its statement by number only. */
export class Values {
  readonly list: string[] = [];

  bind(value: string): string {
    this.list.push(value);
    return `$${this.list.length}`;
  }
}

/** For names out of the catalogue. */
export function quote(name: string): string {
  return `"${name.replaceAll('"', '""')}"`;
}

/** All statements call the table of the request `t`. */
export function source(table: Table): string {
  return `public.${quote(table.name)} as t`;
}

const SYMBOLS: Record<Comparison, string> = {
  eq: '=',
  neq: '<>',
  gt: '>',
  gte: '>=',
  lt: '<',
  lte: '<=',
  like: 'like',
  ilike: 'ilike',
};

export function conditions(table: Table, filters: Filter[], values: Values): string {
  return filters.length === 0
    ? ''
    : ` where ${filters.map((filter) => condition(table, filter, values)).join(' and ')}`;
}

function condition(table: Table, filter: Filter, values: Values): string {
  const sql = positive(table, filter, values);
  return filter.not ? `not (${sql})` : sql;
}

function positive(table: Table, filter: Filter, values: Values): string {
  switch (filter.kind) {
    case 'all':
    case 'any':
      return `(${filter.parts.map((part) => condition(table, part, values)).join(filter.kind === 'all' ? ' and ' : ' or ')})`;
    case 'is':
      return `${place(table, filter.column, values)} is ${filter.state.replace('_', ' ')}`;
    case 'in':
      return `${compared(table, filter.column, 'eq', values)} = any(${values.bind(arrayText(filter.values))})`;
    case 'compare': {
      const isPattern = filter.operator === 'like' || filter.operator === 'ilike';
      // The asterisk spares clients the escaping of the percent sign.
      const value = isPattern ? filter.value.replaceAll('*', '%') : filter.value;
      const longest = longestSearchedText(filter);
      const stored = longest
        ? `rest.searchable(${place(table, filter.column, values)}, ${longest})`
        : compared(table, filter.column, filter.operator, values);
      return `${stored} ${SYMBOLS[filter.operator]} ${values.bind(value)}`;
    }
  }
}

/** Each comparison unpacks a long value anew. Only texts of different lengths are known to differ without that. */
function compared(table: Table, text: string, operator: Comparison, values: Values): string {
  const column = table.columns.find(({ name }) => name === text);
  const isUnpacked = column?.long ? !/^n?eq$/.test(operator) : isPacked(column?.type ?? '');
  const stored = place(table, text, values);
  return isUnpacked ? `rest.in_time(${stored})` : stored;
}

/** Types whose values may have any size, texts apart. */
export function isPacked(type: string): boolean {
  return /^json|\[\]$/.test(type);
}

function arrayText(values: string[]): string {
  return `{${values.map((value) => `"${value.replace(/["\\]/g, '\\$&')}"`).join(',')}}`;
}

/** A column, or a value inside a JSON column: `details->>workspace_id`. */
function place(table: Table, text: string, values: Values): string {
  const [name, ...steps] = text.split(/(->>?)/);
  if (steps.length / 2 > MOST_JSON_STEPS) throw tooIntricate(`${MOST_JSON_STEPS} steps into a JSON value`);
  const column = findColumn(table, name);
  let sql = `t.${quote(column.name)}`;
  for (let step = 0; step < steps.length; step += 2) {
    const key = steps[step + 1];
    sql += ` ${steps[step]} ${values.bind(key)}::${/^-?\d{1,9}$/.test(key) ? 'int' : 'text'}`;
  }
  return steps.length > 0 ? `rest.in_time(${sql})` : sql;
}

/** Of a text only its beginning: each row is compared with many others. */
function sortKey(table: Table, text: string, values: Values): string {
  const [name, ...steps] = text.split(/(->>?)/);
  const { type, long } = findColumn(table, name);
  const isJson = steps.length > 0 ? steps.at(-2) === '->' : type.startsWith('json');
  if (isJson) throw new Refusal(400, 'PGRST100', `Rows can't be ordered by the JSON value ${text.slice(0, 200)}`);
  const key = place(table, text, values);
  return steps.length > 0 || long ? `rest.in_time(left(${key}, ${LONGEST_SORT_KEY}))` : key;
}

export function order(table: Table, text: string | null, values: Values): string {
  if (!text) return '';
  const asked = text.split(',');
  if (asked.length > MOST_ORDER_TERMS) throw tooIntricate(`${MOST_ORDER_TERMS} columns to order by`);
  const terms = asked.map((term) => {
    const match = term.match(/^([^.]+)(?:\.(asc|desc))?(?:\.nulls(first|last))?$/);
    if (!match) throw malformed('order', text);
    const [, column, direction = 'asc', nulls] = match;
    return `${sortKey(table, column, values)} ${direction}${nulls ? ` nulls ${nulls}` : ''}`;
  });
  return ` order by ${terms.join(', ')}`;
}

/** Those that come back, by the names that the client asked for. */
export function selectedColumns(table: Table, text: string | null): Column[] {
  const names = (text || '*').split(',').map((name) => name.trim());
  const columns = names.flatMap((name): Column[] => (name === '*' ? table.columns : [findColumn(table, name)]));
  return [...new Set(columns)];
}

export function selection(columns: readonly Column[]): string {
  return columns.map(({ name }) => `t.${quote(name)}`).join(', ');
}
