import { formatEventRoute } from '../../../core/records/cardText.ts';
import { inSlices } from '../../../core/records/idSlices.ts';
import { fetchAllQueryRows } from '../../../core/records/pagedReads.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import type { QueryRow } from './queryAnswer.ts';
import type { QueriedWorkspace } from './runQuery.ts';
import type { QueryEntity } from './workspaceQuery.ts';

/**
 * Adds to rows what a language model can't look up: who does a task, where an item lies, who has got the goods. The person
 * opens the records for that.
 */
export async function addNames(entity: QueryEntity, rows: readonly QueryRow[], place: QueriedWorkspace): Promise<void> {
  if (entity === 'tasks') await addPeople(rows, place);
  if (entity === 'assets') await addShelves(rows, place);
  if (entity === 'inventory_events') addRoutes(rows);
}

/** A task given by hand has those who do it in rows of their own. */
async function addPeople(tasks: readonly QueryRow[], place: QueriedWorkspace): Promise<void> {
  const given = await rowsOf(tasks, 'id', place, 'entity_assignees', 'entity_id, user_id, status', 'entity_id');
  const people = tasks.length > 0 ? await place.readPeople() : [];
  for (const task of tasks) {
    const accepted = given.filter(({ entity_id, status }) => entity_id === task.id && status !== 'declined');
    const ids = [task.assignee_id, ...accepted.map(({ user_id }) => user_id)];
    const names = people.filter(({ id }) => ids.includes(id)).map(({ label }) => label);
    task.people = names.join(', ') || task.assignee_name;
  }
}

async function addShelves(items: readonly QueryRow[], place: QueriedWorkspace): Promise<void> {
  const shelves = await rowsOf(items, 'section_id', place, 'asset_sections', 'id, name');
  for (const item of items) item.shelf = shelves.find(({ id }) => id === item.section_id)?.name;
}

/** «Склад → Игорь» */
function addRoutes(movements: readonly QueryRow[]): void {
  for (const movement of movements.filter(({ kind }) => kind === 'goods')) {
    const [source, target] = [movement.source_location, movement.target_location].map(trimText);
    movement.route = formatEventRoute(trimText(movement.event_type), source, target);
  }
}

/** A movement doesn't say whether it counts goods or money. */
export async function addKinds(movements: readonly QueryRow[], place: QueriedWorkspace): Promise<void> {
  const kinds = new Map(
    (await rowsOf(movements, 'asset_id', place, 'assets', 'id, kind')).map((row) => [row.id, row.kind]),
  );
  for (const movement of movements) movement.kind = kinds.get(movement.asset_id);
}

/** The rows of another table that a field of these rows names. */
async function rowsOf(
  rows: readonly QueryRow[],
  field: string,
  { backend, workspaceId }: QueriedWorkspace,
  table: string,
  columns: string,
  key = 'id',
): Promise<QueryRow[]> {
  const ids = [...new Set(rows.map((row) => row[field]).filter(Boolean))];
  const parts = await Promise.all(
    inSlices(ids).map((slice) =>
      fetchAllQueryRows(() =>
        backend
          .from(table)
          .select(columns)
          .eq('workspace_id', workspaceId)
          .in(key, slice)
          .order(key)
          .returns<QueryRow[]>(),
      ),
    ),
  );
  return parts.flat();
}
