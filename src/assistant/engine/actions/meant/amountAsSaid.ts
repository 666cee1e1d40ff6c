import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { AMOUNT, amountPattern, readAmount } from '../../../../core/text/amount.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { findAssets } from '../../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { DAY_PHRASE } from '../../parser/russianDay.ts';
import { inUnitOf, isMeasuredUnit, UNIT_WORD, unitOfAmount, unitOfWord } from '../../parser/stock/units.ts';
import { needsConfirmation } from '../confirmation.ts';
import { guessed, type Outcome } from './doubt.ts';
import { listenTo, saidAmounts } from './heard.ts';

const DAYS = russian`\<(?:${DAY_PHRASE})`;

/** The amounts of goods and money in the user's words. */
export const amountsIn = (text: string): number[] => saidAmounts(replaceAllMatches(numeralsToDigits(text), DAYS, ' '));

type Named = Pick<Asset, 'name'> & Partial<Pick<Asset, 'unit'>>;

/**
 * The same, for these items, in the unit that they are kept in. A number of their names counts only where just that was
 * booked and it stands before the name: «20 коробок», but «коробку 20 на 20».
 */
export function amountsFor(text: string, items: readonly Named[], booked: unknown): number[] {
  const ofNames = items.flatMap(({ name }) => saidAmounts(name));
  const said = numeralsToDigits(text);
  const counted = items.length === 1 ? inUnitOf(said, { unit: items[0].unit ?? 'шт' }) : said;
  const words = said.split(/\s+/);
  const noun = words.findIndex((word) => items.some(({ name }) => listenTo(word)(name).length > 0));
  const isCount = amountsIn(words.slice(0, Math.max(0, noun)).join(' ')).includes(Number(booked));
  return amountsIn(counted).filter(
    (amount) => (amount === booked && (isCount || noun < 0)) || !ofNames.includes(amount),
  );
}

interface Said {
  text: string;
  /** All that the last messages say, and their files. */
  heard?: string;
  assets: readonly Asset[];
}

/** What is booked was said, or follows from it: a number that nobody has named is the model's own. */
export function amountAsSaid(action: ProposedAction, said: Said, isOnlyCall: boolean): Outcome {
  const { type, payload } = action;
  if (type === 'CREATE_ASSET_DRAFT' && !payload.quantity) {
    // «Пришли губки 50 и сгоны 10» as new goods without their number
    const quantity = countBeside(0, { name: trimText(payload.name) }, said);
    return [quantity ? { ...action, payload: { ...payload, quantity } } : action];
  }
  const isTotal = type === 'UPDATE_ASSET_DRAFT';
  const given = isTotal ? payload.quantity : payload.quantity_change;
  if (typeof given !== 'number' || given <= 0 || type === 'UPDATE_INVENTORY_EVENT_DRAFT') return [action];
  const { text, heard = text } = said;
  const id = payload.asset_id ?? payload.debt_asset_id ?? payload.from_asset_id ?? payload.id;
  const items = id
    ? said.assets.filter((card) => card.id === id)
    : findAssets(said.assets, trimText(payload.asset_name));
  const item = items.length === 1 ? items[0] : undefined;
  const now = amountsFor(text, items, given);
  const told = isTotal ? null : (sumOf(given, item, text, now) ?? countOf(given, item, said, isOnlyCall, now));
  if (told && told !== given) {
    return [
      guessed(
        { ...action, payload: { ...payload, quantity_change: told } },
        `quantity_change: по словам человека это ${told}, а не ${given}`,
      ),
    ];
  }
  // «Ручек на 128 осталось 25» as 128
  if (isTotal && now.length === 1 && now[0] !== given && amountsIn(text).includes(given)) {
    return [guessed({ ...action, payload: { ...payload, quantity: now[0] } }, `quantity: ${given} — это размер`)];
  }
  const held = Number(item?.quantity ?? 0);
  // «Привезли глину» is no kilogram of it, «взяла кило дрожжей» is one.
  const isPiece = !item || !isMeasuredUnit(item.unit?.trim() || 'шт') || says(text, SAID_UNIT);
  // «Там литр остался»
  const isCounted = !isTotal || says(text, SAID_UNIT);
  const isOne = given === 1 && isPiece && isCounted && (now.length === 0 || !isOnlyCall);
  const isChanged = isTotal && [0, ...now].some((amount) => [held + amount, held - amount].includes(given));
  const isDerived =
    isChanged || (!isTotal && (isShare(given, text) || follows(given, now) || isLeft(given, held, now)));
  if (isOne || isDerived || amountsIn(heard).includes(given)) return [action];
  if (isInThousands(given, item, now)) return [{ ...action, payload: { ...payload, _to_confirm: true } }];

  const hint = `${isTotal ? 'quantity' : 'quantity_change'}: числа ${given} человек не называл`;
  const isShown = now.length > 0 || needsConfirmation(action);
  return isShown ? [guessed(action, hint)] : { ask: 'Какое количество записать?', hint };
}

const SAID_UNIT = russian`\<${UNIT_WORD}`;

/** «Три маски по 800», «две пачки по 50» */
const EACH = russian`\<по ${AMOUNT}`;
const COUNTED_EACH = russian`\<${amountPattern('count')}[^\d]{0,40} по ${AMOUNT}`;

/** What several things come to, where a model has taken the price or the number of packs. */
function sumOf(given: number, item: Asset | undefined, text: string, now: readonly number[]): number | null {
  const groups = numeralsToDigits(text).match(COUNTED_EACH)?.groups;
  const [count, each] = [readAmount(groups?.count), readAmount(groups?.amount)];
  const isMoney = item !== undefined && isMoneyAccount(item);
  if (!each || !count || given !== (isMoney ? each : count)) return null;
  // «2 мешка по 25 кг» of what is kept in kilograms
  const unit = unitOfAmount(numeralsToDigits(text), each);
  const isKept = unit !== null && unit === unitOfWord(item?.unit ?? '');
  return isMoney || isKept || now.includes(each * count) ? each * count : null;
}

/** The one number that was said: «40 тысяч» sent as 40. Of several things each has its own: «два ошейника и поводок». */
function countOf(
  given: number,
  item: Asset | undefined,
  said: Said,
  isOnlyCall: boolean,
  now: readonly number[],
): number | null {
  if (now.includes(given * 1000) && !now.includes(given)) return given * 1000;
  if (!isOnlyCall) return item && !isMoneyAccount(item) ? countBeside(given, item, said) : null;
  // «Ещё одну» counts nothing by itself.
  const [told, ...others] = now.filter((amount) => amount !== 1);
  // «Взяла коробку 20 на 20» as 20 of them
  if (now.length === 0 && amountsIn(said.text).includes(given)) return 1;
  const isKnown =
    isShare(given, said.text) ||
    isInThousands(given, item, now) ||
    follows(given, now) ||
    isLeft(given, Number(item?.quantity ?? 0), now) ||
    (amountsIn(said.heard ?? '').includes(given) && !amountsIn(said.text).includes(given));
  return told && others.length === 0 && !isKnown ? told : null;
}

const HALF = russian`\<половин`;

/** «Взяли сотню, половину вернули», «обеим по 10 пар» */
const isShare = (given: number, text: string): boolean => {
  const isHalf = says(text, HALF);
  const isEach = says(numeralsToDigits(text), EACH);
  return amountsIn(text).some((amount) => (isHalf && amount / 2 === given) || (isEach && given % amount === 0));
};

/** «Сорок пять» of money may well be 45 000. */
const isInThousands = (given: number, item: Asset | undefined, said: readonly number[]): boolean =>
  item !== undefined && isMoneyAccount(item) && said.includes(given / 1000);

const PRICE = russian`\<за ${AMOUNT}`;

/**
 * The number that stands beside the item's own name; one, where only another item has a number. Where several items or
 * numbers stand together, nobody can say which belongs to which.
 */
function countBeside(given: number, item: Pick<Asset, 'name'>, { text, assets }: Said): number | null {
  const said = numeralsToDigits(text);
  // «Розы и тюльпаны по 10»
  if (says(said, EACH)) return null;
  const parts = said.split(/,\s|\sи\s/).map((part) => ({ part, heard: listenTo(part) }));
  const wordsOf = ({ heard }: (typeof parts)[number]) => heard(item.name).length;
  const most = Math.max(...parts.map(wordsOf));
  const naming = parts.filter((part) => most > 0 && wordsOf(part) === most);
  // «Форель 5 кг, форели раньше не было»
  const [own, ...others] = naming.length > 1 ? naming.filter(({ part }) => amountsIn(part).length > 0) : naming;
  if (!own || others.length > 0) return null;
  const isRival = (other: Asset) => other !== item && own.heard(other.name).length >= own.heard(item.name).length;
  const counted = amountsFor(replaceAllMatches(own.part, PRICE, ' '), [item], given);
  if (counted.includes(given) || counted.length > 1 || assets.some(isRival)) return null;
  const isAnothers = parts.some(
    ({ part, heard }) =>
      amountsIn(part).includes(given) && assets.some((other) => other !== item && heard(other.name).length > 0),
  );
  return counted[0] ?? (isAnothers ? 1 : null);
}

/** All that is there, half of it, or what is missing since somebody counted. */
const isLeft = (given: number, held: number, now: readonly number[]): boolean =>
  [held, held / 2, ...now.map((amount) => Math.abs(held - amount))].includes(given);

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
