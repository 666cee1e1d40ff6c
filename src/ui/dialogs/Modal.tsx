import { type ReactNode, useId } from 'react';
import { SPRING_MODAL } from '../motion/springs.ts';
import { CloseButton } from './CloseButton.tsx';
import { OverlayLayer } from './OverlayLayer.tsx';
import { useFocusTrap } from './useFocusTrap.ts';
import { useOverlayClose } from './useOverlayClose.ts';

interface ModalProps {
  open: boolean;
  onClose: () => void;
  title: ReactNode;
  children: ReactNode;
}

/** A short message or question in the middle of the screen. */
export function Modal({ open, onClose, title, children }: ModalProps) {
  const titleId = useId();
  const dialog = useFocusTrap<HTMLDivElement>(open);
  useOverlayClose(dialog, open, onClose);

  return (
    <OverlayLayer open={open} onClose={onClose} spring={SPRING_MODAL} className="items-center justify-center p-4">
      <div
        ref={dialog}
        role="dialog"
        aria-modal="true"
        aria-labelledby={titleId}
        tabIndex={-1}
        className="overlay-modal relative flex max-h-full w-full max-w-96 flex-col rounded-sheet border border-border bg-card shadow-raised"
      >
        <div className="flex items-start gap-2 py-2 pr-2 pl-5">
          <h2 id={titleId} className="min-w-0 flex-1 py-2.5 font-semibold text-title wrap-anywhere">
            {title}
          </h2>
          <CloseButton onClick={onClose} />
        </div>
        <div className="min-h-0 overflow-y-auto overscroll-contain px-5 pb-5">{children}</div>
      </div>
    </OverlayLayer>
  );
}
