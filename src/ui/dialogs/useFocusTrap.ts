import { type RefObject, useEffect, useRef } from 'react';
import { topmostDialog } from './topmostDialog.ts';
import { useFocusInside } from './useFocusInside.ts';

const FOCUSABLE = [
  'button:not([disabled])',
  'input:not([disabled])',
  'textarea:not([disabled])',
  'select:not([disabled])',
  'summary',
  'a[href]',
  '[tabindex]:not([tabindex="-1"])',
].join(',');

/** Keeps Tab inside the dialog that the returned reference is attached to, as long as it lies on top. */
export function useFocusTrap<T extends HTMLElement>(active: boolean): RefObject<T | null> {
  const dialog = useRef<T>(null);
  useFocusInside(dialog, active);

  useEffect(() => {
    if (!active) return;
    const onKey = (event: KeyboardEvent) => {
      if (event.key === 'Tab' && dialog.current && topmostDialog() === dialog.current)
        keepTabInside(dialog.current, event);
    };
    document.addEventListener('keydown', onKey);
    return () => document.removeEventListener('keydown', onKey);
  }, [active]);

  return dialog;
}

function keepTabInside(dialog: HTMLElement, event: KeyboardEvent): void {
  const stops = Array.from(dialog.querySelectorAll<HTMLElement>(FOCUSABLE)).filter(
    (element) => element.tabIndex >= 0 && element.getClientRects().length > 0,
  );
  const first = stops[0];
  const last = stops.at(-1);
  const focused = document.activeElement;
  // A menu opened from the dialog hangs at the end of the page.
  if (focused?.closest('[data-popover]')) return;
  if (!first || !last) {
    event.preventDefault();
    dialog.focus();
    return;
  }
  const isOutside = focused === dialog || !dialog.contains(focused);
  if (!isOutside && focused !== (event.shiftKey ? first : last)) return;
  event.preventDefault();
  (event.shiftKey ? last : first).focus();
}
