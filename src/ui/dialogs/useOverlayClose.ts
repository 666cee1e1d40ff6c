import { type RefObject, useEffect, useEffectEvent } from 'react';
import { HARDWARE_BACK_EVENT } from './hardwareBack.ts';
import { topmostDialog } from './topmostDialog.ts';

/**
 * Escape and the phone's back button close an overlay, but only the one on top. The event stops there: closing takes
 * effect at once, and the overlay below would find itself on top when its turn came.
 */
export function useOverlayClose(dialog: RefObject<Element | null>, open: boolean, onClose: () => void): void {
  const close = useEffectEvent((event: Event) => {
    // A menu lies over all of them and closes first.
    if (event.defaultPrevented || document.querySelector('[data-popover]') || topmostDialog() !== dialog.current)
      return;
    event.preventDefault();
    event.stopImmediatePropagation();
    onClose();
  });

  useEffect(() => {
    if (!open) return;
    const onKey = (event: KeyboardEvent) => {
      if (event.key === 'Escape') close(event);
    };
    const onBack = (event: Event) => close(event);
    window.addEventListener('keydown', onKey);
    window.addEventListener(HARDWARE_BACK_EVENT, onBack, { capture: true });
    return () => {
      window.removeEventListener('keydown', onKey);
      window.removeEventListener(HARDWARE_BACK_EVENT, onBack, { capture: true });
    };
  }, [open]);
}
