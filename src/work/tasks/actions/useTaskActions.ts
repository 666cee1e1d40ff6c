/*
 * Joins the task actions to the screen: each one runs under the id of its task, tells its result
 * or failure as a toast, and has the list read anew. What an action throws decides what follows,
 * since a missing proof opens a question and open steps call back to the owner of the list. One
 * question at a time is kept in state, shared by ask, closeQuestion and the actions that settle
 * it.
 */
import { useState } from 'react';
import { useAuth } from '../../../core/auth/authContext.ts';
import { describeError } from '../../../core/errors/describeError.ts';
import { translateSentence } from '../../../core/i18n/sentences.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { formatDisplayName } from '../../../core/people/names.ts';
import { answerAssignment } from '../../../core/tasks/assignees/answerAssignment.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { discardOverlayRow } from '../../../core/tasks/workItems/overlay.ts';
import { useWorkspace } from '../../../core/workspace/workspaceContext.ts';
import { useAction } from '../../../ui/controls/useAction.ts';
import { hapticComplete } from '../../../ui/motion/haptics.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import { ActionStop, ProofMissing, StepsLeft } from './actionStop.ts';
import { attachProof } from './attachProof.ts';
import { completeTask } from './completeTask.ts';
import { confirmHeldTask } from './confirmHeldTask.ts';
import { reportTaskFailure } from './reportFailure.ts';
import type { TaskActor } from './taskActor.ts';
import type { TaskNews } from './taskNews.ts';
import { moveTaskToTrash, restoreTask } from './trashTask.ts';

/** A question about a task that has to be answered before the action goes on. */
export interface TaskQuestion {
  about: 'trash' | 'refusal' | 'failure' | 'proof';
  task: Task;
}

export type TaskActions = ReturnType<typeof useTaskActions>;

interface TaskActionsOptions {
  /** Reads the list anew. */
  onDone: () => Promise<void>;
  onTrashed: (task: Task) => void;
  /** The task was not closed, since some of its steps are open. */
  onStepsLeft: (task: Task) => void;
}

/** Everything that is done to a task from the list or its card: one thing at a time for each, with its result told. */
export function useTaskActions({ onDone, onTrashed, onStepsLeft }: TaskActionsOptions) {
  const { user, profile } = useAuth();
  const { personalWorkspaceId } = useWorkspace();
  const toast = useToast();
  const action = useAction();
  const [question, setQuestion] = useState<TaskQuestion | null>(null);

  // Without a signed-in user the id is empty. The name falls back from the full name to the email
  // and then to a fixed word; an empty full name is passed over as well.
  const actor: TaskActor = {
    userId: user?.id ?? '',
    name: formatDisplayName(profile?.full_name || user?.email) || 'Исполнитель',
  };

  // An ActionStop brings its own title and tone, and the tone is used as the name of the toast
  // method. For other failures the title of the attempted action is shown.
  const tellFailure = (failure: unknown, title: string) => {
    if (!(failure instanceof ActionStop)) return toast.error(tx(title), describeError(failure));
    toast[failure.tone](tx(failure.title), translateSentence(failure.message));
  };

  /** Nothing else is done to the task meanwhile. Says whether it was done. */
  const run = async (task: Task, failureTitle: string, work: () => Promise<void>): Promise<boolean> => {
    // The toast comes first, then the way on: the proof question for this same task, or the open
    // steps.
    const onFailure = (failure: unknown) => {
      tellFailure(failure, failureTitle);
      if (failure instanceof ProofMissing) setQuestion({ about: 'proof', task });
      if (failure instanceof StepsLeft) onStepsLeft(task);
    };
    // The id as key keeps other tasks usable meanwhile. The work itself returns nothing, so true
    // is put in its place to tell a finished run from one that failed.
    const isDone = await action.run(onFailure, () => work().then(() => true), task.id);
    // Also after a failure: a part of the work may stand.
    await onDone();
    return isDone === true;
  };

  const tellNews = ({ title, message, sound, actTrouble }: TaskNews) => {
    // The sound doubles as the mark of success: news without one gives no haptic and is shown as a
    // warning.
    if (sound) hapticComplete();
    if (sound) toast.success(title, message, undefined, sound);
    else toast.warning(title, message);
    // Not awaited, so the task is free again before the act is settled. Its trouble, if there is
    // some, is told in a second toast.
    void actTrouble?.then((trouble) => trouble && toast.warning(tx('Акт не создан'), trouble));
  };

  const complete = (task: Task) => run(task, 'Не закрылось', async () => tellNews(await completeTask(task.id, actor)));

  return {
    busyTaskIds: action.busyKeys,
    question,
    ask: (about: TaskQuestion['about'], task: Task) => setQuestion({ about, task }),
    closeQuestion: () => setQuestion(null),
    complete,

    answer: (task: Task, accept: boolean) =>
      run(task, accept ? 'Не удалось принять' : 'Не удалось отказаться', async () => {
        await answerAssignment(task.id, accept);
        toast.success(tx(accept ? 'Принято' : 'Отказались'));
      }),

    fail: (task: Task, reason: string) =>
      run(task, 'Не записалось', async () => {
        const news = await reportTaskFailure(task.id, reason, actor);
        // Reached only once the report has gone through. When it throws, the failure question
        // stays open, unless ProofMissing puts the proof question in its place.
        setQuestion(null);
        tellNews(news);
      }),

    /** Says whether the proof is on the task. */
    async attachProof(task: Task, file: File): Promise<boolean> {
      try {
        await attachProof(task, file, actor);
      } catch (failure) {
        tellFailure(failure, 'Не удалось сохранить доказательство');
        return false;
      }
      // Closed before completing, because complete may open a question itself, which a later null
      // would wipe out. The result is true even if the task does not close, since the proof is
      // already on it.
      setQuestion(null);
      await complete(task);
      return true;
    },

    confirmHeld: (task: Task) =>
      run(task, 'Не подтвердилось', async () => {
        await confirmHeldTask(task, personalWorkspaceId);
        toast.success(tx('Ушло в команду'), task.title);
      }),

    moveToTrash: (task: Task) =>
      run(task, 'Не удалось удалить', async () => {
        await moveTaskToTrash(task);
        // The question stays open if the move fails, and onTrashed hears only of a task that is
        // really gone from the list.
        setQuestion(null);
        onTrashed(task);
        toast.info(tx('Задача удалена'), task.title);
      }),

    takeBack: (task: Task) =>
      run(task, 'Не удалось удалить', async () => {
        // Drops just this device's overlay row, without the archiving and logging of
        // moveTaskToTrash.
        await discardOverlayRow('tasks', task.workspace_id, task.id);
        setQuestion(null);
      }),

    restore: (task: Task) =>
      run(task, 'Не удалось восстановить', async () => {
        await restoreTask(task);
        toast.success(tx('Восстановлено'));
      }),
  };
}
