import type { ReactNode } from 'react';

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
  tour?: string;
}

/** A view's main action under the thumb. */
export function FloatingButton({ label, icon, tour, onClick }: FloatingButtonProps) {
  return (
    <button
      type="button"
      aria-label={label}
      title={label}
      data-tour={tour}
      onClick={onClick}
      className="btn-press grid size-14 place-items-center rounded-[18px] bg-accent text-on-accent shadow-raised *:size-6.5"
    >
      {icon}
    </button>
  );
}
