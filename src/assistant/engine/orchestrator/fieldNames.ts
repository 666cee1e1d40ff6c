/*
 * Renames the arguments of a call to the fields of the tool's schema. Names that fit as written or
 * in snake case are settled in a first pass; the others wait for a second, where `MEANT` gives
 * their candidates in order of preference. An argument that matches no field stays in the result
 * under its snake-case name.
 */
import type { FieldSchema } from './fieldSchema.ts';

/** What models call a field, and the fields that can be meant: the first that the tool has. */
const MEANT = new Map(
  Object.entries({
    'task task_id document document_id record_id asset_id': 'id entity_id',
    'item item_id asset product account account_id': 'asset_id id entity_id cash_asset_id',
    debt: 'debt_asset_id',
    ids: 'assignee_ids',
    id: 'ids entity_id',
    'title_match task_ids tasks': 'ids',
    title: 'title_match name_match name',
    name: 'title_match name_match title asset_name',
    item_name: 'asset_name name_match name',
    'task_title task_name': 'title_match title',
    'query keyword': 'search',
    'new_title fact': 'title',
    new_name: 'name title',
    'due date deadline': 'due_date',
    'assignee assignee_id assignee_ids assignees assigned_to responsible executor member':
      'assignee_name assignee_names member_name',
    assignee_name: 'assignee_names',
    assignee_names: 'assignee_name',
    'amount quantity qty quantity_change sum': 'quantity_change quantity',
    type: 'event_type entity_type',
    operation: 'event_type',
    status: 'proposed_status',
    new_status: 'proposed_status status',
    proposed_status: 'status',
    'from source from_account': 'from_asset_id cash_asset_id source_location',
    'to target destination to_account': 'to_asset_id target_location',
    recipient: 'target_location',
    reason: 'note',
    comment: 'content note description',
    text: 'content description search',
    message: 'content',
    note: 'content description',
    description: 'note content',
    section: 'section_name view',
    'shelf location': 'section_name',
    section_name: 'name',
    folder: 'parent_title',
    'steps subtasks': 'checklist',
    'repeat recurrence': 'repeat_rule',
    hours: 'estimated_hours',
    'screen tab': 'view',
  }).flatMap(([names, fields]) => names.split(' ').map((name) => [name, fields.split(' ')])),
);

/** The arguments under the names that their tool knows: «deadline» is its `due_date`, unless that is given too. */
export function withKnownNames(given: object, known: Record<string, FieldSchema>): Record<string, unknown> {
  const named: Record<string, unknown> = {};
  const strange: [string, unknown][] = [];
  for (const [key, value] of Object.entries(given)) {
    const name = key.replace(/([a-z])([A-Z])/g, '$1_$2').toLowerCase();
    // A key spelled just as the schema has it overwrites, while a converted one such as «dueDate»
    // fills `due_date` only where nothing stands yet, so the exact spelling wins in either order.
    if (Object.hasOwn(known, key)) named[key] = value;
    else if (Object.hasOwn(known, name)) named[name] ??= value;
    else strange.push([name, value]);
  }
  // Synonyms come last, when all directly named fields are in place, whatever their order in the
  // call.
  for (const [name, value] of strange) {
    const meant = MEANT.get(name)?.find((field) => Object.hasOwn(known, field));
    // A falsy value counts as not given: of `due_date: ''` and `deadline: '2026-12-29'` the
    // deadline is kept. Beside a filled field the synonym is dropped.
    if (!meant || !named[meant]) named[meant ?? name] = value;
  }
  return named;
}
