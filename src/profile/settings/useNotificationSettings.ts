/*
 * Reads this device's push and call permissions for one user and offers two actions that change
 * them. Both reads share one loader, so a reload after an action or on return to the app refreshes
 * push and calls together. Each action has its own busy flag, so one does not mark the other as
 * busy.
 */
import { useEffect } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { onAppResume } from '../../core/live/appResume.ts';
import { useLoader } from '../../core/live/useLoader.ts';
import { checkCallPermissions, requestCallPermissions } from '../../core/native/callPermissions.ts';
import { isNativeShell } from '../../core/native/platform.ts';
import { disablePush, enablePush, getPushStatus } from '../../push/registration/pushControl.ts';
import { useAction } from '../../ui/controls/useAction.ts';
import { useToast } from '../../ui/toast/useToast.ts';
import { describeCallAnswer } from './notificationTexts.ts';

/** What this device allows. It is read again at every return, since the system's settings may have changed it. */
export function useNotificationSettings(userId: string) {
  const toast = useToast();
  const pushAction = useAction();
  const callsAction = useAction();
  const { data, reload } = useLoader({
    key: `push-status:${userId}`,
    worksOffline: true,
    read: async () => ({ push: await getPushStatus(userId), calls: await checkCallPermissions() }),
  });
  // What onAppResume returns becomes the effect's cleanup, so a changed reload replaces the old
  // subscription.
  useEffect(() => onAppResume(reload), [reload]);

  async function togglePushNotifications(): Promise<void> {
    // This value stays as it was at the click, even after the reload. With true, disablePush runs
    // and the message says that notifications are off.
    const wasEnabled = data?.push.enabled;
    const result = await (wasEnabled ? disablePush : enablePush)(userId);
    // The reload comes before the result check, so a refused change also shows the real state.
    await reload();
    if (!result.ok) return void toast.error(tx(result.error));
    toast.success(wasEnabled ? tx('Уведомления отключены') : tx('Уведомления включены'));
    // Not awaited, so the push action can finish while the call permission is still being asked
    // for; the second reload then picks up the answer.
    if (!wasEnabled) void requestCallPermissions().then(reload);
  }

  async function requestLockScreenCalls(): Promise<void> {
    const answer = describeCallAnswer(await requestCallPermissions({ openSettings: true }), isNativeShell());
    await reload();
    // An answer without a text shows no toast; otherwise its tone names the toast method to call.
    if (answer) toast[answer.tone](answer.text);
  }

  const failureTitle = tx('Не удалось изменить настройку уведомлений');
  return {
    push: data?.push,
    calls: data?.calls,
    isPushBusy: pushAction.isBusy,
    isCallsBusy: callsAction.isBusy,
    togglePush: () => pushAction.run(failureTitle, togglePushNotifications),
    requestCalls: () => callsAction.run(failureTitle, requestLockScreenCalls),
  };
}
