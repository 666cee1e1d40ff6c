/*
 * Writes the blocks as plain text or as CSV; both share one layout and differ in the separator and
 * in how a field is written.
 */
import { quoteCsvField } from '../../core/text/csvField.ts';
import { appDisplayName } from '../html/pieces.ts';
import { blockText, type DocumentBlock } from './documentBlocks.ts';
import { documentStamp } from './exportStyles.ts';

/**
 * Lets spreadsheet programs recognise the text as UTF-8; without it, Excel may garble Cyrillic
 * letters.
 */
const BYTE_ORDER_MARK = '\uFEFF';
const LINE_END = '\r\n';

export function writePlainText(title: string, blocks: DocumentBlock[]): string {
  return joinItems(title, blocks, '\t', (text) => text);
}

/** Fields are quoted, and none of them can run as a formula in a spreadsheet. */
export function writeCsv(title: string, blocks: DocumentBlock[]): string {
  return joinItems(title, blocks, ';', quoteCsvField);
}

function joinItems(title: string, blocks: DocumentBlock[], separator: string, field: (text: string) => string): string {
  const items = blocks.map((block) => {
    if (block.kind === 'text') return field(blockText(block));
    if (block.kind === 'image') return field(block.alt);
    return block.rows.map((row) => row.map((cell) => field(cell.text)).join(separator)).join(LINE_END);
  });
  const head = [appDisplayName(), title, documentStamp()].map(field);
  // Items are parted by a blank line, rows of a table by a line end. The empty item widens the gap
  // after the head to three blank lines.
  return BYTE_ORDER_MARK + [...head, '', ...items].join(LINE_END + LINE_END);
}
