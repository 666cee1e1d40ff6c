import type { RecordKind } from '../../../src/assistant/engine/actions/table/actionSpec.ts';
import { specOf } from '../../../src/assistant/engine/actions/table/actions.ts';
import type { ActionPayload, ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import type { Stock, WorkspaceRecords } from './records.ts';

/** The stock, and what else has been read for this answer. */
export type KnownRecords = Stock & Partial<WorkspaceRecords>;

type Named = [list: 'assets' | 'sections' | 'tasks' | 'documents' | 'notes', shownAs: string];

/** Where an action, or an entry of its batch, shows the name of the record that one of its fields means. */
const NAME_BY_FIELD: Record<string, Named> = {
  asset_id: ['assets', 'asset_name'],
  debt_asset_id: ['assets', 'debt_name'],
  cash_asset_id: ['assets', 'cash_name'],
  from_asset_id: ['assets', 'source_location'],
  to_asset_id: ['assets', 'target_location'],
  section_id: ['sections', 'section_name'],
  parent_id: ['documents', 'parent_title'],
};

/** The same for `id`, by what it names. */
const NAME_OF_RECORD: Partial<Record<RecordKind, Named>> = {
  assets: ['assets', 'name_match'],
  asset_sections: ['sections', 'name_match'],
  tasks: ['tasks', 'title_match'],
  documents: ['documents', 'title_match'],
  memory_events: ['notes', 'title'],
};

function withNames(type: string, fields: ActionPayload, known: KnownRecords): ActionPayload {
  const named = { ...fields };
  const { idOf = null, runs } = specOf(type) ?? {};
  // A question about a task has no field for its name.
  const ofId = idOf && runs !== 'query' ? NAME_OF_RECORD[idOf] : undefined;
  const shown = { ...NAME_BY_FIELD, ...(ofId && { id: ofId }) };
  for (const [field, [list, shownAs]] of Object.entries(shown)) {
    const records: readonly { id: string; name?: string; title?: string }[] = known[list] ?? [];
    const record = records.find(({ id }) => id === fields[field]);
    if (record) named[shownAs] = record.name ?? record.title;
  }
  return named;
}

/**
 * A payload with the names of the records that it means by id. People consent to what they read: without the names that
 * would be an id, or whatever name the model put beside it.
 */
export function withRecordNames({ type, payload }: Pick<ProposedAction, 'type' | 'payload'>, known: KnownRecords) {
  const named = withNames(type, payload, known);
  if (Array.isArray(payload.items)) named.items = payload.items.map((item) => withNames(type, item, known));

  if (type === 'PROPOSE_STATUS_CHANGE') {
    const isMeant = ({ id }: { id: string }) => id === payload.entity_id;
    named.title_match = known.assets.find(isMeant)?.name ?? known.tasks?.find(isMeant)?.title;
  }
  const peopleOf = (ids: unknown) =>
    (known.people ?? []).flatMap(({ id, full_name }) => ([ids].flat().includes(id) ? full_name : [])).join(', ') ||
    undefined;
  if (type === 'UPDATE_TEAM_ACCESS') named.member_name = peopleOf(payload.member_id) ?? payload.member_name;
  if (payload.assignee_ids) named.assignee_names = peopleOf(payload.assignee_ids);
  const titlesOf = (ids: unknown) =>
    (known.tasks ?? []).flatMap(({ id, title }) => ([ids].flat().includes(id) ? title : [])).join(', ') || undefined;
  if (type === 'ARCHIVE_TASKS_BATCH') named.title = titlesOf(payload.ids);
  if (payload.depends_on) named.follows = titlesOf(payload.depends_on);

  const movement = known.events.find(({ id }) => id === payload.id);
  const { asset_id, asset_name, event_type, quantity_change, source_location, target_location } = movement ?? {};
  if (type === 'DELETE_INVENTORY_EVENT_DRAFT') {
    Object.assign(named, { asset_name, event_type, quantity_change, source_location, target_location });
  }
  if (type === 'UPDATE_INVENTORY_EVENT_DRAFT') {
    // One item may have several movements. The places in a field of its own: the others are written as changes.
    named.movement_title = [source_location, target_location].filter(Boolean).join(' → ') || undefined;
    if (asset_id && !payload.asset_id && !payload.asset_name) Object.assign(named, { asset_id, asset_name });
  }
  return Object.fromEntries(Object.entries(named).filter(([, value]) => value !== undefined));
}
