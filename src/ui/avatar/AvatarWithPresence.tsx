/*
 * Lays a presence dot over the lower right corner of an avatar. Without a `visual` the person
 * counts as away and no dot appears; `className` styles the wrapper, not the avatar.
 */
import { Avatar, type AvatarProps } from './Avatar.tsx';
import { OnlineDot, type PresenceVisual } from './OnlineDot.tsx';

interface AvatarWithPresenceProps extends AvatarProps {
  visual?: PresenceVisual;
}

export function AvatarWithPresence({ visual = 'away', className = '', ...avatar }: AvatarWithPresenceProps) {
  return (
    <span className={`relative inline-flex shrink-0 ${className}`}>
      <Avatar {...avatar} />
      <OnlineDot visual={visual} className="absolute right-0 bottom-0" />
    </span>
  );
}
