/** Far from what exhausts the stack of whoever reads the value or writes it out again: the embedded database crashes then. */
const DEEPEST = 500;
/** Parsing takes its time by the value, not by the byte, and nobody else is served meanwhile. */
const MOST_VALUES = 100_000;
/** What JSON holds outside of strings beside its brackets and commas: numbers, true, false, null. */
const PLAIN_SIGNS = new Set(' \t\n\r0123456789+-.:aflnrstu');
/** The database writes a number such as 1e131071 out with all its digits, and pages have none of that size. */
const HUGE_NUMBER = /[eE][+-]?\d{3}/y;

/** Whether JSON from outside may be parsed. The bounds lie far above anything that a page sends. */
export function isModestJson(text: string): boolean {
  return isWithin(text, MOST_VALUES);
}

/** For a plain text, which the database may read as JSON: some columns and functions do. */
export function isShallowText(text: string): boolean {
  return !/^\s*["[{]/.test(text) || isWithin(text, Number.POSITIVE_INFINITY);
}

/** Looks as far as a parser would: to the end of the value, or the first sign that can't stand there. */
function isWithin(text: string, mostValues: number): boolean {
  let depth = 0;
  let values = 0;
  for (let position = 0; position < text.length; position++) {
    switch (text[position]) {
      case '"': {
        const end = endOfString(text, position);
        if (!isShallowString(text, position, end)) return false;
        position = end - 1;
        break;
      }
      case '[':
      case '{':
        if (++depth > DEEPEST || ++values > mostValues) return false;
        break;
      case ',':
        if (++values > mostValues) return false;
        break;
      case ']':
      case '}':
        if (--depth <= 0) return true;
        break;
      case 'e':
      case 'E':
        HUGE_NUMBER.lastIndex = position;
        if (HUGE_NUMBER.test(text)) return false;
        break;
      default:
        if (!PLAIN_SIGNS.has(text[position])) return true;
    }
  }
  return true;
}

/** The place behind its closing quote. */
function endOfString(text: string, start: number): number {
  let position = start + 1;
  while (position < text.length && text[position] !== '"') position += text[position] === '\\' ? 2 : 1;
  return position + 1;
}

/** One that begins like JSON is looked through in its turn. */
function isShallowString(text: string, start: number, end: number): boolean {
  if (!/[[{\\\s]/.test(text[start + 1])) return true;
  try {
    return isShallowText(JSON.parse(text.slice(start, end)));
  } catch {
    return true;
  }
}
