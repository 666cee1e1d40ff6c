import { trimText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { isTaskCreationRequest } from '../../../../reports/requests/taskRequest.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { type Doubt, guessed, type Outcome } from './doubt.ts';
import { listenTo, saysAll } from './heard.ts';
import type { KnownTask } from './knownRecords.ts';
import { INFINITIVE, tellsItsEnd } from './sameWork.ts';
import { amountsIn } from './spokenAmounts.ts';
import { saidDirections } from './spokenMovement.ts';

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

const ORDERS_MOVEMENT = russian`^(?:спиши|выдай|оприходуй|прими|внеси|отгрузи)(?:те)?\>(?! в (?:ремонт|работу)\>)`;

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
