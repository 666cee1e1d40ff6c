/*
 * Shows the onboarding slides one at a time, with the index as its only state; the button moves
 * forward until the last slide, where it calls onEnd.
 */
import { useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { ForwardButton } from '../ForwardButton.tsx';
import { OnboardingCard } from '../OnboardingCard.tsx';
import { StepPills } from '../StepPills.tsx';
import { ONBOARDING_SLIDES } from './onboardingSlides.ts';

export function WizardSlides({ onEnd, onSkip }: { onEnd: () => void; onSkip?: () => void }) {
  const { t, tx } = useLanguage();
  const [index, setIndex] = useState(0);
  // The index stays in range because it grows only while isLast is false. The list needs at least
  // one slide, or this destructuring would throw.
  const { sticker, title, description } = ONBOARDING_SLIDES[index];
  // With four slides, indexes 0 to 2 lead to the next one and index 3 ends.
  const isLast = index === ONBOARDING_SLIDES.length - 1;
  return (
    <OnboardingCard
      sticker={sticker}
      top={<StepPills count={ONBOARDING_SLIDES.length} current={index} />}
      title={tx(title)}
      text={tx(description)}
      onClose={onSkip}
      closeLabel={tx('Пропустить')}
    >
      <ForwardButton onClick={() => (isLast ? onEnd() : setIndex(index + 1))}>
        {isLast ? t('onboarding.enterWorkspace') : tx('Дальше')}
      </ForwardButton>
    </OnboardingCard>
  );
}
