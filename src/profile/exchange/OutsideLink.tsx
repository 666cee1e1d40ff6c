/*
 * Renders a link that opens in a new tab and gives that page no window.opener.
 */
import type { ReactNode } from 'react';

export function OutsideLink({ href, children }: { href: string; children: ReactNode }) {
  return (
    <a href={href} target="_blank" rel="noopener noreferrer" className="font-semibold text-accent-text underline">
      {children}
    </a>
  );
}
