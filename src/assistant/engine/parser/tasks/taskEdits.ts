import { onceForEach } from '../../../../core/records/onceForEach.ts';
import { matchByName } from '../../../../core/text/matchNames.ts';
import { russian, says, textAfter } from '../../../../core/text/russianPattern.ts';
import { namedInFull } from '../../../../reports/namedInFull.ts';
import { isTaskCreationRequest, setsTaskState } from '../../../../reports/requests/taskRequest.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import { CHOICES_SHOWN, inOrder, oneOf } from '../answers.ts';
import {
  act,
  answerOrAsk,
  type IntentResult,
  isReply,
  type KnownTask,
  PASS,
  type ParserStep,
  type SaidBefore,
  type UserClock,
} from '../intentTypes.ts';
import { BEFORE_NOTE, longName, named, quotedName, shortName, unquoted } from '../namePattern.ts';
import { stripPersonaAddress } from '../personaAddress.ts';
import { DEADLINE_PHRASE, parseRussianDateTime } from '../russianDate.ts';
import { WEEKDAY } from '../russianDay.ts';
import { newObjectAndClient } from './objectAndClient.ts';
import { priorityFromText } from './taskText.ts';

/** «задачу про шторы» names it by what it is about. */
const TASK = String.raw`задач[уыеаи]?(?: (?:про|насчет|об?)\>)?`;
const EDIT_WORD =
  'переимен|назови|отметь|примечан|описан|комментар|срок|дедлайн|приоритет|закрой|заверш|выполн|отлож|перенес|приостанов|назначь|поручи|исполнител|\\<(?:готов|сдела[нл]|закончи[лв])[оаи]?\\>';
const TASK_WORD = russian`задач`;
const TASK_EDIT = russian`${EDIT_WORD}`;
const TASK_STOCK = russian`(?:добавь|убери|сними|замени).{0,400}(?:товар|позици|материал)`;

/** Whether a text speaks of changing a task that exists. */
export function isTaskEditRequest(text: unknown): boolean {
  const request = stripPersonaAddress(String(text ?? ''));
  return (says(request, TASK_WORD) && says(request, TASK_EDIT)) || setsTaskState(request);
}

export interface TaskEditOptions extends UserClock, SaidBefore {
  tasks?: readonly KnownTask[];
}

interface TaskEdit {
  wording: RegExp;
  /** The reply and the changes, or a question when a part of the order can't be read. */
  read(match: RegExpMatchArray, title: string, request: string, known: TaskEditOptions): EditOutcome | IntentResult;
}
interface EditOutcome {
  say: string;
  changes: ActionPayload;
  type?: string;
}

const edit = (wording: RegExp, read: TaskEdit['read']): TaskEdit => ({ wording, read });
const TITLE = shortName('title');
const LAST_TITLE = longName('title');
const NAME = '(?<name>[а-яёa-z-]{2,40}(?: [а-яёa-z-]{2,40})?)';
const NOTE_WORD = '(?<kind>примечание|описание|комментарий)';
const MARK = '(?: ?[:=—] ?| [–-] )';

/** «срок истекает сегодня» tells of the old deadline. */
const NEW_DEADLINE = '(?!истек|был|прошел|горит)(?<when>.{1,240})$';

const WHICH_DATE = 'На какую дату поставить срок?';
const BARE_DAY = russian`^(?:\d|${WEEKDAY})`;

/** «пятница», «29 декабря» and «15» answer the question, though an order would say «на пятницу». */
const dayIn = (words: string, clock: UserClock): string | null =>
  parseRussianDateTime(says(words, BARE_DAY) ? `на ${words}` : words, clock);

const rename: TaskEdit['read'] = (match, title) => {
  const newTitle = named(match, 'newTitle');
  return { say: `Переименовываю задачу «${title}» → «${newTitle}».`, changes: { title: newTitle } };
};

const annotate: TaskEdit['read'] = (match, title) => {
  const content = unquoted(textAfter(match));
  const say = `Пишу примечание в задаче «${title}».`;
  return match.groups?.kind.toLowerCase() === 'комментарий'
    ? { say, type: 'ADD_TASK_COMMENT', changes: { content } }
    : { say, changes: { description: content, _adds_text: true } };
};

const reschedule: TaskEdit['read'] = (match, title, request, known) => {
  const when = match.groups?.when;
  // Without a known deadline at the end, a day may belong to the title: «срок задачи сдать отчёт завтра к обеду».
  const due =
    (when && (dayIn(when, known) ?? parseRussianDateTime(request, known))) ||
    answerOrAsk(WHICH_DATE, (words) => dayIn(words, known), known);
  if (isReply(due)) return due;
  return { say: `Ставлю срок задачи «${title}».`, changes: { due_date: due, ...newObjectAndClient(when ?? '') } };
};

const undate: TaskEdit['read'] = (_, title) => ({ say: `Убираю срок задачи «${title}».`, changes: { due_date: '' } });

const close: TaskEdit['read'] = (_, title) => ({ say: `Закрываю задачу «${title}».`, changes: { status: 'done' } });

const postpone: TaskEdit['read'] = (_, title) => ({
  say: `Откладываю задачу «${title}».`,
  changes: { status: 'blocked' },
});

const reprioritize: TaskEdit['read'] = (match, title) => ({
  say: `Меняю приоритет задачи «${title}».`,
  changes: { priority: priorityFromText(match.groups?.level ?? '') },
});

const assign: TaskEdit['read'] = (match, title) => {
  const name = match.groups?.name ?? '';
  return { say: `Назначаю задачу «${title}» на ${name}.`, changes: { assignee_name: name } };
};

/** Without "на" only the capital letter shows where the title ends: «назначь задачу помыть окна Анне Орловой». */
const ASSIGN_BY_CAPITALS =
  /(?:назначь|поручи|Назначь|Поручи)\s{1,9}задач[уыеа]?\s{1,9}[«"]?(?<title>[^«»"]{2,80}?)[»"]?\s{1,9}(?<name>[А-ЯЁ][а-яё]{1,30}(?:\s[А-ЯЁ][а-яё]{1,30})?)[.!]?$/;

const changeAssignees =
  (mode: 'add' | 'remove'): TaskEdit['read'] =>
  (match) => {
    const name = match.groups?.name ?? '';
    const say = mode === 'add' ? `Добавляю ${name} в исполнители.` : `Убираю ${name} из исполнителей.`;
    return { say, type: 'UPDATE_TASK_ASSIGNEES', changes: { assignee_names: name, mode } };
  };

/** «закрой задачу «Отчёт» завтра» is not to be done now. */
const END = '(?:,? пожалуйста)?[.!]{0,3}$';

export const REMOVE = '(?:убери|убрать|сними|снять|удали|отмени)(?:те)?';

/** «сделали задачу купить бензин», «задача купить бензин готова», but not «ещё не готова» */
export const DONE =
  '(?:уже )?(?:(?:готов|сделан|выполнен|закончен|закрыт)[оаы]?|(?:сделал|выполнил|закончил|закрыл)[аи]?)';
const NOT_YET = String.raw`(?!.{0,200}\<(?:не|почти)\>)`;

const LEVEL = '(?<level>критическ|высок|средн|обычн|низк)[а-яё]{0,4}';

/** The first wording that a text holds decides. */
const EDITS: readonly TaskEdit[] = [
  edit(russian`(?:переименуй|назови) ${TASK} ${LAST_TITLE} (?:в|на) ${longName('newTitle')}`, rename),
  edit(russian`\<(?:в|у|к) ${TASK} ${TITLE} (?:(?:поставь|добавь|напиши|укажи) )?${NOTE_WORD}${BEFORE_NOTE}`, annotate),
  edit(russian`${NOTE_WORD} (?:(?:к|для|в) )?${TASK} ${TITLE}${MARK}(?=\S)`, annotate),
  edit(russian`\<${REMOVE} (?:срок|дедлайн) (?:[ус] )?${TASK} ${LAST_TITLE}${END}`, undate),
  edit(russian`(?:срок|дедлайн) (?:у )?${TASK} ${TITLE} (?<when>${DEADLINE_PHRASE})[.!]?$`, reschedule),
  edit(russian`(?:срок|дедлайн) (?:у )?${TASK} ${quotedName('title')} ${NEW_DEADLINE}`, reschedule),
  edit(russian`\<(?:в|у) ${TASK} ${TITLE} (?:срок|дедлайн) ${NEW_DEADLINE}`, reschedule),
  edit(russian`(?:срок|дедлайн) (?:у )?${TASK} ${LAST_TITLE}${END}`, reschedule),
  edit(russian`(?:закрой|заверши|выполни|отметь выполненн[а-яё]{0,3}) ${TASK} ${LAST_TITLE}${END}`, close),
  edit(russian`^${NOT_YET}${TASK} ${LAST_TITLE},?(?: [–—-])? ${DONE}${END}`, close),
  edit(russian`^${NOT_YET}(?:я |мы )?${DONE} ${TASK} ${LAST_TITLE}${END}`, close),
  edit(russian`(?:поставь|измени|сделай) (?:${TASK} )?${TITLE} ${LEVEL} приоритет${END}`, reprioritize),
  edit(russian`(?:отложи|перенеси)(?:те)? ${TASK} ${TITLE} (?<when>${DEADLINE_PHRASE})[.!]?$`, reschedule),
  edit(russian`(?:отложи|приостанови)(?:те)? ${TASK} ${LAST_TITLE}${END}`, postpone),
  edit(
    russian`(?:назначь|поручи) ${TASK} ${LAST_TITLE} (?:на|сотруднику|мастеру) (?!${DEADLINE_PHRASE}[.!]?$)${NAME}[.!]?$`,
    assign,
  ),
  edit(ASSIGN_BY_CAPITALS, assign),
  edit(russian`добавь ${NAME} исполнител[а-яё]{0,3} в ${TASK} ${LAST_TITLE}`, changeAssignees('add')),
  edit(russian`убери ${NAME} из исполнител[а-яё]{0,3} ${TASK} ${LAST_TITLE}`, changeAssignees('remove')),
];

export const editTask: ParserStep = ({ text }, context) =>
  parseTaskEditByTitle(text, context.workspaceId, context) ?? PASS;

/** An edit of a task that the text names by its title; null when it is none, or can't be read. */
export function parseTaskEditByTitle(
  text: string,
  workspaceId: string,
  known: TaskEditOptions = {},
): IntentResult | null {
  const { tasks } = known;
  const request = namingTask(stripPersonaAddress(text), known);
  if (isReply(request)) return request;
  if (!isTaskEditRequest(request) || says(request, TASK_STOCK)) return null;

  for (const { wording, read } of EDITS) {
    const match = request.match(wording);
    if (!match) continue;
    const said = named(match, 'title').replace(/[,.!\s]+(?:пожалуйста[.!\s]*)?$/i, '');
    // A task is about each of its words alike: «Веста: масло» and «Позвонить по Весте» are both meant by «веста».
    const found = tasks ? stillOpen(matchByName(tasks, said, (task) => task.title)) : [];
    if (tasks && found.length === 0 && isTaskCreationRequest(request)) return null;
    const task = found.length > 1 ? whichTask(found, known) : found[0];
    if (isReply(task)) return task;

    const title = task?.title ?? said;
    const outcome = read(match, title, request, known);
    if (isReply(outcome)) return outcome;
    return act(outcome.say, text, { workspaceId }, [
      outcome.type ?? 'UPDATE_TASK_DRAFT',
      { ...(task && { id: task.id }), title_match: title, ...outcome.changes },
    ]);
  }
  return null;
}

/** Whatever follows is the text of a note. */
const TITLE_WITHIN = 500;

/** What is read from a name is kept for its object. */
export const namedTask = onceForEach(({ title }: KnownTask) => ({ name: title }));

const UNNAMED = russian`^(?<order>(?:закрой|заверши|выполни|отложи|приостанови)(?:те)? задачу)${END}`;

/** «закрой купить бензин», «купить бензин — готово»: the whole title of a task says as much as the word "задачу". */
function namingTask(request: string, { tasks = [], answers }: TaskEditOptions): string | IntentResult {
  const { order } = request.match(UNNAMED)?.groups ?? {};
  if (order && tasks.length > 0) {
    const task = whichTask(stillOpen(tasks), { answers });
    return isReply(task) ? task : `${order} «${task.title}»`;
  }
  if (says(request, TASK_WORD) || !says(request, TASK_EDIT)) return request;
  const { places, items } = namedInFull(request.slice(0, TITLE_WITHIN), tasks.map(namedTask));
  const [place] = places;
  if (!place) return request;
  const said = [request.slice(0, place.from), request.slice(place.to).replace(/^[\s,:–—-]+/, '')];
  const [verb, rest] = said[0].trim() ? said : said[1].split(/ (.*)/s);
  return `${verb.trim()} задачу «${items[0].name}» ${rest ?? ''}`.trim();
}

/** «Оплатить аренду» was done last month, too. */
function stillOpen(found: readonly KnownTask[]): readonly KnownTask[] {
  const open = found.filter(({ status }) => status !== 'done');
  return open.length > 0 ? open : found;
}

function whichTask(found: readonly KnownTask[], before: SaidBefore): KnownTask | IntentResult {
  const tasks = inOrder(found, ({ title }) => title);
  const titles = tasks.slice(0, CHOICES_SHOWN).map(({ title }) => `«${title}»`);
  return answerOrAsk(
    `Какая задача: ${titles.join(', ')}?`,
    oneOf(tasks, ({ title }) => [title]),
    before,
  );
}
