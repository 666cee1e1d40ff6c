/*
 * Offers the next tour as a card, with its name, its description and how far the course has come.
 * It holds no state: the tour's texts come from the course data by view, and the two callbacks
 * report the choice.
 */
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { ForwardButton } from '../ForwardButton.tsx';
import { OnboardingCard } from '../OnboardingCard.tsx';
import { findTourForView } from './tourCourse.ts';
import { countFinishedTours, TOUR_VIEWS, type TourView } from './tourOrder.ts';

interface NextTourPromptProps {
  view: TourView;
  /**
   * May hold names that are not in TOUR_VIEWS. The count runs over TOUR_VIEWS, so n can't exceed
   * the total: ['chat', 'old'] gives 1 of 7.
   */
  completedTours: readonly string[];
  onContinue: () => void;
  /**
   * Shared by the card's own close control and the left button.
   */
  onDismiss: () => void;
}

export function NextTourPrompt({ view, completedTours, onContinue, onDismiss }: NextTourPromptProps) {
  const { tx } = useLanguage();
  const { label, description } = findTourForView(view);
  return (
    <OnboardingCard
      isLow
      top={<p className="font-semibold text-accent-text text-caption tracking-wider">{tx('DUROZ')}</p>}
      title={tx('Дальше — {label}', { label: tx(label) })}
      text={tx(description)}
      onClose={onDismiss}
    >
      <p className="-mt-3 text-center text-muted text-small">
        {tx('{n} из {total}', { n: countFinishedTours(completedTours), total: TOUR_VIEWS.length })}
      </p>
      <div className="grid grid-cols-2 gap-2">
        <Button variant="secondary" onClick={onDismiss}>
          {tx('Позже')}
        </Button>
        <ForwardButton onClick={onContinue}>{tx('Дальше')}</ForwardButton>
      </div>
    </OnboardingCard>
  );
}
