/**
 * Turns a text with a few Markdown-like marks into plain data, in two steps that the caller
 * combines: `parseBlocks` groups lines into blocks, and `parseSpans` splits the text of a block
 * into bold, code and plain parts. Block contents therefore still hold their inline marks. BULLET,
 * NUMBER and QUOTE serve both the block loop and `endsParagraph`, so that a paragraph stops where
 * one of those blocks can start.
 */
export type TextBlock =
  | { kind: 'heading'; level: number; content: string }
  | { kind: 'list'; ordered: boolean; items: string[] }
  | { kind: 'quote'; content: string }
  | { kind: 'paragraph'; content: string };

export interface TextSpan {
  kind: 'plain' | 'bold' | 'code';
  text: string;
}

/**
 * '##### x' fails because its fifth hash stands where whitespace is required.
 */
const HEADING = /^(#{1,4})\s+(.+)$/;
/**
 * Without the g flag, `test` keeps no position between calls, so the same pattern can go over line
 * after line.
 */
const BULLET = /^\s*[-*]\s+/;
const NUMBER = /^\s*\d+\.\s+/;
const QUOTE = /^>\s+/;

/** Reads the few marks of an answer. Everything else, links and pictures above all, stays plain text. */
export function parseBlocks(text: string): TextBlock[] {
  const lines = text.split(/\r?\n/);
  const blocks: TextBlock[] = [];
  // A cursor shared with `takeMarked`. Each branch of the loop below has to move it by at least
  // one line, or the loop would not end.
  let next = 0;

  // Takes the run of marked lines from the cursor on and strips the marks. Callers have tested the
  // current line, so the result is not empty.
  const takeMarked = (mark: RegExp): string[] => {
    const taken: string[] = [];
    while (next < lines.length && mark.test(lines[next]!)) taken.push(lines[next++]!.replace(mark, ''));
    return taken;
  };

  while (next < lines.length) {
    const line = lines[next]!;
    const heading = line.match(HEADING);
    if (!line.trim()) {
      next += 1;
    } else if (heading) {
      next += 1;
      blocks.push({ kind: 'heading', level: heading[1]!.length, content: heading[2]! });
    } else if (BULLET.test(line)) {
      blocks.push({ kind: 'list', ordered: false, items: takeMarked(BULLET) });
    } else if (NUMBER.test(line)) {
      blocks.push({ kind: 'list', ordered: true, items: takeMarked(NUMBER) });
    } else if (QUOTE.test(line)) {
      blocks.push({ kind: 'quote', content: takeMarked(QUOTE).join('\n') });
    } else {
      const start = next;
      // The first line is taken unchecked: '## ' with nothing after the space is no HEADING, yet
      // `endsParagraph` accepts it, so checking first would take no line and never advance.
      do next += 1;
      while (next < lines.length && !endsParagraph(lines[next]!));
      blocks.push({ kind: 'paragraph', content: lines.slice(start, next).join('\n') });
    }
  }
  return blocks;
}

function endsParagraph(line: string): boolean {
  return !line.trim() || [/^#{1,4}\s/, BULLET, NUMBER, QUOTE].some((mark) => mark.test(line));
}

/**
 * The double asterisk is tried before the single one, so that '**a**' matches as a whole. Groups 1
 * to 3 are bold, group 4 is code.
 */
const MARKED = /\*\*([^*\n]+?)\*\*|__([^_\n]+?)__|\*([^*\n]+?)\*|`([^`\n]+)`/g;

/** Bold words (also between single asterisks) and code within a block. */
export function parseSpans(text: string): TextSpan[] {
  const spans: TextSpan[] = [];
  // Where the last match ended; what lies between it and the next is plain. In '**Три** мешка
  // `Лесная`' the first match ends at 7 and the next starts at 14, which leaves ' мешка '.
  let end = 0;
  for (const match of text.matchAll(MARKED)) {
    if (match.index > end) spans.push({ kind: 'plain', text: text.slice(end, match.index) });
    const code = match[4];
    if (code) spans.push({ kind: 'code', text: code });
    else spans.push({ kind: 'bold', text: match[1] ?? match[2] ?? match[3] ?? '' });
    end = match.index + match[0].length;
  }
  if (end < text.length) spans.push({ kind: 'plain', text: text.slice(end) });
  return spans;
}
