/*
 * Chooses what stands below a task for somebody who does not edit it: the answer to an invitation,
 * or the main buttons with a note on materials.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { AcceptDeclineButtons } from '../assignees/AcceptDeclineButtons.tsx';
import { MainActions } from './MainActions.tsx';
import type { TaskCard } from './useTaskCard.ts';

/** What is asked of the person stays within reach of the thumb, however long the task is. */
export function ViewerFooter({ card }: { card: TaskCard }) {
  const { mainAction, edit } = card;
  if (mainAction === 'accept') {
    return <AcceptDeclineButtons busy={card.isBusy} onAccept={card.accept} onDecline={card.decline} />;
  }
  // The note depends on stored material lines, so a task without any shows the buttons alone. Its
  // wording separates 'finalize' from the other actions left at this point.
  return (
    <>
      {edit.stored.resLines.length > 0 && (
        <p className="mb-2.5 text-muted text-small">
          {tx(
            mainAction === 'finalize'
              ? 'Все отчитались. «Завершить» один раз обновит ресурсы.'
              : 'Ресурсы изменятся после отчётов всех исполнителей.',
          )}
        </p>
      )}
      <MainActions card={card} />
    </>
  );
}
