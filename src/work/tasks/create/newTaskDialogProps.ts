import type { AssigneeCandidate } from '../../../core/tasks/assignees/assigneeMatching.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';

export interface NewTaskDialogProps {
  open: boolean;
  onClose: () => void;
  onCreated: () => void;
  /** Where the task is created; null while no space is known. */
  workspaceId: string | null;
  peopleOptions: readonly AssigneeCandidate[];
  canAssign: boolean;
  /** The list's tasks: what the new one may wait for. */
  tasks: readonly Task[];
}
