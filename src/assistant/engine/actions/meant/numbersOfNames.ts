import { wordStem } from '../../../../core/text/matchNames.ts';
import { normalizeText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { withOnes } from '../../parser/stock/inUnitOf.ts';
import { isWholeUnit, unitOfWord } from '../../parser/stock/units.ts';
import { listenExactly } from './heard.ts';
import { isCounted } from './spokenMovement.ts';

/** What is named, and the unit that it is counted in. */
export type Named = Pick<Asset, 'name'> & Partial<Pick<Asset, 'unit'>>;

/** «Рацию» and «насос» are one thing. «Рации», «насосов» and «платья» may be several, and want a number. */
function isOneOf(word: string, name: string): boolean {
  const said = normalizeText(word);
  // «26 яиц» are no «Лоток для яиц».
  const [thing] = normalizeText(name).split(/ (?:для|на|под|от|из|со?) /, 1);
  const own = thing.split(' ').find((one) => wordStem(one) === wordStem(said));
  // «3 фбс»
  if (!own || !/[аеиоуыэюя]/.test(own)) return false;
  return own === said ? /(?:[^аяиыуюе]|[^иы]е)$/.test(own) : /[ую]$/.test(said);
}

/** Cards are kept in «пар» and «банок», too, and these are always several. */
const SEVERAL = /^(?:пар|штук)$|(?:[бвлн]о|[чш]е)к$/;

/** «Щепу» of what is kept in sacks is no sack of it, «мешок щепы» is one. */
export const isSaidAsOne = (word: string, { name, unit }: Named): boolean => {
  const kept = unit?.trim() || 'шт';
  return kept === 'шт' ? isOneOf(word, name) : isWholeUnit(kept) && !SEVERAL.test(word) && isOneOf(word, kept);
};

/** Ties a number to its word: `saidAmounts` takes both for one name, and whoever reads the text sees no difference. */
export const TIE = '\u2007';

/** «Группе 4», «в 205», «на 3 этаж», but «на 21 500» */
const PREPOSITION = russian`^(?:во?|ко?|до|на|для)$`;
const BEHIND_NOUN = /([а-яё]{1,20}) (?:№ ?)?(\d{1,3})(?![\d.,-]*\d| \d{3}(?!\d))(?=(.{0,40}))/gi;
/** «На заказ 1049 ушла кукла», but «за заказ 1049 рублей» */
const OF_ORDER = /((?:заказ|заявк)[а-яё]{0,3}) (?:№ ?)?(\d{4,9})(?=(.{0,40}))/gi;
/** «В 9 палату», but «9 палат» */
const BEFORE_NOUN = /(^|\D\s)(\d{1,3}) ([а-яё]{3,20}[ую](?![а-яё]))/gi;
/** «21 рацию» */
const COUNTS_ONE = /^1$|[^1]1$/;
/** Behind these a number counts things. */
export const WHEN = '(?:сегодня|вчера|завтра|утром|днем|вечером|ночью|потом|затем|позже)';
export const NO_NOUN = russian`^(?:${WHEN}|еще|всего|все[хм]?|около|ровно|только|примерно|почти|уже|итого|под|через|минус|плюс|раза?|[а-яё]{1,2}|[а-яё]{2,20}(?:л[аио]?|с[яь]|ть|ти|[аеуюя]й|йте))$`;
const MONEY_OR_EACH = russian`^ ?(?:₽|р\>|руб|тыс|косар)|\<по \d`;
/** «Ольхи 10 мешков, бука 5» lists things. */
const TELLS = russian`\<[а-яё]{2,20}(?:л[аио]?|с[ья]|ть|ти|ь|й|йте|ьте|[иуюя]т)\>`;
const NO_THING = russian`^ ?(?:$|[,.;:!?)]|(?:[а-яё]{1,3}|[а-яё]{2,20}(?:л[аио]?|ть|ти|й|йте|[иуюя]т))\>)`;

/**
 * A number that only says which group or route it was, tied to that word: in «группе 4 выдали рацию» it counts nothing.
 * It does where things are named that may be several, and have no number of their own: «болтов выдали бригаде 4».
 */
export function tiedToNames(said: string, items: readonly Named[]): string {
  const text = numeralsToDigits(said);
  const heard = listenExactly(text);
  const named = items.filter(({ name }) => heard(name).length > 0);
  if (named.length === 0 || isCounted(said)) return said;
  const isOf = (word: string, { name }: Named) => listenExactly(word)(name).length > 0;
  const isGoods = (word: string) => named.some((item) => isOf(word, item));
  const isOne = (word: string) => named.some((item) => isSaidAsOne(word, item));
  const words = withOnes(text, 'л').split(/[^а-яёa-z\d-]+/i);
  const hasNumber = (item: Named) =>
    words.some((word, at) => {
      const isBeside = words.slice(Math.max(0, at - 2), at + 2).some((near) => /^\d/.test(near));
      return isSaidAsOne(word, item) || (isBeside && isOf(word, item));
    });
  // «Ленты на 3 букета ушло 2 метра»
  const unit = named.length === 1 ? unitOfWord(named[0].unit) : null;
  const isInUnit = unit !== null && words.some((word, at) => /^\d/.test(word) && unitOfWord(words[at + 1]) === unit);
  if (!isInUnit && !named.every(hasNumber)) return said;
  const isNoun = (word: string) => !isGoods(word) && !unitOfWord(word) && !says(word, NO_NOUN);
  const tied = (part: string) =>
    part
      .replace(BEHIND_NOUN, (found, noun, number, behind) => {
        const next = behind.match(/^ ([а-яё]+)/i)?.[1] ?? '';
        // «4 укулеле» are as many.
        const isOther = !isGoods(next) && !unitOfWord(next);
        const isFree = (isOne(next) && !/[ео]$/.test(next)) || (isOther && says(behind, NO_THING));
        const isName = says(noun, PREPOSITION) ? isOther && !says(behind, MONEY_OR_EACH) : isNoun(noun) && isFree;
        return number !== '1' && isName ? noun + TIE + number : found;
      })
      .replace(OF_ORDER, (found, noun, number, behind) => (says(behind, NO_THING) ? noun + TIE + number : found))
      .replace(BEFORE_NOUN, (found, before, number, noun) =>
        !COUNTS_ONE.test(number) && isNoun(noun) ? before + noun + TIE + number : found,
      );
  const read = text
    .split(/(?=[,.;:!?](?!\d))/)
    .map((part) => (says(part, TELLS) ? tied(part) : part))
    .join('');
  return read === text ? said : read;
}
