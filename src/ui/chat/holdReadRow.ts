import type { RefObject } from 'react';
import { firstVisibleMessage } from './firstVisibleMessage.ts';

/**
 * Holds the row being read in its place, whatever grows, arrives or goes above it. Returns the end of it.
 *
 * The browser's own scroll anchoring is switched off for it. Some browsers have none, the others drop it at the very
 * top, where older pages arrive, and at the end of a feed its moves look like the reader's.
 */
export function holdReadRow(scroller: HTMLElement, followsEnd: RefObject<boolean>): () => void {
  const feed = scroller.firstElementChild;
  if (!feed) return () => {};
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
}
