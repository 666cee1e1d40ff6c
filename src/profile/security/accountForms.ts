/*
 * Holds the wording of the three account forms and the check of their fields before sending.
 * AccountRequest ties the two together: it names a form's texts and decides which checks apply.
 */
import { AUTH_FORM_MESSAGES, isValidEmail } from '../../core/auth/authForm.ts';

export type AccountRequest = 'password' | 'email' | 'deletion';

/**
 * The keys are the AccountRequest values, so a new request needs an entry here. The strings are
 * plain constants, and translation is left to the code that shows them.
 */
export const ACCOUNT_FORM_TEXTS = {
  password: {
    title: 'Сменить пароль',
    text: 'На текущую почту придёт письмо. Перейдите по ссылке и задайте новый пароль.',
    send: 'Отправить письмо',
    done: 'Проверьте почту',
    next: 'Перейдите по ссылке из письма и задайте новый пароль.',
  },
  email: {
    title: 'Сменить почту',
    text: 'На новый адрес придёт письмо. Пока не подтвердите ссылку, вход останется со старой почты.',
    send: 'Отправить письмо',
    done: 'Проверьте новую почту',
    next: 'Перейдите по ссылке из письма, чтобы подтвердить смену адреса.',
  },
  deletion: {
    title: 'Удалить аккаунт?',
    text: 'Личные данные, чаты и ваши команды будут удалены. Восстановить аккаунт нельзя.',
    send: 'Удалить навсегда',
    done: 'Аккаунт удалён',
    next: '',
  },
};

/** The first thing that keeps the form from being sent, untranslated. `email` is trimmed and in lower case. */
export function findAccountMistake(
  request: AccountRequest,
  { email, password }: { email: string; password: string },
  currentEmail = '',
): string | undefined {
  if (request === 'email') {
    if (!email) return AUTH_FORM_MESSAGES.emailRequired;
    if (!isValidEmail(email)) return AUTH_FORM_MESSAGES.emailInvalid;
    // Only the current address is lowered here, since the new one already comes in lower case. A
    // change of capitals alone therefore counts as the same address.
    if (email === currentEmail.toLowerCase()) return AUTH_FORM_MESSAGES.emailsSame;
  }
  // Reached for every request, for 'email' after the address has passed. A password of spaces
  // alone counts as missing, but trim serves this test only.
  return password.trim() ? undefined : AUTH_FORM_MESSAGES.passwordRequired;
}
