import type { SheetField } from '../../../core/files/text/sheetTable.ts';
import { valuesOf, writtenNumber } from './writtenNumbers.ts';

type Line = readonly SheetField[];

/** One sum may come about by chance, three of them don't. */
const PROVEN_SUMS = 3;
const ROUNDING = 0.005;

/**
 * The lines that only add up those below them, as programs for accounting write the name of a warehouse or a group above
 * its goods. Taken for an item, such a line would double the stock.
 */
export function findGroupTotals(table: readonly Line[]): ReadonlySet<Line> {
  const figures = readFigures(table);
  const totals = new Set<Line>();
  /** The nearest line last. */
  const below: number[] = [];
  // From below: a group of groups adds up what they hold, and not the groups, too.
  for (let at = table.length - 1; at >= 0; at -= 1) {
    if (addsUp(at, below, table, figures)) totals.add(table[at]);
    else below.push(at);
  }
  return totals;
}

/** The numbers of each line by their columns; 0 where there is none. */
function readFigures(table: readonly Line[]): number[][] {
  const figures = table.map((line) => line.map(() => 0));
  const width = Math.max(0, ...table.map((line) => line.length));
  for (let column = 0; column < width; column += 1) {
    const cells = table.flatMap((line, at) => {
      const number = line[column] && writtenNumber(line[column]);
      return number ? [{ at, number, unit: number.unit }] : [];
    });
    for (const [index, value] of valuesOf(cells).entries()) figures[cells[index].at][column] = value ?? 0;
  }
  return figures;
}

function addsUp(at: number, below: readonly number[], table: readonly Line[], figures: readonly number[][]): boolean {
  const wanted = figures[at];
  const isProven = new Set(wanted.filter(Boolean)).size >= PROVEN_SUMS;
  /** Goods have a unit or a number of their own; a group has none. */
  const blank = table[at].findIndex(({ text }) => !text);
  if (!isProven && (blank < 0 || !wanted.some(Boolean))) return false;
  const sums = wanted.map(() => 0);
  for (let place = below.length - 1; place >= 0; place -= 1) {
    const index = below[place];
    if (!isProven && !table[index][blank]?.text) return false;
    for (const column of sums.keys()) sums[column] += figures[index][column] ?? 0;
    if (sums.some((sum, column) => sum > wanted[column] + ROUNDING)) return false;
    if (place < below.length - 1 && sums.every((sum, column) => Math.abs(sum - wanted[column]) < ROUNDING)) return true;
  }
  return false;
}
