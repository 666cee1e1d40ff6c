import { isHidden } from './hiddenElements.ts';

// Control characters, the zero-width space and the byte-order mark; tab and line ends stay.
const UNPRINTABLE = /[\u0000-\u0008\u000B\u000C\u000E-\u001F\u007F\u200B\uFEFF]/g;

export function removeControlCharacters(text: string): string {
  return text.replace(UNPRINTABLE, '').replace(/\u00A0/g, ' ');
}

/** A blank inside a figure ends no line: «1 250,75 ₽» stays in one piece. */
export const keepFigures = (text: string): string => text.replace(/(\d) (?=\d{3}(?!\d)|[\p{Sc}%])/gu, '$1\u00A0');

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
