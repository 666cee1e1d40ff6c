/*
 * Shows the code by which people apply to a space, with buttons to copy and replace it. Replacing
 * goes through a confirmation, because the old code stops bringing applications. The code is read
 * from the space prop, so a new one appears after the workspace list has been refreshed.
 */
import KeyRound from 'lucide-react/icons/key-round';
import RefreshCw from 'lucide-react/icons/refresh-cw';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { useWorkspace, type Workspace } from '../../core/workspace/workspaceContext.ts';
import { CopyButton } from '../../ui/controls/CopyButton.tsx';
import { IconButton } from '../../ui/controls/IconButton.tsx';
import { useToast } from '../../ui/toast/useToast.ts';
import type { Ask } from '../useQuestion.tsx';
import { rotateSpaceJoinCode } from './spaceActions.ts';

export function JoinCodeRow({ space, ask }: { space: Workspace; ask: Ask }) {
  const { tx } = useLanguage();
  const toast = useToast();
  const { refresh } = useWorkspace();

  // This just hands the question and its work to ask; the code is not changed by the click itself.
  const askForNewCode = () =>
    ask({
      title: tx('Сменить код пространства?'),
      description: tx('По старому коду заявки больше не придут. Новый можно снова скопировать и отправить.'),
      confirmLabel: tx('Сменить'),
      danger: true,
      failureTitle: tx('Не удалось сменить код пространства'),
      async work() {
        await rotateSpaceJoinCode(space.id);
        // The new code is not taken from the rotation's result. The refresh must finish before the
        // success message, or the row could still show and copy the old code.
        await refresh();
        toast.success(tx('Код пространства обновлён'));
      },
    });

  return (
    <div className="flex flex-wrap items-center justify-between gap-x-3 rounded-control bg-sunken px-3">
      <div className="flex flex-1 items-center gap-2">
        <KeyRound size={18} aria-hidden className="text-muted" />
        <code className="flex-1 font-mono font-semibold tracking-wider">{space.join_code || '—'}</code>
        <IconButton hint label={tx('Сменить код пространства')} onClick={askForNewCode} className="-mr-2.5">
          <RefreshCw size={18} aria-hidden />
        </IconButton>
      </div>
      <CopyButton
        value={space.join_code ?? ''}
        copyLabel={tx('Скопировать код пространства')}
        className="max-sm:basis-full"
      />
    </div>
  );
}
