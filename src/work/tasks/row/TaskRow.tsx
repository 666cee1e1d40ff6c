import Ellipsis from 'lucide-react/icons/ellipsis';
import { useRef, useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import type { AssigneeState } from '../../../core/tasks/assignees/assigneeStates.ts';
import { finishTaskLabel } from '../../../core/tasks/statusBadge.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { isClosedTaskStatus } from '../../../core/tasks/workItems/workflow.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { mergeClassNames } from '../../../ui/controls/classNames.ts';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import { MenuRow } from '../../../ui/controls/MenuRow.tsx';
import { AnchoredPopover } from '../../../ui/dialogs/AnchoredPopover.tsx';
import { CARD_TITLE_CLASS, ITEM_CARD_CLASS, OPEN_CARD_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { useKeepInView } from '../../../ui/layout/useKeepInView.ts';
import { ClampedText } from '../../../ui/text/ClampedText.tsx';
import { describeTaskRow, type RowViewer, type TaskRowView } from './describeTaskRow.ts';
import { TaskPlaceContact } from './TaskPlaceContact.tsx';

export interface TaskRowHandlers {
  onOpen: (task: Task) => void;
  onDelete: (task: Task) => void;
  onConfirmHold: (task: Task) => void;
  onAnswer: (task: Task, accept: boolean) => void;
  onComplete: (task: Task) => void;
  onFail: (task: Task) => void;
}

interface TaskRowProps extends TaskRowHandlers {
  task: Task;
  assignees: readonly AssigneeState[];
  viewer: RowViewer;
  /** Its card is open. */
  isOpen: boolean;
  busy: boolean;
}

const URGENCY = {
  overdue: { dot: 'bg-danger', text: 'text-danger' },
  today: { dot: 'bg-warning', text: 'text-warning' },
  calm: { dot: 'bg-accent', text: 'text-muted' },
};
const BADGES = {
  accent: 'bg-accent/12 text-accent-text',
  warning: 'bg-warning/12 text-warning',
  success: 'bg-success/12 text-success',
  muted: 'bg-sunken text-muted',
};

/** One task of the list. Its title covers the whole card, so a press anywhere beside the buttons opens it. */
export function TaskRow({ task, assignees, viewer, isOpen, busy, ...on }: TaskRowProps) {
  const row = useKeepInView<HTMLElement>(isOpen);
  const view = describeTaskRow(task, assignees, viewer);
  const { dot, text } = URGENCY[view.urgency];
  const isClosed = isClosedTaskStatus(task.status);
  const hasMenu = view.mayDelete || view.mayFail;
  return (
    <article
      ref={row}
      className={mergeClassNames(
        ITEM_CARD_CLASS,
        'relative flex gap-3 py-3 pl-3.5',
        hasMenu ? 'pr-1.5' : 'pr-3.5',
        isOpen && OPEN_CARD_CLASS,
      )}
    >
      <span
        aria-hidden
        className={mergeClassNames('mt-1.5 size-2 shrink-0 rounded-full', dot, isClosed && 'bg-faint')}
      />
      <div className="flex min-w-0 flex-1 flex-wrap items-center gap-x-4 gap-y-2.5">
        <div className="flex min-w-0 flex-1 basis-60 flex-col gap-1">
          <h3>
            <button
              type="button"
              aria-current={isOpen || undefined}
              onClick={() => on.onOpen(task)}
              className={mergeClassNames(
                CARD_TITLE_CLASS,
                'text-left before:absolute before:inset-0 before:rounded-card focus-visible:outline-none focus-visible:before:outline-2 focus-visible:before:outline-accent',
                isClosed && 'text-muted',
              )}
            >
              {task.title}
            </button>
          </h3>
          {view.resources && <p className="whitespace-pre-line text-small wrap-anywhere">{view.resources}</p>}
          <TaskPlaceContact description={task.description} compact />
          {view.failure && (
            <ClampedText
              value={tx('Не получилось · {reason}', { reason: view.failure })}
              className="relative text-small"
            />
          )}
          <p className={`text-small wrap-anywhere ${text}`}>
            <span
              className={`mr-2 inline-block rounded-chip px-2 py-0.5 font-medium text-caption ${BADGES[view.badge.tone]}`}
            >
              {view.badge.label}
            </span>
            {view.people}
            {view.people && view.due && ' · '}
            <span className="inline-block">{view.due}</span>
          </p>
        </div>
        {/* The open card has the same buttons, and knows what was typed in it. */}
        {!isOpen && <RowActions task={task} view={view} busy={busy} {...on} />}
      </div>
      {hasMenu && <RowMenu task={task} view={view} busy={busy} {...on} />}
    </article>
  );
}

interface RowPartProps extends TaskRowHandlers {
  task: Task;
  view: TaskRowView;
  busy: boolean;
}

function RowActions({ task, view, busy, onConfirmHold, onAnswer, onComplete }: RowPartProps) {
  if (!view.action) return null;
  return (
    <div className="relative flex gap-2">
      {view.action === 'confirm' && (
        <Button size="sm" disabled={busy} onClick={() => onConfirmHold(task)}>
          {tx('Подтвердить')}
        </Button>
      )}
      {view.action === 'accept' && (
        <>
          <Button size="sm" disabled={busy} onClick={() => onAnswer(task, true)}>
            {tx('Принять')}
          </Button>
          <Button size="sm" variant="secondary" disabled={busy} onClick={() => onAnswer(task, false)}>
            {tx('Отказаться')}
          </Button>
        </>
      )}
      {view.action === 'finish' && (
        <Button size="sm" variant="secondary" disabled={busy} onClick={() => onComplete(task)}>
          {busy ? tx('Сохранение...') : finishTaskLabel()}
        </Button>
      )}
    </div>
  );
}

function RowMenu({ task, view, busy, onFail, onDelete }: RowPartProps) {
  const trigger = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  const choose = (act: (task: Task) => void) => () => {
    setIsOpen(false);
    act(task);
  };
  return (
    <>
      <IconButton
        ref={trigger}
        label={tx('Ещё')}
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
        className="-my-2.5 relative"
      >
        <Ellipsis size={18} aria-hidden />
      </IconButton>
      <AnchoredPopover open={isOpen} onClose={() => setIsOpen(false)} anchorRef={trigger} minWidth={200}>
        {view.mayFail && (
          <MenuRow disabled={busy} onClick={choose(onFail)}>
            {tx('Не получилось')}
          </MenuRow>
        )}
        {view.mayDelete && (
          <MenuRow danger disabled={busy} onClick={choose(onDelete)}>
            {tx('Удалить')}
          </MenuRow>
        )}
      </AnchoredPopover>
    </>
  );
}
