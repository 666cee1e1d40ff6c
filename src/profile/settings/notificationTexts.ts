/*
 * Turns the state of notifications and call permissions into text for the user. Two functions give
 * the status lines and one gives the toast after asking. Those about calls share canTakeCalls, so
 * they agree on when calls are ready.
 */
import { t, tx } from '../../core/i18n/translate.ts';
import type { CallPermissions } from '../../core/native/callWake.ts';
import type { PushStatus } from '../../push/registration/pushControl.ts';

/**
 * The order sets what wins: an error hides an opt-out, and an opt-out hides the permission.
 * Granted without a token reads as still waiting. A status not yet known falls through to the last
 * text.
 */
export function describePushStatus(status: PushStatus | undefined, isNative: boolean): string {
  if (!isNative) return t('profile.notificationsBrowser');
  if (status?.lastError) return tx(status.lastError);
  if (status?.optedOut) return t('profile.pushOff');
  if (status?.permission === 'granted') return t(status.hasToken ? 'profile.pushOn' : 'profile.pushWaitingToken');
  return t(status?.permission === 'denied' ? 'profile.pushDenied' : 'profile.pushPhone');
}

/** A browser has no full-screen permission and always reports it as given. */
function canTakeCalls(granted: CallPermissions | undefined): boolean {
  // All three are needed, and permissions not yet known count as missing.
  return Boolean(granted?.fullScreenIntent && granted.notifications && granted.microphone);
}

export function describeCallPermissions(granted: CallPermissions | undefined, isNative: boolean): string {
  if (canTakeCalls(granted)) return t(isNative ? 'profile.callLockOk' : 'profile.callLockWebOk');
  return t(isNative ? 'profile.callLockNeed' : 'profile.callLockWebNeed');
}

/** The toast after asking; none when only the notifications are missing, which the status line tells. */
export function describeCallAnswer(granted: CallPermissions, isNative: boolean) {
  if (canTakeCalls(granted)) {
    const text = isNative ? tx('Звонки на блокировке разрешены') : tx('Уведомления и микрофон для звонков включены');
    return { tone: 'success', text } as const;
  }
  // Comes before the microphone, so when both are missing the user hears of this one first.
  if (!granted.fullScreenIntent) {
    return { tone: 'info', text: tx('В настройках включите полноэкранные уведомления для Dudov') } as const;
  }
  if (granted.microphone) return null;
  return { tone: 'info', text: tx('Нужен доступ к микрофону, иначе после «Ответить» звонок не откроется') } as const;
}
