import type { ReactNode } from 'react';

/** Gives the time a background of its own where no bubble does: under a sticker, on a picture. */
export function LooseStamp({ children, className = '' }: { children: ReactNode; className?: string }) {
  return children && <span className={`rounded-chip bg-card px-2 py-0.5 ${className}`}>{children}</span>;
}
