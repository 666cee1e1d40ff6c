import { type RefObject, useLayoutEffect, useState } from 'react';

interface Span {
  top: number;
  bottom: number;
}

const GAP = 8;
/** What an ordinary notice takes. */
const ROOM = 88;

/** Where notices neither cover a bar nor reach into the next one below it. */
export const topBelowBars = (bars: readonly Span[]): number =>
  bars
    .toSorted((one, other) => one.top - other.top)
    .reduce((top, bar) => (bar.top < top + ROOM && bar.bottom > top - GAP ? bar.bottom + GAP : top), 0);

/**
 * Follows the bars (`data-bar`) of the page and of the dialogs that open over it: they hold «Назад» and «Закрыть». 0 for
 * a page without one.
 */
export function useTopBelowBars(stack: RefObject<HTMLElement | null>, active: boolean): number {
  const [top, setTop] = useState(0);
  useLayoutEffect(() => {
    if (!active) return;
    const measure = () => {
      const { left, right } = stack.current!.getBoundingClientRect();
      const bars = [...document.querySelectorAll('[data-bar]')].map((bar) => bar.getBoundingClientRect());
      setTop(topBelowBars(bars.filter((bar) => bar.height > 0 && bar.left < right && bar.right > left)));
    };
    measure();
    const dialogs = new MutationObserver(measure);
    dialogs.observe(document.body, { childList: true });
    const ends = ['transitionend', 'animationend'];
    for (const end of ends) document.addEventListener(end, measure);
    return () => {
      dialogs.disconnect();
      for (const end of ends) document.removeEventListener(end, measure);
    };
  }, [stack, active]);
  return top;
}
