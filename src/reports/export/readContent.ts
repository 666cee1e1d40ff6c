/*
 * Turns the content of a document into prepared HTML and into the blocks that the writers lay out.
 * Long tables are taken out first and leave a marker row behind, so that the rest can be read in
 * one go. Their rows are then prepared piece by piece, kept under the marker, and put back into
 * both results, the HTML and the blocks.
 */
import { pacedMap } from '../../core/live/pacedMap.ts';
import type { DocumentBlock, DocumentCell } from './documentBlocks.ts';
import { htmlToDocumentBlocks } from './htmlToBlocks.ts';
import { type LongTable, takeOutLongTables } from './longTables.ts';
import { prepareDocumentHtml } from './prepareHtml.ts';

export interface DocumentContent {
  /** Prepared and safe. */
  html: string;
  blocks: DocumentBlock[];
}

/**
 * Reads the content of a document. Reports over thousands of movements are one table with as many rows: those are read
 * in pieces, so that the page goes on answering.
 */
export async function readDocumentContent(
  content: string,
  onProgress: (share: number) => void = () => undefined,
): Promise<DocumentContent> {
  const { rest, tables } = await takeOutLongTables(content);
  const html = prepareDocumentHtml(rest);
  const blocks = htmlToDocumentBlocks(html);
  if (tables.length === 0) return { html, blocks };

  const prepared = new Map<string, PreparedRows>();
  // Counted over all the tables together, so that the share does not start again at each one:
  // tables of 3 and 1 pieces report 0.25, 0.5, 0.75 and 1.
  const pieces = tables.reduce((sum, table) => sum + table.pieces.length, 0);
  let done = 0;
  const pieceDone = () => {
    done++;
    onProgress(done / pieces);
  };
  for (const table of tables) prepared.set(table.mark, await prepareRows(table, pieceDone));
  return { html: putBackHtml(html, prepared), blocks: blocks.map((block) => putBackRows(block, prepared)) };
}

interface PreparedRows {
  html: string;
  cells: DocumentCell[][];
}

async function prepareRows({ pieces }: LongTable, pieceDone: () => void): Promise<PreparedRows> {
  const read = await pacedMap(pieces, (rows) => {
    // An HTML parser drops row tags that stand outside a table, so the bare rows get one around
    // them; the slice below takes it off again.
    const table = prepareDocumentHtml(`<table><tbody>${rows}</tbody></table>`);
    const [block] = htmlToDocumentBlocks(table);
    const html = table.slice(table.indexOf('<tbody>') + '<tbody>'.length, table.lastIndexOf('</tbody>'));
    pieceDone();
    return { html, cells: block?.kind === 'table' ? block.rows : [] };
  });
  return { html: read.map((piece) => piece.html).join(''), cells: read.flatMap((piece) => piece.cells) };
}

function putBackHtml(html: string, prepared: Map<string, PreparedRows>): string {
  // A function, because `$` in a replacement string would be read as a pattern. A row with an
  // unknown mark stays as it is.
  return html.replace(/<tr><td>(long-table-[\w-]+)<\/td><\/tr>/g, (row, mark) => prepared.get(mark)?.html ?? row);
}

function putBackRows(block: DocumentBlock, prepared: Map<string, PreparedRows>): DocumentBlock {
  if (block.kind !== 'table') return block;
  const rows = block.rows.flatMap((row) => prepared.get(row[0].text)?.cells ?? [row]);
  // Pieces are read apart from each other and may differ in width: beside a row of 6 cells, one of
  // 4 gets two fillers.
  const columns = rows.reduce((most, row) => Math.max(most, row.length), 0);
  return { ...block, columns, rows: rows.map((row) => widen(row, columns)) };
}

function widen(row: DocumentCell[], columns: number): DocumentCell[] {
  if (row.length === columns) return row;
  const filler = { text: '', colSpan: 1, rowSpan: 1, header: false, numeric: false, covered: false };
  return [...row, ...Array.from({ length: columns - row.length }, () => ({ ...filler }))];
}
