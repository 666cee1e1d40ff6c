import { useEffect, useEffectEvent, useState } from 'react';
import { onAppResume } from '../../core/live/appResume.ts';
import {
  openAppNotificationSettings,
  openFullScreenIntentSettings,
  requestCallPermissions,
} from '../../core/native/callPermissions.ts';
import { useAction } from '../../ui/controls/useAction.ts';
import { topmostDialog } from '../../ui/dialogs/topmostDialog.ts';
import {
  type DeniedForm,
  deniedForm,
  isPushPromptSupported,
  needsFullScreenIntentPermission,
} from './promptSupport.ts';
import { autoStartPush, enablePush, getPushPermission } from './pushControl.ts';
import { isPushOptedOut, isPushPromptDone, vudoPushPromptDone } from './pushFlags.ts';

export type PromptForm = 'asking' | DeniedForm | 'lockScreen';

const CHECK_DELAY_MS = 400;

/** When the device is asked for its permissions, and what the prompt's buttons do. */
export function usePermissionPrompt(userId: string) {
  const { isBusy, run } = useAction();
  // The form outlives `isOpen`, so that the dialog keeps its text while it leaves.
  const [form, setForm] = useState<PromptForm>('asking');
  const [isOpen, setIsOpen] = useState(false);
  const [error, setError] = useState<string>();

  const show = (next: PromptForm) => {
    setForm(next);
    setIsOpen(true);
  };
  const finish = () => {
    vudoPushPromptDone();
    setIsOpen(false);
  };

  const check = useEffectEvent(async (isCancelled: () => boolean) => {
    // A phone sets the flag at a refusal too; the open dialog still has to notice a change in the settings.
    const isWaiting = isOpen && form !== 'lockScreen';
    if (isBusy || isPushOptedOut(userId) || (isPushPromptDone() && !isWaiting)) return;
    const permission = await getPushPermission();
    const needsLockScreen = permission === 'granted' && (await needsFullScreenIntentPermission());
    if (isCancelled()) return;
    if (permission !== 'granted') return show(permission === 'denied' ? deniedForm() : 'asking');
    finish();
    void autoStartPush(userId);
    if (needsLockScreen) show('lockScreen');
  });

  // One thing at a time: what lies over the page already, such as the notes of a release, is read first.
  const isHeldBack = useEffectEvent(() => !isOpen && topmostDialog() !== null);

  useEffect(() => {
    if (!isPushPromptSupported()) return;
    let isCancelled = false;
    const look = () => {
      clearTimeout(timer);
      if (isHeldBack()) timer = setTimeout(look, CHECK_DELAY_MS);
      else void check(() => isCancelled);
    };
    let timer = setTimeout(look, CHECK_DELAY_MS);
    const stopResume = onAppResume(look);
    return () => {
      isCancelled = true;
      clearTimeout(timer);
      stopResume();
    };
  }, []);

  /** For phones on which only the user can open the settings. */
  async function lookAgain(): Promise<void> {
    if ((await getPushPermission()) !== 'granted') return setError('Уведомления всё ещё запрещены');
    finish();
    void autoStartPush(userId);
  }

  const actions: Record<PromptForm, () => Promise<unknown>> = {
    async asking() {
      setError(undefined);
      const result = await enablePush(userId);
      if (!result.ok) {
        setError(result.error);
        if (result.isRefused) setForm(deniedForm());
        return;
      }
      await requestCallPermissions();
      if (await needsFullScreenIntentPermission()) setForm('lockScreen');
      else finish();
    },
    deniedToSite: lookAgain,
    deniedToApp: lookAgain,
    denied: () => requestCallPermissions().then(openAppNotificationSettings),
    lockScreen: openFullScreenIntentSettings,
  };

  return {
    isOpen,
    form,
    error: form === 'lockScreen' ? undefined : error,
    isBusy,
    proceed: () => run(() => setError('Не удалось включить уведомления'), actions[form]),
    putOff: finish,
  };
}
