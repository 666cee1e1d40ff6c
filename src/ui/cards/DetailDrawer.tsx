import type { ReactNode } from 'react';
import { CloseButton } from '../dialogs/CloseButton.tsx';
import { OverlayLayer } from '../dialogs/OverlayLayer.tsx';
import { useFocusTrap } from '../dialogs/useFocusTrap.ts';
import { useOverlayClose } from '../dialogs/useOverlayClose.ts';
import { useWideWindow } from '../layout/useWideWindow.ts';
import { SPRING_SHEET } from '../motion/springs.ts';
import './detailDrawer.css';

interface DetailDrawerProps {
  open: boolean;
  onClose: () => void;
  /** In the user's language. */
  title: string;
  children: ReactNode;
  footer?: ReactNode;
  /** On a wide window the page makes room and stays in use, as a list does beside its open card. */
  beside?: boolean;
}

/** A card opens in it: the whole screen of a phone, the right side of a wide one. */
export function DetailDrawer({ open, onClose, title, children, footer, beside = false }: DetailDrawerProps) {
  const isBeside = useWideWindow() && beside;
  const dialog = useFocusTrap<HTMLDivElement>(open, !isBeside);
  useOverlayClose(dialog, open, onClose);

  return (
    <OverlayLayer
      open={open}
      onClose={onClose}
      spring={SPRING_SHEET}
      className={isBeside ? 'drawer-beside justify-end' : 'justify-end'}
    >
      <div
        ref={dialog}
        role="dialog"
        aria-modal={!isBeside}
        aria-label={title}
        tabIndex={-1}
        className="overlay-drawer relative flex h-full w-full flex-col border-border bg-bg shadow-raised sm:w-120 sm:border-l"
      >
        <div className="flex min-h-14 shrink-0 items-center gap-2 border-border border-b pt-[env(safe-area-inset-top)] pr-2 pl-4">
          <h2 className="min-w-0 flex-1 truncate font-semibold text-title">{title}</h2>
          <CloseButton onClick={onClose} />
        </div>
        <div className="min-h-0 flex-1 overflow-y-auto overscroll-contain p-4 pb-[max(1.5rem,env(safe-area-inset-bottom))]">
          {children}
        </div>
        {footer && (
          <div className="shrink-0 border-border border-t bg-card px-4 pt-3 pb-[max(0.75rem,env(safe-area-inset-bottom))]">
            {footer}
          </div>
        )}
      </div>
    </OverlayLayer>
  );
}
