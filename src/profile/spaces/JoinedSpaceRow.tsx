/*
 * Shows one space that the user has joined but does not own, with its picture, a button that
 * switches to it, and a way to leave. The user's active membership row decides the rest: without
 * it there is no leave button, and its can_edit flag opens the applications and counts towards the
 * right to change the picture. Leaving is confirmed first and then refreshes both the cabinet and
 * the workspace list.
 */
import LogOut from 'lucide-react/icons/log-out';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { canSetWorkspaceAvatar } from '../../core/people/avatars.ts';
import { leaveTeam } from '../../core/workspace/membership.ts';
import { useWorkspace, type Workspace } from '../../core/workspace/workspaceContext.ts';
import { AvatarButton } from '../../ui/avatar/AvatarButton.tsx';
import { IconButton } from '../../ui/controls/IconButton.tsx';
import { useToast } from '../../ui/toast/useToast.ts';
import type { AvatarUploads } from '../identity/useAvatarUploads.tsx';
import { Hint } from '../ProfileCard.tsx';
import type { Ask } from '../useQuestion.tsx';
import { ApplicationsList } from './ApplicationsList.tsx';
import { isOnlineFor } from './isOnlineFor.ts';
import type { Cabinet } from './useCabinet.ts';

interface JoinedSpaceRowProps {
  space: Workspace;
  cabinet: Cabinet;
  photos: AvatarUploads;
  ask: Ask;
}

export function JoinedSpaceRow({ space, cabinet, photos, ask }: JoinedSpaceRowProps) {
  const { tx } = useLanguage();
  const toast = useToast();
  const { currentWorkspaceId, setWorkspace, refresh } = useWorkspace();
  const name = space.name || tx('Команда');
  // The status test matters, since a row for the same space may also be an application or an
  // invitation, which gives no rights here.
  const membership = cabinet.memberships.find((row) => row.workspace_id === space.id && row.status === 'active');
  const isEditor = Boolean(membership?.can_edit);
  // Members without the edit right get an empty list, which hides both the heading and the rows
  // below.
  const applications = isEditor ? cabinet.rowsOf(space.id).filter(({ status }) => status === 'applied') : [];
  // For a plain member this is a call to switch, not a role. Either text gives way to "Текущее
  // пространство" when the space is the current one.
  const role = isEditor ? tx('Редактор') : tx('Переключить');

  function switchTo() {
    setWorkspace(space.id);
    toast.success(tx('Пространство: {name}', { name }));
  }

  // Takes the id of the membership row, not of the space or the user, because that is what
  // leaveTeam is given.
  const askToLeave = (rowId: string) =>
    ask({
      title: tx('Покинуть пространство?'),
      description: tx('Вы выйдете из «{name}» и потеряете доступ к общим задачам и документам.', { name }),
      confirmLabel: tx('Покинуть'),
      danger: true,
      failureTitle: tx('Не удалось покинуть команду'),
      async work() {
        // When the check fails, the work ends without an error and nothing is left; the toast is
        // passed in so that the check can tell the user.
        if (!isOnlineFor(space.id, toast)) return;
        await leaveTeam(rowId);
        toast.success(tx('Вы вышли из пространства'));
        // Two sources feed this row: the memberships come from the cabinet and the space from the
        // workspace list, so both are read again.
        await Promise.all([cabinet.reload(), refresh()]);
      },
    });

  return (
    <div className="-mx-4 -mb-1 border-border border-t px-4 pt-2">
      <div className="mb-1 -ml-1 flex items-center gap-3">
        <AvatarButton
          of={space}
          size={36}
          canSet={canSetWorkspaceAvatar({
            type: space.type,
            ownerId: space.owner_id,
            userId: cabinet.userId,
            memberCanEdit: isEditor,
          })}
          busy={photos.busySpaceIds.has(space.id)}
          onPick={(file) => photos.crop(file, space.id)}
        />
        <button type="button" onClick={switchTo} className="min-h-11 min-w-0 flex-1 text-left">
          <span className="block truncate font-semibold">{name}</span>
          <span className="block text-muted text-small">
            {space.id === currentWorkspaceId ? tx('Текущее пространство') : role}
          </span>
        </button>
        {membership && (
          <IconButton
            hint
            label={tx('Покинуть пространство')}
            onClick={() => askToLeave(membership.id)}
            className="-mr-2.5"
          >
            <LogOut size={18} aria-hidden />
          </IconButton>
        )}
      </div>
      {applications.length > 0 && <Hint>{tx('Поданные заявки ({n})', { n: applications.length })}</Hint>}
      <ApplicationsList applications={applications} cabinet={cabinet} />
    </div>
  );
}
