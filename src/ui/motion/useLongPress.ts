import { type MouseEvent, type PointerEvent, useEffect, useRef } from 'react';
import { hapticSelection } from './haptics.ts';

const LONG_PRESS_MS = 420;
const LONG_PRESS_SLOP_PX = 10;
const CLICK_GUARD_MS = 480;

/** Handlers to spread on an element. Without `onLongPress` they do nothing. */
export function useLongPress(onLongPress: (() => void) | undefined) {
  const press = useRef<{ x: number; y: number; timer: ReturnType<typeof setTimeout> } | null>(null);
  const cancel = () => {
    clearTimeout(press.current?.timer);
    press.current = null;
  };
  useEffect(() => () => clearTimeout(press.current?.timer), []);

  return {
    onPointerDown(event: PointerEvent) {
      cancel();
      // React bubbles the events of a dialog that a child has opened in a portal.
      if (!onLongPress || event.button !== 0 || !event.currentTarget.contains(event.target as Node)) return;
      const timer = setTimeout(() => {
        press.current = null;
        hapticSelection();
        swallowNextClick();
        onLongPress();
      }, LONG_PRESS_MS);
      press.current = { x: event.clientX, y: event.clientY, timer };
    },
    onPointerMove({ clientX, clientY }: PointerEvent) {
      if (!press.current) return;
      const travel = Math.max(Math.abs(clientX - press.current.x), Math.abs(clientY - press.current.y));
      if (travel > LONG_PRESS_SLOP_PX) cancel();
    },
    onPointerUp: cancel,
    onPointerCancel: cancel,
    onPointerLeave: cancel,
    onContextMenu(event: MouseEvent) {
      if (onLongPress) event.preventDefault();
    },
  };
}

/**
 * The click that ends a long press must not act on what lies under the finger, however long the finger stays.
 * A new press ends the guard: its click is meant.
 */
export function swallowNextClick(): void {
  const guard = new AbortController();
  const options = { capture: true, signal: guard.signal };
  const end = () => guard.abort();
  const swallow = (event: Event) => {
    end();
    if ((event.target as Element).closest?.('[data-reaction-bar]')) return;
    event.preventDefault();
    event.stopPropagation();
  };
  window.addEventListener('click', swallow, options);
  window.addEventListener('pointerup', () => setTimeout(end, CLICK_GUARD_MS), options);
  for (const event of ['pointerdown', 'pointercancel', 'keydown']) window.addEventListener(event, end, options);
}
