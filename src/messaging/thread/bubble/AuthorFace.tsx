/*
 * Shows an author's avatar with presence, under a transparent button that hands the author to the
 * thread's `onAuthorTap`.
 */
import { AvatarWithPresence } from '../../../ui/avatar/AvatarWithPresence.tsx';
import { useOptionalPresence } from '../../presence/presenceContext.ts';
import { useThread } from '../threadContext.ts';

export function AuthorFace({ id, name, avatarUrl }: { id: string; name: string; avatarUrl: string | null }) {
  const { onAuthorTap } = useThread();
  const visual = useOptionalPresence().infoFor(id).visual;
  // The button reaches 8 px past the 28 px face on each side, which makes 44 px to tap. Without a
  // handler it is disabled.
  return (
    <div className="relative flex">
      <AvatarWithPresence name={name} url={avatarUrl} size={28} visual={visual} />
      <button
        type="button"
        title={name}
        aria-label={name}
        disabled={!onAuthorTap}
        onClick={() => onAuthorTap?.(id, name, avatarUrl)}
        className="absolute -inset-2 rounded-full"
      />
    </div>
  );
}
