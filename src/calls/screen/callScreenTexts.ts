/*
 * Turns the state of a call into its status line and the smaller hint above the keys.
 */
import { tx } from '../../core/i18n/translate.ts';
import type { CallKind, CallState } from '../../core/navigation/callContext.ts';
import { incomingCallText } from '../media/callNotification.ts';

export function callStatusText({ phase, liveAt }: CallState, kind: CallKind): string {
  if (phase === 'in') return incomingCallText(kind);
  if (phase === 'live') return kind === 'video' ? tx('Видеозвонок') : tx('Звонок');
  if (phase === 'out') return tx('Вызов…');
  // Left for the phases between ringing and live: a call that has been live before is being
  // restored, not set up.
  return liveAt === null ? tx('Соединение устанавливается...') : tx('Восстанавливаем связь…');
}

export function callHintText({ phase, muted, path }: CallState): string {
  if (phase === 'out') return tx('Ожидание ответа');
  if (phase !== 'live') return '';
  // Being muted goes before the kind of connection, as the hint has room for one message.
  if (muted) return tx('Микрофон выключен');
  if (path === null) return tx('Соединено');
  return path === 'relay' ? tx('Через релей') : tx('Прямое соединение');
}
