import { markBeside } from './lineNumbers.ts';

/** A piece of a line up to its comma, full stop or cell, and what stands behind it. */
export interface Part {
  text: string;
  end: string;
}

export interface Line {
  /** The tags and line breaks between the line before and this one. */
  before: string;
  /** «2. » or «• » */
  mark: string;
  parts: Part[];
}

export interface Lines {
  lines: Line[];
  after: string;
}

const BLOCK = 'p|div|h[1-6]|ul|ol|li|table|thead|tbody|tr|blockquote|section|br|hr';
const BETWEEN = new RegExp(`((?:[^\\S\\n]{0,20}(?:</?(?:${BLOCK})\\b[^<>]*>|\\n))+[^\\S\\n]{0,20})`, 'i');
const MARK = /^(?:\d{1,3}(?:\.\d{1,3}){0,3}[.)]|[•–*-])\s{1,9}(?=\S)/;
/** «0,5», «14:30», «кв. 5» and «руб. за метр» hold no end. */
const PART_END =
  /(\s{0,9}<\/?[tT][dhDH]\b[^<>]*>\s{0,9}|\.{1,9}(?=\s{0,9}(?:<|$)|\s{1,9}[^\s\p{Ll}\d])\s{0,9}|[!?;]{1,9}(?=[\s<]|$)\s{0,9}|,\s{1,9})/u;

/** Stands between a thing and what is said of it: «Среда: уха», «Труба — 550 руб.» */
export const DASH = /\s+[—–-]\s+|:\s+/;

/**
 * HTML or plain text by its lines; `writeLines` gives the very same text back. Where things are named by labels, all of
 * «Лев: ср, сб» is one part.
 */
export function readLines(text: string, join: JoinParts = (parts) => parts): Lines {
  const lines: Line[] = [];
  let between = '';
  text.split(BETWEEN).forEach((piece, at) => {
    if (at % 2 > 0 || !piece.trim()) {
      between += piece;
      return;
    }
    const [mark = ''] = piece.match(MARK) ?? [];
    const parts = readParts(piece.slice(mark.length));
    lines.push({ before: between, mark, parts: join(parts) });
    between = '';
  });
  return { lines, after: between };
}

function readParts(line: string): Part[] {
  const pieces = line.split(PART_END);
  return pieces.flatMap((text, at) => (at % 2 > 0 ? [] : [{ text, end: pieces[at + 1] ?? '' }]));
}

/** The words between the tags. */
export const withoutMarkup = (html: string): string => html.replace(/<[^<>]*>/g, ' ');

/** Puts a text in the place of an old one, with the blanks around it. */
export function rewrite(part: Part, text: string): void {
  part.text = part.text.replace(/\S(?:.*\S)?/s, () => text);
}

export type JoinParts = (parts: Part[]) => Part[];
/** All of «Лев: ср, сб» is one part. */
export const byLabels: JoinParts = (parts) => parts.reduce<Part[]>(joinToLabel, []);
/** All of «Вторник, 19:00 — йога, Лена.» */
export const asOne: JoinParts = (parts) => {
  const last = parts.findLast(({ text }) => text.trim());
  const before = parts.slice(0, last ? parts.indexOf(last) : 0);
  return last ? [{ text: before.map(({ text, end }) => text + end).join('') + last.text, end: last.end }] : parts;
};

function joinToLabel(parts: Part[], part: Part): Part[] {
  const last = parts.at(-1);
  if (!last?.end.startsWith(',') || !DASH.test(last.text) || DASH.test(part.text)) return [...parts, part];
  return [...parts.slice(0, -1), { text: last.text + last.end + part.text, end: part.end }];
}

export const writeLines = ({ lines, after }: Lines): string =>
  lines
    .flatMap(({ before, mark, parts }) => [before, mark, ...parts.flatMap(({ text, end }) => [text, end])])
    .join('') + after;

const JOINT = />[^\S\n]*\n\s*</;

/** The text with its blocks joined as those of the old one. */
export function withJointsOf(old: string, text: string): string {
  if (JOINT.test(old)) return text;
  const { lines, after } = readLines(text);
  const joined = (between: string) => between.replace(/>\s+(?=<)/g, '>');
  return writeLines({ lines: lines.map((line) => ({ ...line, before: joined(line.before) })), after: joined(after) });
}

const LAST_TAG = /<([a-z]\w{0,9})\b[^<>]*>[^<>]*$/i;
const EMPTY_BLOCK = new RegExp(`\\s{0,9}<(${BLOCK})\\b[^<>]*>\\s*</\\1>`, 'i');
const BREAK = /^(?:\s*<br\b[^<>]*>|[^\S\n]*\n)\s*$/i;

/** Puts a line behind another one, in a block of the same kind; without one it comes first, under the heading. */
export function insertLine({ lines }: Lines, behind: Line | undefined, added: Line): Line {
  const at = behind ? lines.indexOf(behind) : isHeading(lines[0]) ? 0 : -1;
  const next = lines[at + 1];
  const isFirst = next && (at < 0 || isHeading(lines[at]));
  const line = {
    before: next?.before ?? '',
    mark: markBeside((isFirst ? next : lines[at]) ?? added, added),
    parts: [...added.parts],
  };
  if (isFirst) next.before = betweenBlocks(next.before);
  else line.before = betweenBlocks(lines[at]?.before ?? '');
  lines.splice(at + 1, 0, line);
  return line;
}

const isHeading = (line: Line | undefined): boolean => /^h[1-6]$/i.test(line?.before.match(LAST_TAG)?.[1] ?? '');

function betweenBlocks(before: string): string {
  const [, tag] = before.match(LAST_TAG) ?? [];
  if (!tag) return '\n';
  return /^br$/i.test(tag) ? '<br>' : `</${tag}><${tag}>`;
}

/** Takes a line out with its block, and leaves the list or table around it. */
export function removeLine(text: Lines, at: number): void {
  const [{ before }] = text.lines.splice(at, 1);
  const next = text.lines[at];
  const behind = next?.before ?? text.after;
  const left = BREAK.test(before) ? behind : BREAK.test(behind) ? before : (before + behind).replace(EMPTY_BLOCK, '');
  if (next) next.before = left;
  else text.after = left;
}
