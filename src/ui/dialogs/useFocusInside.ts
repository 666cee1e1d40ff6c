import { type RefObject, useEffect, useState } from 'react';

/** Moves the focus into a dialog while it is open, and back to where it was afterwards. */
export function useFocusInside(dialog: RefObject<HTMLElement | null>, active: boolean): void {
  // Taken while the dialog is still being drawn: a field in it may ask for the focus before any effect runs.
  const [opener, setOpener] = useState<Element | null>(null);
  if (active && !opener) setOpener(document.activeElement ?? document.body);
  if (!active && opener) setOpener(null);

  useEffect(() => {
    const element = dialog.current;
    if (!active || !element) return;
    // A dialog that takes the place of another one goes back to where that one has just returned the focus.
    const before = opener?.isConnected ? opener : document.activeElement;
    if (!element.contains(document.activeElement)) element.focus({ preventScroll: true });
    return () => {
      if (before instanceof HTMLElement && before.isConnected) before.focus({ preventScroll: true });
    };
  }, [active, dialog, opener]);
}
