/*
 * Draws a row whose title is a button, with an arrow at the right end. Icon, description and badge
 * take up room only when they are given.
 */
import ChevronRight from 'lucide-react/icons/chevron-right';
import type { ReactNode } from 'react';
import { ROW_TITLE_CLASS } from './surfaceClasses.ts';

interface LinkRowProps {
  label: string;
  description?: string;
  icon?: ReactNode;
  /**
   * Stands before the arrow and outside the button, so it is not part of the button's name.
   */
  badge?: ReactNode;
  /** By this a screen finds the row again to give it the focus. */
  link?: string;
  /**
   * Hangs on the title's button, which is what the keyboard reaches and what carries `link` as
   * `data-profile-link`.
   */
  onClick: () => void;
}

/** A row of a surface that leads somewhere. */
export function LinkRow({ label, description, icon, badge, link, onClick }: LinkRowProps) {
  return (
    <div className="relative flex min-h-12 items-center gap-3 px-3 py-2.5 hover:bg-sunken">
      {icon && (
        <span className="grid size-9 shrink-0 place-items-center rounded-control bg-text/6 text-muted">{icon}</span>
      )}
      <div className="min-w-0 flex-1">
        <button type="button" data-profile-link={link} onClick={onClick} className={ROW_TITLE_CLASS}>
          {label}
        </button>
        {description && <p className="text-muted text-small">{description}</p>}
      </div>
      <span className="flex items-center gap-1">
        {badge}
        <ChevronRight size={18} aria-hidden className="shrink-0 text-muted" />
      </span>
    </div>
  );
}
