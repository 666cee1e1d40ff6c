import { russian, says } from '../../../core/text/russianPattern.ts';
import { movementWords } from '../../../core/warehouse/movementWords.ts';
import { isTaskCreationRequest } from '../../../reports/requests/taskRequest.ts';
import { ownOrders } from '../advice/ownOrders.ts';
import type { KnownRecords } from '../advice/told.ts';
import { ask, type IntentResult, PASS, type ParserStep } from './intentTypes.ts';
import { withoutFreeText } from './ordersNothing.ts';

const MOVE = `(?:${movementWords(['order'])}|(?:внеси|переведи|сними|положи)(?:те)?)`;
const ERRAND = '(?:позвони|купи|закажи|проверь|оплати)(?:те)?';
const CREATE = '(?:создай|заведи)(?:те)?';
const CHANGE =
  '(?:добавь|закрой|заверши|отложи|назначь|удали|убери|переименуй|назови|перенеси|поставь|установи)(?:те)?';
const NEW_ORDER = `(?:${MOVE}|${ERRAND}|${CREATE}|(?:напомни|поручи)(?:те)?)`;
const CORRECT = '(?:исправь|поправь|измени|отмени)(?:те)?';
const ANY_ORDER = `(?:${NEW_ORDER}|${CHANGE}|${CORRECT})`;
const AND = '(?:(?:[.!;,]| и| а также)(?: и| а)? |\\n ?)';

const FIRST_MOVES = russian`^${MOVE}\>`;
const NEXT_ORDER = russian`${AND}(?=${NEW_ORDER}\>)`;
const FIRST_ERRAND = russian`^${ERRAND}\>`;
/** «купи хлеб и положи в холодильник» is one errand; counted goods or money are an order of their own. */
const NEXT_COUNTED = russian`${AND}(?=(?:${movementWords(['order'])}|внеси(?:те)?) .{0,60}?\d)`;

/**
 * «выдай 5 молотков со склада на объект и создай задачу проверить дрель» holds two orders. A task takes the rest of the
 * text with it: what follows «создай задачу» belongs to the task.
 */
export function splitOrders(text: string, unnamed: string): string[] {
  const orders: string[] = [];
  let at = 0;
  while (FIRST_MOVES.test(unnamed.slice(at)) || FIRST_ERRAND.test(unnamed.slice(at))) {
    const rest = unnamed.slice(at);
    const next = rest.match(FIRST_ERRAND.test(rest) ? NEXT_COUNTED : NEXT_ORDER);
    if (!next?.index) break;
    orders.push(text.slice(at, at + next.index));
    at += next.index + next[0].length;
  }
  return [...orders, text.slice(at)];
}

/** The reply to a sentence of which only a piece could be booked. */
export function askOneByOne(text: string, records: KnownRecords): IntentResult {
  const { goods, tasks } = ownOrders(text, records);
  return ask(`Поняла не всё. Пришлите поручения по одному и коротко, например: «${goods[0] ?? tasks[0]}».`);
}

const ORDER = russian`^${ANY_ORDER}\>`;

export const isOrder = (text: string): boolean => says(text, ORDER);

const NAMES_A_RECORD = russian`^(?:${CREATE}|${CHANGE})\>`;
const ITEMS_OF_SECTION = russian`раздел.{1,80}? и (?:добавь|заведи|поставь)\>`;
export const FURTHER_ORDER = russian`${AND}(?:(?:потом|затем) )?(?:${ANY_ORDER}|сделай(?:те)?)\>`;

/** «создай раздел Крепёж и перенеси туда саморезы»: the second order is no part of the name. */
export const askForOneOrder: ParserStep = ({ order, unnamed }, context) => {
  if (!says(order, NAMES_A_RECORD) || isTaskCreationRequest(unnamed.order)) return PASS;
  const said = withoutFreeText(unnamed.order).replace(ITEMS_OF_SECTION, '');
  return says(said, FURTHER_ORDER) ? askOneByOne(order, context) : PASS;
};

/** One answer to several orders. Nothing is done while one of them is unclear. */
export function joinResults(
  results: readonly (IntentResult | null)[],
  text: string,
  records: KnownRecords,
): IntentResult {
  const read = results.filter((result) => result !== null);
  const question = read.find(({ actions }) => actions.length === 0);
  if (question) return question;
  if (read.length < results.length) return askOneByOne(text, records);
  const replies = [...new Set(read.map(({ say }) => say))];
  return { handled: true, say: replies.join(' '), actions: read.flatMap(({ actions }) => actions) };
}
