import { AMOUNT, amountPattern, readAmount } from '../../../../core/text/amount.ts';
import { roundQuantity } from '../../../../core/text/formatQuantity.ts';
import { allMatches, replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';

/** Units as people say them; the first that fits counts. Whatever comes in pieces is "шт" to a measured card. */
const UNITS_IN_WORDS: readonly [unit: string, words: string][] = [
  ['м²', 'м²|м2|кв[а-яё]{0,8}'],
  ['м³', 'м³|м3|куб[а-яё]{0,8}'],
  ['кг', 'кг|кило[а-яё]{0,8}'],
  ['г', 'г|грамм[а-яё]{0,3}'],
  ['т', 'т|тонн[а-яё]{0,3}'],
  ['л', 'л|литр[а-яё]{0,3}'],
  ['м', 'м|метр[а-яё]{0,3}'],
  ['комп.', 'комп|компл|комплект[а-яё]{0,3}'],
  ['упак.', 'уп|упак[а-яё]{0,6}|короб[а-яё]{0,3}'],
  [
    'шт',
    'шт|штук[аие]?|пачк[а-яё]{0,3}|пачек|меш(?:ок|ка|ков)|рулон[а-яё]{0,3}|бан(?:ок|ки|ку)|баллон(?:а|ов)?|бут(?:ыл[а-яё]{1,3})?|пар[аы]?',
  ],
];
/** No card is kept in them. They belong to names, «Молния 20 см», unless the order counts in them: «30 см ленты». */
const SMALL_UNITS = ['см', 'мм', 'мл'];
const MEASURED = ['кг', 'г', 'т', 'л', 'м', 'м²', 'м³', ...SMALL_UNITS];

/** A unit word, as a piece for `russian` patterns. */
export const UNIT_WORD = String.raw`(?:${UNITS_IN_WORDS.map(([, words]) => words).join('|')})\>\.?`;

/** The unit of the first number: «2 кабеля 3 м» counts cables. */
const COUNTED = russian`^[^\d]{0,300}${AMOUNT} ?(?<unit>${UNIT_WORD}|${SMALL_UNITS}\>)`;
const UNITS = UNITS_IN_WORDS.map(([unit, words]) => [unit, russian`^(?:${words})\>\.?$`] as const);

export function unitOfWord(word: string | undefined): string | null {
  const spoken = word?.trim() ?? '';
  return UNITS.find(([, pattern]) => pattern.test(spoken))?.[0] ?? null;
}

/** The unit that a sentence counts in; null when it only names a number. */
export function spokenUnit(text: string): string | null {
  const unit = text.match(COUNTED)?.groups?.unit;
  return unitOfWord(unit) ?? SMALL_UNITS.find((small) => small === unit?.toLowerCase()) ?? null;
}

const IN_UNIT = russian`\<${AMOUNT}(?: ?(?:${UNIT_WORD}|${SMALL_UNITS}\>))?`;

/** The unit in which a sentence counts just this amount: «6 литров шампуня, губок 10 штук». */
export function unitOfAmount(text: string, amount: number): string | null {
  const counted = allMatches(text, IN_UNIT).find(({ groups }) => readAmount(groups?.amount) === amount);
  return counted ? spokenUnit(counted[0]) : null;
}

/** How many of the second there are in one of the first. Boards are ordered by the metre, and kept by the square one. */
const CONVERTED: Record<string, Record<string, number>> = {
  г: { кг: 0.001 },
  кг: { г: 1000, т: 0.001 },
  т: { кг: 1000 },
  мл: { л: 0.001 },
  л: { мл: 1000 },
  см: { м: 0.01 },
  мм: { м: 0.001 },
  м: { 'м²': 1, 'м³': 1 },
};

const counted = (amount: number, unit: string): string => ` ${String(roundQuantity(amount)).replace('.', ',')} ${unit}`;

const PACKED = russian`\<${amountPattern('packs')} (?<pack>[а-яё]{3,12})(?: [а-яё]{3,20}){0,2} по (?:${amountPattern('each')} ?)?(?<unit>${UNIT_WORD})?(?! ?(?:₽|р\>|руб))`;
/** «2 упаковки по 24», «30 детям по 2» */
const HOLDS_PIECES = russian`^(?:пач|упак|короб|ящик|блок|поддон|пал{1,2}ет|связ|[а-яё]{2,11}[ая]м$)`;
/** No pack holds more kilograms or litres: it is a price. */
const LARGEST_PACK = 200;

/** What the card counts is inside: «2 мешка по 25» are 50 kilograms, and «2 упаковки по 24» 48 bottles. */
const unpacked = (text: string, kept: string): string =>
  replaceAllMatches(text, PACKED, (found, { packs, pack, each, unit }) => {
    const size = readAmount(each) ?? (unit ? 1 : 0);
    const isKept = unit ? unitOfWord(unit) === kept : size <= LARGEST_PACK || kept === 'шт';
    const isInside = kept === 'шт' ? Boolean(unit) || says(pack, HOLDS_PIECES) : isMeasured(kept);
    return size && isKept && isInside ? counted(Number(readAmount(packs)) * size, kept) : found;
  });

/** The sentence with its amounts in the unit that the card is kept in: «800 грамм» as «0,8 кг». */
export function inUnitOf(text: string, { unit }: Pick<Asset, 'unit'>): string {
  const kept = unitOfWord(unit ?? '') ?? unit ?? '';
  return replaceAllMatches(unpacked(text, kept), IN_UNIT, (found, groups) => {
    const spoken = spokenUnit(found);
    const factor = spoken && spoken !== kept ? CONVERTED[spoken]?.[kept] : undefined;
    const amount = readAmount(groups.amount);
    return factor && amount ? counted(amount * factor, kept) : found;
  });
}

const isMeasured = (unit: string): boolean => MEASURED.includes(unit);
export const isMeasuredUnit = (written: string): boolean => isMeasured(unitOfWord(written) ?? written.trim());
/** Whether things are surely counted in it one by one, so that there is no half of them: of «га» nobody knows. */
export const isWholeUnit = (written: string): boolean => unitOfWord(written) !== null && !isMeasuredUnit(written);
const keptUnit = ({ unit }: Pick<Asset, 'unit'>): string => unit?.trim() || 'шт';

/** «1.500 саморезов» are hardly one and a half. Of sugar it may well be one and a half kilograms. */
export const quantityQuestion = (written: string, card: Pick<Asset, 'name' | 'unit'>): string | null =>
  /^\d{1,3}[.,]\d{3}$/.test(written.trim()) && !isMeasured(keptUnit(card)) ? askQuantity(card.name) : null;

export const askQuantity = (name: string): string => `Уточни количество для «${name}».`;

/**
 * Asks for the amount in the card's own unit when the user counted in another one: three sacks of a card kept in
 * kilograms are not three kilograms.
 */
export function unitQuestion(spoken: string | null, card: Pick<Asset, 'name' | 'unit'>): string | null {
  const kept = keptUnit(card);
  if (!spoken || spoken === kept) return null;
  const isBoxOfPieces = spoken === 'упак.' && kept === 'шт';
  if (!isMeasured(spoken) && !isMeasured(kept) && !isBoxOfPieces) return null;
  const unit = kept.replace(/\.$/, '');
  return `«${card.name}» ведём в ${unit}. Сколько это в ${unit}?`;
}
