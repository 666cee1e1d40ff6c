import type { AssetSection } from '../../../../core/warehouse/warehouseTypes.ts';
import { namedInFull } from '../../../../reports/namedInFull.ts';

/**
 * An order in which the name of each shelf holds together as «коробки_с_фурнитурой»: its words say one place, and mean
 * nothing else.
 */
export function joinShelfNames(order: string, sections: readonly AssetSection[]): string {
  const places = new Map(namedInFull(order, sections).places.map((place) => [place.from, place]));
  return [...places.values()]
    .toSorted((one, other) => other.from - one.from)
    .reduce((text, { from, to }) => {
      const name = text.slice(from, to).replace(/\s+/g, '_');
      return `${text.slice(0, from).replace(/[«"“]$/, '')}«${name}»${text.slice(to).replace(/^[»"”]/, '')}`;
    }, order);
}

/** The words as they were said. */
export const separateShelfNames = (words: string): string =>
  words.replace(/«([^«»\s]+_[^«»\s]+)»/g, (_, name: string) => name.replaceAll('_', ' '));
