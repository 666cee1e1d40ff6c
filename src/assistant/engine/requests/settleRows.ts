import { groupBy } from '../../../core/records/groupBy.ts';
import { matchByName } from '../../../core/text/matchNames.ts';
import { normalizeNameKey } from '../../../core/text/normalizeText.ts';
import type { Asset, WarehouseSnapshot } from '../../../core/warehouse/warehouseTypes.ts';
import { type AssetSheetRow, refusalOf } from './assetSheet.ts';

export type KnownStock = Pick<WarehouseSnapshot, 'assets' | 'sections'>;

const SECTIONS_SHOWN = 20;
const KNOWN_ITEMS = 'уже есть в учёте. Если товар пришёл, скажите, например: «пришло 5 дрелей на склад».';

/** The rows that can become cards, and what to tell of the others. */
export function settleRows(
  rows: readonly AssetSheetRow[],
  stock: KnownStock,
): { rows: AssetSheetRow[]; refusal: string } {
  const lacksSection = ({ section }: AssetSheetRow) =>
    Boolean(section) && matchByName(stock.sections, section ?? '', ({ name }) => name).length === 0;
  const isKnown = knownItems(stock);
  const groups = groupBy(rows, (row) => (lacksSection(row) ? 'homeless' : isKnown(row) ? 'known' : 'fresh'));
  const { homeless = [], known = [], fresh = [] } = Object.fromEntries(groups);
  const knownNames = known.map(({ name }) => name);
  const sections = new Set(homeless.map(({ section }) => `«${section}»`));
  return {
    rows: fresh,
    refusal: missingSections([...sections]) + refusalOf(knownNames, KNOWN_ITEMS),
  };
}

/** All at once, or the user would send his list once for each. */
function missingSections(names: readonly string[]): string {
  if (names.length === 0) return '';
  return ` На складе нет разделов: ${names.slice(0, SECTIONS_SHOWN).join(', ')}. Создайте их и пришлите список ещё раз.`;
}

/** A list that is sent again makes no second card of an item: no order could tell the two apart. */
function knownItems({ assets, sections }: KnownStock): (row: AssetSheetRow) => boolean {
  const shelves = new Map(sections.map(({ id, name }) => [id, normalizeNameKey(name)]));
  const shelfNames = new Set(shelves.values());
  const cards = groupBy(
    assets.filter(({ status }) => status !== 'written_off'),
    ({ name }) => normalizeNameKey(name),
  );
  return ({ name, serial, section, maybeSection }) => {
    const shelf = normalizeNameKey(section ?? maybeSection);
    const isThere = ({ section_id }: Asset) => !shelfNames.has(shelf) || shelves.get(section_id ?? '') === shelf;
    // Two numbers are two tools, while an invoice's article stands beside goods that never had a number.
    const isSame = ({ serial_number }: Asset) => !serial || !serial_number || serial_number === serial;
    return (cards.get(normalizeNameKey(name)) ?? []).some((card) => isThere(card) && isSame(card));
  };
}
