import { supabase } from '../../core/backend/client.ts';
import { distinctIds } from '../../core/records/ids.ts';
import { parseReactions } from './messageBody.ts';
import type { ReactionMap } from './messageTypes.ts';

/** All of them or none; the backend decides whose messages the user may delete. */
export async function deleteMessagesForAll(messageIds: readonly string[]): Promise<void> {
  const ids = distinctIds(messageIds);
  if (ids.length === 0) return;
  let { error } = await supabase.rpc('soft_delete_team_chat_messages', { p_message_ids: ids });
  if (error && ids.length === 1 && /could not find the function|PGRST202/i.test(error.message)) {
    ({ error } = await supabase.rpc('soft_delete_team_chat_message', { p_message_id: ids[0] }));
  }
  if (error) throw new Error(error.message || 'Сообщения нельзя удалять');
}

export async function hideMessagesForMe(messageIds: readonly string[]): Promise<void> {
  const ids = distinctIds(messageIds);
  if (ids.length > 0) await supabase.rpc('hide_team_chat_messages', { p_message_ids: ids }).throwOnError();
}

/** Gives all reactions of the message as they are then. With `isOn`, a repeated request changes nothing more. */
export async function toggleMessageReaction(reaction: {
  messageId: string;
  emoji: string;
  isOn?: boolean;
}): Promise<ReactionMap> {
  const { messageId: p_message_id, emoji: p_emoji, isOn: p_is_on } = reaction;
  const { data } = await supabase.rpc('toggle_team_chat_reaction', { p_message_id, p_emoji, p_is_on }).throwOnError();
  return parseReactions(data) ?? {};
}
