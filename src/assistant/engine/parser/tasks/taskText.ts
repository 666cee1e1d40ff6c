import { capitalize } from '../../../../core/text/normalizeText.ts';
import { replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { stripPersonaAddress } from '../personaAddress.ts';
import { DAY_PHRASE, MONTHS } from '../russianDay.ts';
import { TIME_PHRASE } from '../russianTime.ts';

export const UNTITLED_TASK = 'Новая задача';

/** What follows asks the assistant for an answer and is no part of the task. «и скажи, что …» is a message to somebody. */
const SIDE_QUESTION = russian`(?:[.!] ?)?\<и скажи\>(?!,? (?:что|чтобы|ему|ей|им|об?)\>)|[.!?] ?(?:а |и )?сколько\>`;
const LEVEL = '(?:критич|высок|средн|обычн|нормальн|низк)[а-яё]{1,7}';
/** «высокий приоритет», «с высоким приоритетом», «приоритет: высокий». The words around it are the title's. */
const PRIORITY = russian`(?:, ?|^| )(?:с |со )?(?:${LEVEL} приоритет[а-яё]{0,3}|приоритет[а-яё]{0,3} ?[:=–—-]? ?${LEVEL})\>`;
/** The hour of «на завтра в 10» goes with its day; in «на завтра в 10 домов» it is none. */
const HOUR_BEHIND = String.raw`(?: (?:(?:в |к |до )?\d{1,2}:\d{2}\>|${TIME_PHRASE}(?= ?(?:[,.:;!]|$))))?`;
const TAILS = [PRIORITY, russian`(?:, ?| )?\<на (?:завтра|сегодня)\>${HOUR_BEHIND}`];
const EDGES = /^[\s:.,–—-]+|[\s:.,–—-]+$/g;
const LEADING_MARKS = /^[\s:.–—-]+/;

/** The request without its priority, its plain day and questions to the assistant. */
export function stripTaskTail(text: string): string {
  const question = text.match(SIDE_QUESTION);
  const order = question ? text.slice(0, question.index) : text;
  return TAILS.reduce((rest, tail) => replaceAllMatches(rest, tail), order)
    .replace(LEADING_MARKS, '')
    .trim();
}

const REMINDER = russian`^(?:надо|нужно|необходимо|не забудь|не забыть|напомни(?:те)?(?: мне| нам)?)(?: будет)?\s`;

/** The title of a task that is only described: «надо купить воду» → «купить воду» */
export function taskTitleFromText(text: string): string {
  const title = stripTaskTail(stripPersonaAddress(text)).replace(REMINDER, '').replace(LEADING_MARKS, '');
  return title.trim() || UNTITLED_TASK;
}

const RECIPIENT = russian`^(?:для|сотруднику) [а-яё]{2,30}[,:\s–—-]{1,9}`;
const DEADLINES = [
  russian`[,:\s]{1,9}(?:срок(?: (?:до|в))?|через|на|до) \d{1,4} ?(?:дня\>|дне[а-яё]{0,3}|д\>)${HOUR_BEHIND}`,
  russian`[,:\s]{1,9}(?:на завтра|до завтра|на сегодня|до вечера)\>${HOUR_BEHIND}`,
  russian`[,:\s]{1,9}до \d{1,2} ${MONTHS}\>${HOUR_BEHIND}`,
];

/** The title without its assignee and its deadline. Words after the deadline stay: they belong to the task. */
export function cleanTaskTitle(text: string, assignee?: string | null): string {
  const tail = stripTaskTail(stripPersonaAddress(text));
  const title = DEADLINES.reduce(
    (rest, deadline) => replaceAllMatches(rest, deadline),
    withoutAssignee(tail, assignee).replace(RECIPIENT, ''),
  );
  return capitalize(title.replace(EDGES, ''));
}

const ROLE_BEHIND = russian`,? (?:исполнител|ответственн)[а-яё]{1,4} ?[:=-]? ?(?<name>[а-яё ]{2,60})$`;

const ROLE_BEFORE = russian`^(?:для|сотруднику|мастеру|человеку) `;
const DAY_BEFORE = russian`^(?:${DAY_PHRASE}),? `;
const BREAK_BEHIND_NAME = /^[,:\s–—-]{1,9}(?:и\s{1,9})?/;

function withoutAssignee(text: string, assignee?: string | null): string {
  if (!assignee) return text;
  const role = text.match(ROLE_BEHIND);
  if (role?.groups?.name.toLowerCase() === assignee.toLowerCase()) return text.slice(0, role.index);
  const names = assignee.toLowerCase().split(', ');
  const behindDay = text.replace(DAY_BEFORE, '').replace(ROLE_BEFORE, '');
  const start = behindDay.toLowerCase().startsWith(names[0]) ? behindDay : text.replace(ROLE_BEFORE, '');
  return names.reduce((rest, name) => {
    const behind = rest.slice(name.length);
    const isNamed = rest.toLowerCase().startsWith(name) && BREAK_BEHIND_NAME.test(behind);
    return isNamed ? behind.replace(BREAK_BEHIND_NAME, '') : rest;
  }, start);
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
