import { createHmac } from 'node:crypto';
import type { ServerContext } from '../context.ts';
import { GrowingPauses } from '../growingPauses.ts';
import { type MailOutbox, openOutbox } from '../mail/outbox.ts';
import { type AccountSettings, readAccountSettings } from './accountSettings.ts';
import { MailPace, NEW_PASSWORDS, WrongTries } from './limits.ts';

/** What the requests of this API share. */
export interface AccountService {
  context: ServerContext;
  settings: AccountSettings;
  mails: MailOutbox;
  mailPace: MailPace;
  wrongTries: WrongTries;
  /** By the network or the account that they come from. */
  newPasswords: GrowingPauses;
}

export function createAccountService(context: ServerContext): AccountService {
  const settings = readAccountSettings(context.settings.backendDir);
  return {
    context,
    settings,
    mails: openOutbox(context.settings),
    mailPace: new MailPace(settings.mailInterval),
    wrongTries: new WrongTries(),
    newPasswords: new GrowingPauses(NEW_PASSWORDS),
  };
}

/** Useless without the signing key: whoever reads the database alone can neither use nor guess what it stands for. */
export function seal(service: AccountService, text: string): string {
  return createHmac('sha256', service.context.secrets.jwtSecret).update(`account:${text}`).digest('base64url');
}
