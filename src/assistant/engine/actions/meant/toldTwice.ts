import { isSameValue } from '../../../../core/records/sameValue.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { TURN } from '../../parser/wordsInstead.ts';
import { copiesMessage } from './copiedMessage.ts';
import { saysAll } from './heard.ts';
import type { HeardRecords, KnownStock } from './knownRecords.ts';
import { INFINITIVE } from './sameWork.ts';
import { saidAmounts, timesSaid } from './spokenAmounts.ts';
import { spokenMoney } from './spokenMoney.ts';
import { MOVE, spokenDirection } from './spokenMovement.ts';
import { saysWhen } from './withoutUnsaid.ts';

/** «Два сломались» as a write-off of 2 and as the number that is left: the movement says both. */
export function withoutTotals(actions: readonly ProposedAction[], known: KnownStock): ProposedAction[] {
  const isTold = ({ type, payload: { id, quantity } }: ProposedAction) =>
    type === 'UPDATE_ASSET_DRAFT' &&
    actions.some(({ type: other, payload: { asset_id, quantity_change } }) => {
      const before = Number(known.assets.find((item) => item.id === id)?.quantity);
      const after = [before - Number(quantity_change), before + Number(quantity_change)];
      return other === MOVE && asset_id === id && after.includes(Number(quantity));
    });
  // «Наторговали 5400: 3000 на карту, 2400 в кассу» as all three
  const { total } = spokenMoney(known);
  const amounts = actions.flatMap(({ type, payload }) => (type === MOVE ? Number(payload.quantity_change) : []));
  const isTwice = total !== undefined && amounts.reduce((sum, one) => sum + one, 0) === total * 2;
  return actions.filter((action) => !isTold(action) && !(isTwice && action.payload.quantity_change === total));
}

const CORRECTS = russian`\<${TURN}\>`;

/** «Привезли 40 поддонов, ой нет, 45» and «Ване 2, точнее Пете» as both: the last one counts. */
export function withoutTakenBack(
  actions: readonly ProposedAction[],
  text: string,
  takenBack: readonly number[],
): ProposedAction[] {
  // Another number is corrected for the same receiver.
  const isReplaced = (one: ActionPayload, next: ActionPayload) =>
    takenBack.length > 0
      ? takenBack.includes(Number(one.quantity_change)) && one.target_location === next.target_location
      : says(text, CORRECTS);
  return actions.filter(
    ({ type, payload }, place) =>
      type !== MOVE ||
      !actions
        .slice(place + 1)
        .some((next) => next.type === MOVE && isSameWay(payload, next.payload) && isReplaced(payload, next.payload)),
  );
}

const isSameWay = (one: ActionPayload, other: ActionPayload): boolean =>
  Boolean(one.asset_id) && one.asset_id === other.asset_id && one.event_type === other.event_type;

/** «Выдай Гене 3 поддона» as the movement, and as a task to do what is done by it. */
export function withoutDoneTasks(actions: readonly ProposedAction[], text: string): ProposedAction[] {
  if (saysWhen(text) || says(text, INFINITIVE)) return [...actions];
  const isMoved = (title: string) =>
    saysAll(text, title) &&
    actions.some(({ type, payload }) => type === MOVE && payload.event_type === spokenDirection(title));
  return actions.filter(({ type, payload }) => type !== 'CREATE_TASK_DRAFT' || !isMoved(trimText(payload.title)));
}

/** «Ортопед 14 января, перенеси» as the new day, and as a comment that repeats the order. */
export const withoutRepeatedOrders = (actions: readonly ProposedAction[], text: string): ProposedAction[] =>
  actions.filter(
    (action) =>
      action.type !== 'ADD_TASK_COMMENT' ||
      !copiesMessage(action, text) ||
      !actions.some(
        ({ type, payload }) =>
          type === 'UPDATE_TASK_DRAFT' && payload.id === action.payload.id && payload.status !== 'done',
      ),
  );

/**
 * One receipt that was called by the item's number, and again by its name, and a payment with an expense beside it. «100
 * утром и 100 вечером» are two.
 */
export const withoutTwins = (
  actions: readonly ProposedAction[],
  { text, assets, about }: HeardRecords,
): ProposedAction[] =>
  actions.filter((action, place) => {
    const { asset_id, debt_asset_id, quantity_change } = action.payload;
    if (!asset_id && !debt_asset_id) return true;
    const name = assets.find(({ id }) => id === asset_id)?.name ?? '';
    const before = actions.slice(0, place).filter((other) => isTwin(action, other)).length;
    const isSaid = before < Math.max(1, timesSaid(quantity_change, about(name)?.own ?? text));
    return isSaid && !(asset_id && actions.some((other) => isPaidBy(action, other)));
  });

const MOVED = ['asset_id', 'debt_asset_id', 'event_type', 'quantity_change'];

const isTwin = ({ type, payload }: ProposedAction, other: ProposedAction): boolean =>
  other.type === type &&
  MOVED.every((field) => other.payload[field] === payload[field]) &&
  // Goods that were counted once are written off once.
  (payload.event_type === 'written_off' || tellAlike(payload.note, other.payload.note)) &&
  tellAlike(payload.target_location, other.payload.target_location);

/** «Заправка» and «[Статья: Топливо] Заправка», or nothing */
const tellAlike = (one: unknown, other: unknown): boolean =>
  isSameValue(saidAmounts(trimText(one)), saidAmounts(trimText(other))) &&
  (saysAll(trimText(one), trimText(other)) || saysAll(trimText(other), trimText(one)));

const isPaidBy = ({ payload }: ProposedAction, payment: ProposedAction): boolean =>
  payment.payload.cash_asset_id === payload.asset_id && payment.payload.quantity_change === payload.quantity_change;
