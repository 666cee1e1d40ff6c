import { detectEmailLinkType, parseEmailLinkParams } from '../../core/auth/emailLinks.ts';

export type SignInMode = 'signin' | 'signup';
export type SignInPanel = 'main' | 'email-otp' | 'forgot' | 'reset';
type PageAddress = Pick<Location, 'hash' | 'search'>;

export function startMode({ search }: PageAddress): SignInMode {
  const query = new URLSearchParams(search);
  return query.get('signup') === '1' || query.get('mode') === 'signup' ? 'signup' : 'signin';
}

/** While a mail's link is still being verified, nobody knows yet whether it leads to a new password. */
export function startPanel({ hash, search }: PageAddress): SignInPanel {
  if (parseEmailLinkParams(search)) return 'main';
  return detectEmailLinkType(hash, search) === 'recovery' ? 'reset' : 'main';
}

/** Why a sign-in through Google failed; it comes back behind the # of the address. */
export function readGoogleRefusal({ hash }: PageAddress): string | null {
  const answer = new URLSearchParams(hash.replace(/^#/, ''));
  return answer.get('error') && (answer.get('error_description') ?? '');
}
