/*
 * Turns an edit order into a checked task patch without writing anything. prepareTaskEdit reads
 * the stored task when the change depends on it, demands proof before closing, reworks the texts,
 * resolves the assignees and validates the merged plan. Any refusal is thrown, so a caller that
 * gets a TaskEdit back can write it. resolveAssignees and contextOf also stand alone.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import type { AssigneeCandidate } from '../../../core/tasks/assignees/assigneeMatching.ts';
import { resolveAssigneeNames } from '../../../core/tasks/assignees/resolveNames.ts';
import { replaceVisibleDescription, stripTaskMarkers } from '../../../core/tasks/description/markers.ts';
import { readTaskContext, type TaskContext, writeTaskContext } from '../../../core/tasks/description/taskContext.ts';
import { taskTextsAfter } from '../../../core/tasks/editTaskTexts.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { normalizePriority, normalizeTaskStatus } from '../../../core/tasks/taskVocabulary.ts';
import { checkSolutionEvidence } from '../../../core/tasks/workItems/evidence.ts';
import { normalizeTaskPlanFields, validateTaskPlan } from '../../../core/tasks/workItems/taskPlan.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { normalizeDueDate } from '../../../core/time/dueDates.ts';
import type { ActionPayload } from '../../engine/orchestrator/requestTypes.ts';
import { readRow } from './findRecord.ts';

export interface TaskEditRequest {
  workspaceId: string;
  taskId: string;
  userId: string;
  payload: ActionPayload;
  candidates: readonly AssigneeCandidate[];
  /** The main chat and the chat on a card refuse in their own words. */
  refusals: { unknownStatus: string; missingProof: string };
}

export interface TaskEdit {
  patch: Partial<Task>;
  /** The task that the patch was made from, when it had to be read. */
  stored?: Task;
  /** Null leaves the assignees as they are. */
  assigneeIds: string[] | null;
}

/** What an action changes in a task, checked but not yet written. */
export async function prepareTaskEdit(request: TaskEditRequest): Promise<TaskEdit> {
  const { workspaceId, taskId, payload } = request;
  // A blank status means that none was asked for; a worded one that cannot be recognised is
  // refused, not ignored.
  const status = normalizeTaskStatus(trimText(payload.status));
  if (trimText(payload.status) && !status) throw new Error(request.refusals.unknownStatus);

  const told = contextOf(payload);
  const editsTexts = isGiven(payload.replace) || payload._adds_steps === true;
  const changesDescription = isGiven(payload.description) || editsTexts || Boolean(told.object || told.client);
  const changesPlan = Object.keys(normalizeTaskPlanFields(payload)).length > 0 || 'due_date' in payload;
  const addsToList = payload._adds_to_list === true;
  // Texts, list additions and closing cannot do without the stored task, so offline they fail in
  // readTask. A change of the plan alone needs it just for the final validation, so offline it
  // goes on without that check.
  const needsTask = changesDescription || addsToList || status === 'done' || (changesPlan && !isBrowserOffline());
  const stored = needsTask ? await readTask(workspaceId, taskId) : undefined;
  if (stored && status === 'done') await requireProof(stored, request);
  const texts = stored && textsAfter(stored, payload);
  // After a text edit the steps come from the edited result, so the payload's own checklist cannot
  // overwrite them.
  const plan = normalizeTaskPlanFields(editsTexts ? { ...payload, checklist: texts?.checklist } : payload);

  // The presence of the key decides, not its value: without it the result is null and the
  // assignees stay.
  const assignees =
    'assignee_name' in payload ? resolveAssignees(trimText(payload.assignee_name), request.candidates) : null;
  // Order matters, since later spreads override the plan. When adding to a list, stored
  // dependencies a, b and ordered b, c give a, b, c; otherwise the ordered ones replace the stored
  // ones.
  const patch: Partial<Task> = {
    ...plan,
    ...(addsToList &&
      plan.depends_on && { depends_on: [...new Set([...(stored?.depends_on ?? []), ...plan.depends_on])] }),
    ...(trimText(payload.title) && { title: trimText(payload.title) }),
    ...(stored && texts && changesDescription && { description: newDescription(stored, texts.description, told) }),
    ...(trimText(payload.priority) && { priority: normalizePriority(trimText(payload.priority)) }),
    ...(status && { status }),
    ...('due_date' in payload && { due_date: normalizeDueDate(trimText(payload.due_date)) }),
    ...(assignees && { assignee_name: assignees.names }),
  };
  // The patch is laid over the stored task, so a changed field is checked together with those that
  // stay.
  const fault = stored && changesPlan && validateTaskPlan({ ...stored, ...patch });
  if (fault) throw new Error(fault);
  return { patch, stored, assigneeIds: assignees?.ids ?? null };
}

/** Where and for whom a task is done, as its action says it: one message may speak of several tasks. */
export const contextOf = ({ object_context, client_context }: ActionPayload): TaskContext => ({
  object: trimText(object_context),
  client: trimText(client_context),
});

interface Assignees {
  ids: string[];
  /** As they are written everywhere: «Матвею» is only said. */
  names: string | null;
}

export function resolveAssignees(text: string, candidates: readonly AssigneeCandidate[]): Assignees {
  const { ids, ask } = resolveAssigneeNames(text, candidates);
  if (ask) throw new Error(ask);
  // Labels follow the order of the candidates, not that of the spoken text; nobody chosen gives
  // null.
  const chosen = candidates.filter(({ id }) => ids.includes(id));
  return { ids, names: chosen.map(({ label }) => label).join(', ') || null };
}

/**
 * An empty string counts as given, so an order can blank the description.
 */
const isGiven = (value: unknown): boolean => value !== undefined && value !== null;

async function readTask(workspaceId: string, taskId: string): Promise<Task> {
  if (isBrowserOffline()) throw new Error('Нет сети — это только онлайн.');
  const task = await readRow<Task>('tasks', workspaceId, taskId);
  // An archived task is treated like one that does not exist.
  if (!task || task.is_archived) throw new Error('Задача уже недоступна.');
  return task;
}

async function requireProof(task: Task, { userId, refusals }: TaskEditRequest): Promise<void> {
  const { allowed, state } = await checkSolutionEvidence({ taskId: task.id, priority: task.priority, actorId: userId });
  // A failed lookup is told apart from missing proof before allowed is read, though both keep the
  // task open.
  if (state === 'query_error') throw new Error('Не удалось проверить доказательство — задача не закрыта.');
  if (!allowed) throw new Error(refusals.missingProof);
}

/** The description and the steps as the edit leaves them. */
function textsAfter({ description, checklist }: Task, payload: ActionPayload) {
  // Markers are stripped first, so quotes are sought in the text without them.
  const edited = taskTextsAfter({ description: stripTaskMarkers(description), checklist }, payload);
  // One quote that cannot be placed refuses the whole edit, so no half of it is applied.
  const [quote] = edited.missing;
  if (quote) throw new Error(tx('В задаче нет места «{quote}», или оно там не одно. Задача не изменена.', { quote }));
  return edited;
}

function newDescription({ description }: Task, text: string, told: TaskContext) {
  // The context is read from the old description and filled in field by field: a new object with
  // no client named keeps the stored client.
  const kept = readTaskContext(description);
  const body = replaceVisibleDescription(description, text);
  return writeTaskContext(body, { object: told.object || kept.object, client: told.client || kept.client });
}
