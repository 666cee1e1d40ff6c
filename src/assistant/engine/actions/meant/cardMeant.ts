/*
 * Puts a call on the card that the person's words mean. `withCard` finds candidates for a movement
 * that has only a name, picks one and hands it to `withoutDoubt`, which also takes calls that came
 * with an id. There the kind is checked before the shelf, and the shelf is looked at only if the
 * kind check returns null. Each step may keep the call, move it to another card, mark it as a
 * guess with a hint, or answer with a question.
 */
import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { itemStems } from '../../../../core/text/matchNames.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { findAssets, findSection, sectionNameById } from '../../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { isMeasured, isMeasuredUnit, unitOfAmount, unitOfWord } from '../../parser/stock/units.ts';
import { cardChosen, existingCards, isMadeBy, isMovement } from './cardCalls.ts';
import { guessed, type Outcome } from './doubt.ts';
import { listenExactly, listenTo, saysAll } from './heard.ts';
import { bestSaid, kindsCounted } from './kindsNamed.ts';
import type { KnownStock } from './knownRecords.ts';
import { kinOf, ofSize, otherKindHint, otherKindSaid } from './otherKind.ts';
import { goodsIn, unknownGoods } from './unknownGoods.ts';
import { kindsAsWell } from './whichKind.ts';

/** A movement that only names its item, on the card that the words mean. */
export function withCard(action: ProposedAction, created: readonly ProposedAction[], stock: KnownStock): Outcome {
  const { asset_ref: _, ...payload } = action.payload;
  if (payload.asset_id) return withoutDoubt(action, payload.asset_id, stock);
  // The item may be created by another call of the same answer; then cards are sought by that
  // creation's name and shelf, since it may already be in stock.
  const maker = created.find((creation) => isMadeBy(action, creation));
  const name = trimText(maker?.payload.name ?? payload.asset_name);
  const existing = maker ? existingCards(maker, stock) : findAssets(stock.assets, name);
  if (existing.length === 0) return maker ? [onNewCard(action, maker, stock)] : unknownGoods(action, name, stock);
  const movement = { ...action, payload };
  const kinds = kindsCounted(existing, stock.text);
  // Several kinds counted in one message become one guessed movement for each, with its own
  // quantity in place of the model's.
  if (kinds.length > 1) {
    const hint = `это ${kinds.map(({ card }) => `${card.id} «${card.name}»`).join(' и ')}: запиши каждую отдельно`;
    return kinds.map(({ card, quantity_change }) =>
      guessed(onCard({ ...action, payload: { ...payload, quantity_change } }, card), hint),
    );
  }
  const card = cardSaid(existing, payload, stock) ?? cardChosen(existing, stock);
  // Even a card picked here goes through the checks of kind and shelf.
  return 'ask' in card ? card : withoutDoubt(onCard(movement, card), card.id, stock);
}

/**
 * Movements point to their card by `asset_id` and carry its name; other calls have just `id`.
 */
const onCard = (action: ProposedAction, { id, name }: Asset): ProposedAction => ({
  ...action,
  payload: { ...action.payload, ...(isMovement(action) ? { asset_id: id, asset_name: name } : { id }) },
});

/** What has come lies where its new card says. */
function onNewCard(
  action: ProposedAction,
  { payload: made }: ProposedAction,
  { sections }: KnownStock,
): ProposedAction {
  const { asset_ref: _, ...payload } = action.payload;
  // The old reference is dropped above, and the creation's own one takes its place, if it has any;
  // the creation's name goes along in either case, so that the two can still be matched by name.
  const { event_type, target_location } = payload;
  // Some models call a new item by its name, and give it no reference.
  const link = made.client_ref ? { asset_ref: made.client_ref } : {};
  const shelf = trimText(made.section_name) || sectionNameById(sections, trimText(made.section_id));
  // Only a receipt that names no place of its own takes the shelf of the new card.
  const isPlaced = event_type === 'received' && !trimText(target_location) && shelf;
  const places = isPlaced ? { target_location: shelf } : {};
  return { ...action, payload: { ...payload, ...link, asset_name: trimText(made.name), ...places } };
}

/** The card on the shelf that the movement names, or the one of the kind that the words tell. */
function cardSaid(cards: readonly Asset[], payload: ActionPayload, stock: KnownStock): Asset | undefined {
  const { text, earlier, sections } = stock;
  // Goods that come are looked for where they arrive, and all others where they leave from.
  const place = payload.event_type === 'received' ? payload.target_location : payload.source_location;
  const shelf = findSection(sections, trimText(place));
  const there = shelf ? cards.filter(({ section_id }) => section_id === shelf.id) : [];
  // Two cards on that shelf, or none, settle nothing, and the words have to decide.
  if (there.length === 1) return there[0];
  // Cards whose whole name was said go before those that are only partly named.
  const inFull = cards.filter((item) => saysAll(text, item.name));
  const meant = inFull.length > 0 ? inFull : cards;
  // Which of several shelves is meant, `withoutDoubt` finds out.
  if (meant.every((item) => itemStems(item) === itemStems(meant[0]))) return meant[0];
  // The present message is asked first, and earlier words join in only if it doesn't decide. If
  // they don't either, `withCard` goes on to `cardChosen`.
  return bestSaid(meant, payload, text) ?? bestSaid(meant, payload, `${earlier} ${text}`);
}

/** A model takes any of several kinds, and of several cards of one name: the one is meant whose kind and shelf were said. */
export function withoutDoubt(action: ProposedAction, id: unknown, stock: KnownStock): Outcome {
  const card = stock.assets.find((asset) => asset.id === id);
  if (!card) return [action];
  // A call that has both numbers is judged by `quantity`; one with neither skips the check of the
  // kind and goes straight to the shelf.
  const { quantity_change, quantity = quantity_change } = action.payload;
  return (
    (quantity === undefined ? null : ofKindSaid(action, card, quantity, stock)) ?? onShelfSaid(action, card, stock)
  );
}

/** «Большой раствор» and «мужские куртки» where a model has taken another kind; null where nothing speaks against this one. */
function ofKindSaid(action: ProposedAction, card: Asset, counted: unknown, stock: KnownStock): Outcome | null {
  const sized = ofSize(card, counted, stock);
  // A size that fits this very card ends the check, and the shelf isn't looked at either.
  if (sized === card) return [action];
  if (sized) return [guessed(onCard(action, sized), otherKindHint(card, stock.text, [sized]))];
  const otherKind = otherKindSaid(card, stock.text);
  // Another kind was said, but not which card it is: the call keeps its card and goes back as a
  // guess, with the kin listed in the hint.
  if (otherKind) return [guessed(action, otherKindHint(card, otherKind, kinOf(card, stock)))];
  if (isMoneyAccount(card)) return null;
  // The unit is looked at only if `kindsAsWell` leaves `meant` undefined.
  const { alike, isTold, meant = keptInUnitSaid(card, counted, stock) } = kindsAsWell(card, counted, stock);
  if (meant)
    return [guessed(onCard(action, meant), `это «${card.name}», а человек говорит о ${meant.id} «${meant.name}»`)];
  // Similar kinds exist, but the words told this one: the card stays, and the person is asked to
  // confirm.
  if (alike.length > 0 && isTold) return [{ ...action, payload: { ...action.payload, _to_confirm: true } }];
  const kind = cardChosen([card, ...alike], stock);
  // A question stops here, while null lets the shelf be checked.
  return 'ask' in kind ? kind : null;
}

/** «5 литров бензина для триммера» is no trimmer. */
function keptInUnitSaid(card: Asset, moved: unknown, stock: KnownStock): Asset | undefined {
  const unit = unitOfAmount(numeralsToDigits(stock.text), Number(moved));
  // With 5 moved and «5 литров» said, a trimmer counted in pieces can't be what was measured. A
  // card that is itself kept in a measured unit is left alone, and one without a unit counts as
  // pieces.
  if (unit === null || !isMeasured(unit) || isMeasuredUnit(card.unit ?? 'шт')) return undefined;
  const heard = listenExactly(stock.text);
  const kept = goodsIn(stock).filter((item) => unitOfWord(item.unit ?? '') === unit && heard(item.name).length > 0);
  // Two goods in that unit, both named, would be a toss-up, so neither is taken.
  return kept.length === 1 ? kept[0] : undefined;
}

function onShelfSaid(action: ProposedAction, card: Asset, stock: KnownStock): Outcome {
  const others = namesakesOf(card, stock.assets);
  if (others.length === 0) return [action];
  const heard = listenTo(`${stock.text} ${stock.earlier}`);
  const isSaid = ({ section_id }: Asset) => heard(sectionNameById(stock.sections, section_id) ?? '').length > 0;
  // «Подними в зал» names where the goods go, and not where they lie.
  const { event_type, target_location } = action.payload;
  const target = event_type === 'transferred' ? findSection(stock.sections, trimText(target_location))?.id : undefined;
  // A card on the shelf where the goods are going can't be their source. If the model took the
  // card in the hall for «подними в зал», it drops out here, and the one in the cellar remains.
  const cards = [card, ...others].filter(({ section_id }) => !target || section_id !== target);
  const named = cards.filter(isSaid);
  // The model's card stays if its shelf was said, even along with others, or if it is the only one
  // left.
  if (named.includes(card) || (cards.length === 1 && cards[0] === card)) return [action];
  // One shelf said decides; with none or several, the choice is among all the remaining cards.
  const chosen = named.length === 1 ? named[0] : cardChosen(cards, stock);
  if ('ask' in chosen) return chosen;
  // The new id goes back into the field that held the old one, because calls differ in where they
  // keep it.
  const field = ['asset_id', 'entity_id'].find((one) => action.payload[one]) ?? 'id';
  return [{ ...action, payload: { ...action.payload, [field]: chosen.id } }];
}

/** Cards of the same goods on other shelves. */
export const namesakesOf = (card: Asset, assets: readonly Asset[]): Asset[] =>
  assets.filter((other) => other !== card && other.status !== 'written_off' && itemStems(other) === itemStems(card));
