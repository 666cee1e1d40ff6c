import type { FieldSchema } from './fieldSchema.ts';

const RECORD = ['id', 'entity_id'];
const ITEM = ['asset_id', ...RECORD, 'cash_asset_id'];
const PERSON = ['assignee_name', 'assignee_names', 'member_name'];
const FROM = ['from_asset_id', 'cash_asset_id', 'source_location'];
const TO = ['to_asset_id', 'target_location'];
const AMOUNT = ['quantity_change', 'quantity'];

/** What models call a field, and the fields that can be meant: the first that the tool has. */
const MEANT: Record<string, readonly string[]> = {
  task: RECORD,
  task_id: RECORD,
  document: RECORD,
  document_id: RECORD,
  record_id: RECORD,
  item: ITEM,
  item_id: ITEM,
  asset: ITEM,
  asset_id: RECORD,
  product: ITEM,
  account: ITEM,
  account_id: ITEM,
  debt: ['debt_asset_id'],
  ids: ['assignee_ids'],
  id: ['ids', 'entity_id'],
  title_match: ['ids'],
  task_ids: ['ids'],
  tasks: ['ids'],
  title: ['title_match', 'name_match', 'name'],
  name: ['title_match', 'name_match', 'title', 'asset_name'],
  item_name: ['asset_name', 'name_match', 'name'],
  task_title: ['title_match', 'title'],
  task_name: ['title_match', 'title'],
  query: ['search'],
  keyword: ['search'],
  new_title: ['title'],
  new_name: ['name', 'title'],
  due: ['due_date'],
  date: ['due_date'],
  deadline: ['due_date'],
  assignee: PERSON,
  assignee_id: PERSON,
  assignee_ids: PERSON,
  assignees: PERSON,
  assigned_to: PERSON,
  responsible: PERSON,
  executor: PERSON,
  member: PERSON,
  assignee_name: ['assignee_names'],
  assignee_names: ['assignee_name'],
  amount: AMOUNT,
  quantity: AMOUNT,
  qty: AMOUNT,
  quantity_change: AMOUNT,
  sum: AMOUNT,
  type: ['event_type', 'entity_type'],
  operation: ['event_type'],
  status: ['proposed_status'],
  new_status: ['proposed_status', 'status'],
  proposed_status: ['status'],
  from: FROM,
  source: FROM,
  from_account: FROM,
  to: TO,
  target: TO,
  destination: TO,
  to_account: TO,
  recipient: ['target_location'],
  reason: ['note'],
  comment: ['content', 'note', 'description'],
  text: ['content', 'description', 'search'],
  message: ['content'],
  note: ['content', 'description'],
  description: ['note', 'content'],
  section: ['section_name', 'view'],
  shelf: ['section_name'],
  location: ['section_name'],
  section_name: ['name'],
  folder: ['parent_title'],
  steps: ['checklist'],
  subtasks: ['checklist'],
  repeat: ['repeat_rule'],
  recurrence: ['repeat_rule'],
  hours: ['estimated_hours'],
  fact: ['title'],
  screen: ['view'],
  tab: ['view'],
};

/** The arguments under the names that their tool knows: «deadline» is its `due_date`, unless that is given too. */
export function withKnownNames(given: object, known: Record<string, FieldSchema>): Record<string, unknown> {
  const named: Record<string, unknown> = {};
  const strange: [string, unknown][] = [];
  for (const [key, value] of Object.entries(given)) {
    const name = key.replace(/([a-z])([A-Z])/g, '$1_$2').toLowerCase();
    if (Object.hasOwn(known, key)) named[key] = value;
    else if (Object.hasOwn(known, name)) named[name] ??= value;
    else strange.push([name, value]);
  }
  for (const [name, value] of strange) {
    const meant = Object.hasOwn(MEANT, name) ? MEANT[name].find((field) => Object.hasOwn(known, field)) : undefined;
    if (!meant || !named[meant]) named[meant ?? name] = value;
  }
  return named;
}
