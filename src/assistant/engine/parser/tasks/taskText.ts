import { capitalize, singleSpaced } from '../../../../core/text/normalizeText.ts';
import { replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { stripPersonaAddress } from '../personaAddress.ts';
import { withoutDeadline } from './withoutDeadline.ts';

export const UNTITLED_TASK = 'Новая задача';

/** What follows asks the assistant for an answer and is no part of the task. «и скажи, что …» is a message to somebody. */
const SIDE_QUESTION = russian`(?:[.!] ?)?\<и скажи\>(?!,? (?:что|чтобы|ему|ей|им|об?)\>)|[.!?] ?(?:а |и )?сколько\>`;
const LEVEL = '(?:критич|высок|средн|обычн|нормальн|низк)[а-яё]{1,7}';
/** «высокий приоритет», «с высоким приоритетом», «приоритет: высокий». The words around it are the title's. */
const PRIORITY = russian`(?:, ?|^| )(?:с |со )?(?:${LEVEL} приоритет[а-яё]{0,3}|приоритет[а-яё]{0,3} ?[:=–—-]? ?${LEVEL})\>`;
const EDGES = /^[\s:.,–—-]+|[\s:.,–—-]+$/g;
const LEADING_MARKS = /^[\s:.–—-]+/;

/** The request without its priority and questions to the assistant. */
export function withoutAsides(text: string): string {
  const question = text.match(SIDE_QUESTION);
  const order = question ? text.slice(0, question.index) : text;
  return replaceAllMatches(order, PRIORITY).replace(LEADING_MARKS, '').trim();
}

/** The same without its deadline. */
export const stripTaskTail = (text: string): string =>
  withoutDeadline(withoutAsides(text)).replace(LEADING_MARKS, '').trim();

const REMINDER = russian`^(?:надо|нужно|необходимо|не забудь|не забыть|напомни(?:те)?(?: мне| нам)?)(?: будет)?\s`;

/** The title of a task that is only described: «надо купить воду» → «купить воду» */
export function taskTitleFromText(text: string): string {
  const title = stripTaskTail(stripPersonaAddress(text)).replace(REMINDER, '').replace(LEADING_MARKS, '');
  return title.trim() || UNTITLED_TASK;
}

const RECIPIENT = russian`^(?:(?:для|сотруднику) [а-яё]{2,30}|мне|себе)[,:\s–—-]{1,9}`;

/** The title without its assignee and its deadline. */
export const cleanTaskTitle = (text: string, assignee?: string | null): string =>
  titleFor(stripTaskTail(stripPersonaAddress(text)), assignee);

/** What is left of a request, without the one who is to do it. */
export function titleFor(task: string, assignee?: string | null): string {
  const title = withoutAssignee(task, assignee).replace(RECIPIENT, '');
  return capitalize(singleSpaced(title.replace(EDGES, '')));
}

const ROLE_BEHIND = russian`,? (?:исполнител|ответственн)[а-яё]{1,4} ?[:=-]? ?(?<name>[а-яё ]{2,60})$`;

const ROLE_BEFORE = russian`^(?:для|сотруднику|мастеру|человеку) `;
const BREAK_BEHIND_NAME = /^[,:\s–—-]{1,9}(?:и\s{1,9})?/;

function withoutAssignee(text: string, assignee?: string | null): string {
  if (!assignee) return text;
  const role = text.match(ROLE_BEHIND);
  if (role?.groups?.name.toLowerCase() === assignee.toLowerCase()) return text.slice(0, role.index);
  const names = assignee.toLowerCase().split(', ');
  const isOnMember = text.toLowerCase().startsWith(`на ${names[0]}`);
  return names.reduce(
    (rest, name) => {
      const behind = rest.slice(name.length);
      const isNamed = rest.toLowerCase().startsWith(name) && BREAK_BEHIND_NAME.test(behind);
      return isNamed ? behind.replace(BREAK_BEHIND_NAME, '') : rest;
    },
    isOnMember ? text.slice(3) : text.replace(ROLE_BEFORE, ''),
  );
}

const PRIORITY_WORDS = [
  ['critical', russian`критич`],
  ['high', russian`высок`],
  ['low', russian`низк`],
] as const;

/** The priority that a request names anywhere. */
export function priorityFromText(text: string): 'critical' | 'high' | 'low' | 'normal' {
  return PRIORITY_WORDS.find(([, word]) => says(text, word))?.[0] ?? 'normal';
}
