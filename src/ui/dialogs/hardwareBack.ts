import { useEffect, useEffectEvent } from 'react';
import { topmostDialog } from './topmostDialog.ts';

/** The phone's back button as an event of the window. Whoever prevents its default has used the press. */
export const HARDWARE_BACK_EVENT = 'doroz-hardware-back';

/**
 * Tells the page that the back button was pressed; true when something used the press. The event starts below the
 * window: for an event of its own, the window would not let the capturing listeners of overlays hear it first.
 */
export function dispatchHardwareBack(): boolean {
  return !document.dispatchEvent(new CustomEvent(HARDWARE_BACK_EVENT, { cancelable: true, bubbles: true }));
}

/**
 * While active, the back button calls `onBack`, unless a sheet lies on top: that one closes by itself. With `capture`
 * it is asked before the screens that it covers.
 */
export function useHardwareBack(active: boolean, onBack: () => void, capture = false): void {
  const handleBack = useEffectEvent((event: Event) => {
    if (event.defaultPrevented) return;
    if (topmostDialog()?.getAttribute('data-motion-sheet') === 'true') return;
    event.preventDefault();
    onBack();
  });

  useEffect(() => {
    if (!active) return;
    const listener = (event: Event) => handleBack(event);
    window.addEventListener(HARDWARE_BACK_EVENT, listener, { capture });
    return () => window.removeEventListener(HARDWARE_BACK_EVENT, listener, { capture });
  }, [active, capture]);
}
