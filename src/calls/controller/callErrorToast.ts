/*
 * Turns a failure to start a call into a toast: the error is logged, sorted into a kind, and shown
 * with the title and text for that kind.
 */
import { tx } from '../../core/i18n/translate.ts';
import { requestCallPermissions } from '../../core/native/callPermissions.ts';
import { isNativeShell } from '../../core/native/platform.ts';
import type { ToastApi } from '../../ui/toast/useToast.ts';
import { callStartErrorText, classifyCallStartError } from './startErrors.ts';

export function showCallError(toast: ToastApi, error: unknown): void {
  console.warn('[call] start', error);
  const kind = classifyCallStartError(error);
  const { title, body } = callStartErrorText(kind);
  // Only the native shell gets a button that asks for the permissions again.
  if (kind === 'no_permission' && isNativeShell()) {
    const check = () => void requestCallPermissions({ openSettings: true });
    toast.action(title, tx('Проверить разрешения'), check, body, 'error');
  } else {
    toast.error(title, body);
  }
}
