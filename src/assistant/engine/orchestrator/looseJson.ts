import { jsonrepair } from 'jsonrepair';

/** JSON as language models write it: with other quotes, words of Python, or without its last braces. Null for what is none. */
export function parseLooseJson(text: string): unknown {
  const value = parse(text) ?? (isCutOff(text) ? null : parse(repaired(text)));
  return typeof value === 'object' ? value : null;
}

/** Of an answer that broke off, the last value may be the beginning of another: 6 of 60. */
function isCutOff(text: string): boolean {
  const last = text.trimEnd().slice(-1);
  const isInQuotes = text.replace(/\\[\s\S]/g, '').split(last).length % 2 === 0;
  return `"'`.includes(last) ? isInQuotes : !'}]'.includes(last);
}

function repaired(text: string): string {
  try {
    return jsonrepair(text);
  } catch {
    return '';
  }
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
