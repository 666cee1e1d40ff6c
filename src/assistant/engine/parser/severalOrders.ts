import { russian } from '../../../core/text/russianPattern.ts';
import { ask, type IntentResult } from './intentTypes.ts';

const MOVE = '(?:выдай|спиши|прими|оприходуй|перемести|перекинь|внеси|переведи|сними|положи)(?:те)?';
const OTHER = '(?:создай|заведи|напомни|поручи|позвони|купи|закажи|проверь)(?:те)?';
const FIRST_ERRAND = russian`^(?:купи|закажи|позвони|проверь)(?:те)?\>`;
/** «купи хлеб и положи в холодильник» is one errand; counted goods or money are an order of their own. */
const NEXT_COUNTED = russian`(?:[.!;,]| и| а также)(?: и| а)? (?=(?:выдай|спиши|прими|оприходуй|внеси)(?:те)? .{0,60}?\d)`;
const FIRST_MOVES = russian`^${MOVE}\>`;
const NEXT_ORDER = russian`(?:[.!;,]| и| а также)(?: и| а)? (?=(?:${MOVE}|${OTHER})\>)`;

/**
 * «выдай 5 молотков со склада на объект и создай задачу проверить дрель» holds two orders. A task takes the rest of the
 * text with it: what follows «создай задачу» belongs to the task.
 */
export function splitOrders(text: string): string[] {
  const orders: string[] = [];
  let rest = text.trim();
  while (FIRST_MOVES.test(rest) || FIRST_ERRAND.test(rest)) {
    const next = rest.match(FIRST_ERRAND.test(rest) ? NEXT_COUNTED : NEXT_ORDER);
    if (!next?.index) break;
    orders.push(rest.slice(0, next.index));
    rest = rest.slice(next.index + next[0].length);
  }
  return [...orders, rest];
}

/** The reply to a sentence of which only a piece could be booked. */
export const askOneByOne = (): IntentResult => ask('Поняла не всё. Пришлите поручения по одному.');

/** One answer to several orders. Nothing is done while one of them is unclear. */
export function joinResults(results: readonly (IntentResult | null)[]): IntentResult {
  const read = results.filter((result) => result !== null);
  const question = read.find(({ actions }) => actions.length === 0);
  if (question) return question;
  if (read.length < results.length) return askOneByOne();
  const replies = [...new Set(read.map(({ say }) => say))];
  return { handled: true, say: replies.join(' '), actions: read.flatMap(({ actions }) => actions) };
}
