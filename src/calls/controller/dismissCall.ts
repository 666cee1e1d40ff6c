import { supabase } from '../../core/backend/client.ts';
import { dismissIncoming } from '../../core/native/callWake.ts';
import { clearCallNotifications } from '../../core/native/deliveredNotifications.ts';
import { broadcastToChannel } from '../../messaging/data/channels.ts';
import { closeCallNotification } from '../media/callNotification.ts';
import { callRingChannel } from '../signals/callSignals.ts';
import { rememberCallDismissed } from '../signals/inviteMemory.ts';

/** The conversation's call rings no more on this device, by whichever road it comes again. */
export function stopRinging(conversationId: string): void {
  rememberCallDismissed(conversationId);
  closeCallNotification(conversationId);
  void dismissIncoming();
  void clearCallNotifications(conversationId);
  void markCallNoticesRead(conversationId);
}

/** Stops the ringing here and at the backend; with `calleeId` also on the callee's open pages. */
export function dismissCall(conversationId: string, calleeId?: string): void {
  stopRinging(conversationId);
  void cancelAtBackend(conversationId);
  if (calleeId) void broadcastToChannel(callRingChannel(calleeId), 'cancel', { conversationId });
}

async function markCallNoticesRead(conversationId: string): Promise<void> {
  const ringing = { type: 'dm_call', entity_id: conversationId, is_read: false };
  await supabase.from('notifications').update({ is_read: true }).match(ringing);
}

async function cancelAtBackend(conversationId: string): Promise<void> {
  const { error } = await supabase.rpc('cancel_dm_call', { p_conversation_id: conversationId });
  if (error) console.warn('[call] cancel_dm_call', error.message);
}
