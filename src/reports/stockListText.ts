/*
 * Turns stock into plain chat text: items are filtered, grouped under a name, and printed as a
 * heading with bullets, one blank line between groups. The group name decides both where an item
 * lands and in which order the blocks come. The line of totals is made apart from that list, from
 * the items it is given.
 */
import { isMoneyAccount } from '../core/money/ledger.ts';
import { groupBy } from '../core/records/groupBy.ts';
import { inSortOrder } from '../core/records/inSortOrder.ts';
import { ASSET_TYPE_LABELS } from '../core/warehouse/stockVocabulary.ts';
import { type CountedItem, listUnitTotals, quantityOf, totalsByUnit, withPackagesApart } from './quantities.ts';
import type { ReportAsset, ReportSection } from './warehouseRows.ts';

export const EMPTY_STOCK = 'На складе пока пусто.';

const TYPE_LABELS = new Map(Object.entries(ASSET_TYPE_LABELS));
const STATUS_MARKS: Record<string, string> = { maintenance: ' (на обслуживании)', in_use: ' (используется)' };

/** The stock as a chat message. */
export function stockListText(assets: ReportAsset[], sections: ReportSection[]): string {
  // A zero quantity hides an item unless its status has a mark: a drill with 0 in maintenance
  // stays. Written-off items go at any quantity.
  const listed = assets.filter(
    (asset) =>
      asset.status !== 'written_off' && (Number(asset.quantity) !== 0 || Object.hasOwn(STATUS_MARKS, asset.status)),
  );
  const groups = groupBy(listed, (asset) => groupName(asset, sections));
  const order = ['Финансы', ...inSortOrder(sections).map(({ name }) => name)];
  // The Set keeps the first place of each name: money, then sections in their order, then the
  // groups that only a category named. Sections of one name share a block.
  const names = [...new Set([...order.filter((name) => groups.has(name)), ...groups.keys()])];
  const texts = names.map((name) => [`${name}:`, ...largestFirst(groups.get(name) ?? []).map(itemLine)].join('\n'));
  return texts.join('\n\n') || EMPTY_STOCK;
}

function groupName(asset: ReportAsset, sections: ReportSection[]): string {
  if (isMoneyAccount(asset)) return 'Финансы';
  const section = sections.find(({ id }) => id === asset.section_id);
  const category = asset.category?.trim() || 'Без раздела';
  return section?.name ?? TYPE_LABELS.get(category) ?? category;
}

const largestFirst = (assets: ReportAsset[]): ReportAsset[] =>
  [...assets].sort((a, b) => b.quantity - a.quantity || a.name.localeCompare(b.name, 'ru'));

const itemLine = (asset: ReportAsset): string =>
  `• ${asset.name} — ${quantityOf(asset)}${STATUS_MARKS[asset.status] ?? ''}`;

/**
 * Quantities per unit in one line, the units as they are written in the records. Packages of different items are told
 * apart: «Чай чёрный 40 пачек».
 */
export function formatStockTotals(items: readonly CountedItem[]): string {
  const { summed, apart } = withPackagesApart(items);
  // Behind names a number alone would not tell of what it is.
  const isOneMore = apart.length > 0 && summed.length === 1;
  // With a single item left to sum, all are named: 40 packs of tea and 5 bolts give two named
  // amounts, not a bare 5 behind the tea.
  const each = (isOneMore ? items : apart).map((item) => `${item.name} ${quantityOf(item)}`);
  return [...each, isOneMore ? '' : listUnitTotals(totalsByUnit(summed))].filter(Boolean).join(', ');
}
