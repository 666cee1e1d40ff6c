import { AMOUNT } from '../../../../core/text/amount.ts';
import { russian } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';

/** Units as people say them; the first that fits counts. Whatever comes in pieces is "шт" to a measured card. */
const UNITS_IN_WORDS: readonly [unit: string, words: string][] = [
  ['м²', 'м²|м2|кв(?:м|адрат[а-яё]{0,5})?'],
  ['м³', 'м³|м3|куб[а-яё]{0,8}'],
  ['кг', 'кг|кило(?!метр)[а-яё]{0,8}'],
  ['г', 'г|грамм[а-яё]{0,3}'],
  ['т', 'т|тонн[а-яё]{0,3}'],
  ['л', 'л|литр[а-яё]{0,3}'],
  ['м', 'м|метр[а-яё]{0,3}'],
  ['комп.', 'комп|компл|комплект[а-яё]{0,3}'],
  ['упак.', 'уп|упак[а-яё]{0,6}|короб[а-яё]{0,3}'],
  [
    'шт',
    'шт|штук[аие]?|пачк[а-яё]{0,3}|пачек|меш(?:ок|ка|ков)|рулон[а-яё]{0,3}|бан(?:ок|ки|ку)|баллон(?:а|ов)?|бут(?:ыл[а-яё]{1,3})?|пар[аые]?',
  ],
];
/** No card is kept in them. They belong to names, «Молния 20 см», unless the order counts in them: «30 см ленты». */
const OTHERS_IN_WORDS: readonly [unit: string, words: string][] = [
  ['см', 'см|сантиметр[а-яё]{0,3}'],
  ['мм', 'мм|миллиметр[а-яё]{0,3}'],
  ['мл', 'мл|миллилитр[а-яё]{0,3}'],
  ['км', 'км|километр[а-яё]{0,3}'],
  ['ц', 'центнер[а-яё]{0,3}'],
];
const MEASURED = ['кг', 'г', 'т', 'л', 'м', 'м²', 'м³', ...OTHERS_IN_WORDS.map(([unit]) => unit)];

const anyOf = (units: readonly (readonly [string, string])[]) => units.map(([, words]) => words).join('|');

/** A unit word, as a piece for `russian` patterns. */
export const UNIT_WORD = String.raw`(?:${anyOf(UNITS_IN_WORDS)})\>\.?`;
/** The same with those that no card is kept in. */
const ANY_UNIT = String.raw`(?:${anyOf([...OTHERS_IN_WORDS, ...UNITS_IN_WORDS])})\>\.?`;

/** The unit of the first number: «2 кабеля 3 м» counts cables. */
const COUNTED = russian`^[^\d]{0,300}${AMOUNT} ?(?<unit>${ANY_UNIT})`;
const patternsOf = (units: readonly (readonly [string, string])[]) =>
  units.map(([unit, words]) => [unit, russian`^(?:${words})\>\.?$`] as const);
const UNITS = patternsOf(UNITS_IN_WORDS);
const ALL_UNITS = [...patternsOf(OTHERS_IN_WORDS), ...UNITS];

const unitAmong = (units: typeof UNITS, word = ''): string | null =>
  units.find(([, pattern]) => pattern.test(word.trim()))?.[0] ?? null;

/** The unit that a card may be kept in. */
export const unitOfWord = (word: string | undefined): string | null => unitAmong(UNITS, word);

/** The unit that a sentence counts in; null when it only names a number. */
export function spokenUnit(text: string): string | null {
  return unitAmong(ALL_UNITS, text.match(COUNTED)?.groups?.unit);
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
