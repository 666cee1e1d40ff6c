import type { ActivityLogEntry } from '../../../core/activity/describeActivity.ts';
import { supabase } from '../../../core/backend/client.ts';
import { formatDate, MOSCOW_MOMENT } from '../../../core/i18n/formats.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import { formatDisplayName } from '../../../core/people/names.ts';
import { eventTypeLabel } from '../../../core/warehouse/stockVocabulary.ts';
import type { Asset, InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import { ActivityTimeline } from '../../../ui/cards/ActivityTimeline.tsx';
import { CollapsibleSection } from '../../../ui/layout/CollapsibleSection.tsx';
import { ListState } from '../../../ui/layout/ListState.tsx';
import { loadMovementAuthors } from './movementAuthors.ts';

const ENTRIES_MAX = 50;

/** What was changed in an item and how it has moved, the newest first. */
export function ItemHistory({ item: { id, created_at, updated_at } }: { item: Asset }) {
  const history = useLoader({
    key: `asset-card-${id}`,
    read: () => readHistory(id),
    tables: [
      { table: 'activity_log', filter: `entity_id=eq.${id}` },
      { table: 'assets', filter: `id=eq.${id}` },
    ],
  });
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

async function readHistory(itemId: string): Promise<ActivityLogEntry[]> {
  const newest = (table: string, column: string) =>
    supabase.from(table).select('*').eq(column, itemId).order('created_at', { ascending: false }).limit(ENTRIES_MAX);
  const [{ data: changes }, { data: movements }] = await Promise.all([
    newest('activity_log', 'entity_id').eq('entity_type', 'asset').returns<ActivityLogEntry[]>().throwOnError(),
    newest('inventory_events', 'asset_id').returns<InventoryEvent[]>().throwOnError(),
  ]);
  const authorOf = await loadMovementAuthors(movements);
  return [
    ...changes.map((entry) => ({ ...entry, author_name: formatDisplayName(entry.author_name) || entry.author_name })),
    ...movements.map((movement) => ({
      id: movement.id,
      entity_type: 'inventory_event',
      entity_id: itemId,
      action: eventTypeLabel(movement.event_type),
      title: '',
      details: {},
      author_name: authorOf(movement),
      created_at: movement.created_at,
    })),
  ].sort((a, b) => Date.parse(b.created_at) - Date.parse(a.created_at));
}
