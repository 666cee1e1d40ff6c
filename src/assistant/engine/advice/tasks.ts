import { normalizeText } from '../../../core/text/normalizeText.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { WEEKDAY } from '../../../core/time/weekdayNames.ts';
import type { Told } from './told.ts';

const HAPPENED = russian`[а-яё]{2}(?:л[аио]?(?:с[ья])?|н[аоы]|[ае]н|ов[аоы]?)\>`;
/** «Продли страховку до 1 февраля» */
const UNTIL = russian`\<(?:до|к) (?:\d|завтра|${WEEKDAY})`;
const TASK = russian`задач`;
const ENTRUSTED = russian`^(?:поручи|скажи|передай)(?:те)? (?<who>[а-яё]{2,20}(?: [а-яё]{2,20})?) (?<task>[а-яё]{2,20}(?:ть|ти)\> .{1,400})$`;
const CALLED_TASK = russian`^(?:новая )?задача:? `;
export const ANY_TASK = 'создай задачу: ответить на письма завтра';

/** Whatever was said can be written down; what speaks of tasks is no title of one. */
export function noteOf({ note }: Told): string {
  const { who, task } = note.match(ENTRUSTED)?.groups ?? {};
  if (who) return `поставь ${who} задачу ${task}`;
  const title = note.replace(CALLED_TASK, '');
  return says(title, TASK) ? ANY_TASK : `создай задачу: ${title}`;
}

export function taskOrders(told: Told): string[] {
  const { text, task, openTasks } = told;
  const [open] = task ? [task] : openTasks;
  const close = open ? [`закрой задачу ${open.name}`] : [];
  // «Масло поменяй» has a word that sounds like a verb.
  const besides = text.split(' ').filter((word) => !normalizeText(open?.name).split(' ').includes(normalizeText(word)));
  const isDone = told.isTaskNamed && says(besides.join(' '), HAPPENED) && !says(text, UNTIL);
  return isDone ? [...close, noteOf(told)] : [noteOf(told), ...close];
}
