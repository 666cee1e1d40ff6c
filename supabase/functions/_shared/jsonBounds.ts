/** Far from what exhausts the stack of whoever writes the value out again. */
const DEEPEST = 500;
/** Parsing takes its time by the value, not by the byte, and nobody else is served meanwhile. */
const MOST_VALUES = 100_000;

/** Whether JSON from outside may be parsed. The bounds lie far above anything that a page sends. */
export function isModestJson(text: string): boolean {
  let depth = 0;
  let values = 0;
  let isInString = false;
  for (let position = 0; position < text.length; position++) {
    const sign = text[position];
    if (isInString) {
      if (sign === '\\') position++;
      else if (sign === '"') isInString = false;
    } else if (sign === '"') isInString = true;
    else if (sign === ']' || sign === '}') depth--;
    else if (sign === '[' || sign === '{' || sign === ',') {
      if (sign !== ',') depth++;
      if (depth > DEEPEST || ++values > MOST_VALUES) return false;
    }
  }
  return true;
}
