import type { ReactNode } from 'react';

/** A view's full height. What scrolls in it is a ListPane. */
export function PageShell({ children }: { children: ReactNode }) {
  return (
    <div data-page-shell className="flex h-full min-h-0 flex-col overflow-hidden">
      <div data-page-body className="flex min-h-0 flex-1 flex-col">
        {children}
      </div>
    </div>
  );
}
