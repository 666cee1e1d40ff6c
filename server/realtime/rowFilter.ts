import type { PublishedTable } from './publishedTables.ts';

type Compare = (value: string | number, wanted: string | number) => boolean;

const OPERATORS: Record<string, Compare> = {
  eq: (value, wanted) => value === wanted,
  neq: (value, wanted) => value !== wanted,
  gt: (value, wanted) => value > wanted,
  gte: (value, wanted) => value >= wanted,
  lt: (value, wanted) => value < wanted,
  lte: (value, wanted) => value <= wanted,
};

const LONGEST_FILTER = 4096;
const LONGEST_LIST = 100;

export interface RowFilter {
  /** In letters. */
  length: number;
  column: string;
  /** Set when it asks for certain values of an id column. */
  ids?: string[];
  fits(row: Record<string, unknown>): boolean;
}

/** "workspace_id=eq.<id>" or "status=in.(a,b)"; undefined for a text that is no filter on one of these columns. */
export function readRowFilter(text: string, columns: PublishedTable['columns']): RowFilter | undefined {
  const [, column, operator, wanted] = (text.length <= LONGEST_FILTER && text.match(/^([^=]+)=(\w+)\.(.*)$/s)) || [];
  const type = columns.find(({ name }) => name === column)?.type;
  if (!type) return undefined;
  if (operator === 'eq' || operator === 'in') {
    const list = operator === 'eq' ? [wanted] : wanted.replace(/^\(|\)$/g, '').split(',');
    if (list.length > LONGEST_LIST) return undefined;
    const ids = type === 'uuid' || /(^|_)id$/.test(column) ? list : undefined;
    const wantedValues = new Set<unknown>([...list, ...list.map(Number)]);
    const fits = ({ [column]: value }: Record<string, unknown>) =>
      value !== null && value !== undefined && wantedValues.has(typeof value === 'number' ? value : String(value));
    return { length: text.length, column, ids, fits };
  }
  const test = Object.hasOwn(OPERATORS, operator) ? OPERATORS[operator] : undefined;
  return test && { length: text.length, column, fits: (row) => compare(test, row[column], wanted) };
}

/** Numbers by their size, everything else by its text; nothing compares with an empty value. */
function compare(test: Compare, value: unknown, wanted: string): boolean {
  if (value === null || value === undefined) return false;
  return typeof value === 'number' ? test(value, Number(wanted)) : test(String(value), wanted);
}
