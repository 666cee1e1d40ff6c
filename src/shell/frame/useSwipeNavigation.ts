import { type RefObject, useEffect, useEffectEvent } from 'react';
import { topmostDialog } from '../../ui/dialogs/topmostDialog.ts';
import { swallowNextClick } from '../../ui/motion/useLongPress.ts';
import { type SwipeAxis, swipeAxis, swipeDirection } from './swipe.ts';

/** Where a sideways move has a meaning of its own. */
const OWN_MOVES =
  "input, textarea, select, [contenteditable='true'], [draggable='true'], [data-card-drag], [data-own-drag], .overflow-x-auto, .touch-none";

interface Swipe {
  x: number;
  y: number;
  axis: SwipeAxis | null;
  /** How far sideways it has come; the event that ends it may not tell. */
  dx: number;
}

/** A swipe over the current view turns to the neighbouring place of the dock. In a zoomed page it moves the page. */
export function useSwipeNavigation(
  area: RefObject<HTMLElement | null>,
  enabled: boolean,
  onSwipe: (direction: 'prev' | 'next') => void,
): void {
  const mayStart = useEffectEvent((event: PointerEvent) => {
    const target = event.target as Element;
    // A second finger begins a zoom.
    const isAlone = event.isPrimary && (event.pointerType !== 'mouse' || event.button === 0);
    return enabled && isAlone && !isZoomed() && Boolean(area.current?.contains(target)) && !target.closest(OWN_MOVES);
  });
  const finish = useEffectEvent((dx: number, isMouse: boolean) => {
    const direction = swipeDirection(dx);
    // A mouse that marks text moves sideways as well, and so does a finger whose long press has opened a menu.
    const isMarkingText = window.getSelection()?.isCollapsed === false;
    if (!enabled || !direction || isMarkingText || topmostDialog()) return;
    // A mouse also clicks what it was pressed on.
    if (isMouse) swallowNextClick();
    onSwipe(direction);
  });

  useEffect(() => {
    let swipe: Swipe | null = null;
    const start = (event: PointerEvent) => {
      swipe = mayStart(event) ? { x: event.clientX, y: event.clientY, axis: null, dx: 0 } : null;
    };
    const follow = (event: PointerEvent) => {
      if (!swipe) return;
      swipe.dx = event.clientX - swipe.x;
      swipe.axis ??= swipeAxis(swipe.dx, event.clientY - swipe.y);
    };
    const end = (event: PointerEvent) => {
      const ended = swipe;
      swipe = null;
      if (ended?.axis === 'horizontal') finish(ended.dx, event.pointerType === 'mouse');
    };
    const listening = new AbortController();
    const { signal } = listening;
    window.addEventListener('pointerdown', start, { signal, capture: true });
    window.addEventListener('pointermove', follow, { signal, passive: true });
    window.addEventListener('pointerup', end, { signal });
    window.addEventListener('pointercancel', end, { signal });
    // By this the stylesheet leaves sideways movements to the browser.
    const markZoom = () => area.current?.toggleAttribute('data-zoomed', isZoomed());
    window.visualViewport?.addEventListener('resize', markZoom, { signal });
    return () => listening.abort();
  }, [area]);
}

const isZoomed = () => (window.visualViewport?.scale ?? 1) > 1;
