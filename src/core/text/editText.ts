import { escapeHtml } from '../html/escape.ts';
import { addLine } from './addLine.ts';

/** A place of a text in its own words, and what stands there instead: nothing takes it out. */
export interface Passage {
  old: string;
  new?: string;
}

const TAG = /<\/?[a-z][^<>]{0,500}>/i;
const PIECES = /(<\/?[a-z][^<>]{0,500}>)|(&(?:nbsp|amp|lt|gt|quot|#39);)|./gisu;
/** They part words; «бет<b>он</b>» is one. */
const BLOCK = /^<\/?(?:p|div|li|ul|ol|tr|td|th|table|h\d|br)\b/i;
const ENTITIES: Record<string, string> = { '&amp;': '&', '&lt;': '<', '&gt;': '>', '&quot;': '"', '&#39;': "'" };

/** What a reader sees, letter by letter, and where each letter stands in the source. */
interface Letter {
  shown: string;
  from: number;
  to: number;
}

/** Whoever quotes minds neither the letter case nor the sort of blanks, dashes and quotation marks. */
function lettersOf(source: string): Letter[] {
  const letters: Letter[] = [];
  for (const { 0: piece, 1: tag, 2: entity, index } of source.matchAll(PIECES)) {
    const plain = tag ? (BLOCK.test(tag) ? ' ' : '') : entity ? (ENTITIES[entity.toLowerCase()] ?? ' ') : piece;
    const shown = plain
      .toLowerCase()
      .replace('ё', 'е')
      .replace(/[«»“”„]/, '"')
      .replace(/[–—]/, '-')
      .replace(/\s/, ' ');
    if (shown && !(shown === ' ' && letters.at(-1)?.shown === ' '))
      letters.push({ shown, from: index, to: index + piece.length });
  }
  return letters;
}

const textOf = (letters: readonly Letter[]): string => letters.map(({ shown }) => shown[0]).join('');

const isInWord = (text: string, at: number): boolean => /^[\p{L}\d]{2}$/u.test(text.slice(at - 1, at + 1));

/** The text with one passage replaced; null when it doesn't stand there, or more than once. */
export function replacePassage(source: string, { old, new: next = '' }: Passage): string | null {
  const letters = lettersOf(source);
  const text = textOf(letters);
  const quoted = textOf(lettersOf(old)).trim();
  const places: number[] = [];
  for (let at = text.indexOf(quoted); quoted && at >= 0; at = text.indexOf(quoted, at + 1)) {
    if (!isInWord(text, at) && !isInWord(text, at + quoted.length)) places.push(at);
  }
  if (places.length !== 1) return null;
  const [at] = places;
  const [from, to] = [letters[at].from, letters[at + quoted.length - 1].to];
  // A quotation may go over the border of two paragraphs, which both stay.
  const tags = source.slice(from, to).match(new RegExp(TAG, 'gi')) ?? [];
  const [before, behind] = [source.slice(0, from), tags.join('') + source.slice(to)];
  return next ? before + inFormOf(source, next) + behind : withoutGap(before, behind);
}

/** Nobody leaves an empty line, paragraph or list item where something was taken out. */
function withoutGap(before: string, behind: string): string {
  const [opened, name] = before.match(/<([a-z]\w{0,9})(?: [^<>]{0,500})?>\s*$/i) ?? [];
  const closed = opened && behind.match(new RegExp(`^\\s*</${name}>`, 'i'))?.[0];
  if (opened && closed) return withoutGap(before.slice(0, -opened.length), behind.slice(closed.length));
  if (/(?:^|\n)[ \t]*$/.test(before) && /^[ \t]*(?:\n|$)/.test(behind))
    return (before + behind.replace(/^[ \t]*\n?/, '')).replace(/\n$/, '');
  return before.replace(/[ \t]+$/, '') + behind.replace(/^[ \t]+(?=[\p{L}\d«"(–—])/u, ' ');
}

/** Plain words for a page are written as a page is. */
const inFormOf = (source: string, added: string): string =>
  TAG.test(source) && !TAG.test(added) ? escapeHtml(added).replaceAll('\n', '<br>') : added;

/** A page that is one list, such as rules */
const LIST = /^\s*<(?:ul|ol)\b.*(?=<\/(?:ul|ol)>\s*$)/is;

/** A page that ends with a table or a list, and what belongs inside them. */
const ENDS: readonly [added: RegExp, end: RegExp][] = [
  [/^\s*<tr\b/i, /(?:<\/tbody>\s*)?<\/table>\s*$/i],
  [/^\s*<li\b/i, /<\/(?:ul|ol)>\s*$/i],
];

/** The text with what was added behind it, in paragraphs of its own where it is a page, and as items of a list. */
export function addText(source: string, added: string): string {
  if (!TAG.test(source)) return addLine(source, added);
  if (TAG.test(added)) {
    const end = ENDS.find(([row]) => row.test(added))?.[1].exec(source)?.index ?? source.length;
    return source.slice(0, end) + added + source.slice(end);
  }
  const linesIn = (tag: string) =>
    added
      .split('\n')
      .filter((line) => line.trim())
      .map((line) => `<${tag}>${escapeHtml(line.trim())}</${tag}>`)
      .join('');
  const list = source.match(LIST)?.[0];
  return list ? list + linesIn('li') + source.slice(list.length) : source + linesIn('p');
}

/** All passages replaced in their order, and those that could not be found. */
export function replacePassages(source: string, passages: readonly Passage[]): { text: string; missing: string[] } {
  let text = source;
  const missing: string[] = [];
  for (const passage of passages) {
    const replaced = replacePassage(text, passage);
    if (replaced === null) missing.push(passage.old);
    else text = replaced;
  }
  return { text, missing };
}

/** An edit of one text: what is quoted gives way, and what is written is added, or stands in the place of everything. */
export interface PageEdit {
  content?: unknown;
  replace?: readonly Passage[];
  _adds_text?: boolean;
}

export function pageAfter(present: string, { content, replace = [], _adds_text }: PageEdit) {
  if (content !== undefined && !_adds_text) return { text: String(content ?? ''), missing: [] };
  const { text, missing } = replacePassages(present, replace);
  return { text: content ? addText(text, String(content)) : text, missing };
}
