/*
 * Offers a yes-or-no answer as two equal buttons that share one disabled state and one callback:
 * the first reports true, the second, drawn as secondary, reports false.
 */
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Button } from './Button.tsx';

export function AnswerButtons({ disabled, onAnswer }: { disabled: boolean; onAnswer: (isAccepted: boolean) => void }) {
  const { tx } = useLanguage();
  return (
    <div className="grid grid-cols-2 gap-2">
      <Button size="sm" disabled={disabled} onClick={() => onAnswer(true)}>
        {tx('Принять')}
      </Button>
      <Button size="sm" variant="secondary" disabled={disabled} onClick={() => onAnswer(false)}>
        {tx('Отклонить')}
      </Button>
    </div>
  );
}
