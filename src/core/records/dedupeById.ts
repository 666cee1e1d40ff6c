/** The rows in their order, the first of each id; rows without an id go. */
export function dedupeById<Row extends { id?: unknown }>(rows: readonly Row[]): Row[] {
  const seen = new Set<unknown>();
  return rows.filter(({ id }) => id && !seen.has(id) && seen.add(id));
}
