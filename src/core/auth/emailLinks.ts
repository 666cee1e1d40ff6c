import { APP_WEB_ORIGIN } from '../appIdentity.ts';

const EMAIL_LINK_TYPES = ['signup', 'invite', 'magiclink', 'recovery', 'email_change', 'email'] as const;
export type EmailLinkType = (typeof EMAIL_LINK_TYPES)[number];

export interface EmailLink {
  token_hash: string;
  type: EmailLinkType;
}

const DEVELOPMENT_ORIGIN = /^https?:\/\/(localhost|127\.0\.0\.1):(5173|5174|4173)\/?$/;

/** What a page address says about the mail it came from, also after its link was used up. */
export function detectEmailLinkType(hash: string, query: string): 'recovery' | 'email_change' | 'signup' | null {
  const address = `${hash} ${query}`.toLowerCase();
  if (address.includes('type=recovery') || address.includes('reset-password')) return 'recovery';
  if (address.includes('type=email_change')) return 'email_change';
  return address.includes('type=signup') ? 'signup' : null;
}

export function parseEmailLinkParams(query: string): EmailLink | null {
  const params = new URLSearchParams(query);
  const token_hash = params.get('token_hash')?.trim();
  const type = EMAIL_LINK_TYPES.find((known) => known === params.get('type')?.trim());
  return token_hash && type ? { token_hash, type } : null;
}

export function emailLinkLandingPath(type: EmailLinkType): string {
  if (type === 'recovery' || type === 'email_change') return `/?type=${type}`;
  return type === 'signup' || type === 'email' ? '/?type=signup' : '/';
}

/** Where somebody lands whose address is confirmed and whose account has no password any more. */
export const FIRST_PASSWORD_PATH = '/?type=recovery&confirmed=1';

export const asksForFirstPassword = (query: string): boolean => new URLSearchParams(query).has('confirmed');

/** Where the link of a mail leads back to: the public address, except on a developer's own machine. */
export function emailRedirectUrl(type: EmailLinkType, origin: string): string {
  const base = DEVELOPMENT_ORIGIN.test(origin) ? origin.replace(/\/$/, '') : APP_WEB_ORIGIN;
  return `${base}/?type=${type === 'recovery' || type === 'email_change' ? type : 'signup'}`;
}
