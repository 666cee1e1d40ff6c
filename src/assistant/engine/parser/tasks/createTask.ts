import { readTaskResourceLines, writeTaskResourceLines } from '../../../../core/tasks/description/resourceLines.ts';
import { extractTaskContext } from '../../../../core/tasks/description/taskContext.ts';
import { normalizeText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { isTaskCreationRequest, splitTaskRequest } from '../../../../reports/requests/taskRequest.ts';
import { isSmallTalk } from '../../requests/smallTalk.ts';
import { act, type IntentContext, type IntentResult, PASS, type ParserStep } from '../intentTypes.ts';
import { todayDate, tomorrowDate } from '../localTime.ts';
import { stripPersonaAddress } from '../personaAddress.ts';
import { DEADLINE_PHRASE, parseRussianDateTime } from '../russianDate.ts';
import { extractAssigneeName, nameAfterTaskVerb } from './personName.ts';
import { isTaskEditRequest } from './taskEdits.ts';
import { cleanTaskTitle, priorityFromText, taskTitleFromText, UNTITLED_TASK } from './taskText.ts';

const GIVEN_TITLE = russian`^(?:с (?:точным )?названием|под названием) ?[«"](?<title>[^»"]{1,240})[»"]`;

/** «создай задачу: купить цемент на завтра» */
export const createOrderedTask: ParserStep = ({ text, addressed, hadOpenQuestion }, context) => {
  const request = hadOpenQuestion ? null : splitTaskRequest(addressed);
  if (!request) return PASS;
  const { task: order, before } = request;
  const assignee = extractAssigneeName(text, context.people);
  const title = order.match(GIVEN_TITLE)?.groups?.title.trim() || cleanTaskTitle(order, assignee) || UNTITLED_TASK;
  return taskDraft(text, title, assignee, context, before.split(/\s+/).length >= STORY_WORDS ? before : '');
};

/** «сломалась болгарка на Лесной, создай задачу починить»: shorter openings only address somebody. */
const STORY_WORDS = 3;

/** «купи бумагу для принтера», «надо позвонить поставщику» */
export const createDescribedTask: ParserStep = ({ text }, context) => {
  if (!isTaskLikeText(text)) return PASS;
  const assignee = extractAssigneeName(text, context.people) ?? nameAfterTaskVerb(text, context.people);
  const title = cleanTaskTitle(taskTitleFromText(text), assignee) || UNTITLED_TASK;
  return taskDraft(text, title, assignee, context);
};

function taskDraft(
  text: string,
  title: string,
  assignee: string | null | undefined,
  context: IntentContext,
  story = '',
): IntentResult {
  const lines = readTaskResourceLines(title, '');
  const [first] = lines;
  const { object, client } = extractTaskContext(text);
  return act('Записала.', text, context, [
    'CREATE_TASK_DRAFT',
    {
      title,
      description: first ? writeTaskResourceLines(story, lines) : story,
      priority: priorityFromText(text),
      due_date: parseRussianDateTime(text, context) ?? plainDay(text, context),
      assignee_name: assignee ?? null,
      ...(object && { object_context: object }),
      ...(client && { client_context: client }),
      asset_name: first?.assetName ?? null,
      quantity: first?.qty ?? null,
      event_type: first?.op ?? null,
    },
  ]);
}

/** The day alone, when the text names an hour that no clock shows. */
function plainDay(text: string, context: IntentContext): string | null {
  const request = normalizeText(text);
  if (request.includes('завтра')) return tomorrowDate(context);
  return request.includes('сегодня') ? todayDate(context) : null;
}

const QUESTION_WORD = /^(?:что|кто|где|когда|почему|зачем|как|сколько)(?![а-я])/;
const SHORT_QUESTION_LENGTH = 48;
const TASK_WORDINGS = [
  russian`^(?:напомни|поручи)(?:те)? \S|^задача ?[:–—-] ?\S|^пусть \S`,
  russian`^запиши(?:те)? .{2,60} к(?:о)? [а-яё]{4}`,
  russian`^(?:[а-яё]{3,30} )?[а-яё]{2,29}(?:[^аеоуыю]ю|у|е|ой) задачу ?[:–—-]? ?\S`,
  russian`\<(?:надо|нужно|необходимо|не забудь|не забыть) \S`,
  russian`(?:выстав[ьи]|поставь|назначь|поручи|создай|заведи|сделай|оформи|запиши) (?:мне )?(?:задачу|задание|таску|поручение)`,
  russian`^(?:купи|купить|закажи|заказать|позвони|позвонить|проверь|проверить|забери|забрать|оплати|оплатить|подготовь|подготовить|согласуй|согласовать|принеси|принести|встреть|встретить)(?:\s|$)`,
  russian`^сделай(?! (?:фото|фотк|картин|пдф|pdf|таблиц|выписк|сводк|раздел))(?:\s|$)`,
  russian`(?:завтра|сегодня|\<к \S{1,40}).{0,48}(?:купи|позвон|проверь|сделай|закажи|забери|оплати)`,
];

/** «купить подарок сделано» ends a task, and begins none. */
const SETTLED = russian`\<(?:готово|сделано|выполнено|перенес[а-яё]{0,3}|отмен[а-яё]{1,6})\>`;
const TO_DO = '(?!показать|найти|узнать)[а-яё]{2,20}(?:[аеиоуыя]ть|сти|зти|чь)(?:ся)?\\>';
const EVENT = '(?:[а-яё]{4,20}(?:ое|ая|ий|ый) )?(?:собрани|совещани|встреч|планерк|созвон|прием )';
const PLAN = russian`^(?:${DEADLINE_PHRASE} )?(?:${TO_DO}|${EVENT}|(?:у [а-яё]{2,20} )?день рождения)`;

/** Something with a day or an hour: «сдать НДС до 25 апреля», «в пятницу в 10 родительское собрание». */
const isPlan = (text: string): boolean =>
  text.length <= PLAN_MAX_LENGTH && says(numeralsToDigits(text), PLAN) && parseRussianDateTime(text) !== null;
const PLAN_MAX_LENGTH = 200;

/** Whether a text reads as something to do, though it asks for no task. */
export function isTaskLikeText(text: unknown): boolean {
  const request = stripPersonaAddress(String(text ?? ''));
  if (!request || isSmallTalk(request)) return false;
  if (isTaskCreationRequest(request) && !isTaskEditRequest(request)) return true;
  if (QUESTION_WORD.test(normalizeText(request))) return false;
  if (request.endsWith('?') && request.length < SHORT_QUESTION_LENGTH) return false;
  if (says(request, SETTLED)) return false;
  return TASK_WORDINGS.some((wording) => says(request, wording)) || isPlan(request);
}
