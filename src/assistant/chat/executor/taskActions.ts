/*
 * Carries out the chat's orders about tasks: creating, editing, moving to another status (assets
 * too) and archiving. Creation settles assignees, description and plan before it writes, so a
 * refusal on those grounds creates no task. The other edits meet in editTask, which gets a checked
 * patch from prepareTaskEdit, writes it, and then sets the assignees in a separate step. As a task
 * can be saved while its assignees are refused, both paths have a way to report that half-done
 * state. Archiving updates the table directly, many tasks at once.
 */
import { answerOf } from '../../../core/backend/answerOf.ts';
import { supabase } from '../../../core/backend/client.ts';
import { emit } from '../../../core/events/windowEvents.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { withdrawQueuedRow } from '../../../core/offline/unsentRows.ts';
import { formatDraftFieldValue } from '../../../core/records/actionLabels.ts';
import { inSlices } from '../../../core/records/idSlices.ts';
import { setEntityAssignees } from '../../../core/tasks/assignees/assigneeProcedures.ts';
import { liveAssignees } from '../../../core/tasks/assignees/assigneeStates.ts';
import { loadTaskAssignees } from '../../../core/tasks/assignees/assignmentMap.ts';
import { readTaskResourceLines, writeTaskResourceLines } from '../../../core/tasks/description/resourceLines.ts';
import { writeTaskContext } from '../../../core/tasks/description/taskContext.ts';
import { resourceLineFromPayload } from '../../../core/tasks/materials/parseLines.ts';
import { isGuessedLine, stockLines } from '../../../core/tasks/materials/resourceLine.ts';
import { routeQuestion } from '../../../core/tasks/materials/routeQuestion.ts';
import { repeatText } from '../../../core/tasks/repeatText.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { removeOverlayRows } from '../../../core/tasks/workItems/overlay.ts';
import { normalizeTaskPlanFields, validateTaskPlan } from '../../../core/tasks/workItems/taskPlan.ts';
import { createWorkRecord, updateWorkRecord } from '../../../core/tasks/workItems/workRecords.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import { formatSpokenDue, normalizeDueDate } from '../../../core/time/dueDates.ts';
import { changeAsset } from '../../../core/warehouse/assets.ts';
import { readLiveStock } from '../../../core/warehouse/assistantWarehouse.ts';
import type { ActionPayload, ActionRecord } from '../../engine/orchestrator/requestTypes.ts';
import { type ActionRun, createOnce, type Executor, newRowId } from './actionRun.ts';
import { readAssetStatus } from './assetActions.ts';
import { appendToMessage, linkCardToRecord } from './carrierMessage.ts';
import { resolveRecordRef } from './findRecord.ts';
import { contextOf, prepareTaskEdit, resolveAssignees } from './taskEdit.ts';

export const createTask: Executor = async (run) => {
  const { session, payload, workspaceId } = run;
  const assignees = resolveAssignees(trimText(payload.assignee_name), session.assigneeCandidates);
  const title = trimText(payload.title) || 'Новая задача';
  // The plan fields are spread first, so the keys below win over any of the same name. The id is
  // fixed before the write, so that createOnce and createWorkRecord speak of the same row.
  const row = {
    ...normalizeTaskPlanFields(payload),
    id: await newRowId(run, 'task_id'),
    title,
    description: await describeNewTask(run, title),
    priority: payload.priority || 'normal',
    assignee_name: assignees.names,
    due_date: payload.due_date || null,
  };
  // The check sees the normalised due date, while the row passes on the one from the payload.
  const fault = validateTaskPlan({ ...row, due_date: normalizeDueDate(trimText(row.due_date)) });
  if (fault) throw new Error(fault);
  let summary: string | undefined;
  const created = await createOnce(run, { table: 'tasks', id: row.id }, async () => {
    const { id, offline, queued, syncError } = await createWorkRecord('tasks', workspaceId, row, {
      assigneeIds: assignees.ids,
    });
    // A syncError has two endings. If the row was still unsent, takeBack withdraws it and the
    // whole order fails with that reason. If it had already left the queue, the task exists, so
    // the order succeeds and the summary says that the assignee is missing.
    if (syncError && (await takeBack(workspaceId, id))) throw new Error(syncError);
    if (syncError) summary = tx('задача «{title}» создана без исполнителя: {reason}', { title, reason: syncError });
    // A queued row counts as offline, but not after a syncError: by then the task is known to have
    // left the queue.
    return { id, offline: offline || (queued === true && !syncError) };
  });
  linkCardToRecord(run, created.id, payload);
  tellOfTask(workspaceId);
  return { ...created, summary };
};

/** Its card is shown before anybody opens the list of tasks, and the network may be gone by then. */
const tellOfTask = (workspaceId: string) =>
  emit('doroz-task-notice', { workspaceId, createdAt: currentTime().toISOString() });

/** What the server refuses must not wait among the drafts. False when it has the task and refuses only its assignees. */
async function takeBack(workspaceId: string, id: string): Promise<boolean> {
  // Whether the row was still queued decides the answer; the overlay copy goes in either case.
  const wasUnsent = await withdrawQueuedRow(id);
  await removeOverlayRows('tasks', workspaceId, [id]);
  return wasUnsent;
}

/** The description with the object, the client and the planned materials that the request names. */
async function describeNewTask({ payload, workspaceId }: ActionRun, title: string): Promise<string> {
  const description = writeTaskContext(trimText(payload.description), contextOf(payload));
  const worded = readTaskResourceLines(title, description);
  // Wrapping and flattening turns no line, one line or several into a plain list.
  const given = [resourceLineFromPayload(payload) ?? []].flat();
  // The stock is read just when some line was guessed from words; otherwise stockLines gets an
  // empty list and the request is spared.
  const stock = [...worded, ...given].some(isGuessedLine) ? (await readLiveStock(workspaceId)).assets : [];
  // «Подготовить 3 договора» and «испечь 40 маффинов» read like materials and name none.
  const [inText, spelledOut] = [worded, given].map((lines) => stockLines(lines, stock));
  // A line guessed from words has no places; the one that the action spells out may have.
  const lines = spelledOut.length > 0 && inText.length <= 1 && inText.every(isGuessedLine) ? spelledOut : inText;
  // The first open question about a route stops the creation, and its text reaches the user as the
  // error.
  const question = lines.map(routeQuestion).find(Boolean);
  if (question) throw new Error(question);
  return lines.length > 0 ? writeTaskResourceLines(description, lines) : description;
}

export const updateTask: Executor = async (run) => {
  const taskId = await resolveRecordRef('tasks', run.workspaceId, run.payload);
  if (!taskId) throw new Error('Не нашла задачу для изменения. Уточните название как в списке.');
  return editTask(run, taskId, run.payload);
};

export const changeStatus: Executor = async (run) => {
  const { entity_type, entity_id, proposed_status } = run.payload;
  const id = trimText(entity_id);
  const summary = statusText(trimText(run.payload.title_match), proposed_status);
  if (id && entity_type === 'task' && trimText(proposed_status)) {
    // The spread comes last, so a summary from editTask, such as a note that somebody failed their
    // part, replaces the plain status text. editTask leaves the key out when it has nothing to
    // say, and then the status text stays.
    return { summary, ...(await editTask(run, id, { status: proposed_status })) };
  }
  if (id && entity_type === 'asset') {
    const patch = { status: readAssetStatus(proposed_status) };
    return { id, summary, ...(await changeAsset(run.workspaceId, id, patch)) };
  }
  // A missing id, a blank task status and any other entity type all end here.
  throw new Error('Не вижу, что именно нужно перевести в другой статус.');
};

/** Says which status a record has now. */
export function statusText(name: string, code: unknown): string {
  const status = formatDraftFieldValue('proposed_status', code);
  return name ? tx('Статус «{name}»: {status}.', { name, status }) : tx('Новый статус: {status}.', { status });
}

/** Says until when a task is to be done now: an order may have named only the day, or only the hour. */
export function deadlineText(name: string, { due_date, repeat_rule, ...others }: Partial<Task>): string | undefined {
  // Null means that the deadline was removed, undefined that the order did not mention it; the two
  // must stay apart.
  if (due_date === null) return tx('срок «{name}» убран', { name });
  // A repeat rule of null still counts as mentioned and goes to repeatText. With both parts the
  // text reads «day · repeat»; parts that are absent or empty drop out along with the separator.
  const terms = [due_date && formatSpokenDue(due_date), repeat_rule !== undefined && repeatText(repeat_rule)];
  const due = terms.filter(Boolean).join(' · ');
  if (!due) return undefined;
  // Whoever also asked for another assignee must not take it for forgotten.
  return Object.values(others).some((value) => value !== undefined)
    ? tx('задача «{name}» обновлена, срок: {due}', { name, due })
    : tx('срок «{name}»: {due}', { name, due });
}

/** Whoever closes a task that somebody else has failed must not take it for a success. */
export async function failedPartText(taskId: string, title: string): Promise<string | undefined> {
  // The task is closed, whether or not this can be read.
  const assignees = await loadTaskAssignees({ id: taskId, assignee_id: null }).catch(() => []);
  // Without a failed assignee this is undefined, and so is the returned value, whatever the reason
  // line has built.
  const failure = liveAssignees(assignees).find(({ outcome }) => outcome === 'failed');
  const reason = `«${failure?.outcomeNote || '—'}»`;
  return failure && tx('«{title}» завершена, но справились не все. Причина: {reason}', { title, reason });
}

const TASK_REFUSAL_TEXTS = {
  unknownStatus: 'Уточни статус: к выполнению, в работе, на проверке, выполнено или отложено.',
  missingProof: 'Для важной задачи сначала добавьте решение или вложение в её комментарии.',
};

async function editTask(run: ActionRun, taskId: string, payload: ActionPayload): Promise<ActionRecord> {
  const { session, action, workspaceId, userId } = run;
  const { patch, stored, assigneeIds } = await prepareTaskEdit({
    workspaceId,
    taskId,
    userId,
    payload,
    candidates: session.assigneeCandidates,
    refusals: TASK_REFUSAL_TEXTS,
  });
  // A new assignee also enters the patch, as assignee_name, so an order that changes nothing else
  // passes this check.
  if (Object.keys(patch).length === 0) throw new Error('Уточни, что изменить в задаче.');

  // The fields are written before the assignees. Whatever fails further down, this part is already
  // saved or queued, and the result has to say so.
  const { offline } = await updateWorkRecord('tasks', workspaceId, taskId, patch);
  if (patch.status === 'done') emit('task-finished');
  tellOfTask(workspaceId);
  const title = patch.title || stored?.title || trimText(payload.title_match);
  // This is asked only after an online edit that closes the task. It needs the title worked out
  // above, which falls back from the new one to the stored one, then to the words of the order.
  const failedPart = patch.status === 'done' && !offline && (await failedPartText(taskId, title));
  const summary = [failedPart, deadlineText(title, patch)].filter(Boolean).join('; ');
  // The summary key is left out when empty, because changeStatus would otherwise lose its own text
  // to it.
  const result = { id: taskId, offline, ...(summary && { summary }) };
  // A personal space has nobody to assign. In a team a queued edit must not pass for a changed assignee.
  const { error } = assigneeIds && run.isTeam ? await setEntityAssignees('task', taskId, assigneeIds) : { error: null };
  if (!error) return result;
  // The exception alone would lose the task id and the fact that the edit went through. So the
  // action keeps both: succeeded 1 is the patch, failed 1 the assignees.
  action.result = { ...result, succeeded: 1, failed: 1, errors: [error.message] };
  throw new Error(error.message);
}

export const archiveTasks: Executor = async (run) => {
  const { session, payload, workspaceId } = run;
  // A list in ids takes precedence over a single id; blank entries are dropped.
  const named = (Array.isArray(payload.ids) ? payload.ids : [payload.id]).map(trimText).filter(Boolean);
  // Named tasks narrow the order: all with one id archives that one task. The flag must be exactly
  // true, so a string does not sweep the workspace.
  const isEverything = payload.all === true && named.length === 0;
  if (!isEverything && named.length === 0) throw new Error('Укажите задачи для архива.');

  // Tasks already in the archive do not match, so they are neither updated nor counted below.
  const open = supabase
    .from('tasks')
    .update({ is_archived: true })
    .eq('workspace_id', workspaceId)
    .eq('is_archived', false);
  // The ids come back from the rows that the update touched. Naming five tasks of which two were
  // archived before gives three.
  const archived = await answerOf((isEverything ? open : open.in('id', named)).select('id'));
  const notices = inSlices(archived.map(({ id }) => id)).map((ids) =>
    supabase.from('notifications').update({ is_read: true }).in('entity_id', ids).eq('is_read', false),
  );
  // Supabase queries are lazy: the map above only builds them, and awaiting them here sends them.
  await Promise.all(notices);

  // Nothing matched, which is reported as an outcome without a change, not as an error.
  if (archived.length === 0) return { summary: tx('Активных задач не было'), changedNothing: true };
  const counted = tx('В архиве задач: {n}', { n: archived.length });
  session.toast.success(counted);
  appendToMessage(run, `✓ ${counted}`);
  return undefined;
};
