/*
 * Mails the tickets that the database hands out, one after another. For each it fetches the
 * attachments, sends the mail and then notes the time in the ticket's row; a failure on the way is
 * logged and leaves the rest of the list untouched.
 */
import type { SupabaseClient } from '@supabase/supabase-js';
import { createTransport, type SendMailOptions, type Transporter } from 'nodemailer';
import { type Ticket, ticketSubject, ticketText } from './ticketMail.ts';

const MAIL_ADDRESS = /^[^\s@<>,;:"]+@[^\s@<>,;:"]+\.[^\s@<>,;:"]+$/;

/** Mails each new ticket to support, once. Without mail settings tickets wait in their table. */
export async function mailTickets(backend: SupabaseClient): Promise<void> {
  const { SMTP_HOST, SMTP_PORT, SMTP_USER, SMTP_PASSWORD, MAIL_FROM, SUPPORT_EMAIL } = process.env;
  if (!SMTP_HOST || !MAIL_FROM || !SUPPORT_EMAIL) return;
  // An empty setting counts as missing. On port 465 encryption starts at once, on others the
  // connection begins plain.
  const port = Number(SMTP_PORT || 465);
  const mailer = createTransport({
    host: SMTP_HOST,
    port,
    secure: port === 465,
    auth: SMTP_USER ? { user: SMTP_USER, pass: SMTP_PASSWORD } : undefined,
  });

  const { data } = await backend.rpc('take_unsent_tickets').throwOnError();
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
  // One failed download rejects them all, so no mail leaves without its files.
  const attachments = await Promise.all(
    ticket.files.map(async ({ name, path }) => {
      const { data, error } = await backend.storage.from('support').download(path);
      // Storage returns its errors, so this one has to be thrown by hand.
      if (error) throw new Error(error.message);
      return { filename: name, content: Buffer.from(await data.arrayBuffer()) };
    }),
  );
  await mailer.sendMail({
    ...addresses,
    subject: ticketSubject(ticket),
    text: ticketText(ticket),
    replyTo: MAIL_ADDRESS.test(ticket.contact) ? ticket.contact : undefined,
    attachments,
  });
  // Noted only after the mail server took the mail; the other way round, a failed mail would be
  // lost.
  await backend
    .from('support_tickets')
    .update({ mailed_at: new Date().toISOString() })
    .eq('number', ticket.number)
    .throwOnError();
}
