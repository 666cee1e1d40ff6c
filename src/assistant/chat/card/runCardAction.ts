/*
 * Carries out what the assistant proposes for the open card's task and records the user's decision
 * in the conversation. answerCardProposal marks the proposal, then has runCardAction do the work;
 * that turns any failure into an outcome, and editOpenTask does the writing. The task row is
 * written first and the assignees after it, and only then are others told that the task is
 * finished.
 */
import { changedRows } from '../../../core/backend/answerOf.ts';
import { supabase } from '../../../core/backend/client.ts';
import { emit } from '../../../core/events/windowEvents.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { guardedCardUpdate } from '../../../core/records/guardedCard.ts';
import { setEntityAssignees } from '../../../core/tasks/assignees/assigneeProcedures.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { CARD_ACTION_TYPES } from '../../engine/actions/actionTypes.ts';
import type { PendingAction } from '../../engine/actions/chatRecords.ts';
import type { ExecutedAction } from '../../engine/actions/operationResult.ts';
import type { ActionStatus } from '../../engine/orchestrator/requestTypes.ts';
import { failureText } from '../executor/carrierMessage.ts';
import { deadlineText, failedPartText, statusText } from '../executor/taskActions.ts';
import { prepareTaskEdit } from '../executor/taskEdit.ts';
import type { CardTalk } from './cardTalk.ts';

const CARD_REFUSAL_TEXTS = {
  unknownStatus: 'Неизвестный статус задачи.',
  missingProof: 'Сначала добавьте решение или вложение в комментарии задачи.',
};

/** Never rejects: the outcome tells a failure. */
export async function runCardAction(talk: CardTalk, action: PendingAction): Promise<ExecutedAction> {
  // The title is replaced by the open card's, so the outcome names the task that was really worked
  // on even if the action named another.
  const named = { ...action, payload: { ...action.payload, title_match: talk.card.entityTitle } };
  try {
    if (!talk.canEdit) throw new Error('Требуются права на редактирование');
    // An action of a type outside the set writes nothing and comes back as ok without a summary.
    const summary = CARD_ACTION_TYPES.has(action.type) ? await editOpenTask(talk, action) : undefined;
    return { action: { ...named, result: { id: talk.card.entityId, summary } }, ok: true };
  } catch (failure) {
    return { action: named, ok: false, error: failureText(failure) };
  }
}

/** The user's decision on a proposal that a stored message carries; one that fails waits again. */
export async function answerCardProposal(talk: CardTalk, action: PendingAction, confirmed: boolean): Promise<void> {
  const mark = (status: ActionStatus) =>
    talk.changeMessages((messages) =>
      messages.map((message) => ({
        ...message,
        proposed_actions: message.proposed_actions?.map((other) =>
          other.id === action.id ? { ...other, status } : other,
        ),
      })),
    );
  // Marked before the work starts, so the proposal is no longer pending while the change is under
  // way.
  mark(confirmed ? 'confirmed' : 'rejected');
  // A rejection gives false here and ends at the next line. No catch is needed, since
  // runCardAction reports failures instead of throwing them.
  const error = confirmed && (await runCardAction(talk, action)).error;
  if (!error) return;
  talk.chat.setError(error);
  mark('pending');
}

/** Always the open card's task, whichever one the action names. Gives what the user has to be told besides. */
async function editOpenTask({ card, workspace, userId, candidates }: CardTalk, action: PendingAction) {
  const setsStatus = action.type === 'PROPOSE_STATUS_CHANGE';
  // proposed_status wins over status, and an empty one falls through to the other. For a status
  // proposal this value is all that is passed on; the other payload fields are left out.
  const status = trimText(action.payload.proposed_status || action.payload.status);
  if (setsStatus && !status) throw new Error(CARD_REFUSAL_TEXTS.unknownStatus);
  const { patch, stored, assigneeIds } = await prepareTaskEdit({
    workspaceId: workspace.id,
    taskId: card.entityId,
    userId,
    payload: setsStatus ? { status } : action.payload,
    candidates,
    refusals: CARD_REFUSAL_TEXTS,
  });

  // A description is rebuilt from the stored one, which somebody may have changed since it was read.
  if (stored) await guardedCardUpdate(supabase, 'tasks', stored, patch);
  else if (Object.keys(patch).length > 0) {
    // Asking for is_archived false keeps a task in the trash unchanged: no row matches, and the
    // user gets the text below as an error.
    const row = { id: card.entityId, workspace_id: workspace.id, is_archived: false };
    await changedRows(
      supabase.from('tasks').update(patch).match(row).select('id'),
      tx(
        setsStatus
          ? 'Статус задачи не изменён. Проверьте доступ и подключение.'
          : 'Задача не изменена. Проверьте доступ и подключение.',
      ),
    );
  }
  // Assignees are set only in team workspaces. An empty list counts as a wish too, since an empty
  // array is truthy; only a missing list skips the step.
  if (
    assigneeIds &&
    workspace.type === 'team' &&
    (await setEntityAssignees('task', card.entityId, assigneeIds)).error
  ) {
    // The row written before is not taken back. The proposal goes back to pending, so confirming
    // it again repeats the whole edit.
    throw new Error('Задача обновлена, но исполнитель не изменён.');
  }
  // Stands after both writes, because a failure in either throws and must not announce a finished
  // task.
  if (patch.status === 'done') emit('task-finished');
  const told = [
    status && statusText(card.entityTitle, patch.status),
    patch.status === 'done' && (await failedPartText(card.entityId, card.entityTitle)),
    deadlineText(card.entityTitle, { ...patch, status: undefined }),
  ];
  // Parts that do not apply are dropped and the rest joined, as in "a; b". With none left the
  // result is undefined, not an empty string.
  return told.filter(Boolean).join('; ') || undefined;
}
