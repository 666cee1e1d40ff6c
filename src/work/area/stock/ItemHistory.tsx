/*
 * Merges two sources into one timeline: the logged changes of an item and its movements. Both are
 * read together, the movements are recast in the shape of log entries, and the whole is sorted by
 * time. The loader reads again on changes to the item's log entries or to its own row.
 */
import type { ActivityLogEntry } from '../../../core/activity/describeActivity.ts';
import { supabase } from '../../../core/backend/client.ts';
import { formatDate, MOSCOW_MOMENT } from '../../../core/i18n/formats.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import { formatQuantity } from '../../../core/text/formatQuantity.ts';
import { eventTypeLabel, normalizeUnit, stockChange } from '../../../core/warehouse/stockVocabulary.ts';
import type { Asset, InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import { ActivityTimeline } from '../../../ui/cards/ActivityTimeline.tsx';
import { CollapsibleSection } from '../../../ui/layout/CollapsibleSection.tsx';
import { ListState } from '../../../ui/layout/ListState.tsx';
import { loadMovementAuthors } from './movementAuthors.ts';

/**
 * Applies to each source by itself, so the merged timeline can hold up to 100 entries.
 */
const ENTRIES_MAX = 50;

/** What was changed in an item and how it has moved, the newest first. */
export function ItemHistory({ item: { id, unit, created_at, updated_at } }: { item: Asset }) {
  const history = useLoader({
    key: `asset-card-${id}`,
    read: () => readHistory({ id, unit }),
    tables: [
      { table: 'activity_log', filter: `entity_id=eq.${id}` },
      { table: 'assets', filter: `id=eq.${id}` },
    ],
  });
  // No data yet gives an empty list; ListState also gets the loader and can tell waiting from
  // having no history.
  const entries = history.data ?? [];
  return (
    <CollapsibleSection title={tx('История изменений')}>
      <dl className="mb-3 grid grid-cols-2 gap-2 text-small">
        <Moment label={tx('Создан')} at={created_at} />
        <Moment label={tx('Обновлён')} at={updated_at} />
      </dl>
      <ListState list={history} isEmpty={entries.length === 0}>
        <ActivityTimeline untitled entries={entries} />
      </ListState>
    </CollapsibleSection>
  );
}

function Moment({ label, at }: { label: string; at: string }) {
  return (
    <div>
      <dt className="text-muted">{label}</dt>
      <dd>{formatDate(new Date(at), MOSCOW_MOMENT)}</dd>
    </div>
  );
}

/** «Приход +10 упак.» */
function movementText({ event_type, quantity_change }: InventoryEvent, unit: string | null | undefined): string {
  // The size without its sign, since the sign is put in front separately.
  const quantity = formatQuantity(Math.abs(quantity_change));
  // Asks what one unit of this type does to the balance, so the sign depends on the type and not
  // on how the quantity was stored. A result of 1 picks the plus and 0 the empty text, while -1
  // counts from the end of the array and picks the minus.
  const sign = ['', '+', '−'].at(Math.sign(stockChange(event_type, 1)));
  return `${eventTypeLabel(event_type)} ${sign}${quantity} ${normalizeUnit(unit, quantity_change)}`;
}

/**
 * Takes the unit from the item, as the movement texts need it. Either query failing rejects the
 * whole read, so half a history is not shown as complete.
 */
async function readHistory({ id: itemId, unit }: Pick<Asset, 'id' | 'unit'>): Promise<ActivityLogEntry[]> {
  // Sorted before the limit is applied, so what gets cut off is the oldest part.
  const newest = (table: string, column: string) =>
    supabase.from(table).select('*').eq(column, itemId).order('created_at', { ascending: false }).limit(ENTRIES_MAX);
  const [{ data: changes }, { data: movements }] = await Promise.all([
    newest('activity_log', 'entity_id').eq('entity_type', 'asset').returns<ActivityLogEntry[]>().throwOnError(),
    newest('inventory_events', 'asset_id').returns<InventoryEvent[]>().throwOnError(),
  ]);
  // Has to wait for the movements, because the authors are looked up from them.
  const authorOf = await loadMovementAuthors(movements);
  // The title and details stay blank because the action text already says everything. Times are
  // compared as parsed moments, so two spellings of the same moment count as equal.
  return [
    ...changes,
    ...movements.map((movement) => ({
      id: movement.id,
      entity_type: 'inventory_event',
      entity_id: itemId,
      action: movementText(movement, unit),
      title: '',
      details: {},
      author_name: authorOf(movement),
      created_at: movement.created_at,
    })),
  ].sort((a, b) => Date.parse(b.created_at) - Date.parse(a.created_at));
}
