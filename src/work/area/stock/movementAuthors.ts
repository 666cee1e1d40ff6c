import { supabase } from '../../../core/backend/client.ts';
import { formatDisplayName, personDisplayName } from '../../../core/people/names.ts';
import { fetchProfileNameRows } from '../../../core/people/profileRows.ts';
import { inSlices } from '../../../core/records/idSlices.ts';
import type { InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';

type Movement = Pick<InventoryEvent, 'id' | 'user_id'>;

/** Who recorded a movement; empty when nobody knows. */
export type MovementAuthors = (movement: Movement) => string;

/** The history is asked about the newest ones only: an import can bring a hundred thousand without an author. */
const MOST_UNSIGNED = 300;

/** What has to be looked up for a list of movements: their people, and the movements that name nobody. */
export function authorQuestions(movements: readonly Movement[]) {
  const userIds = new Set<string>();
  const unsignedIds: string[] = [];
  for (const { id, user_id } of movements) {
    if (user_id) userIds.add(user_id);
    else if (unsignedIds.length < MOST_UNSIGNED) unsignedIds.push(id);
  }
  return { userIds: [...userIds].sort(), unsignedIds };
}

/** Never fails: a name that can't be read stays empty. */
export async function loadMovementAuthors(movements: readonly Movement[]): Promise<MovementAuthors> {
  const { userIds, unsignedIds } = authorQuestions(movements);
  const logged = new Map((await readEach(unsignedIds, readCreations)).map((row) => [row.entity_id, row]));
  const people = [...userIds, ...[...logged.values()].flatMap(({ user_id }) => user_id ?? [])];
  const profiles = await readEach(people, fetchProfileNameRows);
  const names = new Map(profiles.map((row) => [row.id, formatDisplayName(row.full_name) || personDisplayName(row)]));

  return ({ id, user_id }) => {
    const entry = logged.get(id);
    return names.get(user_id ?? entry?.user_id ?? '') ?? formatDisplayName(entry?.author_name);
  };
}

const readEach = async <Row>(ids: readonly string[], read: (ids: string[]) => Promise<Row[]>): Promise<Row[]> =>
  (await Promise.all(inSlices(ids).map((slice) => read(slice)))).flat();

async function readCreations(ids: string[]) {
  const { data } = await supabase
    .from('activity_log')
    .select('entity_id,user_id,author_name')
    .eq('entity_type', 'inventory_event')
    .eq('action', 'created')
    .in('entity_id', ids)
    .returns<{ entity_id: string; user_id: string | null; author_name: string | null }[]>();
  return data ?? [];
}
