import { supabase } from '../../core/backend/client.ts';
import { shareKeyWithNewConversation } from '../../core/chatKeys/resolveKey.ts';
import { readCode } from '../../core/people/codes.ts';

export interface DirectChatRequest {
  id: string;
  from_id: string;
  to_id: string;
  /** "pending" while it is open. */
  status: string;
  created_at: string;
  conversation_id: string;
}

/** Gives the conversation with the owner of the code. Inviting the same person again makes no second request. */
export async function inviteDirectChat(inviteCode: string): Promise<string> {
  const { data } = await supabase.rpc('invite_direct_chat', { p_invite_code: readCode(inviteCode) }).throwOnError();
  shareKey(data);
  return data;
}

export async function acceptDirectChatRequest(requestId: string): Promise<string> {
  const { data, error } = await supabase.rpc('accept_direct_chat_request', { p_request_id: requestId });
  if (!data) throw new Error(error?.message || 'Не удалось принять приглашение');
  shareKey(data);
  return data;
}

/** Only calls need the key, and they resolve it themselves when it is missing: the chat doesn't wait for it. */
function shareKey(conversationId: string): void {
  shareKeyWithNewConversation(conversationId).catch(() => undefined);
}

export async function rejectDirectChatRequest(requestId: string): Promise<void> {
  await supabase.rpc('reject_direct_chat_request', { p_request_id: requestId }).throwOnError();
}

/** Null also when it can't be read: the backend itself refuses what a pending request forbids. */
async function loadPendingChatRequest(conversationId: string): Promise<DirectChatRequest | null> {
  const { data } = await supabase
    .from('direct_chat_requests')
    .select('id,from_id,to_id,status,created_at,conversation_id')
    .eq('conversation_id', conversationId)
    .eq('status', 'pending')
    .maybeSingle();
  return data;
}

export interface ChatRequestState {
  request: DirectChatRequest | null;
  /** The other side has refused to talk, and the backend takes nothing more from the user. */
  isDeclined: boolean;
}

/** What stands between the two people of a direct chat. */
export async function loadChatRequestState(conversationId: string): Promise<ChatRequestState> {
  const [request, declined] = await Promise.all([
    loadPendingChatRequest(conversationId),
    supabase.rpc('is_chat_declined', { p_conversation_id: conversationId }),
  ]);
  return { request, isDeclined: declined.data === true };
}
