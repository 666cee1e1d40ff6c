import type { ReactNode } from 'react';
import { mergeClassNames } from './classNames.ts';

interface CheckRowProps {
  checked: boolean;
  onChange: (checked: boolean) => void;
  children: ReactNode;
  disabled?: boolean;
  className?: string;
}

/** A text with a box before it; a press anywhere on the row ticks it. */
export function CheckRow({ checked, onChange, children, disabled = false, className }: CheckRowProps) {
  return (
    <label
      className={mergeClassNames(
        'flex min-h-11 min-w-0 cursor-pointer items-center gap-3 py-1.5 has-disabled:cursor-default has-disabled:opacity-60',
        className,
      )}
    >
      <input
        type="checkbox"
        checked={checked}
        disabled={disabled}
        onChange={(event) => onChange(event.target.checked)}
        className="size-5 shrink-0 accent-accent"
      />
      <span className="min-w-0 flex-1 wrap-anywhere">{children}</span>
    </label>
  );
}
