/*
 * Turns support tickets that are not mailed yet into the shape of kept mails, so that the mail
 * page can list both together. The database gives the rows, and each gets its subject, its text
 * and signed links to its files. Reading changes nothing in the table, so a ticket appears again
 * until its mailed_at is set.
 */
import { html } from 'hono/html';
import { type Ticket, ticketSubject, ticketText } from '../../supabase/functions/jobs/ticketMail.ts';
import type { ServerContext } from '../context.ts';
import { hasTable } from '../database/hasTable.ts';
import { signAddress } from '../storage/signedAddress.ts';
import type { KeptMail } from './keptMails.ts';

const SHOWN_AT_MOST = 100;
const HOUR_IN_SECONDS = 3600;

/** Letters to support stay in their table until there is a mail server to take them. The newest first. */
export async function readSupportLetters(context: ServerContext): Promise<KeptMail[]> {
  const { database } = context;
  const table = 'public.support_tickets';
  if (!(await hasTable(database, table))) return [];
  const waiting = await database.query<Ticket & { created_at: string | Date }>(
    `select * from ${table} where mailed_at is null order by created_at desc limit ${SHOWN_AT_MOST}`,
    [],
  );
  // The letters are made at the same time but keep the order of the rows. If one of them fails,
  // the whole reading fails.
  return Promise.all(
    waiting.rows.map(async (ticket) => ({
      id: `D-${ticket.number}`,
      sentAt: new Date(ticket.created_at).toISOString(),
      to: context.settings.supportEmail ?? 'Поддержка',
      subject: ticketSubject(ticket),
      html: String(await letterOf(context, ticket)),
    })),
  );
}

async function letterOf({ secrets, url }: ServerContext, ticket: Ticket) {
  const server = { role: 'service_role', claims: {} } as const;
  const links = ticket.files.map(async ({ name, path }) => {
    // Signed anew at each reading, so the hour begins when the page is opened.
    const address = await signAddress(secrets, { bucket: 'support', name: path }, server, HOUR_IN_SECONDS);
    return html`<p><a href="${url}/storage/v1${address}">${name}</a></p>`;
  });
  return html`<div style="padding: 16px; font: 15px/1.45 system-ui, sans-serif">
    <p style="white-space: pre-wrap">${ticketText(ticket)}</p>${await Promise.all(links)}
  </div>`;
}
