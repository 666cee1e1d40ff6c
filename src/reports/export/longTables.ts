import { nextTask, pacedMap } from '../../core/live/pacedMap.ts';
import { newUuid } from '../../core/records/ids.ts';

const PIECE_LENGTH = 50_000;
const LONG_CONTENT = 200_000;
/** What ties rows together, or ends the table early. */
const NOT_CUTTABLE = /rowspan|<\/?(?:table|tbody|thead|tfoot)[\s>]/i;

export interface LongTable {
  /** Stands in the content in place of the rows. */
  mark: string;
  /** The rows as HTML, some at a time. */
  pieces: string[];
}

/** Cuts the table bodies out of long HTML, by their text alone: parsing the whole would hold the page. */
export async function takeOutLongTables(html: string): Promise<{ rest: string; tables: LongTable[] }> {
  if (html.length < LONG_CONTENT) return { rest: html, tables: [] };
  await nextTask();
  const tables: LongTable[] = [];
  const parts: string[] = [];
  let at = 0;
  for (;;) {
    const begin = html.indexOf('<tbody>', at);
    const end = begin < 0 ? -1 : html.indexOf('</tbody>', begin);
    if (end < 0) break;
    const first = begin + '<tbody>'.length;
    parts.push(html.slice(at, first));
    const body = html.slice(first, end);
    const pieces = await cutRows(body);
    if (pieces) {
      const mark = `long-table-${newUuid()}`;
      tables.push({ mark, pieces });
      parts.push(`<tr><td>${mark}</td></tr>`);
    } else parts.push(body);
    at = end;
  }
  return { rest: parts.join('') + html.slice(at), tables };
}

async function cutRows(body: string): Promise<string[] | null> {
  const pieces: string[] = [];
  for (let at = 0; at < body.length; ) {
    const lastRow = body.indexOf('</tr>', at + PIECE_LENGTH);
    const end = lastRow < 0 ? body.length : lastRow + '</tr>'.length;
    pieces.push(body.slice(at, end));
    at = end;
  }
  const tied = await pacedMap(pieces, (piece) => NOT_CUTTABLE.test(piece));
  return tied.includes(true) ? null : pieces;
}
