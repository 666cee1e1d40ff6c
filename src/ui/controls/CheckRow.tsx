import type { ReactNode } from 'react';
import { Checkbox } from './Checkbox.tsx';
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
    // biome-ignore lint/a11y/noLabelWithoutControl: Checkbox is the input
    <label
      className={mergeClassNames(
        'flex min-h-11 min-w-0 cursor-pointer items-center gap-3 py-1.5 has-disabled:cursor-default has-disabled:opacity-60',
        className,
      )}
    >
      <Checkbox checked={checked} disabled={disabled} onChange={onChange} />
      <span className="min-w-0 flex-1 wrap-anywhere">{children}</span>
    </label>
  );
}
