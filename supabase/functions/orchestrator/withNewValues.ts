/*
 * Rewrites an old clause with the numbers a new wording brings, and returns the new wording itself
 * when it has a word the old clause lacks or more new values than there are old ones to replace.
 */
import { numeralsToDigits } from '../../../src/core/text/numerals.ts';
import type { Clause } from './pairedClauses.ts';
import { valueMeant, valuesOf, withValue } from './textValues.ts';

/** «Залог 3000» changes only the number in «Залог 2000 ₽ или паспорт»; null where nobody can tell which one. */
export function withNewValues({ part, words }: Clause, fresh: Clause, said: string): string | null {
  const text = fresh.part.text.trim();
  if (!fresh.words.every((word) => words.includes(word))) return text;
  const isInWords = [part.text, text].some((one) => !/\d/.test(one));
  const [own, told] = [part.text.trim(), text].map((one) => (isInWords ? numeralsToDigits(one) : one));
  const missing = (some: string, others: string) => {
    const numbers = valuesOf(others).map(({ number }) => number);
    return valuesOf(some).filter(({ number }) => !numbers.includes(number));
  };
  const values = missing(told, own);
  if (values.length === 0) return part.text.trim();
  let written = own;
  for (const value of values) {
    // Worked out again from the partly rewritten clause, so each new value competes only for old
    // numbers that are still there and that the new wording lacks.
    const gone = missing(written, told);
    if (gone.length === 0) return text;
    const old = valueMeant(value, gone, said);
    if (!old) return null;
    written = withValue(written, old, value);
  }
  return written;
}
