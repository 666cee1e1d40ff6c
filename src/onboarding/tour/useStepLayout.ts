import { type RefObject, useLayoutEffect, useState } from 'react';
import { findFreePlace, type Point, placeCard, type Rect, type Screen, type Side, type Size } from './placeCard.ts';
import type { TourStep } from './tourCourse.ts';
import { measureTarget, useTargetRect } from './useTargetRect.ts';

const HEADER_HEIGHT = 56;

interface Sizes {
  card: Size;
  screen: Screen;
}

interface StepLayout {
  /** Null while the target is missing. */
  spotlight: Rect | null;
  /** Of the card; unknown only before the first paint. */
  place: Point | undefined;
}

/** Brings the step's target into view and finds the card a place beside it. */
export function useStepLayout(step: TourStep, card: RefObject<HTMLElement | null>): StepLayout {
  const { selector, placement: side } = step;
  const spotlight = useTargetRect(selector);
  const sizes = useSizes(card, step);
  const targetHeight = spotlight?.height;

  useLayoutEffect(() => {
    if (targetHeight && sizes) reveal(selector, side, sizes);
  }, [selector, side, sizes, targetHeight]);

  return { spotlight, place: sizes && placeCard(spotlight, side, sizes.card, sizes.screen) };
}

/** To the middle; or to the top, if the middle of a low screen leaves the card no room. */
function reveal(selector: string, side: Side, { card, screen }: Sizes): void {
  const element = document.querySelector(selector);
  element?.scrollIntoView({ block: 'center', inline: 'nearest' });
  const centred = measureTarget(selector);
  if (centred && !findFreePlace(centred, side, card, screen))
    element?.scrollIntoView({ block: 'start', inline: 'nearest' });
}

function useSizes(card: RefObject<HTMLElement | null>, step: TourStep): Sizes | undefined {
  const [sizes, setSizes] = useState<Sizes>();

  // biome-ignore lint/correctness/useExhaustiveDependencies: another step's card is measured before it is painted
  useLayoutEffect(() => {
    const element = card.current;
    if (!element) return;
    const measure = () =>
      setSizes({ card: { width: element.offsetWidth, height: element.offsetHeight }, screen: measureScreen() });
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    window.addEventListener('resize', measure);
    return () => {
      observer.disconnect();
      window.removeEventListener('resize', measure);
    };
  }, [card, step]);

  return sizes;
}

function measureScreen(): Screen {
  const inset = Number.parseFloat(getComputedStyle(document.documentElement).paddingTop) || 0;
  return { width: window.innerWidth, height: window.innerHeight, topBand: HEADER_HEIGHT + inset };
}
