import { trimText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { isTaskCreationRequest } from '../../../../reports/requests/taskRequest.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { DAY_PHRASE } from '../../parser/russianDay.ts';
import { amountsIn } from './amountAsSaid.ts';
import { type Doubt, guessed, type Outcome } from './doubt.ts';
import { listenTo, saysAll } from './heard.ts';
import { INFINITIVE, isSameObject, isSameThing, isSameWork, lettersOf, tellsItsEnd, wordsOf } from './sameWork.ts';
import { saidDirections } from './spokenMovement.ts';

export interface KnownTask {
  id: string;
  title: string;
  status: string;
  priority?: string;
  due_date?: string | null;
  /** Those who do it now. */
  assignee_name?: string | null;
}

interface Order {
  verb: RegExp;
  /** What it does to the task; null when only the user can say. */
  change: ActionPayload | null;
  /** Things can be the object too: «перенести мебель» is work of its own. */
  movesThings?: true;
}

const ORDERS: readonly Order[] = [
  { verb: russian`^(?:отлож|приостанов)`, change: { status: 'blocked' } },
  { verb: russian`^(?:заверш|законч)`, change: { status: 'done' } },
  { verb: russian`^отмен`, change: null },
  { verb: russian`^(?:перенес|сдвин)`, change: null, movesThings: true },
];

/**
 * «Отложить заказ муки» as a new task, while «Заказать муку» is one: the order is about that one. Null when the new task
 * is one.
 */
export function orderAboutTask(
  action: ProposedAction,
  { text, tasks }: { text: string; tasks: readonly KnownTask[] },
): Outcome | null {
  const { title, due_date } = action.payload;
  const [first, ...rest] = trimText(title).split(/\s+/);
  const object = wordsOf(rest.join(' '));
  const order = ORDERS.find(({ verb }) => says(first, verb));
  if (!order || object.length === 0 || /\d/.test(trimText(title)) || isTaskCreationRequest(text)) return null;

  const open = tasks.filter(({ status }) => status !== 'done');
  const same = open.filter((task) => isSameWork(object, wordsOf(task.title)));
  const meant =
    same.length > 0 || order.movesThings ? same : open.filter((task) => isSameThing(object, wordsOf(task.title)));
  if (meant.length === 0) return null;
  if (meant.length > 1) {
    return { ask: `Какая задача: ${meant.map((task) => `«${task.title}»`).join(', ')}?`, hint: editInstead(meant) };
  }
  const change = due_date ? { due_date } : order.change;
  if (!change || same.length === 0) {
    return {
      ask: `Задача «${meant[0].title}» уже есть. Отложить её, перенести на другой день или удалить?`,
      hint: editInstead(meant),
    };
  }
  return [{ ...action, type: 'UPDATE_TASK_DRAFT', payload: { id: meant[0].id, ...change } }];
}

const editInstead = (tasks: readonly KnownTask[]): string =>
  `такая задача уже есть: ${tasks.map(({ id, title }) => `${id} «${title}»`).join(', ')}. Измени её: UPDATE_TASK_DRAFT с её номером в id`;

/** «Взносы собрали» as a new task, while «Собрать взносы» is open: only the user can say whether it is another. */
export function sameTaskAgain(
  action: ProposedAction,
  { text, tasks }: { text: string; tasks: readonly KnownTask[] },
): Outcome | null {
  const title = trimText(action.payload.title);
  const isSame = (task: KnownTask) =>
    lettersOf(title) === lettersOf(task.title) &&
    (isSameObject(title, task.title) ||
      (saysAll(task.title, title) && (wordsOf(title).length > 1 || saysAll(title, task.title))));
  const same = tasks.find((task) => task.status !== 'done' && isSame(task));
  if (!same || isTaskCreationRequest(text)) return null;
  if (tellsItsEnd(text, same)) {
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
  if (isTaskCreationRequest(text)) return null;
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

/** «Визитки отвезли» as a change or a movement of the goods, while «Отвезти визитки» is open. */
export function taskInsteadOf(
  action: ProposedAction,
  card: { name: string },
  { text, tasks }: { text: string; tasks: readonly KnownTask[] },
): Outcome | null {
  const heard = listenTo(text);
  const own = heard(card.name);
  const open = tasks.filter(
    ({ status, title }) => status !== 'done' && own.every((word) => heard(title).includes(word)),
  );
  const meant = open.filter(({ title }) => heard(title).length > own.length);
  // «Лотки сдали» says all of «Сдать лотки», its verb in the past.
  const isAllSaid = ({ title }: KnownTask) => saysAll(text, title.split(' ').slice(1).join(' ') || title);
  const [ended, ...others] = open.filter((task) => isAllSaid(task) && tellsItsEnd(text, task));
  if (ended && others.length === 0) {
    const payload = { id: ended.id, status: 'done' };
    return [guessed({ ...action, type: 'UPDATE_TASK_DRAFT', payload }, aboutTask(ended))];
  }
  if (meant.length === 0 || own.length === 0 || action.type === 'CREATE_INVENTORY_EVENT_DRAFT') return null;
  return { ask: `Речь о задаче «${meant[0].title}» или о позиции «${card.name}»?`, hint: aboutTask(meant[0]) };
}

const aboutTask = ({ id, title }: KnownTask): string =>
  `человек говорит о задаче ${id} «${title}»: измени её, UPDATE_TASK_DRAFT`;

const ORDERS_MOVEMENT = russian`^(?:спиши|выдай|оприходуй|прими|внеси|отгрузи)(?:те)?\>`;

/** «Спиши два ведра» as a task would leave the buckets in the books. */
export function movementAsTask({ payload }: ProposedAction, text: string): Doubt | null {
  const isForLater = payload.due_date || payload.assignee_name || isTaskCreationRequest(text);
  // «Пришли пилки, 100 штук» is news of goods, and so is «купили корм, 3 кг» as «Купить корм».
  const isPast = !says(payload.title, INFINITIVE) || tellsItsEnd(text, { title: trimText(payload.title) });
  const isNews = saidDirections(text).length > 0 && amountsIn(text).length > 0 && isPast;
  if (isForLater || !(says(text, ORDERS_MOVEMENT) || isNews)) return null;
  return {
    ask: 'Провести это сейчас или поставить задачу?',
    hint: 'человек просит сделать это сейчас: запиши движение, CREATE_INVENTORY_EVENT_DRAFT',
  };
}
