import { supabase } from '../../../core/backend/client.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { isUuid, newUuid } from '../../../core/records/ids.ts';
import { cleanAttachments } from '../../../core/tasks/cardThread.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import type { PendingAction } from '../../engine/actions/chatRecords.ts';
import { type AssistantThread, isPlaceholder, type ThreadMessage } from './assistantThread.ts';

/** A message made on this device. Its id is final, so sending it again stores no second row. */
export function newMessage(
  thread: AssistantThread,
  fields: Pick<ThreadMessage, 'role' | 'content'> & Partial<ThreadMessage>,
): ThreadMessage {
  return {
    id: newUuid(),
    mode: null,
    proposed_actions: null,
    attachments: null,
    workspace_id: thread.workspaceId,
    created_at: currentTime().toISOString(),
    unsent: true,
    ...fields,
  };
}

/**
 * Stores the message as the thread holds it by then, and tells whether the backend has it. One that could not be
 * stored stays in the thread, marked as unsent. `keepsTime` is for those: they belong where they were written.
 */
export function storeMessage(thread: AssistantThread, messageId: string, { keepsTime = false } = {}): Promise<boolean> {
  return thread.inTurn(messageId, async () => {
    const message = thread.find(messageId);
    if (!message || isPlaceholder(message)) return false;
    const stamp = isBrowserOffline() ? null : await writeMessage(thread, message, keepsTime);
    thread.patch(messageId, () => (stamp ? { unsent: false, created_at: stamp } : { unsent: true }));
    return stamp !== null;
  });
}

/** Sends what was written without a network. */
export async function storeUnsentMessages(thread: AssistantThread): Promise<void> {
  const waiting = thread.messages.filter(({ id, unsent }) => unsent && !thread.writing.includes(id));
  for (const { id } of waiting) await storeMessage(thread, id, { keepsTime: true });
}

/** The row's time stamp; null when the write failed. */
async function writeMessage(
  thread: AssistantThread,
  message: ThreadMessage,
  keepsTime: boolean,
): Promise<string | null> {
  const { id, role, content, mode, word_not_found, created_at } = message;
  // An object address dies with the page.
  const files = cleanAttachments(message.attachments).filter(({ url }) => !url.startsWith('blob:'));
  const fields = { content, mode, attachments: files.length > 0 ? files : null };
  if (message.unsent) {
    // Actions first: whoever sees the message finds their rows, and two devices can't each make their own.
    if (!(await storeActions(thread, id, message.proposed_actions ?? []))) return null;
    const row = { id, role, ...fields, word_not_found, ...ownerOf(thread), ...(keepsTime && { created_at }) };
    const { data, error } = await supabase
      .from('chat_messages')
      .upsert(row, { ignoreDuplicates: true })
      .select('created_at');
    if (error) return null;
    if (data.length > 0) return data[0].created_at;
  }
  // The service may have stored an unsent message itself, with its request and under the time of that.
  const stamp = keepsTime && { created_at };
  const { error } = await supabase
    .from('chat_messages')
    .update({ ...fields, ...stamp })
    .eq('id', id);
  return error ? null : created_at;
}

/** Adds the rows that are missing. A stored row is never overwritten: another device may have decided on it. */
export async function storeActions(
  thread: AssistantThread,
  messageId: string,
  actions: readonly PendingAction[],
): Promise<boolean> {
  const rows = actions
    .filter(({ id }) => isUuid(id))
    .map(({ id, type, payload, shown_first = false, confidence, message, status, result }) => ({
      id,
      type,
      payload,
      shown_first,
      confidence,
      message,
      status,
      result,
      message_id: messageId,
      ...ownerOf(thread),
    }));
  if (rows.length === 0) return true;
  const { error } = await supabase.from('pending_actions').upsert(rows, { ignoreDuplicates: true });
  return !error;
}

const ownerOf = ({ workspaceId, userId }: AssistantThread) => ({ workspace_id: workspaceId, user_id: userId });
