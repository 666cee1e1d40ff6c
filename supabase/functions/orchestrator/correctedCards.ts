import { addsWords } from '../../../src/assistant/engine/orchestrator/heard.ts';
import type { Fault } from '../../../src/assistant/engine/orchestrator/readCall.ts';
import type { HistoryEntry, ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { type Answer, numbersOf } from '../../../src/assistant/engine/orchestrator/said.ts';
import { amountsIn } from '../../../src/assistant/engine/orchestrator/saidNumbers.ts';
import { decisive, isOrderedNow, saysAgain } from '../../../src/assistant/engine/orchestrator/sameOrder.ts';
import { replacing } from '../../../src/assistant/engine/parser/conversation.ts';
import { wordsInstead } from '../../../src/assistant/engine/parser/wordsInstead.ts';
import { isSameValue } from '../../../src/core/records/sameValue.ts';
import { nameStems } from '../../../src/core/text/matchNames.ts';
import { trimText } from '../../../src/core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../src/core/text/numerals.ts';
import { replaceAllMatches, russian } from '../../../src/core/text/russianPattern.ts';
import { anyMovementWord } from '../../../src/core/warehouse/movementWords.ts';
import type { OfferedAction } from './history.ts';

export const CARD_REPLACED = 'Прежняя карточка снята.';

interface Asked {
  text: string;
  history: readonly HistoryEntry[];
}

/**
 * The waiting cards that actions take the place of. Confirmed beside its card, «нет, на 3» would be carried out twice, and
 * so would an order that somebody repeats because its card stands far above, or with less because there was not enough.
 * «Ой, ещё 3» is one more, and so is the same sum for another day.
 */
export function cardsReplaced(
  actions: readonly ProposedAction[],
  waiting: readonly OfferedAction[],
  asked: Asked,
  heard: Pick<Answer, 'said' | 'records'>,
): (OfferedAction | undefined)[] {
  if (saysAgain(asked.text)) return [];
  const corrects = isCorrection(asked);
  const isAnother = (action: ProposedAction, card: OfferedAction) =>
    isOrderedNow(action, heard) && saysMoreThan(card, asked);
  const isOffered = (action: ProposedAction) => (card: OfferedAction) =>
    (isSameCard(action, card) ? !isAnother(action, card) : card.hasFailed && isSameCard(action, card, 1)) &&
    isRepeated(card, waiting, actions);
  const cards = actions.map((action) =>
    corrects ? nearest(action, waiting, asked.text) : waiting.findLast(isOffered(action)),
  );
  return cards.map((card) => (cards.indexOf(card) === cards.lastIndexOf(card) ? card : undefined));
}

/** The amounts and the movement stand in the card. */
const ADDS_NOTHING = russian`\<(?:\d{1,15}|${anyMovementWord()}|(?:уже|тогда|наконец|пожалуйста|давай(?:те)?|эт(?:от|[аиоу]|ого|ой|их)|т(?:от|ого|ой|ех))\>)`;

/** «5000 из кассы за вторник» is another order than that for Monday, «спиши уже этот цемент» the one that waits. */
function saysMoreThan({ reply, payload }: OfferedAction, { text, history }: Asked): boolean {
  const orders = history
    .slice(0, reply)
    .filter(({ role }) => role === 'user')
    .slice(-ORDERS_HEARD);
  const told = [...orders.map(({ content }) => content), JSON.stringify(payload)].join(' ');
  return addsWords(replaceAllMatches(numeralsToDigits(text), ADDS_NOTHING, ' '), numeralsToDigits(told));
}

/** Whether actions repeat the other steps of a card, too: «и маски туда же» leaves out the coats for the new shelf. */
export const isRepeated = (
  card: OfferedAction,
  waiting: readonly OfferedAction[],
  actions: readonly ProposedAction[],
): boolean =>
  waiting
    .filter((step) => step !== card && step.id && step.id === card.id)
    .every((step) => actions.some((action) => subjectOf(action) === subjectOf(step)));

const subjectOf = ({ type, payload }: Order): string =>
  nameStems(
    [type, payload.event_type, payload.asset_name ?? payload.name_match ?? payload.name].map(trimText).join(' '),
  );

export const inPlaceOf = (action: ProposedAction, card: OfferedAction | undefined): ProposedAction =>
  card?.id ? replacing(action, [card.id]) : action;

/** «Не 10, а 14 банок» for a card with five materials, or with other steps: all these would be gone with it. */
export function lostWithCard(
  { type, payload }: ProposedAction,
  card: OfferedAction | undefined,
  isWhole: boolean,
): Fault[] {
  const isShorter = ([field, entries]: [string, unknown]) =>
    Array.isArray(entries) && !field.startsWith('_') && entries.length > [payload[field] ?? []].flat().length;
  return card && (!isWhole || Object.entries(card.payload).some(isShorter))
    ? [{ check: 'card', told: `${type}: заменит карточку, которая ещё ждёт. Повтори её всю, с исправлением` }]
    : [];
}

/** One card after the other may be put right. */
const ORDERS_HEARD = 3;

/** «Нет, три», «стульев не два, а три» */
export function isCorrection({ text, history }: Asked): boolean {
  const orders = history.filter(({ role }) => role === 'user').slice(-ORDERS_HEARD);
  const [said, before] = [text, orders.map(({ content }) => content).join('\n')].map(numeralsToDigits);
  return [said, said.replace(/^.*? (?=не )/i, '')].some((words) => wordsInstead(words, before) !== null);
}

/** «Не за понедельник, а за вторник» */
export const correctsNote = ({ payload: { note } }: Order, card: Order, asked: Asked): boolean =>
  Boolean(note) && note !== card.payload.note && isCorrection(asked);

/** Whether an action orders what a card offers already, but for so many changes. */
export const isSameCard = (action: Order, card: Order, changes = 0): boolean =>
  card.type === action.type && sharedFields(action, card) >= fieldsOf(action).length - changes;

type Order = Pick<OfferedAction, 'type' | 'payload'>;

/**
 * The card of the same kind that says most of the same, with the number that is put right: of two, the last, unless they
 * stand in one reply. «Ой, и яблок 2 кг» puts nothing right of 3 kg of butter.
 */
function nearest(action: Order, waiting: readonly OfferedAction[], text: string): OfferedAction | undefined {
  const withoutPlaces = { ...action, payload: { ...action.payload, source_location: '', target_location: '' } };
  const likeness = ({ type, payload }: OfferedAction) =>
    sharedFields(action, { type, payload }) +
    Number(Boolean(payload.note) && payload.note === action.payload.note) +
    Number(numbersOf(payload).some((one) => amountsIn(text).includes(one)));
  const cards = waiting.filter((card) => isSameCard(withoutPlaces, card, 1)).toReversed();
  const [first, second] = cards.toSorted((a, b) => likeness(b) - likeness(a));
  const isEither = second && second.reply === first.reply && likeness(second) === likeness(first);
  return isEither ? undefined : first;
}

/** What an order says, with its places. A new record gets another id with each call, and is known by its name. */
function fieldsOf({ type, payload }: Order): [string, unknown][] {
  const { source_location, target_location } = payload;
  return Object.entries({ ...decisive({ type, payload }), source_location, target_location }).filter(
    ([field, value]) => value !== undefined && value !== '' && !(field === 'id' && type.startsWith('CREATE_')),
  );
}

const sharedFields = (action: Order, card: Order): number => {
  const isSameItem = Boolean(action.payload.asset_name) && action.payload.asset_name === card.payload.asset_name;
  return fieldsOf(action).filter(
    ([field, value]) => isSameValue(card.payload[field], value) || (field === 'asset_id' && isSameItem),
  ).length;
};
