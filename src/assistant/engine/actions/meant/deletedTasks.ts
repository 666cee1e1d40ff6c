/*
 * Squares calls that delete or close tasks with what the user said. A batch deletion becomes
 * status edits when the words report finished work, is refused when nothing asks to delete, and
 * otherwise narrows to the tasks meant, with a question where several titles fit. The opposite
 * mistake, an edit that closes or empties a task the user wants gone, becomes a batch deletion of
 * that one id. Both directions share the broad DELETES stems and the strict DELETE orders.
 */
import { normalizeText } from '../../../../core/text/normalizeText.ts';
import { allMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { changedFields, fieldsNamed } from '../../orchestrator/readFields.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { takesBack } from '../../parser/takesBack.ts';
import { parseArchiveAllTasks } from '../../requests/archiveAllTasks.ts';
import { BORDER } from './clauses.ts';
import { taskJustMade } from './completedTask.ts';
import { guessed, type Outcome } from './doubt.ts';
import { listenTo, saysHalf } from './heard.ts';
import type { HeardRecords, KnownRecords, KnownTask } from './knownRecords.ts';
import { isMentioned, namesIn, peopleNamed, speaksOfSelf } from './peopleNamed.ts';
import { hasSameRoot, tellsItsEnd, wordsOf } from './sameWork.ts';
import { saysWhen } from './withoutUnsaid.ts';

export const DELETES = russian`\<(?:удал|убер|убра|убир|снес|снос|сотр|стер|вычерк|очист|архив|в корзину|отмен|выки|исключ|обнул|не (?:нуж(?:е)?н|надо|актуальн))`;

/** «Отчётность сдал» deletes nothing, and «удали задачу про шторы» only that one: a small model sends `all` for either. */
export function deletedAsSaid(action: ProposedAction, records: KnownRecords): Outcome {
  const { text, earlier, tasks } = records;
  const { all: _, ...named } = action.payload;
  const ids = [named.ids].flat().filter(Boolean);
  const chosen = tasks.filter(({ id }) => ids.includes(id));
  // This comes before the search for deleting words, since a task's own verb can be one of them:
  // «номера убраны» has to close «Убрать номера», not delete it.
  if (chosen.length > 0 && chosen.every((task) => isEnded(task, records)))
    return chosen.map(({ id }) => ({ ...action, type: 'UPDATE_TASK_DRAFT', payload: { id, status: 'done' } }));
  if (!says(`${earlier} ${text}`, DELETES))
    return { ask: '', hint: 'человек не просил удалять: готовую задачу закрывает UPDATE_TASK_DRAFT, status done' };
  // Named ids win over `all`, which is dropped so that it can't widen the deletion.
  if (ids.length > 0) return [{ ...action, payload: named }];
  if (parseArchiveAllTasks(text)) return [action];
  const made = takesBack(text) ? taskJustMade(records) : null;
  const theirs = says(text, TASKS) ? tasks.filter((task) => isOnlyTheirs(task, text)) : [];
  const meant = made ? [made] : theirs.length > 0 ? theirs : tasks.filter(({ title }) => saysHalf(text, title));
  // Several tasks found by title are a question, but several of one person's are an answer to
  // «задачи». The comparison is by reference, so `theirs` must be passed on uncopied.
  if (meant.length === 0 || (meant.length > 1 && meant !== theirs))
    return { ask: 'Какие задачи удалить?', hint: 'назови в ids задачи, которые удалить: all — это все до одной' };
  const hint = 'назови в ids только то, что удалить: all — это все задачи';
  return [guessed({ ...action, payload: { ids: meant.map(({ id }) => id) } }, hint)];
}

/** «Мусор вынесли», and «номера убраны» of «Убрать номера»: no word but the task's own asks to delete it. */
const isEnded = (task: KnownTask, { text, earlier }: KnownRecords): boolean =>
  tellsItsEnd(text, task) &&
  !says(text, DELETE) &&
  allMatches(`${earlier} ${text}`, DELETES).every(([word]) => hasSameRoot(normalizeText(word), wordsOf(task.title)[0]));

const TASKS = russian`\<задачи\>`;

/** «Все задачи Егора»: what others do with him stays theirs. */
const isOnlyTheirs = ({ assignee_name }: KnownTask, text: string): boolean => {
  const crew = namesIn(assignee_name);
  // Without the length check a task that nobody does would pass, as `every` holds for an empty
  // crew.
  return crew.length > 0 && crew.every((person) => isMentioned(text, person));
};

/**
 * Closed at the word's end, so «удали» matches and the report «удалили» does not.
 */
const DELETE = russian`\<(?:удал(?:и|ите|ить|яй)|сотри|снеси|вычеркни)\>`;

/** «Праздник отменился, задачу удали» as one that is done, and «визитки не нужны, убери их» as one with nothing in it */
export function deletedAsDone(action: ProposedAction, known: HeardRecords): ProposedAction {
  const { text, tasks, callTypes } = known;
  const { id, status } = action.payload;
  const fields = changedFields(action.payload);
  // An empty list counts as emptied too: it flattens to nothing, and `every` holds.
  const isEmptied = fields.length > 0 && fields.every((field) => [action.payload[field]].flat().every((one) => !one));
  // One emptied field that the words don't name is enough to suspect the task itself is meant.
  const isTask = isEmptied && !fields.every((field) => isFieldNamed(field, known));
  const order = text.split(BORDER).find((clause) => says(clause, isTask ? DELETES : DELETE));
  // A clause that names a known task by title, even this one, leaves the edit as it is; «задачу
  // удали» names none.
  const isOther = !order || tasks.some(({ title }) => listenTo(order)(title).length > 0);
  if (isOther || !(isTask || status === 'done') || callTypes.includes('ARCHIVE_TASKS_BATCH')) return action;
  const archive = { ...action, type: 'ARCHIVE_TASKS_BATCH', payload: { ids: [id] } };
  return guessed(archive, 'человек просит удалить задачу, а не закрыть');
}

/** «Убери срок», «удали у покраски Игоря», «из заказа лаков убери нюд» */
const isFieldNamed = (field: string, { text, people = [] }: HeardRecords): boolean =>
  ['checklist', 'description', ...fieldsNamed(text)].includes(field) ||
  (field === 'due_date' && saysWhen(text)) ||
  (field === 'assignee_name' && (speaksOfSelf(text) || peopleNamed(text, people).length > 0));
