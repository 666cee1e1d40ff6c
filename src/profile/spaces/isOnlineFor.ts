import { tx } from '../../core/i18n/translate.ts';
import { isOfflineInTeamWorkspace, ONLINE_ONLY_MESSAGE } from '../../core/offline/teamGuard.ts';
import type { ToastApi } from '../../ui/toast/useToast.ts';

/** Who belongs to a space and what he may is never changed offline; when it is, this tells the user and says no. */
export function isOnlineFor(workspaceId: string, toast: ToastApi): boolean {
  if (!isOfflineInTeamWorkspace(workspaceId)) return true;
  toast.error(tx('Только онлайн'), tx(ONLINE_ONLY_MESSAGE));
  return false;
}
