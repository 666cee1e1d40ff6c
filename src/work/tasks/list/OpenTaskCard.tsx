/*
 * Joins the opened card to the task drawer. Rows and assignees come from the list, names and
 * rights from people, and what the user does in the drawer goes back to the card, the list or the
 * actions. Nothing is drawn while no card is open.
 */
import { legacyAssigneeIds, resolveEntityAssignees } from '../../../core/tasks/assignees/assigneeStates.ts';
import type { TaskActions } from '../actions/useTaskActions.ts';
import { TaskDrawer } from '../drawer/TaskDrawer.tsx';
import { mayEditTask } from '../row/describeTaskRow.ts';
import type { OpenTask } from './useOpenTask.ts';
import type { TaskList } from './useTaskList.ts';
import type { TaskPeople } from './useTaskPeople.ts';

interface OpenTaskCardProps {
  card: OpenTask;
  list: TaskList;
  people: TaskPeople;
  actions: TaskActions;
}

export function OpenTaskCard({ card, list, people, actions }: OpenTaskCardProps) {
  if (!card.opened) return null;
  const { task, handshakeOnly, stepsCalls } = card.opened;
  const { assignments, assigneeIds } = list;
  // The viewer's canEdit is a general right; the drawer gets the answer of mayEditTask, which
  // weighs it together with this task.
  const { userId, canEdit, names } = people.viewer;
  // The key is the task's id, so going to another task mounts a new drawer and no state of the
  // former one is carried over. When the drawer completes without naming a row, the task from the
  // card is used.
  return (
    <TaskDrawer
      key={task.id}
      task={task}
      isTrashed={card.isTrashed}
      tasks={list.tasks}
      peopleOptions={people.options}
      memberNames={names}
      memberAvatars={people.avatars}
      initialAssigneeIds={legacyAssigneeIds(task.id, assigneeIds, task.assignee_id)}
      handshakeRows={resolveEntityAssignees(task.id, assignments, assigneeIds, task.assignee_id)}
      currentUserId={userId}
      canEdit={mayEditTask(task, canEdit)}
      canAssign={people.canAssign}
      handshakeOnly={handshakeOnly}
      stepsCalls={stepsCalls}
      onHandshakeDone={() => card.endHandshake(task)}
      onClose={() => card.close(task)}
      onChanged={() => void list.reload()}
      onUpdate={card.update}
      onDeleteRequest={() => actions.ask('trash', task)}
      onConfirmHold={() => void actions.confirmHeld(task)}
      onComplete={(row = task) => actions.complete(row)}
      onFail={() => actions.ask('failure', task)}
    />
  );
}
