import { englishTexts } from './englishTexts.ts';
import { getLanguage } from './language.ts';
import { tx } from './translate.ts';

/**
 * Failures are worded where they happen, often before anybody knows who will read them: they reach the screen as finished
 * sentences with their values filled in. This finds the dictionary's text behind one, for its English.
 */
export function translateSentence(russian: string): string {
  if (getLanguage() !== 'en') return russian;
  const found = findText(Object.keys(englishTexts()), russian);
  return found ? tx(found.text, found.values) : russian;
}

/** Whether a text is one of ours in English and no technical message. */
export function isEnglishSentence(text: string): boolean {
  return findText(Object.values(englishTexts()), text) !== undefined;
}

interface FoundText {
  text: string;
  values: Record<string, string>;
}

function findText(texts: readonly string[], sentence: string): FoundText | undefined {
  if (texts.includes(sentence)) return { text: sentence, values: {} };
  for (const text of texts) {
    const values = text.includes('{') && readValues(text, sentence);
    if (values) return { text, values };
  }
  return undefined;
}

/** A text with fewer letters of its own, such as "{a}: {b}", would fit anything. */
const OWN_LETTERS_MIN = 10;

/** What stands in the places of a text's `{placeholders}`; undefined when the sentence is not made of it. */
function readValues(text: string, sentence: string): Record<string, string> | undefined {
  const pieces = text.split(/\{(\w+)\}/);
  const ownWords = pieces.filter((_, index) => index % 2 === 0);
  if (ownWords.join('').length < OWN_LETTERS_MIN || !sentence.startsWith(ownWords[0])) return undefined;
  const pattern = pieces.map((piece, index) => (index % 2 === 0 ? escapePattern(piece) : `(?<${piece}>.*)`)).join('');
  return sentence.match(new RegExp(`^${pattern}$`, 's'))?.groups;
}

const escapePattern = (text: string): string => text.replace(/[$()*+.?[\\\]^{|}]/g, '\\$&');
