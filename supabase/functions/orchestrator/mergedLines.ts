import { listenTo } from '../../../src/assistant/engine/actions/meant/heard.ts';
import { says } from '../../../src/core/text/russianPattern.ts';
import { contains, linesMeant } from './lineMeant.ts';
import { keepCount } from './lineNumbers.ts';
import { bestOf, type Clause, clausesOf, NTH, type Pairs, sizeOf, spokenIn } from './pairedClauses.ts';
import { placeOf } from './placeOfLine.ts';
import { DASH, insertLine, type Line, type Lines, removeLine, rewrite } from './textLines.ts';
import { saidToGo, type TextOrder } from './textOrder.ts';
import { withNewValues } from './withNewValues.ts';

/** A text that consists of lines, and those that a model has written for it. */
interface Merge {
  text: Lines;
  olds: readonly Clause[];
  news: readonly Clause[];
  /** The lines that were written again as they are. */
  same: Pairs;
  order: TextOrder;
}

/**
 * Puts the lines of `fresh` into a text that consists of such lines: each takes the place of the one that is meant, or
 * comes to them. False where the words leave more than one reading.
 */
export function mergeLines(text: Lines, fresh: Lines, order: TextOrder): boolean {
  const [olds, written] = [clausesOf(text.lines), clausesOf(fresh.lines)];
  const free = new Map<string, Clause[]>();
  for (const old of olds) free.set(keyOf(old), [...(free.get(keyOf(old)) ?? []), old]);
  const seen = new Set<string>();
  // A model may write what is new in its place, and once more at the end.
  const news = written.filter((one) => {
    const isAgain = seen.has(keyOf(one)) && !free.has(keyOf(one));
    seen.add(keyOf(one));
    return !isAgain;
  });
  const same: Pairs = new Map();
  for (const one of news) {
    const old = free.get(keyOf(one))?.shift();
    if (old) same.set(one, old);
  }
  const merge = { text, olds, news, same, order };
  const count = keepCount(text);
  const isSure = news.every((one) => same.has(one)) ? takeOut(merge) : putInPlace(merge);
  count();
  return isSure;
}

function putInPlace(merge: Merge): boolean {
  const replaced = linesReplaced(merge);
  return replaced !== null && putIn(merge, replaced) && takeOutBeside(merge, replaced);
}

/** What two lines share that say the same. */
const keyOf = ({ words, links, values }: Clause): string => [words, links, values].join(';');

/** Which old line each new one takes the place of; null where nobody can tell. */
function linesReplaced({ olds, news, same, order }: Merge): Pairs | null {
  const { takes, adds, changes, said } = order;
  const replaced: Pairs = new Map();
  for (const one of news.filter((line) => !same.has(line))) {
    const taken = [...replaced.values()];
    const meant = linesMeant(one, olds, [...same.values()], order);
    const before = same.get(news[news.indexOf(one) - 1]);
    const next = meant.filter((old) => before && olds.indexOf(old) === olds.indexOf(before) + 1);
    const [old, ...others] = (next.length > 0 ? next : meant).filter((line) => !taken.includes(line));
    if (others.length > 0) return null;
    if (old) replaced.set(one, old);
    else if ((takes && same.size === 0) || (changes && !adds)) return null;
  }
  // All of another text
  if (replaced.size + same.size === 0 && !adds && news.length >= olds.length) return null;
  for (const [one, old] of changedUnsaid(replaced, said)) {
    replaced.delete(one);
    same.set(one, old);
  }
  return replaced;
}

/** «Подкова теперь 600» with that price for the hook, too */
function changedUnsaid(replaced: Pairs, said: string): [Clause, Clause][] {
  const spoken = spokenIn(said);
  const told = [...replaced].filter(([, old]) => spoken(old) > 0).flatMap(([{ values }]) => values);
  return [...replaced].filter(
    ([{ values }, old]) => spoken(old) === 0 && values.length > 0 && values.every((value) => told.includes(value)),
  );
}

function putIn({ text, olds, news, same, order }: Merge, replaced: Pairs): boolean {
  const stale = [...replaced.values()];
  const end = news.findLastIndex((one) => replaced.has(one) || same.has(one));
  // Behind the lines that were written again there may be more.
  const isCut = same.size + replaced.size < olds.length;
  // What was written before other lines comes before them.
  const place = (at: number): Line | undefined => {
    const next = at < end ? news.slice(at + 1).find((one) => replaced.has(one) || same.has(one)) : undefined;
    const own = next && (replaced.get(next) ?? same.get(next));
    return own ? text.lines[text.lines.indexOf(own.line) - 1] : placeOf(text.lines, news[at].line, order.said);
  };
  let last: Line | undefined;
  for (const [at, one] of news.entries()) {
    const old = replaced.get(one);
    const kept = same.get(one);
    if (kept && stale.includes(kept)) continue;
    if (old) {
      const anew = writtenAnew(old, one, order);
      if (anew === null) return false;
      rewrite(old.part, anew);
    }
    const own = (old ?? kept)?.line;
    const before = isCut && at === end + 1 ? undefined : last;
    const behind = own ?? before ?? place(at);
    last = own ?? insertLine(text, behind, one.line);
  }
  return true;
}

/** The text of a new line in place of an old one; null where something would be lost that nobody has spoken of. */
function writtenAnew(old: Clause, one: Clause, { said, adds, changes }: TextOrder): string | null {
  const [before, fresh] = [old, one].map(({ part }) => part.text.trim());
  if (adds && !changes) {
    if (contains(one, old)) return one.words.length > old.words.length ? fresh : null;
    // «В четверг ещё Настя дежурит»
    const told = fresh.split(DASH).slice(1).join(' ');
    return old.isLabelled && one.values.length === 0 ? `${before}, ${told}` : null;
  }
  const missing = old.words.filter((word) => !one.words.includes(word));
  const heard = listenTo(said);
  if (says(said, NTH) || (missing.length > 0 && missing.every((word) => heard(word).length > 0))) return fresh;
  if (fresh.length < before.length && contains(old, one)) {
    const anew = withNewValues(old, one, said);
    return anew === fresh && missing.length > 0 ? null : anew;
  }
  return sizeOf(one) < sizeOf(old) ? null : fresh;
}

/** Of a text that was written without some of its lines those go that are named. */
function takeOut({ text, olds, news, same, order }: Merge): boolean {
  const sent = [...same.values()];
  const missing = olds.filter((old) => !sent.includes(old));
  const spoken = spokenIn(saidToGo(order.said));
  const most = Math.max(0, ...missing.map(spoken));
  // Only what has to go was written.
  const isOnlyThat = news.length < missing.length && sent.every((old) => spoken(old) > most);
  const gone = isOnlyThat ? sent : bestOf(missing, spoken);
  const isSure = gone.length > 0 && (order.takes || gone.length === missing.length);
  for (const { line } of isSure ? gone : []) removeLine(text, text.lines.indexOf(line));
  return isSure;
}

/** «Зимний тариф убери, а летний сделай 1400» */
function takeOutBeside({ text, olds, same, order }: Merge, replaced: Pairs): true {
  const there = [...replaced.values(), ...same.values()];
  const left = olds.filter((line) => !there.includes(line));
  const spoken = spokenIn(saidToGo(order.said));
  const isNamed = order.takes && same.size > 0 && left.every((line) => spoken(line) > 0);
  for (const { line } of isNamed ? left : []) removeLine(text, text.lines.indexOf(line));
  return true;
}
