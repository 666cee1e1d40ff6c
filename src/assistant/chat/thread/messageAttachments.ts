import type { FileAttachment } from '../../../core/files/fileAttachment.ts';
import type { AssistantThread } from './assistantThread.ts';
import { storeMessage } from './storeMessage.ts';

/**
 * Shows a file on the message, else on the one that carries the action, else on the last reply. It takes the place of
 * an earlier copy of itself: a file is shown from memory first and gets its storage path later.
 */
export function addAttachmentToMessageList(
  thread: AssistantThread,
  messageId: string | null | undefined,
  actionId: string | null | undefined,
  attachment: FileAttachment,
): void {
  if (!messageId && !actionId) return;
  const message =
    thread.find(messageId) ??
    thread.carrierOf(actionId) ??
    thread.messages.findLast(({ role }) => role === 'assistant');
  if (!message) return;
  thread.patch(message.id, ({ attachments }) => {
    const others = attachments?.filter(({ url, name }) => url !== attachment.url && name !== attachment.name);
    return { attachments: [...(others ?? []), attachment] };
  });
}

/** Shows the file and stores it with its message; without a network, as soon as there is one. */
export async function attachFileToMessage(
  thread: AssistantThread,
  actionId: string | null | undefined,
  attachment: FileAttachment,
  messageId?: string | null,
): Promise<void> {
  const message = thread.find(messageId) ?? thread.carrierOf(actionId);
  if (!message) throw new Error('Не нашла сообщение, чтобы прикрепить файл');
  addAttachmentToMessageList(thread, message.id, actionId, attachment);
  await storeMessage(thread, message.id);
}
