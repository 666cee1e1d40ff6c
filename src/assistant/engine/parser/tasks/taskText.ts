import { capitalize, singleSpaced } from '../../../../core/text/normalizeText.ts';
import { replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { readListedMaterials } from './listedMaterials.ts';
import { withoutDeadline } from './withoutDeadline.ts';

/** What follows asks the assistant for an answer and is no part of the task. «и скажи, что …» is a message to somebody. */
const SIDE_QUESTION = russian`(?:[.!] ?)?\<и скажи\>(?!,? (?:что|чтобы|ему|ей|им|об?)\>)|[.!?] ?(?:а |и )?сколько\>`;
const LEVEL = '(?:критич|высок|средн|обычн|нормальн|низк)[а-яё]{1,7}';
/** «высокий приоритет», «с высоким приоритетом», «приоритет: высокий». The words around it are the title's. */
const PRIORITY = russian`(?:, ?|^| )(?:с |со )?(?:${LEVEL} приоритет[а-яё]{0,3}|приоритет[а-яё]{0,3} ?[:=–—-]? ?${LEVEL})\>`;
const EDGES = /^[\s:.,–—-]+|[\s:.,–—-]+$/g;
const LEADING_MARKS = /^[\s:.–—-]+/;

/** An order without what a task keeps beside its title (deadline, priority, materials), and without questions to the assistant. */
export function stripTaskTail(text: string): string {
  const order = readListedMaterials(text).task;
  const question = order.match(SIDE_QUESTION);
  const task = replaceAllMatches(question ? order.slice(0, question.index) : order, PRIORITY);
  return withoutDeadline(task.replace(LEADING_MARKS, '')).replace(LEADING_MARKS, '').trim();
}

const REMINDER = russian`^(?:мне |нам )?(?:надо|нужно|необходимо|не забудь|не забыть|напом(?:ни|инай)(?:те)?(?: мне| нам)?)(?: будет)?[:.\s]`;
const ONESELF = russian`^(?:мне|себе)[,:\s–—-]{1,9}`;

/** The title that an order gives its task, possibly none: «надо купить воду на завтра» → «Купить воду» */
export function cleanTaskTitle(order: string, assignee?: string | null): string {
  const task = stripTaskTail(order).replace(REMINDER, '');
  const title = withoutAssignee(task, assignee).replace(ONESELF, '');
  return capitalize(singleSpaced(title.replace(EDGES, '')));
}

const ROLE_BEHIND = russian`,? (?:исполнител|ответственн)[а-яё]{1,4} ?[:=-]? ?(?<name>[а-яё ]{2,60})$`;

const BEFORE_NAME = russian`^(?:на|для|сотруднику|мастеру|человеку) `;
const BREAK_BEHIND_NAME = /^(?:[,:\s–—-]{1,9}(?:и\s{1,9})?|$)/;

function withoutAssignee(text: string, assignee?: string | null): string {
  if (!assignee) return text;
  const role = text.match(ROLE_BEHIND);
  if (role?.groups?.name.toLowerCase() === assignee.toLowerCase()) return text.slice(0, role.index);
  const order = text.replace(BEFORE_NAME, '');
  const task = assignee
    .toLowerCase()
    .split(', ')
    .reduce((rest, name) => {
      const behind = rest.slice(name.length);
      const isNamed = rest.toLowerCase().startsWith(name) && BREAK_BEHIND_NAME.test(behind);
      return isNamed ? behind.replace(BREAK_BEHIND_NAME, '') : rest;
    }, order);
  return task === order ? text : task;
}

const PRIORITY_WORDS = [
  ['critical', russian`критич`],
  // «Срочная доставка» is what the task is about.
  ['high', russian`высок|\<(?:срочн|важн)[а-яё]{2} (?:задач|дел[оа]\>)|\<срочно[.!]?$`],
  ['low', russian`низк`],
] as const;

/** The priority that a request names anywhere. */
export function priorityFromText(text: string): 'critical' | 'high' | 'low' | 'normal' {
  return PRIORITY_WORDS.find(([, word]) => says(text, word))?.[0] ?? 'normal';
}
