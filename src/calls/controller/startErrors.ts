/*
 * Sorts whatever made a call fail into a kind, and gives the translated title and body for that
 * kind. The kind comes from matching the error's name and message against `SIGNS`, from top to
 * bottom.
 */
import { tx } from '../../core/i18n/translate.ts';

export type CallStartErrorKind = 'no_mic' | 'no_permission' | 'peer_offline' | 'connect' | 'unknown';

/** Browsers name the same failure differently. The first that matches holds: «device not found» contains "ice" too. */
const SIGNS: [CallStartErrorKind, RegExp][] = [
  ['no_mic', /notfound|overconstrained|requested device not found|микрофон недоступен|нет микрофон/i],
  ['no_permission', /notallowed|securityerror|denied|разрешен/i],
  ['peer_offline', /offline|не в сети/i],
  ['connect', /ice|сигнал не пришёл|failed to set|connection/i],
];

const START_ERROR_TEXTS: Record<CallStartErrorKind, string> = {
  no_mic: 'Не найден микрофон или камера.',
  no_permission: 'Нет доступа к микрофону. Проверьте разрешения приложения и попробуйте ещё раз.',
  peer_offline: 'Участник сейчас не в сети.',
  connect: 'Не удалось установить соединение. Попробуйте ещё раз.',
  unknown: 'Не найден микрофон или нет доступа к нему. Проверьте разрешения приложения и попробуйте ещё раз.',
};

export function classifyCallStartError(error: unknown): CallStartErrorKind {
  // `Object()` turns null and undefined into an empty object, so destructuring them does not
  // throw.
  const { name = '', message = '' } = Object(error) as Partial<Error>;
  const text = typeof error === 'object' ? `${name} ${message}` : String(error);
  // A `NotAllowedError` without a message gives 'no_permission' through its name alone. Null
  // leaves just a space to search, matches nothing and ends as 'unknown'.
  return SIGNS.find(([, sign]) => sign.test(text))?.[0] ?? 'unknown';
}

export function callStartErrorText(kind: CallStartErrorKind): { title: string; body: string } {
  return { title: tx('Не удалось начать звонок'), body: tx(START_ERROR_TEXTS[kind]) };
}
