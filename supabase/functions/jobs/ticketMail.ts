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

const TOPICS: Record<string, string> = {
  bug: 'Ошибка в работе',
  feature: 'Идея / Пожелание',
  migration: 'Перенос данных',
  legal: 'Оферта и документы',
  other: 'Другой вопрос',
};

export const ticketSubject = ({ number, topic }: Ticket): string => `D-${number}: ${TOPICS[topic]}`;

export function ticketText({ contact, message, user_id, workspace_id, workspace_name, diagnostics }: Ticket): string {
  const facts = [
    ['Контакт', contact],
    ['Пользователь', user_id],
    ['Пространство', workspace_id && `${workspace_name} (${workspace_id})`],
    ['Версия', diagnostics?.version],
    ['Устройство', diagnostics?.platform],
  ];
  const lines = facts.filter(([, value]) => value).map(([label, value]) => `${label}: ${value}`);
  return `${message}\n\n${lines.join('\n')}\n`;
}
