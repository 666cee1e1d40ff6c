import type { Task } from '../tasks/taskTypes.ts';
import type { Asset, InventoryEvent } from '../warehouse/warehouseTypes.ts';

const TASK_FIELDS: readonly (keyof Task)[] = [
  'id',
  'title',
  'description',
  'status',
  'priority',
  'assignee_name',
  'assignee_id',
  'due_date',
  'estimated_hours',
  'checklist',
  'repeat_rule',
  'depends_on',
  'is_archived',
  'workspace_id',
  'user_id',
  'created_at',
  'updated_at',
];

const ASSET_FIELDS: readonly (keyof Asset)[] = [
  'id',
  'name',
  'asset_type',
  'description',
  'status',
  'serial_number',
  'serial_numbers',
  'category',
  'quantity',
  'min_quantity',
  'photo_url',
  'is_archived',
  'workspace_id',
  'user_id',
  'section_id',
  'sort_order',
  'unit',
  'created_at',
  'updated_at',
];

/** What an update of a movement may change. */
const EVENT_UPDATE_FIELDS: readonly (keyof InventoryEvent)[] = [
  'asset_id',
  'asset_name',
  'event_type',
  'quantity_change',
  'source_location',
  'target_location',
  'note',
  'silent',
];

const EVENT_FIELDS: readonly (keyof InventoryEvent)[] = [...EVENT_UPDATE_FIELDS, 'id', 'workspace_id', 'created_at'];

/** A new record with only the named fields that the row has. Forms and payloads carry far more than a table's columns. */
function pickFields<Row>(row: object, fields: readonly (keyof Row)[]): Partial<Row> {
  return Object.fromEntries(Object.entries(row).filter(([key]) => fields.includes(key as keyof Row))) as Partial<Row>;
}

export const pickTaskFields = (row: object) => pickFields<Task>(row, TASK_FIELDS);
export const pickAssetFields = (row: object) => pickFields<Asset>(row, ASSET_FIELDS);
export const pickEventFields = (row: object) => pickFields<InventoryEvent>(row, EVENT_FIELDS);
export const pickEventUpdateFields = (patch: object) => pickFields<InventoryEvent>(patch, EVENT_UPDATE_FIELDS);
