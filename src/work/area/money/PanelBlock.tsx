/*
 * Frames content under a heading row with an extra element beside the title, which also names the
 * section for screen readers.
 */
import type { ReactNode } from 'react';

export function PanelBlock({ title, aside, children }: { title: string; aside: ReactNode; children: ReactNode }) {
  return (
    <section aria-label={title} className="min-w-0">
      <div className="flex min-h-11 items-center justify-between gap-2">
        <h2 className="font-semibold text-small">{title}</h2>
        {aside}
      </div>
      {children}
    </section>
  );
}
