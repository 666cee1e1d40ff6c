import { amountPattern, readAmount } from '../../../../core/text/amount.ts';
import { roundQuantity } from '../../../../core/text/formatQuantity.ts';
import { nameStems, wordStem } from '../../../../core/text/matchNames.ts';
import { replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { ANY_UNIT, anyUnitOfWord, IN_UNIT, isMeasured, isMeasuredUnit, spokenUnit, unitOfWord } from './units.ts';

/** How many of the second there are in one of the first. Boards are ordered by the metre, and kept by the square one. */
const CONVERTED: Record<string, Record<string, number>> = {
  г: { кг: 0.001 },
  кг: { г: 1000, т: 0.001 },
  т: { кг: 1000 },
  мл: { л: 0.001 },
  л: { мл: 1000 },
  см: { м: 0.01 },
  мм: { м: 0.001 },
  км: { м: 1000 },
  ц: { кг: 100, т: 0.1 },
  м: { 'м²': 1, 'м³': 1 },
};

const counted = (amount: number, unit: string): string => ` ${String(roundQuantity(amount)).replace('.', ',')} ${unit}`;

const IN_PACK = String.raw`(?:внутри|кажд[а-яё]{2,3}|(?:во?|на) (?:кажд[а-яё]{2}|одн[а-яё]{2}|н(?:ей|ем|их)|\k<begin>[а-яё]{0,10}))`;
const ONE_PAIR = russian`(?<before>^|[^\d ]) ?\<(?<unit>пар[ау])\>`;
const ONE_MEASURE = russian`(?<before>^|[^\d ]) ?\<(?<unit>литр|кило(?:грамм)?|метр|тонн[ау])\>`;

/** Of what is kept in pairs «пара» is one, and «литр» is one of what is measured. */
export function withOnes(text: string, kept: string): string {
  const one = says(kept, russian`^пар`) ? ONE_PAIR : isMeasuredUnit(kept) ? ONE_MEASURE : null;
  return one ? replaceAllMatches(text, one, (_, { before, unit }) => `${before} 1 ${unit}`) : text;
}

/** «2 мешка по 25», «5 коробок, в каждой 12», «6 лотков по 30 в лотке» */
const PACKED = russian`\<(?<into>(?:во?|на|для) )?${amountPattern('packs')} (?<pack>(?<begin>[а-яё]{3})[а-яё]{0,10})(?: [а-яё]{3,20}){0,2}(?: ?[,:(–—])? (?:по|(?:а )?(?<inside>${IN_PACK})(?: по| на)?) (?:${amountPattern('each')} ?)?(?<unit>${ANY_UNIT})?(?! ?(?:₽|р\>|руб))(?<within> ?${IN_PACK})?(?<thing> ?[а-яё]{3,20})?`;
/** «По 2 блокнота 12 ученикам» */
const GIVEN_OUT = russian`\<по ${amountPattern('each')} ?(?<thing>[а-яё]{3,20} ){0,2}${amountPattern('packs')} (?<pack>[а-яё]{2,11}[ая]м)\>`;
const RECEIVERS = russian`^[а-яё]{2,11}[ая]м$`;
/** «2 упаковки по 24» */
const HOLDS_PIECES = russian`^(?:пач|упак|короб|ящик|блок|поддон|пал{1,2}ет|связ)`;
/** No pack holds more kilograms or litres: it is a price. */
const LARGEST_PACK = 200;

const SIZE = /\d+(?:[.,]\d+)?/g;
const isSizeOf = ({ name }: Kept, amount: number): boolean =>
  name?.match(SIZE)?.map(readAmount).includes(amount) ?? false;

type Kept = Partial<Pick<Asset, 'unit' | 'name'>>;

/** «Пачек» of what is kept in «пачка» or «упак.», or of «Пачки чая» */
const isCountedBy = (word: string, { unit, name = '' }: Kept): boolean =>
  [wordStem(unit ?? ''), ...nameStems(name).split(' ')].includes(wordStem(word)) ||
  (unitOfWord(unit ?? '') === 'упак.' && says(word, HOLDS_PIECES)) ||
  (![null, 'шт'].includes(unitOfWord(word)) && unitOfWord(word) === unitOfWord(unit ?? ''));

/** What the card counts: «2 мешка по 25» are 50 kilograms and 2 sacks, «2 упаковки по 24» are 48 bottles. */
const unpacked = (text: string, card: Kept, kept: string): string =>
  replaceAllMatches(replaceAllMatches(text, GIVEN_OUT, ' $<packs> $<pack> по $<each>'), PACKED, (found, groups) => {
    const { into, packs, pack = '', each, unit = '', inside, within = inside, thing = '' } = groups;
    const size = readAmount(each) ?? (unit ? 1 : 0);
    // «Банок по 3 литра» where the card says so, too
    if (!size || isSizeOf(card, size)) return found;
    const count = Number(readAmount(packs));
    const behind = thing && ` ${thing.trim()}`;
    // «В 6 кофеен по 250»
    const isGiven = into !== undefined || says(pack, RECEIVERS);
    const inUnit = anyUnitOfWord(unit);
    const isKept = inUnit === null || inUnit === kept || CONVERTED[inUnit]?.[kept] !== undefined;
    // «По 25 пакетиков» of tea, and «по 20 пакетов» of milk: nobody knows whether that is a piece of it.
    const isOther = !inUnit && says(thing, THING) && !isCountedBy(thing.trim(), card);
    if (!isGiven && (!isKept || isCountedBy(pack, card))) return counted(count, kept) + behind;
    if (isOther && !isGiven) return found;
    const isInside = isMeasured(kept) ? size <= LARGEST_PACK : within || says(pack, HOLDS_PIECES);
    return isKept && (isGiven || inUnit || isInside) ? counted(count * size, inUnit ?? kept) + behind : found;
  });
const THING = russian`^ ?(?!(?:во?|на|из|для|[а-яё]{2,20}л[аи])\>)[а-яё]`;

/** The sentence with its amounts in the unit that the card is kept in: «800 грамм» as «0,8 кг». */
export function inUnitOf(text: string, card: Kept): string {
  const written = card.unit ?? 'шт';
  const kept = unitOfWord(written) ?? written;
  // Money
  if (!/[а-яё]/i.test(kept)) return text;
  return replaceAllMatches(unpacked(withOnes(text, written), card, kept), IN_UNIT, (found, groups) => {
    const spoken = spokenUnit(found);
    const factor = spoken && spoken !== kept ? CONVERTED[spoken]?.[kept] : undefined;
    const amount = readAmount(groups.amount);
    return factor && amount && !isSizeOf(card, amount) ? counted(amount * factor, kept) : found;
  });
}
