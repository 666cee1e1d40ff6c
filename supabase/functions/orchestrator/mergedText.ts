import { nameStems } from '../../../src/core/text/matchNames.ts';
import { capitalize } from '../../../src/core/text/normalizeText.ts';
import { keepCount } from './lineNumbers.ts';
import { mergeLines } from './mergedLines.ts';
import {
  bestOf,
  type Clause,
  clausesOf,
  type Pairs,
  pairUp,
  repeats,
  sharedBy,
  sizeOf,
  spokenIn,
} from './pairedClauses.ts';
import { placeOf } from './placeOfLine.ts';
import {
  asOne,
  byLabels,
  DASH,
  insertLine,
  type Line,
  type Lines,
  type Part,
  readLines,
  removeLine,
  rewrite,
  writeLines,
} from './textLines.ts';
import { saidToGo, type TextOrder } from './textOrder.ts';
import { withNewValues } from './withNewValues.ts';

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

/**
 * An old text with what a model writes of it, be it all of the new text or only what is different. A clause takes the
 * place of the one about the same thing, what is new comes where the model has put it, and only what somebody wants out
 * goes.
 */
export function mergedText(old: string, given: string, order: TextOrder): MergedText {
  // What goes may be one of several that stand behind a label.
  const join = haveOneForm(old, given) ? asOne : DASH.test(given) && !order.takes ? byLabels : undefined;
  const text = readLines(old, join);
  const fresh = readLines(CELL.test(old) && !CELL.test(given) ? inRows(given) : given, join);
  if (join === asOne) {
    const isSure = mergeLines(text, fresh, order);
    return { text: isSure ? writeLines(text) : given, isSure };
  }
  const [olds, news] = [clausesOf(text.lines), clausesOf(fresh.lines)];
  const pairs = pairUp(olds, news, order);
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
    const anew = withNewValues(own, clause, order.said);
    if (anew === null) return { text: given, isSure: false };
    const isToldOf = clause.isLabelled || clause.values.length > 0 || own.values.length === 0;
    isKept &&= order.takes || (isToldOf && anew.length * 3 >= own.part.text.trim().length);
    rewrite(own.part, anew);
  }
  const count = keepCount(text);
  // «Вычеркни демонтаж» with «Демонтаж вычеркнут» as the text
  if (order.adds || order.changes || !order.takes) addNew(text, fresh.lines, news, pairs, order);
  takeAway(text, gone);
  count();
  return { text: writeLines(text), isSure: isKept };
}

/** Whether each line that is given looks like one of several that are there: then it is a whole one. */
function haveOneForm(old: string, given: string): boolean {
  const formOf = ({ parts }: Line) => {
    const label = parts.findIndex(({ text }) => DASH.test(text));
    const ends = parts.map(({ end }) => end.trim());
    return label < 0 ? ends.join('|') : `${ends.slice(0, label).join('|')}—`;
  };
  const [olds, news] = [old, given].map((text) => readLines(text).lines.map(formOf));
  return olds.length > 1 && news.every((form) => olds.includes(form));
}

/** «Старую цену удали, поставь 260» */
const hasNewValue = ([fresh, old]: [Clause, Clause]): boolean =>
  fresh.values.some((value) => !old.values.includes(value));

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
    if (at === behind) last = placeOf(text.lines, line, said);
    const clauses = news.filter((clause) => clause.line === line);
    const known = clauses.find((clause) => pairs.has(clause));
    if (known) {
      last = (pairs.get(known) as Clause).line;
      addParts(last, line, clauses, pairs);
    } else if (clauses.length > 0) {
      last = insertLine(text, last, line);
    }
  });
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
