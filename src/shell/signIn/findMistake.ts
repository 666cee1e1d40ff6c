/*
 * Checks the typed texts before a request is made and reports one mistake at most, together with
 * its field. The panel selects the checks, and on the main panel the mode does too; the small
 * finders each judge one field and return null when it passes. Their order matters, because the
 * form marks and focuses the field that is reported first.
 */
import { AUTH_FORM_MESSAGES, isValidEmail } from '../../core/auth/authForm.ts';
import type { SignInMode, SignInPanel } from './signInStart.ts';

export interface SignInFields {
  email: string;
  password: string;
  fullName: string;
  code: string;
  newPassword: string;
}

export interface Mistake {
  field: keyof SignInFields;
  /** Russian; shown in the user's language. */
  text: string;
}

const SHORTEST_PASSWORD = 6;

/** The first thing that keeps the form of a panel from being sent. */
export function findMistake(panel: SignInPanel, mode: SignInMode, fields: SignInFields): Mistake | null {
  if (panel === 'reset') return findShortPassword('newPassword', fields);
  if (panel === 'email-otp') return findWrongCode(fields);
  const wrongEmail = findWrongEmail(fields);
  if (wrongEmail || panel === 'forgot') return wrongEmail;
  // Signing in asks only that the password isn't blank: `abc` passes here, while signing up
  // refuses it as too short.
  if (mode === 'signin') return fields.password.trim() ? null : mistake('password', 'passwordRequired');
  return fields.fullName.trim() ? findShortPassword('password', fields) : mistake('fullName', 'nameRequired');
}

function findWrongEmail({ email }: SignInFields): Mistake | null {
  if (!email.trim()) return mistake('email', 'emailRequired');
  return isValidEmail(email) ? null : mistake('email', 'emailInvalid');
}

function findShortPassword(field: 'password' | 'newPassword', fields: SignInFields): Mistake | null {
  // The text is measured untrimmed, so spaces count: a length of 5 is refused, 6 passes.
  return fields[field].length < SHORTEST_PASSWORD ? mistake(field, 'passwordShort') : null;
}

function findWrongCode({ code }: SignInFields): Mistake | null {
  if (!code) return mistake('code', 'emailOtpRequired');
  // Exactly six digits and nothing around them: `012345` passes, `12345` and `123 456` don't.
  return /^\d{6}$/.test(code) ? null : mistake('code', 'emailOtpInvalid');
}

function mistake(field: Mistake['field'], message: keyof typeof AUTH_FORM_MESSAGES): Mistake {
  return { field, text: AUTH_FORM_MESSAGES[message] };
}
