import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { stripHoldMarker } from '../../../core/offline/heldEdits.ts';
import { AssignmentInviteCard } from '../assignees/AssignmentInviteCard.tsx';
import { TaskFacts } from './TaskFacts.tsx';
import type { TaskCard } from './useTaskCard.ts';

/** Before the invitation is answered, the card shows what is asked for and nothing else. */
export function InviteMode({ card }: { card: TaskCard }) {
  const { tx } = useLanguage();
  return (
    <AssignmentInviteCard
      kindLabel={tx('задача')}
      title={card.task.title}
      description={stripHoldMarker(card.edit.stored.description)}
      meta={<TaskFacts card={card} />}
      busy={card.isBusy}
      onAccept={card.accept}
      onDecline={card.decline}
    />
  );
}
