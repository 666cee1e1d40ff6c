import { itemStems, nameStems } from '../../../../core/text/matchNames.ts';
import { normalizeText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { isTaskCreationRequest, splitTaskRequest } from '../../../../reports/requests/taskRequest.ts';
import { wantsAnswer } from '../../requests/questions.ts';
import { isSmallTalk } from '../../requests/smallTalk.ts';
import { agreement } from '../answers.ts';
import {
  answerOrAsk,
  type IntentContext,
  type IntentResult,
  isReply,
  type KnownTask,
  PASS,
  type ParserStep,
} from '../intentTypes.ts';
import { stripPersonaAddress } from '../personaAddress.ts';
import { askOneByOne, isOrder } from '../severalOrders.ts';
import { extractAssigneeName, nameAfterTaskVerb } from './personName.ts';
import { taskDraft } from './taskDraft.ts';
import { isTaskEditRequest, namedTask, parseTaskEditByTitle } from './taskEdits.ts';
import { cleanTaskTitle, taskTitleFromText, titleFor, UNTITLED_TASK } from './taskText.ts';

const GIVEN_TITLE = russian`^(?:с (?:точным )?названием|под названием) ?[«"](?<title>[^»"]{1,240})[»"]`;
const QUOTED_TITLE = russian`^[«"](?<title>[^»"]{1,240})[»"](?<behind>.{0,240})$`;

/** «Купить ленту» на Семёна на завтра: the quotes hold the title, unless more of it follows them. */
function quotedTitle(order: string, assignee: string | null): string | undefined {
  const { title, behind = '' } = order.match(QUOTED_TITLE)?.groups ?? {};
  const rest = cleanTaskTitle(behind.replace(assignee ?? '', ' '));
  return says(rest, /^(?:на|для)?$/i) ? title : undefined;
}

/** «создай задачу: купить цемент на завтра» */
export const createOrderedTask: ParserStep = ({ text, addressed }, context) => {
  const request = splitTaskRequest(addressed);
  if (!request) return PASS;
  const { task: order, before } = request;
  if (isOrder(before) || isTaskCreationRequest(order)) return askOneByOne(text, context);
  const assignee = extractAssigneeName(text, context.people);
  const given = order.match(GIVEN_TITLE)?.groups?.title ?? quotedTitle(order, assignee);
  const title = given?.trim() || cleanTaskTitle(order, assignee) || UNTITLED_TASK;
  const story = before.split(/\s+/).length >= STORY_WORDS ? before.replace(/,$/, '') : '';
  return taskDraft(text, { title, assignee, story }, context);
};

/** «сломалась болгарка на Лесной, создай задачу починить»: shorter openings only address somebody. */
const STORY_WORDS = 3;

/** «купи бумагу для принтера», «надо позвонить поставщику» */
export const createDescribedTask: ParserStep = ({ text, addressed }, context) => {
  if (!isTaskLikeText(text)) return PASS;
  const assignee = extractAssigneeName(text, context.people) ?? nameAfterTaskVerb(text, context.people);
  const title = titleFor(taskTitleFromText(addressed), assignee) || UNTITLED_TASK;
  const twin = context.tasks?.find((task) => task.status !== 'done' && itemStems(namedTask(task)) === nameStems(title));
  const wish = twin && askAboutTwin(twin, context);
  return isReply(wish) ? wish : taskDraft(text, { title, assignee }, context);
};

/** Whoever says no more than what an open task is called may mean that one: «закрой», «отложи», or «да» to another. */
function askAboutTwin(twin: KnownTask, context: IntentContext): true | IntentResult {
  const change = (words: string) =>
    parseTaskEditByTitle(`${words.replace(THIS_TASK, '')} задачу «${twin.title}»`, context.workspaceId, {
      ...context,
      tasks: [twin],
    });
  return answerOrAsk(
    `Задача «${twin.title}» уже есть. Создать ещё одну? Если она выполнена, скажите «закрой».`,
    (words, isExact) => agreement(words, isExact) ?? change(words),
    context,
  );
}

const THIS_TASK = russian`(?: ее| эту)?(?: задачу)?[.!]{0,3}$`;

const QUESTION_WORD = /^(?:что|кто|где|когда|почему|зачем|как|сколько)(?![а-я])/;
const SHORT_QUESTION_LENGTH = 48;
const TASK_WORDINGS = [
  russian`\<(?:надо|нужно|необходимо|не забудь|не забыть) (?!же\>|было\>|что-)\S`,
  russian`(?:выстав[ьи]|поставь|назначь|поручи|создай|заведи|сделай|оформи|запиши) (?:мне )?(?:задачу|задание|таску|поручение)`,
  russian`^(?:купи|купить|закажи|заказать|позвони|позвонить|проверь|проверить|забери|забрать|оплати|оплатить|подготовь|подготовить|согласуй|согласовать|принеси|принести|встреть|встретить)(?:\s|$)`,
  russian`^сделай(?! (?:фото|фотк|картин|пдф|pdf|таблиц|выписк|сводк|раздел))(?:\s|$)`,
  russian`(?:завтра|сегодня|\<к \S{1,40}).{0,48}\<(?:купи|позвони|проверь|сделай|закажи|забери|оплати)(?:те|ть)?\>`,
];

/** «Напомни, сколько осталось краски» asks. */
const REMINDER = russian`^напомни(?:те)?,? \S`;

const NO_NEED = russian`\<(?:что|как|так и) (?:надо|нужно)\>|\<(?:забыл|успел)[аи]?$`;

/** Whether a text reads as something to do, though it asks for no task. */
export function isTaskLikeText(text: unknown): boolean {
  const request = stripPersonaAddress(String(text ?? ''));
  if (!request || isSmallTalk(request)) return false;
  if (isTaskCreationRequest(request) && !isTaskEditRequest(request)) return true;
  if (QUESTION_WORD.test(normalizeText(request))) return false;
  if (request.endsWith('?') && request.length < SHORT_QUESTION_LENGTH) return false;
  if (says(request, NO_NEED)) return false;
  return TASK_WORDINGS.some((wording) => says(request, wording)) || (says(request, REMINDER) && !wantsAnswer(request));
}
