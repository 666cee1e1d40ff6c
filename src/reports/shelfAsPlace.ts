import { itemStems, wordStem } from '../core/text/matchNames.ts';
import { normalizeForMatch, normalizeText } from '../core/text/normalizeText.ts';

const BEFORE_PLACE = /^(?:на|во?|из|со?|полк[аеиу]|раздел[аеу]?)$/;
const SHELF_WORD = /^(?:полк|раздел)/;
/** «на складе» and «остатки склада» mean all shelves, also where one of them is called so. */
export const WHOLE_STOCK = 'склад';

/** The shelf where a question looks: «сколько роз на витрине», «отчёт по полке Стеллаж 2». */
export function shelfAsPlace<Shelf extends { name: string }>(message: string, shelves: readonly Shelf[]): Shelf | null {
  const words = normalizeForMatch(message).split(' ');
  const stems = words.map(wordStem);
  const isPlace = (name: readonly string[]) =>
    words.some((word, at) => BEFORE_PLACE.test(word) && name.every((stem, next) => stems[at + 1 + next] === stem));
  const named = shelves
    .map((shelf) => ({ shelf, name: itemStems(shelf) }))
    .filter(({ name }) => name && name !== WHOLE_STOCK && isPlace(name.split(' ')));
  return named.toSorted((one, other) => other.name.length - one.name.length)[0]?.shelf ?? null;
}

/** The same where people say less: «на Лесной» is the «Квартира на Лесной», if no other shelf has the word. */
export function shelfAsked<Shelf extends { name: string }>(message: string, shelves: readonly Shelf[]): Shelf | null {
  const words = normalizeForMatch(message).split(' ');
  const places = words.flatMap((word, at) => (BEFORE_PLACE.test(word) ? wordStem(words[at + 1] ?? '') : []));
  const hasPlace = (shelf: Shelf) =>
    itemStems(shelf)
      .split(' ')
      .some((stem) => stem.length > 2 && stem !== WHOLE_STOCK && places.includes(stem));
  const [shelf, another] = shelves.filter(hasPlace);
  return shelfAsPlace(message, shelves) ?? (another ? null : (shelf ?? null));
}

interface ShelfSaid<Shelf> {
  shelf: Shelf;
  /** What it was called. */
  title: string;
}

/** What is asked, with a word that means nothing in place of each shelf: «Товары на продажу» asks for no sales. */
interface Unnamed<Shelf> {
  text: string;
  /** By the words that stand for them. */
  shelves: ReadonlyMap<string, ShelfSaid<Shelf>>;
  /** Puts the names back, whatever has become of the text around them. */
  withNames(text: string): string;
}

/** Whoever names more writes a letter. */
const SHELVES_ASKED = 10;

/** Behind «полка» a shelf may be called by its first words; else «в кассе» means the money, also where a shelf is called so. */
export function withoutShelves<Shelf extends { name: string }>(
  message: string,
  shelves: readonly Shelf[],
): Unnamed<Shelf> {
  const words = [...message.matchAll(/[\p{L}\p{N}]+/gu)];
  const said = words.map(([word]) => normalizeText(word));
  const stems = said.map(wordStem);
  const named = new Map<string, ShelfSaid<Shelf>>();
  let [text, end] = ['', 0];
  for (const [at, { index }] of words.entries()) {
    const before = said[at - 1] ?? '';
    if (index < end || !BEFORE_PLACE.test(before) || named.size === SHELVES_ASKED) continue;
    const lengths = shelves.map((shelf) => {
      const name = itemStems(shelf).split(' ');
      const differs = name.findIndex((stem, next) => stems[at + next] !== stem);
      const length = differs < 0 ? name.length : differs;
      return SHELF_WORD.test(before) || (differs < 0 && length > 1) ? length : 0;
    });
    const longest = Math.max(0, ...lengths);
    const [shelf, another] = shelves.filter((_, one) => lengths[one] === longest);
    if (longest === 0 || another) continue;
    const last = words[at + longest - 1];
    const word = `${'ъ'.repeat(named.size + 3)}у`;
    text += message.slice(end, index) + word;
    // «Срез (цветы)»
    end = message.startsWith(shelf.name, index) ? index + shelf.name.length : last.index + last[0].length;
    named.set(word, { shelf, title: message.slice(index, end) });
  }
  const withNames = (changed: string) =>
    [...named].reduceRight((rest, [word, { title }]) => rest.replaceAll(word, () => title), changed);
  return { text: text + message.slice(end), shelves: named, withNames };
}
