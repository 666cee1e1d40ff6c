import { isDebt } from '../../../../core/money/ledger.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { findAssets } from '../../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { nameTakenReply } from '../../parser/stock/nameTaken.ts';
import { EDIT, existingCards, isMadeBy, isMovement } from './cardCalls.ts';
import { withCard } from './cardMeant.ts';
import { guessed, type Outcome } from './doubt.ts';
import { listenTo } from './heard.ts';
import type { KnownStock } from './knownRecords.ts';
import { isNeeded, workFor } from './neededGoods.ts';
import { isKind } from './otherKind.ts';
import { saidAmounts } from './spokenAmounts.ts';
import { isCounted, MOVE, saidDirections, spokenChange, spokenDirection, tellsOfDeed } from './spokenMovement.ts';
import { isStillToCome, ORDERED } from './stillToCome.ts';
import { goodsIn, goodsLike, notYetHere } from './unknownGoods.ts';

/** A "new" card that is there already: its movements go on that one, and a quantity that has come is a receipt. */
export function existingInstead(
  action: ProposedAction,
  proposed: readonly ProposedAction[],
  stock: KnownStock,
): Outcome {
  const { name, quantity, asset_kind } = action.payload;
  const isMoney = asset_kind === 'cash' || asset_kind === 'debt';
  if (!isMoney && isNeeded(stock.text) && !says(stock.text, SPEAKS_OF_CARD))
    return workFor(trimText(name), quantity, { ...stock, callTypes: proposed.map(({ type }) => type) });
  const isOrdered = says(stock.text, ORDERED) && saidDirections(stock.text).length === 0;
  if (quantity && (isOrdered || isStillToCome(stock.text))) return notYetHere(trimText(name));
  // «Конусов насчитала 34»
  const [counted, ...others] = isOnlyCounted(stock.text) ? findAssets(goodsIn(stock), trimText(name)) : [];
  if (quantity && counted && others.length === 0 && !says(stock.text, ORDERS_CARD))
    return [{ ...action, type: EDIT, payload: { id: counted.id, quantity } }];
  const cards = existingCards(action, stock);
  if (cards.length === 0) return likeExisting(action, proposed, stock);
  if (proposed.some((other) => isMovement(other) && isMadeBy(other, action))) return [];
  const isReceived = spokenDirection(stock.text) === 'received';
  // «Напечатали 20 магнитов», «дала хлеб в долг на 1200»
  const hasCome =
    isReceived || isDebt(cards[0]) || (saidAmounts(stock.text).includes(Number(quantity)) && tellsOfDeed(stock.text));
  if (!quantity || !hasCome) {
    const reply = nameTakenReply(trimText(name), cards[0].section_id, stock.assets);
    return reply ? { ask: reply.say, hint: `такая позиция уже есть: ${cards[0].id} «${cards[0].name}»` } : [action];
  }
  const doubt = isReceived ? {} : { _to_confirm: true };
  // A model may have added up what was there and what has come.
  const quantity_change =
    spokenChange(saidAmounts(stock.text), Number(cards[0].quantity), Number(quantity)) ?? quantity;
  const movement = { event_type: 'received', quantity_change, asset_name: cards[0].name, ...doubt };
  return withCard({ ...action, type: MOVE, payload: movement }, [], stock);
}

const isOnlyCounted = (text: string): boolean => isCounted(text) && saidDirections(text).length === 0;

const CARD = '(?:заве(?:д|ст)|созда|добав|внес|позици|карточк|накладн|не было)';
const SPEAKS_OF_CARD = russian`\<${CARD}`;
const ORDERS_CARD = russian`\<(?:${CARD}|нов(?:ый|ая|ое|ые|ую|ых)\>)`;

/** «Привезли рабизин» and «тираж кита приехал» as new cards, while there are «Вакцина Рабизин» and «Кит Тимоша». */
function likeExisting(action: ProposedAction, proposed: readonly ProposedAction[], stock: KnownStock): Outcome {
  const { quantity, section_name, asset_kind } = action.payload;
  const name = trimText(action.payload.name);
  const assets = goodsIn(stock);
  const named = findAssets(assets, name);
  const isReceived = Boolean(quantity) && spokenDirection(stock.text) === 'received';
  const isMoved = proposed.some((other) => isMovement(other) && isMadeBy(other, action));
  if (named.length > 0 && isReceived && !isMoved) {
    const movement = { event_type: 'received', quantity_change: quantity, asset_name: name, _to_confirm: true };
    const payload = section_name ? { ...movement, target_location: section_name } : movement;
    return withCard({ ...action, type: MOVE, payload }, [], { ...stock, assets });
  }
  const isMoney = asset_kind === 'cash' || asset_kind === 'debt';
  if (isMoved || isMoney || says(stock.text, ORDERS_CARD)) return [action];
  const like = named.length > 0 ? named : sameNoun(name, stock);
  if (like.length === 0) return [action];
  const listed = like.map((card) => `${card.id} «${card.name}»`).join(', ');
  return [guessed(action, `уже есть ${listed}. Если речь об этом, запиши движение, ${MOVE}`)];
}

/** «Куртки мужские» are another kind than «Куртки детские». */
function sameNoun(name: string, stock: KnownStock): Asset[] {
  const heard = listenTo(name);
  const isOther = (card: Asset) =>
    name.split(' ').some((word) => (isKind(word) || /^\d/.test(word)) && listenTo(word)(card.name).length === 0);
  return goodsLike(name, false, stock).filter((card) => heard(card.name.split(' ')[0]).length > 0 && !isOther(card));
}

/** «Привезли 20 метров бархата» as a new card of 20 and a receipt of 20: they came once. */
export function withoutItsReceipt(action: ProposedAction, proposed: readonly ProposedAction[]): ProposedAction {
  const { quantity } = action.payload;
  const isReceived = proposed.some(
    (other) =>
      isMovement(other) &&
      isMadeBy(other, action) &&
      other.payload.event_type === 'received' &&
      other.payload.quantity_change === quantity,
  );
  return isReceived ? { ...action, payload: { ...action.payload, quantity: 0 } } : action;
}
