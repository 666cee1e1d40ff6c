import { columnWeights } from '../columnWidths.ts';
import { type DocumentBlock, isTable, type TableBlock } from '../documentBlocks.ts';

/** Tables of different widths share the columns of one sheet. */
export interface SheetPlan {
  columns: number;
  widths: number[];
  /** The table that gets the filter buttons. */
  mainTable: TableBlock | undefined;
}

export function planSheet(blocks: DocumentBlock[]): SheetPlan {
  const tables = blocks.filter(isTable);
  const columns = Math.max(3, ...tables.map((table) => table.columns));
  const weights = tables.filter((table) => table.columns === columns).map(columnWeights);
  const widths = Array.from({ length: columns }, (_, column) =>
    Math.max(12, ...weights.map((tableWeights) => tableWeights[column])),
  );
  return { columns, widths, mainTable: findMainTable(tables) };
}

/** The longest plain table; the first of equals. */
function findMainTable(tables: TableBlock[]): TableBlock | undefined {
  const plain = tables.filter(
    (table) =>
      table.headerRows === 1 &&
      !table.signature &&
      table.rows.every((row) => row.every((cell) => cell.colSpan === 1 && cell.rowSpan === 1)),
  );
  return plain.reduce<TableBlock | undefined>(
    (longest, table) => (longest && longest.rows.length >= table.rows.length ? longest : table),
    undefined,
  );
}

/** The sheet columns, counted from 1, under a cell; null where a table column has no place on the sheet. */
export function coveredColumns(
  table: TableBlock,
  sheetColumns: number,
  column: number,
  colSpan: number,
): { first: number; last: number } | null {
  if (isSignaturePair(table)) {
    const half = Math.floor(sheetColumns / 2);
    if (column === 1) return null;
    return column === 0 ? { first: 1, last: half } : { first: half + 1, last: sheetColumns };
  }
  const edge = (index: number) => Math.floor((index * sheetColumns) / table.columns);
  return { first: edge(column) + 1, last: edge(Math.min(table.columns, column + colSpan)) };
}

/** Two places to sign with a gap between them: each takes half of the sheet. */
function isSignaturePair(table: TableBlock): boolean {
  return table.signature && table.columns === 3 && table.rows.every((row) => row[1].text === '');
}
