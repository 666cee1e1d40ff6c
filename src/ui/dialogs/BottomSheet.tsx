import type { KeyboardEventHandler, ReactNode } from 'react';
import { mergeClassNames } from '../controls/classNames.ts';
import { SPRING_SHEET } from '../motion/springs.ts';
import { DialogFrame } from './DialogFrame.tsx';

interface BottomSheetProps {
  open: boolean;
  onClose: () => void;
  children: ReactNode;
  className?: string;
  /** The dialog's name for screen readers. */
  label?: string;
  onKeyDown?: KeyboardEventHandler<HTMLDivElement>;
}

/** Rises from the bottom edge of a phone; a centred card on a wide screen. */
export function BottomSheet({ className, label, ...frame }: BottomSheetProps) {
  return (
    <DialogFrame
      {...frame}
      spring={SPRING_SHEET}
      aria-label={label}
      data-motion-sheet="true"
      layerClassName="items-end justify-center sm:items-center sm:p-4"
      className={mergeClassNames(
        'overlay-sheet max-h-[92%] w-full max-w-lg overflow-hidden rounded-t-sheet border-border border-t bg-bg pt-1 shadow-raised sm:max-h-[88%] sm:rounded-sheet sm:border',
        className,
      )}
    />
  );
}
