/*
 * Brings the task tab together. The hooks load the tasks, hold the view and the opened card, and
 * carry out actions; their results go down to the toolbar, the list or the trash, the card and the
 * dialogs. The view narrows the loaded list to the shown tasks. After a change the way back is
 * list.reload, which the actions, the card and the dialogs are given or call through a callback.
 */
import { useCallback, useState } from 'react';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { useWorkspace } from '../../../core/workspace/workspaceContext.ts';
import { useOpenedDialog } from '../../../ui/dialogs/useOpenedDialog.ts';
import type { TabChrome } from '../../../ui/layout/tabChrome.ts';
import { BulkPlanDialog } from '../actions/BulkPlanDialog.tsx';
import { TaskQuestions } from '../actions/TaskQuestions.tsx';
import { useTaskActions } from '../actions/useTaskActions.ts';
import { NewTaskDialog } from '../create/NewTaskDialog.tsx';
import { OpenTaskCard } from './OpenTaskCard.tsx';
import { TaskListContent } from './TaskListContent.tsx';
import { TaskListState } from './TaskListState.tsx';
import { TaskToolbar } from './TaskToolbar.tsx';
import { TrashList } from './TrashList.tsx';
import { useOpenTask } from './useOpenTask.ts';
import { useShownTasks } from './useShownTasks.ts';
import { useTaskChrome } from './useTaskChrome.ts';
import { useTaskList } from './useTaskList.ts';
import { useTaskPeople } from './useTaskPeople.ts';
import { useTaskView } from './useTaskView.ts';

interface TasksTabProps {
  active?: boolean;
  onChrome?: (chrome: TabChrome) => void;
}

/** The tasks of the current space, and everything that is done from their list. */
export function TasksTab({ active = true, onChrome }: TasksTabProps) {
  useLanguage();
  const { currentWorkspace: workspace, currentWorkspaceId: workspaceId } = useWorkspace();
  const people = useTaskPeople();
  const { canEdit } = people.viewer;
  const list = useTaskList({ workspaceId, active });
  const view = useTaskView();
  const shown = useShownTasks(list, view);
  // Before all tasks are there, the newest can only stand where the newest come first.
  const isBegun = list.newest.length > 0 && view.isPlain;
  // Without a network a card comes from the list, which the device may still be reading.
  const hasCards = !(list.isLoading && isBrowserOffline());
  // A hidden tab passes false here whatever the list does. In an active one, loading with a
  // network still allows cards, and loading without one holds them back until the list is there.
  const card = useOpenTask(list.tasks, active && hasCards, () => view.choosePreset('all'));
  // Has to follow useOpenTask, because the card's close and openAtSteps are handed over here: one
  // for a task that went to the trash, the other for steps that are left.
  const actions = useTaskActions({
    onDone: list.reload,
    onTrashed: card.close,
    onStepsLeft: card.openAtSteps,
  });
  // The number becomes the key of the dialog, so a new number mounts a fresh one without the
  // former input. isOpen is separate from it, so a closed dialog can stay mounted.
  const { asked: newTask, show, close } = useOpenedDialog<'newTask'>();
  /** The selected tasks as they were when their plan was opened. */
  const [planned, setPlanned] = useState<{ open: boolean; rows: readonly Task[] }>({ open: false, rows: [] });

  // Stays the same function as long as show does, and serves both the chrome and the button in an
  // empty list.
  const create = useCallback(() => show('newTask'), [show]);
  useTaskChrome({ workspace, canEdit, search: view.search, onSearch: view.setSearch, onCreate: create, onChrome });

  // While isBegun holds, the content gets list.newest instead of shown, and the same flag goes
  // along so that the open tasks aren't counted too early. The trash takes the list's place and
  // loads its own rows. A missing workspace counts as neither team nor personal. The plan takes
  // list.tasks at the moment it is opened, so a later reload doesn't exchange the rows under it.
  return (
    <>
      <TaskToolbar
        view={view}
        people={people}
        isTeam={workspace?.type === 'team'}
        shown={shown}
        onPlanSelected={() => setPlanned({ open: true, rows: list.tasks })}
      />
      <div data-tour="tasks-list">
        {view.isTrash ? (
          <TrashList
            workspaceId={workspaceId}
            active={active}
            view={view}
            canEdit={canEdit}
            isBusy={actions.busyTaskIds.size > 0}
            onRestore={actions.restore}
          />
        ) : (
          <TaskListState list={list} isBegun={isBegun}>
            <TaskListContent
              list={list}
              shown={isBegun ? list.newest : shown}
              isBegun={isBegun}
              view={view}
              people={people}
              actions={actions}
              isPersonal={workspace?.type === 'personal'}
              openId={card.opened?.task.id}
              onOpen={card.open}
              onCreate={create}
            />
          </TaskListState>
        )}
      </div>
      {/* It would lie over whatever is shown in place of the tasks. */}
      {active && <OpenTaskCard card={card} list={list} people={people} actions={actions} />}
      {newTask && (
        <NewTaskDialog
          key={newTask.number}
          open={newTask.isOpen}
          onClose={close}
          onCreated={() => void list.reload()}
          workspaceId={workspaceId}
          peopleOptions={people.options}
          canAssign={people.canAssign}
          tasks={list.tasks}
        />
      )}
      <TaskQuestions actions={actions} />
      <BulkPlanDialog
        open={planned.open}
        onClose={() => setPlanned({ ...planned, open: false })}
        workspaceId={workspaceId ?? ''}
        selectedIds={view.selectedIds}
        rows={planned.rows}
        onApplied={() => {
          // Just the open flag changes; the rows stay in the state for the dialog while it closes.
          // The selection ends at once and doesn't wait for the reload.
          setPlanned({ ...planned, open: false });
          view.endSelection();
          void list.reload();
        }}
      />
    </>
  );
}
