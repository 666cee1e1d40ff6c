import type { User } from '@supabase/supabase-js';
import { APP_WEB_ORIGIN } from '../appIdentity.ts';
import { supabase } from '../backend/client.ts';
import { deriveAndStoreBackupKey, setSessionPassword } from '../chatKeys/backupKey.ts';
import { tx } from '../i18n/translate.ts';
import type { AccountResult } from './authContext.ts';
import { type EmailLink, type EmailLinkType, emailRedirectUrl } from './emailLinks.ts';
import { errorToText } from './errorToText.ts';
import { readCachedSession } from './restoreSession.ts';

/** The requests to the account service. None throws: what went wrong comes back as a text for the user. */
const DONE: AccountResult = { error: null };
const NO_SESSION = 'Сессия не найдена. Войдите снова.';

/** Somebody who still has to type the code of the mail. Their chat keys need the password once they are signed in. */
let unconfirmed: { email: string; password: string } | null = null;

export async function signIn(email: string, password: string): Promise<AccountResult> {
  return withChatPassword(password, tx('Не удалось войти.'), async () => {
    const { data, error } = await supabase.auth.signInWithPassword({ email, password });
    unconfirmed = error?.code === 'email_not_confirmed' ? { email, password } : null;
    if (error) throw error;
    await keepBackupKey(data.user, password);
    return DONE;
  });
}

export async function signUp(
  email: string,
  password: string,
  fullName: string,
): Promise<AccountResult & { needsConfirmation: boolean }> {
  let needsConfirmation = false;
  const { error } = await withChatPassword(password, tx('Не удалось зарегистрироваться.'), async () => {
    const { data, error } = await supabase.auth.signUp({
      email,
      password,
      options: { data: { full_name: fullName }, emailRedirectTo: returnAddress('signup') },
    });
    // The mail of an earlier try has gone out, though its answer got lost: the code in it opens the account.
    needsConfirmation = error ? error.code === 'over_email_send_rate_limit' : !data.session;
    unconfirmed = needsConfirmation ? { email, password } : null;
    if (error) throw error;
    if (data.session) await keepBackupKey(data.user, password);
    return DONE;
  });
  return { error, needsConfirmation };
}

/** The page leaves for Google when this succeeds. */
export function signInWithGoogle(): Promise<AccountResult> {
  return attempt(tx('Не удалось войти через Google.'), () =>
    supabase.auth.signInWithOAuth({ provider: 'google', options: { redirectTo: pageOrigin() } }),
  );
}

/** A code may belong to a sign-up or to a later mail; the person can't know which. */
export function verifyEmailOtp(email: string, code: string): Promise<AccountResult> {
  const mail = { email: email.trim(), token: code.trim() };
  const password = unconfirmed?.email === mail.email ? unconfirmed.password : null;
  return withChatPassword(password, tx('Неверный или устаревший код подтверждения.'), async () => {
    let answer = await supabase.auth.verifyOtp({ ...mail, type: 'signup' });
    if (answer.error) answer = await supabase.auth.verifyOtp({ ...mail, type: 'email' });
    if (answer.error && password) {
      // The answer to a good code may have got lost, or the mail's link was opened: then the password is enough.
      const { data, error } = await supabase.auth.signInWithPassword({ email: mail.email, password });
      if (!error) answer = { data, error };
    }
    if (answer.error) throw answer.error;
    if (password) {
      // The backend drops the password of an address that was signed up twice. If it stands, this is refused as the same.
      await supabase.auth.updateUser({ password });
      await keepBackupKey(answer.data.user, password);
    }
    unconfirmed = null;
    return DONE;
  });
}

/** `needsPassword`: the sign-up was made elsewhere, perhaps by somebody else, so the backend has dropped its password. */
type LinkResult = AccountResult & { needsPassword: boolean };

let linkInProgress: { token_hash: string; result: Promise<LinkResult> } | null = null;

/** A link works once, so a second call for the same one gets the first one's result. */
export function verifyEmailLink(link: EmailLink): Promise<LinkResult> {
  const { token_hash } = link;
  if (linkInProgress?.token_hash !== token_hash) linkInProgress = { token_hash, result: redeemLink(link) };
  return linkInProgress.result;
}

async function redeemLink(link: EmailLink): Promise<LinkResult> {
  let needsPassword = false;
  const { error } = await attempt(
    tx('Не удалось подтвердить ссылку из письма. Запросите письмо ещё раз.'),
    async () => {
      const answer = await supabase.auth.verifyOtp(link);
      needsPassword = 'needs_password' in (answer.data.user ?? {});
      // Who is in by that link, and follows it again, has nothing left to confirm.
      const isConfirmed =
        link.type === 'signup' && answer.error?.code === 'otp_expired' && readCachedSession() !== null;
      return isConfirmed ? { error: null } : answer;
    },
  );
  return { error, needsPassword };
}

export function resendConfirmation(email: string): Promise<AccountResult> {
  return attempt(tx('Не удалось отправить письмо ещё раз.'), () =>
    supabase.auth.resend({ type: 'signup', email, options: { emailRedirectTo: returnAddress('signup') } }),
  );
}

export function resetPassword(email: string): Promise<AccountResult> {
  return attempt(tx('Не удалось отправить письмо.'), () =>
    supabase.auth.resetPasswordForEmail(email, { redirectTo: returnAddress('recovery') }),
  );
}

/** The backup key of the current password stays on the device, so that the new password can take over the chat keys. */
export async function requestPasswordChange(user: User | null, currentPassword: string): Promise<AccountResult> {
  const checked = await verifyCurrentPassword(user, currentPassword);
  if (checked.error || !user?.email) return checked;
  await keepBackupKey(user, currentPassword);
  return resetPassword(user.email);
}

export async function changeEmail(user: User | null, newEmail: string, password: string): Promise<AccountResult> {
  const checked = await verifyCurrentPassword(user, password);
  if (checked.error) return checked;
  return attempt(tx('Не удалось сменить почту.'), () =>
    supabase.auth.updateUser({ email: newEmail }, { emailRedirectTo: returnAddress('email_change') }),
  );
}

export async function deleteAccount(user: User | null, password: string): Promise<AccountResult> {
  const checked = await verifyCurrentPassword(user, password);
  if (checked.error) return checked;
  return attempt(tx('Не удалось удалить аккаунт.'), () => supabase.rpc('delete_own_account'));
}

async function verifyCurrentPassword(user: User | null, password: string): Promise<AccountResult> {
  const email = user?.email;
  if (!email) return { error: tx(NO_SESSION) };
  return attempt(tx('Неверный пароль.'), async () => {
    const { error } = await supabase.auth.signInWithPassword({ email, password });
    // The address is the account's own: only the password can be wrong.
    return { error: error?.code === 'invalid_credentials' ? '' : error };
  });
}

async function attempt(fallback: string, request: () => PromiseLike<{ error: unknown }>): Promise<AccountResult> {
  try {
    const { error } = await request();
    return error === null ? DONE : { error: errorToText(error, fallback) };
  } catch (failure) {
    return { error: errorToText(failure, fallback) };
  }
}

/** While the request runs the chat keys may use the password; it is never stored. */
async function withChatPassword(
  password: string | null,
  fallback: string,
  request: () => Promise<AccountResult>,
): Promise<AccountResult> {
  setSessionPassword(password);
  try {
    return await attempt(fallback, request);
  } finally {
    setSessionPassword(null);
  }
}

/** Chats work without it, so a failure must not spoil a good sign-in. */
async function keepBackupKey(user: User | null, password: string): Promise<void> {
  if (user) await deriveAndStoreBackupKey(user.id, password).catch(() => undefined);
}

function returnAddress(type: EmailLinkType): string {
  return emailRedirectUrl(type, pageOrigin());
}

function pageOrigin(): string {
  return typeof location === 'undefined' ? APP_WEB_ORIGIN : location.origin;
}
