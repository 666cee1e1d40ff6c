import { type ReactNode, useId } from 'react';
import { CloseButton } from './CloseButton.tsx';
import { DialogFrame } from './DialogFrame.tsx';

interface ModalProps {
  open: boolean;
  onClose: () => void;
  title: ReactNode;
  children: ReactNode;
  /** The id of the text that a screen reader hears together with the title. */
  describedBy?: string;
}

/** A short message or question in the middle of the screen. */
export function Modal({ open, onClose, title, children, describedBy }: ModalProps) {
  const titleId = useId();
  return (
    <DialogFrame
      open={open}
      onClose={onClose}
      aria-labelledby={titleId}
      aria-describedby={describedBy}
      layerClassName="items-center justify-center p-4"
      className="overlay-modal max-h-full w-full max-w-96 rounded-sheet border border-border bg-card shadow-raised"
    >
      <div className="flex items-start gap-2 py-2 pr-2 pl-5">
        <h2 id={titleId} className="min-w-0 flex-1 py-2.5 font-semibold text-title wrap-anywhere">
          {title}
        </h2>
        <CloseButton onClick={onClose} />
      </div>
      <div className="min-h-0 overflow-y-auto overscroll-contain px-5 pb-5">{children}</div>
    </DialogFrame>
  );
}
