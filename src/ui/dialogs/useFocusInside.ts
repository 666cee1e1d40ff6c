import { type RefObject, useEffect, useState } from 'react';
import { controlsIn, isFocusStop } from './focusStops.ts';

/** The buttons that opened the menus on the page. */
export const menuButtons = new WeakMap<Element, HTMLElement>();

/** A menu is gone as soon as it has opened a dialog: the way back leads to its button. */
function findOpener(): Element {
  const focused = document.activeElement ?? document.body;
  const menu = focused.closest('[data-popover]');
  return (menu && menuButtons.get(menu)) ?? focused;
}

/** The controls after the element, and then those before it, the nearest first. */
function neighboursOf(element: Element): HTMLElement[] {
  const controls = controlsIn(document.body);
  const place = controls.indexOf(element as HTMLElement);
  return place < 0 ? [] : [...controls.slice(place + 1), ...controls.slice(0, place).reverse()];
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
      const next = neighbours.find((stop) => stop.isConnected && !stop.closest('[inert]') && isFocusStop(stop));
      next?.focus({ preventScroll: true });
    };
  }, [active, dialog, opener]);
}
