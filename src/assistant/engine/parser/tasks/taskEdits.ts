import { onceForEach } from '../../../../core/records/onceForEach.ts';
import { matchByName } from '../../../../core/text/matchNames.ts';
import { russian, says, textAfter } from '../../../../core/text/russianPattern.ts';
import { MONTHS } from '../../../../core/time/monthNames.ts';
import { datesInDigits } from '../../../../core/time/spokenDates.ts';
import { WEEKDAY } from '../../../../core/time/weekdayNames.ts';
import { namedInFull } from '../../../../reports/namedInFull.ts';
import { isTaskCreationRequest, setsTaskState } from '../../../../reports/requests/taskRequest.ts';
import { dueFrom } from '../../dates/dueParts.ts';
import type { UserClock } from '../../dates/localTime.ts';
import { movedDue, SHIFT_PHRASE } from '../../dates/movedDue.ts';
import { DEADLINE_PHRASE, parseRussianDateTime } from '../../dates/russianDate.ts';
import { withColons, withSpokenHours } from '../../dates/russianTime.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import { stripPersonaAddress } from '../../personaAddress.ts';
import {
  act,
  answerOrAsk,
  type IntentContext,
  type IntentResult,
  type KnownTask,
  PASS,
  type ParserStep,
  refuse,
  type SaidBefore,
  STOP,
} from '../intentTypes.ts';
import { BEFORE_NOTE, longName, named, quotedName, shortName, unquoted } from '../namePattern.ts';
import { chooseOne } from '../whichItem.ts';
import { newObjectAndClient } from './objectAndClient.ts';
import { NO_SERIES, REPEATED, readRepetition, repeatsOtherwise } from './repetition.ts';
import { priorityFromText } from './taskText.ts';
import { namesSeveralTimes } from './withoutDeadline.ts';

/** «задачу про шторы» names it by what it is about. */
const TASK = String.raw`задач[уыеаи]?(?: (?:про|насчет|об?)\>)?`;
const TASK_EDIT = russian`переимен|назови|отметь|примечан|описан|комментар|срок|дедлайн|приоритет|закрой|заверш|выполн|отлож|перенес|двинь|приостанов|повторяй|назначь|поручи|исполнител|\<(?:готов|сдела[нл]|закончи[лв])[оаи]?\>`;
const TASK_WORD = russian`задач`;
const TASK_STOCK = russian`(?:добавь|убери|сними|замени).{0,400}(?:товар|позици|материал)`;

/** Whether a text speaks of changing a task that exists. */
export function isTaskEditRequest(text: unknown): boolean {
  const request = stripPersonaAddress(String(text ?? ''));
  return (says(request, TASK_WORD) && says(request, TASK_EDIT)) || setsTaskState(request);
}

export type TaskEditOptions = UserClock & SaidBefore & Pick<IntentContext, 'tasks'>;

/** What is known of the task that is being edited. */
type Editing = TaskEditOptions & { due?: string | null };

interface EditOutcome {
  say: string;
  changes: ActionPayload;
  type?: string;
}
/** The reply and the changes, or a question when a part of the order can't be read. */
type EditReader = (match: RegExpMatchArray, title: string, request: string, known: Editing) => EditOutcome;

const TITLE = shortName('title');
const LAST_TITLE = longName('title');
const NAME = '(?<name>[а-яёa-z-]{2,40}(?: [а-яёa-z-]{2,40})?)';
const NOTE_WORD = '(?<kind>примечание|описание|комментарий)';
const MARK = '(?: ?[:=—] ?| [–-] )';

/** «срок истекает сегодня» tells of the old deadline. */
const NEW_DEADLINE = '(?!истек|был|прошел|горит)(?<when>.{1,240})$';

const PUT_OFF = '(?:отложи|перенеси|(?:пере|по|с)двинь)(?:те)?';

const ONE_DUE = 'Срок у задачи один: назовите её ещё раз с одним.';
const WHICH_DATE = 'На какую дату поставить срок?';

/** «пятница», «29 декабря» and «15» answer the question, though an order would say «на пятницу». */
const dueIn = (words: string, known: Editing): string | null =>
  movedDue(words, known, known.due) ?? parseRussianDateTime(`на ${words}`, known, known.due);

const rename: EditReader = (match, title) => {
  const newTitle = named(match, 'newTitle');
  return { say: `Переименовываю задачу «${title}» → «${newTitle}».`, changes: { title: newTitle } };
};

const annotate: EditReader = (match, title) => {
  const content = unquoted(textAfter(match));
  const say = `Пишу примечание в задаче «${title}».`;
  return match.groups?.kind.toLowerCase() === 'комментарий'
    ? { say, type: 'ADD_TASK_COMMENT', changes: { content } }
    : { say, changes: { description: content, _adds_text: true } };
};

const reschedule: EditReader = (match, title, request, known) => {
  const { when } = match.groups ?? {};
  if (when && namesSeveralTimes(when)) return refuse(ONE_DUE);
  const say = `Ставлю срок задачи «${title}».`;
  const repeated = when ? readRepetition(when, known) : null;
  if (repeated) {
    const first = dueIn(repeated.rest.trim(), known) ?? (known.due ? null : dueFrom({}, known));
    return { say, changes: { ...(first && { due_date: first }), repeat_rule: repeated.rule } };
  }
  if (when && repeatsOtherwise(when)) return refuse(NO_SERIES);
  // Without a known deadline at the end, a day may belong to the title: «срок задачи сдать отчёт завтра к обеду».
  const due =
    (when && (dueIn(when, known) ?? parseRussianDateTime(request, known, known.due))) ||
    // «создай задачу: позвонить 5 марта» is another order.
    answerOrAsk(WHICH_DATE, (words) => (isTaskCreationRequest(words) ? null : dueIn(words, known)), known);
  return { say, changes: { due_date: due, ...newObjectAndClient(when ?? '') } };
};

/** What needs nothing but the task. */
const setting =
  (say: string, changes: ActionPayload): EditReader =>
  (_, title) => ({ say: `${say} «${title}».`, changes });
const undate = setting('Убираю срок задачи', { due_date: '' });
const close = setting('Закрываю задачу', { status: 'done' });
const postpone = setting('Откладываю задачу', { status: 'blocked' });

const reprioritize: EditReader = (match, title) => ({
  say: `Меняю приоритет задачи «${title}».`,
  changes: { priority: priorityFromText(match.groups?.level ?? '') },
});

const assign: EditReader = (match, title) => {
  const name = match.groups?.name ?? '';
  return { say: `Назначаю задачу «${title}» на ${name}.`, changes: { assignee_name: name } };
};

/** Without "на" only the capital letter shows where the title ends: «назначь задачу помыть окна Анне Орловой». */
const ASSIGN_BY_CAPITALS =
  /(?:назначь|поручи|Назначь|Поручи)\s{1,9}задач[уыеа]?\s{1,9}[«"]?(?<title>[^«»"]{2,80}?)[»"]?\s{1,9}(?<name>[А-ЯЁ][а-яё]{1,30}(?:\s[А-ЯЁ][а-яё]{1,30})?)[.!]?$/;

const changeAssignees =
  (mode: 'add' | 'remove'): EditReader =>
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

/** «С пятницы на понедельник», «с 15:00 на 17:00», but not «с 15 на 17 часов», which would be 17 hours later */
const FROM_OLD = String.raw`(?:со? (?:\d{1,2}(?:[:.]\d{2})?(?: (?:${MONTHS.join('|')}))?|${WEEKDAY}|сегодня|завтра|утра|вечера) (?=на (?!\d{1,2} час)))?`;
const WHEN = `${FROM_OLD}(?:на (?=${REPEATED}))?(?<when>${REPEATED}.{0,100}|${SHIFT_PHRASE}|${DEADLINE_PHRASE})`;

/** The first wording that a text holds decides. */
const EDITS: readonly (readonly [wording: RegExp, read: EditReader])[] = [
  [russian`(?:переименуй|назови) ${TASK} ${LAST_TITLE} (?:в|на) ${longName('newTitle')}`, rename],
  [russian`\<(?:в|у|к) ${TASK} ${TITLE} (?:(?:поставь|добавь|напиши|укажи) )?${NOTE_WORD}${BEFORE_NOTE}`, annotate],
  [russian`${NOTE_WORD} (?:(?:к|для|в) )?${TASK} ${TITLE}${MARK}(?=\S)`, annotate],
  [russian`\<${REMOVE} (?:срок|дедлайн) (?:[ус] )?${TASK} ${LAST_TITLE}${END}`, undate],
  [russian`(?:срок|дедлайн|повторяй(?:те)?|${PUT_OFF}) (?:у )?${TASK} ${TITLE} ${WHEN}[.!]?$`, reschedule],
  [russian`(?:срок|дедлайн) (?:у )?${TASK} ${quotedName('title')} ${NEW_DEADLINE}`, reschedule],
  [russian`\<(?:(?:в|у) ${TASK}|задаче) ${TITLE} (?:срок|дедлайн) ${NEW_DEADLINE}`, reschedule],
  [russian`(?:срок|дедлайн) (?:у )?${TASK} ${LAST_TITLE}${END}`, reschedule],
  [russian`^${NOT_YET}${TASK} ${LAST_TITLE},?(?: [–—-])? ${DONE}${END}`, close],
  [
    russian`(?:закрой|заверши|выполни|отметь выполненн[а-яё]{0,3}|^${NOT_YET}(?:я |мы )?${DONE}) ${TASK} ${LAST_TITLE}${END}`,
    close,
  ],
  [russian`(?:поставь|измени|сделай) (?:${TASK} )?${TITLE} ${LEVEL} приоритет${END}`, reprioritize],
  [russian`(?:отложи|приостанови)(?:те)? ${TASK} ${LAST_TITLE}${END}`, postpone],
  [
    russian`(?:назначь|поручи) ${TASK} ${LAST_TITLE} (?:на|сотруднику|мастеру) (?!${DEADLINE_PHRASE}[.!]?$)${NAME}[.!]?$`,
    assign,
  ],
  [ASSIGN_BY_CAPITALS, assign],
  [russian`добавь ${NAME} исполнител[а-яё]{0,3} в ${TASK} ${LAST_TITLE}`, changeAssignees('add')],
  [russian`убери ${NAME} из исполнител[а-яё]{0,3} ${TASK} ${LAST_TITLE}`, changeAssignees('remove')],
];

/** A change of a task that no wording could read must not become a new task. */
export const editTask: ParserStep = ({ text, unnamed: { addressed } }, context) =>
  parseTaskEditByTitle(text, context.workspaceId, context) ??
  (isTaskEditRequest(addressed) && !isTaskCreationRequest(addressed) ? STOP : PASS);

/** An edit of a task that the text names by its title; null when it is none, or can't be read. */
export function parseTaskEditByTitle(
  text: string,
  workspaceId: string,
  known: TaskEditOptions = {},
): IntentResult | null {
  const { tasks } = known;
  const request = namingTask(withColons(stripPersonaAddress(text)).trim(), known);
  if (!isTaskEditRequest(request) || says(request, TASK_STOCK)) return null;

  for (const [wording, read] of EDITS) {
    const match = request.match(wording);
    if (!match) continue;
    const said = named(match, 'title').replace(/[,.!\s]+(?:пожалуйста[.!\s]*)?$/i, '');
    // A task is about each of its words alike: «Веста: масло» and «Позвонить по Весте» are both meant by «веста».
    const found = tasks ? stillOpen(matchByName(tasks, said, (task) => task.title)) : [];
    if (tasks && found.length === 0 && isTaskCreationRequest(request)) return null;
    const task = found.length > 1 ? whichTask(found, known) : found[0];

    const title = task?.title ?? said;
    const outcome = read(match, title, request, { ...known, due: task?.due_date });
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

/** «закрой задачу», «срок задачи сегодня в 5», «перенеси задачу на завтра» */
const UNNAMED = russian`^(?:(?<order>(?:закрой|заверши|выполни|отложи|приостанови)(?:те)? задачу)|(?<timed>.{0,30}\<(?:срок|дедлайн) (?:у )?задачи|${PUT_OFF} задачу):? ${FROM_OLD}(?<when>${SHIFT_PHRASE}|${DEADLINE_PHRASE}))${END}`;

/** «закрой купить бензин», «купить бензин — готово»: the whole title of a task says as much as the word "задачу". */
function namingTask(request: string, { tasks = [], answers }: TaskEditOptions): string {
  const { timed, order = timed, when = '' } = withSpokenHours(datesInDigits(request)).match(UNNAMED)?.groups ?? {};
  if (order && tasks.length > 0) {
    return `${order} «${whichTask(stillOpen(tasks), { answers }).title}» ${when}`.trim();
  }
  const { places, items, rest: unnamed } = namedInFull(request.slice(0, TITLE_WITHIN), tasks.map(namedTask));
  // «Задачи разобрать готово» names no task by that word.
  if (says(unnamed, TASK_WORD) || !says(request, TASK_EDIT)) return request;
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

function whichTask(found: readonly KnownTask[], before: SaidBefore): KnownTask {
  return chooseOne('Какая задача', found, ({ title }) => [`«${title}»`], before);
}
