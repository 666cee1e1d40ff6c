/*
 * Writes the blocks of a document as one HTML page, with the styles inside it. The page is a list
 * of strings joined by line breaks: head, heading, one piece for each block in the given order,
 * footer. Text from the blocks goes through `escapeHtml` on its way into the markup, so a new kind
 * of block has to do the same.
 */
import { APP_WEB_HOST } from '../../core/appIdentity.ts';
import { escapeHtml } from '../../core/html/escape.ts';
import { logoSvg } from '../html/logo.ts';
import { appDisplayName, documentLanguage } from '../html/pieces.ts';
import type { DocumentBlock, DocumentCell, TableBlock, TextBlock } from './documentBlocks.ts';
import { DOCUMENT_PALETTE, documentStamp } from './exportStyles.ts';

const { ink, text, muted, line, wash } = DOCUMENT_PALETTE;

/**
 * The palette holds bare hex digits, hence the `#` before every colour taken from it. Paragraphs
 * and signature cells carry their line breaks as plain `\n`; without `pre-wrap` and `pre-line` the
 * browser would show them as spaces.
 */
const STYLES = `
@page { size: A4; margin: 16mm }
body { font: 11pt/1.5 Arial, sans-serif; color: #${text}; max-width: 1000px; margin: 32px auto; padding: 0 24px }
header { display: flex; gap: 12px; align-items: center; color: #${ink}; border-bottom: 2px solid #${ink}; padding-bottom: 12px }
h1 { font-size: 24pt }
h2, h3 { color: #${ink} }
table { border-collapse: collapse; width: 100%; margin: 16px 0 }
th, td { padding: 8px; border-bottom: 1px solid #${line}; text-align: left; overflow-wrap: anywhere }
th { background: #${ink}; color: #fff; overflow-wrap: normal }
.num { white-space: nowrap }
.signatures td { border: 0; background: none; white-space: pre-line; color: #${muted}; font-size: 9pt }
.signatures b { display: block; color: #${text}; border-bottom: 1px solid #${muted}; padding-bottom: 32px; margin-bottom: 4px }
tr:nth-child(even) { background: #${wash} }
tr { break-inside: avoid }
img { max-width: 100% }
p { white-space: pre-wrap }
footer { color: #${muted}; font-size: 9pt; margin-top: 24px }
`;

/** One page that needs nothing beside it. */
export function renderHtmlDocument(title: string, blocks: DocumentBlock[]): string {
  const name = escapeHtml(appDisplayName());
  const address = escapeHtml(APP_WEB_HOST);
  return [
    '<!doctype html>',
    `<html lang="${documentLanguage()}"><head><meta charset="utf-8"><title>${escapeHtml(title)}</title>`,
    `<style>${STYLES}</style></head><body>`,
    `<header>${logoSvg()}<strong>${name}</strong><span>${address}</span></header>`,
    `<h1>${escapeHtml(title)}</h1>`,
    `<p>${escapeHtml(documentStamp())}</p>`,
    ...blocks.map(blockHtml),
    `<footer>${name} · ${address}</footer></body></html>`,
  ].join('\n');
}

function blockHtml(block: DocumentBlock): string {
  if (block.kind === 'text') return textHtml(block);
  if (block.kind === 'image') return `<img src="${escapeHtml(block.source)}" alt="${escapeHtml(block.alt)}">`;
  return tableHtml(block);
}

function textHtml(block: TextBlock): string {
  // Level 0 is running text. Deeper headings share the smallest tag: level 2 gives `h2`, level 5
  // gives `h3`.
  const tag = block.level === 0 ? 'p' : `h${Math.min(block.level, 3)}`;
  const runs = block.runs.map((run) => (run.bold ? `<strong>${escapeHtml(run.text)}</strong>` : escapeHtml(run.text)));
  return `<${tag}>${runs.join('')}</${tag}>`;
}

function tableHtml(table: TableBlock): string {
  if (table.signature) return signaturesHtml(table);
  const rows = table.rows.map((row) => {
    // The browser itself moves cells aside for a `colspan` or `rowspan`. If the covered slots of
    // the grid were written too, they would push the rest of the row to the right.
    const cells = row
      .filter((cell) => !cell.covered)
      .map((cell) => {
        const tag = cell.header ? 'th' : 'td';
        // The class keeps a figure on one line; a header over figures may still wrap.
        const mark = cell.numeric && !cell.header ? ' class="num"' : '';
        return `<${tag}${mark} colspan="${cell.colSpan}" rowspan="${cell.rowSpan}">${escapeHtml(cell.text)}</${tag}>`;
      });
    return `<tr>${cells.join('')}</tr>`;
  });
  return `<table>${rows.join('')}</table>`;
}

/** Who signs, the line to sign on, and what belongs on it. */
function signaturesHtml({ rows }: TableBlock): string {
  const place = ({ text }: DocumentCell) => {
    // The first line of the cell is the role, the others are the hint under the line. An empty
    // cell, such as the gap between two places, stays a bare `td` and so gets no line to sign on.
    const [role, ...hint] = text.split('\n');
    return role ? `<td><b>${escapeHtml(role)}</b>${escapeHtml(hint.join('\n'))}</td>` : '<td></td>';
  };
  return `<table class="signatures">${rows.map((row) => `<tr>${row.map(place).join('')}</tr>`).join('')}</table>`;
}
