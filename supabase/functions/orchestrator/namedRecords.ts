import type { RecordKind } from '../../../src/assistant/engine/actions/table/actionSpec.ts';
import { specOf } from '../../../src/assistant/engine/actions/table/actions.ts';
import type { ActionPayload, ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { normalizeText } from '../../../src/core/text/normalizeText.ts';

/** Which records the fields of a payload name by id. */
const KIND_BY_FIELD: Record<string, RecordKind> = {
  asset_id: 'assets',
  debt_asset_id: 'assets',
  cash_asset_id: 'assets',
  from_asset_id: 'assets',
  to_asset_id: 'assets',
  section_id: 'asset_sections',
  parent_id: 'documents',
  depends_on: 'tasks',
  ids: 'tasks',
  assignee_id: 'people',
  assignee_ids: 'people',
  member_id: 'people',
};

export interface NamedRecord {
  kind: RecordKind;
  id: string;
}

/** Which fields of an action, and of the entries of its batch, name a record by id. */
export function recordFields({ type, payload }: ProposedAction): Record<string, RecordKind> {
  const idOf = specOf(type)?.idOf;
  const own: Record<string, RecordKind> = { ...KIND_BY_FIELD, ...(idOf && { id: idOf }) };
  if (type === 'PROPOSE_STATUS_CHANGE') {
    own.entity_id = normalizeText(payload.entity_type).startsWith('asset') ? 'assets' : 'tasks';
  }
  return own;
}

/** The records that an action names by id, and that therefore have to exist. */
export function namedRecords(action: ProposedAction): NamedRecord[] {
  const { payload } = action;
  const own = recordFields(action);
  const items = Array.isArray(payload.items) ? payload.items : [];
  return [payload, ...items].flatMap((fields: ActionPayload | null) =>
    Object.entries(fields ?? {}).flatMap(([field, value]) =>
      Object.hasOwn(own, field)
        ? [value]
            .flat()
            .filter(Boolean)
            .map((id) => ({ kind: own[field], id: String(id) }))
        : [],
    ),
  );
}
