/*
 * Draws one task of the list: a mark at the left, the title and details, the state with the due
 * date, and whatever this person can do with it. What to say and offer is decided by
 * describeTaskRow; the code here turns that view into elements, tones and buttons. Presses go up
 * through handlers that receive the task, and the row keeps no state of its own. While a task is
 * being selected or its card is open, some of the actions give way.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { useDay } from '../../../core/live/useDay.ts';
import type { AssigneeState } from '../../../core/tasks/assignees/assigneeStates.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { isClosedTaskStatus } from '../../../core/tasks/workItems/workflow.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { mergeClassNames } from '../../../ui/controls/classNames.ts';
import { RowMenu } from '../../../ui/controls/RowMenu.tsx';
import { Tag, TONE_TEXT_CLASS } from '../../../ui/controls/Tag.tsx';
import { CHOSEN_ROW_CLASS, ROW_TITLE_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { useKeepInView } from '../../../ui/layout/useKeepInView.ts';
import { ClampedText } from '../../../ui/text/ClampedText.tsx';
import { describeTaskRow, type RowViewer, type TaskRowView } from './describeTaskRow.ts';
import { FinishRing, type RowSelection, SelectionBox, UrgencyDot } from './TaskMarks.tsx';
import { TaskPlaceContact } from './TaskPlaceContact.tsx';

/**
 * Each handler is given the task, so a parent can share one set of functions between its rows.
 * TaskRow gathers them in `on` and passes the whole set to Answers, which picks the two that it
 * needs.
 */
interface TaskRowHandlers {
  onOpen: (task: Task) => void;
  onDelete: (task: Task) => void;
  onConfirmHold: (task: Task) => void;
  onAnswer: (task: Task, accept: boolean) => void;
  onComplete: (task: Task) => void;
  onFail: (task: Task) => void;
  onTakeBack: (task: Task) => void;
}

interface TaskRowProps extends TaskRowHandlers {
  task: Task;
  assignees: readonly AssigneeState[];
  /**
   * Decides what is offered: the same task can give one person a button to accept it and another
   * no action at all.
   */
  viewer: RowViewer;
  /** Its card is open. */
  isOpen: boolean;
  /**
   * Disables the finish ring, the answers, the removal of a refused edit and the menu entries.
   * Opening and selecting the task still work.
   */
  busy: boolean;
  /** What the server has against what this device has written of it. */
  refusal?: string;
  /** Given while tasks are being selected. */
  selection?: RowSelection;
}

/**
 * The keys are the values of `urgency` in TaskRowView, so a new urgency needs a tone here. `as
 * const` keeps the tones as literals, which the lookup in TONE_TEXT_CLASS relies on.
 */
const URGENCY_TONES = { overdue: 'danger', today: 'warning', calm: 'accent' } as const;

/** One task of the list. Its title covers the whole row, so a press anywhere beside the buttons opens it. */
export function TaskRow({ task, assignees, viewer, isOpen, busy, refusal, selection, ...on }: TaskRowProps) {
  const row = useKeepInView<HTMLElement>(isOpen);
  // «Сегодня» and «просрочено» follow the clock.
  useDay();
  // Worked out anew on each render. The view depends on the current day as well as on the props,
  // so a memo keyed by the props alone would still say «сегодня» the day after.
  const view = describeTaskRow(task, assignees, viewer);
  const isClosed = isClosedTaskStatus(task.status);
  // A closed task is quiet whatever its date, so urgency colours the mark only while there is work
  // left.
  const tone = isClosed ? 'quiet' : URGENCY_TONES[view.urgency];
  // The open card has the same buttons, and knows what was typed in it.
  const action = isOpen ? null : view.action;

  // Selection comes first: while tasks are being selected, the left square must tick the row and
  // not finish the task. An open card takes the ring away as well, since `action` is then null.
  const mark = () => {
    if (selection) return <SelectionBox title={task.title} {...selection} />;
    if (action === 'finish')
      return <FinishRing title={task.title} tone={tone} busy={busy} onClick={() => on.onComplete(task)} />;
    // Also stands for `confirm` and `accept`, whose buttons are below the text and not in this
    // square.
    return <UrgencyDot tone={tone} />;
  };

  // The article is positioned so that the menu, which is absolute, sits in its top right corner.
  // The right padding of the title and the grid leaves room for it. Menu entries that this person
  // may not use are passed as false instead of being shown disabled.
  return (
    <article
      ref={row}
      className={mergeClassNames(
        'relative flex hover:bg-accent/4',
        (isOpen || selection?.isSelected) && CHOSEN_ROW_CLASS,
      )}
    >
      {mark()}
      <div className="grid min-w-0 flex-1 grid-cols-1 items-start gap-x-6 gap-y-0.5 pt-2.75 pr-3 pb-2.25 @3xl:grid-cols-2 @3xl:pr-11">
        <div>
          <h3 className="pr-8 @3xl:pr-0">
            <button
              type="button"
              aria-current={isOpen || undefined}
              onClick={() => on.onOpen(task)}
              className={mergeClassNames(ROW_TITLE_CLASS, isClosed && 'text-muted')}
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
        </div>
        <StateLine view={view} />
        {refusal && (
          <div className="relative col-span-full flex items-center justify-between gap-3 text-small text-warning">
            <span className="whitespace-pre-line wrap-anywhere">{refusal}</span>
            <Button size="sm" variant="dangerText" disabled={busy} onClick={() => on.onTakeBack(task)}>
              {tx('Убрать')}
            </Button>
          </div>
        )}
        {(action === 'confirm' || action === 'accept') && <Answers task={task} action={action} busy={busy} {...on} />}
      </div>
      <RowMenu
        label={tx('Ещё')}
        className="absolute top-0 right-0"
        actions={[
          view.mayFail && { label: tx('Не получилось'), disabled: busy, onClick: () => on.onFail(task) },
          view.mayDelete && { label: tx('Удалить'), danger: true, disabled: busy, onClick: () => on.onDelete(task) },
        ]}
      />
    </article>
  );
}

/** Who has answered what takes a second line if it must, and the date one of its own. */
function StateLine({ view: { badge, people, due, urgency } }: { view: TaskRowView }) {
  // The people are cut after two lines, while the date never breaks and moves to a line of its own
  // when there is no room. A calm date keeps the muted colour of the paragraph; an overdue one is
  // `danger` and one for today is `warning`. The badge's `muted` tone is shown as the tag's
  // `quiet`.
  return (
    <p className="flex flex-wrap items-center gap-x-2.5 text-muted text-small">
      <span className="flex max-w-full items-start gap-1.5 @3xl:min-w-0 @3xl:grow @3xl:basis-56">
        <Tag tone={badge.tone === 'muted' ? 'quiet' : badge.tone}>{badge.label}</Tag>
        {people && <span className="line-clamp-2">{people}</span>}
      </span>
      {due && (
        <span
          className={mergeClassNames(
            'whitespace-nowrap @3xl:ml-auto',
            urgency !== 'calm' && TONE_TEXT_CLASS[URGENCY_TONES[urgency]],
          )}
        >
          {due}
        </span>
      )}
    </p>
  );
}

/**
 * `finish` and null are left out of the type: the ring handles the first, and the second has no
 * buttons. The check in TaskRow narrows the action before this is rendered.
 */
interface AnswersProps extends TaskRowHandlers {
  task: Task;
  action: 'confirm' | 'accept';
  busy: boolean;
}

/**
 * A held edit has one button, to confirm it. An invitation has two, and both go through
 * `onAnswer`, with true to accept and false to decline.
 */
function Answers({ task, action, busy, onConfirmHold, onAnswer }: AnswersProps) {
  return (
    <div className="mt-1.5 flex gap-2">
      {action === 'confirm' ? (
        <Button size="sm" disabled={busy} onClick={() => onConfirmHold(task)}>
          {tx('Подтвердить')}
        </Button>
      ) : (
        <>
          <Button size="sm" disabled={busy} onClick={() => onAnswer(task, true)}>
            {tx('Принять')}
          </Button>
          <Button size="sm" variant="secondary" disabled={busy} onClick={() => onAnswer(task, false)}>
            {tx('Отказаться')}
          </Button>
        </>
      )}
    </div>
  );
}
