/*
 * Draws a dismissible error box with the text as an alert, which screen readers announce when it
 * appears.
 */
import type { ReactNode } from 'react';
import { CloseButton } from '../../../ui/dialogs/CloseButton.tsx';

interface ErrorStripProps {
  text: string;
  /**
   * Closing is left to the owner. The strip keeps no state, so it stays until the parent stops
   * rendering it.
   */
  onClose: () => void;
  /** A way out of the failure. */
  children?: ReactNode;
}

/** What went wrong last, under the messages. */
export function ErrorStrip({ text, onClose, children }: ErrorStripProps) {
  return (
    <div className="mt-2.5 rounded-control bg-card">
      <div className="flex items-start rounded-control border border-danger/30 bg-danger/8 pl-3">
        <div className="min-w-0 flex-1 py-3">
          <p role="alert" className="wrap-anywhere text-danger text-small">
            {text}
          </p>
          {children}
        </div>
        <CloseButton onClick={onClose} className="hover:bg-transparent" />
      </div>
    </div>
  );
}
