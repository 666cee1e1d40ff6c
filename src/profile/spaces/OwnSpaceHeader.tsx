/*
 * Shows the heading of a shared space: a plain title while there is no space yet, otherwise its
 * avatar, an editable name and the number of active people. A new name is trimmed and stored, and
 * then the workspace list is refreshed, so the name on screen comes back through the `space` prop
 * and not from local state. Local state holds just the text of the last failure.
 */
import Users from 'lucide-react/icons/users';
import { useState } from 'react';
import { describeError } from '../../core/errors/describeError.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { useWorkspace, type Workspace } from '../../core/workspace/workspaceContext.ts';
import { AvatarButton } from '../../ui/avatar/AvatarButton.tsx';
import { ErrorLine } from '../../ui/controls/ErrorLine.tsx';
import { InlineEdit } from '../../ui/controls/InlineEdit.tsx';
import { useAnsweredByTyping } from '../../ui/controls/useAnsweredByTyping.ts';
import type { AvatarUploads } from '../identity/useAvatarUploads.tsx';
import { Hint } from '../ProfileCard.tsx';
import { saveSpaceName } from './spaceActions.ts';

interface OwnSpaceHeaderProps {
  space: Workspace | undefined;
  activeCount: number;
  photos: AvatarUploads;
}

export function OwnSpaceHeader({ space, activeCount, photos }: OwnSpaceHeaderProps) {
  const { tx } = useLanguage();
  const { refresh } = useWorkspace();
  const [error, setError] = useState('');
  useAnsweredByTyping(error !== '', () => setError(''));

  if (!space) {
    return (
      <h3 className="flex items-center gap-3 font-semibold text-title">
        <span className="grid size-11 shrink-0 place-items-center rounded-full bg-sunken text-muted">
          <Users size={20} aria-hidden />
        </span>
        {tx('Моё общее пространство')}
      </h3>
    );
  }

  // The failure handler is the second argument of `then`, so it words a failed save but not a
  // failed `refresh`. It throws again because otherwise the editor would get a resolved promise
  // and take the save for done. A blank name resolves without a request, leaving the stored one as
  // it was.
  const rename = async (typed: string) => {
    setError('');
    if (!typed.trim()) return;
    await saveSpaceName(space.id, typed.trim()).then(refresh, (failure) => {
      setError(`${tx('Не удалось сохранить название.')} ${describeError(failure)}`);
      throw failure;
    });
  };

  // An empty stored name falls back to the translated word, which is then also the value that the
  // editor receives.
  const name = space.name || tx('Команда');
  return (
    <div className="flex items-start gap-3">
      <AvatarButton
        of={space}
        size={44}
        busy={photos.busySpaceIds.has(space.id)}
        onPick={(file) => photos.crop(file, space.id)}
      />
      <div className="min-w-0 flex-1">
        <InlineEdit prominent label={tx('Моё общее пространство')} value={name} onSave={rename} />
        <ErrorLine text={error} />
        <Hint>{tx('{n} активных', { n: activeCount })}</Hint>
      </div>
    </div>
  );
}
