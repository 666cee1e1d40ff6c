import { listenTo } from '../../../src/assistant/engine/actions/meant/heard.ts';
import { listenToTitles } from '../../../src/assistant/engine/actions/meant/titlesHeard.ts';
import { nameStems } from '../../../src/core/text/matchNames.ts';
import { asOne, type JoinParts, readLines, withoutMarkup } from './textLines.ts';
import type { TextOrder } from './textOrder.ts';
import { replaceValues } from './textValues.ts';

interface PlainLine {
  text: string;
  /** What it speaks of, without its numbers. */
  words: string;
}

const linesOf = (text: string, join: JoinParts = asOne): PlainLine[] =>
  readLines(text, join)
    .lines.flatMap(({ parts }) => parts)
    .flatMap((part) => {
      const plain = withoutMarkup(part.text);
      return plain.trim() ? { text: nameStems(plain), words: nameStems(replaceValues(plain, () => ' ')) } : [];
    });

const without = (lines: readonly PlainLine[], others: readonly PlainLine[]): PlainLine[] =>
  lines.filter(({ text }) => !others.some((other) => other.text === text));

const isWithin = (words: string, others: string): boolean =>
  words.split(' ').every((word) => others.split(' ').includes(word));

/** Whether a model has written all of a text anew, and nothing of it is missing or stands there twice. */
export function isAllOfIt(old: string, given: string, { said, takes, adds, changes, swaps }: TextOrder): boolean {
  const isOneLine = [old, given].every((text) => readLines(text).lines.length === 1);
  const [olds, news] = [old, given].map((text) => linesOf(text, isOneLine ? (parts) => parts : asOne));
  const [gone, added] = [without(olds, news), without(news, olds)];
  if (olds.length < 2 || news.length < olds.length) return false;
  // A column was taken out.
  const isNarrower = news.length === olds.length && news.every(({ text }, at) => isWithin(text, olds[at].text));
  if (takes && gone.length === olds.length && isNarrower) return true;

  const isStale = (!adds || swaps) && gone.length === 0 && added.length > 0;
  const isTwice = new Set(added.map(({ text }) => text)).size < added.length;
  // «Допиши шурпу» with one line less
  const isLonger = (line: PlainLine) => added.some(({ text }) => isWithin(line.text, text));
  const isLost = adds && !changes && news.length === olds.length && !gone.every(isLonger);
  // «Подкова теперь 600» with that price for the hook, too
  const heard = listenTo(said);
  const named = gone.filter(({ text }) => heard(text).length > 0);
  const isOfOther = named.length > 0 && named.length < gone.length;
  return news.length > added.length && gone.length <= added.length && !(isStale || isTwice || isLost || isOfOther);
}

/** The tags of a text that are not closed in it, or closed without being open. */
function looseTags(html: string): string {
  const open = new Map<string, number>();
  for (const [, end, name] of html.toLowerCase().matchAll(/<(\/?)(?!br|hr|img)([a-z]\w{0,12})/g))
    open.set(name, (open.get(name) ?? 0) + (end ? -1 : 1));
  return [...open]
    .filter(([, times]) => times !== 0)
    .sort()
    .join();
}

/** Whether a text that was put together from two has each line of the old one, or what has come in its place. */
export function keepsLines(old: string, merged: string, given: string, order: TextOrder): boolean {
  // «Гранат» in place of a row leaves no row.
  if (looseTags(old) !== looseTags(merged)) return false;
  const { said, takes, adds, changes, swaps } = order;
  const [olds, all, news] = [old, merged, given].map((text) => linesOf(text));
  const [gone, added] = [without(olds, all), without(all, olds)];
  if ((swaps || ((takes || changes) && !adds)) && gone.length === 0) return false;
  if (olds.length < 2) return true;
  if (gone.length > added.length && added.length > 0) return false;
  const isWritten = ({ text, words }: PlainLine) =>
    news.some((line) => line.text === text) ||
    gone.some((line) => line.words === words && line.text.split(' ').length === text.split(' ').length);
  const isLonger = ({ text }: PlainLine) => gone.some((line) => text.startsWith(line.text));
  const left = olds.filter((line) => !gone.includes(line));
  // The old sentence, and the new one behind it
  const isTwice = (line: PlainLine) =>
    (!adds && isLonger(line)) || (left.some((one) => isAlike(line, one)) && !gone.some((one) => isAlike(line, one)));
  return (
    added.every((line) => (isWritten(line) || isLonger(line)) && !isTwice(line)) &&
    !gone.some((line) => isOneOfTwo(line, olds, news, said))
  );
}

/** «Маргарита» stands there twice, in two sizes, and the message does not tell which. */
function isOneOfTwo(line: PlainLine, olds: readonly PlainLine[], news: readonly PlainLine[], said: string): boolean {
  const heard = listenToTitles(said);
  const isOfBoth = (other: PlainLine) =>
    news.some(({ words }) => words !== '' && isWithin(words, line.words) && isWithin(words, other.words));
  return olds.some(
    (other) =>
      other !== line &&
      other.words.length <= line.words.length &&
      isOfBoth(other) &&
      heard(other.text).length >= heard(line.text).length,
  );
}

const SENTENCE = 6;
/** Two sentences that say the same in other words */
function isAlike(one: PlainLine, other: PlainLine): boolean {
  const words = one.words.split(' ');
  const shared = words.filter((word) => other.words.split(' ').includes(word));
  return words.length >= SENTENCE && shared.length * 3 >= words.length * 2;
}
