import { isNameInDative } from '../../../core/people/firstNames.ts';
import { russian, says, textAfter } from '../../../core/text/russianPattern.ts';
import { MONTHS } from '../../../core/time/monthNames.ts';
import { WEEKDAY } from '../../../core/time/weekdayNames.ts';

/** A number behind «в», «к» or «до» may be an hour, or belong to what is named beside it. */

export const PART = '(?:утром|дн[её]м|после обеда|вечером|ночью)';
export const WORK = '[а-яё]{2,20}(?:ть|ти|чь)(?:ся)?\\>';
/** The hours of the day and the days beside them; every other noun behind a bare number is what it counts. */
const BESIDE_HOUR = `(?:час|утр|дня|вечер|ноч|сегодня|завтра|послезавтра|или\\>|${WORK})`;
/** A piece for `russian` patterns: « магазинов», « 12 квартирах» */
export const COUNTED_THINGS = ` (?!${BESIDE_HOUR})(?:(?:числ|раз|человек|минут|этаж|школ|квартир|комнат|подъезд|кабинет|короб|пач|штук|банок|бутыл)[а-яё]{0,3}|[а-яё]{2,20}(?:ов|ев|ей|ам|ям|ах|ях))\\>`;

const COUNTED = russian`^${COUNTED_THINGS}`;
const FEW_COUNTED = russian`^ (?!${BESIDE_HOUR})[а-яё]{3,20}[аяиы]\>`;
const ONE_COUNTED = russian`^ (?!${BESIDE_HOUR})[а-яё]{3,20}\>`;

/** «в 15 и 16 квартирах» */
const MORE_NUMBERS = russian`^(?:(?:,| и| или) \d{1,3}){1,5}(?= [а-яё])`;

const isBare = ({ 0: words, groups }: RegExpMatchArray): boolean =>
  !groups?.minute && !groups?.half && !/час/i.test(words);

/** «оплатить до 5 числа», «съездить в 2 магазина», «в 10 раз» name no time. */
export function countsThings(time: RegExpMatchArray): boolean {
  if (!isBare(time)) return false;
  const hour = Number(time.groups?.hour);
  const rest = textAfter(time).replace(MORE_NUMBERS, '');
  return says(rest, COUNTED) || (hour <= 4 && says(rest, FEW_COUNTED)) || (hour === 1 && says(rest, ONE_COUNTED));
}

const DAY = `(?:(?:после)?завтра\\>|сегодня\\>|${WEEKDAY}|${MONTHS.join('|')}|\\d-го\\>|числа\\>)`;
const BEHIND_DAY = russian`${DAY}(?:,| ${PART})?$`;
const NEXT_WORD = russian`^ (?!${BESIDE_HOUR}|${DAY}|(?:со?|во?|на|ко?|у|из|от|до|для|за|по|под|при|и|а|но)\>)[«"]?[а-яё]`;

/** «В 5 класс завтра в 12», «в 9 б в 18:00»: whatever is named behind the number may have it. */
export const mayCount = (time: RegExpMatchArray): boolean =>
  isBare(time) && says(textAfter(time), NEXT_WORD) && !says(time.input?.slice(0, time.index), BEHIND_DAY);

const ADVERB = '(?:(?:[чтжлнв]н|над|нужн|можн)о|сразу|вместе)';
/** «Купи», «забудь», «приедет», but also «ключи» and «отчёт» where another verb stands */
const MAY_BE_VERB = '[а-яё]{1,20}(?:[ий]|[вдзжнрсш]ь|[еиуюя]т)(?:те)?';
const OBJECT = russian`(?:^|[.,:;!?] ?| )(?<before>[^.,:;!?]{0,80} )?(?!${DAY}|${PART}|${WORK}|${ADVERB}\>)(?<last>[а-яё]{3,20})$`;
const LOOKS_LIKE_VERB = russian`^${MAY_BE_VERB}$`;
const VERB_BEFORE = russian`\<(?:${WORK}|${MAY_BE_VERB}\>)`;
const VERB_BEHIND = russian`\<${WORK}`;
/** «Встреча с Олегом в 11 кафе Ромашка» */
const WITH = russian`\<со? $`;
const ADJECTIVE = '[а-яё]{2,20}(?:[ыио]й|[ая]я|[ыи]е|[ую]ю|[ое]го|[ое]му)';
/** «Директору», «учителю» */
const SOMEBODY = '[а-яё]{1,20}(?:[тсдз]ор|[её]р|ист|[еая]нт|[нчщ]ик|тел|ач|ц|ар|сед)[ую]';
const PLACE = russian`^ (?!(?:${ADJECTIVE}|${SOMEBODY}|${ADVERB}|${MAY_BE_VERB})\>)(?<place>[а-яё]{3,20})\>`;

/** «Обед в 5 класс», «рояль в 2 зале»: what stands behind an object tells where. «Купи в 9 молоко» has none before it. */
export function isPlace(time: RegExpMatchArray): boolean {
  const { before = '', last } = time.input?.slice(0, time.index).match(OBJECT)?.groups ?? {};
  const { place } = textAfter(time).match(PLACE)?.groups ?? {};
  if (!last || !place || isNameInDative(place) || says(before, WITH)) return false;
  return !says(last, LOOKS_LIKE_VERB) || says(before, VERB_BEFORE) || says(textAfter(time), VERB_BEHIND);
}
