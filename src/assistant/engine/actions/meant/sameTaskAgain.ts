import { trimText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { isTaskCreationRequest } from '../../../../reports/requests/taskRequest.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { DAY_PHRASE } from '../../parser/russianDay.ts';
import { type Doubt, guessed, type Outcome } from './doubt.ts';
import { listenTo, saysAll } from './heard.ts';
import type { KnownRecords, KnownTask } from './knownRecords.ts';
import { INFINITIVE, isSameObject, isSameWork, lettersOf, tellsItsEnd, wordsOf } from './sameWork.ts';

/** «Взносы собрали» as a new task, while «Собрать взносы» is open: only the user can say whether it is another. */
export function sameTaskAgain(
  action: ProposedAction,
  { text, heard = text, tasks }: Pick<KnownRecords, 'text' | 'heard' | 'tasks'>,
): Outcome | null {
  const title = trimText(action.payload.title);
  // «Проверить IMEI у новых телефонов» for «новые проверю»: what nobody has said tells it from no other task.
  const said = title
    .split(' ')
    .filter((word) => listenTo(heard)(word).length > 0)
    .join(' ');
  const isSame = (task: KnownTask) =>
    lettersOf(title) === lettersOf(task.title) &&
    (isSameObject(title, task.title) ||
      // «Звонок Юле» and «Позвонить Юле насчёт окон»
      (wordsOf(title).length > 1 && !says(title, INFINITIVE) && isSameWork(wordsOf(title), wordsOf(task.title))) ||
      (saysAll(task.title, said) && wordsOf(said).length > 1) ||
      (saysAll(task.title, title) && (wordsOf(title).length > 1 || saysAll(title, task.title))));
  const same = tasks.find((task) => task.status !== 'done' && isSame(task));
  if (!same || isTaskCreationRequest(text)) return null;
  if (tellsItsEnd(text, same) || tellsItsEnd(text, { title })) {
    return [
      guessed({ ...action, type: 'UPDATE_TASK_DRAFT', payload: { id: same.id, status: 'done' } }, editInstead([same])),
    ];
  }
  const { title: _, ...fields } = action.payload;
  const isMoved = Boolean(fields.due_date);
  if (isMoved || (fields.assignee_name && (saysAll(title, same.title) || isSameObject(title, same.title)))) {
    const payload = { id: same.id, ...fields };
    return [guessed({ ...action, type: 'UPDATE_TASK_DRAFT', payload }, editInstead([same]))];
  }
  return { ask: `Задача «${same.title}» уже есть. Изменить её или поставить ещё одну?`, hint: editInstead([same]) };
}

/** «Степан не завтра поедет, а в среду» moves what he has to do. */
const OTHER_DAY = russian`\<не (?:${DAY_PHRASE}).{1,40} а `;

/** «В меню добавь пункт» or «Меню готово» as a new task, while the words name one that is open. */
export function aboutOpenTask(
  { payload }: ProposedAction,
  { text, tasks }: { text: string; tasks: readonly KnownTask[] },
): Doubt | null {
  const title = trimText(payload.title);
  // «Вадиму проверить бензопилу, как пилы заточит»
  const isOrdered = payload.assignee_name && says(title, INFINITIVE) && saysAll(text, title);
  if (isTaskCreationRequest(text) || isOrdered) return null;
  if (says(text, OTHER_DAY)) {
    return { ask: 'Какую задачу перенести?', hint: 'человек переносит то, что уже есть: UPDATE_TASK_DRAFT' };
  }
  const heard = listenTo(text);
  const isNews = !says(title, INFINITIVE) && saysAll(title, text);
  const meant = tasks.filter(
    (task) =>
      task.status !== 'done' &&
      lettersOf(title) === lettersOf(task.title) &&
      (isNews
        ? heard(task.title).length > 0
        : heard(task.title).length > 1 && (saysAll(text, task.title) || listenTo(title)(task.title).length === 0)),
  );
  if (meant.length === 0) return null;
  return { ask: `Изменить задачу «${meant[0].title}» или поставить новую?`, hint: editInstead(meant) };
}

export const editInstead = (tasks: readonly KnownTask[]): string =>
  `такая задача уже есть: ${tasks.map(({ id, title }) => `${id} «${title}»`).join(', ')}. Измени её: UPDATE_TASK_DRAFT с её номером в id`;
