/*
 * Carries out what the assistant is asked to change on a single task: a comment under it, its
 * assignees, or the materials planned in its description. Each executor finds the task from the
 * payload first and checks the request, throwing a sentence for the user when something is
 * unclear, and writes only after that. The comment and material paths keep a trace of the first
 * attempt, an id or the old description, so that a repeated run is recognised and does not write
 * twice. Materials live as lines inside the description text, so editing them means reading,
 * changing and rewriting that text.
 */
import { answerOf, changedRows } from '../../../core/backend/answerOf.ts';
import { supabase } from '../../../core/backend/client.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { isMoneyAccount } from '../../../core/money/ledger.ts';
import { insertRow } from '../../../core/records/insertRow.ts';
import { setEntityAssignees } from '../../../core/tasks/assignees/assigneeProcedures.ts';
import type { CommentKind } from '../../../core/tasks/commentKinds.ts';
import { readTaskResourceLines, writeTaskResourceLines } from '../../../core/tasks/description/resourceLines.ts';
import { isResourceOp, type ResourceLine } from '../../../core/tasks/materials/resourceLine.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { normalizeNameKey, trimText } from '../../../core/text/normalizeText.ts';
import { isTabVisible } from '../../engine/actions/gate.ts';
import type { ActionPayload } from '../../engine/orchestrator/requestTypes.ts';
import { type ActionRun, keepInPayload, newRowId } from './actionRun.ts';
import { type CheckedExecutor, readPeople } from './backendRights.ts';
import { findRecordForAction, readRow } from './findRecord.ts';
import { changeList, type ListMode, readListMode } from './listMode.ts';
import { findMovedItem } from './movementActions.ts';
import { objectsOf } from './runBatch.ts';
import { resolveAssignees } from './taskEdit.ts';

const COMMENT_MAX_LENGTH = 10_000;
const LINES_MAX = 50;

const findTask = ({ payload, workspaceId }: ActionRun) =>
  findRecordForAction('tasks', workspaceId, payload.id || payload.task_id, payload.title_match);

export const addTaskComment: CheckedExecutor = async (run) => {
  const { session, payload, workspaceId, userId } = run;
  const task = await findTask(run);
  const content = trimText(payload.content);
  // The text is checked before an id is taken, so a blank or overlong comment leaves nothing
  // behind; exactly 10,000 characters still pass.
  if (!content || content.length > COMMENT_MAX_LENGTH)
    throw new Error('Уточните текст комментария (до 10 000 символов).');

  const id = await newRowId(run, 'comment_id');
  // A row that already has this id means an earlier run got through, so the run reports success
  // instead of inserting a second comment.
  if (await readRow('comments', workspaceId, id)) {
    return { id, summary: tx('Комментарий к «{title}» уже сохранён.', { title: task.title }) };
  }
  const author = { author_id: userId, author_name: session.authorName || 'Участник' };
  return { id, summary: await writeComment(task, { id, workspace_id: workspaceId, content, ...author }) };
};

interface SpokenComment {
  id: string;
  workspace_id: string;
  content: string;
  author_id: string;
  author_name: string;
}

/** Writes what somebody has dictated to the assistant under a task, and gives the sentence that says so. */
export async function writeComment(
  task: Pick<Task, 'id' | 'title' | 'priority' | 'status'>,
  comment: SpokenComment,
): Promise<string> {
  // An important task closes only with a conclusion, and nobody can give the assistant's words that mark afterwards.
  const isConclusion = (task.priority === 'high' || task.priority === 'critical') && task.status !== 'done';
  // A critical task that is still open gives 'solution'; a high one that is already done, or one
  // of any other priority, gives null.
  const kind: CommentKind | null = isConclusion ? 'solution' : null;
  const row = { ...comment, entity_type: 'task', entity_id: task.id, kind, attachments: [] };
  await insertRow('comments', row, tx('Комментарий не сохранился.'));
  return tx('Комментарий к «{title}» сохранён.', { title: task.title });
}

export const updateTaskAssignees: CheckedExecutor = async (run, { ownerId }) => {
  const { payload, workspaceId } = run;
  const task = await findTask(run);
  const { people } = await readPeople(workspaceId, ownerId);
  // An array of ids wins even when it is empty; names are resolved only when no array came.
  const given = Array.isArray(payload.assignee_ids)
    ? payload.assignee_ids.map(trimText)
    : resolveAssignees(trimText(payload.assignee_names ?? payload.assignee_name), people).ids;
  // Ids are checked against the people of this workspace, whichever way they were given. An empty
  // list passes here and is dealt with below.
  if (!given.every((id) => people.some((person) => person.id === id))) {
    throw new Error('Исполнитель не состоит в этом пространстве.');
  }
  const mode = readListMode(payload.mode);
  // Adding or removing nobody would change nothing, so an empty list is accepted only with
  // 'replace'.
  if (!mode || (mode !== 'replace' && given.length === 0)) {
    throw new Error('Уточните исполнителя и действие: добавить, убрать или заменить.');
  }

  const rows = await answerOf(
    supabase.from('entity_assignees').select('user_id').match({ entity_type: 'task', entity_id: task.id }),
  );
  // A task can name a person in its own assignee_id as well as in the link rows. Both count as
  // current, otherwise 'add' would start from an incomplete list.
  const current = [...rows.map(({ user_id }) => user_id), ...(task.assignee_id ? [task.assignee_id] : [])];
  const assignees = changeList(current, given, mode);
  await answerOf(setEntityAssignees('task', task.id, assignees));
  const summary = tx('Исполнители задачи «{title}» сохранены: {n}.', { title: task.title, n: assignees.length });
  return { id: task.id, summary };
};

/** The planned materials of a task; the stock itself moves when the task is closed. */
export const updateTaskResources: CheckedExecutor = async (run, { visibleTabs }) => {
  const { payload, workspaceId } = run;
  const task = await findTask(run);
  if (!isTabVisible(visibleTabs, 'resources')) throw new Error('Нет доступа к складу.');
  // The stock moves at closing, so lines changed after that would no longer match what was moved.
  if (task.status === 'done') throw new Error('Задача выполнена. Уточните, нужно ли сначала вернуть её в работу.');
  const items = objectsOf(payload.items);
  if (items.length === 0 || items.length > LINES_MAX)
    throw new Error('Укажите товары и количество (до 50 позиций за раз).');
  const mode = readListMode(payload.mode);
  if (!mode) throw new Error('Уточните, добавить, убрать или заменить товары.');

  const given: ResourceLine[] = [];
  // All lines are read before anything is written: one bad item throws and leaves the description
  // as it was.
  for (const item of items) given.push(await readLine(workspaceId, item, mode));

  const summary = tx('Состав задачи «{title}» сохранён. Остатки склада этим действием не меняются.', {
    title: task.title,
  });
  // Works out the new description from an old one. It is used both to write the change and to
  // recognise it afterwards, so it must give the same text for the same input.
  const edited = (description: string) =>
    writeTaskResourceLines(
      description,
      changeLines(readTaskResourceLines(task.title, description), given, mode),
      task.title,
    );
  const basis = task.description ?? '';
  const { expected_description: expected } = payload;
  // Say the first run stored 'A' and wrote edited('A') = 'B'. A second run reads 'B', sees that it
  // differs from 'A', and finds edited('A') equal to it, so it stops with success. Any other text
  // means that somebody else changed the task, and the run refuses. If the text is still 'A',
  // nothing was written and the edit goes ahead.
  if (typeof expected === 'string' && expected !== basis) {
    // The first run has written it, and its answer was lost or a later step failed.
    if (edited(expected) === basis) return { id: task.id, summary };
    throw new Error(
      'Задача уже изменилась после первой попытки. Проверьте её состав перед новой правкой, чтобы не добавить товары повторно.',
    );
  }
  // Added lines have no id by which a second run could know them.
  await keepInPayload(run, { expected_description: basis });

  // The update matches only while updated_at is still the value that was read, so it cannot
  // overwrite an edit made in between.
  const unchanged = { id: task.id, workspace_id: workspaceId, updated_at: task.updated_at };
  await changedRows(
    supabase
      .from('tasks')
      .update({ description: edited(basis) })
      .match(unchanged)
      .select('id'),
    tx('Задача изменилась во время запроса. Прочитайте её заново и повторите правку.'),
  );
  return { id: task.id, summary };
};

async function readLine(workspaceId: string, item: ActionPayload, mode: ListMode): Promise<ResourceLine> {
  // The search for a moved item runs only when the payload has no asset id.
  const assetId = item.asset_id || (await findMovedItem(workspaceId, item))?.id;
  const asset = await findRecordForAction('assets', workspaceId, assetId, item.asset_name);
  if (isMoneyAccount(asset)) throw new Error('Денежный счёт нельзя добавить как товар задачи.');
  const qty = Number(item.quantity ?? item.qty);
  // Removal ignores the quantity, so qty may be NaN there; the other modes need a finite number
  // above zero.
  if (mode !== 'remove' && !(Number.isFinite(qty) && qty > 0)) {
    throw new Error(tx('Уточните количество «{name}».', { name: asset.name }));
  }
  const op = item.op || 'issued';
  if (!isResourceOp(op)) throw new Error('Неизвестная операция с товаром.');
  return {
    assetId: asset.id,
    assetName: asset.name,
    qty,
    op,
    source: trimText(item.source),
    target: trimText(item.target),
    reason: trimText(item.reason),
  };
}

function changeLines(current: ResourceLine[], given: ResourceLine[], mode: ListMode): ResourceLine[] {
  // Adding cement 3 to cement 5 appends a second line here and does not sum them up to 8;
  // 'replace' drops the current lines altogether.
  if (mode !== 'remove') return mode === 'add' ? [...current, ...given] : given;
  // Either the id or the normalised name is enough, so a removal takes out every line of that
  // item, whatever its quantity or operation.
  const isSameItem = (a: ResourceLine, b: ResourceLine) =>
    a.assetId === b.assetId || normalizeNameKey(a.assetName) === normalizeNameKey(b.assetName);
  return current.filter((line) => !given.some((removed) => isSameItem(line, removed)));
}
