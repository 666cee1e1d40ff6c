import { itemStems } from '../../../core/text/matchNames.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { findSection, sectionNameById } from '../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload } from '../orchestrator/requestTypes.ts';
import type { Places } from './movementRoute.ts';

/**
 * Goods that have a card on both shelves leave one and come to the other, where `_arrives_on` is their card: a transfer by
 * itself moves no balance.
 */
export function betweenShelves(movement: ActionPayload, { assets, sections }: Places): ActionPayload {
  const { event_type, asset_id } = movement;
  const named = assets.find(({ id }) => id === asset_id);
  if (event_type !== 'transferred' || !named) return movement;
  const cards = [named, ...namesakesOf(named, assets)];
  const cardOn = (place: unknown): Asset | undefined => {
    const shelf = findSection(sections, trimText(place));
    return shelf ? cards.find(({ section_id }) => section_id === shelf.id) : undefined;
  };
  const from = trimText(movement.source_location) ? cardOn(movement.source_location) : named;
  const to = cardOn(movement.target_location);
  if (!from || !to || from === to) return movement;
  return {
    ...movement,
    asset_id: from.id,
    asset_name: from.name,
    source_location: sectionNameById(sections, from.section_id),
    target_location: sectionNameById(sections, to.section_id),
    _arrives_on: to.id,
  };
}

/** The two movements that such a transfer is written as. */
export const halvesOf = ({ _arrives_on, ...movement }: ActionPayload): [ActionPayload, ActionPayload] => [
  { ...movement, event_type: 'issued' },
  { ...movement, event_type: 'received', asset_id: _arrives_on },
];

/** Cards of the same goods on other shelves. */
const namesakesOf = (card: Asset, assets: readonly Asset[]): Asset[] =>
  assets.filter((other) => other !== card && other.status !== 'written_off' && itemStems(other) === itemStems(card));
