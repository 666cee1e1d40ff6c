/*
 * Reads the records of a database into a snapshot and tells two snapshots apart in terms of names
 * rather than ids. A caller takes one snapshot before some work and one after it, and compares
 * them for the rows that the work has written. The expected rows have the same shape, so they can
 * first be reduced by what already held in the earlier snapshot. Both comparisons leave the
 * question of equality to `isSameValue`, field by field.
 */
import { isSameValue } from '../../../src/core/records/sameValue.ts';

/**
 * What a request has changed, by the names of the records: a changed record with its new values, a new one under
 * `+<what it is> <its name>`, a deleted one as null.
 */
export type WrittenRows = Record<string, Record<string, unknown> | null>;

type Rows = (sql: string, ...values: unknown[]) => Promise<Record<string, unknown>[]>;

/** Each record as a person sees it, so that a change of anything that matters shows. */
const RECORDS = `
  select id::text, 'task' as what, title as name, json_build_object(
    'title', title, 'status', status, 'priority', priority, 'due', to_char(due_date at time zone 'UTC', 'YYYY-MM-DD HH24:MI'),
    'text', split_part(description, '<!--', 1), 'hours', estimated_hours::float, 'repeat', repeat_rule->>'frequency',
    'steps', (select json_agg(case when (step->>'done')::boolean then '✓ ' else '' end || (step->>'text')) from jsonb_array_elements(checklist) step),
    'stock', description like '%<!--zv:%',
    'people', (select string_agg(full_name, ', ' order by full_name) from entity_assignees a
               join profiles p on p.id = a.user_id where a.entity_id = t.id)) as shown
  from tasks t where not is_archived
  union all
  select a.id::text, case kind when 'goods' then 'item' else 'account' end,
    a.name, json_build_object(
    'name', a.name, 'quantity', quantity::float, 'unit', unit, 'min', min_quantity::float, 'shelf', s.name,
    'text', description, 'status', status, 'category', category,
    'serials', array_to_string(serial_numbers, ', '))
  from assets a left join asset_sections s on s.id = section_id where not a.is_archived
  union all
  select id::text, event_type, asset_name, json_build_object(
    'amount', quantity_change::float, 'from', source_location, 'to', target_location, 'note', note)
  from inventory_events
  union all
  select id::text, 'shelf', name, json_build_object('name', name) from asset_sections
  union all
  select d.id::text, 'document', d.title, json_build_object('title', d.title, 'text', d.content, 'folder', f.title)
  from documents d left join documents f on f.id = d.parent_id where not d.is_archived
  union all
  select c.id::text, 'comment', t.title, json_build_object('text', content)
  from comments c join tasks t on t.id = entity_id where author_name <> 'Duroz'
  union all
  select id::text, 'fact', title, '{}' from memory_events where event_type = 'doroz_fact' and not is_archived
  union all
  select m.id::text, 'member', full_name, json_build_object('edits', can_edit, 'sees', visible_tabs)
  from team_members m join profiles p on p.id = member_id
`;

/**
 * Keyed by id, so a renamed record is still found as the same one and doesn't look like a deletion
 * beside a new record.
 */
type Snapshot = Map<string, { what: string; name: string; shown: Record<string, unknown> }>;

export async function readSnapshot(rows: Rows): Promise<Snapshot> {
  const found = await rows(RECORDS);
  return new Map(found.map(({ id, ...row }) => [String(id), row as never]));
}

/**
 * Changes stand under the name that the record had before: a task renamed from A to B gives `{ A:
 * { title: 'B' } }`. Names are the only keys of the result, so of two changed records with one
 * name the later replaces the earlier.
 */
export function writtenRows(before: Snapshot, after: Snapshot): WrittenRows {
  const written: WrittenRows = {};
  for (const [id, { what, name, shown }] of after) {
    const old = before.get(id)?.shown;
    if (!old) written[`+${what} ${name}`] = withoutBlanks(shown);
    // Without an old state nothing passes this filter, so a new record is written once, under its
    // `+` key.
    const changed = Object.entries(shown).filter(([key, value]) => old && !isSameValue(old[key], value));
    if (changed.length > 0) written[before.get(id)?.name ?? name] = Object.fromEntries(changed);
  }
  // The query leaves out archived tasks, assets, documents and facts, so archiving one of them
  // shows as null, just like a deletion.
  for (const [id, { name }] of before) if (!after.has(id)) written[name] = null;
  return written;
}

/** What is still to change: on one day of the week a task is already due on the Friday that it is moved to. */
export function stillWanted(wanted: WrittenRows, before: Snapshot): WrittenRows {
  // Wishes know records by name alone; where several share one, the last in the snapshot counts.
  const present = new Map([...before.values()].map(({ name, shown }) => [name, shown]));
  return Object.fromEntries(
    Object.entries(wanted).flatMap(([name, wish]) => {
      const old = present.get(name);
      // Deletions and names that weren't there before, `+` keys among them, have nothing to be
      // compared with and stay as they are.
      if (!wish || !old) return [[name, wish]];
      const changes = Object.entries(wish).filter(([field, value]) => !isSameValue(old[field], value));
      // A wish that is already met in each field disappears altogether, since an empty object
      // would still ask for a changed record.
      return changes.length > 0 ? [[name, Object.fromEntries(changes)]] : [];
    }),
  );
}

/** A new record says only what somebody gave it. */
function withoutBlanks(shown: Record<string, unknown>): Record<string, unknown> {
  const usual = { status: ['todo', 'available'], priority: ['normal'] } as Record<string, unknown[]>;
  const isBlank = ([key, value]: [string, unknown]) =>
    value === null || value === '' || value === false || usual[key]?.includes(value);
  return Object.fromEntries(Object.entries(shown).filter((entry) => !isBlank(entry)));
}
