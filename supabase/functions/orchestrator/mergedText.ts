import { FIRST } from '../../../src/assistant/engine/actions/meant/sparedText.ts';
import { nameStems } from '../../../src/core/text/matchNames.ts';
import { capitalize } from '../../../src/core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../src/core/text/numerals.ts';
import { says } from '../../../src/core/text/russianPattern.ts';
import {
  bestOf,
  type Clause,
  clausesOf,
  NTH,
  type Pairs,
  pairUp,
  repeats,
  sharedBy,
  spokenIn,
} from './pairedClauses.ts';
import { DASH, insertLine, type Line, type Lines, type Part, readLines, removeLine, writeLines } from './textLines.ts';
import { saidToGo, type TextOrder } from './textOrder.ts';
import { valueMeant, valuesOf, withValue } from './textValues.ts';

export interface MergedText {
  text: string;
  /** What of the old text is in the new one, or gone, follows from the words. */
  isSure: boolean;
}

/** The clauses that somebody wants out: those that are named, or the only one that the new text leaves out. */
function takenOut(
  olds: readonly Clause[],
  missing: readonly Clause[],
  pairs: Pairs,
  { said, takes, adds }: TextOrder,
): Clause[] {
  // «Самовывоза больше нет»
  if (!takes && (adds || !repeats(olds, pairs))) return [];
  const spoken = spokenIn(saidToGo(said));
  const sent = [...pairs.values()];
  const isNamed = ({ line }: Clause) => olds.some((one) => one.line === line && spoken(one) > 0);
  const isChanged = [...pairs].some(hasNewValue);
  const isRepeated = !isChanged && [...pairs].every(([fresh, old]) => sharedBy(fresh.words, old.words) > 0);
  // Only what has to go was written.
  if (takes && isRepeated && missing.length > 0 && sent.every(isNamed) && !missing.some(isNamed)) return sent;
  const named = bestOf(missing, spoken);
  const lines = new Set((named.length > 0 ? named : missing).map(({ line }) => line));
  if (named.length === 0 && (!takes || isChanged || lines.size > 1 || sent.length === 0)) return [];
  const isWholeLine = (line: Line) => !sent.some((clause) => clause.line === line);
  return missing.filter((clause) => named.includes(clause) || (lines.has(clause.line) && isWholeLine(clause.line)));
}

/** «Залог 3000» changes only the number in «Залог 2000 ₽ или паспорт»; null where nobody can tell which one. */
function writtenAnew({ part, words }: Clause, fresh: Clause, said: string): string | null {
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
    const gone = missing(written, told);
    if (gone.length === 0) return text;
    const old = valueMeant(value, gone, said);
    if (!old) return null;
    written = withValue(written, old, value);
  }
  return written;
}

/** «Кошка» in place of «собака» */
function inCaseOf(old: string, text: string, said: string): string {
  const [word = ''] = text.toLowerCase().match(/^\p{L}+/u) ?? [];
  return /^\p{Ll}/u.test(old) && `${old} ${said}`.includes(word) ? word + text.slice(word.length) : text;
}

/**
 * An old text with what a model writes of it, be it all of the new text or only what is different. A clause takes the
 * place of the one about the same thing, what is new comes where the model has put it, and only what somebody wants out
 * goes.
 */
export function mergedText(old: string, given: string, order: TextOrder): MergedText {
  // What goes may be one of several that stand behind a label.
  const isLabelled = DASH.test(given) && !order.takes;
  const text = readLines(old, isLabelled);
  const fresh = readLines(CELL.test(old) && !CELL.test(given) ? inRows(given) : given, isLabelled);
  const [olds, news] = [clausesOf(text.lines), clausesOf(fresh.lines)];
  const stale = order.changes && !order.adds ? leftBeside(olds, news) : [];
  takeAway(fresh, stale);
  if (stale.length > 0) return mergedText(old, writeLines(fresh), order);
  const written = new Set(news.flatMap(({ words, values }) => [...words, ...values]));
  // However it is arranged now, nothing is lost.
  const holdsAll = olds.every(({ words, values }) => [...words, ...values].every((word) => written.has(word)));
  if (holdsAll && keepsForm(old, given)) return { text: given, isSure: true };

  const pairs = pairUp(olds, news, order);
  if (changesOther(olds, pairs, order)) return { text: given, isSure: false };
  const strays = changedUnsaid(pairs, order);
  for (const [clause, own] of strays) clause.part.text = own.part.text;
  if (strays.length > 0) return mergedText(old, writeLines(fresh), order);
  const found = new Set(pairs.values());
  const missing = olds.filter((clause) => !found.has(clause));
  const gone = takenOut(olds, missing, pairs, order);
  // Nobody asked for more, and it was not said either.
  const isInvented = (clause: Clause) => !pairs.has(clause) && !isTold([clause], order);
  if (!order.adds && pairs.size > 0 && news.some(isInvented)) return { text: given, isSure: false };
  const isUnknown = order.takes
    ? missing.length > 0 && gone.length === 0 && !order.swaps && ![...pairs].some(hasNewValue)
    : pairs.size === 0 && !order.adds && (order.swaps || order.dictates || !isTold(news, order));
  if (isUnknown) return { text: given, isSure: false };

  const isShort = !repeats(olds, pairs) && [...pairs].some(([clause, own]) => sizeOf(clause) < sizeOf(own));
  if (!isShort && missing.every((clause) => gone.includes(clause)) && keepsForm(old, given)) {
    return { text: given, isSure: true };
  }
  // «В среду» in place of a whole sentence would lose what it says.
  let isKept = true;
  for (const [clause, own] of pairs) {
    const anew = writtenAnew(own, clause, order.said);
    if (anew === null) return { text: given, isSure: false };
    const changed = inCaseOf(own.part.text.trim(), anew, order.said);
    const isToldOf = clause.isLabelled || clause.values.length > 0 || own.values.length === 0;
    isKept &&= order.takes || (isToldOf && changed.length * 3 >= own.part.text.trim().length);
    own.part.text = own.part.text.replace(/\S(?:.*\S)?/s, () => changed);
  }
  const isNumbered = numbered(text).every(({ mark }, at) => parseInt(mark, 10) === at + 1);
  // «Вычеркни демонтаж» with «Демонтаж вычеркнут» as the text
  if (order.adds || order.changes || !order.takes) addNew(text, fresh.lines, news, pairs, order);
  takeAway(text, gone);
  for (const [at, line] of isNumbered ? numbered(text).entries() : [])
    line.mark = line.mark.replace(/^\d+/, `${at + 1}`);
  return { text: writeLines(text), isSure: isKept };
}

/** «Ватрушка теперь 350» as the price of something else */
function changesOther(olds: readonly Clause[], pairs: Pairs, { said }: TextOrder): boolean {
  const spoken = spokenIn(said);
  const changed = [...pairs].filter(hasNewValue).map(([, old]) => old);
  const isNamed = (old: Clause) => old.values.length > 0 && old.words.length > 0 && spoken(old) > 0;
  return changed.length > 0 && !changed.some((old) => spoken(old) > 0) && olds.some(isNamed);
}

/** «Филе теперь 3200» as a second line beside the old price */
const leftBeside = (olds: readonly Clause[], news: readonly Clause[]): Clause[] =>
  news.filter(({ words, values }) => {
    const says = (one: Clause) => one.words.join() === words.join() && words.length > 0;
    const isOld = olds.some((one) => says(one) && one.values.join() === values.join());
    return isOld && values.length > 0 && news.some((one) => says(one) && one.values.join() !== values.join());
  });

/** «Подкова теперь 600» with that price for the hook, too */
function changedUnsaid(pairs: Pairs, { said }: TextOrder): [Clause, Clause][] {
  const spoken = spokenIn(said);
  const changed = [...pairs].filter(hasNewValue);
  const told = changed.filter(([, old]) => spoken(old) > 0).flatMap(([{ values }]) => values);
  return changed.filter(([{ values }, old]) => spoken(old) === 0 && values.every((value) => told.includes(value)));
}

/** «Старую цену удали, поставь 260» */
const hasNewValue = ([fresh, old]: [Clause, Clause]): boolean =>
  fresh.values.some((value) => !old.values.includes(value));
const sizeOf = ({ words, values }: Clause): number => words.length + values.length;
const numbered = ({ lines }: Lines): Line[] => lines.filter(({ mark }) => /^\d+[.)]/.test(mark));
const FORM = /<(?:table|ul|ol|h[1-6])\b/gi;

/** A table is no table any more when a model writes it as plain lines. */
const keepsForm = (old: string, given: string): boolean => {
  const forms = new Set(given.toLowerCase().match(FORM));
  return (old.toLowerCase().match(FORM) ?? []).every((form) => forms.has(form));
};

/** Whether a new text comes from the message, and not from the old text in other words. */
function isTold(news: readonly Clause[], { said }: TextOrder): boolean {
  const words = news.flatMap((clause) => clause.words);
  const told = new Set(nameStems(said).split(' '));
  return words.length > 0 && words.filter((word) => told.has(word)).length * 2 >= words.length;
}

function addNew(text: Lines, fresh: readonly Line[], news: readonly Clause[], pairs: Pairs, { said }: TextOrder): void {
  const [first] = pairs.values();
  let last: Line | undefined = text.lines[text.lines.indexOf(first?.line) - 1];
  const end = news.findLastIndex((clause) => pairs.has(clause));
  const behind = fresh.indexOf(news[end]?.line) + 1;
  fresh.forEach((line, at) => {
    if (at === behind) last = placeSaid(text.lines, line, said);
    const clauses = news.filter((clause) => clause.line === line);
    const known = clauses.find((clause) => pairs.has(clause));
    if (known) {
      last = (pairs.get(known) as Clause).line;
      addParts(last, line, clauses, pairs);
    } else if (clauses.length > 0) {
      const { mark } = last ?? text.lines[0] ?? line;
      last = insertLine(text, last, { mark, parts: [...line.parts] });
    }
  });
}

/** The line behind which something new belongs: «вторым пунктом», «в начало», else the last one. */
function placeSaid(lines: readonly Line[], { mark, parts }: Line, said: string): Line | undefined {
  const nth = says(said, NTH) ? parseInt(mark, 10) : 0;
  // «Первый танец» is no place.
  if (says(said, FIRST) && !parts.some(({ text }) => says(text, FIRST))) return undefined;
  return nth > 1 && nth <= lines.length ? lines[nth - 2] : lines[lines.length - 1];
}

/** What a line says more than the old one, at its place there. */
function addParts({ parts }: Line, line: Line, clauses: readonly Clause[], pairs: Pairs): void {
  if (clauses.every((clause) => pairs.has(clause))) return;
  // Cells can't be added to one row of a table.
  if (line.parts.some(({ end }) => CELL.test(end))) return void parts.splice(0, parts.length, ...line.parts);
  let before: Part | undefined;
  for (const clause of clauses) {
    const own = pairs.get(clause)?.part;
    if (own && !parts.includes(own)) continue;
    if (!own && before) {
      const joint = line.parts[line.parts.indexOf(clause.part) - 1].end;
      const part = { text: clause.part.text, end: before.end };
      before.end = joint;
      parts.splice(parts.indexOf(before) + 1, 0, part);
      before = part;
    } else if (!own) {
      before = { ...clause.part };
      parts.unshift(before);
    } else before = own;
  }
}

const CELL = /<t[dh]/i;
const BULLET = /^[•–*-]\s+/;

/** «Мойка — 700 ₽» as a row of the table that it is written into. */
const inRows = (given: string): string =>
  given.replace(/<(p|li)>(.*?)<\/\1>/gs, (line, _, text: string) => {
    const cells = text.replace(BULLET, '').split(DASH);
    return cells.length > 1 ? `<tr>${cells.map((cell) => `<td>${cell}</td>`).join('')}</tr>` : line;
  });

/** Takes clauses out, and lines of which nothing is left. */
function takeAway(text: Lines, gone: readonly Clause[]): void {
  for (const { line, part } of gone) {
    const { parts } = line;
    const at = parts.indexOf(part);
    if (parts[at + 1]?.text.trim()) {
      if (at === 0) parts[1].text = capitalize(parts[1].text);
    } else if (at > 0) parts[at - 1].end = part.end;
    parts.splice(at, 1);
    if (!parts.some(({ text: left }) => /[\p{L}\d]/u.test(left))) removeLine(text, text.lines.indexOf(line));
  }
}
