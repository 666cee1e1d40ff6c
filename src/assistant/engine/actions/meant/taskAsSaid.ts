import { trimText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { readDue } from '../../orchestrator/readDue.ts';
import { changedFields } from '../../orchestrator/readFields.ts';
import { speaksOfRepeat } from '../../orchestrator/readRepeat.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { taskJustMade } from './completedTask.ts';
import { HANDS_OVER, isIn } from './crewAsSaid.ts';
import { guessed } from './doubt.ts';
import { listenExactly } from './heard.ts';
import type { KnownRecords, KnownTask } from './knownRecords.ts';
import { movedDay } from './movedDay.ts';
import { isNamedAs, namesIn } from './peopleNamed.ts';
import { hasSameRoot, NOT, ordersOther, tellsItsEnd, wordsOf } from './sameWork.ts';
import { stepsNamed } from './stepsNamed.ts';
import { listenToTitles } from './titlesHeard.ts';
import { CLOSES, leftOfTask } from './wholeTask.ts';
import { saysWhen } from './withoutUnsaid.ts';
import { withoutWhen } from './workInTitle.ts';

const BOTH = russian`\<(?:обе|оба|обеих|обоих)\>`;
const EACH = 'человек говорит об обеих задачах: вызови для каждой';
export const OTHER_WORK = 'человек поручает другое дело: CREATE_TASK_DRAFT';
const BEGUN = russian`\<(?:нач(?:ал|ина)|приступ)`;

const JOINT = /\s+и\s+|,\s+/;

/** «Школу 12 и медкнижки перенеси» speaks of two tasks. */
function otherNamed(text: string, task: KnownTask, tasks: readonly KnownTask[]): KnownTask | undefined {
  const heardIn = (words: string) => listenToTitles(words, listenExactly);
  const own = heardIn(text)(task.title);
  const others = text
    .split(JOINT)
    .map(heardIn)
    .filter((heard) => heard(task.title).length === 0);
  return tasks.find(
    ({ status, title }) =>
      status !== 'done' && others.some((heard) => heard(title).some((word) => !own.includes(word))),
  );
}

/** What the whole answer does with tasks. */
interface Answer {
  /** The records that it changes otherwise than by a comment. */
  changed: readonly unknown[];
  /** What it says itself, and what the records are called that it is about. */
  told: string;
  isOnlyCall: boolean;
}

export const wholeAnswer = (proposed: readonly ProposedAction[], { assets, tasks }: KnownRecords): Answer => ({
  changed: proposed.flatMap(({ type, payload }) =>
    type === 'ADD_TASK_COMMENT' ? [] : [payload.id ?? payload.entity_id],
  ),
  told: proposed
    .flatMap(({ payload: { id, asset_id, content, description, note, title } }) => [
      assets.find((item) => item.id === (asset_id ?? id))?.name,
      tasks.find((task) => task.id === id)?.title,
      ...[content, description, note, title].map(trimText),
    ])
    .join(' '),
  isOnlyCall: proposed.length === 1,
});

/** «На день раньше» as a later day, and «ещё не вывезли» as the end of a task. */
export function taskAsSaid(
  given: ProposedAction,
  { text, earlier, heard = text, tasks, people = [], carriedOut, timeZone }: KnownRecords,
  { changed, ...answer }: Answer,
) {
  const { id, entity_id = id, status, proposed_status = status, due_date } = given.payload;
  const task = tasks.find((known) => known.id === entity_id);
  if (!task) return given;
  const action = withoutNamesake(given, task, text);
  // «К 11 утра» speaks of the task that was just made.
  const made = answer.isOnlyCall ? taskJustMade({ tasks, carriedOut }) : null;
  if (made && made !== task && listenToTitles(text)(task.title).length === 0) {
    const payload = { ...action.payload, [action.payload.id ? 'id' : 'entity_id']: made.id };
    return guessed({ ...action, payload }, `речь о задаче ${made.id} «${made.title}»`);
  }
  const forgotten = answer.isOnlyCall && action.type !== 'ADD_TASK_COMMENT' ? otherNamed(text, task, tasks) : undefined;
  if (forgotten) {
    const _hint = `человек назвал и задачу ${forgotten.id} «${forgotten.title}»`;
    return { ...action, payload: { ...action.payload, _hint } };
  }
  if (answer.isOnlyCall && says(text, BOTH)) return { ...action, payload: { ...action.payload, _hint: EACH } };
  // «Должников обзвоним в среду»
  const work = withoutWhen(text);
  const isOnlyWhen =
    !work ||
    (saysWhen(text) &&
      !isCommented(text) &&
      !says(text, NOT) &&
      !tellsItsEnd(text, task) &&
      wordsOf(work).every((word) => says(word, WILL_DO) || isOfTitle(word, task.title)));
  const written = changedFields(action.payload).filter((field) => field !== 'due_date');
  const isOnlyText = ['content', 'description'].includes(written.join());
  if (isOnlyText && isOnlyWhen) {
    const day = due_date ?? (timeZone ? readDue(text, text, { timeZone }) : null);
    return day
      ? { ...action, type: 'UPDATE_TASK_DRAFT', payload: { id: task.id, due_date: day } }
      : guessed(action, DEADLINE);
  }
  const isNews =
    action.type === 'ADD_TASK_COMMENT' && task.status !== 'done' && (tellsItsEnd(text, task) || says(text, CLOSES));
  if (isNews && !changed.includes(task.id)) return { ...action, payload: { ...action.payload, _hint: ENDED } };
  if (proposed_status === 'done' && says(text, BEGUN)) {
    const begun = { [status ? 'status' : 'proposed_status']: 'in_progress' };
    return guessed({ ...action, payload: { ...action.payload, ...begun } }, 'это начато и ещё не сделано: in_progress');
  }
  const isGiven = action.type === 'UPDATE_TASK_DRAFT' && (due_date || action.payload.assignee_name);
  const isOfSteps = stepsNamed(text, task).length > 0;
  if (answer.isOnlyCall && isGiven && !isOfSteps && ordersOther(text, task.title)) return guessed(action, OTHER_WORK);
  const left = proposed_status === 'done' ? leftOfTask(text, task.title, { ...answer, people, earlier }) : null;
  if (left) return guessed(action, left);
  if (proposed_status === 'done' && due_date) return guessed(action, ENDED_OR_MOVED);
  // «Аренду продлили» as a later day
  if (due_date && !saysWhen(text) && tellsItsEnd(text, task))
    return guessed({ ...action, payload: { id: task.id, status: 'done' } }, ENDED);
  if (due_date && !saysWhen(heard) && !speaksOfRepeat(heard)) return guessed(action, 'срок не называли');
  const day = due_date && task.due_date ? movedDay(text, task.title, task.due_date) : null;
  // An hour that was said holds.
  return day
    ? { ...action, payload: { ...action.payload, due_date: day + String(due_date).slice(day.length) } }
    : action;
}

/** «Подарок Матвею до пятницы» names him as the title does, and gives him nothing. */
function withoutNamesake(action: ProposedAction, { title, assignee_name: now }: KnownTask, text: string) {
  const { assignee_name, ...others } = action.payload;
  const fresh = namesIn(assignee_name).filter((person) => !isIn(namesIn(now), person));
  const isOfTitle =
    fresh.length > 0 && !says(text, HANDS_OVER) && fresh.every((person) => isNamedAs(title, text, person));
  return isOfTitle && changedFields(others).length > 0 ? { ...action, payload: others } : action;
}

/** «Будем чинить», «сделаем» */
const WILL_DO = russian`^(?:буд|дав$|(?:с|по)?дела|надо|нужно|пусть)`;
const isCommented = (text: string): boolean => says(text, russian`\<коммент`);
const isOfTitle = (word: string, title: string): boolean => wordsOf(title).some((own) => hasSameRoot(word, own));

const ENDED_OR_MOVED = 'задача или сделана, и тогда срок не нужен, или перенесена, и тогда не нужен status';
const DEADLINE = 'человек назвал только срок: UPDATE_TASK_DRAFT, due_date';
const ENDED = 'если этим задача закончена, закрой её: UPDATE_TASK_DRAFT, status done';
