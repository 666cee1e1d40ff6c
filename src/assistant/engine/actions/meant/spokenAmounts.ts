import { AMOUNT, amountPattern, readAmount } from '../../../../core/text/amount.ts';
import { withOneSign } from '../../../../core/text/matchNames.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { allMatches, replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { DAY_PHRASE } from '../../parser/russianDay.ts';
import { inUnitOf } from '../../parser/stock/inUnitOf.ts';
import { isMeasuredUnit, unitOfAmount, unitOfWord } from '../../parser/stock/units.ts';
import { listenTo } from './heard.ts';
import { type Named, NO_NOUN, TIE } from './numbersOfNames.ts';

/** «Струны 10-46», «45-й квартире», «в 31ю» */
const RANGE =
  /\d{1,15}(?:(?:[-–](?:\d{1,15}|[а-яё]{1,3}(?![а-яё]))){1,9}|(?:ю|я|й|ая|ую|ой|ый|ого|ому|го|му)(?![а-яё]))/gi;
/** «ОП-5», and «группе 4» once the two are tied */
const CODE = new RegExp(`(\\p{L})[-${TIE}](?=\\d)`, 'gu');
const AMOUNTS = russian`\<${AMOUNT}`;

/** Behind a number they belong to that one. */
const UNCOUNTED = '(?:^|[^\\d ] |[^\\dа-яё ])';
const THOUSAND = russian`${UNCOUNTED}ты(?:сяч|щ)[ау]\>`;
/** «Ножницы» and «перчатки» are one thing, or one pair. */
export const IN_PAIRS =
  '(?:ножни|весы|очки|брюк|штан|джинс|шорт|клещ|щипц|тиск|плоскогуб|пассатиж|кусач|часы|наушник|ворота|перил|носил|сан|грабл|вил|качел|лыж|коньк|перчат|рукавиц|варежк|ботин|сапог|носк|кроссов|туф(?:л|ель)|тапо|босонож|кед|пуант|костыл|худи|бикини|жалюзи)';
const ONE_PAIR = russian`${UNCOUNTED}пар(?:очк)?[ау] (?:[а-яё]{3,20}[ыи]х )?${IN_PAIRS}`;
const BOTH = russian`${UNCOUNTED}(?:пар(?:очк)?[ау]|обе|оба|обоих|обеих)\>`;

/** The amounts that somebody has said. What is glued to a word belongs to a name: «М500», «А4». */
export function saidAmounts(text: string): number[] {
  const amounts = allMatches(numeralsToDigits(text).replace(RANGE, ' ').replace(CODE, '$1'), AMOUNTS).map(
    ({ groups }) => readAmount(groups?.amount),
  );
  const inWords = [
    ...(says(text, THOUSAND) ? [1000] : []),
    ...(says(text, ONE_PAIR) ? [1] : says(text, BOTH) ? [2] : []),
  ];
  return [...amounts.filter((amount) => amount !== null), ...inWords];
}

/** Days, shares, and what is denied: «не 5, а 8», «не на 5», «вместо 5» */
const NO_AMOUNT = russian`\<(?:${DAY_PHRASE})|\<за \d{1,3} ?(?:дн|час|минут|недел|сут|месяц)|\<(?:не|вместо)(?: (?:на|за|по))? ${AMOUNT}|\<${amountPattern('share')} ?(?:%|процент)`;

/** «5 из 20» are 5. */
const OUT_OF = russian`\<из ${AMOUNT}`;

/** The amounts of goods and money in the user's words. */
export function amountsIn(text: string): number[] {
  const said = replaceAllMatches(numeralsToDigits(text), NO_AMOUNT, ' ');
  const parts = saidAmounts(replaceAllMatches(said, OUT_OF, ' '));
  return parts.length > 0 ? parts : saidAmounts(said);
}

/** «100 утром, и вечером ещё 100» are two. */
export const timesSaid = (amount: unknown, text: string): number =>
  amountsIn(text).filter((one) => one === Number(amount)).length;

/** «Доска 25х100» */
export const sizesIn = (name: string): number[] => saidAmounts(withOneSign(name).replace(/(?<=\d)х(?=\d)/g, ' на '));

/**
 * The same, for these items, in the unit that they are kept in. A number of their names counts only where just that was
 * booked and it stands before the name: «20 коробок», but «коробку 20 на 20».
 */
export function amountsFor(text: string, items: readonly Named[], booked: unknown): number[] {
  const ofNames = items.flatMap(({ name }) => sizesIn(name));
  const said = numeralsToDigits(text);
  const counted = items.length === 1 ? withoutPacks(inUnitOf(said, items[0]), items[0]) : said;
  const words = said.split(/\s+/);
  const noun = words.findIndex((word) => items.some(({ name }) => names(word, name)));
  const unit = unitOfAmount(counted, Number(booked));
  const isCount =
    amountsIn(words.slice(0, Math.max(0, noun)).join(' ')).includes(Number(booked)) ||
    // «Масло 10W-30, 10 литров», but «трубок 60 см»
    (unit !== null && items.every(({ name }) => unitOfAmount(name, Number(booked)) !== unit));
  // «Одни ножницы» are one pair, «одни гнутые» counts nothing.
  const isPair = words.some((word, at) => /^одни$/i.test(word) && items.some(({ name }) => names(words[at + 1], name)));
  const amounts = amountsIn(counted).filter((amount) => {
    const size = ofNames.indexOf(amount);
    if (size < 0 || (amount === booked && (isCount || noun < 0))) return true;
    ofNames.splice(size, 1);
    return false;
  });
  return isPair ? [1, ...amounts] : amounts;
}

const COUNTED_THING = russian`\<${AMOUNT} ?(?<thing>[а-яё]{1,20})`;

/** «5 литров, одну канистру»: where litres were said, what holds them counts none. */
function withoutPacks(text: string, { name, unit = '' }: Named): string {
  const isUnit = (thing?: string) => unitOfWord(thing) === unitOfWord(unit);
  const isMeasured =
    isMeasuredUnit(unit) && allMatches(text, COUNTED_THING).some(({ groups }) => isUnit(groups?.thing));
  if (!isMeasured) return text;
  return replaceAllMatches(text, COUNTED_THING, (found, { thing = '' }) =>
    isUnit(thing) || says(thing, NO_NOUN) || names(thing, name) ? found : ' ',
  );
}

export const names = (word = '', name: string): boolean => listenTo(word)(name).length > 0;

/** What is said beside the name: «соли» and «мыла» are no verbs. */
export const withoutName = (text: string, name: string): string =>
  text
    .split(' ')
    .filter((word) => !names(word, name))
    .join(' ');

export const EACH = russian`\<по (?:[а-яё]{3,20} )?${AMOUNT}`;
