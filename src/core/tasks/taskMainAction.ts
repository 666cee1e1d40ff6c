export interface TaskMainActionState {
  status: string;
  /** In review, everybody who did not decline has answered, and somebody has done it. */
  aggregateReady: boolean;
  canEdit: boolean;
  /** The user's own answer and assignment, if there is one. */
  myOutcome?: string | null;
  myStatus?: string | null;
  /** Somebody who has not declined is on the task. */
  hasLiveAssignee: boolean;
}

/** The one button that a task's card puts first for this user. */
export function pickTaskMainAction(state: TaskMainActionState): 'finalize' | 'accept' | 'done' | null {
  const { status, aggregateReady, canEdit, myOutcome, myStatus, hasLiveAssignee } = state;
  if (['done', 'blocked', 'awaiting_confirm'].includes(status)) return null;
  if (status === 'review' && aggregateReady && (canEdit || myOutcome === 'done')) return 'finalize';
  if (myStatus === 'pending') return 'accept';
  const isMine = myStatus === 'accepted' && !myOutcome;
  const isNobodys = canEdit && !myStatus && !hasLiveAssignee;
  return isMine || isNobodys ? 'done' : null;
}
