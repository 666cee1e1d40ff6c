import { groupBy } from '../../core/records/groupBy.ts';
import { type DocumentBlock, type DocumentCell, isTable, type TableBlock } from './documentBlocks.ts';
import { isShortWord, keepFigures } from './plainText.ts';

const NUMBER_LIKE = /^[\d.,+\-\u2212\s%₽]+$/;

/** How much room each column wants, from the longest text in it. */
export function columnWeights(table: TableBlock): number[] {
  return Array.from({ length: table.columns }, (_, column) => {
    const cells = cellsOf(table, column).filter((cell) => cell.text !== '');
    if (cells.length === 0) return 1;
    const longest = largest(cells.map((cell) => cell.text.length));
    const body = cells.filter((cell) => !cell.header);
    const numeric = body.every((cell) => cell.numeric || NUMBER_LIKE.test(cell.text));
    return numeric ? clamp(3 * Math.sqrt(longest), 18) : clamp(5 * Math.sqrt(longest), 42);
  });
}

export interface ColumnFit {
  widths: number[];
  /** How much smaller than usual the text has to be; 1 where all words fit. */
  scale: number;
}

const SMALLEST_SCALE = 2 / 3;

/**
 * Shares the room by the weights of the columns, but breaks no word and no figure in two: columns with room to spare
 * give way, and where none has any, the text gets smaller. `letter` is the width of a letter in the same measure.
 */
export function fitColumns(table: TableBlock, room: number, letter: number): ColumnFit {
  const weights = columnWeights(table);
  const widths = weights.map((weight) => (room * weight) / sumOf(weights));
  const needs = widths.map((_, column) => largest(cellsOf(table, column).map(longestWord)) * letter);
  const missing = sumOf(widths.map((width, column) => Math.max(0, needs[column] - width)));
  const spare = sumOf(widths.map((width, column) => Math.max(0, width - needs[column])));
  if (missing > spare) {
    const scale = room / sumOf(needs);
    return { widths: needs.map((need) => need * scale), scale: Math.max(SMALLEST_SCALE, scale) };
  }
  const givenAway = missing / (spare || 1);
  return {
    widths: widths.map((width, column) => Math.max(needs[column], width - givenAway * (width - needs[column]))),
    scale: 1,
  };
}

/** The fit of every table. Those under the same headers, such as one for each section of a stock, line up. */
export function fitTables(
  blocks: DocumentBlock[],
  roomFor: (table: TableBlock) => number,
  letter: number,
): Map<TableBlock, ColumnFit> {
  const alike = groupBy(blocks.filter(isTable), (table) => columnHeaders(table) ?? table);
  return new Map(
    [...alike.values()].flatMap((tables) => {
      const fit = fitColumns({ ...tables[0], rows: tables.flatMap(({ rows }) => rows) }, roomFor(tables[0]), letter);
      return tables.map((table) => [table, fit] as const);
    }),
  );
}

const columnHeaders = ({ rows, headerRows }: TableBlock): string | undefined =>
  headerRows > 0 ? rows[headerRows - 1].map(({ text }) => text).join('\n') : undefined;

export const sumOf = (numbers: number[]): number => numbers.reduce((sum, number) => sum + number, 0);

const largest = (numbers: number[]): number => numbers.reduce((most, number) => Math.max(most, number), 0);

const cellsOf = (table: TableBlock, column: number): DocumentCell[] =>
  table.rows.map((row) => row[column]).filter((cell) => cell.colSpan === 1);

/** Longer ones are broken: a serial number must not take the room of all others. */
const LONGEST_KEPT = 20;
const WORDS = /[^ \n-]+-?/g;

function longestWord({ text }: DocumentCell): number {
  if (isShortWord(text)) return text.length;
  return Math.min(LONGEST_KEPT, largest((keepFigures(text).match(WORDS) ?? []).map((word) => word.length)));
}

const clamp = (weight: number, most: number): number => Math.min(most, Math.max(6, weight));
