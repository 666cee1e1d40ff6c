import type { Statements } from '../database/types.ts';
import type { AccountService } from './accountService.ts';
import type { MailKind } from './accountSettings.ts';
import { issueToken } from './oneTimeTokens.ts';
import { chooseReturnAddress } from './returnAddress.ts';

function escapeHtml(text: string): string {
  const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };
  return text.replace(/[&<>"']/g, (sign) => entities[sign]);
}

/** Templates write values as `{{ .Name }}`. */
function fillTemplate(html: string, values: Record<string, string>): string {
  return html.replace(/\{\{\s*\.(\w+)\s*\}\}/g, (_, name: string) => escapeHtml(values[name] ?? ''));
}

const LINK_TYPE: Record<MailKind, string> = {
  confirmation: 'signup',
  recovery: 'recovery',
  email_change: 'email_change',
};

/** Makes the permission within the caller's transaction. The mail itself leaves by `post`, once that has held. */
export async function writeMail(
  service: AccountService,
  statements: Statements,
  { userId, to, kind, redirectTo }: { userId: string; to: string; kind: MailKind; redirectTo?: string },
): Promise<{ post(): void }> {
  const { settings, context, mails } = service;
  const token = await issueToken(service, statements, userId, kind);
  const address = chooseReturnAddress(redirectTo, context.appOrigin, settings.returnAddresses);
  const page = address.replace(/[?#].*$/s, '').replace(/\/$/, '');
  const { subject, html } = settings.templates[kind];
  const values = {
    Token: token.code,
    TokenHash: token.link,
    // The templates go on with `&token_hash=`. Whoever asks for the mail of somebody else puts no other token before it.
    RedirectTo: `${page}/?type=${LINK_TYPE[kind]}`,
    Email: to,
    SiteURL: context.appOrigin,
  };
  return { post: () => mails.post({ to, subject, html: fillTemplate(html, values) }) };
}
