import { itemStems } from '../../../../core/text/matchNames.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { findSection, sectionNameById } from '../../../../core/warehouse/findAssets.ts';
import type { Asset, AssetSection } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';

interface Shelves {
  assets: readonly Asset[];
  sections: readonly AssetSection[];
}

/** Goods that have a card on both shelves leave one and come to the other: a transfer by itself moves no balance. */
export function betweenShelves(movement: ActionPayload, { assets, sections }: Shelves): ActionPayload[] {
  const { event_type, asset_id, quantity_change, note } = movement;
  const named = assets.find(({ id }) => id === asset_id);
  if (event_type !== 'transferred' || !named) return [movement];
  const cards = [named, ...namesakesOf(named, assets)];
  const cardOn = (place: unknown): Asset | undefined => {
    const shelf = findSection(sections, trimText(place));
    return shelf ? cards.find(({ section_id }) => section_id === shelf.id) : undefined;
  };
  const from = trimText(movement.source_location) ? cardOn(movement.source_location) : named;
  const to = cardOn(movement.target_location);
  if (!from || !to || from === to) return [movement];
  const places = {
    source_location: sectionNameById(sections, from.section_id),
    target_location: sectionNameById(sections, to.section_id),
  };
  const side = (type: string, card: Asset): ActionPayload => ({
    event_type: type,
    quantity_change,
    asset_id: card.id,
    ...places,
    ...(note !== undefined && { note }),
  });
  // What isn't there can't arrive: the issue alone will be refused.
  const isThere = Number(from.quantity) >= Number(quantity_change);
  return isThere ? [side('issued', from), { ...side('received', to), _completes_last: true }] : [side('issued', from)];
}

/** Cards of the same goods on other shelves. */
const namesakesOf = (card: Asset, assets: readonly Asset[]): Asset[] =>
  assets.filter((other) => other !== card && other.status !== 'written_off' && itemStems(other) === itemStems(card));
