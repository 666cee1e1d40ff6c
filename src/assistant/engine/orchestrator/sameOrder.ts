import { isSameValue } from '../../../core/records/sameValue.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { movementNamed, movementsAsked } from '../../../core/warehouse/movementWords.ts';
import { isOnlyTalk, THANKED } from '../requests/smallTalk.ts';
import { listenTo } from './heard.ts';
import type { ActionPayload, ProposedAction } from './requestTypes.ts';
import { type Answer, numbersOf, recordsOf } from './said.ts';
import { followingFrom, numbersIn } from './saidNumbers.ts';

/** Names beside ids, places, notes and the ids of rows that were written make no other order of one. */
const BESIDE =
  /^_|_(?:match|name|location)$|^(?:note|unit)$|^(?:event|task|comment|outgoing|incoming|payment|debt_event)_id$/;

interface Order {
  type: string;
  payload?: ActionPayload;
}

export const decisive = ({ payload = {} }: Order) =>
  Object.fromEntries(Object.entries(payload).filter(([key]) => !BESIDE.test(key)));

const PLACES = ['source_location', 'target_location'];
/** «Белов заплатил 1000, Громов тоже» are two, as are «баннер клеит Пётр» and «нет, Глеб». */
const placesOf = ({ type, payload = {} }: Order) =>
  [...PLACES, ...(type.startsWith('UPDATE_') ? ['assignee_name', 'section_name'] : [])].map((at) =>
    trimText(payload[at]),
  );

export const isSameOrder = (one: Order, other: Order): boolean =>
  one.type === other.type && isSameValue(decisive(one), decisive(other)) && isSameValue(placesOf(one), placesOf(other));

/** Whether the last message speaks of what an action does, as «спасибо» and «всё так» do not. */
export function isOrderedNow(action: ProposedAction, { said, records }: Pick<Answer, 'said' | 'records'>): boolean {
  const { payload } = action;
  const names = [
    ...recordsOf(action, records).map(({ name }) => name),
    ...['asset_name', 'name', 'title'].map((field) => trimText(payload[field])),
  ];
  const isNamed = names.flatMap(listenTo(said.text)).length > 0;
  const isCounted = numbersOf(payload).some(followingFrom(numbersIn(said.text)));
  // «Привезли», when the second one has come, but neither «получили, спасибо» nor «отлично, всё записали»
  const isTold =
    !says(said.text, THANKED) &&
    [...movementsAsked(said.text), movementNamed(said.text)].some((type) => type === bookedAs(action));
  return isNamed || isCounted || (!isOnlyTalk(said.text) && (isTold || saysAgain(said.text)));
}

/** «Ещё столько же» */
const AGAIN = russian`\<(?:еще|повтори|снова|опять|столько|то ?же|тоже|так[а-яё]{0,2} же|заново|again|repeat|more)`;

export const saysAgain = (text: string): boolean => says(text, AGAIN);

/** What an action does to goods: a kind of movement, or a new balance. */
export const bookedAs = ({ type, payload }: ProposedAction): string =>
  type === 'UPDATE_ASSET_DRAFT' && 'quantity' in payload ? 'quantity' : trimText(payload.event_type);
