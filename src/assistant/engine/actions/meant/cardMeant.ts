import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { itemStems } from '../../../../core/text/matchNames.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { findAssets, findSection, sectionNameById } from '../../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { isReply } from '../../parser/intentTypes.ts';
import { chooseCard } from '../../parser/whichItem.ts';
import { existingCards, isMadeBy, isMovement, isNew } from './cardCalls.ts';
import { guessed, type Outcome } from './doubt.ts';
import { listenTo, saysAll } from './heard.ts';
import { bestSaid, kindsCounted } from './kindsNamed.ts';
import type { KnownStock } from './knownRecords.ts';
import { kinOf, ofSize, otherKindHint, otherKindSaid } from './otherKind.ts';
import { unknownGoods } from './unknownGoods.ts';
import { kindsAsWell } from './whichKind.ts';

export function withCard(action: ProposedAction, created: readonly ProposedAction[], stock: KnownStock): Outcome {
  const { payload } = action;
  const { assets, sections } = stock;
  const maker = created.find((creation) => isMadeBy(action, creation));
  const name = trimText(maker?.payload.name ?? payload.asset_name);
  if (payload.asset_id) return withoutDoubt(action, payload.asset_id, stock);
  const existing = maker ? existingCards(maker, stock) : findAssets(assets, name);
  if (maker && existing.length === 0) {
    const shelf = trimText(maker.payload.section_name) || sectionNameById(sections, trimText(maker.payload.section_id));
    const target = payload.event_type === 'received' && !trimText(payload.target_location) ? shelf : undefined;
    return [{ ...action, payload: { ...payload, asset_name: name, ...(target && { target_location: target }) } }];
  }
  if (existing.length === 0) return unknownGoods(action, name, stock);
  const kinds = kindsCounted(existing, stock.text);
  if (kinds.length > 1) {
    const hint = `это ${kinds.map(({ card }) => `${card.id} «${card.name}»`).join(' и ')}: запиши каждую отдельно`;
    const { asset_ref: _, ...shared } = payload;
    return kinds.map(({ card, quantity_change }) =>
      guessed({ ...action, payload: { ...shared, asset_id: card.id, asset_name: card.name, quantity_change } }, hint),
    );
  }

  const place = payload.event_type === 'received' ? payload.target_location : payload.source_location;
  const shelf = findSection(sections, trimText(place));
  const there = shelf ? existing.filter(({ section_id }) => section_id === shelf.id) : [];
  const inFull = existing.filter((item) => saysAll(stock.text, item.name));
  const meant = inFull.length > 0 ? inFull : existing;
  // Which of several shelves is meant shows below.
  const isOneName = meant.every((item) => itemStems(item) === itemStems(meant[0]));
  const one =
    there.length === 1
      ? there[0]
      : isOneName
        ? meant[0]
        : (bestSaid(meant, payload, stock.text) ?? bestSaid(meant, payload, `${stock.earlier} ${stock.text}`));
  const card = one || chooseCard(existing, { ...stock, workspaceId: '', events: [] });
  if (isReply(card)) return { ask: card.say };
  const { asset_ref: _, ...movement } = payload;
  return withoutDoubt(
    { ...action, payload: { ...movement, asset_id: card.id, asset_name: card.name } },
    card.id,
    stock,
  );
}

/** Of several cards of one name a model takes any: the one is meant whose shelf was said. */
export function withoutDoubt(action: ProposedAction, id: unknown, stock: KnownStock): Outcome {
  const card = stock.assets.find((asset) => asset.id === id);
  const others = card && !isNew(action) ? namesakesOf(card, stock.assets) : [];
  const sized = card && isMovement(action) ? ofSize(card, action.payload.quantity_change, stock) : undefined;
  if (card && sized === card) return [action];
  const otherKind = card && isMovement(action) ? (sized ? stock.text : otherKindSaid(card, stock.text)) : null;
  if (card && otherKind) {
    const payload = sized ? { ...action.payload, asset_id: sized.id, asset_name: sized.name } : action.payload;
    return [guessed({ ...action, payload }, otherKindHint(card, otherKind, sized ? [sized] : kinOf(card, stock)))];
  }
  if (card && isMovement(action) && !isMoneyAccount(card)) {
    const { alike, isTold, meant } = kindsAsWell(card, action.payload.quantity_change, stock);
    if (meant) {
      const payload = { ...action.payload, asset_id: meant.id, asset_name: meant.name };
      return [guessed({ ...action, payload }, `это «${card.name}», а человек говорит о ${meant.id} «${meant.name}»`)];
    }
    if (alike.length > 0 && isTold) return [{ ...action, payload: { ...action.payload, _to_confirm: true } }];
    const kind = chooseCard([card, ...alike], { ...stock, workspaceId: '', events: [] });
    if (isReply(kind)) return { ask: kind.say };
  }
  if (!card || others.length === 0) return [action];
  const heard = listenTo(`${stock.text} ${stock.earlier}`);
  const isSaid = ({ section_id }: Asset) => heard(sectionNameById(stock.sections, section_id) ?? '').length > 0;
  // «Подними в зал» names where the goods go, and not where they lie.
  const { event_type, target_location } = action.payload;
  const target = event_type === 'transferred' ? findSection(stock.sections, trimText(target_location))?.id : undefined;
  const cards = [card, ...others].filter(({ section_id }) => !target || section_id !== target);
  const named = cards.filter(isSaid);
  if (named.includes(card) || (cards.length === 1 && cards[0] === card)) return [action];
  const chosen = named.length === 1 ? named[0] : chooseCard(cards, { ...stock, workspaceId: '', events: [] });
  if (isReply(chosen)) return { ask: chosen.say };
  const field = ['asset_id', 'entity_id'].find((one) => action.payload[one]) ?? 'id';
  return [{ ...action, payload: { ...action.payload, [field]: chosen.id } }];
}

/** Cards of the same goods on other shelves. */
export const namesakesOf = (card: Asset, assets: readonly Asset[]): Asset[] =>
  assets.filter((other) => other !== card && other.status !== 'written_off' && itemStems(other) === itemStems(card));
