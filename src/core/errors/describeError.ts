import { isEnglishSentence, translateSentence } from '../i18n/sentences.ts';
import { tx } from '../i18n/translate.ts';
import { ONLINE_ONLY_MESSAGE } from '../offline/teamGuard.ts';
import { classifyErrorCode, hasCyrillic, userMessageForError } from './errorCodes.ts';
import { NOTHING_SENT } from './networkFailure.ts';

const DEVICE_ERRORS = ['NotFoundError', 'NotAllowedError', 'NotReadableError', 'QuotaExceededError'];
const UNKNOWN = 'Не получилось выполнить действие. Попробуйте ещё раз';

/** What backends, browsers and storages say in English, by the words that give it away. The first hit wins. */
const TECHNICAL: readonly [RegExp, string][] = [
  [/quota|full disk/, 'На устройстве закончилось место. Освободите его и попробуйте ещё раз'],
  [/abort/, 'Запрос прервался. Попробуйте ещё раз'],
  [/invalid input|timestamp|date\/time|type date/, 'Не поняла дату. Напишите срок как 28.08.2026 или «завтра».'],
  [/could not find the.*column|schema cache/s, 'Не получилось сохранить запись. Повтори ещё раз.'],
  [/jwt|session|auth|expired|invalid token/, 'Сессия истекла — войдите снова'],
  [/payload too large|too large|maximum/, 'Файл слишком большой'],
  [/mime|type not|not allowed/, 'Этот тип файла сейчас нельзя загрузить'],
  [/storage/, 'Не удалось сохранить файл'],
];

/** Turns any failure, a thrown value or an error text, into one short sentence for the user. */
export function describeError(failure: unknown): string {
  const text = errorText(failure);
  const lower = text.toLowerCase();
  if (!text) return tx(UNKNOWN);
  if (isEnglishSentence(text)) return text;
  if (lower.includes('собеседника написать') || lower.includes('ключ шифрования чата')) {
    return tx('Не удалось расшифровать переписку. Нажмите «Попробовать снова».');
  }
  if (text.includes(NOTHING_SENT)) return tx(ONLINE_ONLY_MESSAGE);
  const code = classifyErrorCode(text);
  if (code && code !== 'validation') return userMessageForError(text);
  if (hasCyrillic(text)) return translateSentence(text);
  return tx(TECHNICAL.find(([pattern]) => pattern.test(lower))?.[1] ?? UNKNOWN);
}

/** A refused device and a full one are told by the error's name; its message differs from browser to browser. */
function errorText(failure: unknown): string {
  if (typeof failure === 'string') return failure.trim();
  const { name, message } = (failure ?? {}) as { name?: unknown; message?: unknown };
  const text = typeof message === 'string' ? message.trim() : '';
  return DEVICE_ERRORS.includes(String(name)) ? `${name}: ${text}` : text;
}
