import type { ActionPayload, ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import type { Stock, WorkspaceRecords } from './records.ts';

/** The stock, and what else has been read for this answer. */
export type KnownRecords = Stock & Partial<WorkspaceRecords>;

/** Where an action shows the name of the item that one of its fields means. */
const NAME_BY_ID: Record<string, string> = {
  asset_id: 'asset_name',
  debt_asset_id: 'debt_name',
  cash_asset_id: 'cash_name',
  from_asset_id: 'source_location',
  to_asset_id: 'target_location',
};

/**
 * A payload with the names of the records that it means by id. The person consents to what he reads: without them he
 * would read an id, or whatever name the model put beside it.
 */
export function withRecordNames({ type, payload }: Pick<ProposedAction, 'type' | 'payload'>, known: KnownRecords) {
  const nameOf = (id: unknown) => known.assets.find((asset) => asset.id === id)?.name;
  const named: ActionPayload = { ...payload };
  for (const [field, shown] of Object.entries(NAME_BY_ID)) named[shown] = nameOf(payload[field]) ?? payload[shown];
  if (type === 'UPDATE_ASSET_DRAFT') named.name_match = nameOf(payload.id) ?? payload.name_match;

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
  if (type === 'UPDATE_INVENTORY_EVENT_DRAFT' && asset_id && !payload.asset_id && !payload.asset_name) {
    Object.assign(named, { asset_id, asset_name });
  }
  return Object.fromEntries(Object.entries(named).filter(([, value]) => value !== undefined));
}
