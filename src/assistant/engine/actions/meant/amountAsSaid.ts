import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { AMOUNT, amountPattern, readAmount } from '../../../../core/text/amount.ts';
import { withOneSign } from '../../../../core/text/matchNames.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { findAssets } from '../../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { DAY_PHRASE } from '../../parser/russianDay.ts';
import {
  inUnitOf,
  isMeasuredUnit,
  isWholeUnit,
  UNIT_WORD,
  unitOfAmount,
  unitOfWord,
} from '../../parser/stock/units.ts';
import { needsConfirmation } from '../confirmation.ts';
import type { TellApart } from './clauses.ts';
import { type Doubt, guessed, type Outcome } from './doubt.ts';
import { listenTo, saidAmounts } from './heard.ts';
import { slangSums, spokenMoney } from './spokenMoney.ts';
import { isCounted, saidDirections, withoutBalances } from './spokenMovement.ts';

/** Days, and what is denied: «не 5, а 8» */
const NO_AMOUNT = russian`\<(?:${DAY_PHRASE})|\<не ${AMOUNT}`;

/** The amounts of goods and money in the user's words. */
export const amountsIn = (text: string): number[] =>
  saidAmounts(replaceAllMatches(numeralsToDigits(text), NO_AMOUNT, ' '));

type Named = Pick<Asset, 'name'> & Partial<Pick<Asset, 'unit'>>;

/**
 * The same, for these items, in the unit that they are kept in. A number of their names counts only where just that was
 * booked and it stands before the name: «20 коробок», but «коробку 20 на 20».
 */
export function amountsFor(text: string, items: readonly Named[], booked: unknown): number[] {
  const ofNames = items.flatMap(({ name }) => sizesIn(name));
  const said = numeralsToDigits(text);
  const counted = items.length === 1 ? inUnitOf(said, { unit: items[0].unit ?? 'шт' }) : said;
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

/** «Доска 25х100» */
export const sizesIn = (name: string): number[] => saidAmounts(withOneSign(name).replace(/(?<=\d)х(?=\d)/g, ' на '));

const names = (word = '', name: string): boolean => listenTo(word)(name).length > 0;

interface Said {
  text: string;
  /** All that the last messages say, and their files. */
  heard?: string;
  assets: readonly Asset[];
  about: TellApart;
}

/** What is booked was said, or follows from it: a number that nobody has named is the model's own. */
export function amountAsSaid(called: ProposedAction, said: Said, isOnlyCall: boolean): Outcome {
  const { type, payload: asked } = called;
  if (type === 'CREATE_ASSET_DRAFT' && !asked.quantity) {
    // «Пришли губки 50 и сгоны 10» as new goods without their number
    const name = trimText(asked.name);
    const own = said.about(name)?.own ?? said.text;
    const [quantity, ...others] = names(own, name) ? countsIn(own, { name }, said) : [];
    return [quantity && others.length === 0 ? { ...called, payload: { ...asked, quantity } } : called];
  }
  const id = asked.asset_id ?? asked.debt_asset_id ?? asked.from_asset_id ?? asked.id;
  const items = id ? said.assets.filter((card) => card.id === id) : findAssets(said.assets, trimText(asked.asset_name));
  const item = items.length === 1 ? items[0] : undefined;
  const text = (item && said.about(item.name)?.clause) ?? said.text;
  const action = inOwnUnit(called, item, text);
  const { payload } = action;
  const isTotal = type === 'UPDATE_ASSET_DRAFT';
  const given = isTotal ? payload.quantity : payload.quantity_change;
  if (typeof given !== 'number' || given <= 0 || type === 'UPDATE_INVENTORY_EVENT_DRAFT') return [action];
  const isGoods = item && !isMoneyAccount(item);
  const now = isGoods ? countsIn(text, item, said, given) : amountsFor(text, items, given);
  if (isMoneyAccount(item) && !now.includes(given) && slangSums(text).includes(given)) return [action];
  const told = isTotal ? null : (sumOf(given, item, text) ?? countOf(given, item, said, isOnlyCall, now));
  if (told && told !== given) {
    return [
      guessed(
        { ...action, payload: { ...payload, quantity_change: told } },
        `quantity_change: по словам человека это ${told}, а не ${given}`,
      ),
    ];
  }
  // «Ручек на 128 осталось 25» as 128, «продала боди 62 две штуки, 700 на карту» as 62
  const isSize = isTotal ? amountsIn(text).includes(given) : item && isGoods && sizesIn(item.name).includes(given);
  if (isSize && now.length === 1 && now[0] !== given) {
    const field = isTotal ? 'quantity' : 'quantity_change';
    return [guessed({ ...action, payload: { ...payload, [field]: now[0] } }, `${field}: ${given} — это размер`)];
  }
  const held = Number(item?.quantity ?? 0);
  // «Привезли глину» is no kilogram of it, «взяла кило дрожжей» is one.
  const isPiece = !item || !isMeasuredUnit(item.unit?.trim() || 'шт') || says(text, SAID_UNIT);
  const isOne = given === 1 && isPiece && (now.length === 0 || !isOnlyCall);
  const isChanged = [0, ...now].some((amount) => [held + amount, held - amount].includes(given));
  const isDerived = isTotal ? isChanged : isExplained(given, held, now, text);
  const isHeard = amountsIn(((now.length === 0 || !isOnlyCall) && said.heard) || said.text).includes(given);
  if (isOne || isDerived || isHeard) return [action];
  if (isInThousands(given, item, now)) return [{ ...action, payload: { ...payload, _to_confirm: true } }];

  const unsaid = notSaid(given, isTotal ? 'quantity' : 'quantity_change');
  const isShown = now.length > 0 || needsConfirmation(action);
  return isShown ? [guessed(action, unsaid.hint)] : unsaid;
}

/** «Один перфоратор сгорел» and «спиши всё, что осталось» as movements without their number, or with a word for it. */
export function withAmountSaid(action: ProposedAction, text: string, assets: readonly Asset[]): ProposedAction {
  const { asset_id, asset_name, quantity_change } = action.payload;
  if (action.type !== 'CREATE_INVENTORY_EVENT_DRAFT' || Number(quantity_change) > 0) return action;
  const [card, ...like] = asset_id
    ? assets.filter(({ id }) => id === asset_id)
    : findAssets(assets, trimText(asset_name));
  if (!card || like.length > 0) return action;
  const amounts = isMoneyAccount(card) ? amountsFor(text, [card], undefined) : countsIn(text, card, { text, assets });
  const [amount = saysOne(text, card) ? 1 : 0, ...others] = says(text, WHOLE) ? [Number(card.quantity)] : amounts;
  return amount > 0 && others.length === 0
    ? { ...action, payload: { ...action.payload, quantity_change: amount } }
    : action;
}

const notSaid = (given: number, field: string) => ({
  ask: 'Какое количество записать?',
  hint: `${field}: числа ${given} человек не называл`,
});

/** «Вера взяла пакеты» is hardly one of them, and «лотки сдали» are all that there are only if somebody says so. */
export function uncounted(action: ProposedAction, card: Asset, text: string): Doubt | null {
  const { event_type, quantity_change: given } = action.payload;
  const isOne = given === 1 && !needsConfirmation(action) && saysSeveral(text, card);
  const isAll =
    Number(given) > 1 && given === Number(card.quantity) && event_type !== 'transferred' && !says(text, WHOLE);
  return isOne || isAll ? notSaid(Number(given), 'quantity_change') : null;
}

/** How many things the words name: what was paid counts none. */
function countsIn(text: string, item: Named, said: Pick<Said, 'text' | 'assets'>, given?: number): number[] {
  const sums = spokenMoney(said).sums.flatMap(({ amount, each = amount }) => [amount, each]);
  return amountsFor(text, [item], given).filter((amount) => !sums.includes(amount));
}

/** Only money has a unit of its own in a movement: «0,5 т» are 500 of what is kept in kilograms. */
function inOwnUnit(action: ProposedAction, item: Asset | undefined, text: string): ProposedAction {
  const { unit, ...payload } = action.payload;
  const given = Number(payload.quantity_change);
  if (!unit || !given || !item || isMoneyAccount(item)) return action;
  const [converted = given] = saidAmounts(inUnitOf(`${given} ${unit}`, item));
  const quantity_change = amountsFor(text, [item], given).includes(given) ? given : converted;
  return { ...action, payload: { ...payload, quantity_change } };
}

const SAID_UNIT = russian`\<${UNIT_WORD}`;

export const EACH = russian`\<по ${AMOUNT}`;
const COUNTED_EACH = russian`\<${amountPattern('count')}[^\d]{0,40} по ${AMOUNT}`;

/** «Три маски по 800» as the 800 that one costs, or as the three. */
function sumOf(given: number, item: Asset | undefined, text: string): number | null {
  const { count, amount } = numeralsToDigits(text).match(COUNTED_EACH)?.groups ?? {};
  const [each, times] = [amount, count].map(readAmount);
  return isMoneyAccount(item) && each && times && [each, times].includes(given) ? each * times : null;
}

/** The one number that was said: «40 тысяч» sent as 40. Of several things each has its own: «два ошейника и поводок». */
function countOf(
  given: number,
  item: Asset | undefined,
  said: Said,
  isOnlyCall: boolean,
  now: readonly number[],
): number | null {
  const held = Number(item?.quantity ?? 0);
  const text = (item && said.about(item.name)?.clause) ?? said.text;
  // «Шампунь весь кончился» as one bottle, «половину муки рассыпали» as a kilogram
  const part = says(text, WHOLE) ? held : says(text, HALF) ? held / 2 : 0;
  if (now.length === 0 && part > 0) return part;
  // «Пришло 6» as the 17 that there are now
  const moved = now.find((amount) => [held + amount, held - amount].includes(given));
  if (moved && !follows(given, now) && !isCounted(text)) return moved;
  const flown = saidDirections(text).length > 0 ? amountsFor(withoutBalances(text), item ? [item] : [], given) : [];
  if (flown.length === 1 && flown.length < now.length && !flown.includes(given)) return flown[0];
  if (!isOnlyCall) return item && !isMoneyAccount(item) ? countBeside(given, item, said) : null;
  if (given === held && now.length === 1 && now[0] === 1 && !says(text, WHOLE)) return 1;
  // «Ещё одну» counts nothing by itself.
  const [told, ...others] = new Set(now.filter((amount) => amount !== 1));
  // «Взяла коробку 20 на 20» as 20 of them, and «одну камеру 26» as 26
  const isSize = amountsIn(said.text).includes(given) && (!item || saidAmounts(item.name).includes(given));
  if (isSize && now.every((amount) => amount === 1) && !(item && saysSeveral(text, item))) return 1;
  const isKnown = isExplained(given, held, now, text) || isInThousands(given, item, now);
  return told && others.length === 0 && !isKnown ? told : null;
}

const isExplained = (given: number, held: number, now: readonly number[], text: string): boolean =>
  isShare(given, text, now) || follows(given, now) || isLeft(given, held, now, text);

const HALF = russian`\<половин`;

/** «Взяли сотню, половину вернули», «обеим по 10 пар» */
const isShare = (given: number, text: string, now: readonly number[]): boolean => {
  const each = readAmount(numeralsToDigits(text).match(EACH)?.groups?.amount);
  const isHalf = says(text, HALF) && now.includes(given * 2);
  return isHalf || (each !== null && now.includes(each) && given % each === 0);
};

/** «Сорок пять» of money may well be 45 000. */
const isInThousands = (given: number, item: Asset | undefined, said: readonly number[]): boolean =>
  item !== undefined && isMoneyAccount(item) && said.includes(given / 1000);

/** The number that stands beside the item's own name; one, where only another item has that number. */
function countBeside(given: number, item: Pick<Asset, 'name'>, said: Said): number | null {
  const told = said.about(item.name);
  // «Розы и тюльпаны по 10»
  if (!told || says(numeralsToDigits(said.text), EACH)) return null;
  const counted = countsIn(told.own, item, said, given);
  if (counted.includes(given) || counted.length > 1) return null;
  return counted[0] ?? (told.others.some((part) => amountsIn(part).includes(given)) ? 1 : null);
}

const WHOLE = russian`\<(?:весь|вс[юя]|целиком|полностью|остат(?:ок|ки)|(?:за)?кончил[а-яё]{2,3}|больше нет|[а-яё]{2,20}ли все)\>|\<все [а-яё]{3}`;

/** All that is there, half of it, or what is missing since somebody counted. */
const isLeft = (given: number, held: number, now: readonly number[], text: string): boolean =>
  (given === held && (now.length === 0 || says(text, WHOLE))) || (given === held / 2 && says(text, HALF));

/** «Лежанку порвал мопс»: one of them, and not all that there are. */
export function saysOne(text: string, item: Asset): boolean {
  if (says(text, WHOLE) || !names(text, item.name)) return false;
  if (!isWholeUnit(item.unit?.trim() || 'шт')) return says(text, SAID_UNIT);
  return !isPlural(item.name.split(' ')[0]) && !saysSeveral(text, item);
}

const isPlural = (word: string): boolean => /[ыи]$/i.test(word);

/** «Взяла пакеты» of a «Пакет»; «ручка от кастрюли» and «мешок щепы» are of one. */
function saysSeveral(text: string, { name, unit }: Asset): boolean {
  const words = text.split(/[^а-яё-]+/i);
  const [noun] = name.split(' ');
  const isOf = (word: string) => says(word, OF) || unitOfWord(word) !== null;
  return (
    !isMeasuredUnit(unit?.trim() || 'шт') &&
    !isPlural(noun) &&
    words.some((word, at) => isPlural(word) && names(word, noun) && !words.slice(Math.max(0, at - 2), at).some(isOf))
  );
}
const OF = russian`^(?:у|от|из|со?|без|для|до|после)$`;

const MOST_COMPARED = 12;

/** A number that was said, or the sum, the difference or the product of two. */
function follows(amount: number, said: readonly number[]): boolean {
  const few = said.slice(-MOST_COMPARED);
  return few.some(
    (one, place) =>
      one === amount ||
      few.some((other, at) => at !== place && [one + other, one - other, one * other].includes(amount)),
  );
}
