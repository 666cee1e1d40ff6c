import { firstMatch, russian, says, textAfter } from '../../core/text/russianPattern.ts';

const FILLERS = '(?:(?:мне|пожалуйста|новую|в личном пространстве|в текущем пространстве) ){0,5}';

const CREATE = '(?:создай|добавь|заведи|поставь|выставь|выстави|поручи|напомни|сделай|оформи|запиши|зафиксируй)';

/** Words that may stand before "задачу". «по задаче», «срок задачи», «список задач» speak of tasks that exist. */
const WORD = String.raw`(?!(?:список|копию|исполнителем|чтобы|все|эту|мои|наши|срок|дедлайн|приоритет|описание|примечание|комментарий|название|статус)\>|(?:из|по|про|для|на|без) задач)[а-яё]{2,30}`;
/** «Рустаму, Софье Ким и Глебу». Another order behind "и" begins anew. */
const WORDS = String.raw`(?:(?:${WORD} ){0,3}|${WORD}(?: ${WORD})?(?:(?:,| и) (?!${CREATE}\>)${WORD}(?: ${WORD})?){1,6} )`;

/** «создай Семёну задачу: …». With "дай" only one task can be meant: «дай задачи» asks to see them. */
const TASK_REQUEST = [
  russian`${CREATE} ${FILLERS}${WORDS}задач(?:к?[уи]|[еа])?\>(?:,? пожалуйста\>)? ?[:,.–—-]? ?`,
  // «Задача Петру и Анне: …», «новая задача купить …»
  russian`^(?:нов(?:ая|ую) задач[ау]\>:?|задач[ау](?:(?:,| и)? ${WORD}){0,4}:) ?`,
  russian`\<дай ${FILLERS}${WORDS}задачк?у\> ?[:.–—-]? ?`,
];

/** «сделай задачу покрасить забор срочной» changes a task that exists. */
const TASK_STATE = russian`\<(?:сделай|поставь|оформи|запиши) (?:эту )?задачу (?:.{1,240} )?(?:срочной|важной|готовой|выполненной|как выполненную|на паузу|в работу)[.!]?$`;
export const setsTaskState = (text: unknown): boolean => says(text, TASK_STATE);

/** What the task is to be, possibly nothing, and what was said before it; null when the text asks for no new task. */
export function splitTaskRequest(text: unknown): { before: string; task: string } | null {
  const request = String(text ?? '');
  if (setsTaskState(request)) return null;
  const match = firstMatch(request, TASK_REQUEST);
  return match ? { before: request.slice(0, match.index).trim(), task: textAfter(match) } : null;
}

export const extractTaskRequestText = (text: unknown): string | null => splitTaskRequest(text)?.task ?? null;

export const isTaskCreationRequest = (text: unknown): boolean => extractTaskRequestText(text) !== null;
