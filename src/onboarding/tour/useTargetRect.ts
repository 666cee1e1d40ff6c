import { useLayoutEffect, useState } from 'react';
import type { Rect } from './placeCard.ts';

/** No event tells that an element has appeared or was pushed aside by another. */
const MEASURE_EVERY_MS = 400;

/** Where the first element that matches stands in the window; null while there is none, or it is hidden. */
export function useTargetRect(selector: string): Rect | null {
  const [rect, setRect] = useState<Rect | null>(null);

  useLayoutEffect(() => {
    const measure = () => {
      const measured = measureTarget(selector);
      setRect((known) => (JSON.stringify(known) === JSON.stringify(measured) ? known : measured));
    };
    measure();
    const timer = setInterval(measure, MEASURE_EVERY_MS);
    window.addEventListener('resize', measure);
    // Scrolls don't bubble.
    document.addEventListener('scroll', measure, true);
    return () => {
      clearInterval(timer);
      window.removeEventListener('resize', measure);
      document.removeEventListener('scroll', measure, true);
    };
  }, [selector]);

  return rect;
}

export function measureTarget(selector: string): Rect | null {
  const box = document.querySelector(selector)?.getBoundingClientRect();
  return box?.width ? { top: box.top, left: box.left, width: box.width, height: box.height } : null;
}
