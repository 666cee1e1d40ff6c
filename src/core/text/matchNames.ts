import { onceForEach } from '../records/onceForEach.ts';
import { normalizeForMatch } from './normalizeText.ts';

/**
 * Finding the record a person means. Names come in any grammatical case, with a typo or a unit word in front.
 * Whoever gets several hits here asks which one is meant; the first is never taken for the right one.
 */
export function matchByName<Item>(items: readonly Item[], query: string, nameOf: (item: Item) => string): Item[] {
  const wanted = normalizeForMatch(withOneSign(query));
  if (!wanted) return [];

  const names = items.map((item) => comparableName(item, nameOf(item)));
  const exact = items.filter((_, index) => names[index].text === wanted);
  if (exact.length > 0) return exact;

  const wantedWords = wanted.split(' ');
  return items.filter((_, index) => {
    const { words } = names[index];
    return wantedWords.every(
      (wantedWord) =>
        words.includes(wantedWord) ||
        (wantedWord.length >= SHORTEST_FUZZY_WORD && words.some((word) => isFuzzyWordMatch(wantedWord, word))),
    );
  });
}

/** «60×170», «60*170» and «60x170» are one size. */
export const withOneSign = (text: string): string => text.replace(/(\d) ?[×*xх] ?(?=\d)/gi, '$1х');

interface ComparableName {
  name: string;
  text: string;
  words: string[];
}

/** The same thousands of records are compared with every sentence, and their names change rarely. */
const comparableNames = new WeakMap<object, ComparableName>();

function comparableName(item: unknown, name: string): ComparableName {
  const known = typeof item === 'object' && item !== null ? comparableNames.get(item) : undefined;
  if (known?.name === name) return known;
  const text = normalizeForMatch(withOneSign(name));
  const fresh = { name, text, words: text.split(' ') };
  if (typeof item === 'object' && item !== null) comparableNames.set(item, fresh);
  return fresh;
}

/** Whether two normalised words are one word in two grammatical cases, or one typo apart. */
export function isFuzzyWordMatch(a: string, b: string): boolean {
  if (a === b) return true;
  const lengthsApart = Math.abs(a.length - b.length);
  if (Math.min(a.length, b.length) < SHORTEST_FUZZY_WORD || lengthsApart > LONGEST_ENDING) return false;
  // Words with one stem begin alike; everything else can only be one edit away.
  const mayShareStem = a.startsWith(b.slice(0, 4));
  if ((!mayShareStem && lengthsApart > 1) || /\d/.test(a) || /\d/.test(b)) return false;

  const stem = mayShareStem ? wordStem(a) : '';
  if (stem.length >= 4 && stem === wordStem(b)) return true;
  return lengthsApart <= 1 && isOneEditApart(a, b);
}

/** A word in the form that all its cases share: «болтов» and «болты», «перчаток» and «перчатки», «стул» and «стульев». */
export function wordStem(written: string): string {
  const word = inCyrillic(written);
  const short = SHORT_WORDS.get(word);
  if (short || word.length < 4 || /\d/.test(word)) return short ?? word;
  // «клеящихся»
  if (REFLEXIVE.test(word)) return wordStem(word.slice(0, -2));
  const ending = NOUN_ENDINGS.find((candidate) => word.length - candidate.length >= 3 && word.endsWith(candidate));
  const stem = ending ? word.slice(0, -ending.length).replace(/(.{3})ь$/, '$1') : word;
  const steady = stem
    .replace(AFTER_VOWEL, '$1й$2')
    .replace(FLEETING, '$1$2')
    .replace(/[ьй](?=ц$)|ь(?=к$)/, '');
  return SPOKEN_STEMS.get(steady) ?? steady;
}

const LATIN = 'aeopcxykmhbt';
const CYRILLIC = 'аеорсхукмнвт';
const ONLY_ALIKE = /^(?=.*[a-z])[\daeopcxykmhbt]{1,7}$/;

/** «AAA» and «20x30» are typed in either alphabet; whole words are left as they are. */
const inCyrillic = (word: string): string =>
  ONLY_ALIKE.test(word) && (word.length <= 3 || /\d/.test(word))
    ? word.replace(/[a-z]/g, (letter) => CYRILLIC[LATIN.indexOf(letter)])
    : word;

const REFLEXIVE = /щ[а-я]{2,3}ся$/;

/** The vowel that comes and goes: «перчаток», «огурец», «противень», «стёкол»; in «гаек» and «чаек» it was a "й". */
const AFTER_VOWEL = /^(.+[аоуыие])[ео]([кц])$/;
const FLEETING = /^(.+[бвгджзйклмнпрстфхцчшщь])[ео]([клмнрц])$/;

/** What cards call «Картофель» and «Морковь», people call «картошка» and «морковка». */
const SPOKEN_STEMS = new Map([
  ['картошк', 'картофл'],
  ['морковк', 'морков'],
]);

const SHORT_WORDS = new Map([
  ...['чая', 'чаю', 'чае', 'чаи', 'чаев', 'чаем', 'чаек', 'чайку', 'чайком'].map((word): [string, string] => [
    word,
    'чай',
  ]),
  ['яиц', 'яц'],
  ['семян', 'семен'],
  ['заяц', 'зац'],
  ['улей', 'уль'],
  // Their cases have lost the vowel: «льна» is «Лён», and «Лене» is somebody.
  ['овес', 'овс'],
  ['лед', 'льд'],
  ['лен', 'льн'],
]);

/** A name with each word in that form: equal for one name in two cases. */
export const nameStems = (name: string): string =>
  normalizeForMatch(withOneSign(name)).split(' ').map(wordStem).join(' ');

/** The same of an item's name. */
export const itemStems = onceForEach((item: { name: string }) => nameStems(item.name));

/** Longest first: a word loses one ending, the longest that it has. */
const NOUN_ENDINGS =
  'иями ией ием иям иях ами ями ого его ему ому ыми ими ия ию ии ую юю ая яя ое ее ые ие ой ей ый ий ов ев ай ам ям ах ях ом ем ым им ых их ы и а я у ю е о ь й'.split(
    ' ',
  );
const LONGEST_ENDING = 4;
/** In a shorter word one letter makes another word: «болт» and «бинт». */
const SHORTEST_FUZZY_WORD = 5;

function isOneEditApart(a: string, b: string): boolean {
  let edits = 0;
  let atA = 0;
  let atB = 0;
  while (atA < a.length && atB < b.length) {
    if (a[atA] === b[atB]) {
      atA += 1;
      atB += 1;
      continue;
    }
    edits += 1;
    if (edits > 1) return false;
    if (a.length >= b.length) atA += 1;
    if (b.length >= a.length) atB += 1;
  }
  return edits + (a.length - atA) + (b.length - atB) <= 1;
}
