/*
 * Turns whatever a failed account action gave, be it a string, an error object or nothing, into
 * one sentence in the reader's language. A known code decides first, then signs of a lost
 * connection, then the message itself if it is a sentence fit to show. What remains gets the
 * caller's fallback.
 */
import { hasCyrillic } from '../errors/errorCodes.ts';
import { isEnglishSentence, translateSentence } from '../i18n/sentences.ts';
import { tx } from '../i18n/translate.ts';
import { AUTH_FORM_MESSAGES } from './authForm.ts';

/** Refusals of the account service by their code. The sign-in screen looks for «не подтвержд» to ask for the code. */
const REFUSAL_TEXTS: Readonly<Record<string, string>> = {
  invalid_credentials: 'Неверная почта или пароль.',
  email_not_confirmed: 'Почта ещё не подтверждена. Введите код из письма.',
  over_request_rate_limit: 'Слишком много попыток. Подождите несколько минут и попробуйте снова.',
  weak_password: AUTH_FORM_MESSAGES.passwordShort,
  same_password: 'Новый пароль должен отличаться от прежнего.',
  email_exists: 'Эта почта уже занята другим аккаунтом.',
  user_already_exists: 'Эта почта уже занята другим аккаунтом.',
  email_address_invalid: AUTH_FORM_MESSAGES.emailInvalid,
  refresh_token_not_found: 'Сессия истекла — войдите снова',
  session_not_found: 'Сессия истекла — войдите снова',
};

const NO_CONNECTION = 'Нет связи с сервером. Проверьте интернет и попробуйте ещё раз.';

/** A failed account action in words for the user; the fallback, already translated, where the failure says nothing. */
export function errorToText(failure: unknown, fallback: string): string {
  if (typeof failure === 'string') return isWorded(failure) ? translateSentence(failure) : fallback;
  // Null and undefined become an empty object, so they pass every check below and end at the
  // fallback.
  const { code, name, message } = (failure ?? {}) as { code?: unknown; name?: unknown; message?: unknown };
  const text = typeof message === 'string' ? message : '';
  // These two codes need the message as well, for the seconds or the address in it, so they can't
  // be plain entries of the table.
  if (code === 'over_email_send_rate_limit') return mailLimitText(text);
  if (code === 'link_of_another_account') return othersLinkText(text);
  // `Object.hasOwn` keeps a code such as `toString` from matching an inherited property.
  if (typeof code === 'string' && Object.hasOwn(REFUSAL_TEXTS, code)) return tx(REFUSAL_TEXTS[code]);
  // Browsers word a failed fetch differently, hence the three patterns beside the error's name.
  if (name === 'AuthRetryableFetchError' || /failed to fetch|load failed|networkerror/i.test(text))
    return tx(NO_CONNECTION);
  return isWorded(text) ? translateSentence(text) : fallback;
}

/** Also in English: an earlier call may have translated it. */
const isWorded = (text: string): boolean => hasCyrillic(text) || isEnglishSentence(text);

/**
 * Takes the first address in the message, ending it before a space or comma; without one the
 * placeholder is filled with an empty text.
 */
function othersLinkText(message: string): string {
  const address = message.match(/\S+@[^\s,]+/)?.[0] ?? '';
  return tx(
    'Ссылка пришла на {address}, а вы вошли в другой аккаунт. Выйдите из него и перейдите по ссылке ещё раз или откройте её в другом браузере.',
    { address },
  );
}

/**
 * A message with "42 seconds" gives 42 as `n`; one without a number gets the text that speaks of a
 * minute.
 */
function mailLimitText(message: string): string {
  const seconds = message.match(/(\d+) seconds?/)?.[1];
  if (!seconds) return tx('Письмо уже отправлено. Следующее можно попросить через минуту.');
  return tx('Письмо уже отправлено. Следующее можно попросить через {n} с.', { n: seconds });
}
