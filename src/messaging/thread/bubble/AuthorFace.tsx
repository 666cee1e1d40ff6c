import { AvatarWithPresence } from '../../../ui/avatar/AvatarWithPresence.tsx';
import { useOptionalPresence } from '../../presence/presenceContext.ts';
import { useThread } from '../threadContext.ts';

export function AuthorFace({ id, name, avatarUrl }: { id: string; name: string; avatarUrl: string | null }) {
  const { onAuthorTap } = useThread();
  const visual = useOptionalPresence()?.infoFor(id).visual;
  return (
    <button
      type="button"
      title={name}
      aria-label={name}
      disabled={!onAuthorTap}
      onClick={() => onAuthorTap?.(id, name, avatarUrl)}
      className="-m-2 flex rounded-full p-2"
    >
      <AvatarWithPresence name={name} url={avatarUrl} size={28} visual={visual} />
    </button>
  );
}
