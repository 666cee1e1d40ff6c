import { Avatar, type AvatarProps } from './Avatar.tsx';
import { OnlineDot, type PresenceVisual } from './OnlineDot.tsx';

interface AvatarWithPresenceProps extends AvatarProps {
  visual: PresenceVisual;
}

export function AvatarWithPresence({ visual, ...avatar }: AvatarWithPresenceProps) {
  return (
    <span className="relative inline-flex shrink-0">
      <Avatar {...avatar} />
      <OnlineDot visual={visual} className="absolute right-0 bottom-0" />
    </span>
  );
}
