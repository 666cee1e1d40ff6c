import type { ReactNode } from 'react';
import { mergeClassNames } from '../controls/classNames.ts';
import { SURFACE_CLASS } from './surfaceClasses.ts';

/** One surface whose children are divided by hairlines: the rows of a short list, the sections of a card. */
export function ListSurface({ children, className }: { children: ReactNode; className?: string }) {
  return (
    <div className={mergeClassNames(SURFACE_CLASS, 'list-surface overflow-hidden empty:hidden', className)}>
      {children}
    </div>
  );
}

interface SurfaceRowProps {
  isFirst: boolean;
  isLast: boolean;
  children: ReactNode;
}

/** One row's share of a surface, for long lists in which labels and rows of several groups are siblings. */
export function SurfaceRow({ isFirst, isLast, children }: SurfaceRowProps) {
  return (
    <div
      className={mergeClassNames(
        'overflow-hidden border-border border-x border-t bg-card',
        isFirst ? 'rounded-t-card' : 'border-t-border/70',
        isLast && 'rounded-b-card border-b',
      )}
    >
      {children}
    </div>
  );
}
