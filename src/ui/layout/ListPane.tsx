import type { ReactNode } from 'react';

interface ListPaneProps {
  children: ReactNode;
  /** The name by which the guided tour finds it. */
  tour?: string;
  /** Without blanks at the sides. */
  flush?: boolean;
}

export function ListPane({ children, tour, flush = false }: ListPaneProps) {
  const sides = flush ? '' : 'pl-[max(0.75rem,env(safe-area-inset-left))] pr-[max(0.75rem,env(safe-area-inset-right))]';
  return (
    <div
      data-list-pane
      data-tour={tour}
      className={`flex min-h-0 flex-1 flex-col gap-2 overflow-y-auto overscroll-contain pb-[max(1.25rem,env(safe-area-inset-bottom))] ${sides}`}
    >
      {children}
    </div>
  );
}
