import type { Tables } from '../backend/databaseTypes.ts';
import type { Task } from '../tasks/taskTypes.ts';
import type { Asset, InventoryEvent } from '../warehouse/warehouseTypes.ts';

/** Every column of a table, and whether clients write it: one that is forgotten here does not compile. */
type Columns<Table extends keyof Tables> = Record<keyof Tables[Table]['Row'], boolean>;

const TASK_COLUMNS: Columns<'tasks'> = {
  id: true,
  title: true,
  description: true,
  status: true,
  priority: true,
  assignee_name: true,
  assignee_id: true,
  due_date: true,
  estimated_hours: true,
  checklist: true,
  repeat_rule: true,
  depends_on: true,
  is_archived: true,
  workspace_id: true,
  user_id: true,
  created_at: true,
  updated_at: true,
  // Pinned by a call of its own.
  is_pinned: false,
  repeat_source_id: false,
};

const ASSET_COLUMNS: Columns<'assets'> = {
  id: true,
  name: true,
  kind: true,
  asset_type: true,
  description: true,
  status: true,
  serial_number: true,
  serial_numbers: true,
  category: true,
  quantity: true,
  min_quantity: true,
  photo_url: true,
  is_archived: true,
  workspace_id: true,
  user_id: true,
  section_id: true,
  sort_order: true,
  unit: true,
  created_at: true,
  updated_at: true,
  corrections: false,
  told_at: true,
};

/** What an update of a movement may change. */
const EVENT_UPDATE_COLUMNS = {
  asset_id: true,
  asset_name: true,
  event_type: true,
  quantity_change: true,
  source_location: true,
  target_location: true,
  note: true,
  silent: true,
};

const EVENT_COLUMNS: Columns<'inventory_events'> = {
  ...EVENT_UPDATE_COLUMNS,
  id: true,
  workspace_id: true,
  created_at: true,
  user_id: false,
  task_id: false,
  task_item_id: false,
  half_of: false,
  other_half_id: false,
  deleted_item: false,
  takes_back: false,
};

/** A new record with only the written columns that the row has. Forms and payloads carry far more than a table does. */
const pickColumns = <Row>(row: object, columns: Record<string, boolean>): Partial<Row> =>
  Object.fromEntries(
    Object.entries(row).filter(([key]) => Object.hasOwn(columns, key) && columns[key]),
  ) as Partial<Row>;

export const pickTaskFields = (row: object) => pickColumns<Task>(row, TASK_COLUMNS);
export const pickAssetFields = (row: object) => pickColumns<Asset>(row, ASSET_COLUMNS);
export const pickEventFields = (row: object) => pickColumns<InventoryEvent>(row, EVENT_COLUMNS);
export const pickEventUpdateFields = (patch: object) => pickColumns<InventoryEvent>(patch, EVENT_UPDATE_COLUMNS);
