import { isHidden } from './hiddenElements.ts';

// Control characters, the zero-width space and the byte-order mark; tab and line ends stay.
const UNPRINTABLE = /[\u0000-\u0008\u000B\u000C\u000E-\u001F\u007F\u200B\uFEFF]/g;

export function removeControlCharacters(text: string): string {
  return text.replace(UNPRINTABLE, '').replace(/\u00A0/g, ' ');
}

const FIGURES = [
  /\d (?=\d{3}(?!\d)|[\p{Sc}%])/u, // 1 250,75 ₽
  /\d (?=\p{L}{1,5}[²³]?\.?(?:,|$))/u, // 3,5 м²
  /, (?=\d\d:\d\d|\d{4}(?!\d))/u, // 05.03.2026, 14:05
  /[A-Z][a-z]{2} (?=\d{1,2},)/u, // Mar 5, 2026
];
const BLANK_IN_FIGURE = new RegExp(FIGURES.map(({ source }) => source).join('|'), 'gmu');

/** Amounts, quantities and dates stay in one piece, whatever the width of their column. */
export const keepFigures = (text: string): string =>
  text.replace(BLANK_IN_FIGURE, (found) => `${found.slice(0, -1)}\u00A0`);

/** «Кол-во» is not parted at its hyphen. */
export const isShortWord = (text: string): boolean => /^\S{1,7}$/.test(text);

/** The text of a cell or a metric as a reader sees it, with its line breaks. */
export function elementPlainText(element: Element): string {
  const copy = element.cloneNode(true) as Element;
  for (const child of [...copy.querySelectorAll('*')]) {
    if (isHidden(child) || /^(script|style|svg)$/i.test(child.tagName)) child.remove();
  }
  for (const lineBreak of [...copy.querySelectorAll('br')]) lineBreak.replaceWith('\n');
  for (const block of copy.querySelectorAll('p, div, li')) block.append('\n');
  return removeControlCharacters(copy.textContent ?? '')
    .replace(/[ \t]+/g, ' ')
    .replace(/ ?\n ?/g, '\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}
