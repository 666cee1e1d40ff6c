/*
 * Offers ready business templates as the last step of the wizard. The card either opens the
 * template dialog or finishes at once, and both ways end in the same onComplete. The dialog is
 * rendered beside the card from the start and is shown by its open flag, with the current
 * workspace's id passed to it.
 */
import Check from 'lucide-react/icons/check';
import { useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { ForwardButton } from '../ForwardButton.tsx';
import { OnboardingCard } from '../OnboardingCard.tsx';
import { QuickStartTemplatesDialog } from '../templates/QuickStartTemplatesDialog.tsx';

export function TemplateOffer({ onComplete }: { onComplete: () => void }) {
  const { t, tx } = useLanguage();
  const { currentWorkspaceId } = useWorkspace();
  // Turns true and is not set back: the dialog's onClose is onComplete, so closing the dialog
  // finishes the step instead of returning to the card.
  const [isChoosing, setIsChoosing] = useState(false);
  // Each text also serves as the React key of its list item, so the points have to differ from one
  // another.
  const points = [
    tx('11 отраслевых профилей: стройка, IT, селлеры, автосервис, аренда'),
    tx('Готовые кассы, статьи расходов и категории материалов'),
  ];
  return (
    <>
      <OnboardingCard
        sticker="work"
        title={tx('Готовые шаблоны бизнеса')}
        text={tx('Разверните готовую структуру склада, счетов и номенклатуры в 1 клик под вашу нишу.')}
        onClose={onComplete}
      >
        <ul className="flex flex-col gap-2 rounded-control bg-sunken p-3 text-small">
          {points.map((point) => (
            <li key={point} className="flex gap-2">
              <Check size={16} aria-hidden className="mt-0.5 shrink-0 text-accent-text" />
              {point}
            </li>
          ))}
        </ul>
        <ForwardButton onClick={() => setIsChoosing(true)}>{tx('Выбрать шаблон бизнеса')}</ForwardButton>
        <Button variant="secondary" onClick={onComplete}>
          {t('onboarding.enterWorkspace')}
        </Button>
      </OnboardingCard>
      <QuickStartTemplatesDialog open={isChoosing} workspaceId={currentWorkspaceId} onClose={onComplete} />
    </>
  );
}
