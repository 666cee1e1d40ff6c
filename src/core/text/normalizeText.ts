/** Lower case, "ё" as "е", trimmed; punctuation stays. The form in which texts are compared. */
export function normalizeText(text: unknown): string {
  const lower = textOf(text).toLowerCase();
  return (lower.includes('ё') ? lower.replaceAll('ё', 'е') : lower).trim();
}

/** As `normalizeText`, with everything that is neither letter nor digit made a single space. */
export function normalizeForMatch(text: unknown): string {
  return normalizeText(text)
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim();
}

/** The key under which names count as the same: `normalizeText` with single spaces. */
export function normalizeNameKey(text: unknown): string {
  return singleSpaced(normalizeText(text));
}

/** The text in one line, with single spaces. */
export const singleSpaced = (text: string): string => text.replace(/\s+/g, ' ').trim();

/** Any value as trimmed text; nothing gives an empty text. */
export function trimText(value: unknown): string {
  return textOf(value).trim();
}

/** The text with its first letter in upper case. */
export function capitalize(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1);
}

/** The text as it stands behind other words; «НДС» keeps its capitals. */
export const insideSentence = (text: string): string => text.replace(/^.(?=[а-яё])/, (first) => first.toLowerCase());

function textOf(value: unknown): string {
  return value === null || value === undefined ? '' : String(value);
}
