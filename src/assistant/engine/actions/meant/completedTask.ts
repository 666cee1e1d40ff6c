import { isSameValue } from '../../../../core/records/sameValue.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { capitalize, trimText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { isTaskCreationRequest } from '../../../../reports/requests/taskRequest.ts';
import { saysCode } from '../../orchestrator/codeWords.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { UNIT_WORD } from '../../parser/stock/units.ts';
import { wordsInstead } from '../../parser/wordsInstead.ts';
import { crewAsSaid } from './crewAsSaid.ts';
import { toConfirm } from './doubt.ts';
import { saysAll, saysExactly } from './heard.ts';
import type { KnownTask } from './knownRecords.ts';
import { namesIn, peopleNamed } from './peopleNamed.ts';
import { INFINITIVE } from './sameWork.ts';
import { withoutWhen } from './workInTitle.ts';

interface Completing {
  text: string;
  tasks: readonly KnownTask[];
  people?: readonly string[];
  /** What the last message has led to. */
  carriedOut?: readonly Pick<ProposedAction, 'type' | 'payload'>[];
}

const NUMBER = `\\d{1,6}(?: (?:${UNIT_WORD}|раза?|человека?))?[.!]?$`;

/** What can't be work by itself: «на карте 9», «8 штук». */
const BESIDE_WORK = russian`^(?:(?:и|а|ну|лучше|только) )?(?:${NUMBER}|(?:во?|на|ко?|до|от|у|со?|из|для|по|за|через|после|перед|без|под|над|около|возле)\>)`;

/** The words took up an order that was given before: what is missing in them was said there. */
export const takesUp = (title: string, before: string, text: string): boolean =>
  saysExactly(title, before) && !saysAll(text, before);

/** The one open task that the last message has made or changed. */
export function taskJustMade({ tasks, carriedOut = [] }: Pick<Completing, 'tasks' | 'carriedOut'>): KnownTask | null {
  const [task, ...others] = tasks.filter(
    ({ id, title, status }) =>
      status !== 'done' && carriedOut.some(({ payload }) => payload.id === id || payload.title === title),
  );
  return task && others.length === 0 ? task : null;
}

/**
 * «Наилю помыть машину», and then «в пятницу» as a second new task: a message that only says when, who, where or how many
 * completes the task that was just made.
 */
export function completedTask(
  action: ProposedAction,
  { text, tasks, people = [], carriedOut = [] }: Completing,
): ProposedAction[] | null {
  const task = taskJustMade({ tasks, carriedOut });
  if (!task || isTaskCreationRequest(text)) return null;
  const { title: written, ...fields } = action.payload;
  const title = trimText(written);
  const isUrgency = (word: string) => Boolean(fields.priority) && saysCode(word, String(fields.priority));
  const words = withoutWhen(title).split(' ');
  // «Поклеить домру Матвею» for Матвей
  const isTheirs = (word: string) => Boolean(fields.assignee_name) && peopleNamed(capitalize(word), people).length > 0;
  const rest = words.filter((word) => !isUrgency(word) && !isTheirs(word));
  const more = capitalize(rest.join(' ')).replace(/[,.:;–—-]+$/, '');
  const isPerson = peopleNamed(title, people).length > 0;
  const isDetail = saysAll(text, title) && !says(title, INFINITIVE) && (!more || isPerson || says(more, BESIDE_WORK));
  const isRepeated = takesUp(title, task.title, text);
  if (!isRepeated && !isDetail) return null;

  const before = Object.assign({}, ...carriedOut.map(({ payload }) => payload));
  const told = Object.fromEntries(
    Object.entries(fields).filter(([field, value]) => !isSameValue(before[field], value)),
  );
  // «А послезавтра Игорю»: the same work again, by somebody else.
  if (told.assignee_name && before.assignee_name && told.due_date && before.due_date) return [action];
  const known = ['', ...nameStems(task.title).split(' ')];
  const saysMore =
    !(isDetail && isPerson) &&
    !nameStems(more)
      .split(' ')
      .every((word) => known.includes(word));
  const change: ActionPayload = {
    id: task.id,
    ...told,
    ...(saysMore && { [isRepeated ? 'title' : 'description']: more }),
  };
  if (Object.keys(change).length === 1) return null;
  const edit = { ...action, type: 'UPDATE_TASK_DRAFT', payload: change };
  if (!change.assignee_name || !before.assignee_name) return [edit];
  const crew = { title: task.title, present: namesIn(before.assignee_name) };
  const meant = crewAsSaid(edit, namesIn(change.assignee_name), crew, { text, people, isOnlyCall: true });
  // «Полине» after «Игорю помыть карты»: in place of Игорь, or another one?
  return [meant === edit && wordsInstead(text, '') === null ? toConfirm(edit) : meant];
}
