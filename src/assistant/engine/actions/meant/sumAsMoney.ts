/*
 * Turns a stock movement whose number is really a sum of money into a movement of a money account,
 * and does the reverse where a number booked on an account counts goods. sumAsMoney finds the
 * card, looks for a sum in the words, then settles direction and account. It hands over to
 * countAsGoods when the card is itself an account, and tries ofGoods when a proposed call already
 * books the same number as money. The result is either the calls to use or a question with its
 * hint, and a call with no sum in it comes back as it was.
 */
import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { findAssets } from '../../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { unitOfAmount, unitOfWord } from '../../parser/stock/units.ts';
import { inventoryToolName } from '../inventoryToolName.ts';
import { accountsOf, isPaidFrom } from './accountPlaces.ts';
import { guessed, type Outcome } from './doubt.ts';
import { recordsHeard } from './heard.ts';
import type { HeardRecords } from './knownRecords.ts';
import { endsOf, type Known, moved } from './moneyCalls.ts';
import { accountMeant, spokenMoney, sumOf } from './spokenMoney.ts';
import { SMALLEST_SUM } from './spokenSums.ts';
import { hasEarned } from './whoPays.ts';
import { withAmountSaid } from './withoutNumber.ts';

/**
 * «Наторговали картошки на 3400» as 3400 kilograms of them: a sum is no number of things, and moves an account. So does
 * what comes out of the till and has no card: «из кассы 300 на скотч».
 */
export function sumAsMoney(action: ProposedAction, known: HeardRecords, proposed: readonly ProposedAction[]): Outcome {
  const { event_type, quantity_change, asset_id, asset_name, asset_kind, note, target_location } = action.payload;
  // The id outranks the name: when it matches no asset, card stays undefined and the name is not
  // tried.
  const [card] = asset_id
    ? known.assets.filter(({ id }) => id === asset_id)
    : findAssets(known.assets, trimText(asset_name));
  if (isMoneyAccount(card)) return [countAsGoods(action, known)];
  const money = spokenMoney(known);
  // Without a card, one end of the movement may still be an account. A receipt looks at the second
  // end, where things arrive, and any other event at the first, where they leave.
  const till = card ? undefined : endsOf(action.payload, known)[event_type === 'received' ? 1 : 0];
  const isSum =
    !card &&
    (inventoryToolName(action.payload).startsWith('money.') || (till && Number(quantity_change) >= SMALLEST_SUM));
  // A number that sumOf does not recognise still counts as money if isSum holds, which needs the
  // absence of a card. With a card only the words can make it a sum.
  const sum = sumOf(money, quantity_change) ?? (isSum ? { amount: Number(quantity_change) } : undefined);
  const accounts = accountsOf(known.assets);
  if (!sum || asset_kind === 'debt' || accounts.length === 0) return [action];

  const name = card?.name ?? asset_name;
  const hint = `${quantity_change} — это деньги, а не количество «${name}»: запиши движение счёта: ${accounts.map((one) => `${one.id} «${one.name}»`).join(', ')}`;
  const isMoney = ({ payload }: ProposedAction) =>
    payload.quantity_change === quantity_change &&
    known.assets.some((item) => item.id === payload.asset_id && isMoneyAccount(item));
  // The number is on an account already, so one more money movement would book it twice. Goods
  // with a card may still be counted anew from the words.
  if (proposed.some(isMoney)) return (card && ofGoods(action, card, known, proposed)) ?? { ask: '', hint };
  // «Занёс 8000 наличкой» as a receipt of «наличка»
  const isMoneyItself = accounts.some((one) => isPaidFrom(trimText(asset_name), one));
  // Goods and their money go opposite ways.
  const isTurned = card ? event_type === 'issued' : (isSum || isMoneyItself) && event_type === 'received';
  const isIncome = money.to.length > 0 || hasEarned(known.text) || isTurned;
  // A direction that the sum brings along wins. Otherwise «наторговали картошки на 3400», issued
  // as 3400 of a card, is turned into income, and with no source heard the account receives 3400.
  const { leaves = money.from.length > 0 || !isIncome } = sum;
  const account = till ?? accountMeant(card ? money : { ...money, from: [], to: [] }, sum, known.assets, !leaves);
  if (typeof account === 'string') return { ask: account, hint };
  const told = { event_type: leaves ? 'issued' : 'received', quantity_change: sum.amount, asset_id: account.id };
  // Replacing goods that have a card is a guess and carries the hint. The name of the goods
  // survives as the note, but without a card the call's own note goes first.
  return card
    ? [guessed(moved(action, { ...told, note: name }), hint)]
    : [moved(action, { ...told, target_location, note: note ?? name })];
}

/** «Из кассы ушло 1500, купила 6 одеколонов» as 1500 of them, beside the 1500 that were paid: the words count them. */
function ofGoods(
  action: ProposedAction,
  card: Asset,
  known: HeardRecords,
  proposed: readonly ProposedAction[],
): Outcome | null {
  const { quantity_change: _, source_location, target_location, ...movement } = action.payload;
  const [from, to] = endsOf(action.payload, known);
  // A location that was recognised as an end is left out here, so that the till does not stay on
  // as the place of the goods.
  const places = { ...(!from && { source_location }), ...(!to && { target_location }) };
  const isCounted = proposed.some((other) => other !== action && other.payload.asset_id === card.id);
  const own = known.about(card.name)?.clause ?? known.text;
  const counted = withAmountSaid(moved(action, { ...movement, ...places }), own, known.assets);
  // Null sends the caller back to its question: the card has a call of its own already, or the
  // words give no number for it.
  return isCounted || !counted.payload.quantity_change ? null : [counted];
}

/** «20 литров бензина» as 20 roubles out of the till. */
function countAsGoods(action: ProposedAction, { text, assets }: Known): ProposedAction {
  const { event_type, quantity_change } = action.payload;
  const unit = unitOfAmount(numeralsToDigits(text), Number(quantity_change));
  // Pieces are no evidence, so «шт» keeps nothing. «20 литров бензина» keeps the assets measured
  // in litres, and the first of them heard in the text takes the 20.
  const kept = assets.filter((one) => unit !== 'шт' && unitOfWord(one.unit ?? '') === unit);
  const [item] = unit ? recordsHeard(kept, text) : [];
  if (!item) return action;
  const hint = `asset_id: ${quantity_change} ${unit} — это не деньги, а ${item.id} «${item.name}»`;
  return guessed(moved(action, { event_type, quantity_change, asset_id: item.id }), hint);
}
