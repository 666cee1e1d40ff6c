/*
 * Shows the due date, the place and the materials of a task as plain reading. The materials come
 * from the stored side of the edit, not from its form, so changes not yet saved do not appear
 * here.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { formatDueDate } from '../../../core/time/dueDates.ts';
import { MaterialLinesSummary } from '../materials/MaterialLinesSummary.tsx';
import { TaskPlaceContact } from '../row/TaskPlaceContact.tsx';
import type { TaskCard } from './useTaskCard.ts';

/** Place, materials and due date, for people who only read them. */
export function TaskFacts({ card }: { card: TaskCard }) {
  const due = formatDueDate(card.task.due_date);
  return (
    <div className="flex flex-col gap-3">
      <p className="font-medium">{due ? tx('Срок: {due}', { due }) : tx('без срока')}</p>
      <TaskPlaceContact description={card.task.description} />
      <MaterialLinesSummary lines={card.edit.stored.resLines} {...card.stock} />
    </div>
  );
}
