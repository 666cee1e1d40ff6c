import { type RefObject, useEffect } from 'react';

/** Moves the focus into a dialog while it is open, and back to where it was afterwards. */
export function useFocusInside(dialog: RefObject<HTMLElement | null>, active: boolean): void {
  useEffect(() => {
    const element = dialog.current;
    if (!active || !element) return;
    const before = document.activeElement;
    // A field that asked for the focus itself keeps it.
    if (!element.contains(before)) element.focus({ preventScroll: true });
    return () => {
      if (before instanceof HTMLElement && before.isConnected && !element.contains(before)) {
        before.focus({ preventScroll: true });
      }
    };
  }, [active, dialog]);
}
