import { newUuid } from '../../core/records/ids.ts';

const ROWS_IN_A_PIECE = 100;
const LONG = 500;
/** What ties rows together, or ends the table early. */
const NOT_CUTTABLE = /rowspan|<\/?(?:table|tbody|thead|tfoot)[\s>]/i;

export interface LongTable {
  /** Stands in the content in place of the rows. */
  mark: string;
  /** The rows as HTML, some at a time. */
  pieces: string[];
}

/** Cuts the bodies of long tables out of HTML, by their text alone: parsing the whole would hold the page. */
export function takeOutLongTables(html: string): { rest: string; tables: LongTable[] } {
  const tables: LongTable[] = [];
  const parts: string[] = [];
  let at = 0;
  for (;;) {
    const begin = html.indexOf('<tbody>', at);
    const end = begin < 0 ? -1 : html.indexOf('</tbody>', begin);
    if (end < 0) break;
    const first = begin + '<tbody>'.length;
    parts.push(html.slice(at, first));
    const pieces = cutRows(html.slice(first, end));
    if (pieces) {
      const mark = `long-table-${newUuid()}`;
      tables.push({ mark, pieces });
      parts.push(`<tr><td>${mark}</td></tr>`);
    } else parts.push(html.slice(first, end));
    at = end;
  }
  return { rest: parts.join('') + html.slice(at), tables };
}

function cutRows(body: string): string[] | null {
  const rows = body.split('</tr>');
  if (rows.length < LONG || NOT_CUTTABLE.test(body)) return null;
  const pieces: string[] = [];
  for (let at = 0; at < rows.length - 1; at += ROWS_IN_A_PIECE) {
    pieces.push(`${rows.slice(at, Math.min(rows.length - 1, at + ROWS_IN_A_PIECE)).join('</tr>')}</tr>`);
  }
  return pieces;
}
