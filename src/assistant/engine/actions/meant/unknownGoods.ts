/*
 * Decides what becomes of a movement whose goods have no card under the name given. Cards with a
 * similar name are tried first, then words that speak of a need or of a delivery to come, and only
 * a receipt with a known shelf ends in a new card. Calls about money leave at once and are matched
 * with debts instead. The order matters, since each check assumes that the ones before it found
 * nothing.
 */
import { isDebt, isMoneyAccount } from '../../../../core/money/ledger.ts';
import { itemStems } from '../../../../core/text/matchNames.ts';
import { capitalize, trimText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { findSection } from '../../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { isReply } from '../../parser/intentTypes.ts';
import { unitOfAmount } from '../../parser/stock/units.ts';
import { askForSection } from '../../parser/whichItem.ts';
import { inventoryToolName } from '../inventoryToolName.ts';
import { CREATE, cardChosen } from './cardCalls.ts';
import { type Doubt, guessed, type Outcome } from './doubt.ts';
import { listenTo } from './heard.ts';
import type { KnownStock } from './knownRecords.ts';
import { isNeeded, workFor } from './neededGoods.ts';
import { isStillToCome } from './stillToCome.ts';

/** Goods that nobody has entered yet: what has come becomes a card with that quantity, once the person agrees. */
export function unknownGoods(action: ProposedAction, name: string, stock: KnownStock): Outcome {
  const { payload } = action;
  if (inventoryToolName(payload).startsWith('money.')) return unknownDebt(action, stock);
  // Only a receipt has to match a card's name whole: goods that go out must have been here, so a
  // part of the name is enough to suggest a card.
  const like = goodsLike(name, payload.event_type === 'received', stock);
  const listed = like.map((card) => `${card.id} «${card.name}»`).join(', ');
  const hint = `позиции «${name}» нет${listed && `, похожи: ${listed}`}`;
  if (like.length > 0) {
    const card = cardChosen(like, stock);
    // The question comes from the choice, but its hint gives way to the one that lists the similar
    // cards with their ids.
    if ('ask' in card) return { ...card, hint };
    return [guessed({ ...action, payload: { ...payload, asset_id: card.id, asset_name: card.name } }, hint)];
  }
  // Both checks stand before the shelf is looked up, or goods that are only wanted would be
  // entered as received.
  if (isNeeded(stock.text)) return workFor(name, payload.quantity_change, stock);
  if (isStillToCome(stock.text)) return notYetHere(name);
  const shelf = findSection(stock.sections, trimText(payload.target_location));
  if (payload.event_type !== 'received' || !shelf) {
    const reply = askForSection(name, { ...stock, workspaceId: '', events: [] });
    return isReply(reply) ? { ask: reply.say, hint } : [action];
  }
  // The card starts at zero because the movement beside it brings the quantity: with 5 on both, 5
  // canisters would become 10.
  const card = {
    name: capitalize(name),
    quantity: 0,
    unit: unitOfAmount(numeralsToDigits(stock.text), Number(payload.quantity_change)) ?? 'шт',
    section_id: shelf.id,
    client_ref: name,
  };
  // The movement finds its card by asset_ref, which must stay equal to client_ref, so both keep
  // the name as given and not the capitalized one.
  return [
    { ...action, type: CREATE, payload: { ...card, _to_confirm: true } },
    { ...action, payload: { ...payload, asset_ref: name, asset_name: card.name, _to_confirm: true } },
  ];
}

/** «Завтра привезут 2 канистры» */
export const notYetHere = (name: string): Doubt => ({
  ask: `«${capitalize(name)}»: поставить задачу?`,
  hint: 'этого ещё не было: поставь задачу, CREATE_TASK_DRAFT',
});

export const goodsIn = ({ assets }: KnownStock): Asset[] =>
  assets.filter((card) => !isMoneyAccount(card) && card.status !== 'written_off');

/** «Картошка» may be «Картофель». What has come may also be new, unless the whole name was said. */
export function goodsLike(name: string, isWhole: boolean, stock: KnownStock): Asset[] {
  const heard = listenTo(name);
  const shared = goodsIn(stock).map((card) => ({ card, words: heard(card.name).length }));
  // The floor of 1 keeps out cards that share no word, which would otherwise all tie at zero.
  // «Ящик лука» shares two words with its own card and one with «Ящик свёклы», so only the first
  // is left; equal scores all stay.
  const most = Math.max(1, ...shared.map(({ words }) => words));
  return shared
    .filter(({ card, words }) => words === most && (!isWhole || words === itemStems(card).split(' ').length))
    .map(({ card }) => card);
}

/** A payment to a debt that nobody has entered would only fail. */
function unknownDebt(action: ProposedAction, { assets }: KnownStock): Outcome {
  // For anything but a debt the list is empty, and the call goes back unchanged.
  const debts = action.payload.asset_kind === 'debt' ? assets.filter(isDebt) : [];
  const listed = debts.map(({ id, name }) => `${id} «${name}»`).join(', ');
  const question = `Какой долг: ${debts.map(({ name }) => name).join(', ')}?`;
  return debts.length > 0 ? { ask: question, hint: `такого долга нет, есть ${listed}` } : [action];
}
