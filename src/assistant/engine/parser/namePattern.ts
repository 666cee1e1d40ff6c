import { russian } from '../../../core/text/russianPattern.ts';
import { ANY_UNIT, MANY_THINGS } from '../../../core/text/unitWords.ts';
import { ANY_MONTH } from '../../../core/time/monthNames.ts';

const UNQUOTED = String.raw`[^«»"“”\r\n]`;

/**
 * Names inside a command: «…» and "…" hold exactly what stands between the quotes; without quotes a name is a run of
 * words that ends where the rest of the phrase begins. Both are pieces for `russian` patterns, read with `named`.
 */
export function shortName(group: string, min = 2, max = 80, letters = UNQUOTED): string {
  return `(?:${quotedName(group, min, max)}|(?<${group}>${letters}{${min},${max}}?))`;
}

/** As `shortName`, with the longest run that leaves room for the rest of the phrase. */
export function longName(group: string, min = 2, max = 80): string {
  return `(?:${quotedName(group, min, max)}|(?<${group}>${UNQUOTED}{${min},${max}}))`;
}

export function quotedName(group: string, min = 2, max = 80): string {
  return `[«"“](?<${group}Quoted>[^»"”]{${min},${max}})[»"”]`;
}

/** The name that a match found, trimmed; empty when the phrase has none. */
export function named(match: RegExpMatchArray | null, group: string): string {
  return (match?.groups?.[`${group}Quoted`] ?? match?.groups?.[group] ?? '').trim();
}

/** A text without the quotes that hold the whole of it. */
export const unquoted = (text: string): string => text.trim().replace(/^[«"“]([^»"”]*)[»"”]$/, '$1');

const LOOSE_PREPOSITION = /^(?:на|для|за|под?|до|от|к|с|в|о|про|из|или)(?:\s|$)|\s(?:на|для|за|по|от|к|с|в|о)$/i;

const ADVERB = /^(?:[а-яё]+ее|обратно|назад|сюда|туда|срочно|быстро)$/;

/** «сделай счёт на оплату» and «добавь товар обратно» name nothing: a name is no adverb and has no loose preposition. */
export const isWholeName = (name: string): boolean =>
  name.length >= 2 && !LOOSE_PREPOSITION.test(name) && !ADVERB.test(name);

/** What leads to the text of a note. A single word without a colon or quotes is a remark: «описание устарело». */
export const BEFORE_NOTE = String.raw`(?: ?[:=—] ?| [–-] | (?=[«"]|\S{1,80} \S))(?=\S)`;

/** A text with «» in place of its quoted names, which may hold any word. */
export const withoutQuoted = (text: string): string => text.replace(/[«"“„][^«»"“”]{0,400}[»"”“]/g, '«»');

/** «за 8000», «по 300 рублей», «на сумму 500»: no item and no place is called so. */
export const PRICE = russian`\d ?(?:руб|₽)|\<цен[аеойу]{1,2}\> ?\d|\<(?:по|за) \d|сумм[ау] \d`;

/** «по 700 Инне», «за 900», but not «по 50 кг», «за 15 минут» */
const BARE_PRICE = `(?:по цене \\d|(?:по|за) \\d\\d)\\d{0,6}(?:[.,]\\d{1,2})?(?![.,]?\\d| ?(?:${ANY_UNIT}|${MANY_THINGS}|%|час|мин|дн|ден|недел|мес|лет|год|раз|${ANY_MONTH}))`;

/** «50 роз по 80 рублей», «в 10 утра», «2 велосипеда до вечера»: it belongs to no name, and is kept as a note. */
export const PRICE_OR_TIME = russian` (?:(?:по цене|по|за) \d[\d ]{0,8}(?:[.,]\d{1,2})? ?(?:руб[а-яё]{0,4}|₽|р)\>\.?(?: (?:шт|кг|кажд[а-яё]{2})\>| за [а-яё]{2,12}| ?/ ?[а-яё]{1,8}\.?)?|${BARE_PRICE}|(?:(?:в|до) \d{1,2}(?::\d\d| (?:утра|дня|вечера|ночи|часов))|до (?:утра|обеда|вечера|ночи)|утром|днем|вечером|ночью|(?:с|без) ндс)\>)`;
