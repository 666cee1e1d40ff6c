/*
 * Turns written text into HTML. One enclosing code fence is stripped first; if the inside holds a
 * known tag it is returned as it stands, otherwise it is split into lines that become tables,
 * headings or paragraphs. Those builders share inlineHtml, where the escaping happens.
 */
import { escapeHtml } from '../../core/html/escape.ts';

/**
 * Looks at the start of the rule alone, so "| --- | :--: |" and ":---" both pass. The line above
 * must also hold a "|".
 */
const TABLE_RULE = /^\s*(?:\|\s*)?:?-{3,}/;
const HEADING = /^(#{1,6})\s+(.*)$/;

const FENCE = /^```(?:html|markdown|md)?[ \t]*\r?\n([\s\S]*)\r?\n```$/i;
const HTML_TAG = /<\/?(?:p|h[1-6]|table|tr|ul|ol|li|div|section|br|strong|b|em|img|svg)(?=[\s/>])/i;

/** HTML as it stands, and plain text as HTML. */
export function writtenToHtml(text: string): string {
  const inside = text.trim().match(FENCE)?.[1] ?? text.trim();
  return HTML_TAG.test(inside) ? inside : markdownLiteToHtml(inside);
}

/** Headings, lists, bold, italics and pipe tables: what people and models write in plain text. */
function markdownLiteToHtml(text: string): string {
  const lines = text.split(/\r\n|\r|\n/).map((line) => line.trim());
  const pieces: string[] = [];
  for (let at = 0; at < lines.length; at++) {
    const line = lines[at];
    if (!line) continue;
    if (line.includes('|') && TABLE_RULE.test(lines[at + 1] ?? '')) {
      let end = at + 2;
      while (end < lines.length && lines[end].includes('|')) end++;
      pieces.push(tableHtml(line, lines.slice(at + 2, end)));
      // The loop adds one more: with the header at 0 and rows at 2 and 3, end is 4, at becomes 3
      // and the next line read is 4.
      at = end - 1;
      continue;
    }
    pieces.push(lineHtml(line));
  }
  return pieces.join('\n');
}

function lineHtml(line: string): string {
  const heading = line.match(HEADING);
  if (heading) return `<h${heading[1].length}>${inlineHtml(heading[2])}</h${heading[1].length}>`;
  return `<p>${inlineHtml(line.replace(/^[-*]\s+/, '• '))}</p>`;
}

function inlineHtml(text: string): string {
  // Escaping comes first, or it would escape the tags added below. Bold goes before italics, which
  // would otherwise match the inner stars of "**a**".
  return escapeHtml(text)
    .replace(/\*\*([^*]+(?:\*[^*]+)*)\*\*/g, '<strong>$1</strong>')
    .replace(/\*([^*]+)\*/g, '<em>$1</em>')
    .replace(/`([^`]+)`/g, '$1');
}

function tableHtml(header: string, body: string[]): string {
  const row = (line: string, tag: string) =>
    `<tr>${splitCells(line)
      .map((cell) => `<${tag}>${inlineHtml(cell)}</${tag}>`)
      .join('')}</tr>`;
  return `<table><thead>${row(header, 'th')}</thead><tbody>${body.map((line) => row(line, 'td')).join('')}</tbody></table>`;
}

/** Cells end at a "|" that no backslash stands before. */
function splitCells(line: string): string[] {
  const inside = line
    .trim()
    .replace(/^\|/, '')
    .replace(/([^\\]|^)\|$/, '$1');
  // "| a\|b | c |" gives "a|b" and "c": the outer bars are gone by now, and an escaped bar joins
  // the current cell.
  const cells = [''];
  for (let at = 0; at < inside.length; at++) {
    if (inside.startsWith('\\|', at)) {
      cells[cells.length - 1] += '|';
      at++;
    } else if (inside[at] === '|') cells.push('');
    else cells[cells.length - 1] += inside[at];
  }
  return cells.map((cell) => cell.trim());
}
