import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { allMatches, russian, says, textAfter } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { unitOfWord } from '../../parser/stock/units.ts';
import type { Place } from './accountPlaces.ts';
import { BORDER } from './clauses.ts';
import { listenTo } from './heard.ts';
import { amountsIn } from './spokenAmounts.ts';
import { tellsOfDeed, withoutBalances } from './spokenMovement.ts';

/** «Соседка купила 20 кг», and not «у соседки купила» */
export const BOUGHT_FROM_US = String.raw`(?:^|[,.;:] )(?:(?!(?:у|от|со?|для)\>)[а-яё]{1,20} )?(?:клиент|заказчи|покупател|гост|жил|родител|хозя|сосед)[а-яё]{0,5} (?:[а-яё]{1,20} )?(?:за|рас)?купил`;
/** What was sold brings money in, though models call both sides of it a sale. */
export const EARNED = String.raw`${BOUGHT_FROM_US}|\<(?:рас)?прода(?:л|н|ж)|\<(?:на|за)(?:торг|работ)|\<выручк[ау]\>`;

/** An amount that is money, and no number of things. */
export interface Sum {
  amount: number;
  /** Of «два по 3000» the 3000. */
  each?: number;
  /** The account that stands with it, and whether the sum leaves it. */
  account?: Asset;
  leaves?: boolean;
}

export interface Sums {
  sums: readonly Sum[];
  /** What the other sums make up together: «собрали 5400: 3000 на карту, 2400 в кассу». */
  total?: number;
}

const PAID_BY = '(?:нал(?:ом|ичк|ичн|\\>)|карт(?:очк)?ой|перевод)';
const CURRENCY = '(?:₽|р(?:уб[а-яё]{0,4})?\\>)';
/** «900 рублей», «500 наличкой», «350 за лампочки» */
const MONEY_BEHIND = russian`^ ?(?:${CURRENCY}|${PAID_BY}|за (?!${PAID_BY}|\d|ночь|день|утро|вечер|сутки|неделю|месяц|смену|раз\>)[а-яё])`;
/** «За 3 платья» */
const THING_BEHIND = russian`^ ?(?!(?:со?|из|во?|на|за|от|для|по|и|а|сегодня|вчера)\>)[а-яё]`;
const PRICE_BEFORE = russian`\<за ?$`;
/** «За изоленту отдал 600»; «за неделю» says nothing of money. */
const PAID_FOR = russian`\<за (?<goods>[а-яё]{3,20}(?: [а-яё]{2,20}){0,3}) ?$`;
/** «На 3400» was sold, and «на 16» is a size. */
const VALUE_BEFORE = russian`\<(?:на|по) ?$`;
const TRADED = russian`${EARNED}|\<(?:за)?купи|\<потрати`;
const EACH_BEFORE = russian`\<по ?$`;
/** «Не 2700, а 2400» */
const DENIED = russian`\<не(?: (?:на|за|по))? ?$`;
const COUNTED_EACH = russian`\<${AMOUNT}[^\d]{0,40} по ?$`;
/** What is less counts days, people or things. */
export const SMALLEST_SUM = 100;
/** «Отдали 2000, осталось 18 000»: what is left has not moved. */
export const sumsSaid = (text: string): number[] =>
  amountsIn(withoutBalances(text)).filter((amount) => amount >= SMALLEST_SUM);
/** «500 с карты» */
const PLACE_BEHIND = russian`^(?: ?${CURRENCY})?,? (?:со?|из|во?|на) [а-яё]{2}`;
const THING = russian`^ ?(?!(?:со?|из|во?|на|за|от|для|по|и|а|но|у)\>)(?<thing>[а-яё]{2,30}|[глм]\>)`;
/** «500 ушло», «500 лежат» and «1500 грузчику» count nothing, «200 пакетов» do. */
const NO_THING = russian`(?:л[аио]?|[ауюя]т|[уюе]|[аяое]м|[ое]й)$`;

interface Amount {
  at: number;
  sum: Sum;
  /** Undefined where only an account beside it would make it money. */
  isMoney?: boolean;
}

/** The sums of a message, each with its account: «3200 с карты фонда, а 300 из кассы». */
export function sumsIn(said: string, assets: readonly Asset[], places: readonly Place[]): Sums {
  const goods = assets.filter((item) => !isMoneyAccount(item));
  const namesGoods = (words = '') => words !== '' && goods.some((item) => listenTo(words)(item.name).length > 0);
  const amounts = allMatches(said, russian`\<${AMOUNT}`).flatMap((match): Amount[] => {
    const number = readAmount(match.groups?.amount) ?? 0;
    const at = match.index ?? 0;
    const before = said.slice(0, at + 1);
    const behind = textAfter(match);
    const isValue = says(before, VALUE_BEFORE) && number >= SMALLEST_SUM && says(said, TRADED);
    const isPaidFor = namesGoods(before.match(PAID_FOR)?.groups?.goods);
    const isPrice = (isValue || isPaidFor || says(before, PRICE_BEFORE)) && !says(behind, THING_BEHIND);
    const isMoney = isPrice || says(behind, MONEY_BEHIND) || undefined;
    const thing = behind.match(THING)?.groups?.thing;
    const isCount =
      number < SMALLEST_SUM
        ? !says(behind, PLACE_BEHIND)
        : (thing && (unitOfWord(thing) !== null || !says(thing, NO_THING))) || namesGoods(thing);
    if ((isCount && !isMoney) || says(before, DENIED)) return [];
    const count = readAmount(before.match(COUNTED_EACH)?.groups?.amount);
    const isEach = says(before, EACH_BEFORE);
    return [{ at, isMoney, sum: { amount: number * (count ?? 1), ...(isEach && { each: number }) } }];
  });
  const placed = withPlaces(said, amounts, places);
  const total = totalOf(said, amounts, placed);
  const sums = amounts.flatMap((amount) => {
    const { accounts = [], leaves, isCalledSo } = placed.get(amount) ?? {};
    if ((!isCalledSo && !amount.isMoney) || amount.sum.amount === total) return [];
    return [{ ...amount.sum, ...(accounts.length === 1 && { account: accounts[0], leaves }) }];
  });
  return { sums, total };
}

const TAKEN_APART = russian`\<${AMOUNT}(?: ?${CURRENCY})?(?::|, (?:из (?:них|которых)|в том числе)\>)`;
const SUMMED_UP = russian`\<(?:всего|итого|вместе|в сумме|общ[а-яё]{2,4}) ?$`;

/** A sum that happens to be that of the others is one of them, unless the words take it apart or sum the others up. */
function totalOf(said: string, amounts: readonly Amount[], placed: ReadonlyMap<Amount, Place>): number | undefined {
  const told = readAmount(said.match(TAKEN_APART)?.groups?.amount);
  if (told || amounts.length < 3) return told ?? undefined;
  const all = amounts.reduce((sum, one) => sum + one.sum.amount, 0);
  const whole = amounts.find((one, place) => {
    const before = said.slice(amounts[place - 1]?.at ?? 0, one.at + 1);
    // «Собрали 31000, на терминал 19000, в кассу 12000»
    const isApart = amounts.every((other) => placed.has(other) === (other !== one)) && tellsOfDeed(before);
    return one.sum.amount * 2 === all && (isApart || says(before, SUMMED_UP));
  });
  return whole?.sum.amount;
}

/** What was not counted out, or all together: «остальное на карту», «всё в кассу» */
export const REST = russian`\<(?:оста(?:льн|ток)|все\>|половин|часть\>)`;

const ALL = russian`\<все (?:со?|из|во?|на)\>`;

/** Of several sums each belongs to the account in its own clause, whatever the order: «из кассы 500, а 3200 с карты». */
function withPlaces(said: string, amounts: readonly Amount[], places: readonly Place[]): Map<Amount, Place> {
  let end = 0;
  const clauses: { amounts: readonly Amount[]; places: readonly Place[] }[] = [];
  for (const part of said.split(BORDER)) {
    const [start, next] = [end, end + part.length];
    end = next;
    const isHere = ({ at }: { at: number }) => at >= start && at < next;
    const here = { amounts: amounts.filter(isHere), places: places.filter(isHere) };
    const last = clauses.at(-1);
    // «Бензин 1200 и мойка 600, всё из кассы»
    if (here.amounts.length === 0 && says(part, ALL)) {
      for (const clause of clauses) if (clause.places.length === 0) clause.places = here.places;
      continue;
    }
    // «12 тысяч сегодня, остальное на карту»
    if (here.amounts.length === 0 && says(part, REST)) continue;
    // «Мойка 800, с карты»
    if (last?.places.length === 0 && here.amounts.length === 0) last.places = here.places;
    else clauses.push(here);
  }
  // «500 и 1500 из кассы и с карты»
  const isApart = places.length === amounts.length && clauses.some((clause) => clause.amounts.length === 0);
  return new Map(isApart ? pairsOf({ amounts, places }) : clauses.flatMap(pairsOf));
}

function pairsOf({ amounts, places }: { amounts: readonly Amount[]; places: readonly Place[] }): [Amount, Place][] {
  const directed = places.filter(({ leaves }) => leaves !== undefined);
  const [place, ...others] = directed.length > 0 ? directed : places;
  if (!place) return [];
  if (others.length > 0)
    return others.length + 1 === amounts.length ? amounts.map((amount, at) => [amount, [place, ...others][at]]) : [];
  const behind = amounts.filter(({ at }) => at > place.at);
  return (behind.length > 0 ? behind : amounts.slice(-1)).map((amount) => [amount, place]);
}
