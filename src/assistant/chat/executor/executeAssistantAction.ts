/*
 * Runs an assistant action through the executor for its type, after any steps that have to come
 * before it. `admit` first checks the action against the session's gate and yields the workspace
 * and user; `carryOut` then handles each step and the action itself in the same way. Results are
 * put on the caller's action object. A failure is written into the chat message, in some cases
 * also shown as a toast, and thrown again. The module-wide `runningIds` keeps one action id from
 * running twice at a time.
 */
import { TEAM_ACCESS_DENIED_TEXT } from '../../../core/errors/errorCodes.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { assertOnlineForTeamWrite } from '../../../core/offline/teamGuard.ts';
import { actionTypeLabel } from '../../../core/records/actionLabels.ts';
import type { ActionType } from '../../../core/records/actionTypes.ts';
import { newUuid } from '../../../core/records/ids.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { isDataAction, isMemoryAction } from '../../engine/actions/actionTypes.ts';
import type { PendingAction } from '../../engine/actions/chatRecords.ts';
import { checkActionAllowed } from '../../engine/actions/gate.ts';
import { stepsBefore } from '../../engine/actions/steps.ts';
import { specOf } from '../../engine/actions/table/actions.ts';
import type { ActionRecord } from '../../engine/orchestrator/requestTypes.ts';
import { isProblemAction, isTaskActionOnProblemText } from '../../engine/requests/problems.ts';
import type { ChatSession } from '../chatSession.ts';
import { editMessageCard, setMessageText } from '../thread/messageEdits.ts';
import type { ActionRun, Executor } from './actionRun.ts';
import { inviteColleague, openAppView, updateProfile } from './appActions.ts';
import { createAsset, updateAsset, updateAssets } from './assetActions.ts';
import { withBackendRights } from './backendRights.ts';
import { failureText, markFailure } from './carrierMessage.ts';
import { updateDocument, updateDocuments } from './documentEdits.ts';
import { payDebt, transferMoney } from './moneyActions.ts';
import { createMovement, deleteMovement, updateMovement } from './movementActions.ts';
import { forgetFact, rememberFact } from './personalFacts.ts';
import { queryWorkspace } from './queryWorkspace.ts';
import { createSection, updateSection } from './sectionActions.ts';
import { archiveTasks, changeStatus, createTask, updateTask } from './taskActions.ts';
import { addTaskComment, updateTaskAssignees, updateTaskResources } from './taskParts.ts';
import { updateTeamAccess } from './teamAccess.ts';

/**
 * The full `Record` makes the type check fail when an action type has no executor.
 */
const EXECUTORS: Readonly<Record<ActionType, Executor>> = {
  QUERY_WORKSPACE: withBackendRights(queryWorkspace),

  CREATE_TASK_DRAFT: createTask,
  UPDATE_TASK_DRAFT: updateTask,
  PROPOSE_STATUS_CHANGE: changeStatus,
  ARCHIVE_TASKS_BATCH: archiveTasks,
  ADD_TASK_COMMENT: withBackendRights(addTaskComment),
  UPDATE_TASK_ASSIGNEES: withBackendRights(updateTaskAssignees),
  UPDATE_TASK_RESOURCES: withBackendRights(updateTaskResources),

  CREATE_ASSET_DRAFT: createAsset,
  UPDATE_ASSET_DRAFT: updateAsset,
  UPDATE_ASSETS_BATCH: updateAssets,
  CREATE_ASSET_SECTION_DRAFT: createSection,
  UPDATE_ASSET_SECTION_DRAFT: updateSection,
  CREATE_INVENTORY_EVENT_DRAFT: createMovement,
  UPDATE_INVENTORY_EVENT_DRAFT: updateMovement,
  DELETE_INVENTORY_EVENT_DRAFT: deleteMovement,
  TRANSFER_MONEY: transferMoney,
  PAY_DEBT: withBackendRights(payDebt),

  UPDATE_DOCUMENT_DRAFT: updateDocument,
  UPDATE_DOCUMENTS_BATCH: updateDocuments,
  // Imported on demand, so the module is loaded only once a document is really generated.
  GENERATE_DOCUMENT: async (run) => (await import('./generateDocument.ts')).generateDocument(run),
  GENERATE_IMAGE: async (run) => (await import('./generateImage.ts')).generateImage(run),

  REMEMBER_FACT: rememberFact,
  FORGET_FACT: forgetFact,
  OPEN_APP_VIEW: openAppView,
  UPDATE_PROFILE_DRAFT: updateProfile,
  CREATE_TEAM_INVITE: inviteColleague,
  UPDATE_TEAM_ACCESS: withBackendRights(updateTeamAccess),
};

/**
 * Shared by all sessions in the page; an id stays here only while its action runs.
 */
const runningIds = new Set<string>();

/**
 * Carries out one action in the current workspace and leaves what it did in `action.result`. Fails with the text to
 * show; storing the outcome is the caller's. The lines of a list are many, and its own message tells which were refused.
 */
export async function executeAssistantAction(
  session: ChatSession,
  action: PendingAction,
  messageId: string | null = null,
  isListLine = false,
): Promise<void> {
  // A refusal here is thrown before the `try`, so it neither edits the message nor shows a toast.
  const place = admit(session, action);
  // Written to the caller's object. The guard below and the ids of the steps need a value, and a
  // fresh one keeps two actions without an id apart.
  action.id ||= `tmp-auto-${newUuid()}`;
  if (runningIds.has(action.id)) throw new Error('Это действие уже выполняется.');

  // `stored` stays the main action for the steps too, while `action` is replaced in each of them.
  // An explicit message id wins over the action's own.
  const shared = { ...place, session, stored: action, messageId: messageId ?? action.message_id ?? null };
  const run = { ...shared, action, payload: action.payload };
  const before: (ActionRecord | undefined)[] = [];
  // Nothing is awaited between the check and this line, so two calls cannot both get past it.
  runningIds.add(action.id);
  try {
    const steps = stepsBefore(action).map((step, at): ActionRun => {
      // The steps of action `a` get the ids `a:0`, `a:1` and so on, distinct from the action's
      // own.
      const part = { ...action, ...step, id: `${action.id}:${at}` };
      return { ...shared, action: part, payload: step.payload };
    });
    // One after another: a step that fails stops the later ones and the action itself.
    for (const step of steps) before.push(await carryOut(step));
    const result = await carryOut(run);
    // With no result and no steps, the earlier `action.result` is left as it was.
    if (result || steps.length > 0) action.result = { ...result, ...(steps.length > 0 && { before }) };
  } catch (failure) {
    // Finished steps are not undone, so they are recorded next to what the result already held.
    if (before.length > 0) action.result = { ...action.result, before };
    const reason = failureText(failure);
    await tellOfFailure(run, reason);
    if (!isListLine) tellOutsideChat(run, reason);
    throw failure;
  } finally {
    // Released after failure too, or the action could not be tried again.
    runningIds.delete(action.id);
  }
}

function carryOut(run: ActionRun): ReturnType<Executor> {
  const { type } = run.action;
  // Cards that were stored earlier may hold them.
  const unprepared = trimText(run.payload._validation_error) || trimText(run.payload._dependency_error);
  // Checked for every step as well as for the action, before its executor is called.
  if (unprepared) throw new Error(unprepared);
  // A type without a spec counts as not allowed offline and goes through the guard.
  if (!specOf(type)?.offlineInTeam) assertOnlineForTeamWrite(run.workspaceId);
  // The gate lets no other types through.
  return EXECUTORS[type as ActionType](run);
}

/** Refuses what must not start; gives where and as whom the action runs. */
function admit(session: ChatSession, action: PendingAction): Pick<ActionRun, 'workspaceId' | 'userId' | 'isTeam'> {
  const { gate } = session;
  const target = action.result?.target_workspace_id;
  // An action that carries no target workspace passes; only a different one is refused.
  if (target && target !== gate.workspaceId) {
    throw new Error('Пространство изменилось. Вернитесь в пространство исходного запроса.');
  }
  if (isProblemAction(action)) throw new Error('Действия с проблемами отключены.');
  if (isMemoryAction(action)) throw new Error('Раздел памяти убран.');
  if (isTaskActionOnProblemText(action.message, action)) throw new Error('Сначала явно попросите создать задачу.');

  const refusal = checkActionAllowed(action, gate);
  // The ids are checked even without a refusal, since the returned place must have both. The
  // general denial text covers that case.
  if (refusal || !gate.workspaceId || !gate.userId) {
    throw new Error(refusal?.user_message || TEAM_ACCESS_DENIED_TEXT);
  }
  return { workspaceId: gate.workspaceId, userId: gate.userId, isTeam: gate.isTeam };
}

async function tellOfFailure({ session, action, messageId }: ActionRun, reason: string) {
  // For other actions the whole message text gives way to the reason; a data action has only its
  // card marked, found by the action's id.
  if (!isDataAction(action)) {
    await setMessageText(session.thread, messageId, tx('Не собралось. {reason}', { reason }));
    return;
  }
  // Not awaited, so the failure reaches the caller without waiting for the edit.
  void editMessageCard(session.thread, messageId, (text) => markFailure(text, action.id, reason));
}

/** Whoever has gone on to another view does not see the card. What only lacks the network is tried again. */
function tellOutsideChat({ session, action, isTeam }: ActionRun, reason: string): void {
  if (isTeam && isDataAction(action) && !session.isShown && !isBrowserOffline()) {
    session.toast.error(tx('Не ушло в команду: {action}', { action: actionTypeLabel(action.type) }), reason);
  }
}
