/** Quoted text, which stays as it is, and what JSON lacks. An open quote reaches to the end, so that each letter is read once. */
const TOKENS =
  /"[^"\\]*(?:\\[\s\S][^"\\]*)*(?:"|\\?$)|'([^'\\]*(?:\\[\s\S][^'\\]*)*)(?:'|\\?$)|\b(None|True|False)\b|,(?=\s{0,99}[}\]])/g;
const WORDS: Record<string, string> = { None: 'null', True: 'true', False: 'false' };

/** JSON as language models write it, also with the quotes and words of Python; null for what is none. */
export const parseLooseJson = (text: string): unknown => parse(text) ?? parse(text.replace(TOKENS, inJson)) ?? null;

function inJson(found: string, quoted: string | undefined, word: string | undefined): string {
  if (quoted !== undefined) return JSON.stringify(quoted.replace(/\\([\s\S])/g, '$1'));
  if (word) return WORDS[word];
  return found === ',' ? '' : found;
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
