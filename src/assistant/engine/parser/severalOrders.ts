import { AMOUNT } from '../../../core/text/amount.ts';
import { numeralsToDigits } from '../../../core/text/numerals.ts';
import { allMatches, russian, says, textAfter } from '../../../core/text/russianPattern.ts';
import { findAssets } from '../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';
import { isTaskCreationRequest } from '../../../reports/requests/taskRequest.ts';
import { ask, type IntentResult } from './intentTypes.ts';
import { MOVEMENT_VERB } from './stock/movementVerbs.ts';

const MOVE = '(?:выдай|спиши|прими|оприходуй|перемести|перекинь|внеси|переведи|сними|положи)(?:те)?';
const OTHER = '(?:создай|заведи|напомни|поручи|позвони|купи|закажи|проверь)(?:те)?';
const FIRST_ERRAND = russian`^(?:купи|закажи|позвони|проверь)(?:те)?\>`;
/** «купи хлеб и положи в холодильник» is one errand; counted goods or money are an order of their own. */
const NEXT_COUNTED = russian`(?:[.!;,]| и| а также)(?: и| а)? (?=(?:выдай|спиши|прими|оприходуй|внеси)(?:те)? .{0,60}?\d)`;
const FIRST_MOVES = russian`^${MOVE}\>`;
const NEXT_ORDER = russian`(?:[.!;,]| и| а также)(?: и| а)? (?=(?:${MOVE}|${OTHER})\>)`;

/**
 * «выдай 5 молотков Петрову и создай задачу проверить дрель» holds two orders. A task takes the rest of the text with
 * it: what follows «создай задачу» belongs to the task.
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

const PLACE = '(?:со?|из|на|во?|для|кому|от)';
const PLACED = russian`^(?<lead>.{0,60}?\<${MOVEMENT_VERB}) (?<goods>.{0,80}?${AMOUNT} .{2,120}?) (?<places>${PLACE} .{3,400})$`;
const NEXT_NUMBER = russian`(?:,| и|) (?=\d)`;
const COUNTED = russian`^${AMOUNT} (?:шт(?:ук[аие]?)?\>\.? )?(?!${PLACE} )(?<hint>.{2,80}?)(?= (?:${PLACE}|и) |[,.!?]|$)`;
const HAS_PLACE = russian` ${PLACE} `;

/**
 * Goods that follow a place: «выдай 5 кирпичей на Лесную и 3 мешка цемента» means one place for both, «… на Берёзовую»
 * at the end makes two orders of it.
 */
export function splitByPlace(text: string, assets: readonly Asset[]): string[] {
  const order = numeralsToDigits(text);
  const { lead, goods, places } = order.match(PLACED)?.groups ?? {};
  if (!places || isTaskCreationRequest(order)) return [text];
  for (const gap of allMatches(places, NEXT_NUMBER)) {
    const more = textAfter(gap);
    const hint = more.match(COUNTED)?.groups?.hint;
    if (!hint || findAssets(assets, hint).length === 0) continue;
    const first = `${lead} ${goods}`;
    const place = places.slice(0, gap.index);
    return says(more, HAS_PLACE)
      ? [`${first} ${place}`, ...splitByPlace(`${lead} ${more}`, assets)]
      : [`${first} и ${more} ${place}`];
  }
  return [text];
}

/** One answer to several orders. Nothing is done while one of them is unclear. */
export function joinResults(results: readonly (IntentResult | null)[]): IntentResult {
  const read = results.filter((result) => result !== null);
  const question = read.find(({ actions }) => actions.length === 0);
  if (question) return question;
  if (read.length < results.length) return ask('Поняла не всё. Пришлите поручения по одному.');
  const replies = [...new Set(read.map(({ say }) => say))];
  return { handled: true, say: replies.join(' '), actions: read.flatMap(({ actions }) => actions) };
}
