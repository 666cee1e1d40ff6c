/*
 * Decides what the tasks are shown as: a board, an empty state, or sections of rows. For a row it
 * gathers assignees, refusal, busy state and selection by the task's id from the list, the actions
 * and the view. Deleting, failing and taking back go through actions.ask, while confirming,
 * answering and completing call their action directly.
 */
import { resolveEntityAssignees } from '../../../core/tasks/assignees/assigneeStates.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import type { TaskActions } from '../actions/useTaskActions.ts';
import { TaskWeekBoard } from '../board/TaskWeekBoard.tsx';
import { TaskRow } from '../row/TaskRow.tsx';
import { NoTasks } from './NoTasks.tsx';
import { TaskSections } from './TaskSections.tsx';
import type { TaskList } from './useTaskList.ts';
import type { TaskPeople } from './useTaskPeople.ts';
import type { TaskView } from './useTaskView.ts';

interface TaskListContentProps {
  list: TaskList;
  /** Those of the list that the view asks for. */
  shown: readonly Task[];
  /** More of them are still to come. */
  isBegun: boolean;
  view: TaskView;
  people: TaskPeople;
  actions: TaskActions;
  isPersonal: boolean;
  /** The task whose card is open. */
  openId?: string;
  onOpen: (task: Task) => void;
  onCreate: () => void;
}

/** The tasks as a list, a week or a board, or what stands there without any. */
export function TaskListContent(props: TaskListContentProps) {
  const { list, shown, isBegun, view, people, actions, isPersonal, openId, onOpen, onCreate } = props;
  const { viewer } = people;
  const { assignments, assigneeIds, refusals } = list;

  // This comes before the check for an empty list, so a week or a board without tasks is still
  // drawn as such and doesn't turn into NoTasks.
  if (view.mode !== 'list') {
    return (
      <TaskWeekBoard
        tasks={shown}
        assignees={assigneeIds}
        names={viewer.names}
        mode={view.mode}
        openId={openId}
        onOpen={onOpen}
      />
    );
  }
  if (shown.length === 0) {
    // Without the right to edit, onCreate is left out, which removes the buttons for creating from
    // the welcome.
    return <NoTasks view={view} isPersonal={isPersonal} onCreate={viewer.canEdit ? onCreate : undefined} />;
  }
  // The row is passed as a function, so TaskSections decides which tasks are drawn, and a folded
  // section builds no rows. Outside of selecting, selection is undefined instead of a pair with a
  // false flag. The refusals may be missing altogether, hence the optional lookup.
  return (
    <TaskSections tasks={shown} isBegun={isBegun} view={view}>
      {(task) => (
        <TaskRow
          task={task}
          assignees={resolveEntityAssignees(task.id, assignments, assigneeIds, task.assignee_id)}
          viewer={viewer}
          isOpen={task.id === openId}
          busy={actions.busyTaskIds.has(task.id)}
          refusal={refusals?.get(task.id)}
          selection={
            view.isSelecting
              ? { isSelected: view.selectedIds.includes(task.id), toggle: () => view.toggleSelected(task.id) }
              : undefined
          }
          onOpen={onOpen}
          onDelete={(row) => actions.ask('trash', row)}
          onConfirmHold={actions.confirmHeld}
          onAnswer={actions.answer}
          onComplete={actions.complete}
          onFail={(row) => actions.ask('failure', row)}
          onTakeBack={(row) => actions.ask('refusal', row)}
        />
      )}
    </TaskSections>
  );
}
