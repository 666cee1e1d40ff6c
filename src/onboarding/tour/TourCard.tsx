/*
 * Draws the current step of a tour: mascot, texts, progress and buttons. It keeps no step state;
 * the index comes from TourOverlay, and the buttons only call back. TourOverlay keys the card by
 * index, so each step mounts a new one, and the focus effect relies on that.
 */
import ArrowLeft from 'lucide-react/icons/arrow-left';
import ArrowRight from 'lucide-react/icons/arrow-right';
import Check from 'lucide-react/icons/check';
import { useEffect, useRef } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { IconButton } from '../../ui/controls/IconButton.tsx';
import { CloseButton } from '../../ui/dialogs/CloseButton.tsx';
import { Mascot } from '../Mascot.tsx';
import { StepPills } from '../StepPills.tsx';
import type { GuidedTour } from './tourCourse.ts';

interface TourCardProps {
  tour: GuidedTour;
  /**
   * Counts from zero and must lie within tour.steps, because the step is read without a check. The
   * back button is left out at 0, so onBack can't lead below it.
   */
  index: number;
  hasMoreInCourse: boolean;
  onBack: () => void;
  /**
   * Also called on the last step, where TourOverlay passes its onComplete here.
   */
  onNext: () => void;
  onSkip: () => void;
}

/** One step. It is made anew for each, so that it comes in again and its main button takes the focus. */
export function TourCard({ tour, index, hasMoreInCourse, onBack, onNext, onSkip }: TourCardProps) {
  const { tx } = useLanguage();
  const mainButton = useRef<HTMLButtonElement>(null);
  // Runs once per mount, which is once per step thanks to the key. Without preventScroll the focus
  // could scroll the page and compete with the scrolling that useStepLayout does for the target.
  useEffect(() => mainButton.current?.focus({ preventScroll: true }), []);

  const step = tour.steps[index];
  // Chooses only the wording and icon of the main button. At index 2 of 3 steps, 3 < 3 is false,
  // so hasMoreInCourse decides between going on and done.
  const goesOn = index + 1 < tour.steps.length || hasMoreInCourse;

  return (
    <div className="tour-card-in max-h-[min(78dvh,560px)] overflow-y-auto rounded-sheet border border-border bg-raised p-4 shadow-raised">
      <div className="flex items-center gap-3">
        <Mascot id={step.sticker} size={52} />
        <div className="min-w-0 flex-1">
          <p className="font-semibold text-caption">
            <span className="mr-1 text-accent-text uppercase">{tx(tour.label)}</span>{' '}
            <span className="whitespace-nowrap text-muted">{`${index + 1} / ${tour.steps.length}`}</span>
          </p>
          <h2 className="font-bold text-title">{tx(step.title)}</h2>
        </div>
        <CloseButton onClick={onSkip} className="-mt-2 -mr-2 -ml-3 self-start" />
      </div>
      <p className="mt-2 text-muted">{tx(step.description)}</p>
      <div className="mt-3 flex items-center gap-2">
        <div className="mr-auto">
          <StepPills count={tour.steps.length} current={index} />
        </div>
        {index > 0 && (
          <IconButton label={tx('Назад')} onClick={onBack}>
            <ArrowLeft size={20} aria-hidden />
          </IconButton>
        )}
        <Button ref={mainButton} onClick={onNext}>
          {!goesOn && <Check size={18} aria-hidden />}
          {tx(goesOn ? 'Дальше' : 'Готово')}
          {goesOn && <ArrowRight size={18} aria-hidden />}
        </Button>
      </div>
    </div>
  );
}
