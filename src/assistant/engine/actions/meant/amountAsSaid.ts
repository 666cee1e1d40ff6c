import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { DAY_PHRASE } from '../../parser/russianDay.ts';
import { isWholeUnit, UNIT_WORD } from '../../parser/stock/units.ts';
import { needsConfirmation } from '../confirmation.ts';
import { guessed, type Outcome } from './doubt.ts';
import { listenTo, saidAmounts } from './heard.ts';

const DAYS = russian`\<(?:${DAY_PHRASE})`;

/** The amounts of goods and money in the user's words. */
export const amountsIn = (text: string): number[] => saidAmounts(replaceAllMatches(numeralsToDigits(text), DAYS, ' '));

interface Said {
  text: string;
  /** All that the last messages say, and their files. */
  heard?: string;
  assets: readonly Asset[];
}

/** What is booked was said, or follows from it: a number that nobody has named is the model's own. */
export function amountAsSaid(action: ProposedAction, said: Said, isOnlyCall: boolean): Outcome {
  const { type, payload } = action;
  const isTotal = type === 'UPDATE_ASSET_DRAFT';
  const given = isTotal ? payload.quantity : payload.quantity_change;
  if (typeof given !== 'number' || given <= 0 || type === 'UPDATE_INVENTORY_EVENT_DRAFT') return [action];
  const item = said.assets.find(({ id }) => id === (payload.asset_id ?? payload.debt_asset_id ?? payload.id));
  const told = isTotal ? null : (sumOf(given, item, said.text) ?? countOf(given, item, said, isOnlyCall));
  if (told && told !== given) {
    return [
      guessed(
        { ...action, payload: { ...payload, quantity_change: told } },
        `quantity_change: по словам человека это ${told}, а не ${given}`,
      ),
    ];
  }
  const { text, heard = text } = said;
  const now = amountsIn(text);
  const held = Number(item?.quantity ?? 0);
  // «Привезли глину» is no kilogram of it, «взяла кило дрожжей» is one.
  const isPiece = !item || isWholeUnit(item.unit?.trim() || 'шт') || says(text, SAID_UNIT);
  const isOne = given === 1 && isPiece && !isTotal && (now.length === 0 || !isOnlyCall);
  const isChanged = isTotal && [0, ...now].some((amount) => [held + amount, held - amount].includes(given));
  const isDerived = isChanged || (!isTotal && (isShare(given, text) || follows(given, [...now, held, held / 2])));
  if (isOne || isDerived || amountsIn(heard).includes(given)) return [action];
  if (isInThousands(given, item, now)) return [{ ...action, payload: { ...payload, _to_confirm: true } }];

  const hint = `${isTotal ? 'quantity' : 'quantity_change'}: числа ${given} человек не называл`;
  const isShown = now.length > 0 || needsConfirmation(action);
  return isShown ? [guessed(action, hint)] : { ask: 'Какое количество записать?', hint };
}

const SAID_UNIT = russian`\<${UNIT_WORD}`;

/** «Три маски по 800», «две пачки по 50» */
const EACH = russian`\<по ${AMOUNT}`;

/** What several things come to, where a model has taken the price or the number of packs. */
function sumOf(given: number, item: Asset | undefined, text: string): number | null {
  const each = readAmount(numeralsToDigits(text).match(EACH)?.groups?.amount);
  const now = amountsIn(text);
  const isMoney = item !== undefined && isMoneyAccount(item);
  const count = now.find((amount) => amount !== each && (isMoney ? given === each : given === amount));
  return each && count && (isMoney || now.includes(each * count)) ? each * count : null;
}

/** The one number that was said: «40 тысяч» sent as 40. Of several things each has its own: «два ошейника и поводок». */
function countOf(given: number, item: Asset | undefined, said: Said, isOnlyCall: boolean): number | null {
  const now = amountsIn(said.text);
  if (now.includes(given * 1000) && !now.includes(given)) return given * 1000;
  if (!isOnlyCall) return item && !isMoneyAccount(item) ? countBeside(given, item, said) : null;
  // «Ещё одну» counts nothing by itself.
  const [told, ...others] = now.filter((amount) => amount !== 1);
  const isKnown =
    isShare(given, said.text) ||
    isInThousands(given, item, now) ||
    follows(given, [...now, Number(item?.quantity ?? 0)]) ||
    amountsIn(said.heard ?? '').includes(given);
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

/** The number that stands before the item's own name; one, where only the other item has a number. */
function countBeside(given: number, item: Asset, { text, assets }: Said): number | null {
  const said = numeralsToDigits(text);
  // «Розы и тюльпаны по 10»
  if (says(said, EACH)) return null;
  const parts = said.split(/,\s|\sи\s/);
  const names = (part: string, { name }: Asset) => listenTo(part)(name).length > 0;
  // What stands behind a name may be its price.
  const before = (part: string, one: Asset) => {
    const words = part.split(/\s+/);
    return amountsIn(
      words
        .slice(
          0,
          words.findIndex((word) => names(word, one)),
        )
        .join(' '),
    );
  };
  const [own, ...others] = parts.filter((part) => names(part, item));
  if (!own || others.length > 0) return null;
  const counted = before(own, item);
  if (counted.length > 0) return counted.length === 1 ? counted[0] : null;
  const isAnothers = parts.some((part) =>
    assets.some((other) => other !== item && names(part, other) && before(part, other).includes(given)),
  );
  return isAnothers && amountsIn(own).length === 0 ? 1 : null;
}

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
