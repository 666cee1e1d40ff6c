/*
 * Finds a requested extra column in a chat message and adds it to the tables of a finished report.
 * Words are reduced to a key, which is stored in `data-col` on the new cells; reading those
 * attributes back tells which columns a report already has, and the same key prevents a second
 * copy.
 */
import { tx } from '../../core/i18n/translate.ts';
import { normalizeText } from '../../core/text/normalizeText.ts';
import { russian } from '../../core/text/russianPattern.ts';
import { columnSharesHtml, EXTRA_COLUMN_SHARE } from '../html/pieces.ts';

/** Columns that reports can fill; any other word makes an empty column to write into. */
const KNOWN_COLUMNS = [
  { key: 'поставщик', label: 'Поставщик', words: ['поставщик', 'поставщики'] },
  { key: 'комментарий', label: 'Комментарий', words: ['комментарий', 'комментарии', 'примечание'] },
  { key: 'место', label: 'Место', words: ['место', 'локация', 'полка'] },
];

/** Puts the word's key on the list, once. */
export function addColumnKey(keys: string[], word: string): void {
  const key = columnKey(word);
  if (key && !keys.includes(key)) keys.push(key);
}

/**
 * Synonyms meet in one key: «полка» gives «место». An unknown word becomes its own key.
 */
function columnKey(word: string): string {
  const text = normalizeText(word);
  return KNOWN_COLUMNS.find(({ words }) => words.includes(text))?.key ?? text;
}

export function columnLabel(word: string): string {
  return tx(KNOWN_COLUMNS.find(({ key }) => key === normalizeText(word))?.label ?? word);
}

const WORD = '[\\w./-]{2,24}';
const COLUMN_THEN_WORD = russian`колонк[а-я]{0,6} (?<word>${WORD})`;
const WORD_THEN_COLUMN = russian`добавь (?<word>${WORD}) колонк`;

/** «добавь колонку поставщик», «добавь поставщик колонкой» */
export function requestedReportColumn(message: string): string | null {
  const text = normalizeText(message);
  // «добавь поставщик колонкой» has no word after the column word, so the first pattern fails and
  // the second finds «поставщик».
  const word = (text.match(COLUMN_THEN_WORD) ?? text.match(WORD_THEN_COLUMN))?.groups?.word;
  return word ? columnKey(word) : null;
}

export function reportColumnKeys(html: string): string[] {
  const keys = Array.from(html.matchAll(/data-col="([^"]*)"/g), ([, key]) => normalizeText(key));
  return [...new Set(keys)].filter(Boolean);
}

/** Adds an empty column, to be filled in by hand, to every table that lacks it. */
export function addReportColumn(html: string, word: string): string {
  const key = normalizeText(word);
  if (!key || !html) return html;
  // Parsing gives a separate document, so the page on screen is untouched; just the body's content
  // is returned.
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  for (const table of body.querySelectorAll<HTMLTableElement>('table:not(.signatures-table)')) {
    addTableColumn(table, key, columnLabel(word.trim()));
  }
  return body.innerHTML;
}

function addTableColumn(table: HTMLTableElement, key: string, label: string): void {
  const headers = [...table.querySelectorAll('thead th')];
  const known = headers.map((header) => normalizeText(header.getAttribute('data-col') ?? header.textContent));
  // Headers without `data-col` are compared by their text, hence the second check against the
  // label.
  if (known.includes(key) || known.includes(label.toLowerCase())) return;

  // Reversed, so the lowest head row receives the new heading and the rows above it are treated as
  // titles. Without a `thead`, the table's first row takes that part, and the loop below must skip
  // it or it would get two cells.
  const [headerRow = table.querySelector('tr'), ...titleRows] = [...table.querySelectorAll('thead tr')].reverse();
  for (const title of titleRows) widenLastCell(title);
  addColumnShare(table);
  headerRow?.append(newCell(table, 'th', key, headers.at(-1), label));
  for (const row of table.querySelectorAll('tbody tr')) {
    if (row !== headerRow) row.append(newCell(table, 'td', key, row.firstElementChild));
  }
}

/** Older sheets have percentages, which leave nothing for another column. */
function addColumnShare(table: Element): void {
  const group = table.querySelector('colgroup');
  if (!group) return;
  // `parseFloat` drops the unit: 42, 38 and 20, in percent or pixels, come back as pixels with 20
  // added, so the new column takes 20 of 120 parts.
  const shares = Array.from(group.querySelectorAll('col'), (column) => Number.parseFloat(column.style.width));
  group.outerHTML = columnSharesHtml([...shares, EXTRA_COLUMN_SHARE]);
}

function widenLastCell(row: Element): void {
  const cell = row.lastElementChild;
  // A title spanning three columns now spans four; without the attribute it goes from one to two.
  cell?.setAttribute('colspan', String(Number(cell.getAttribute('colspan') ?? 1) + 1));
}

function newCell(table: Element, tag: 'th' | 'td', key: string, like: Element | null | undefined, text = ''): Element {
  const cell = table.ownerDocument.createElement(tag);
  cell.setAttribute('data-col', key);
  // The look is copied from a neighbour: the last heading for a heading, the row's first cell for
  // a body cell, so the blanks match a text column if the row starts with one.
  const style = like?.getAttribute('style');
  if (style) cell.setAttribute('style', style);
  cell.textContent = text;
  return cell;
}
