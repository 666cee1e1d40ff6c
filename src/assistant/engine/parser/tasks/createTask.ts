import { itemStems, nameStems } from '../../../../core/text/matchNames.ts';
import { capitalize, insideSentence } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { isTaskCreationRequest, splitTaskRequest } from '../../../../reports/requests/taskRequest.ts';
import { DEADLINE_PHRASE } from '../../dates/russianDate.ts';
import { wantsAnswer } from '../../requests/questions.ts';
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
import { askOneByOne, isOrder } from '../severalOrders.ts';
import { extractAssigneeName, nameAfterTaskVerb, taskGivenTo } from './personName.ts';
import { REPEATED } from './repetition.ts';
import { taskDraft } from './taskDraft.ts';
import { namedTask, parseTaskEditByTitle } from './taskEdits.ts';
import { taskMaterials } from './taskMaterials.ts';
import { cleanTaskTitle } from './taskText.ts';
import { withoutDeadline } from './withoutDeadline.ts';

/** «купить гвозди поставь задачу, и 2 бокала ушло»: the task was told before. */
const GOES_ON = russian`^ ?,? ?(?:и|а) `;
/** «купить ленту, поставь задачу Вере», but not «и ещё поставь задачу» */
const tellsTask = (before: string): boolean => /\s/.test(before) && /[а-яё]{4}/i.test(before);
const QUOTED_TITLE = russian`^(?<isNamed>(?:с (?:точным )?|под )названием)? ?[«"](?<title>[^»"]{1,240})[»"](?<behind>.{0,240})$`;

/** «Купить ленту» на Семёна на завтра: the quotes hold the title, unless more of it follows them. */
function quotedTitle(order: string, assignee: string | null): string | undefined {
  const { isNamed, title, behind = '' } = order.match(QUOTED_TITLE)?.groups ?? {};
  return isNamed || says(cleanTaskTitle(behind.replace(assignee ?? '', ' ')), /^(?:на|для)?$/i) ? title : undefined;
}

/** «Задача Семёну подготовить…» */
const TASK_WORD = russian`^задач[ау] `;
const PREPARES_COUNTED = russian`^(?:(?:мне|нам|надо|нужно|для [а-яё]{3,20}|${DEADLINE_PHRASE}) ){0,3}подготов(?:ить|ь)\>.{0,400}\d`;

/** «Задача по складу: пересчитать болты», «создай для кухни задачу вымыть пол»: what it is about stays in the title. */
const ABOUT = russian`\<(?:всем|(?:по|на|для|про|об?) [а-яё]{3,20}(?: [а-яё]{3,20}){0,2}?)(?= задач|:)`;

/** «Задача срочная: позвонить», «задачу запиши: позвонить» */
const NO_SUBJECT = russian`^(?:(?:вот )?такая|еще(?: одна)?|пожалуйста|(?:очень )?(?:срочн|важн|нов|следующ)[а-яё]{1,2}|(?:созда|добав|завед|постав|сдела|оформ|запиш)(?:и|й|ь)(?:те)?)$`;

function withSubject(title: string, head: string, assignee: string | null): string {
  // «Задача кухня: вымыть пол», «задача вымыть пол: завтра»
  const beforeColon = says(head, TASK_WORD) ? cleanTaskTitle(head.replace(TASK_WORD, ''), assignee) : '';
  const about = withoutDeadline(head).match(ABOUT)?.[0].trim() ?? beforeColon;
  if (!title) return beforeColon;
  if (says(about, NO_SUBJECT)) return title;
  return about && !(assignee && about.includes(assignee)) ? capitalize(`${about}: ${insideSentence(title)}`) : title;
}

/** «создай задачу: купить цемент на завтра», «Семёну завтра задачу помыть пол», «подготовить 5 ламп на выдачу» */
export const createOrderedTask: ParserStep = ({ text, addressed, order, unnamed }, context) => {
  const request = splitTaskRequest(unnamed.addressed);
  const before = addressed.slice(0, request?.before.length ?? 0);
  const task = request ? addressed.slice(addressed.length - request.task.length) : order.replace(TASK_WORD, '');
  const given = taskGivenTo(task, context.people);
  const isAsked = request !== null || given !== null;
  if (!isAsked && !says(task, PREPARES_COUNTED)) return PASS;
  if (isOrder(before) || isTaskCreationRequest(task) || says(task, GOES_ON)) return askOneByOne(text, context);
  const { assignee, task: rest } = given ?? { assignee: extractAssigneeName(addressed, context.people), task };
  const head = addressed.slice(before.length, addressed.length - task.length);
  const title =
    quotedTitle(rest, assignee)?.trim() || withSubject(cleanTaskTitle(rest, assignee), request ? head : '', assignee);
  const story = tellsTask(before) ? before.replace(/,$/, '') : '';
  const draft = title ? { title, story } : { title: cleanTaskTitle(story) };
  const lines = taskMaterials(text, draft.title, context);
  return isAsked || lines.length > 0 ? taskDraft(text, { ...draft, assignee, lines }, context) : PASS;
};

/** «купи бумагу для принтера», «надо позвонить поставщику» */
export const createDescribedTask: ParserStep = ({ text, addressed }, context) => {
  if (!isTaskLikeText(addressed)) return PASS;
  const assignee = extractAssigneeName(addressed, context.people) ?? nameAfterTaskVerb(addressed, context.people);
  const title = cleanTaskTitle(addressed, assignee);
  const stems = nameStems(title);
  const twin = context.tasks?.find((task) => task.status !== 'done' && itemStems(namedTask(task)) === stems);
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

const TASK_WORDINGS = [
  // «Каждый день в 8 открывать цех»
  russian`^${REPEATED}.{1,80}\<[а-яё]{2,20}(?:ть|ти|чь)(?:ся)?\>`,
  russian`\<(?:надо|нужно|необходимо|не забудь|не забыть) (?!же\>|было\>|что-)\S`,
  russian`(?:выстав[ьи]|поставь|назначь|поручи|создай|заведи|сделай|оформи|запиши) (?:мне )?(?:задачу|задание|таску|поручение)`,
  russian`^(?:купи|купить|закажи|заказать|позвони|позвонить|проверь|проверить|забери|забрать|оплати|оплатить|подготовь|подготовить|согласуй|согласовать|принеси|принести|встреть|встретить)(?:\s|$)`,
  russian`^сделай(?! (?:фото|фотк|картин|пдф|pdf|таблиц|выписк|сводк|раздел|(?:новую )?полку \S))(?:\s|$)`,
  russian`(?:завтра|сегодня|\<к (?!задач)\S{1,40}).{0,48}\<(?:купи|позвони|проверь|сделай|закажи|забери|оплати)(?:те|ть)?\>`,
];

/** «Напомни, сколько осталось краски» asks. */
const REMINDER = russian`^напом(?:ни|инай)(?:те)?[,:]? \S`;

const NO_NEED = russian`\<(?:что|как|так и) (?:надо|нужно)\>|\<(?:забыл|успел)[аи]?$`;

/** Whether a text reads as something to do, though it asks for no task. */
const isTaskLikeText = (request: string): boolean =>
  !says(request, NO_NEED) &&
  (TASK_WORDINGS.some((wording) => says(request, wording)) || (says(request, REMINDER) && !wantsAnswer(request)));
