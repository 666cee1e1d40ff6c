/*
 * Asks the backend in one batch which people block sharing, first by a procedure and then, without
 * its answer, from their profiles.
 */
import { supabase } from '../../core/backend/client.ts';
import { distinctIds } from '../../core/records/ids.ts';

/** Who of these people wants no name under a forwarded message. */
export async function loadShareBlockedUsers(userIds: readonly (string | null | undefined)[]): Promise<Set<string>> {
  const ids = distinctIds(userIds);
  if (ids.length === 0) return new Set();
  const { data: answers } = await supabase.rpc('block_chat_share_for', { p_ids: ids });
  // An empty list also counts as an answer; only null leads on to the profiles.
  if (answers) return new Set(answers.filter(({ blocked }) => blocked).map(({ user_id }) => user_id));
  const { data: profiles } = await supabase.from('profiles').select('id').in('id', ids).eq('block_chat_share', true);
  return new Set(profiles?.map(({ id }) => id));
}
