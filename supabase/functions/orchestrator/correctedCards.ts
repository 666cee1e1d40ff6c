import { decisive } from '../../../src/assistant/engine/orchestrator/doubts.ts';
import type { HistoryEntry, ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { replacing } from '../../../src/assistant/engine/parser/conversation.ts';
import { wordsInstead } from '../../../src/assistant/engine/parser/wordsInstead.ts';
import { isSameValue } from '../../../src/core/records/sameValue.ts';
import { numeralsToDigits } from '../../../src/core/text/numerals.ts';
import type { OfferedAction } from './history.ts';

interface Asked {
  text: string;
  history: readonly HistoryEntry[];
}

/**
 * «Нет, на 3»: confirmed beside the card that still waits, it would be carried out twice. A corrected order takes the
 * place of its card, and the others wait on.
 */
export function inPlaceOfCards(
  actions: readonly ProposedAction[],
  waiting: readonly OfferedAction[],
  asked: Asked,
): readonly ProposedAction[] {
  if (waiting.length === 0 || !isCorrection(asked)) return actions;
  const isAll = isSameValue(typesOf(actions), typesOf(waiting));
  const cards = isAll ? waiting : actions.map((action) => nearest(action, waiting));
  const ids = cards.flatMap((card) => card?.id ?? []);
  const isClear = ids.length > 0 && new Set(ids).size === actions.length;
  // Pages that were opened earlier don't tell the ids, and withdraw all.
  return isClear || isAll ? actions.map((action) => replacing(action, isClear ? ids : true)) : actions;
}

/** One card after the other may be put right. */
const ORDERS_HEARD = 3;

/** «Нет, три», «стульев не два, а три» */
function isCorrection({ text, history }: Asked): boolean {
  const orders = history.filter(({ role }) => role === 'user').slice(-ORDERS_HEARD);
  const [said, before] = [text, orders.map(({ content }) => content).join('\n')].map(numeralsToDigits);
  return [said, said.replace(/^.*? (?=не )/i, '')].some((words) => wordsInstead(words, before) !== null);
}

/**
 * «Да» to a card: it waits on, and another one beside it would store the same twice. Whoever corrects it may mean only
 * another receiver.
 */
export function repeatsCard(action: Order, waiting: readonly OfferedAction[], asked: Asked): boolean {
  const said = Object.entries(isCorrection(asked) ? action.payload : decisive(action));
  const holdsAll = ({ payload }: Order) => said.every(([field, value]) => isSameValue(payload[field], value));
  return waiting.some((card) => card.type === action.type && holdsAll(card));
}

type Order = Pick<OfferedAction, 'type' | 'payload'>;

const typesOf = (orders: readonly Order[]): string[] => orders.map(({ type }) => type).sort();

/** The one card of the same kind that says most of the same. */
function nearest({ type, payload }: Order, waiting: readonly OfferedAction[]): OfferedAction | undefined {
  const shared = (card: Order) =>
    Object.entries(payload).filter(([field, value]) => isSameValue(card.payload[field], value)).length;
  const [first, second] = waiting.filter((card) => card.type === type).toSorted((a, b) => shared(b) - shared(a));
  return second && shared(second) === shared(first) ? undefined : first;
}
