import { checkCallPermissions } from '../../core/native/callPermissions.ts';
import { hasCallWake } from '../../core/native/callWake.ts';
import { isAndroidShell, isIosDevice, isNativeShell, isStandaloneApp } from '../../core/native/platform.ts';

/** Whether it makes sense to ask for notifications; an iPhone allows them only from its home screen. */
export function isPushPromptSupported(): boolean {
  if (isNativeShell()) return true;
  if (isIosDevice() && !isStandaloneApp()) return false;
  return typeof Notification !== 'undefined';
}

/** Without it an Android phone shows an incoming call as a mere line. */
export async function needsFullScreenIntentPermission(): Promise<boolean> {
  return isAndroidShell() && !(await checkCallPermissions()).fullScreenIntent;
}

export type DeniedForm = 'denied' | 'deniedToSite' | 'deniedToApp';

/** Only the phone's shell can open the settings; elsewhere the prompt says where they are. */
export function deniedForm(): DeniedForm {
  if (hasCallWake()) return 'denied';
  return isNativeShell() || isStandaloneApp() ? 'deniedToApp' : 'deniedToSite';
}
