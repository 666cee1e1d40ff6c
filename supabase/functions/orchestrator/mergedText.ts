import { escapeHtml } from '../../../src/core/html/escape.ts';
import { nameStems } from '../../../src/core/text/matchNames.ts';

/** Tags, what ends a clause, and the clauses themselves. «0,5» and «14:30» hold no end. */
const PIECES = /<\/?[a-z][^<>]*>|[.,;!?](?=[\s<]|$)|\n|(?:[^<.,;!?\n]|[.,;!?](?![\s<]|$)|<(?!\/?[a-z][^<>]*>))+/gi;
const TAG = /<\/?[a-z][^<>]*>/gi;

const wordsOf = (clause: string): string[] =>
  nameStems(clause)
    .split(' ')
    .filter((word) => word.length >= 2 && !/\d/.test(word));

const isClause = (piece: string): boolean => !/^<\/?[a-z]/i.test(piece) && /\p{L}/u.test(piece);

/** How much the words of two clauses say of the same thing, from 0 to 1. */
function likeness(words: readonly string[], others: readonly string[]): number {
  const shared = words.filter((word) => others.includes(word)).length;
  return shared / Math.max(1, Math.min(words.length, others.length));
}

const NUMBER = /\d+(?:[ \u00a0]\d{3})*(?:[.,]\d+)?/g;

/** «Залог 3000» in «Залог 2000 ₽ или паспорт» changes the number only. */
function withNewNumber(old: string, given: string): string | null {
  const [numbers, others] = [given.match(NUMBER), old.match(NUMBER)];
  const held = new Set(wordsOf(old));
  const saysNoMore = wordsOf(given).every((word) => held.has(word));
  return saysNoMore && numbers?.length === 1 && others?.length === 1 ? old.replace(others[0], numbers[0]) : null;
}

const ALIKE = 2 / 3;

/**
 * A text with what somebody writes of it: a clause takes the place of the one that says the same of the same thing, as
 * «Полка 2500 ₽» does for «Полка 2200 ₽». Everything else stays, and what is new comes behind it.
 */
export function mergedText(old: string, given: string, isAddition: boolean): string {
  const pieces: string[] = old.match(PIECES) ?? [];
  const clauses = pieces.flatMap((piece, at) => (isClause(piece) ? [{ at, words: wordsOf(piece) }] : []));
  const fresh = (given.replace(TAG, '\n').match(PIECES) ?? []).filter(isClause);
  const taken = new Set<number>();
  const added = fresh.filter((clause) => {
    const words = wordsOf(clause);
    const [best] = clauses
      .filter(({ at }) => !taken.has(at))
      .map(({ at, words: others }) => ({ at, alike: likeness(others, words) }))
      .sort((one, other) => other.alike - one.alike);
    const isSame = best && nameStems(pieces[best.at]) === nameStems(clause);
    if (!best || best.alike < ALIKE || (isAddition && !isSame)) return true;
    taken.add(best.at);
    pieces[best.at] =
      withNewNumber(pieces[best.at], clause) ?? pieces[best.at].replace(/\S(?:.*\S)?/s, () => clause.trim());
    return false;
  });
  const changed = pieces.join('');
  // Nothing of several clauses is left that the new text doesn't speak of.
  const told = new Set(wordsOf(given));
  const isWhole = taken.size > 1 && taken.size === clauses.length;
  if (isWhole && wordsOf(changed.replace(TAG, ' ')).every((word) => told.has(word))) return given;
  if (added.length === 0) return changed;
  const text = added.length === fresh.length ? given : added.map((clause) => clause.trim()).join('. ');
  const isHtml = old.search(TAG) >= 0;
  return isHtml ? `${changed}${text.search(TAG) >= 0 ? text : `<p>${escapeHtml(text)}</p>`}` : `${changed}\n${text}`;
}
