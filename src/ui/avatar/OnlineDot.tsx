/*
 * Draws a labelled dot for a person who is online and nothing otherwise, so callers can mount it
 * unconditionally.
 */
import { tx } from '../../core/i18n/translate.ts';

/** What others see of a person's presence. */
export type PresenceVisual = 'online' | 'away' | 'hidden';

interface OnlineDotProps {
  visual: PresenceVisual;
  className?: string;
}

export function OnlineDot({ visual, className = '' }: OnlineDotProps) {
  // 'away' and 'hidden' look alike here, so nobody can tell them apart.
  if (visual !== 'online') return null;
  const label = tx('В сети');
  return (
    <span
      role="img"
      title={label}
      aria-label={label}
      className={`block size-2.5 rounded-full bg-success ring-2 ring-bg ${className}`}
    />
  );
}
