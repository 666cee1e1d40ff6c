/*
 * Draws one task as a card that is a single button: title, deadline with status, then people, an
 * overlap warning and checklist progress where there are any. The board hands in the people's
 * names and the overlap flag ready made, and a press gives the whole task back through the
 * callback.
 */
import ListChecks from 'lucide-react/icons/list-checks';
import TriangleAlert from 'lucide-react/icons/triangle-alert';
import { formatDate } from '../../../core/i18n/formats.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { isTaskOverdue } from '../../../core/tasks/taskFocus.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { TASK_STATUS_LABELS } from '../../../core/tasks/taskVocabulary.ts';
import { dueClock, isWholeDay } from '../../../core/time/dueDates.ts';
import { mergeClassNames } from '../../../ui/controls/classNames.ts';
import { CARD_TITLE_CLASS, OPEN_CARD_CLASS, TAPPABLE_CARD_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { useKeepInView } from '../../../ui/layout/useKeepInView.ts';

interface BoardCardProps {
  task: Task;
  people: string;
  isOverlapping: boolean;
  isOpen: boolean;
  onOpen: (task: Task) => void;
}

/**
 * Fixed to Moscow, so a deadline reads the same whatever zone the device is in: 22:00 UTC on 2
 * March shows as 3 March.
 */
const DUE_DAY: Intl.DateTimeFormatOptions = { timeZone: 'Europe/Moscow', day: 'numeric', month: 'short' };
const DUE_TIME: Intl.DateTimeFormatOptions = { ...DUE_DAY, hour: '2-digit', minute: '2-digit' };

export function BoardCard({ task, people, isOverlapping, isOpen, onOpen }: BoardCardProps) {
  const card = useKeepInView<HTMLButtonElement>(isOpen);
  // The checklist may be absent: comparing an undefined length with 0 gives false, so the progress
  // row is left out just as for an empty list. With three items, one of them done, it reads 1/3. A
  // status without a label is shown as its raw value.
  const { title, status, due_date: dueDate, checklist } = task;
  return (
    <button
      ref={card}
      type="button"
      onClick={() => onOpen(task)}
      aria-current={isOpen || undefined}
      className={mergeClassNames(
        TAPPABLE_CARD_CLASS,
        'flex w-full flex-col gap-1 px-3 py-2.5 text-small',
        isOpen && OPEN_CARD_CLASS,
      )}
    >
      <span className={CARD_TITLE_CLASS}>{title}</span>
      <span className="text-muted">
        <span className={isTaskOverdue(dueDate, status) ? 'text-danger' : ''}>{dueText(dueDate)}</span> ·{' '}
        {tx(TASK_STATUS_LABELS[status] ?? status)}
      </span>
      {people && <span className="wrap-anywhere">{people}</span>}
      {isOverlapping && (
        <span className="flex items-center gap-1.5 font-medium text-warning">
          <TriangleAlert size={14} aria-hidden /> {tx('Пересечение у исполнителя')}
        </span>
      )}
      {checklist?.length > 0 && (
        <span className="flex items-center gap-1.5 text-muted">
          <ListChecks size={14} aria-hidden />
          {checklist.filter(({ done }) => done).length}/{checklist.length} {tx('пунктов')}
        </span>
      )}
    </button>
  );
}

function dueText(dueDate: string | null): string {
  // A whole-day deadline gets no hours and minutes, because its stored clock time is not one that
  // somebody chose. A null date falls through to the "no deadline" text.
  const due = dueDate && formatDate(new Date(dueDate), isWholeDay(dueDate) ? DUE_DAY : DUE_TIME);
  return due ? due + dueClock(dueDate) : tx('Без срока');
}
