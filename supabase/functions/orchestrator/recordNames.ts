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

/** The same for `id`: the record that the action is about. */
const NAME_BY_TYPE: Record<string, Named> = {
  UPDATE_ASSET_DRAFT: ['assets', 'name_match'],
  UPDATE_ASSETS_BATCH: ['assets', 'name_match'],
  UPDATE_ASSET_SECTION_DRAFT: ['sections', 'name_match'],
  UPDATE_TASK_DRAFT: ['tasks', 'title_match'],
  UPDATE_TASK_ASSIGNEES: ['tasks', 'title_match'],
  UPDATE_TASK_RESOURCES: ['tasks', 'title_match'],
  ADD_TASK_COMMENT: ['tasks', 'title_match'],
  UPDATE_DOCUMENT_DRAFT: ['documents', 'title_match'],
  UPDATE_DOCUMENTS_BATCH: ['documents', 'title_match'],
  FORGET_FACT: ['notes', 'title'],
};

function withNames(type: string, fields: ActionPayload, known: KnownRecords): ActionPayload {
  const named = { ...fields };
  const shown = { ...NAME_BY_FIELD };
  if (Object.hasOwn(NAME_BY_TYPE, type)) shown.id = NAME_BY_TYPE[type];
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
  if (type === 'UPDATE_TEAM_ACCESS') {
    named.member_name = known.people?.find(({ id }) => id === payload.member_id)?.full_name ?? payload.member_name;
  }
  if (type === 'ARCHIVE_TASKS_BATCH') {
    const ids = [payload.ids].flat();
    const tasks = known.tasks?.filter(({ id }) => ids.includes(id)) ?? [];
    named.title = tasks.map(({ title }) => title).join(', ') || undefined;
  }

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
