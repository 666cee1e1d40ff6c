import { type RefObject, useEffect, useRef } from 'react';
import { keepTabInside } from './focusStops.ts';
import { topmostDialog } from './topmostDialog.ts';
import { useFocusInside } from './useFocusInside.ts';

/**
 * Moves the focus into the dialog that the returned reference is attached to, and keeps Tab inside as long as it lies on
 * top. One that is not modal lets Tab go on to the page.
 */
export function useFocusTrap<T extends HTMLElement>(active: boolean, isModal = true): RefObject<T | null> {
  const dialog = useRef<T>(null);
  useFocusInside(dialog, active);

  useEffect(() => {
    if (!active || !isModal) return;
    const onKey = (event: KeyboardEvent) => {
      if (event.key !== 'Tab' || !dialog.current || topmostDialog() !== dialog.current) return;
      // A menu opened from the dialog hangs at the end of the page and keeps Tab to itself.
      if (!document.activeElement?.closest('[data-popover]')) keepTabInside(dialog.current, event);
    };
    document.addEventListener('keydown', onKey);
    return () => document.removeEventListener('keydown', onKey);
  }, [active, isModal]);

  return dialog;
}
