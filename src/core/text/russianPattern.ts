/**
 * Patterns for Russian text, written the way one reads them:
 *
 *     russian`\<спиш\w{0,9} ${AMOUNT} шт`
 *
 * - letter case does not count, and "е" also finds "ё";
 * - a blank stands for one or more blanks of any kind, ` ?` for any number of them;
 * - `\<` and `\>` are the start and the end of a word, `\w` is a letter or digit: the engine's own `\b` and `\w`
 *   know Latin letters only. `\<` takes the character before the word into the match;
 * - `.` is any character, a line break too.
 *
 * Every repeat needs an upper limit. A message can hold 20,000 characters of anything, and one open repeat turns
 * such a text into seconds of waiting.
 */
export function russian(strings: TemplateStringsArray, ...parts: PatternPart[]): RegExp {
  return new RegExp(compilePattern(String.raw({ raw: strings.raw }, ...parts.map(partSource))), 'is');
}

/** A piece of a pattern in the same notation, or a list of alternatives. */
export type PatternPart = string | number | readonly string[];

/** Whether the text, whatever it is, holds the pattern. */
export function says(text: unknown, pattern: RegExp): boolean {
  return pattern.test(text === null || text === undefined ? '' : String(text));
}

/** What the first of several wordings that fits finds in the text. */
export function firstMatch(text: string, wordings: readonly RegExp[]): RegExpMatchArray | null {
  for (const wording of wordings) {
    const match = text.match(wording);
    if (match) return match;
  }
  return null;
}

export function allMatches(text: string, pattern: RegExp): RegExpMatchArray[] {
  return [...text.matchAll(new RegExp(pattern.source, 'gis'))];
}

type Replacement = string | ((found: string, groups: Record<string, string | undefined>) => string);

/** The text with every match of the pattern replaced (by nothing, unless said otherwise). */
export function replaceAllMatches(text: string, pattern: RegExp, replacement: Replacement = ''): string {
  const every = new RegExp(pattern.source, 'gis');
  if (typeof replacement === 'string') return text.replace(every, replacement);
  return text.replace(every, (found, ...rest) => replacement(found, rest.at(-1) ?? {}));
}

/** What follows a match in the text it was found in. */
export function textAfter(match: RegExpMatchArray): string {
  return (match.input ?? '').slice((match.index ?? 0) + match[0].length);
}

/** iPhones before iOS 16.4 refuse a whole module for one of them. */
const LOOKBEHIND = /\(\?<[=!]/;

const LETTER_OR_DIGIT = 'а-яёa-z0-9';
const OPEN_RANGE = /^\{\d+,\}/;

function partSource(part: PatternPart): string {
  return Array.isArray(part) ? `(?:${part.join('|')})` : String(part);
}

function compilePattern(source: string): string {
  if (LOOKBEHIND.test(source)) throw new Error(`A lookbehind in the pattern ${source}`);
  let compiled = '';
  let inClass = false;
  for (let at = 0; at < source.length; at += 1) {
    const character = source[at];
    if (character === '\\') {
      at += 1;
      compiled += compileEscape(source[at], inClass);
    } else if (inClass) {
      if (character === ']') inClass = false;
      compiled += isLetterYe(character) && source[at + 1] !== '-' && source[at - 1] !== '-' ? 'её' : character;
    } else if (character === '[') {
      inClass = true;
      compiled += character;
    } else if (character === ' ') {
      const optional = source[at + 1] === '?';
      if (optional) at += 1;
      compiled += optional ? '\\s{0,9}' : '\\s{1,9}';
    } else if (isOpenRepeat(source, at)) {
      throw new Error(`A repeat without an upper limit in the pattern ${source}`);
    } else {
      compiled += isLetterYe(character) ? '[её]' : character;
    }
  }
  return compiled;
}

function compileEscape(character: string, inClass: boolean): string {
  if (character === 'w') return inClass ? LETTER_OR_DIGIT : `[${LETTER_OR_DIGIT}]`;
  if (character === '<') return `(?:^|[^${LETTER_OR_DIGIT}])`;
  if (character === '>') return `(?![${LETTER_OR_DIGIT}])`;
  return `\\${character}`;
}

function isOpenRepeat(source: string, at: number): boolean {
  const character = source[at];
  return character === '*' || character === '+' || (character === '{' && OPEN_RANGE.test(source.slice(at, at + 8)));
}

function isLetterYe(character: string): boolean {
  return character === 'е' || character === 'ё';
}
