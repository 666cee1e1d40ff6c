import type { ReactNode } from 'react';

interface ToolbarProps {
  /** The filter chips (see layout/surfaceClasses.ts). */
  children: ReactNode;
  /** Controls in a row of their own under the chips. */
  trailing?: ReactNode;
  tour?: string;
}

const SIDES = 'pr-[max(0.75rem,env(safe-area-inset-right))] pl-[max(0.75rem,env(safe-area-inset-left))]';

export function Toolbar({ children, trailing, tour }: ToolbarProps) {
  return (
    <div data-tour={tour} className="app-chrome shrink-0 py-1.5">
      {/* The chips go on to the edge of the screen, where one that is cut off says that there are more. */}
      <div className={`no-scrollbar flex min-h-11 items-center gap-2 overflow-x-auto *:shrink-0 ${SIDES}`}>
        {children}
        <span aria-hidden className="w-4" />
      </div>
      {trailing && <div className={`flex items-center gap-2 pt-1 ${SIDES}`}>{trailing}</div>}
    </div>
  );
}
