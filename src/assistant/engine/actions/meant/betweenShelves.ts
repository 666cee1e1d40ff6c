import { trimText } from '../../../../core/text/normalizeText.ts';
import { findSection, sectionNameById } from '../../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import { namesakesOf } from './cardMeant.ts';
import type { KnownStock } from './knownRecords.ts';

/** Goods that have a card on both shelves leave one and come to the other: a transfer by itself moves no balance. */
export function betweenShelves(
  movement: ActionPayload,
  { assets, sections }: Pick<KnownStock, 'assets' | 'sections'>,
): ActionPayload[] {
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

/** The shelf on which an item lies once all of it has been carried there. */
export function shelfOfAll(
  { event_type, asset_id, quantity_change, target_location }: ActionPayload,
  { assets, sections }: Pick<KnownStock, 'assets' | 'sections'>,
): string | null {
  const card = assets.find(({ id }) => id === asset_id);
  const shelf = findSection(sections, trimText(target_location));
  const isAll = event_type === 'transferred' && card && Number(quantity_change) === Number(card.quantity);
  return isAll && shelf && shelf.id !== card.section_id ? shelf.id : null;
}
