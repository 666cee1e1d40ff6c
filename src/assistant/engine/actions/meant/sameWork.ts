import { nameStems } from '../../../../core/text/matchNames.ts';
import { normalizeText } from '../../../../core/text/normalizeText.ts';
import { allMatches, russian, says } from '../../../../core/text/russianPattern.ts';

export const wordsOf = (text: string): string[] =>
  nameStems(text)
    .split(' ')
    .filter((word) => word.length >= 3);

/** «заказ муки» and «Заказать муку»: what is done, and to what. */
export const isSameWork = ([work, ...things]: string[], title: string[]): boolean =>
  hasSameRoot(work, title[0]) && things.every((thing) => title.includes(thing));

/** «мастер» and «Вызвать мастера»: the work may be another. */
export const isSameThing = (object: string[], title: string[]): boolean =>
  object.slice(object.length > 1 ? 1 : 0).every((thing) => title.includes(thing));

const PREFIX = /^(?:пере|при|под|про|раз|рас|за|по|вы|на|от|до|об|из|ис)(?=.{3})/;
const VOWELS = /[аеиоуыэюяьъй]/g;

/** A noun and its verb begin alike, or share two consonants behind their prefixes: «покупка» and «купить». */
export function hasSameRoot(noun: string, verb = ''): boolean {
  const root = (word: string) => word.replace(PREFIX, '').replace(VOWELS, '').slice(0, 2);
  return noun.slice(0, 3) === verb.slice(0, 3) || (root(noun).length === 2 && root(noun) === root(verb));
}

const PAST = russian`\<[а-яё]{2,20}(?:л[аио]?|н[аоы]|ыт[аоы]?|[внп]е[зск]|мог)\>`;
const NOT = russian`\<не\>`;

/** «Показания сдала» says the task's own verb in the past. */
export const tellsItsEnd = (text: string, { title }: { title: string }): boolean =>
  !says(text, NOT) && allMatches(text, PAST).some(([word]) => hasSameRoot(normalizeText(word), wordsOf(title)[0]));
