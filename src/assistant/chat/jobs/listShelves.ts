import { groupBy } from '../../../core/records/groupBy.ts';
import { normalizeNameKey, trimText } from '../../../core/text/normalizeText.ts';
import { russian } from '../../../core/text/russianPattern.ts';
import { findSection } from '../../../core/warehouse/findAssets.ts';
import type { AssetSection } from '../../../core/warehouse/warehouseTypes.ts';
import { shelfAsPlace } from '../../../reports/shelfAsPlace.ts';
import { named, quotedName } from '../../engine/parser/namePattern.ts';
import type { JobChunk } from './jobStore.ts';

/** Of a shelf that isn't there yet, only quotes or the end of the order tell where its name ends. */
const NEW_SHELF = russian`\<(?:в|на) (?:новый |новую )?(?:раздел|полку) (?:${quotedName('shelf')}|(?<shelf>[^\s«»"]{2,80}?)[.!]?$)`;

/** The lines with the shelf that the order names, «добавь эти товары в раздел Цветы», where the list itself names none. */
export function ontoSaidShelf(lines: JobChunk[], order: string, shelves: readonly AssetSection[]): JobChunk[] {
  const section_name = shelfAsPlace(order, shelves)?.name ?? named(order.match(NEW_SHELF), 'shelf');
  return section_name ? lines.map((line) => ({ ...line, payload: { section_name, ...line.payload } })) : lines;
}

/** The shelves that the lines name and that have to be made first. */
export function missingShelves(lines: readonly JobChunk[], shelves: readonly AssetSection[]): string[] {
  const names = lines.map(({ payload }) => trimText(payload.section_name)).filter(Boolean);
  const missing = groupBy(
    names.filter((name) => !findSection(shelves, name)),
    normalizeNameKey,
  );
  return [...missing.values()].map(([name]) => name);
}
