import type { Face } from '../../../core/people/names.ts';
import type { AssigneeCandidate } from '../../../core/tasks/assignees/assigneeMatching.ts';
import type { AssigneeState } from '../../../core/tasks/assignees/assigneeStates.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';

/** What the list gives the drawer, which is created anew for each task. */
export interface TaskDrawerProps {
  task: Task;
  /** By somebody else, while the card was open. */
  isTrashed: boolean;
  /** The list's tasks: what this one may wait for. */
  tasks: readonly Task[];
  peopleOptions: readonly AssigneeCandidate[];
  memberNames: ReadonlyMap<string, string>;
  memberAvatars: ReadonlyMap<string, Face>;
  initialAssigneeIds: readonly string[];
  handshakeRows: readonly AssigneeState[];
  currentUserId: string;
  canEdit: boolean;
  canAssign: boolean;
  /** The card was opened to answer an invitation. */
  handshakeOnly: boolean;
  /** Above 0 the card shows the steps that are left; each higher number shows them again. */
  stepsCalls: number;
  onHandshakeDone: () => void;
  onClose: () => void;
  /** Something was stored: the list reads anew. */
  onChanged: () => void;
  /** The newer row takes the place of `task`. */
  onUpdate: (task: Task) => void;
  onDeleteRequest: () => void;
  onConfirmHold: () => void;
  /** Completes the given row, else `task`, behind all gates. Says whether it did. */
  onComplete: (task?: Task) => Promise<boolean>;
  onFail: () => void;
}
