import type { ReactNode } from 'react';
import { mergeClassNames } from '../controls/classNames.ts';
import { SPRING_SHEET } from '../motion/springs.ts';
import { OverlayLayer } from './OverlayLayer.tsx';
import { useFocusTrap } from './useFocusTrap.ts';
import { useOverlayClose } from './useOverlayClose.ts';

interface BottomSheetProps {
  open: boolean;
  onClose: () => void;
  children: ReactNode;
  className?: string;
  /** The dialog's name for screen readers, in the user's language. */
  label?: string;
}

/** Rises from the bottom edge of a phone; a centred card on a wide screen. */
export function BottomSheet({ open, onClose, children, className, label }: BottomSheetProps) {
  const dialog = useFocusTrap<HTMLDivElement>(open);
  useOverlayClose(dialog, open, onClose);

  return (
    <OverlayLayer
      open={open}
      onClose={onClose}
      spring={SPRING_SHEET}
      className="items-end justify-center sm:items-center sm:p-4"
    >
      <div
        ref={dialog}
        role="dialog"
        aria-modal="true"
        aria-label={label}
        tabIndex={-1}
        data-motion-sheet="true"
        className={mergeClassNames(
          'overlay-sheet relative flex max-h-[90dvh] w-full max-w-lg flex-col overflow-hidden rounded-t-sheet border-border border-t bg-card shadow-raised sm:max-h-[82dvh] sm:rounded-sheet sm:border',
          className,
        )}
      >
        {children}
      </div>
    </OverlayLayer>
  );
}
