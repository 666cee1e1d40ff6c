/*
 * Leads a person through the first steps as a small state machine: the stage picks the card to
 * draw, and a card moves on by setting another stage or by calling back to the parent. The name
 * step appears only when the stored name is a placeholder. After it, or in its place, comes a
 * choice between entering at once, the slides and the business templates. No stage leads back to
 * an earlier one.
 */
import Briefcase from 'lucide-react/icons/briefcase';
import Compass from 'lucide-react/icons/compass';
import { useState } from 'react';
import { useAuth } from '../../core/auth/authContext.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { LinkRow } from '../../ui/layout/LinkRow.tsx';
import { ListSurface } from '../../ui/layout/ListSurface.tsx';
import { hapticSelection } from '../../ui/motion/haptics.ts';
import { ForwardButton } from '../ForwardButton.tsx';
import { OnboardingCard } from '../OnboardingCard.tsx';
import { NameForm } from './NameForm.tsx';
import { isPlaceholderName } from './placeholderName.ts';
import { TemplateOffer } from './TemplateOffer.tsx';
import { WizardSlides } from './WizardSlides.tsx';

type Stage = 'name' | 'experience_check' | 'slides' | 'preset_offer';

interface OnboardingWizardProps {
  /** Reopened from the help screen: the slides lead into the course, and cannot be skipped. */
  preferFullCourse: boolean;
  onComplete: () => void;
  onStartTraining: () => void;
}

/** What a person meets after the first sign-in. */
export function OnboardingWizard({ preferFullCourse, onComplete, onStartTraining }: OnboardingWizardProps) {
  const { tx } = useLanguage();
  const { profile } = useAuth();
  // The initial value is worked out at mount only, so the profile patch made by NameForm does not
  // move the stage; its onSaved does. A full name of "User" or "+7900" starts at 'name', while
  // "Anna" goes straight to the choice.
  const [stage, setStage] = useState<Stage>(isPlaceholderName(profile?.full_name) ? 'name' : 'experience_check');
  // Undefined leaves the name card and the slides without a close handler. The choice card does
  // not use it and passes onComplete itself.
  const skip = preferFullCourse ? undefined : onComplete;
  // Returns a handler instead of acting at once, so goTo('slides') can be given directly to
  // onClick.
  const goTo = (next: Stage) => () => {
    hapticSelection();
    setStage(next);
  };

  if (stage === 'name') return <NameForm onSaved={() => setStage('experience_check')} onClose={skip} />;
  if (stage === 'slides') return <WizardSlides onEnd={preferFullCourse ? onStartTraining : onComplete} onSkip={skip} />;
  if (stage === 'preset_offer') return <TemplateOffer onComplete={onComplete} />;
  // Drawn for 'experience_check', the one stage without a branch above. A new member of Stage
  // would land here too until it gets its own branch.
  return (
    <OnboardingCard
      title={tx('Начните с полезного')}
      text={tx('Откройте своё пространство сразу или настройте его с помощью готового шаблона.')}
      onClose={onComplete}
      closeLabel={tx('Пропустить')}
    >
      <ForwardButton onClick={onComplete}>{tx('Перейти к Zerud')}</ForwardButton>
      <ListSurface>
        <LinkRow
          label={tx('Короткое знакомство')}
          description={tx('4 простых шага системы')}
          icon={<Compass size={18} aria-hidden />}
          onClick={goTo('slides')}
        />
        <LinkRow
          label={tx('Настроить для бизнеса')}
          description={tx('Готовые шаблоны бизнеса')}
          icon={<Briefcase size={18} aria-hidden />}
          onClick={goTo('preset_offer')}
        />
      </ListSurface>
    </OnboardingCard>
  );
}
