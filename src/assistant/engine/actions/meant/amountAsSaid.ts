import { isDebt, isMoneyAccount } from '../../../../core/money/ledger.ts';
import { AMOUNT, amountPattern, readAmount } from '../../../../core/text/amount.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { findAssets } from '../../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { inUnitOf } from '../../parser/stock/inUnitOf.ts';
import { isMeasuredUnit } from '../../parser/stock/units.ts';
import { needsConfirmation } from '../confirmation.ts';
import { partAbout } from './clausesOfTask.ts';
import { guessed, type Outcome } from './doubt.ts';
import { listenExactly } from './heard.ts';
import { countsIn, SAID_UNIT, saysOne, saysSeveral, WHOLE } from './howMany.ts';
import type { HeardRecords } from './knownRecords.ts';
import { newCardAsSaid } from './newCardAsSaid.ts';
import { eachItsWay } from './numbersApart.ts';
import { isSaidAsOne } from './numbersOfNames.ts';
import { amountsFor, amountsIn, EACH, saidAmounts, sizesIn } from './spokenAmounts.ts';
import { slangSums } from './spokenMoney.ts';
import { isCounted, isRecounted, saidDirections, withoutBalances } from './spokenMovement.ts';
import { notSaid } from './withoutNumber.ts';

type Said = Pick<HeardRecords, 'text' | 'earlier' | 'heard' | 'assets' | 'about' | 'isOnlyCall'>;

/** What is booked was said, or follows from it: a number that nobody has named is the model's own. */
export function amountAsSaid(called: ProposedAction, said: Said): Outcome {
  const { type, payload: asked } = called;
  if (type === 'CREATE_ASSET_DRAFT') return [newCardAsSaid(called, said)];
  const id = asked.asset_id ?? asked.debt_asset_id ?? asked.from_asset_id ?? asked.id;
  const items = id ? said.assets.filter((card) => card.id === id) : findAssets(said.assets, trimText(asked.asset_name));
  const item = items.length === 1 ? items[0] : undefined;
  const text = (item && said.about(item.name)?.clause) ?? said.text;
  const action = inOwnUnit(called, item, text);
  const { payload } = action;
  const isTotal = type === 'UPDATE_ASSET_DRAFT';
  const given = isTotal ? payload.quantity : payload.quantity_change;
  if (typeof given !== 'number' || given <= 0) return [action];
  if (type === 'UPDATE_INVENTORY_EVENT_DRAFT') return [numberCorrected(action, said.text)];
  const isGoods = item && !isMoneyAccount(item);
  const apart = isGoods ? eachItsWay(action, text) : null;
  if (apart) return apart;
  const now = isGoods ? countsIn(text, item, said, given) : amountsFor(text, items, given);
  if (isMoneyAccount(item) && !now.includes(given) && slangSums(text).includes(given)) return [action];
  const inThousands = isMoneyAccount(item) && !now.includes(given) && now.includes(given * 1000) ? given * 1000 : null;
  const isNone = isTotal || payload.event_type === 'transferred';
  const told = isNone ? null : (inThousands ?? sumOf(given, item, text) ?? countOf(given, item, said, now));
  if (told && told !== given) {
    return [
      guessed(
        { ...action, payload: { ...payload, quantity_change: told } },
        `quantity_change: по словам человека это ${told}, а не ${given}`,
      ),
    ];
  }
  // «Ручек на 128 осталось 25» as 128, «продала боди 62 две штуки, 700 на карту» as 62, «всего 64» as 64 more
  const isAdded = isTotal && isRecounted(text) && !isMoneyAccount(item);
  const isSize =
    isAdded || (isTotal ? amountsIn(text).includes(given) : item && isGoods && sizesIn(item.name).includes(given));
  if (isSize && now.length === 1 && now[0] !== given) {
    const field = isTotal ? 'quantity' : 'quantity_change';
    return [
      guessed(
        { ...action, payload: { ...payload, [field]: now[0] } },
        `${field}: по словам человека это ${now[0]}, а не ${given}`,
      ),
    ];
  }
  // «Трём кафе хлеб, по 20 буханок» as 20
  const { count, amount: each } = isGoods ? (numeralsToDigits(text).match(COUNTED_EACH)?.groups ?? {}) : {};
  const times = Number(readAmount(count));
  if (readAmount(each) === given && now.includes(times) && given !== times)
    return [
      guessed(
        { ...action, payload: { ...payload, quantity_change: given * times } },
        `quantity_change: ${given} — это на каждого, а всего их ${count}`,
      ),
    ];
  const held = Number(item?.quantity ?? 0);
  // «Привезли глину» is no kilogram of it, «взяла кило дрожжей» is one.
  const isPiece = !item || !isMeasuredUnit(item.unit?.trim() || 'шт') || says(text, SAID_UNIT);
  const isOne = given === 1 && isPiece && (now.every((amount) => amount === 1) || !said.isOnlyCall);
  // «Мешок комбикорма скормили» as the 13 that are left
  const changes = now.length === 0 && item && saysOne(text, item) ? [0, 1] : [0, ...now];
  const isChanged = changes.some((amount) => [held + amount, held - amount].includes(given));
  const isDerived = isTotal ? isChanged : isExplained(given, held, now, text);
  const isHeard = amountsIn(((now.length === 0 || !said.isOnlyCall) && said.heard) || said.text).includes(given);
  // «Долг типографии закрыли полностью» as the 9000 that are owed
  const isDebtPaid =
    isMoneyAccount(item) &&
    says(text, WHOLE) &&
    said.assets.some(
      (one) => isDebt(one) && Number(one.quantity) === given && listenExactly(text)(one.name).length > 1,
    );
  if (isOne || isDerived || isHeard || isDebtPaid) return [action];
  if (isInThousands(given, item, now)) return [{ ...action, payload: { ...payload, _to_confirm: true } }];

  const unsaid = notSaid(given, isTotal ? 'quantity' : 'quantity_change');
  const isShown = now.length > 0 || needsConfirmation(action);
  return isShown ? [guessed(action, unsaid.hint)] : unsaid;
}

/** «Вру, 10» as the 2 that are too many */
function numberCorrected(action: ProposedAction, text: string): ProposedAction {
  const [right, ...others] = amountsIn(text);
  if (!right || others.length > 0 || right === action.payload.quantity_change) return action;
  const payload = { ...action.payload, quantity_change: right };
  return guessed({ ...action, payload }, `quantity_change: сколько было на самом деле, по словам человека ${right}`);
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

const COUNTED_EACH = russian`\<${amountPattern('count')}[^\d]{0,40} по ${AMOUNT}`;

/** «Три маски по 800» as the 800 that one costs, or as the three. */
function sumOf(given: number, item: Asset | undefined, text: string): number | null {
  const { count, amount } = numeralsToDigits(text).match(COUNTED_EACH)?.groups ?? {};
  const [each, times] = [amount, count].map(readAmount);
  return isMoneyAccount(item) && each && times && [each, times].includes(given) ? each * times : null;
}

/** The one number that was said: «40 тысяч» sent as 40. Of several things each has its own: «два ошейника и поводок». */
function countOf(given: number, item: Asset | undefined, said: Said, now: readonly number[]): number | null {
  const held = Number(item?.quantity ?? 0);
  const text = (item && said.about(item.name)?.clause) ?? said.text;
  // «Шампунь весь кончился» as one bottle, «половину муки рассыпали» as a kilogram
  const own = item ? partAbout(text, item.name) || text : text;
  const part = says(own, WHOLE) ? held : says(own, HALF) ? held / 2 : 0;
  if (now.length === 0 && part > 0) return part;
  const before = now.length === 0 && says(text, AS_MANY) ? amountsIn(said.earlier).at(-1) : undefined;
  if (before) return before;
  // «Группе 4 выдали рацию»
  const isUnsaid = now.length === 0 && !amountsIn(`${said.earlier} ${said.text}`).includes(given);
  if (isUnsaid && item && text.split(/[^а-яё-]+/i).some((word) => isSaidAsOne(word, item))) return 1;
  // «Пришло 6» as the 17 that there are now
  const moved = now.find((amount) => [held + amount, held - amount].includes(given));
  const isSummedUp = readAmount(numeralsToDigits(said.text).match(SUMMED_UP)?.groups?.amount) === given;
  if (moved && moved !== given && (isSummedUp || (!follows(given, now) && !isCounted(text)))) return moved;
  const flown = saidDirections(text).length > 0 ? amountsFor(withoutBalances(text), item ? [item] : [], given) : [];
  if (flown.length === 1 && flown.length < now.length && !flown.includes(given)) return flown[0];
  if (!said.isOnlyCall) return item && !isMoneyAccount(item) ? countBeside(given, item, said) : null;
  if (given === held && now.length === 1 && now[0] === 1 && !says(text, WHOLE)) return 1;
  // «Ещё одну» counts nothing by itself.
  const [told, ...others] = new Set(now.filter((amount) => amount !== 1));
  // «Взяла коробку 20 на 20» as 20 of them, and «одну камеру 26» as 26
  const isSize = amountsIn(said.text).includes(given) && (!item || saidAmounts(item.name).includes(given));
  if (isSize && now.every((amount) => amount === 1) && !(item && saysSeveral(text, item))) return 1;
  const isKnown = isExplained(given, held, now, text) || isInThousands(given, item, now);
  return told && others.length === 0 && !isKnown ? told : null;
}

/** «Привёз ещё 15, итого 135» */
const SUMMED_UP = russian`\<(?:всего|итого|стало|теперь) (?:уже |их |там )?${AMOUNT}`;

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

const AS_MANY = russian`\<столько же\>`;
const AS_WELL = russian`\<(?:столько же|тоже|также)\>`;

/** The number that stands beside the item's own name; one, where only another item has that number. */
function countBeside(given: number, item: Pick<Asset, 'name'>, said: Said): number | null {
  const told = said.about(item.name);
  // «Розы и тюльпаны по 10»
  if (!told || says(numeralsToDigits(said.text), EACH) || says(told.own, AS_WELL)) return null;
  const counted = countsIn(told.own, item, said, given);
  if (counted.includes(given) || counted.length > 1) return null;
  return counted[0] ?? (told.others.some((part) => amountsIn(part).includes(given)) ? 1 : null);
}

/** All that is there, half of it, or what is missing since somebody counted. */
const isLeft = (given: number, held: number, now: readonly number[], text: string): boolean =>
  (given === held && (now.length === 0 || says(text, WHOLE))) || (given === held / 2 && says(text, HALF));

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
