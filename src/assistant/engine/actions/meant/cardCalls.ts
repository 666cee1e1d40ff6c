/*
 * Ties calls that create a card to the movements that refer to it and to the cards already in
 * stock. Names are compared by their stems, so different endings of one word still match. A set of
 * candidate cards is then narrowed to one card or turned into a question.
 */
import { itemStems, nameStems } from '../../../../core/text/matchNames.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { findSection } from '../../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { isReply } from '../../parser/intentTypes.ts';
import { chooseCard } from '../../parser/whichItem.ts';
import type { Doubt } from './doubt.ts';
import type { KnownStock } from './knownRecords.ts';
import { MOVE } from './spokenMovement.ts';

export const CREATE = 'CREATE_ASSET_DRAFT';
export const EDIT = 'UPDATE_ASSET_DRAFT';
export const isNew = ({ type }: ProposedAction): boolean => type === CREATE;
export const isMovement = ({ type }: ProposedAction): boolean => type === MOVE;

const linkOf = ({ client_ref, name }: ActionPayload): string => trimText(client_ref) || trimText(name);
/**
 * A movement that has an id already points to a card, so it belongs to no creation. An empty
 * reference or name is skipped and matches nothing.
 */
export const isMadeBy = ({ payload: movement }: ProposedAction, { payload }: ProposedAction): boolean =>
  !movement.asset_id &&
  [movement.asset_ref, movement.asset_name].some(
    (link) => trimText(link) && [linkOf(payload), trimText(payload.name)].some((name) => isSameName(name, link)),
  );

/** «Саженец туи» and «Саженцы туи» */
const isSameName = (one: string, other: unknown): boolean => nameStems(one) === nameStems(trimText(other));

export function existingCards({ payload }: ProposedAction, { assets, sections }: KnownStock): Asset[] {
  const stems = nameStems(trimText(payload.name));
  const shelf = trimText(payload.section_id) || findSection(sections, trimText(payload.section_name))?.id;
  // The shelf rules a card out only when both sides have one: a creation without a known shelf, or
  // a card without a section, matches on the name alone.
  return assets.filter(
    (card) =>
      card.status !== 'written_off' &&
      itemStems(card) === stems &&
      (!shelf || !card.section_id || card.section_id === shelf),
  );
}

/** The only card, or the question which of them is meant. */
export function cardChosen(cards: readonly Asset[], stock: KnownStock): Asset | Doubt {
  const card = chooseCard(cards, { ...stock, workspaceId: '', events: [] });
  // Callers tell the two results apart by the `ask` key.
  return isReply(card) ? { ask: card.say } : card;
}
