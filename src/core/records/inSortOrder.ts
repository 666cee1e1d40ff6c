/** Items of a shelf or sections in the order that people gave them; equals stay as they came. */
export const inSortOrder = <Row extends { sort_order?: number | null }>(rows: readonly Row[]): Row[] =>
  rows.toSorted((a, b) => (a.sort_order ?? 0) - (b.sort_order ?? 0));
