/*
 * Builds the text of a day's report from its events and the current assets. Events are sorted by
 * type into two blocks, and the assets they touched follow with their present quantities. An event
 * of another type gets no movement line, yet its asset still shows up in that last block.
 */
import { formatNumber } from '../core/i18n/formats.ts';
import { roundQuantity } from '../core/text/formatQuantity.ts';
import { capitalize } from '../core/text/normalizeText.ts';
import { countedUnit } from '../core/text/unitWords.ts';
import { absQuantity } from '../core/warehouse/stockVocabulary.ts';
import { forPeriod } from './period/periodLabels.ts';
import { unitOf } from './quantities.ts';
import { AssetIndex, nameKey, type ReportAsset, type ReportEvent } from './warehouseRows.ts';

const TAKEN = ['issued', 'consumed', 'transferred'];
const BROUGHT_OR_WRITTEN_OFF = ['received', 'incoming', 'check_in', 'returned', 'written_off'];

/** What happened in the warehouse, as a chat message. */
export function buildDailyOperationsReport(day: string, events: ReportEvent[], assets: ReportAsset[] = []): string {
  if (events.length === 0) {
    return `${capitalize(forPeriod(yearMarked(day)))} складских операций (выдач и поступлений) не зафиксировано.`;
  }
  const lines = [`📊 Оперативный отчёт ${forPeriod(day)}:`];
  const index = new AssetIndex(assets, []);
  // The sign is dropped because the block's title tells the direction.
  const movementLine = (event: ReportEvent) =>
    quantityLine(index.nameOf(event), absQuantity(event.quantity_change), index.unitOf(event)) + route(event);
  // An empty block leaves out its title too; the empty string sets a blank line before it.
  const addBlock = (title: string, block: string[]) => {
    if (block.length > 0) lines.push('', title, ...block);
  };
  addBlock('📤 Выдано и перемещено:', events.filter((event) => TAKEN.includes(event.event_type)).map(movementLine));
  addBlock(
    '📥 Поступления / Списания:',
    events
      .filter((event) => BROUGHT_OR_WRITTEN_OFF.includes(event.event_type))
      .map((event) => movementLine(event) + (event.event_type === 'written_off' ? ' · списание' : '')),
  );
  addBlock('📦 Актуальный срез по затронутым позициям:', touchedAssets(events, assets).map(assetLine));
  return lines.join('\n');
}

/**
 * «5 марта 2026» becomes «5 марта 2026 г.»; a text without a four-digit year, or with «г.» at its
 * end, stays as it is.
 */
function yearMarked(day: string): string {
  const text = day.trim() || 'этот день';
  return /\d{4}/.test(text) && !/ г\.?$/.test(text) ? `${text} г.` : text;
}

function touchedAssets(events: ReportEvent[], assets: ReportAsset[]): ReportAsset[] {
  const ids = new Set(events.map(({ asset_id }) => asset_id));
  // Events without an asset id can be matched by name alone. Empty names are filtered out below,
  // or they would match assets without a name.
  const ofDeleted = events.filter(({ asset_id }) => !asset_id);
  const names = new Set(ofDeleted.map(({ asset_name }) => nameKey(asset_name)).filter(Boolean));
  return assets.filter((asset) => ids.has(asset.id) || names.has(nameKey(asset.name)));
}

const assetLine = (asset: ReportAsset): string => quantityLine(asset.name, asset.quantity, unitOf(asset));

/**
 * Prints at most three decimals, so 2.34567 is shown as 2,346; the unit's form is chosen from the
 * unrounded quantity.
 */
function quantityLine(name: string, quantity: number, unit: string): string {
  const number = formatNumber(roundQuantity(quantity, 3), { maximumFractionDigits: 3 }, 'ru-RU');
  return `• ${name || 'Позиция'} — ${number} ${unit === 'шт' ? 'шт.' : countedUnit(quantity, unit)}`;
}

/**
 * Both places give «(A → B)», a source alone «(A)», a target alone «(→ B)», and neither gives
 * nothing.
 */
function route({ source_location: source, target_location: target }: ReportEvent): string {
  if (source && target) return ` (${source} → ${target})`;
  if (source) return ` (${source})`;
  return target ? ` (→ ${target})` : '';
}
