import { type RefObject, useEffect, useState } from 'react';
import { focusStops } from './focusStops.ts';

/** The buttons that opened the menus on the page. */
export const menuButtons = new WeakMap<Element, HTMLElement>();

/** A menu is gone as soon as it has opened a dialog: the way back leads to its button. */
function findOpener(): Element {
  const focused = document.activeElement ?? document.body;
  const menu = focused.closest('[data-popover]');
  return (menu && menuButtons.get(menu)) ?? focused;
}

/** Where Tab would go on from the element, and then where it came from. */
function neighboursOf(element: Element): HTMLElement[] {
  const stops = focusStops(document.body);
  const place = stops.indexOf(element as HTMLElement);
  return place < 0 ? [] : [...stops.slice(place + 1), ...stops.slice(0, place).reverse()];
}

/**
 * Moves the focus into a dialog while it is open, and back to where it was afterwards. Where the dialog has deleted the
 * row that it belonged to, the next one gets the focus.
 */
export function useFocusInside(dialog: RefObject<HTMLElement | null>, active: boolean): void {
  // Taken while the dialog is still being drawn: a field in it may ask for the focus before any effect runs.
  const [opener, setOpener] = useState<Element | null>(null);
  if (active && !opener) setOpener(findOpener());
  if (!active && opener) setOpener(null);

  useEffect(() => {
    const element = dialog.current;
    if (!active || !element) return;
    // A dialog that takes the place of another one goes back to where that one has just returned the focus.
    const before = opener?.isConnected ? opener : document.activeElement;
    const neighbours = before ? neighboursOf(before) : [];
    if (!element.contains(document.activeElement)) element.focus({ preventScroll: true });
    return () => {
      if (before instanceof HTMLElement && before.isConnected) return before.focus({ preventScroll: true });
      const focused = document.activeElement;
      if (focused !== document.body && !element.contains(focused)) return;
      neighbours.find((stop) => stop.isConnected && !stop.closest('[inert]'))?.focus({ preventScroll: true });
    };
  }, [active, dialog, opener]);
}
