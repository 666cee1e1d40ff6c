import { trimText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { isTaskCreationRequest } from '../../../../reports/requests/taskRequest.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import type { Outcome } from './doubt.ts';
import type { KnownTask } from './knownRecords.ts';
import { editInstead } from './sameTaskAgain.ts';
import { isSameThing, isSameWork, wordsOf } from './sameWork.ts';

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
