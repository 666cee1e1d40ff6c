/*
 * Sends one history entry to the backend, looking up the author's display name first, and turns
 * failures into console messages.
 */
import { supabase } from '../backend/client.ts';

/** Adds a line to the workspace's history. Never fails its caller. */
export async function logActivity(
  entityType: string,
  action: string,
  entityId?: string | null,
  title?: string,
  details?: Record<string, unknown>,
): Promise<void> {
  try {
    const { error } = await supabase.rpc('log_activity', {
      p_entity_type: entityType,
      p_entity_id: entityId || null,
      p_action: action,
      p_title: title ?? '',
      p_details: details ?? {},
      p_author_name: await authorName(),
    });
    // The client hands back a refused call as a value instead of throwing, so the catch below
    // would miss it.
    if (error) console.error('logActivity RPC error:', error);
  } catch (failure) {
    console.error('logActivity exception:', failure);
  }
}

async function authorName(): Promise<string> {
  const { data } = await supabase.auth.getSession();
  const user = data.session?.user;
  if (!user) return '';
  const profile = await supabase.from('profiles').select('full_name').eq('id', user.id).maybeSingle();
  // With `||` an empty full_name also falls through to the email.
  return profile.data?.full_name || user.email || '';
}
