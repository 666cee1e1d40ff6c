/*
 * Lays out a title over a muted line of details, with an optional icon at the left; borders and
 * background are left to the surface around it.
 */
import type { ReactNode } from 'react';
import { CARD_TITLE_CLASS } from '../../ui/layout/surfaceClasses.ts';

interface DemoCardProps {
  title: string;
  /**
   * A node, so a caller can pass markup as well as plain text.
   */
  meta: ReactNode;
  icon?: ReactNode;
}

/** A sample item, as a row of a surface. */
export function DemoCard({ title, meta, icon }: DemoCardProps) {
  return (
    <div className="flex items-start gap-3 px-3 py-2.5">
      {icon && <span className="mt-px shrink-0 text-accent-text">{icon}</span>}
      <div className="min-w-0">
        <p className={CARD_TITLE_CLASS}>{title}</p>
        <p className="text-muted text-small">{meta}</p>
      </div>
    </div>
  );
}
