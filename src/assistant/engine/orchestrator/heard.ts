import { AMOUNT } from '../../../core/text/amount.ts';
import { latinByEar } from '../../../core/text/latinNames.ts';
import { withOneSign, wordStem } from '../../../core/text/matchNames.ts';
import { normalizeForMatch } from '../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../core/text/numerals.ts';
import { replaceAllMatches, russian } from '../../../core/text/russianPattern.ts';
import { UNIT_WORD, unitOfWord } from '../../../core/text/unitWords.ts';

/** «Леска 3 мм» */
const SIZE = /(\d) ?(мм|см|мл)(?![а-яё])/gi;

/** «А4» */
const CODE = /^(?=.*\d)(?=.*\p{L})/u;

/** «Послезавтра» says nothing of «Уборка после ремонта», nor «для него» of «Альбом для школы». */
const NAMES_NOTHING = ['весь', 'после', 'без', 'для', 'над', 'под', 'при'];

const wordsOf = (text: string): string[] =>
  normalizeForMatch(withOneSign(text).replace(SIZE, '$1$2'))
    .split(' ')
    .filter((word) => (word.length >= 3 && !NAMES_NOTHING.includes(word)) || CODE.test(word))
    .map((word) => wordStem(latinByEar(word)));

const NAMES_KEPT = 20_000;
const wordsOfNames = new Map<string, readonly string[]>();

/** The names of thousands of items are compared with every sentence, and they change rarely. */
function wordsOfName(name: string): readonly string[] {
  const known = wordsOfNames.get(name) ?? wordsOf(name);
  if (wordsOfNames.size >= NAMES_KEPT) wordsOfNames.clear();
  wordsOfNames.set(name, known);
  return known;
}

const SHORTEST = 3;

/** «Картошки» and «Картофель», «сап» and «Сапборд». */
function beginAlike(one: string, other: string): boolean {
  const [short, long] = one.length < other.length ? [one, other] : [other, one];
  let shared = 0;
  while (shared < short.length && short[shared] === long[shared]) shared += 1;
  return shared >= SHORTEST && (shared === short.length || (shared > SHORTEST && shared > 0.6 * short.length));
}

/** «6 чипов» of «Микрочипы»; «новый» is nothing of «Миронов». */
const COMPOUND = /^[а-яё]{2,8}[оеи](?=[а-яё]{3})(?!нов$)/;

const IN_UNIT = russian`\<${AMOUNT} ?${UNIT_WORD}`;

type Listener = (name: string) => string[];

/** One message is compared with thousands of names, one after the other. */
function oncePerText(read: (text: string) => Listener): (text: string) => Listener {
  let last: { text: string; heard: Listener } | undefined;
  return (text) => {
    if (last?.text !== text) last = { text, heard: read(text) };
    return last.heard;
  };
}

/** Tells of a name which of its words somebody has said, in whatever case but as whole words. */
export const listenExactly = oncePerText((text) => {
  // «2 мешка» are an amount, and no «Мешки для мусора».
  const named = replaceAllMatches(numeralsToDigits(text), IN_UNIT, ' ');
  const stems = new Set(wordsOf(named));
  return (name) => wordsOfName(name).filter((stem) => stems.has(stem));
});

/** The same, also where they only begin alike: enough to find what may be meant, and not to contradict anybody. */
export const listenTo = oncePerText((text) => {
  const stems = new Set(wordsOf(text));
  // A text may be long, and the names thousands.
  const beginnings = new Map<string, Set<string>>();
  for (const stem of stems) {
    // «10 пар» says nothing of «Парафин», and «про» nothing of «Проверить».
    if (unitOfWord(stem) || stem === 'про') continue;
    const key = stem.slice(0, SHORTEST);
    beginnings.set(key, (beginnings.get(key) ?? new Set()).add(stem));
  }
  const isSaid = (stem: string) =>
    stems.has(stem) ||
    stems.has(stem.replace(COMPOUND, '')) ||
    [...(beginnings.get(stem.slice(0, SHORTEST)) ?? [])].some((one) => beginAlike(one, stem));
  return (name) => wordsOfName(name).filter(isSaid);
});

/** Whether a text says every word of another, also where they only begin alike. */
export const saysAll = (text: string, other: string): boolean =>
  wordsOfName(other).length > 0 && listenTo(text)(other).length === wordsOfName(other).length;

/** Whether a text says any word that another does not. */
export const addsWords = (text: string, other: string): boolean =>
  listenTo(other)(text).length < wordsOfName(text).length;

export interface Named {
  id: string;
  name: string;
}

/** Those of the records that the words name best, the best first. */
export function recordsHeard<Row extends Pick<Named, 'name'>>(rows: readonly Row[], text: string): Row[] {
  return namedBest(rows, listenTo(text)).map(({ row }) => row);
}

const namedBest = <Row extends Pick<Named, 'name'>>(rows: readonly Row[], heard: Listener) =>
  rows
    .map((row) => ({ row, words: heard(row.name).length }))
    .filter(({ words }) => words > 0)
    .sort((one, other) => other.words - one.words);

/** The record that a text names with more of its words than any other, as whole words. */
export function clearlyNamed<Row extends Pick<Named, 'name'>>(rows: readonly Row[], text: string): Row | undefined {
  const [best, next] = namedBest(rows, listenExactly(text));
  return best && best.words > (next?.words ?? 0) ? best.row : undefined;
}
