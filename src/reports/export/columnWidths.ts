import type { DocumentCell, TableBlock } from './documentBlocks.ts';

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

/**
 * Shares the room by the weights of the columns, but breaks no figure in two: the columns of texts give way.
 * `digit` is the width of a digit in the same measure.
 */
export function columnWidths(table: TableBlock, room: number, digit: number): number[] {
  const weights = columnWeights(table);
  const widths = weights.map((weight) => (room * weight) / sumOf(weights));
  const figures = widths.map((_, column) =>
    largest(
      cellsOf(table, column)
        .filter(isFigure)
        .map((cell) => cell.text.length * digit),
    ),
  );
  const missing = sumOf(widths.map((width, column) => Math.max(0, figures[column] - width)));
  const texts = sumOf(widths.filter((_, column) => figures[column] === 0));
  if (missing === 0 || texts < 2 * missing) return widths;
  return widths.map((width, column) =>
    figures[column] === 0 ? width - (missing * width) / texts : Math.max(width, figures[column]),
  );
}

export const sumOf = (numbers: number[]): number => numbers.reduce((sum, number) => sum + number, 0);

const largest = (numbers: number[]): number => numbers.reduce((most, number) => Math.max(most, number), 0);

const cellsOf = (table: TableBlock, column: number): DocumentCell[] =>
  table.rows.map((row) => row[column]).filter((cell) => cell.colSpan === 1);

const isFigure = (cell: DocumentCell): boolean => cell.numeric && /^[+\u2212-]?\d/.test(cell.text);

const clamp = (weight: number, most: number): number => Math.min(most, Math.max(6, weight));
