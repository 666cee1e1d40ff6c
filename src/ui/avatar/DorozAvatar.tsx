/*
 * Draws the logo in a rounded tile of fixed size, with an optional pulse and online dot. The dot
 * is a sibling of the inner tile, whose `overflow-hidden` would cut it off.
 */
import { Logo } from '../controls/Logo.tsx';
import { OnlineDot } from './OnlineDot.tsx';

interface DorozAvatarProps {
  size?: number;
  className?: string;
  /**
   * An empty string hides the whole picture, dot included, from screen readers.
   */
  alt?: string;
  online?: boolean;
  pulse?: boolean;
}

/** The assistant's picture. */
export function DorozAvatar({
  size = 36,
  className = '',
  alt = 'Duroz',
  online = false,
  pulse = false,
}: DorozAvatarProps) {
  return (
    <span
      aria-hidden={alt === '' || undefined}
      className={`relative inline-block shrink-0 ${pulse ? 'avatar-pulse' : ''} ${className}`}
      style={{ width: size, height: size, minWidth: size, minHeight: size }}
    >
      <span className="block size-full overflow-hidden rounded-[22%] bg-card ring-1 ring-border">
        <Logo size={size} alt={alt} />
      </span>
      {online && <OnlineDot visual="online" className="absolute -right-0.5 -bottom-0.5" />}
    </span>
  );
}
