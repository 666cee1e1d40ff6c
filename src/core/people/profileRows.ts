/*
 * Reads names of profiles for a set of ids, with any extra columns the caller lists, and answers
 * an empty list for no ids as well as for a failed read.
 */
import { supabase } from '../backend/client.ts';
import { distinctIds } from '../records/ids.ts';
import type { PersonName } from './names.ts';

export type ProfileNameRow<Extra extends string = never> = PersonName & { id: string } & Record<Extra, unknown>;

/** Names of people by id; whoever can't be read is missing from the answer. */
export async function fetchProfileNameRows<Extra extends string = never>(
  ids: (string | null | undefined)[],
  extraColumns: Extra[] = [],
): Promise<ProfileNameRow<Extra>[]> {
  const wanted = distinctIds(ids);
  if (wanted.length === 0) return [];
  const read = (columns: string[]) =>
    supabase
      .from('profiles')
      .select([...columns, ...extraColumns].join(', '))
      .in('id', wanted)
      .overrideTypes<ProfileNameRow<Extra>[], { merge: false }>();
  let { data, error } = await read(['id', 'full_name', 'nickname', 'use_nickname']);
  // The extra columns are asked for again here, so an error they cause comes back and ends in an
  // empty list.
  if (error && /nickname|column/i.test(error.message)) ({ data, error } = await read(['id', 'full_name']));
  return error ? [] : (data ?? []);
}
