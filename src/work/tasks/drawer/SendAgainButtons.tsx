/*
 * Draws one small button for each of the given people who is still among the card's
 * `peopleOptions`; a click passes that person's id to `card.sendAgain`.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { formatDisplayName } from '../../../core/people/names.ts';
import type { AssigneeState } from '../../../core/tasks/assignees/assigneeStates.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import type { TaskCard } from './useTaskCard.ts';

/** Gives the task once more to people who declined or did not manage it, unless they have left. */
export function SendAgainButtons({ card, rows }: { card: TaskCard; rows: readonly AssigneeState[] }) {
  // The order of `rows` is kept. When nobody is left the result is an empty array, which React
  // renders as nothing.
  const present = rows.filter(({ userId }) => card.peopleOptions.some(({ id }) => id === userId));
  return present.map(({ userId }) => (
    <Button
      key={userId}
      variant="secondary"
      size="sm"
      disabled={card.isBusy}
      onClick={() => card.sendAgain(userId)}
      className="max-w-full self-start"
    >
      <span className="truncate">
        {tx('Назначить повторно')} · {formatDisplayName(card.memberNames.get(userId)) || tx('Участник')}
      </span>
    </Button>
  ));
}
