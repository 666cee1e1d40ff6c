import type { SupabaseClient } from '@supabase/supabase-js';
import { createTransport, type SendMailOptions, type Transporter } from 'nodemailer';

/** A row of `support_tickets`. */
interface Ticket {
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

const MAIL_ADDRESS = /^[^\s@<>,;:"]+@[^\s@<>,;:"]+\.[^\s@<>,;:"]+$/;

/** Mails each new ticket to support, once. Without mail settings tickets wait in their table. */
export async function mailTickets(backend: SupabaseClient): Promise<void> {
  const { SMTP_HOST, SMTP_PORT, SMTP_USER, SMTP_PASSWORD, MAIL_FROM, SUPPORT_EMAIL } = process.env;
  if (!SMTP_HOST || !MAIL_FROM || !SUPPORT_EMAIL) return;
  const port = Number(SMTP_PORT || 465);
  const mailer = createTransport({
    host: SMTP_HOST,
    port,
    secure: port === 465,
    auth: SMTP_USER ? { user: SMTP_USER, pass: SMTP_PASSWORD } : undefined,
  });

  const { data, error } = await backend.rpc('take_unsent_tickets');
  if (error) throw new Error(error.message);
  for (const ticket of data as Ticket[]) {
    // One that cannot be sent now must not hold up the others. It is due again when its lease ends.
    await mailTicket(backend, mailer, ticket, { from: MAIL_FROM, to: SUPPORT_EMAIL }).catch((error: Error) =>
      console.error(`ticket D-${ticket.number} was not mailed: ${error.message}`),
    );
  }
}

async function mailTicket(
  backend: SupabaseClient,
  mailer: Transporter,
  ticket: Ticket,
  addresses: Pick<SendMailOptions, 'from' | 'to'>,
): Promise<void> {
  const attachments = await Promise.all(
    ticket.files.map(async ({ name, path }) => {
      const { data, error } = await backend.storage.from('support').download(path);
      if (error) throw new Error(error.message);
      return { filename: name, content: Buffer.from(await data.arrayBuffer()) };
    }),
  );
  await mailer.sendMail({
    ...addresses,
    subject: `D-${ticket.number}: ${TOPICS[ticket.topic]}`,
    text: ticketText(ticket),
    replyTo: MAIL_ADDRESS.test(ticket.contact) ? ticket.contact : undefined,
    attachments,
  });
  const { error } = await backend
    .from('support_tickets')
    .update({ mailed_at: new Date().toISOString() })
    .eq('number', ticket.number);
  if (error) throw new Error(error.message);
}

function ticketText({ contact, message, user_id, workspace_id, workspace_name, diagnostics }: Ticket): string {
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
