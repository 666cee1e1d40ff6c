import { addsWords, listenTo } from '../../../src/assistant/engine/orchestrator/heard.ts';
import type { Fault } from '../../../src/assistant/engine/orchestrator/readCall.ts';
import type { HistoryEntry, ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { type Answer, numbersOf } from '../../../src/assistant/engine/orchestrator/said.ts';
import { amountsIn } from '../../../src/assistant/engine/orchestrator/saidNumbers.ts';
import { decisive, isOrderedNow, saysAgain } from '../../../src/assistant/engine/orchestrator/sameOrder.ts';
import { replacing } from '../../../src/assistant/engine/parser/conversation.ts';
import { wordsInstead } from '../../../src/assistant/engine/parser/wordsInstead.ts';
import { onceForEach } from '../../../src/core/records/onceForEach.ts';
import { isSameValue } from '../../../src/core/records/sameValue.ts';
import { AMOUNT } from '../../../src/core/text/amount.ts';
import { nameStems } from '../../../src/core/text/matchNames.ts';
import { trimText } from '../../../src/core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../src/core/text/numerals.ts';
import { replaceAllMatches, russian, says } from '../../../src/core/text/russianPattern.ts';
import { UNIT_WORD } from '../../../src/core/text/unitWords.ts';
import { anyMovementWord } from '../../../src/core/warehouse/movementWords.ts';
import { type OfferedAction, orderedBefore } from './history.ts';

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
  next: readonly OfferedAction[] = [],
): (OfferedAction | undefined)[] {
  // «Ключи 61 запиши» means what waits for «дальше», as «и ключи тоже» does, but «ещё 61 на ключи» is one more.
  const noteOf = ({ payload: { note } }: Order) => nameStems(trimText(note));
  const isNext = (action: Order) => (card: OfferedAction) =>
    isSameCard(action, card) && noteOf(card) === noteOf(action);
  const isAgain = saysAgain(asked.text);
  const unseen = isAgain && amountsIn(asked.text).length > 0 ? [] : actions.map((action) => next.find(isNext(action)));
  if (isAgain) return unseen;
  const corrects = isCorrection(asked);
  const isAnother = (action: ProposedAction, card: OfferedAction) =>
    isOrderedNow(action, heard) && saysMoreThan(card, asked);
  const isOffered = (action: ProposedAction) => (card: OfferedAction) =>
    (isSameCard(action, card) ? !isAnother(action, card) : card.hasFailed && isSameCard(action, card, 1)) &&
    isRepeated(card, waiting, actions);
  const open = [...next, ...waiting];
  const cards = actions.map(
    (action, at) =>
      unseen[at] ??
      (corrects ? nearest(action, open, asked, actions.length === 1) : waiting.findLast(isOffered(action))),
  );
  return cards.map((card) => (cards.indexOf(card) === cards.lastIndexOf(card) ? card : undefined));
}

/** The movement stands in the card. */
const ADDS_NOTHING = russian`\<(?:\d{1,15}|${anyMovementWord()}|(?:уже|тогда|наконец|пожалуйста|давай(?:те)?|эт(?:от|[аиоу]|ого|ой|их)|т(?:от|ого|ой|ех))\>)`;

/** «5000 из кассы за вторник» is another order than that for Monday, «спиши уже этот цемент» the one that waits. */
function saysMoreThan(card: OfferedAction, asked: Asked): boolean {
  const told = toldOf(card, asked);
  const numbers = told.flatMap((text) => numbersBeside(text, card));
  return (
    numbersBeside(asked.text, card).some((one) => !numbers.includes(one)) ||
    addsWords(replaceAllMatches(numeralsToDigits(asked.text), ADDS_NOTHING, ' '), numeralsToDigits(told.join('\n')))
  );
}

/** The numbers of a text without the amount that a card books: «5 кг бригаде 5». */
const numbersBeside = (text: string, { payload }: Order): number[] =>
  amountsIn(text).filter((one, at, all) => all.indexOf(one) < at || !numbersOf(payload).includes(one));

const cardsBefore = onceForEach(orderedBefore);

/** What a card holds, and what was said for it since the last order of its kind, or for one whose place it took. */
function toldOf({ type, reply, payload }: OfferedAction, asked: Asked): string[] {
  const earlier = cardsBefore(asked.history).filter((card) => card.type === type && Number(card.reply) < Number(reply));
  const orders = asked.history
    .slice(Number(earlier.at(-1)?.reply ?? 0), reply)
    .filter(({ role }) => role === 'user')
    .slice(-ORDERS_HEARD);
  const replaced = earlier.filter(({ id }) => id && [payload._replaces].flat().includes(id));
  return [
    ...replaced.flatMap((card) => toldOf(card, asked)),
    ...orders.map(({ content }) => content),
    JSON.stringify(payload).replace(KEYS_AND_IDS, ' '),
  ];
}

/** By ear «name» is «намок», and any number may stand in an id. */
const KEYS_AND_IDS = /"\w+":|"[\da-f]{8}-[\da-f-]{27}"/g;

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

/** «Было 9 тысяч», «в банк было 9 тысяч», but not «в кассе было 9 тысяч, взяла 300» */
const ONLY_WAS = russian`^(?:там |их |(?:во?|на|из|со?) [а-яё]{2,20} )?был[аои]? ${AMOUNT}(?: ?(?:${UNIT_WORD}|тыс[а-яё]{0,3}\.?|руб[а-яё]{0,4}\.?|р\.?|₽))?[.!]{0,3}$`;
/** «Исправь на 2100», «всё-таки 2100», «2100 вместо 2000», «там на самом деле 2100» */
const PUTS_RIGHT = russian`\<(?:исправ|поправ|поменя|измени|замени)(?:ь|й)?(?:те)?\>|^(?:все-таки|должно быть|сделай(?:те)? \d)|\<(?:вместо \d|на самом деле\>|имел[аи]? в виду\>)`;

/** «Нет, три», «стульев не два, а три» */
export function isCorrection({ text, history }: Asked): boolean {
  if (says(text, PUTS_RIGHT) || says(numeralsToDigits(text), ONLY_WAS)) return true;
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
 * The card of the same kind that the correction names, or else the one that says most of the same: of two, the last, unless
 * they stand in one reply. «Ой, и яблок 2 кг» puts nothing right of 3 kg of butter. Where several are put right, the words
 * don't tell which is whose.
 */
function nearest(
  action: Order,
  waiting: readonly OfferedAction[],
  asked: Asked,
  isOnly: boolean,
): OfferedAction | undefined {
  const withoutPlaces = { ...action, payload: { ...action.payload, source_location: '', target_location: '' } };
  const likeness = ({ type, payload }: OfferedAction) =>
    sharedFields(action, { type, payload }) +
    Number(Boolean(payload.note) && payload.note === action.payload.note) +
    Number(numbersOf(payload).some((one) => amountsIn(asked.text).includes(one)));
  const cards = waiting
    .filter((card) => isSameCard(withoutPlaces, card, 1))
    .map((card) => ({ card, named: isOnly ? wordsNaming(card, action, asked) : 0, like: likeness(card) }))
    .toReversed();
  const [first, second] = cards.toSorted((a, b) => b.named - a.named || b.like - a.like);
  const isEither =
    second && second.card.reply === first.card.reply && second.named === first.named && second.like === first.like;
  return isEither ? undefined : first?.card;
}

/** How much a correction says of a card: «за понедельник не 1000, а 1500». What is wrong counts twice. */
function wordsNaming(card: OfferedAction, action: Order, asked: Asked): number {
  const [next, amounts] = [numbersOf(action.payload), amountsIn(asked.text)];
  // «Нет, Софье» names whom it is for, and not her other card.
  if (!next.every((one) => numbersOf(card.payload).includes(one) || amounts.includes(one))) return 0;
  const told = toldOf(card, asked);
  const known = told.flatMap(amountsIn);
  const said = [asked.text, asked.text.match(WRONG)?.groups?.wrong ?? ''];
  const numbers = said.flatMap(amountsIn).filter((one) => !next.includes(one) && known.includes(one));
  const words = listenTo(told.join('\n'))(said.join('\n').replace(/\d+/g, ' '));
  return words.length + numbers.length;
}

/** «Не за понедельник, а за вторник», «за вторник, а не за понедельник» */
const WRONG = russian`\<не (?<wrong>[^,]{1,60})`;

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
