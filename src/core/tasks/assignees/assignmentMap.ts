/*
 * Reads the people on cards from `entity_assignees` and turns the rows into assignee states
 * grouped by card. A whole space is read page by page, with a second try on fewer columns if the
 * backend does not know the answer columns; a single task is read with one query and falls back to
 * the person named on the task itself. The id map is derived from the same states.
 */
import { supabase } from '../../backend/client.ts';
import { pacedMap } from '../../live/pacedMap.ts';
import { groupBy } from '../../records/groupBy.ts';
import { fetchAllPages, LONGEST_PAGE } from '../../records/pagedReads.ts';
import type { Task } from '../taskTypes.ts';
import {
  type AssigneeIdMap,
  type AssigneeState,
  type AssignmentMap,
  type AssignmentStatus,
  resolveEntityAssignees,
} from './assigneeStates.ts';

/**
 * The last four fields are optional because the narrower read leaves them out.
 */
interface AssignmentRow {
  entity_id: string;
  user_id: string;
  status?: string | null;
  outcome?: string | null;
  outcome_note?: string | null;
  outcome_at?: string | null;
}

/** Who is on each card of a space, or on the named ones, in the order of user ids. */
export async function loadAssignmentMap(
  workspaceId: string,
  entityType: string,
  cardIds?: readonly string[],
): Promise<AssignmentMap> {
  const rows = await readAssignments(workspaceId, entityType, cardIds);
  const byCard = groupBy(rows, ({ entity_id }) => entity_id);
  return new Map(await pacedMap([...byCard], ([id, assigned]) => [id, assigned.map(toState)] as const));
}

async function readAssignments(
  workspaceId: string,
  entityType: string,
  cardIds?: readonly string[],
): Promise<AssignmentRow[]> {
  const read = (columns: string) =>
    fetchAllPages<AssignmentRow>((first, last) => {
      const ofSpace = supabase
        .from('entity_assignees')
        .select(columns)
        .eq('workspace_id', workspaceId)
        .eq('entity_type', entityType);
      // An empty `cardIds` still filters and so finds nothing; only a missing one means the whole
      // space. The two sort keys keep rows from being repeated or skipped between pages, and give
      // the order of people within a card.
      return (cardIds ? ofSpace.in('entity_id', cardIds) : ofSpace)
        .order('entity_id')
        .order('user_id')
        .range(first, last)
        .returns<AssignmentRow[]>();
    }, LONGEST_PAGE);
  try {
    return await read('entity_id,user_id,status,outcome,outcome_note,outcome_at');
  } catch (error) {
    // A backend from before assignments were answered.
    const message = String((error as Error).message).toLowerCase();
    // Only an error that speaks of a column and of a status or outcome leads to the second read.
    // Any other failure goes to the caller instead of passing for a space without answers.
    if (!message.includes('column') || !/status|outcome/.test(message)) throw error;
    return read('entity_id,user_id');
  }
}

/**
 * A row without a status, as the narrower read returns it, counts as accepted. An outcome other
 * than the two known ones becomes null.
 */
const toState = (row: AssignmentRow): AssigneeState => ({
  userId: row.user_id,
  status: (row.status || 'accepted') as AssignmentStatus,
  outcome: row.outcome === 'done' || row.outcome === 'failed' ? row.outcome : null,
  outcomeNote: row.outcome_note ?? '',
  outcomeAt: row.outcome_at ?? null,
});

/** The people of one task, also when it names its person in the old way. */
export async function loadTaskAssignees(task: Pick<Task, 'id' | 'assignee_id'>): Promise<readonly AssigneeState[]> {
  const { data, error } = await supabase
    .from('entity_assignees')
    .select('entity_id,user_id,status,outcome,outcome_note,outcome_at')
    .eq('entity_type', 'task')
    .eq('entity_id', task.id)
    .order('user_id');
  if (error) throw error;
  // When no rows are found the entry is an empty list, which the resolver passes over; the id map
  // is empty too, so `assignee_id` decides.
  return resolveEntityAssignees(task.id, new Map([[task.id, data.map(toState)]]), new Map(), task.assignee_id);
}

/** Those who declined are among them. */
export function assigneeIdsOf(assignments: AssignmentMap): AssigneeIdMap {
  const ids = new Map<string, readonly string[]>();
  for (const [id, states] of assignments) {
    const people = states.map(({ userId }) => userId);
    ids.set(id, people);
  }
  return ids;
}

export const loadAssigneeIdsByEntity = async (workspaceId: string, entityType: string): Promise<AssigneeIdMap> =>
  assigneeIdsOf(await loadAssignmentMap(workspaceId, entityType));
