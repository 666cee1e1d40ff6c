import { type RefObject, useEffect } from 'react';
import { firstVisibleMessage } from '../../ui/chat/firstVisibleMessage.ts';

/**
 * Holds the row being read in its place, whatever grows, arrives or goes above it. The browser's own scroll anchoring
 * is switched off for it: some browsers have none, and the others drop it at the very top, where older pages arrive.
 */
export function useSteadyRow(area: RefObject<HTMLElement | null>, followsEnd: RefObject<boolean>): void {
  useEffect(() => {
    const scroller = area.current;
    const feed = scroller?.firstElementChild;
    if (!scroller || !feed) return;
    // Measured from the top of the feed, so that the reader's own scrolling doesn't change it.
    const placeOf = (row: Element) => row.getBoundingClientRect().top - feed.getBoundingClientRect().top;
    let anchor: { row: Element; place: number } | undefined;

    const hold = () => {
      const isShown = scroller.clientHeight > 0;
      const shift = isShown && anchor?.row.isConnected ? placeOf(anchor.row) - anchor.place : 0;
      if (Math.abs(shift) >= 0.5 && !followsEnd.current) scroller.scrollTop += shift;
      const row = isShown ? firstVisibleMessage(scroller) : undefined;
      anchor = row && { row, place: placeOf(row) };
    };

    const sizes = new ResizeObserver(hold);
    sizes.observe(feed);
    scroller.style.overflowAnchor = 'none';
    scroller.addEventListener('scroll', hold, { passive: true });
    return () => {
      sizes.disconnect();
      scroller.removeEventListener('scroll', hold);
    };
  }, [area, followsEnd]);
}
