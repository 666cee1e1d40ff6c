/*
 * Replaces the body of a stored message. An edit that changes nothing ends early and an offline
 * device fails before any request; otherwise the body is encoded anew, written under a time limit
 * and announced as `msg_edit`. The announcement comes only after the backend has returned the row,
 * so a refused edit is not published.
 */
import { supabase } from '../../core/backend/client.ts';
import { OFFLINE_SEND_ERROR, withAbortingTimeout } from '../../core/backend/withTimeout.ts';
import { isBrowserOffline } from '../../core/offline/connectivity.ts';
import { currentTime } from '../../core/time/currentTime.ts';
import { isVideoNoteName } from './attachmentNames.ts';
import { encodeMessageBody } from './messageEncode.ts';
import { sameMessageContent } from './messageRules.ts';
import type { ChatMessageRow, MessageContent, MessageExtras } from './messageTypes.ts';
import { publishStoredMessage } from './publishMessage.ts';

/** The whole body is replaced: an extra that is not passed again, such as the reply, is gone. */
export interface EditMessageInput extends MessageContent, MessageExtras {
  messageId: string;
  /** The message as it is shown. */
  previous?: MessageContent;
}

/** Null when the edit changes nothing. */
export async function editConversationMessage(input: EditMessageInput): Promise<ChatMessageRow | null> {
  // Reactions or `burnAt` force a write even when the content is the same; without `previous`
  // nothing is compared.
  if (input.previous && sameMessageContent(input.previous, input) && !input.reactions && !input.burnAt) return null;
  if (isBrowserOffline()) throw new Error(OFFLINE_SEND_ERROR);
  return withAbortingTimeout((signal) => storeMessageEdit(input, signal));
}

async function storeMessageEdit(input: EditMessageInput, signal: AbortSignal): Promise<ChatMessageRow> {
  const isVideoNote = input.isVideoNote || input.attachments.some(({ name }) => isVideoNoteName(name));
  const { ciphertext, nonce } = encodeMessageBody({ ...input, isVideoNote });
  const edited_at = currentTime().toISOString();
  const update = (columns: Partial<ChatMessageRow>) =>
    supabase
      .from('team_chat_messages')
      .update(columns)
      .eq('id', input.messageId)
      .select()
      .abortSignal(signal)
      .maybeSingle();

  let answer = await update({ ciphertext, nonce, edited_at });
  // A backend without the `edited_at` column refuses the whole update, so it is repeated without
  // the time.
  const lacksEditTime = /edited_at|column/.test(answer.error?.message ?? '');
  if (lacksEditTime) answer = await update({ ciphertext, nonce });
  // `maybeSingle` gives no data and no error when no row was updated, so missing data counts as
  // failure.
  if (!answer.data) {
    throw new Error(answer.error?.message || (lacksEditTime ? 'Не удалось изменить' : 'Не удалось изменить сообщение'));
  }
  // The time could not be stored, but the returned row still carries it.
  const row = lacksEditTime ? { ...answer.data, edited_at } : answer.data;
  publishStoredMessage(row, 'msg_edit');
  return row;
}
