import { type RefObject, useLayoutEffect, useState } from 'react';
import { topmostDialog } from '../dialogs/topmostDialog.ts';
import { useSideBarLayout } from '../layout/useWideWindow.ts';
import { placeOfToasts } from './placeOfToasts.ts';

/** Lower ones are hidden, or drawn by something else, such as a checkbox. */
const PART_HEIGHT_MIN = 20;
/** After which a view, a dialog, a menu or the keyboard may have come or gone. */
const SIGNS = ['click', 'focusin', 'focusout', 'transitionend', 'animationend'];

/** Follows the page while there are toasts: the style of their stack. */
export function usePlaceOfToasts(stack: RefObject<HTMLElement | null>, active: boolean) {
  const hasSideBar = useSideBarLayout();
  const [place, setPlace] = useState({});
  useLayoutEffect(() => {
    if (!active) return;
    const measure = () => stack.current && setPlace(readPlace(stack.current.getBoundingClientRect(), hasSideBar));
    let frame = 0;
    let isPressed = false;
    const measureSoon = () => {
      cancelAnimationFrame(frame);
      // A field that loses its focus to a press must not bring the toasts under the finger.
      if (!isPressed) frame = requestAnimationFrame(measure);
    };
    measure();
    // A section whose buttons arrive late, too.
    const parts = new MutationObserver(measureSoon);
    parts.observe(document.body, { childList: true, subtree: true });
    const listening = new AbortController();
    const { signal } = listening;
    for (const event of ['pointerdown', 'pointerup', 'pointercancel'])
      window.addEventListener(
        event,
        () => {
          isPressed = event === 'pointerdown';
          measureSoon();
        },
        { signal, capture: true },
      );
    for (const sign of SIGNS) document.addEventListener(sign, measureSoon, { signal });
    window.visualViewport?.addEventListener('resize', measureSoon, { signal });
    return () => {
      cancelAnimationFrame(frame);
      parts.disconnect();
      listening.abort();
    };
  }, [stack, active, hasSideBar]);
  return place;
}

function readPlace(stack: DOMRect, hasSideBar: boolean) {
  const { offsetTop = 0, height = window.innerHeight } = window.visualViewport ?? {};
  // Dialogs lie beside a side bar.
  const dialog = hasSideBar ? null : topmostDialog();
  const spansOf = (selector: string, root: ParentNode = document) =>
    [...root.querySelectorAll(selector)]
      .map((part) => part.getBoundingClientRect())
      .filter((part) => part.height >= PART_HEIGHT_MIN && part.left < stack.right && part.right > stack.left);
  const spansInUse = () => {
    const menus = spansOf('[data-popover]');
    // Nothing behind an open menu is pressed before it, but the field that it belongs to.
    if (menus.length > 0) return [...menus, ...spansOf('input:focus, textarea:focus')];
    // The rows of a list are buttons, too, and there are others; those of a dialog are all needed.
    return dialog ? spansOf('input, textarea, button', dialog) : spansOf('input, textarea, [data-bar] button');
  };
  const place = placeOfToasts({
    height: stack.height,
    window: { top: offsetTop, bottom: offsetTop + height },
    isDialog: dialog !== null,
    bars: dialog ? [] : spansOf('[data-bar]'),
    inUse: spansInUse(),
  });
  if ('bottom' in place) return { bottom: window.innerHeight - place.bottom };
  return { top: `max(env(safe-area-inset-top), ${place.top}px)` };
}
