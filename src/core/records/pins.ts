/*
 * Flips the pin flag of one row within its workspace, after counting the pins already there when
 * the row is to be pinned. Errors that the server reports come back as a result.
 */
import { supabase } from '../backend/client.ts';
import { describeError } from '../errors/describeError.ts';

/** How many rows of a table a workspace can pin. */
export const PIN_LIMIT = 3;

export type PinResult = { ok: true } | { ok: false; atLimit: true } | { ok: false; atLimit?: false; error: string };

/** Pins or unpins a card; unpinning is never limited. */
export async function togglePinned(
  table: string,
  id: string,
  isPinned: boolean,
  workspaceId: string,
): Promise<PinResult> {
  if (!isPinned) {
    // `head` asks for the count without the rows. Archived rows take no place in the limit.
    const { count, error } = await supabase
      .from(table)
      .select('id', { count: 'exact', head: true })
      .eq('workspace_id', workspaceId)
      .eq('is_pinned', true)
      .eq('is_archived', false);
    if (error) return { ok: false, error: describeError(error) };
    if ((count ?? 0) >= PIN_LIMIT) return { ok: false, atLimit: true };
  }
  const { data, error } = await supabase
    .from(table)
    .update({ is_pinned: !isPinned })
    .eq('id', id)
    .eq('workspace_id', workspaceId)
    .select('id');
  if (error) return { ok: false, error: describeError(error) };
  // An update that matches no row is not an error, so the returned ids show whether it took
  // effect.
  return data.length > 0 ? { ok: true } : { ok: false, error: describeError('Запись недоступна или удалена.') };
}
