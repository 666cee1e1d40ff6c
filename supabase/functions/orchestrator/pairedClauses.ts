import { listenTo } from '../../../src/assistant/engine/actions/meant/heard.ts';
import { nameStems } from '../../../src/core/text/matchNames.ts';
import { normalizeForMatch } from '../../../src/core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../src/core/text/numerals.ts';
import { russian, says } from '../../../src/core/text/russianPattern.ts';
import { DASH, type Line, type Part, withoutMarkup } from './textLines.ts';
import type { TextOrder } from './textOrder.ts';
import { LINKS, replaceValues, valueMeant, valuesOf } from './textValues.ts';

/** What a part speaks of, and what it says of that: «Гарантия» and «3 года». */
export interface Clause {
  part: Part;
  line: Line;
  words: string[];
  /** «По городу» and «за город» are told apart by them alone. */
  links: string[];
  /** Of «Среда: уха» only «Среда». */
  subject: string[];
  isLabelled: boolean;
  values: string[];
  /** The place in its line. */
  at: number;
}

export function clausesOf(lines: readonly Line[]): Clause[] {
  return lines.flatMap((line) =>
    line.parts
      .filter(({ text }) => /[\p{L}\d]/u.test(text))
      .map((part, at) => {
        const text = numeralsToDigits(withoutMarkup(part.text));
        const [label, ...told] = text.split(DASH);
        const isLabelled = told.length > 0;
        const words = wordsOf(text);
        const links = normalizeForMatch(text).split(' ');
        return {
          part,
          line,
          at,
          words,
          links: links.filter((word) => LINKS.has(word)),
          values: numbersOf(text),
          // «Зал 2» is another one than «Зал 1».
          subject: isLabelled ? [...wordsOf(label), ...numbersOf(label)] : words,
          isLabelled,
        };
      }),
  );
}

const numbersOf = (text: string): string[] => valuesOf(text).map(({ number }) => number);

const wordsOf = (text: string): string[] =>
  nameStems(replaceValues(text, (word) => ` ${word}`))
    .split(' ')
    .filter((word) => word && !LINKS.has(word));

/** «Место без электричества» is another one than «место с электричеством». */
export const isWithout = ({ links }: Clause): boolean => links.includes('без');
export const sizeOf = ({ words, values }: Clause): number => words.length + values.length;
const isSaidOf = ({ isLabelled, values }: Clause): boolean => isLabelled || values.length > 0;
export const sharedBy = (one: readonly string[], other: readonly string[]): number =>
  one.filter((word) => other.includes(word)).length;

/** The same words and numbers, in whatever form. */
const isSame = (old: Clause, fresh: Clause): boolean =>
  old.words.length === fresh.words.length &&
  sharedBy(fresh.words, old.words) === old.words.length &&
  old.values.join() === fresh.values.join() &&
  (old.words.length > 0 || old.at === fresh.at);

const ALIKE = 2 / 3;

/** How surely two clauses say something of the same thing, from 0 to 3. */
function sameSubject(old: Clause, fresh: Clause, { adds, changes }: TextOrder): number {
  if (isSame(old, fresh)) return 3;
  const isLabelled = old.isLabelled && fresh.isLabelled;
  if (isWithout(old) !== isWithout(fresh)) return 0;
  // «Соня: орехи, мёд» says more than «Соня: орехи».
  if (adds && !changes) return isLabelled && old.subject.join() === fresh.subject.join() ? 2 : 0;
  const shared = sharedBy(fresh.subject, old.subject);
  const least = Math.min(old.subject.length, fresh.subject.length);
  // «Замена крана 1500» and «Замена замка 900» are two prices, and so are «Шаурма» and «Шаурма большая».
  if (isSaidOf(old) && isSaidOf(fresh)) {
    const isWithin = shared === (isLabelled ? fresh.subject.length : least);
    // «До 6 км 310 руб.» is named by its first number.
    if (least === 0) return sharedBy(old.values, fresh.values) > 0 ? 1 : 0;
    return isWithin ? 1 + shared / Math.max(old.subject.length, fresh.subject.length) : 0;
  }
  const share = least > 0 ? shared / least : 0;
  return share >= ALIKE ? share : 0;
}

export type Pairs = Map<Clause, Clause>;

export const NTH = russian`\<(?:(?:втор|трет|четверт|пят|шест|седьм|восьм|девят)[а-яё]{2,3}\>|пункт[а-яё]{0,2} \d)`;

/** Which old clause each new one stands for. */
export function pairUp(olds: readonly Clause[], news: readonly Clause[], order: TextOrder): Pairs {
  const pairs: Pairs = new Map();
  const free = [...olds];
  const pair = (fresh: Clause, old: Clause | undefined) => {
    if (old) pairs.set(fresh, old);
    if (old) free.splice(free.indexOf(old), 1);
  };
  let before: Clause | undefined;
  for (const [at, fresh] of news.entries()) {
    const isValue = fresh.words.length === 0;
    const beside = isValue && news[at - 1]?.line === fresh.line ? news[at - 1] : undefined;
    // The price in a row belongs to what the row is about.
    const row = beside && pairs.get(beside)?.line;
    const near = row || (beside && order.adds) ? free.filter(({ line }) => line === row) : free;
    const alike = bestOf(
      near,
      (old) =>
        sameSubject(old, fresh, order) *
        (1 + (sharedBy(fresh.links, old.links) + sharedBy(fresh.values, old.values)) / 100),
    );
    // «5 минут» may stand in several lines.
    const same = alike.find(({ line }) => line === before?.line) ?? alike[0];
    // «До 50 кубов 6000» is added to «до 30 кубов 4500».
    const isOwnLine = !beside && order.adds && !order.changes;
    pair(fresh, same ?? (isValue && !isOwnLine ? ofOldValue(fresh, near, news, order) : undefined));
    before = pairs.get(fresh) ?? before;
  }
  if (repeats(olds, pairs) || order.adds || !order.changes) return pairs;
  for (const fresh of news) {
    if (pairs.has(fresh)) continue;
    const left = free.filter((old) => order.swaps || sharedBy(fresh.words, old.words) > 0);
    pair(fresh, ordered(left, fresh, order));
  }
  return pairs;
}

/** «15:30» alone takes the place of the one value that it can stand for. */
function ofOldValue(
  { part }: Clause,
  olds: readonly Clause[],
  news: readonly Clause[],
  { said }: TextOrder,
): Clause | undefined {
  const read = (text: string, known: readonly Clause[]) =>
    valuesOf(numeralsToDigits(text)).filter(({ number }) => !known.some(({ values }) => values.includes(number)));
  const [value] = read(part.text, olds);
  const gone = olds.flatMap((clause) => read(clause.part.text, news).map((old) => ({ ...old, clause })));
  return value && valueMeant(value, gone, said)?.clause;
}

/** «Вместо риса поставь пюре», «третий пункт замени» */
function ordered(olds: readonly Clause[], { line: { mark } }: Clause, { said }: TextOrder): Clause | undefined {
  const nth = says(said, NTH) ? olds.find(({ line }) => mark && line.mark === mark) : undefined;
  const [named, ...others] = bestOf(olds, spokenIn(said));
  return nth ?? (others.length === 0 ? named : undefined);
}

/** Whoever writes a line again that has not changed has written all of the text; of a single line, a part of it. */
export function repeats(olds: readonly Clause[], pairs: Pairs): boolean {
  const repeated = new Set([...pairs].flatMap(([fresh, old]) => (isSame(old, fresh) ? old : [])));
  const isOneLine = olds.every(({ line }) => line === olds[0].line);
  return [...repeated].some(({ line }) => isOneLine || olds.every((old) => old.line !== line || repeated.has(old)));
}

/** Tells how many words of a clause somebody has said. */
export function spokenIn(said: string): (clause: Clause) => number {
  const hears = listenTo(
    said
      .split(/\s+/)
      .filter((word) => !LINKS.has(word))
      .join(' '),
  );
  const numbers = numbersOf(numeralsToDigits(said));
  return ({ part, words, values }) =>
    words.length === 0 ? sharedBy(values, numbers) : hears(withoutMarkup(part.text)).length;
}

export function bestOf(clauses: readonly Clause[], scoreOf: (clause: Clause) => number): Clause[] {
  const scores = clauses.map(scoreOf);
  const best = Math.max(...scores);
  return clauses.filter((_, at) => best > 0 && scores[at] === best);
}
