import { itemStems, wordStem } from '../core/text/matchNames.ts';
import { normalizeForMatch } from '../core/text/normalizeText.ts';

const BEFORE_PLACE = /^(?:на|во?|из|со?|полк[аеиу]|раздел[ае]?)$/;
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
