/*
 * Reads an HTML table into a block whose rows all have the same number of slots. Rows are sorted
 * by section, then each cell is put in the first free slot of its row and marks every slot that
 * its spans reach. What is left empty is filled at the end, when the full width is known.
 */
import type { DocumentCell, TableBlock } from './documentBlocks.ts';
import { elementPlainText } from './plainText.ts';

/**
 * The property has to stand at the start or after a `;`, so a longer name that ends in
 * `text-align` does not match.
 */
const RIGHT_ALIGNED = /(?:^|;)\s*text-align\s*:\s*right/i;

/** A table as a full grid: every slot holds a cell or a filler, spans are kept within the table. */
export function tableToBlock(table: Element): TableBlock | null {
  const sections = rowsBySection(table);
  // A `tfoot` may be written before the body; its rows still come last here.
  const rows = [...sections.head, ...sections.body, ...sections.foot];
  const placed: DocumentCell[][] = rows.map(() => []);
  const taken: boolean[][] = rows.map(() => []);
  let columns = 0;

  rows.forEach((row, rowIndex) => {
    let column = 0;
    for (const element of cellsOf(row)) {
      // Passes the slots held by a span from above: under a first cell with `rowspan="2"`, the
      // next row starts in column 1.
      while (taken[rowIndex][column]) column++;
      const cell = readCell(element, rows.length - rowIndex);
      placed[rowIndex][column] = cell;
      for (let down = 0; down < cell.rowSpan; down++) {
        for (let right = 0; right < cell.colSpan; right++) taken[rowIndex + down][column + right] = true;
      }
      column += cell.colSpan;
      columns = Math.max(columns, column);
    }
  });
  if (columns === 0) return null;

  // A filler under a span is marked as covered, and writers leave it out. One at the end of a
  // short row is not, and is written as an empty cell.
  const grid = placed.map((row, rowIndex) =>
    Array.from({ length: columns }, (_, column) => row[column] ?? fillerCell(Boolean(taken[rowIndex][column]))),
  );
  return {
    kind: 'table',
    rows: grid,
    columns,
    headerRows: sections.head.length || (grid[0].some((cell) => cell.header) ? 1 : 0),
    signature: table.classList.contains('signatures-table'),
  };
}

function fillerCell(covered: boolean): DocumentCell {
  return { text: '', colSpan: 1, rowSpan: 1, header: false, numeric: false, covered };
}

/** The table's own rows, not those of tables inside its cells. */
function rowsBySection(table: Element) {
  const sections = { head: [] as Element[], body: [] as Element[], foot: [] as Element[] };
  for (const row of table.querySelectorAll('tr')) {
    if (row.closest('table') !== table) continue;
    const section = row.parentElement?.tagName.toLowerCase();
    if (section === 'thead') sections.head.push(row);
    else if (section === 'tfoot') sections.foot.push(row);
    else sections.body.push(row);
  }
  return sections;
}

function cellsOf(row: Element): Element[] {
  return [...row.children].filter((child) => /^t[dh]$/i.test(child.tagName));
}

function readCell(element: Element, rowsLeft: number): DocumentCell {
  const cell: DocumentCell = {
    text: elementPlainText(element),
    colSpan: Math.min(100, Math.max(1, readSpan(element, 'colspan'))),
    rowSpan: Math.min(rowsLeft, readSpan(element, 'rowspan') || rowsLeft),
    header: element.tagName.toLowerCase() === 'th',
    numeric: element.classList.contains('num') || RIGHT_ALIGNED.test(element.getAttribute('style') ?? ''),
  };
  const value = element.getAttribute('data-value');
  const type = element.getAttribute('data-type');
  if (value !== null) cell.value = value;
  if (type !== null) cell.type = type;
  return cell;
}

/** 1 without a readable number; 0 means "all rows left". */
function readSpan(element: Element, name: string): number {
  // Missing or unreadable text gives NaN, which fails the comparison just as a negative number
  // does.
  const span = Number.parseInt(element.getAttribute(name) ?? '', 10);
  return span >= 0 ? span : 1;
}
