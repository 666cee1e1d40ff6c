import { type RefObject, useEffect, useRef } from 'react';
import { keepTabInside } from './focusStops.ts';
import { topmostDialog } from './topmostDialog.ts';
import { useFocusInside } from './useFocusInside.ts';

/** Keeps Tab inside the dialog that the returned reference is attached to, as long as it lies on top. */
export function useFocusTrap<T extends HTMLElement>(active: boolean): RefObject<T | null> {
  const dialog = useRef<T>(null);
  useFocusInside(dialog, active);

  useEffect(() => {
    if (!active) return;
    const onKey = (event: KeyboardEvent) => {
      if (event.key !== 'Tab' || !dialog.current || topmostDialog() !== dialog.current) return;
      // A menu opened from the dialog hangs at the end of the page and keeps Tab to itself.
      if (!document.activeElement?.closest('[data-popover]')) keepTabInside(dialog.current, event);
    };
    document.addEventListener('keydown', onKey);
    return () => document.removeEventListener('keydown', onKey);
  }, [active]);

  return dialog;
}
