import type { ReactNode } from 'react';
import { mergeClassNames } from '../controls/classNames.ts';

/** Bottom right of the nearest positioned ancestor. The list under it ends in `CLEAR_OF_FLOATING_CLASS`. */
export function FloatingActions({ children }: { children: ReactNode }) {
  return (
    <div className="absolute right-[max(1rem,env(safe-area-inset-right))] bottom-4 z-10 flex gap-2">{children}</div>
  );
}

export const CLEAR_OF_FLOATING_CLASS = 'max-lg:pb-22';

interface FloatingButtonProps {
  label: string;
  icon: ReactNode;
  onClick: () => void;
  /** Shows the label beside the icon, where two buttons stand together. */
  named?: boolean;
  variant?: 'primary' | 'secondary';
  disabled?: boolean;
  tour?: string;
}

/** A view's main action under the thumb. */
export function FloatingButton({
  label,
  icon,
  named = false,
  variant = 'primary',
  tour,
  ...rest
}: FloatingButtonProps) {
  return (
    <button
      type="button"
      aria-label={label}
      title={label}
      data-tour={tour}
      className={mergeClassNames(
        'btn-press flex h-14 min-w-14 items-center justify-center gap-1.5 rounded-[18px] font-semibold shadow-raised disabled:bg-sunken disabled:text-faint',
        variant === 'primary' ? 'bg-accent text-on-accent' : 'border border-border bg-raised',
        named ? 'pr-5 pl-4 *:size-5' : '*:size-6.5',
      )}
      {...rest}
    >
      {icon}
      {named && label}
    </button>
  );
}
