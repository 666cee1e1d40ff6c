/*
 * Shows a person's picture, or tinted initials when there is no address or the picture fails to
 * load. Both take the same `size`, so the change from one to the other doesn't move what stands
 * around them.
 */
import { useState } from 'react';
import { avatarAddress } from '../../core/people/avatars.ts';
import { formatDisplayName } from '../../core/people/names.ts';
import { avatarInitials } from './avatarInitials.ts';

export interface AvatarProps {
  name: string;
  url?: string | null;
  size?: number;
  className?: string;
}

export function Avatar({ name, url, size = 32, className = '' }: AvatarProps) {
  const address = avatarAddress(url);
  // Holds the address that failed instead of a flag, so a new address gets its own try without a
  // reset.
  const [failedAddress, setFailedAddress] = useState('');

  if (address && address !== failedAddress) {
    return (
      <img
        key={address}
        src={address}
        alt=""
        width={size}
        height={size}
        decoding="async"
        referrerPolicy="no-referrer"
        draggable={false}
        onError={() => setFailedAddress(address)}
        className={`shrink-0 rounded-full object-cover ${className}`}
        style={{ width: size, height: size }}
      />
    );
  }
  // Callers know a person by the full name or by «Крылова А.»: both have to give one face.
  const initials = avatarInitials(formatDisplayName(name.trim()));
  return (
    <span
      aria-hidden
      className={`avatar inline-grid shrink-0 select-none place-items-center rounded-full font-bold leading-none ${className}`}
      style={{ width: size, height: size, fontSize: Math.max(9, Math.round(size * 0.35)), color: tintOf(initials) }}
    >
      {initials}
    </span>
  );
}

/**
 * The style sheets have to define `--tint-1` up to this number.
 */
const TINTS = 5;

function tintOf(initials: string): string {
  // Equal initials give an equal tint. For `AB` the sum is 65 + 66 = 131, the remainder by 5 is 1,
  // and the result is `--tint-2`.
  const sum = [...initials].reduce((total, letter) => total + letter.codePointAt(0)!, 0);
  return `rgb(var(--tint-${(sum % TINTS) + 1}))`;
}
