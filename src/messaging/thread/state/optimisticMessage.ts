import { tx } from '../../../core/i18n/translate.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import type { ChatMessage, ReplyReference } from '../../data/messageTypes.ts';
import type { SendMessageInput } from '../../data/sendMessage.ts';

/** A message as it is handed to the backend, with the id that it will have there. */
export type OutgoingMessage = SendMessageInput & { id: string; files: readonly File[] };

/** The same before and after a message is stored, so its bubble and a playing note stay mounted. */
export const storedIdOf = (id: string): string => id.replace(/^tmp-/, '');

/** What the feed shows while a message is being sent. Each file gets an object URL. */
export function optimisticMessage(outgoing: OutgoingMessage): ChatMessage {
  const { id, conversationId, workspaceId, authorId, authorName, files, ...body } = outgoing;
  return {
    ...body,
    id: `tmp-${id}`,
    conversation_id: conversationId,
    workspace_id: workspaceId ?? null,
    author_id: authorId,
    author_name: authorName,
    ciphertext: '',
    nonce: 'plain',
    created_at: currentTime().toISOString(),
    attachments: files.map((file) => ({
      name: file.name,
      type: file.type,
      size: file.size,
      path: URL.createObjectURL(file),
      nonce: 'plain',
    })),
  };
}

/** Stands for a message in a quote. */
export function quoteText(message: ChatMessage, videoNoteLabel = tx('Кружок')): string {
  if (message.isVideoNote) return `📹 ${videoNoteLabel}`;
  return message.text || `📎 ${tx('Вложение')}`;
}

export function replyReference(message: ChatMessage): ReplyReference {
  const { id, author_name, isVideoNote } = message;
  return { id, authorName: author_name || tx('Участник'), text: quoteText(message), isVideo: isVideoNote };
}
