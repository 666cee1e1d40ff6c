import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { replaceAllMatches, russian } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { DAY_PHRASE } from '../../parser/russianDay.ts';
import { needsConfirmation } from '../confirmation.ts';
import { guessed, type Outcome } from './doubt.ts';
import { saidAmounts } from './heard.ts';

const DAYS = russian`\<(?:${DAY_PHRASE})`;

/** The amounts of goods and money in the user's words. */
export const amountsIn = (text: string): number[] => saidAmounts(replaceAllMatches(numeralsToDigits(text), DAYS, ' '));

interface Said {
  text: string;
  /** All that the last messages say, and their files. */
  heard?: string;
  assets: readonly Asset[];
}

const isMoney = (item: Asset | undefined): boolean => item !== undefined && isMoneyAccount(item);

/** «Три маски по 800», «две пачки по 50» */
const EACH = russian`\<по ${AMOUNT}`;

/** What is booked was said, or follows from it: a number that nobody has named is the model's own. */
export function amountAsSaid(
  action: ProposedAction,
  { text, heard = text, assets }: Said,
  isOnlyCall: boolean,
): Outcome {
  const { quantity_change: given, asset_id, debt_asset_id } = action.payload;
  if (typeof given !== 'number' || given <= 0 || action.type === 'UPDATE_INVENTORY_EVENT_DRAFT') return [action];
  const now = amountsIn(text);
  const said = amountsIn(heard);
  const booked = (quantity_change: number) => ({ ...action, payload: { ...action.payload, quantity_change } });
  const item = assets.find(({ id }) => id === (asset_id ?? debt_asset_id));
  const each = readAmount(numeralsToDigits(text).match(EACH)?.groups?.amount);
  const total = each && now.find((amount) => amount !== each && (isMoney(item) ? given === each : given === amount));
  if (each && total && (isMoney(item) || now.includes(each * total))) {
    return [guessed(booked(each * total), `quantity_change: это ${total} по ${each}, всего ${each * total}`)];
  }
  const held = Number(item?.quantity ?? 0);
  const isOne = given === 1 && (now.length === 0 || !isOnlyCall);
  if (isOne || said.includes(given) || follows(given, [...now, ...(held ? [held, held / 2] : [])])) return [action];

  // «40 тысяч» sent as 40
  if (said.includes(given * 1000)) return [booked(given * 1000)];
  // «Ещё одну» counts nothing by itself.
  const [told, ...others] = now.filter((amount) => amount !== 1);
  if (told && others.length === 0 && isOnlyCall) {
    return [guessed(booked(told), `quantity_change: человек назвал ${told}, а не ${given}`)];
  }
  const hint = `quantity_change: числа ${given} человек не называл`;
  const isShown = now.length > 0 || needsConfirmation(action);
  return isShown ? [guessed(action, hint)] : { ask: 'Какое количество записать?', hint };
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
