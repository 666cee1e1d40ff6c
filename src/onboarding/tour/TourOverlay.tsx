/*
 * Runs a tour over the live page: it holds the step index and joins the spotlight, the card, the
 * layout and the keyboard handling. The current step feeds all of them, so changing the index
 * moves the lit area, the card and the Tab order together.
 */
import { useRef, useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { LAYERS } from '../../ui/dialogs/layers.ts';
import { useFocusInside } from '../../ui/dialogs/useFocusInside.ts';
import { Spotlight } from './Spotlight.tsx';
import { TourCard } from './TourCard.tsx';
import type { GuidedTour } from './tourCourse.ts';
import { useStepLayout } from './useStepLayout.ts';
import { useTourKeys } from './useTourKeys.ts';

interface TourOverlayProps {
  tour: GuidedTour;
  onComplete: () => void;
  /**
   * Reached from the close button, from Escape and from a click on the dimmed area.
   */
  onSkip: () => void;
  hasMoreInCourse: boolean;
}

/** Leads through the steps of a tour. Another tour begins at its first step. */
export function TourOverlay(props: TourOverlayProps) {
  // The key drops the old index when the view changes; otherwise index 2 of a three-step tour
  // would point past the end of a two-step one.
  return <TourSteps key={props.tour.view} {...props} />;
}

/** Not a `DialogFrame`: its layer would take the clicks that an interactive step lets through to the demo. */
function TourSteps({ tour, onComplete, onSkip, hasMoreInCourse }: TourOverlayProps) {
  const { tx } = useLanguage();
  const [index, setIndex] = useState(0);
  const dialog = useRef<HTMLDivElement>(null);
  const step = tour.steps[index];
  // The place is undefined on the first render, since the card must be in the DOM to be measured;
  // a layout effect fills it in before paint.
  const { spotlight, place } = useStepLayout(step, dialog);
  useFocusInside(dialog, true);
  useTourKeys(dialog, step, onSkip);

  return (
    <div className="pointer-events-none fixed inset-0" style={{ zIndex: LAYERS.tour }}>
      <Spotlight rect={spotlight} isOpen={step.interactive === true} onSkip={onSkip} />
      <div
        ref={dialog}
        role="dialog"
        aria-label={tx(tour.label)}
        aria-modal={!step.interactive}
        tabIndex={-1}
        className="pointer-events-auto absolute w-[min(22rem,100vw-1.5rem)]"
        style={place}
      >
        <TourCard
          key={index}
          tour={tour}
          index={index}
          hasMoreInCourse={hasMoreInCourse}
          onBack={() => setIndex(index - 1)}
          onNext={index + 1 < tour.steps.length ? () => setIndex(index + 1) : onComplete}
          onSkip={onSkip}
        />
      </div>
    </div>
  );
}
