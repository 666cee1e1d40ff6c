import { groupBy } from '../../../core/records/groupBy.ts';
import { itemStems, nameStems } from '../../../core/text/matchNames.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { findSection } from '../../../core/warehouse/findAssets.ts';
import { isStockItem } from '../../../core/warehouse/stockItems.ts';
import type { WarehouseSnapshot } from '../../../core/warehouse/warehouseTypes.ts';
import type { JobChunk } from './jobStore.ts';

/**
 * The lines of a list without those whose goods have a card already, and the names of these. Whether their numbers are a
 * delivery or a count, the list does not say; a second card would double the stock.
 */
export function leaveOutKnown(
  lines: readonly JobChunk[],
  { assets, sections }: Pick<WarehouseSnapshot, 'assets' | 'sections'>,
): { chunks: JobChunk[]; known: string[] } {
  const cards = groupBy(
    assets.filter((asset) => isStockItem(asset) && asset.status !== 'written_off'),
    itemStems,
  );
  const isKnown = ({ payload }: JobChunk): boolean => {
    const shelf = trimText(payload.section_name);
    const serial = trimText(payload.serial_number);
    const section = findSection(sections, shelf);
    const namesakes = cards.get(nameStems(trimText(payload.name))) ?? [];
    return namesakes.some(
      ({ section_id, serial_number }) =>
        (!shelf || section_id === section?.id) && (!serial || trimText(serial_number) === serial),
    );
  };
  const [known, chunks] = [lines.filter(isKnown), lines.filter((line) => !isKnown(line))];
  return { chunks, known: known.map(({ payload }) => trimText(payload.name)) };
}
