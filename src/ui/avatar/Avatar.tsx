import { useState } from 'react';
import { avatarInitials } from './avatarInitials.ts';

export interface AvatarProps {
  name: string;
  url?: string | null;
  size?: number;
  className?: string;
}

export function Avatar({ name, url, size = 32, className = '' }: AvatarProps) {
  const address = url?.trim() ?? '';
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
  return (
    <span
      aria-hidden
      className={`inline-grid shrink-0 select-none place-items-center rounded-full bg-accent/14 font-bold text-accent-text leading-none ${className}`}
      style={{ width: size, height: size, fontSize: initialsSize(size) }}
    >
      {avatarInitials(name)}
    </span>
  );
}

function initialsSize(size: number): number {
  if (size >= 40) return 13;
  return size >= 28 ? 11 : 9;
}
