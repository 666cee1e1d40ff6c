import { AMOUNT, readAmount, readMoney } from '../../../core/text/amount.ts';
import { normalizeText, singleSpaced } from '../../../core/text/normalizeText.ts';
import { firstMatch, replaceAllMatches, russian, says } from '../../../core/text/russianPattern.ts';
import { ANY_UNIT, UNIT_WORD, unitOfWord } from '../../../core/text/unitWords.ts';
import { ANY_MONTH } from '../../../core/time/monthNames.ts';
import { findOnShelf } from '../../../core/warehouse/findAssets.ts';
import { type GoodsSaid, goodsSaid } from '../../../core/warehouse/goodsSaid.ts';
import { ASKED_MOVEMENT, movementWords } from '../../../core/warehouse/movementWords.ts';
import type { Asset, AssetSection } from '../../../core/warehouse/warehouseTypes.ts';
import { namedInFull } from '../../../reports/namedInFull.ts';
import { goodsTold, shelfOfGoods } from '../orchestrator/saidWays.ts';
import { readMovement } from '../parser/stock/readMovement.ts';

const ROUBLES = '(?:руб[а-яё]{0,4}|₽|р\\>|налич[а-яё]{2,5}|картой|переводом)';
/** «Приход 700 за 2 веника»: what came is the money. */
const MONEY_MOVED = '(?:приход|расход)';
/** «Муку за 2300», «розы по 80 рублей», «350 наличкой», but not «3 мешка по 40 кг», «за 2 часа» */
const PRICES = [
  russian`^${MONEY_MOVED} ${AMOUNT}(?=(?: налич[а-яё]{2,5})? (?:за|на|во?|со?|из|от) .{0,200}\d)`,
  russian`\<(?:по|за) (?!0[,.]|\d{1,2} (?!${ROUBLES}|тыс|[а-яё]{2,20}л[аи]?\>)[а-яё]{3})${AMOUNT}(?: ?${ROUBLES})?(?! ?(?:${ANY_UNIT}|процент))`,
  russian`\<${AMOUNT} ?${ROUBLES}`,
];
const EACH = /^ ?по/i;
/** «Баланс на 31.12», «приход 700 за 30.12» */
const DATE = russian`\<(?:за|на|от|со?|по|до|ко?) (?:[0-2]?\d|3[01])\.(?:0[1-9]|1[0-2])(?:\.\d{2,4})?(?!\.?\d| ?(?:${ROUBLES}|${ANY_UNIT}))`;
/** «В 15 приедет», «на 3 дня», «9 января», «чек 1234», «в 7 номере», «Белова 5А», «заказ 130 оплатили», «за 2 урока 3000» */
const NO_AMOUNT = russian`\<за \d{1,2} (?!${ANY_UNIT}|${ROUBLES}|тыс)[а-яё]{3,20}\>(?=.{0,200}\d)|\<\d{1,3}[абвде]\>|\<заказ №? ?\d{1,9}(?= [а-яё]{2,20}(?:л[аи]?|ен[аоы]?)\>)|\<\d{1,2} ${ANY_MONTH}|\<\d{1,2}:\d\d\>|\<(?:чек|накладн|договор)[а-яё]{0,3} ?№? ?\d{1,9}|\<(?:во?|к|на|до|через) \d{1,2}(?::\d\d)?(?: (?:час|д[ен]|недел|месяц|мин)|(?= [а-яё]{3,12}[еи]т\>))|\<[кв] \d{1,2}$|\<(?:во?|на) \d{1,4} (?:[а-яё]{2,20}е|этаж)\>|\<во? \d{1,4} (?!${ANY_UNIT})[а-яё]{3,20}\>`;
/** «Получили 5000 за мёд»: no goods have moved. */
const PAID_FOR = russian`\<(?:за|на) (?:[а-яё]{2,20}(?:[ыи]е|ую|[ыои]й|ое) )?[а-яё]{3,30}`;
const COUNTED = `(?<counted>${AMOUNT} ?${UNIT_WORD})`;
/** The number beside the goods is theirs: «10 рам, 8 настилов 1 м». */
const COUNTED_BEFORE = [russian`\<${COUNTED}$`, russian`\<${AMOUNT}$`];
const COUNTED_BEHIND = [russian`^${COUNTED}`, russian`^${AMOUNT}`, russian`\<${COUNTED}`, russian`\<${AMOUNT}`];
/** «Такси 450», «кофе 80», but not «напечатали 200 буклетов» */
const SUM = russian`^(?!.{0,99}\d (?!взнос)[а-яё]{2,20}(?:[оеё][вк]|ей)\>).{0,499}(?:\d ?\d{2}|\d ?тыс|\d(?:[кk]\>|$))`;
/** «Приход 5000 Иванов»: letter case counts. */
const FROM_SOMEBODY = /\d ?\d\d [А-ЯЁ][а-яё]{2}/;
const PAID = russian`\<(?:(?:за|о|до)плати|рассчита)`;
/** «Коробки 10 шт 2500» */
const PAID_BESIDES = russian`\<(?=\d{1,3} ?\d{2})${AMOUNT}(?! ?${ANY_UNIT})`;
/** «Купили стремянку 9500»: nobody counts so many of anything without its unit. */
const LEAST_SUM = 500;
/** «Шприцов 5 мл 55», «домкратов 6 в контейнере» */
const ONLY_COUNT = russian`^\d{1,6}(?: (?:на|во?) [а-яё]{2,20}е)?$`;

interface KnownGoods {
  goods: readonly Asset[];
  accounts: readonly Asset[];
  sections: readonly AssetSection[];
}

/** How much of what a text speaks of, and for how much: «5 кружек по 450». */
export function countedGoods(said: string, known: KnownGoods) {
  // The numbers of «Касса 2» and «Склад 2» count nothing.
  const { rest } = namedInFull(said, [...known.accounts, ...known.sections]);
  const text = singleSpaced(replaceAllMatches(rest, DATE, ' '));
  const price = firstMatch(text, PRICES);
  const counts = replaceAllMatches(price ? text.replace(price[0], ' ') : text, NO_AMOUNT, ' ');
  const spoken = goodsIn(text, price ? counts.replace(PAID_FOR, ' ') : counts, known);
  const { before = '', behind = counts } = spoken ?? {};
  const around = `${behind} ${before}`.trim();
  const count = firstMatch(before, COUNTED_BEFORE) ?? firstMatch(around, COUNTED_BEHIND);
  const { counted } = count?.groups ?? {};
  const unit = unitOfWord(counted?.replace(/^[\d\s,.]+/, '') ?? '');
  // What can be one of two is most likely what there is, and is kept in the unit that was said.
  const likely = (card: Asset) => Number(card.quantity > 0) + Number(unit !== null && unitOfWord(card.unit) === unit);
  const shelf = shelfOfGoods(said, known.sections);
  const there = spoken && shelf ? findOnShelf(known.goods, spoken.words, shelf) : [];
  const cards = there.length > 0 ? there : spoken?.cards;
  const [item, another] = cards?.toSorted((one, other) => likely(other) - likely(one)) ?? [];
  const number = readAmount(count?.groups?.amount) ?? undefined;
  const isLarge = (number ?? 0) >= LEAST_SUM && goodsTold(text).join() !== 'quantity';
  const saysSum = FROM_SOMEBODY.test(around) || says(`${before} ${behind}`.trim(), SUM);
  const isSum = !price && !counted && saysSum && (!spoken || isLarge);
  const amount = isSum && spoken ? undefined : number;
  const besides = counted ? around.replace(counted, ' ').match(PAID_BESIDES) : undefined;
  const paid = readMoney((price ?? besides ?? (isSum ? count : undefined))?.groups?.amount) ?? undefined;
  return {
    ...{ item, another, amount, counted },
    sum: paid && says(price?.[0], EACH) ? paid * (amount ?? 1) : paid,
    newGoods: !item && (counted || !paid || price) ? newGoodsIn(counts) : undefined,
    isOnlyCount: item && !before && says(behind, ONLY_COUNT),
    isPaidFor: says(price?.[0], russian`^${MONEY_MOVED}`),
    hasPrice: Boolean(price || besides || (isSum && spoken)),
  };
}

/** «На т банк» means no «Банка», and «оплатили бумагу 18000» no sheets. */
function goodsIn(text: string, counts: string, { goods, accounts }: KnownGoods): GoodsSaid<Asset> | undefined {
  const isPaid = says(text, PAID);
  if (isPaid && !says(counts, russian`\<${COUNTED}`)) return undefined;
  const named = goodsSaid(isPaid || says(counts, SUM) ? counts.replace(PAID_FOR, ' ') : counts, goods);
  const isAccount = accounts.some(({ name }) => named && normalizeText(name).includes(normalizeText(named.words)));
  return isAccount ? undefined : named;
}

/** «Привезли», «сшили» */
const VERB = russian`\<(?:${movementWords(ASKED_MOVEMENT)}|[а-яё]{2,20}(?:ли|хал[ао]?)\>)`;

/** «5 кг соли», «антифриз 10 литров» */
function newGoodsIn(text: string): string | undefined {
  const goods = replaceAllMatches(text, VERB, ' ').trim();
  const read = readMovement(goods, 'received', { assets: [], sections: [] });
  if (!read?.written) return undefined;
  return read.counted.endsWith(read.item) ? read.counted : `${read.counted} ${read.item}`;
}
