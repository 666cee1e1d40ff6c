import { supabase } from '../../backend/client.ts';
import { sessionUserId } from '../../backend/session.ts';

/** Replaces the assignees of a card. */
export const setEntityAssignees = (entityType: string, entityId: string, userIds: readonly string[]) =>
  supabase.rpc('set_entity_assignees', { p_entity_type: entityType, p_entity_id: entityId, p_user_ids: userIds });

/** Reminds the assignees who have not answered for long. */
export const nudgeStaleAssignments = () => supabase.rpc('nudge_stale_assignments');

/** Marks the signed-in person's notices about a card as read. */
export async function vudoEntityNotificationsRead(entityId: string): Promise<void> {
  const { error } = await supabase.rpc('vudo_entity_notifications_read', { p_entity_id: entityId });
  const userId = error && (await sessionUserId());
  if (!userId) return;
  await supabase
    .from('notifications')
    .update({ is_read: true })
    .eq('user_id', userId)
    .eq('entity_id', entityId)
    .eq('is_read', false);
}
