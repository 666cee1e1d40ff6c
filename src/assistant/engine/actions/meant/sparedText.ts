import { normalizeText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { listenTo, saysExactly, saysHalf } from './heard.ts';
import { SMALL_WORDS } from './wholeTask.ts';

/** «Добавь пункт» speaks of the list, and of nothing that stands in it. */
const OF_TEXT = russian`\<(?:(?:под)?пункт|шаг|чек-?лист|спис(?:ок|к)|текст|строк|документ)`;
const contentOf = (text: string): string =>
  text.replace(/\p{L}+/gu, (word) => (SMALL_WORDS.has(normalizeText(word)) || says(word, OF_TEXT) ? ' ' : word));

/** «В начало допиши» */
export const FIRST = russian`\<(?:перв[а-яё]{2,3}\>|в (?:самое )?начал)`;

const REST = russian`^[^а-яё]{0,5}(?:вс[её] )?(?:остальн|проч)[а-яё]{2,3} (?:[а-яё]{3,10} ){0,2}(?:без изменений|как (?:был|есть)|прежн|так же)`;
const IN_BRACKETS = /^(?:[.…]*|[([{<].*[)\]}>][.…]*)$/;

/**
 * What a model writes in place of the old text: «(прежние пункты)», «и т. д.», «Остальное без изменений». It comes neither
 * from the message nor from that text, of which something is missing. Behind what was to be added it may be more of that.
 */
export function sparesText(
  given: readonly string[],
  olds: readonly string[],
  message: string,
  changes: boolean,
): (text: string) => boolean {
  const said = contentOf(message);
  const known = listenTo(contentOf([message, ...olds].join(' ')));
  const isOld = (text: string) => olds.some((old) => old.trim() === text.trim());
  const isStrange = (text: string) =>
    /\p{L}|^\W+$/u.test(text) && known(text).length === 0 && !saysExactly(said, text) && !isOld(text);
  const isAddedLast = !changes && !says(message, FIRST);
  const [inMessage, inGiven] = [said, given.join(' ')].map((text) => listenTo(text));
  const last = given.findLastIndex((text) => saysHalf(said, text, () => inMessage));
  const isMissing = olds.some((text) => !saysHalf(said, text, () => inGiven));
  const isShort = last >= 0 && isMissing && (!changes || given.length < olds.length);
  return (text) =>
    (says(text, REST) && !isOld(text)) ||
    (isStrange(text) && (IN_BRACKETS.test(text.trim()) || (isShort && !(isAddedLast && given.indexOf(text) > last))));
}
