/*
 * Builds the subject and the plain text of the mail about a support ticket: the message first,
 * then one labelled line for each fact that is known.
 */
import { SUPPORT_TOPICS } from '../../../src/profile/support/supportTopics.ts';

/** A row of `support_tickets`. */
export interface Ticket {
  user_id: string;
  id: string;
  number: number;
  topic: string;
  contact: string;
  message: string;
  workspace_id: string | null;
  workspace_name: string | null;
  diagnostics: { version?: string; platform?: string } | null;
  files: { name: string; path: string }[];
}

export function ticketSubject({ number, topic }: Ticket): string {
  return `D-${number}: ${SUPPORT_TOPICS.find(({ value }) => value === topic)?.label}`;
}

export function ticketText({ contact, message, user_id, workspace_id, workspace_name, diagnostics }: Ticket): string {
  const facts = [
    ['Контакт', contact],
    ['Пользователь', user_id],
    ['Пространство', workspace_id && `${workspace_name} (${workspace_id})`],
    ['Версия', diagnostics?.version],
    ['Устройство', diagnostics?.platform],
  ];
  // Facts that are null, undefined or empty lose their line. A ticket without workspace and
  // diagnostics keeps just the contact and the user.
  const lines = facts.filter(([, value]) => value).map(([label, value]) => `${label}: ${value}`);
  return `${message}\n\n${lines.join('\n')}\n`;
}
