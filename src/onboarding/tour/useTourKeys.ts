/*
 * Handles the tour's keys with one listener on the document, which acts only while the card is the
 * topmost dialog and no other handler has claimed the key.
 */
import { type RefObject, useEffect, useEffectEvent } from 'react';
import { focusStops } from '../../ui/dialogs/focusStops.ts';
import { topmostDialog } from '../../ui/dialogs/topmostDialog.ts';
import type { TourStep } from './tourCourse.ts';

/** Escape skips. Tab goes round the card and the target of an interactive step, and never to the real screen below. */
export function useTourKeys(card: RefObject<HTMLElement | null>, step: TourStep, onSkip: () => void): void {
  // Sees the latest step and onSkip, though the listener is attached just once.
  const onKey = useEffectEvent((event: KeyboardEvent) => {
    if (event.defaultPrevented || topmostDialog() !== card.current) return;
    if (event.key === 'Escape') onSkip();
    if (event.key !== 'Tab') return;

    event.preventDefault();
    const areas = [card.current, step.interactive ? document.querySelector(step.selector) : null];
    const stops = areas.flatMap((area) => (area ? focusStops(area) : []));
    const place = stops.indexOf(document.activeElement as HTMLElement);
    // Wraps at both ends: Shift+Tab from stop 0 gives at(-1), the last. With focus elsewhere,
    // place is -1 and Tab goes to stop 0.
    stops.at(event.shiftKey ? Math.max(place, 0) - 1 : (place + 1) % stops.length)?.focus();
  });

  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKey(event);
    document.addEventListener('keydown', listener);
    return () => document.removeEventListener('keydown', listener);
  }, []);
}
