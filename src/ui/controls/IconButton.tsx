import type { MouseEventHandler, ReactNode, Ref } from 'react';
import { mergeClassNames } from './classNames.ts';

interface IconButtonProps {
  /** What it does, in the user's language. */
  label: string;
  onClick?: MouseEventHandler<HTMLButtonElement>;
  onMouseDown?: MouseEventHandler<HTMLButtonElement>;
  children: ReactNode;
  className?: string;
  disabled?: boolean;
  /** Also shows the label under a resting pointer. */
  hint?: boolean;
  /** In place of the hint, where the label says more. */
  title?: string;
  'data-tour'?: string;
  'aria-expanded'?: boolean;
  'aria-pressed'?: boolean;
  ref?: Ref<HTMLButtonElement>;
}

/** A round button of 44 pixels that only shows an icon. */
export function IconButton({ label, hint = false, className, children, ...rest }: IconButtonProps) {
  return (
    <button
      type="button"
      aria-label={label}
      title={hint ? label : undefined}
      className={mergeClassNames(
        'btn-press grid size-11 shrink-0 place-items-center rounded-full text-muted hover:bg-sunken disabled:opacity-40',
        className,
      )}
      {...rest}
    >
      {children}
    </button>
  );
}
