import { normalizeText } from '../../../core/text/normalizeText.ts';
import type { ActionPayload, ProposedAction } from '../orchestrator/requestTypes.ts';
import type { RecordKind } from './table/actionSpec.ts';
import { specOf } from './table/actions.ts';

/** Which records the fields of a payload name by id. */
const KIND_BY_FIELD: Record<string, RecordKind> = {
  asset_id: 'assets',
  debt_asset_id: 'assets',
  cash_asset_id: 'assets',
  section_id: 'asset_sections',
  parent_id: 'documents',
  depends_on: 'tasks',
  ids: 'tasks',
  assignee_id: 'people',
  assignee_ids: 'people',
  member_id: 'people',
};

/** Where a record may be named in words instead. */
export const NAME_BESIDE_ID = [
  ['id', 'title_match'],
  ['id', 'name_match'],
  ['asset_id', 'asset_name'],
  ['debt_asset_id', 'debt_name'],
  ['cash_asset_id', 'cash_name'],
  ['member_id', 'member_name'],
  ['from_asset_id', 'source_location'],
  ['to_asset_id', 'target_location'],
] as const;

export interface NamedRecord {
  kind: RecordKind;
  id: string;
}

type Proposal = Pick<ProposedAction, 'type' | 'payload'>;

/** Which fields of an action, and of the entries of its batch, name a record by id. */
export function recordFields({ type, payload }: Proposal): Record<string, RecordKind> {
  const idOf = specOf(type)?.idOf;
  const own: Record<string, RecordKind> = { ...KIND_BY_FIELD, ...(idOf && { id: idOf }) };
  if (type === 'PROPOSE_STATUS_CHANGE') {
    own.entity_id = normalizeText(payload.entity_type).startsWith('asset') ? 'assets' : 'tasks';
  }
  // Goods come from places that are no records.
  return type === 'TRANSFER_MONEY' ? { ...own, from_asset_id: 'assets', to_asset_id: 'assets' } : own;
}

/** A payload, and the entries of its batch. */
export const entriesOf = ({ payload }: Pick<ProposedAction, 'payload'>): ActionPayload[] => [
  payload,
  ...(Array.isArray(payload.items) ? payload.items.filter(Boolean) : []),
];

/** The records that an action names by id, and that therefore have to exist. */
export function namedRecords(action: Proposal): NamedRecord[] {
  const own = recordFields(action);
  return entriesOf(action).flatMap((fields) =>
    Object.entries(fields).flatMap(([field, value]) =>
      Object.hasOwn(own, field)
        ? [value]
            .flat()
            .filter(Boolean)
            .map((id) => ({ kind: own[field], id: String(id) }))
        : [],
    ),
  );
}
