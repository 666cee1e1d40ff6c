/*
 * Provides two small text elements with shared styling: a muted hint paragraph and an underlined
 * link that opens in a new tab.
 */
import type { ReactNode } from 'react';

export function Hint({ children }: { children: ReactNode }) {
  return <p className="text-muted text-small">{children}</p>;
}

export function OutsideLink({ href, children }: { href: string; children: ReactNode }) {
  return (
    <a href={href} target="_blank" rel="noopener noreferrer" className="font-semibold text-accent-text underline">
      {children}
    </a>
  );
}
