import { stripTaskNoteVudo } from '../tasks/materials/taskNote.ts';
import { trimText } from '../text/normalizeText.ts';
import type { Asset, AssetSection } from './warehouseTypes.ts';

interface Route {
  source: string;
  target: string;
}

export interface RoutedEvent {
  event_type?: string | null;
  asset_id?: string | null;
  asset_name?: string | null;
  source_location?: string | null;
  target_location?: string | null;
  note?: string | null;
}

type ShelvedAsset = Pick<Asset, 'id' | 'name'> & { section_id?: string | null };
type NamedSection = Pick<AssetSection, 'id' | 'name'>;

/** The captions of a movement form's places; a write-off goes nowhere. */
export function routeFieldLabels(eventType: string): { source: string; target?: string } {
  if (eventType === 'received') return { source: 'От кого', target: 'Куда принять' };
  if (eventType === 'issued') return { source: 'Откуда', target: 'Кому / куда' };
  if (eventType === 'written_off') return { source: 'Откуда списать' };
  return { source: 'Откуда', target: 'Куда' };
}

/** What a movement still has to say, and the question for it. */
export interface RouteGap {
  question: string;
  missing: readonly ('source' | 'target' | 'reason')[];
}

export function findRouteGap(event: RoutedEvent): RouteGap | null {
  const name = `«${trimText(event.asset_name) || 'позицию'}»`;
  const source = trimText(event.source_location);
  const target = trimText(event.target_location);

  if (source && source.toLowerCase() === target.toLowerCase()) {
    return {
      question: `Откуда и куда переместить ${name}? Места должны отличаться.`,
      missing: ['source', 'target'],
    };
  }
  switch (event.event_type) {
    case 'transferred':
      return source && target
        ? null
        : { question: `Откуда переместить ${name} и куда?`, missing: ['source', 'target'] };
    case 'issued':
    case 'consumed':
      if (!source && !target) {
        return { question: `Откуда выдаём ${name} и куда/кому передаём?`, missing: ['source', 'target'] };
      }
      if (!source) return { question: `Откуда выдаём ${name}?`, missing: ['source'] };
      return target ? null : { question: `Куда или кому выдать ${name}?`, missing: ['target'] };
    case 'received':
      return target ? null : { question: `Куда принять ${name}?`, missing: ['target'] };
    case 'written_off':
      if (!source) return { question: `Откуда списать ${name}?`, missing: ['source'] };
      return stripTaskNoteVudo(event.note)
        ? null
        : { question: `Укажи причину списания ${name}.`, missing: ['reason'] };
    default:
      return null;
  }
}

/** What a movement still has to say about its places, as a question to the user; null when nothing is missing. */
export const checkEventRoute = (event: RoutedEvent): string | null => findRouteGap(event)?.question ?? null;

/** The shelf an item lies on; empty when it has none. */
export function assetSectionName(
  asset: { section_id?: string | null } | null | undefined,
  sections: readonly NamedSection[],
): string {
  return trimText(asset?.section_id && sections.find(({ id }) => id === asset.section_id)?.name);
}

/** Goods come to the shelf or leave from it, unless the movement names other places. */
export function resolveEventRoute(
  eventType: string | null | undefined,
  shelf: string,
  from: string | null | undefined,
  to: string | null | undefined,
): Route {
  const [place, source, target] = [trimText(shelf), trimText(from), trimText(to)];
  if (!place) return { source, target };
  if (eventType === 'received') return { source: source === place ? '' : source, target: target || place };
  return { source: source || place, target };
}

/** Completes a movement's places from the shelf that its item lies on. */
export function fillRouteFromSection<Event extends RoutedEvent>(
  event: Event,
  assets: readonly ShelvedAsset[],
  sections: readonly NamedSection[],
): Event {
  const shelf = assetSectionName(findMovedAsset(event, assets), sections);
  const route = resolveEventRoute(event.event_type, shelf, event.source_location, event.target_location);
  const isComplete =
    route.source === trimText(event.source_location) && route.target === trimText(event.target_location);
  return isComplete ? event : { ...event, source_location: route.source, target_location: route.target };
}

function findMovedAsset(event: RoutedEvent, assets: readonly ShelvedAsset[]): ShelvedAsset | undefined {
  const id = trimText(event.asset_id);
  const name = trimText(event.asset_name).toLowerCase();
  const known = id ? assets.find((asset) => asset.id === id) : undefined;
  // Of two cards of one name nobody knows which has been moved.
  const [called, ...others] = name ? assets.filter((asset) => asset.name.trim().toLowerCase() === name) : [];
  return known ?? (others.length === 0 ? called : undefined);
}
