import { listenTo } from '../../../src/assistant/engine/actions/meant/heard.ts';
import { unitOfWord } from '../../../src/assistant/engine/parser/stock/units.ts';
import { nameStems } from '../../../src/core/text/matchNames.ts';
import { normalizeForMatch } from '../../../src/core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../src/core/text/numerals.ts';
import { russian, says } from '../../../src/core/text/russianPattern.ts';
import type { Line, Part } from './textLines.ts';

/** What somebody wants done with a text. */
export interface TextOrder {
  said: string;
  adds: boolean;
  changes: boolean;
  takes: boolean;
  /** All of it is to be another one. */
  rewrites: boolean;
}

/** What a part speaks of, and what it says of that: «Гарантия» and «3 года». */
export interface Clause {
  part: Part;
  line: Line;
  words: string[];
  /** «По городу» and «за город» are told apart by them alone. */
  links: string[];
  /** Of «Среда: уха» only «Среда». */
  subject: string[];
  values: string[];
  /** The place in its line. */
  at: number;
}

export const VALUE = /(\d[\d\u00a0]*(?: \d{3}(?!\d))*(?:[.,:]\d+)?)(\s?(?:₽|%|\p{L}{1,12}))?/gu;
export const DASH = /\s+[—–-]\s+|:\s+/;
const OTHER_UNIT = /^(?:₽|%|год|лет|месяц|недел|дн|день|час|минут|сут|раз|руб)/i;
export const isUnit = (word: string): boolean => unitOfWord(word) !== null || OTHER_UNIT.test(word.trim());
const LINKS = new Set('и а в во с со к ко у о об на до за по из от для или то же'.split(' '));

export function clausesOf(lines: readonly Line[]): Clause[] {
  return lines.flatMap((line) =>
    line.parts
      .filter(({ text }) => /[\p{L}\d]/u.test(text))
      .map((part, at) => {
        const text = numeralsToDigits(part.text.replace(/<[^<>]*>/g, ' '));
        const [label, ...told] = text.split(DASH);
        const values = [...text.matchAll(VALUE)].map(([, number]) => number.replace(/\s/g, ''));
        const words = wordsOf(text);
        const links = normalizeForMatch(text)
          .split(' ')
          .filter((word) => LINKS.has(word));
        return { part, line, at, words, links, values, subject: told.length > 0 ? wordsOf(label) : words };
      }),
  );
}

const wordsOf = (text: string): string[] =>
  nameStems(text.replace(VALUE, (_, _number, unit = '') => (isUnit(unit) ? ' ' : ` ${unit}`)))
    .split(' ')
    .filter((word) => word && !LINKS.has(word));

const isSaidOf = ({ words, subject, values }: Clause): boolean => values.length > 0 || subject.length < words.length;
const sharedBy = (one: readonly string[], other: readonly string[]): number =>
  one.filter((word) => other.includes(word)).length;

/** The same words and numbers, in whatever form. */
const isSame = (old: Clause, fresh: Clause): boolean =>
  old.words.length === fresh.words.length &&
  sharedBy(fresh.words, old.words) === old.words.length &&
  old.values.join() === fresh.values.join() &&
  (old.words.length > 0 || old.at === fresh.at);

const ALIKE = 2 / 3;

/** How surely two clauses say something of the same thing, from 0 to 2. */
function sameSubject(old: Clause, fresh: Clause, { adds, changes }: TextOrder): number {
  if (isSame(old, fresh)) return 2;
  if (adds && !changes) return 0;
  const shared = sharedBy(fresh.subject, old.subject);
  const least = Math.min(old.subject.length, fresh.subject.length);
  // «Замена крана 1500» and «Замена замка 900» are two prices.
  if (isSaidOf(old) && isSaidOf(fresh)) return shared === least && (least > 0 || old.at === fresh.at) ? 1 : 0;
  const share = least > 0 ? shared / least : 0;
  return share >= ALIKE || (changes && shared > 0 && old.words[0] === fresh.words[0]) ? share : 0;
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
  for (const fresh of news) {
    // «Юля: вт, пт» is a new line, though «пт» stands in another one.
    const [first] = news.filter(({ line }) => line === fresh.line);
    const isPart = order.adds && !order.changes && news.length < olds.length;
    if (isPart && first !== fresh && !pairs.has(first)) continue;
    const alike = bestOf(
      free,
      (old) =>
        sameSubject(old, fresh, order) *
        (1 + (sharedBy(fresh.links, old.links) + sharedBy(fresh.values, old.values)) / 100),
    );
    // «5 минут» may stand in several lines.
    pair(fresh, alike.find(({ line }) => line === before?.line) ?? alike[0]);
    before = pairs.get(fresh) ?? before;
  }
  const isRepeated = repeats(olds, pairs);
  if (!order.changes && !isRepeated) return pairs;

  const spoken = spokenIn(order.said);
  const isNth = !order.adds && says(order.said, NTH);
  before = undefined;
  for (const [at, fresh] of news.entries()) {
    const [after] = news.slice(at + 1).flatMap((clause) => pairs.get(clause) ?? []);
    const next = after ? olds.indexOf(after) : olds.length;
    const [nearest] = next - olds.indexOf(before as Clause) === 2 ? free.filter((old) => old === olds[next - 1]) : [];
    // «Соня: орехи, мёд» goes on in its line, and what is said of Миша stands in the next one.
    const isNextLine = nearest?.line !== before?.line && fresh.line === news[at - 1]?.line;
    const between = isNextLine ? undefined : nearest;
    const isInPlace =
      (between && before?.line === between.line && after?.line === between.line) ||
      fresh.words.some((word) => word !== 'не' && between?.words.includes(word));
    if (!pairs.has(fresh) && isInPlace && (isRepeated || !order.adds)) {
      pair(fresh, between);
    } else if (!pairs.has(fresh) && !isInPlace && order.changes) {
      // «Вместо риса поставь пюре», «третий пункт замени»
      const named = bestOf(free, spoken);
      const nth = free.find(({ line }) => isNth && line.mark && line.mark === fresh.line.mark);
      pair(fresh, named.length === 1 ? named[0] : (nth ?? (order.adds ? undefined : between)));
    }
    before = pairs.get(fresh) ?? before;
  }
  return pairs;
}

/** Whoever writes a line again that has not changed has written all of the text; of a single line, a part of it. */
export function repeats(olds: readonly Clause[], pairs: Pairs): boolean {
  const repeated = new Set([...pairs].flatMap(([fresh, old]) => (isSame(old, fresh) ? old : [])));
  const isOneLine = olds.every(({ line }) => line === olds[0].line);
  return [...repeated].some(({ line }) => isOneLine || olds.every((old) => old.line !== line || repeated.has(old)));
}

/** Tells how many words of a clause somebody has said. */
export function spokenIn(said: string): (clause: Clause) => number {
  const hears = listenTo(said);
  return ({ part }) => hears(part.text.replace(/<[^<>]*>/g, ' ')).length;
}

export function bestOf(clauses: readonly Clause[], scoreOf: (clause: Clause) => number): Clause[] {
  const scores = clauses.map(scoreOf);
  const best = Math.max(...scores);
  return clauses.filter((_, at) => best > 0 && scores[at] === best);
}
