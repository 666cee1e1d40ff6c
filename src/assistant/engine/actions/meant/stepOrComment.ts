/*
 * Corrects a call that put a remark about part of a task in the wrong place. A call that points to
 * a known task is checked first for finished steps, then for a wish to describe, to comment or to
 * add a step; a creating call without such a task may become a step or comment of the one open
 * task that the message names best. When the words don't settle it, the call is returned as it
 * came.
 */
import { capitalize, trimText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { isTaskCreationRequest } from '../../../../reports/requests/taskRequest.ts';
import { changedFields } from '../../orchestrator/readFields.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { BORDER } from './clauses.ts';
import { listenTo, saysAll } from './heard.ts';
import type { KnownRecords, KnownTask } from './knownRecords.ts';
import { FULLY_NAMED, saysOnly, stepsNamed, type TaskStep, tellsDeed } from './stepsNamed.ts';
import { listenToTitles } from './titlesHeard.ts';
import { CLOSES, READY } from './wholeTask.ts';

const EDIT = 'UPDATE_TASK_DRAFT';
const COMMENT = 'ADD_TASK_COMMENT';

/** What was said of one step, or as a comment, whatever the model took it for: a description, a new task, the end of all. */
export function asStepOrComment(action: ProposedAction, records: KnownRecords): ProposedAction[] {
  const { text } = records;
  const { type, payload } = action;
  const task = records.tasks.find(({ id }) => id === (payload.id ?? payload.entity_id));
  if (!task) return [NEW.includes(type) ? newAsPart(action, records) : action];
  // The text and status fields are taken out here so that `edit` carries over only the rest, such
  // as a due date; whatever should survive has to be put back through `more`.
  const { description, content, status, proposed_status = status, entity_id, entity_type, ...fields } = payload;
  const written = trimText(type === COMMENT ? content : type === EDIT ? description : '');
  const edit = (more: ActionPayload) => ({ ...action, type: EDIT, payload: { ...fields, id: task.id, ...more } });
  // A word counts as an instruction only if the user said it and it comes neither from the task's
  // title nor from the text to be written.
  const isOf = (words: RegExp) => says(text, words) && !says(task.title, words) && !says(asStep(written), words);

  const done = proposed_status === 'done' || isOf(TICKS) ? stepsDone(text, task) : [];
  const isTold = done.some((step) => saysOnly(written, step.text));
  // With a tick word alone, the written text must say nothing beyond a finished step. «Клей купили
  // дороже» tells more than «Купить клей», so it stays a comment.
  if (done.length > 0 && (proposed_status === 'done' || isTold)) {
    const checklist = payload.checklist ?? done.map((step) => ({ text: step.text, done: true }));
    return [edit({ ...(type === EDIT && written && !isTold && { description }), checklist })];
  }

  // Has to come before the check for comments: «Не комментарием, а в описание» contains both
  // words, and the description wins.
  if (!written || isOf(DESCRIBED)) return [action];
  const rest = edit(status ? { status } : {});
  if (isOf(COMMENTED)) {
    const comment = { ...action, type: COMMENT, payload: { id: task.id, content: written } };
    // An edit may change other fields too, and they go in a second call so that turning the text
    // into a comment doesn't lose them.
    return type === EDIT && changedFields(rest.payload).length > 0 ? [comment, rest] : [comment];
  }
  if (!isOf(MORE_STEPS) || says(text, PLACE) || payload.checklist) return [action];
  return [{ ...rest, payload: { ...rest.payload, checklist: [{ text: asStep(written) }] } }];
}

const NEW = ['CREATE_TASK_DRAFT', 'CREATE_ASSET_DRAFT', 'REMEMBER_FACT'];
const COMMENTED = russian`\<(?:[а-яё]{2,4})?комм?ент(?!атор)`;
const DESCRIBED = russian`\<описани`;
const TICKS = russian`\<(?:гал(?:оч)?к|отме(?:т|ч)|вычерк|зачерк)`;
/**
 * «Пункта» and «пункте» don't match, as only the listed endings may follow.
 */
const MORE_STEPS = russian`\<(?:под)?(?:пункт|шаг)(?:ом|ы|и|ами)?\>|\<чек-?лист`;
/** «В пункт выдачи» leads to a place. */
const PLACE = russian`\<(?:во?|на|из|до) пункт|\<пункт (?:выдач|прокат|прием|обмен|назнач|питан|сбор|пропуск)`;

/** «Добавить пункт: навес» */
const ORDER = /^(?:[а-яё]{3,12} )?(?:ещё )?пункт[а-яё]{0,2}:? /i;
const asStep = (text: string): string => capitalize(text.replace(ORDER, ''));

/** «Клей купили» ends one step, as long as others are open and nothing is said of the whole. */
function stepsDone(text: string, task: KnownTask): readonly TaskStep[] {
  const open = (task.steps ?? []).filter(({ done }) => !done);
  const parts = text.split(BORDER);
  const heard = (part: string) =>
    stepsNamed(part, { title: task.title, steps: open }, says(part, READY) ? undefined : FULLY_NAMED);
  // «Дверцы прикрутили, шкаф собран», «дверцы прикрутили, готово»
  const isWhole = (part: string) =>
    heard(part).length === 0 &&
    !says(part, TICKS) &&
    (says(part, READY) || (tellsDeed(part) && listenToTitles(part)(task.title).length > 0));
  const named = open.filter((step) => parts.some((part) => heard(part).includes(step)));
  const isClosed = says(text, CLOSES) && !says(text, TICKS);
  // An empty result means that no single step is to be ticked, so a proposed `done` stays with the
  // whole task. That also holds when all open steps were named, or when there are none.
  return named.length === open.length || isClosed || parts.some(isWhole) ? [] : named;
}

/** «Задача купить аптечки, пунктом большая» */
const NEW_TASK = russian`^(?:нов[а-яё]{2} )?задач[ау]\>`;

/** «Вложить открытку в корзину Ивлевых» without the task that it belongs to */
function withoutTask(work: string, task: string): string {
  const heard = listenTo(task);
  const words = work.split(' ');
  const isOfTask = (word = '') => word.length < 3 || /^(?:для|под|при|над)$/.test(word) || heard(word).length > 0;
  // Words go from the end, and at least two stay: «Вложить открытку в корзину Ивлевых» loses
  // «Ивлевых», «корзину» and «в», and stops at «Вложить открытку».
  while (words.length > 2 && isOfTask(words.at(-1))) words.pop();
  return words.join(' ');
}

/** «Корзина Ивлевых: ещё один пункт, вложить открытку» as a task of its own, or as new goods */
function newAsPart(action: ProposedAction, { text, tasks, documents = [] }: KnownRecords): ProposedAction {
  const { title, name, due_date, assignee_name, checklist: own } = action.payload;
  const work = trimText(title ?? name);
  const isComment = says(text, COMMENTED) && !says(work, COMMENTED);
  const isMeant = isComment || (says(text, MORE_STEPS) && !says(text, PLACE));
  const isNew = isTaskCreationRequest(text) || says(text, NEW_TASK);
  // A date, an assignee or a checklist of its own marks a task in its own right, which would lose
  // them as a step.
  if (!work || !isMeant || isNew || [due_date, assignee_name, own].some(Boolean)) return action;
  const heard = listenToTitles(text);
  const wordsBeside = (called: string) => {
    // Words that belong to the work itself don't point to a task, so only title words heard
    // elsewhere in the message count. The task's name is cut off the work first, or it would
    // cancel itself out.
    const isOfWork = listenTo(withoutTask(work, called));
    return heard(called).filter((word) => isOfWork(word).length === 0).length;
  };
  const open = tasks.filter(({ status }) => status !== 'done');
  // The floor of 1 keeps out tasks of which nothing was heard, and gives a usable number when no
  // task is open.
  const most = Math.max(1, ...open.map((task) => wordsBeside(task.title)));
  const [task, ...others] = open.filter((one) => wordsBeside(one.title) === most);
  // A tie between tasks, or a document named at least as well, leaves the call alone.
  if (!task || others.length > 0 || documents.some((document) => wordsBeside(document.title) >= most)) return action;
  // Only the task was named, and not its new step.
  if (saysAll(task.title, work)) return action;
  if (isComment) return { ...action, type: COMMENT, payload: { id: task.id, content: work } };
  const checklist = [{ text: asStep(withoutTask(work, task.title)) }];
  return { ...action, type: EDIT, payload: { id: task.id, checklist } };
}
