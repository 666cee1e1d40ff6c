import { listenTo } from '../../../src/assistant/engine/actions/meant/heard.ts';
import { says } from '../../../src/core/text/russianPattern.ts';
import { bestOf, type Clause, isWithout, NTH, sharedBy, spokenIn } from './pairedClauses.ts';
import { MOVED, type TextOrder } from './textOrder.ts';

const hasSameSubject = (one: Clause, other: Clause): boolean =>
  one.subject.length > 0 && one.subject.join() === other.subject.join() && isWithout(one) === isWithout(other);

/** «7 марта — встреча с банком» instead of «5 марта — встреча с банком» */
const saysTheSame = (one: Clause, other: Clause): boolean => {
  const [told, own] = [one, other].map(({ words, subject }) => words.filter((word) => !subject.includes(word)).join());
  return told !== '' && told === own;
};

export const contains = (one: Clause, { words }: Clause): boolean =>
  words.length > 0 && words.every((word) => one.words.includes(word));

/** Whether a new line may take the place of an old one: both speak of one thing, or the message names what the old one says. */
function replaces(one: Clause, { said, changes }: TextOrder): (old: Clause) => boolean {
  const heard = listenTo(said);
  const namesRest = (own: Clause, other: Clause) =>
    heard(own.words.filter((word) => !other.words.includes(word)).join(' ')).length > 0;
  return (old) => {
    const isAlike = !old.isLabelled && 2 * sharedBy(one.words, old.words) >= one.words.length;
    // «Взнос для пенсионеров» is another one than «Взнос».
    const isWidened = contains(one, old) && !(old.isLabelled && namesRest(one, old));
    return isAlike || isWidened || namesRest(old, one) || (changes && saysTheSame(old, one));
  };
}

/**
 * The old lines that a new one may stand for, none where it is added. `written` are those that a model has written again
 * as they are.
 */
export function linesMeant(
  one: Clause,
  olds: readonly Clause[],
  written: readonly Clause[],
  order: TextOrder,
): Clause[] {
  const { said, adds, changes } = order;
  const { mark } = one.line;
  // «Третий пункт замени»
  const nth = mark && !adds && says(said, NTH) ? olds.filter(({ line }) => line.mark === mark) : [];
  if (nth.length === 1) return nth;
  const ofSame = olds.filter((old) => hasSameSubject(old, one));
  const isOnlySame = adds || (ofSame.length > 0 && !says(said, MOVED));
  const others = isOnlySame ? [] : olds.filter(replaces(one, order));
  // «Вторник и четверг» comes in place of both.
  const covered = olds.filter((old) => contains(one, old));
  if (!adds && ofSame.length === 0 && covered.length > 1) return covered;
  // «Вместо Руслана Эдик», with both of them in the new text
  const isStale = (old: Clause) => !adds && (changes || ofSame.includes(old));
  const free = olds.filter(
    (old) => (ofSame.includes(old) || others.includes(old)) && (isStale(old) || !written.includes(old)),
  );
  const alike = bestOf(free, (old) => {
    const shared = sharedBy(one.words, old.words);
    return 1 + shared / (one.words.length || 1) + shared / (old.words.length || 1) / 10;
  });
  const spoken = spokenIn(said);
  return bestOf(alike, (old) => 1 + spoken(old));
}
