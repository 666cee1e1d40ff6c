import type { AssistantThread } from './assistantThread.ts';
import { newMessage, storeMessage } from './storeMessage.ts';

/** Adds a message of the assistant at the end of the thread; resolves when its write has been answered. */
export async function postAssistantNote(
  thread: AssistantThread,
  text: string,
  mode: string | null = null,
): Promise<void> {
  const content = text.trim();
  if (!thread.workspaceId || !content) return;
  const note = newMessage(thread, { role: 'assistant', content, mode });
  thread.append(note);
  await storeMessage(thread, note.id);
}

/** Rewrites a message on the screen at once. Never rejects; tells whether the backend has the new text yet. */
export async function editMessageCard(
  thread: AssistantThread,
  messageId: string | null | undefined,
  rewrite: (text: string) => string,
): Promise<boolean> {
  if (!messageId) return false;
  thread.patch(messageId, ({ content }) => ({ content: rewrite(content) }));
  return storeMessage(thread, messageId);
}

export const setMessageText = (thread: AssistantThread, messageId: string | null | undefined, text?: string | null) =>
  editMessageCard(thread, messageId, () => text?.trim() || 'Готово.');
