import { type RefObject, useEffect } from 'react';

/** A smaller change is a browser's bar, not a keyboard. */
const KEYBOARD_SHRINK_PX = 40;
const NEAR_END_PX = 200;

/** Keeps the newest messages in view when the on-screen keyboard opens. */
export function useKeepBottomOnViewportShrink(area: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const viewport = window.visualViewport;
    if (!viewport) return;
    let height = viewport.height;
    const follow = () => {
      const shrunkBy = height - viewport.height;
      height = viewport.height;
      const feed = area.current;
      // Zooming in shrinks it too, and whoever does that reads.
      if (!feed || shrunkBy <= KEYBOARD_SHRINK_PX || viewport.scale > 1) return;
      if (feed.scrollHeight - feed.scrollTop - feed.clientHeight >= NEAR_END_PX) return;
      requestAnimationFrame(() => feed.scrollTo({ top: feed.scrollHeight, behavior: 'instant' }));
    };
    viewport.addEventListener('resize', follow);
    return () => viewport.removeEventListener('resize', follow);
  }, [area]);
}
