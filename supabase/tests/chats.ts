import { randomUUID } from 'node:crypto';
import { dataOf, type Person } from './people.ts';

/** Sends a message as the client does. */
export function say(person: Person, chat: string, text: string, more: Record<string, unknown> = {}) {
  return person.client.from('team_chat_messages').insert({
    id: randomUUID(),
    conversation_id: chat,
    author_id: person.id,
    author_name: 'Участник',
    ciphertext: messageBody(text),
    nonce: 'plain',
    notify_preview: text,
    ...more,
  });
}

export function messageBody(text: string, more: Record<string, unknown> = {}): string {
  return JSON.stringify({ text, attachments: [], ...more });
}

/** Type, title and body of what the person has not read yet, oldest first. */
export async function unreadNotices(person: Person): Promise<string[][]> {
  const unread = person.client.from('notifications').select('type, title, body').eq('is_read', false);
  return (await dataOf(unread.order('created_at'))).map(({ type, title, body }) => [type, title, body]);
}
