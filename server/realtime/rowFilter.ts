type Compare = (value: string | number, wanted: string | number) => boolean;

const OPERATORS: Record<string, Compare> = {
  eq: (value, wanted) => value === wanted,
  neq: (value, wanted) => value !== wanted,
  gt: (value, wanted) => value > wanted,
  gte: (value, wanted) => value >= wanted,
  lt: (value, wanted) => value < wanted,
  lte: (value, wanted) => value <= wanted,
};

export interface RowFilter {
  column: string;
  fits(row: Record<string, unknown>): boolean;
}

/** "workspace_id=eq.<id>" or "status=in.(a,b)"; undefined for a text that is no filter. */
export function readRowFilter(text: string): RowFilter | undefined {
  const [, column, operator, wanted] = text.match(/^([^=]+)=(\w+)\.(.*)$/s) ?? [];
  if (!column) return undefined;
  if (operator === 'in') {
    const list = wanted.replace(/^\(|\)$/g, '').split(',');
    return { column, fits: (row) => list.some((item) => compare(OPERATORS.eq, row[column], item)) };
  }
  const test = Object.hasOwn(OPERATORS, operator) ? OPERATORS[operator] : undefined;
  return test && { column, fits: (row) => compare(test, row[column], wanted) };
}

/** Numbers by their size, everything else by its text; nothing compares with an empty value. */
function compare(test: Compare, value: unknown, wanted: string): boolean {
  if (value === null || value === undefined) return false;
  return typeof value === 'number' ? test(value, Number(wanted)) : test(String(value), wanted);
}
