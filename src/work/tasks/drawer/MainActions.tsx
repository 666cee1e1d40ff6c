import Check from 'lucide-react/icons/check';
import { tx } from '../../../core/i18n/translate.ts';
import { finishTaskLabel } from '../../../core/tasks/statusBadge.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { InlineLoader } from '../../../ui/controls/Loader.tsx';
import type { TaskCard } from './useTaskCard.ts';

/** Closing the task, or saying that it could not be done. */
export function MainActions({ card }: { card: TaskCard }) {
  const { mainAction, myStatus, myOutcome, isBusy, isSaving } = card;
  if (mainAction !== 'done' && mainAction !== 'finalize') return null;
  const canFail = mainAction === 'done' && myStatus === 'accepted' && !myOutcome;
  return (
    <div className="flex flex-wrap gap-2 *:grow *:basis-32">
      {/* What was changed is saved first, so «Сохранить» is the one that stands out. */}
      <Button
        variant={card.edit.isChanged ? 'secondary' : 'primary'}
        disabled={isBusy || isSaving}
        onClick={card.complete}
      >
        {isBusy ? <InlineLoader size={18} /> : <Check size={20} aria-hidden />}
        {finishTaskLabel()}
      </Button>
      {canFail && (
        <Button variant="secondary" disabled={isBusy || isSaving} onClick={card.onFail}>
          {tx('Не получилось')}
        </Button>
      )}
    </div>
  );
}
