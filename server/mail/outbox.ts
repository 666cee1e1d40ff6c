import { createTransport } from 'nodemailer';
import type { Settings } from '../settings.ts';
import { keepMail } from './keptMails.ts';

export interface Mail {
  to: string;
  subject: string;
  html: string;
}

export interface MailOutbox {
  /** Returns at once: how long a mail takes must not tell whether an address has an account. */
  post(mail: Mail): void;
}

// A mail server that is restarted, or that asks to come back later, gets the mail all the same.
const RETRY_AFTER = [10_000, 60_000, 300_000];

export function openOutbox({ smtpUrl, mailFrom, dataDir }: Settings): MailOutbox {
  if (!smtpUrl) return { post: (mail) => keepMail(dataDir, mail) };

  const transport = createTransport(smtpUrl, { from: mailFrom });
  async function send(mail: Mail, attempt = 0): Promise<void> {
    try {
      await transport.sendMail(mail);
    } catch (error) {
      const wait = RETRY_AFTER[attempt];
      const { code, responseCode } = error as { code?: string; responseCode?: number };
      const outcome = wait ? `next try in ${wait / 1000} s` : 'given up';
      // The words of a mail server often repeat the address, which has no place in a log.
      console.error(`A mail was not sent (${responseCode ?? code ?? 'unknown reason'}), ${outcome}`);
      if (wait) setTimeout(() => send(mail, attempt + 1), wait).unref();
    }
  }
  return { post: (mail) => void send(mail) };
}
