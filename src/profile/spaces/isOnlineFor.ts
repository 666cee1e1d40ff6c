import { tx } from '../../core/i18n/translate.ts';
import { isOfflineInTeamWorkspace, ONLINE_ONLY_MESSAGE } from '../../core/offline/teamGuard.ts';
import type { ToastApi } from '../../ui/toast/useToast.ts';

/** Memberships and rights are never changed offline: without a network this tells the user so and gives false. */
export function isOnlineFor(workspaceId: string, toast: ToastApi): boolean {
  if (!isOfflineInTeamWorkspace(workspaceId)) return true;
  toast.error(tx('Только онлайн'), tx(ONLINE_ONLY_MESSAGE));
  return false;
}
