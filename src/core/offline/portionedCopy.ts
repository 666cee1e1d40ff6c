import { getSnapshot, putSnapshot } from './snapshots.ts';

/**
 * The device's copy of a long list, in portions of `size` rows of which the last one is not full: to copy ten thousand
 * rows in or out at once would hold up whoever is typing. Only portions in which something has changed are written.
 */
export function portionedCopy<Row>(key: string, size: number, isSame: (a: Row, b: Row) => boolean = Object.is) {
  return {
    async read(): Promise<readonly Row[] | null> {
      const rows: Row[] = [];
      for (let first = 0; ; first += size) {
        const portion = (await getSnapshot<Row[]>(`${key}:${first}`))?.data;
        if (!Array.isArray(portion)) return first === 0 ? null : rows;
        rows.push(...portion);
        if (portion.length < size) return rows;
      }
    },

    async write(rows: readonly Row[], stored?: readonly Row[]): Promise<void> {
      for (let first = 0; first <= rows.length; first += size) {
        const portion = rows.slice(first, first + size);
        const before = stored && first <= stored.length ? stored.slice(first, first + size) : null;
        const isStored =
          before?.length === portion.length && portion.every((row, index) => isSame(row, before[index]!));
        if (!isStored) await putSnapshot(`${key}:${first}`, portion);
      }
    },
  };
}
