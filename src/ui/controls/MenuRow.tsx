/*
 * Draws a menu entry as a full-width button, with an optional icon before the text. Whether
 * selected is given at all decides the role: left undefined, the row stays a plain button; true or
 * false makes it an option with aria-selected, which needs a listbox around it.
 */
import Check from 'lucide-react/icons/check';
import type { ReactNode } from 'react';
import { mergeClassNames } from './classNames.ts';

interface MenuRowProps {
  children: ReactNode;
  onClick: () => void;
  icon?: ReactNode;
  /** Set in a list of choices, where the chosen row has a check mark. */
  selected?: boolean;
  disabled?: boolean;
  danger?: boolean;
  /**
   * Merged last, after the classes for the selected and danger states.
   */
  className?: string;
}

/** One row of a menu in an AnchoredPopover. */
export function MenuRow({ children, onClick, icon, selected, disabled, danger, className }: MenuRowProps) {
  return (
    <button
      type="button"
      {...(selected === undefined ? null : { role: 'option', 'aria-selected': selected })}
      disabled={disabled}
      onClick={onClick}
      className={mergeClassNames(
        'flex min-h-12 w-full items-center gap-3 rounded-control px-3 text-left hover:bg-sunken focus-visible:-outline-offset-2 disabled:opacity-40',
        selected && 'bg-accent/12 font-semibold text-accent-text hover:bg-accent/12',
        danger && 'text-danger',
        className,
      )}
    >
      {icon}
      <span className="min-w-0 flex-1 wrap-anywhere">{children}</span>
      {selected && <Check size={18} aria-hidden className="shrink-0" />}
    </button>
  );
}
