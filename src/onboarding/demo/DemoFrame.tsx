import type { ReactNode } from 'react';
import { LAYERS } from '../../ui/dialogs/layers.ts';

interface DemoFrameProps {
  /** A demo with working buttons stays within reach of the keyboard and of screen readers. Others are pictures. */
  usable: boolean;
  children: ReactNode;
}

/** Covers the real screen with a column as wide as a phone. Only the tour scrolls it. */
export function DemoFrame({ usable, children }: DemoFrameProps) {
  return (
    <div
      aria-hidden={!usable}
      inert={!usable}
      className="pointer-events-none fixed inset-0 bg-bg pt-[max(3.25rem,calc(env(safe-area-inset-top)+3rem))] sm:pb-8"
      style={{ zIndex: LAYERS.tourDemo }}
    >
      <div className="mx-auto h-full max-w-lg scroll-pt-3 overflow-hidden border-border sm:rounded-sheet sm:border">
        {/* The space at the end lets the tour lift any part high enough for its card to fit below. */}
        <div className="flex flex-col gap-3 px-4 pt-1 pb-4 sm:pt-4 [@media(max-height:800px)]:pb-[50dvh]">
          {children}
        </div>
      </div>
    </div>
  );
}
