import { useEffect, useMemo, useState } from 'react';
import { pacedFilter } from './pacedMap.ts';

const ROWS_AT_ONCE = 1000;

/**
 * Filters a list of any length without holding up the page. Of a long one the last result stays until the next is
 * ready; undefined before the first. `test` must be stable; null keeps all rows.
 */
export function usePacedFilter<Row>(
  rows: readonly Row[] | undefined,
  test: ((row: Row) => boolean) | null,
): readonly Row[] | undefined {
  const atOnce = useMemo(() => {
    if (!rows || !test) return rows;
    return rows.length <= ROWS_AT_ONCE ? rows.filter(test) : undefined;
  }, [rows, test]);
  const [last, setLast] = useState<readonly Row[]>();
  // An empty list is mostly one that has not arrived yet: showing it for the long one would say "nothing here".
  if (atOnce && atOnce !== last && rows?.length) setLast(atOnce);

  useEffect(() => {
    if (atOnce || !rows || !test) return;
    let isWanted = true;
    void pacedFilter(rows, (row) => isWanted && test(row)).then((passed) => isWanted && setLast(passed));
    return () => {
      isWanted = false;
    };
  }, [atOnce, rows, test]);

  return atOnce ?? last;
}
