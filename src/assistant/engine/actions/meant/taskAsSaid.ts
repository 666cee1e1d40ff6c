/*
 * Checks a call that changes a known task against what the person said, and corrects it or
 * attaches a hint. taskAsSaid finds the task, drops an assignee who is only part of its title,
 * then runs the rules in order until one returns an action. The rules share the task, the records
 * and the summary that wholeAnswer makes of all proposed calls, so that summary has to be built
 * first. They deal in turn with a second task left out, a deadline written as text, an end told in
 * a comment, a doubtful end or other work, and a wrong day.
 */
import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { readDue } from '../../orchestrator/readDue.ts';
import { changedFields } from '../../orchestrator/readFields.ts';
import { speaksOfRepeat } from '../../orchestrator/readRepeat.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { DAY_PHRASE, MONTHS } from '../../parser/russianDay.ts';
import { withSpokenHours } from '../../parser/russianTime.ts';
import { HANDS_OVER, isIn } from './crewAsSaid.ts';
import { guessed } from './doubt.ts';
import { dayOf, onDay, saysHour } from './dueAsSaid.ts';
import { listenExactly } from './heard.ts';
import type { KnownRecords, KnownTask } from './knownRecords.ts';
import { movedDay } from './movedDay.ts';
import { isNamedAs, namesIn } from './peopleNamed.ts';
import { hasSameRoot, NOT, ordersOther, tellsItsEnd, wordsOf } from './sameWork.ts';
import { withoutName } from './spokenAmounts.ts';
import { tellsOfDeed } from './spokenMovement.ts';
import { stepsNamed } from './stepsNamed.ts';
import { listenToTitles } from './titlesHeard.ts';
import { CLOSES, leftOfTask } from './wholeTask.ts';
import { saysWhen } from './withoutUnsaid.ts';
import { withoutWhen } from './workInTitle.ts';

const BOTH = russian`\<(?:обе|оба|обеих|обоих)\>`;
const EACH = 'человек говорит об обеих задачах: вызови для каждой';
export const OTHER_WORK = 'человек поручает другое дело: CREATE_TASK_DRAFT';
const BEGUN = russian`\<(?:нач(?:ал|ина)|приступ|взял(?:ся|ась|ись)\>)`;

/**
 * A comma splits only with a space after it, so «3,5» stays whole.
 */
const JOINT = /\s+и\s+|,\s+/;

/** «Школу 12 и медкнижки перенеси» speaks of two tasks. */
function otherNamed(text: string, task: KnownTask, tasks: readonly KnownTask[]): KnownTask | undefined {
  const heardIn = (words: string) => listenToTitles(words, listenExactly);
  // Words of this task's title that the whole text names. A word shared by two titles must not
  // make the other one look named.
  const own = heardIn(text)(task.title);
  // Only parts that miss this task's title remain: of «Школу 12 и медкнижки перенеси», for the
  // school task, the second part is left to search the other titles with.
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
  /**
   * Calls of every type count, so a stock movement beside the task call makes this false too.
   */
  isOnlyCall: boolean;
}

/**
 * Fields that are absent add nothing to told but a space, since join writes undefined as an empty
 * string.
 */
export const wholeAnswer = (proposed: readonly ProposedAction[], { assets, tasks }: KnownRecords): Answer => ({
  changed: proposed.flatMap(({ type, payload }) =>
    type === 'ADD_TASK_COMMENT' ? [] : [payload.id ?? payload.entity_id],
  ),
  told: proposed
    .flatMap(({ payload: { id, asset_id, content, description, title } }) => [
      assets.find((item) => item.id === asset_id && isMoneyAccount(item))?.name,
      tasks.find((task) => task.id === id)?.title,
      ...[content, description, title].map(trimText),
    ])
    .join(' '),
  isOnlyCall: proposed.length === 1,
});

interface Told extends KnownRecords {
  task: KnownTask;
  whole: Answer;
}

/**
 * Null means that the rule has no objection and the next one is asked.
 */
type Rule = (action: ProposedAction, told: Told) => ProposedAction | null;

/** A call that changes a task, as the words have it: the first rule that says otherwise counts. */
export function taskAsSaid(given: ProposedAction, records: KnownRecords, whole: Answer): ProposedAction {
  const { id, entity_id = id } = given.payload;
  // An entity_id goes before an id. A call whose task is unknown is returned untouched.
  const task = records.tasks.find((known) => known.id === entity_id);
  if (!task) return given;
  const action = withoutNamesake(given, task, records.text);
  // The order matters, as one result ends the loop: a call that gets a hint about a second task is
  // not checked for its day any more.
  for (const rule of [othersNamed, onlyDeadline, endInComment, endAsSaid, dayAsSaid]) {
    const meant = rule(action, { ...records, task, whole });
    if (meant) return meant;
  }
  return action;
}

/**
 * Keys with a leading underscore are skipped when stillToDo compares calls, so a hint does not
 * make a repeated call look new.
 */
const withHint = (action: ProposedAction, _hint: string): ProposedAction => ({
  ...action,
  payload: { ...action.payload, _hint },
});

const othersNamed: Rule = (action, { text, task, tasks, whole }) => {
  // With several calls the second task may have its own already, so the hint would ask for it
  // twice.
  if (!whole.isOnlyCall) return null;
  const forgotten = action.type === 'ADD_TASK_COMMENT' ? undefined : otherNamed(text, task, tasks);
  if (forgotten) return withHint(action, `человек назвал и задачу ${forgotten.id} «${forgotten.title}»`);
  return says(text, BOTH) ? withHint(action, EACH) : null;
};

/** «Должников обзвоним в среду» as a comment */
const onlyDeadline: Rule = (action, { text, task, timeZone }) => {
  // Joining the names lets through a call with exactly one written field besides the deadline: two
  // fields give a string with a comma, which is not in the list.
  const written = changedFields(action.payload).filter((field) => field !== 'due_date');
  if (!['content', 'description'].includes(written.join()) || !saysOnlyWhen(text, task)) return null;
  // The date of the call is preferred, and the words are read only where the time zone is known.
  // With a date, the new payload drops the text altogether; without one, the call stays and is
  // marked as a guess.
  const due_date = action.payload.due_date ?? (timeZone ? readDue(text, text, { timeZone }) : null);
  return due_date
    ? { ...action, type: 'UPDATE_TASK_DRAFT', payload: { id: task.id, due_date } }
    : guessed(action, DEADLINE);
};

function saysOnlyWhen(text: string, task: KnownTask): boolean {
  const work = withoutWhen(text);
  const isOfTask = (word: string) => says(word, WILL_DO) || wordsOf(task.title).some((own) => hasSameRoot(word, own));
  const isOther = says(text, COMMENTED) || says(text, NOT) || tellsItsEnd(text, task);
  // Nothing left beside the time is enough. Otherwise each remaining word must be a mere «будем»
  // or «сделаем» or share a root with the title: «должников обзвоним в среду» passes for
  // «Обзвонить должников», while one foreign word keeps the comment.
  return !work || (saysWhen(text) && !isOther && wordsOf(work).every(isOfTask));
}

const endInComment: Rule = (action, { text, task, whole }) => {
  // Another call in the same answer that changes this task makes the hint needless, which is why
  // changed leaves comments out.
  const isNews = action.type === 'ADD_TASK_COMMENT' && task.status !== 'done' && !whole.changed.includes(task.id);
  return isNews && (tellsItsEnd(text, task) || says(text, CLOSES)) ? withHint(action, ENDED) : null;
};

const BY_NOW = russian`\<(?:сегодня|вчера)\>`;

/** «Ещё не вывезли» as the end of a task, and other work as a change of it */
const endAsSaid: Rule = (action, { text, earlier, people = [], task, whole }) => {
  const { status, proposed_status = status, due_date, assignee_name } = action.payload;
  const isEnd = proposed_status === 'done';
  if (isEnd && says(text, BEGUN)) {
    // Overwrites the field that was given: adding proposed_status beside a status would leave that
    // one at done.
    const begun = { [status ? 'status' : 'proposed_status']: 'in_progress' };
    return guessed({ ...action, payload: { ...action.payload, ...begun } }, 'это начато и ещё не сделано: in_progress');
  }
  const isGiven = whole.isOnlyCall && action.type === 'UPDATE_TASK_DRAFT' && (due_date || assignee_name);
  // A named step belongs to this task, so a new date or person is then no sign of other work.
  if (isGiven && stepsNamed(text, task).length === 0 && ordersOther(text, task.title))
    return guessed(action, OTHER_WORK);
  const left = isEnd ? leftOfTask(text, task.title, { ...whole, people, earlier }) : null;
  // Past this line the call both ends the task and sets a deadline, which contradict each other.
  if (left || !(isEnd && due_date)) return left ? guessed(action, left) : null;
  // «Счётчики сегодня сдала» says when it was done.
  const { due_date: _, ...ended } = action.payload;
  return says(text, BY_NOW) && (tellsItsEnd(text, task) || tellsOfDeed(text))
    ? { ...action, payload: ended }
    : guessed(action, ENDED_OR_MOVED);
};

/**
 * An hour alone is no day: «15-го числа» matches, «в 18:00» does not.
 */
const ANY_DAY = russian`\<(?:${DAY_PHRASE}|\d{1,2}(?:-?го)? числ|${MONTHS}|выходн|праздник|недел|месяц)`;
/** «На день раньше» as a later day, and «начнём в 18:00» as today */
const dayAsSaid: Rule = (action, { text, heard = text, task, timeZone }) => {
  const { due_date } = action.payload;
  if (!due_date) return null;
  if (!saysWhen(heard) && !speaksOfRepeat(heard)) return guessed(action, 'срок не называли');
  // Stays empty for a task without a deadline, and then the date of the call stands, there being
  // no day to count from or keep.
  const now = task.due_date && dayOf(task.due_date, timeZone);
  // «И калитку туда же» means the day of the message before.
  const when = withSpokenHours(numeralsToDigits(withoutName(saysHour(text) ? text : heard, task.title)));
  // A shift counted from the present deadline comes first. Failing that, a day named in the words
  // leaves the call's date alone, and no day at all keeps the task's own: «начнём в 18:00» for a
  // task due on Friday stays on Friday.
  const day = now && (movedDay(text, task.title, now) ?? (says(when, ANY_DAY) ? null : now));
  return day ? { ...action, payload: { ...action.payload, due_date: onDay(String(due_date), day, timeZone) } } : null;
};

/** «Подарок Матвею до пятницы» names him as the title does, and gives him nothing. */
function withoutNamesake(action: ProposedAction, { title, assignee_name: now }: KnownTask, text: string) {
  const { assignee_name, ...others } = action.payload;
  // People who have the task already are no news, so only added names are compared with the title.
  const fresh = namesIn(assignee_name).filter((person) => !isIn(namesIn(now), person));
  const isOfTitle =
    fresh.length > 0 && !says(text, HANDS_OVER) && fresh.every((person) => isNamedAs(title, text, person));
  // The assignee is dropped only if something else is changed, or the call would be left with
  // nothing to do.
  return isOfTitle && changedFields(others).length > 0 ? { ...action, payload: others } : action;
}

/** «Будем чинить», «сделаем» */
const WILL_DO = russian`^(?:буд|дав$|(?:с|по)?дела|надо|нужно|пусть)`;
const COMMENTED = russian`\<коммент`;

const ENDED_OR_MOVED = 'задача или сделана, и тогда срок не нужен, или перенесена, и тогда не нужен status';
const DEADLINE = 'человек назвал только срок: UPDATE_TASK_DRAFT, due_date';
const ENDED = 'если этим задача закончена, закрой её: UPDATE_TASK_DRAFT, status done';
