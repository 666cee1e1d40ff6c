import { isFirstName, isNameInDative } from '../../../../core/people/firstNames.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { DATIVE } from '../../../../reports/requests/requestWords.ts';
import { isMember } from '../tasks/personName.ts';
import type { Phrase } from './spokenWords.ts';

/** Who gets something stands in the dative, and need not be a member: «Рустаму», «Ромашке», «соседям». */
const TO_WHOM = russian`^[«"]?(?:${DATIVE}|[а-яё]{2,30}(?:[аяыи]м|ии)|ооо|ип|[зп]?ао)[»"]?$`;
/** «переноску Ивановой»; of a place «склада Орловой» may well be hers. */
const TO_WOMAN = /^[А-ЯЁ][а-яё]+(?:[ое]в|[иы]н|ск)ой$/;
const NOBODY = russian`(?:ую|юю)$|^(?:сразу|сверху|снизу|наверху|внизу|поэтому|еще|уже|тоже|все|обе|мне|себе|ему)$`;
const PREPOSITION = russian`^(?:со?|из|от|на|во?|для|за|по|к|под|о|у)$`;

export const isWhom = (word: string): boolean => (says(word, TO_WHOM) || isNameInDative(word)) && !says(word, NOBODY);

/** Only a capital letter sets «Ромашке» apart from «воду». Behind the name of goods nothing else can stand. */
export function isRecipient(words: readonly string[], people: readonly string[] = [], isBehindGoods = false): boolean {
  if (isMember(words.join(' '), people)) return isBehindGoods || words.some(isWhom);
  return (
    words.length <= 3 &&
    (isWhom(words[0] ?? '') || (isBehindGoods && (TO_WOMAN.test(words[0] ?? '') || isFirstName(words[0] ?? '')))) &&
    (isBehindGoods || words.some((word) => /^[«"]?[А-ЯЁ]/.test(word) || isNameInDative(word)))
  );
}

/**
 * «склада Рустаму»: where the name of who gets it begins; -1 without one. «склада Орловой» may well be hers. Behind the
 * whole name of a place it is whoever stands in the dative: «сарая гостям».
 */
export const recipientAt = (
  words: readonly string[],
  people?: readonly string[],
  isPlace = (_: string): boolean => false,
): number =>
  words.findIndex(
    (word, at) =>
      at > 0 &&
      !says(words[at - 1], PREPOSITION) &&
      (isRecipient(words.slice(at), people) || (isWhom(word) && isPlace(words.slice(0, at).join(' ')))),
  );

/** «со склада Рустаму»: who stands at the end gets it. */
export function splitRecipient(
  phrase: Phrase,
  people?: readonly string[],
  isPlace?: (said: string) => boolean,
): Phrase[] {
  const at = recipientAt(phrase.words, people, isPlace);
  if (at < 0) return [phrase];
  return [
    { ...phrase, words: phrase.words.slice(0, at) },
    { role: 'whom', words: phrase.words.slice(at) },
  ];
}
