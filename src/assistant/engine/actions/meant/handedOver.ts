import { normalizeText, trimText } from '../../../../core/text/normalizeText.ts';
import { allMatches, replaceAllMatches } from '../../../../core/text/russianPattern.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { isIn } from './crewAsSaid.ts';
import { guessed } from './doubt.ts';
import { saysAll } from './heard.ts';
import type { KnownRecords, KnownTask } from './knownRecords.ts';
import { isMentioned, namesIn, speaksOfSelf } from './peopleNamed.ts';
import { editInstead } from './sameTaskAgain.ts';
import { hasSameRoot, INFINITIVE, wordsOf } from './sameWork.ts';
import { withoutWhen } from './workInTitle.ts';

/**
 * «Глеба с баяна убери, поставь Лиану» as a removal and a new task, and «к Кравцовым едет Захар, не Ринат» as the new
 * task alone: a task that is there gets other people.
 */
export function withHandovers(actions: readonly ProposedAction[], records: KnownRecords): ProposedAction[] {
  const takenFrom = ({ id }: KnownTask) => actions.filter((action) => action.payload.id === id && isRemoval(action));
  const isFreed = (task: KnownTask) => takenFrom(task).length > 0 || isTakenAway(task, records);
  const open = records.tasks.filter(({ status }) => status !== 'done');
  const changes = actions.map((action) => {
    const [task, ...others] = open.filter((one) => isAboutTask(action, one, records.text) && isFreed(one));
    return others.length === 0 ? task : undefined;
  });
  const replaced = changes.flatMap((task) => (task ? takenFrom(task) : []));
  return actions.flatMap((action, at) => {
    const task = changes[at];
    if (!task) return replaced.includes(action) ? [] : [action];
    const { title: _, ...fields } = action.payload;
    const change = { ...action, type: 'UPDATE_TASK_DRAFT', payload: { id: task.id, ...fields } };
    return [guessed(change, editInstead([task]))];
  });
}

const isRemoval = ({ type, payload }: ProposedAction): boolean =>
  type === 'UPDATE_TASK_ASSIGNEES' ? payload.mode === 'remove' : payload.assignee_name === '';

/** Whoever does it was named beside somebody else. */
const isTakenAway = ({ assignee_name }: KnownTask, { text, speaker }: KnownRecords): boolean =>
  namesIn(assignee_name).some((name) => isMentioned(text, name) || (name === speaker && speaksOfSelf(text)));

const verbsOf = (text: string): string[] => allMatches(text, INFINITIVE).map(([verb]) => normalizeText(verb));

/** Whether a new task for somebody else has nothing in it that isn't in this one, and no work of its own. */
function isAboutTask({ type, payload }: ProposedAction, task: KnownTask, text: string): boolean {
  const heirs = namesIn(payload.assignee_name);
  const isGiven = type === 'CREATE_TASK_DRAFT' && heirs.length > 0;
  if (!isGiven || namesIn(task.assignee_name).some((name) => isIn(heirs, name))) return false;
  const title = withoutWhen(trimText(payload.title));
  const things = replaceAllMatches(title, INFINITIVE, ' ').trim();
  const [work] = wordsOf(task.title);
  const ordered = verbsOf(text).filter((verb) => !hasSameRoot(verb, work));
  return (
    (things ? saysAll(task.title, things) : hasSameRoot(verbsOf(title)[0] ?? '', work)) &&
    !verbsOf(title).some((verb) => ordered.includes(verb))
  );
}
