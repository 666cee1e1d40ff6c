import { isDebt, isMoneyAccount } from '../../../../core/money/ledger.ts';
import { AMOUNT, amountPattern, readAmount } from '../../../../core/text/amount.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { firstMatch, replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset, InventoryEvent } from '../../../../core/warehouse/warehouseTypes.ts';
import { saysCode } from '../../orchestrator/codeWords.ts';
import { TAKES_AWAY } from '../../orchestrator/readFields.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { amountIn } from '../../parser/answers.ts';
import { inUnitOf } from '../../parser/stock/inUnitOf.ts';
import { unitOfAmount, unitOfWord, unitQuestion } from '../../parser/stock/units.ts';
import { beginsTakingBack } from '../../parser/takesBack.ts';
import { wordsInstead } from '../../parser/wordsInstead.ts';
import { isPaidFrom } from './accountPlaces.ts';
import { BORDER } from './clauses.ts';
import { guessed, type Outcome } from './doubt.ts';
import { SAID_UNIT } from './howMany.ts';
import { isNeeded, workFor } from './neededGoods.ts';
import { amountsFor, amountsIn, names } from './spokenAmounts.ts';
import { isDenied, isRecounted, MOVE, onlyStays, saidDirections, tellsOfDeed } from './spokenMovement.ts';
import { isStillToCome, ORDERED, stillToCome } from './stillToCome.ts';
import { changesLast } from './stillToDo.ts';
import { isOnlyPriced, owes } from './whoPays.ts';

interface Told {
  text: string;
  timeZone?: string;
  people?: readonly string[];
  callTypes?: readonly string[];
  /** What «не Вера, а Роман» corrects. */
  earlier: string;
  assets: readonly Asset[];
  /** Newest first. */
  events?: readonly InventoryEvent[];
  /** What the last message has led to. */
  carriedOut?: readonly Pick<ProposedAction, 'type' | 'payload'>[];
}

/** What a movement, or an edited quantity, is by the user's own words, if it is something else; null when it may be one. */
export function toldOtherwise(action: ProposedAction, told: Told): Outcome | null {
  const { type, payload } = action;
  const { text, assets, events = [] } = told;
  const isMovement = type === MOVE;
  const card = assets.find(({ id }) => id === (payload.asset_id ?? payload.entity_id ?? payload.id));
  const quantity = isMovement ? payload.quantity_change : payload.quantity;
  if (!card) return null;
  // «Заказали 200»
  const isOrdered = payload.event_type === 'received' && !isMoneyAccount(card) && says(text, ORDERED);
  // «Воск заканчивается, надо купить» as the status of the wax
  const isPlanned =
    (isOrdered && saidDirections(text).length === 0) ||
    (isStillToCome(text) && (isMovement || Boolean(payload.status ?? payload.proposed_status)));
  // «Дымарь новый нужен» as one that has come. «Нужно три весла» may also ask to hand them out.
  const mayBeBought = payload.event_type ? payload.event_type === 'received' : isPlanned;
  if (mayBeBought && !isMoneyAccount(card) && isNeeded(text)) return workFor(card.name, quantity, told);
  if (typeof quantity !== 'number') return isPlanned ? stillToCome(card) : null;

  const correction = firstMatch(numeralsToDigits(text), [NOT_BUT, BUT_NOT])?.groups;
  const corrected = events.find(
    ({ asset_id, quantity_change }) =>
      asset_id === card.id && Number(quantity_change) === readAmount(correction?.wrong) && correction !== undefined,
  );
  if (corrected) {
    const change = { id: corrected.id, quantity_change: readAmount(correction?.right) };
    return [{ ...action, type: 'UPDATE_INVENTORY_EVENT_DRAFT', payload: change }];
  }
  const change = changeOfLast(action, card, quantity, told);
  if (change || !isMovement) return change;
  if (isMoneyAccount(card) && isOnlyPriced(text) && !(isDebt(card) && owes(text)))
    return {
      ask: '',
      hint: 'человек называет цену, а не говорит, что деньги пришли или ушли. Если она к задаче — ADD_TASK_COMMENT',
    };
  if (isPlanned) return stillToCome(card);
  // «Диоптриметр в ремонте» as a write-off
  const isBroken = payload.event_type === 'written_off' && saysCode(text, 'maintenance');
  if (isBroken && quantity === Number(card.quantity) && !saidDirections(text).includes('written_off')) {
    const status = { entity_type: 'asset', entity_id: card.id, proposed_status: 'maintenance' };
    return [guessed({ ...action, type: 'PROPOSE_STATUS_CHANGE', payload: status }, 'что в ремонте, то не списано')];
  }
  // «Стаканы 250 пересчитала, их 740»
  // «Там литр всего»
  const isOneUnit = quantity === 1 && amountsIn(text).length === 0 && says(text, SAID_UNIT);
  const counted = replaceAllMatches(numeralsToDigits(text), BEFORE, ' ');
  const [amount, ...others] = isOneUnit ? [1] : amountsFor(counted, [card], quantity);
  if (amount !== quantity) return null;
  // Two sacks are not two kilograms.
  const unit = unitOfAmount(inUnitOf(numeralsToDigits(text), card), quantity);
  // «30 коробок» of what is called «Коробки»
  const isItself = unit !== null && unit === unitOfWord(card.name.split(' ')[0]);
  const inOtherUnit = !isMoneyAccount(card) && !isItself && unitQuestion(unit, card);
  if (inOtherUnit) return { ask: inOtherUnit };
  if (!countsAll(text, quantity) || saidDirections(text).length > 0 || others.length > 0) return null;
  const total = { id: card.id, quantity, ...(isMoneyAccount(card) && { _to_confirm: true }) };
  return [{ ...action, type: 'UPDATE_ASSET_DRAFT', payload: total }];
}

/** «Вернул 12 кронштейнов, остались лишние»: what has its own verb beside the number was not counted. */
function countsAll(text: string, quantity: number): boolean {
  const told = text.split(BORDER).find((part) => amountsIn(part).includes(quantity)) ?? '';
  return isRecounted(text) && (isRecounted(told) || !tellsOfDeed(told));
}

/** «Ой, 20» and «не, отмени» after an issue of 10 change that one. */
function changeOfLast(
  action: ProposedAction,
  card: Asset,
  quantity: number,
  { text, earlier, assets, events = [], carriedOut = [] }: Told,
): Outcome | null {
  const [last, ...before] = carriedOut.filter(({ type }) => type === MOVE);
  const event = events.find(({ asset_id }) => asset_id === last?.payload.asset_id);
  if (!last || !event || before.length > 0) return null;
  const { event_type = last.payload.event_type, asset_id, target_location } = action.payload;
  const isSameWay = event_type === last.payload.event_type;
  if (!isSameWay && card.id === event.asset_id && isTakenBack(text, event_type)) {
    const hint = 'человек отменяет прошлую операцию, обратной не было';
    return [guessed({ ...action, type: 'DELETE_INVENTORY_EVENT_DRAFT', payload: { id: event.id } }, hint)];
  }
  const isSameKind = isMoneyAccount(card) === isMoneyAccount(assets.find(({ id }) => id === event.asset_id));
  const instead = wordsInstead(text, earlier);
  const repeats = action.type === MOVE && repeatsLast(action.payload, last.payload, card, text);
  const isChange = repeats || (action.type === MOVE ? changesLast(text, earlier) : instead !== null);
  if (!isSameWay || !isSameKind || !isChange) return null;
  // Whoever corrects only the number names no other goods.
  const isNumber = amountIn(instead ?? text) !== null;
  const fields = { asset_id: isNumber ? undefined : asset_id, quantity_change: quantity, target_location };
  const changes = Object.entries(fields).filter(([key, value]) => value && value !== last.payload[key]);
  const payload = { id: event.id, ...Object.fromEntries(changes) };
  return [{ ...action, type: 'UPDATE_INVENTORY_EVENT_DRAFT', payload }];
}

/** Beside what is put right nothing else is said: «там 4500 было», «это мы из конверта платили». */
const SAYS_NOTHING = russian`^(?:\d{1,12}|а|не|нет|ну|же|это|то|там|мы|я|из|со?|во?|на|вообще|все|таки|был[оаи]?|(?:за|о)?плати[а-яё]{1,3}|отда[а-яё]{1,3})?$`;

/** Whoever pays for the same thing a second time says so, or when. */
const repeatsLast = (payload: ActionPayload, last: ActionPayload, account: Asset, text: string): boolean =>
  trimText(payload.note) !== '' &&
  payload.note === last.note &&
  amountsIn(text).length > 0 === (payload.quantity_change !== last.quantity_change) &&
  text
    .split(/[^а-яё\d]+/i)
    .every((word) => says(word, SAYS_NOTHING) || names(word, account.name) || isPaidFrom(word, account));

/** «Убери запись, это он соседу вёз», «зря записала, он не брал», but not «убрали, отдали соседу» */
const isTakenBack = (text: string, opposite: unknown): boolean =>
  (beginsTakingBack(text) || says(text, TAKES_AWAY) || onlyStays(text) || text.split(BORDER).some(deniesIt)) &&
  !(opposite === 'received' && says(text, BROUGHT_BACK)) &&
  !saidDirections(text).some((direction) => direction === opposite);

/** «Он не брал», «это не нам» */
const deniesIt = (part: string): boolean => isDenied(part) || (says(part, NOT) && !tellsOfDeed(part));
const NOT = russian`\<не\>`;

/** «Нет, он уже вернул 4» */
export const BROUGHT_BACK = russian`\<(?:верну|сдал|(?:привез|принес)(?:л|\>))`;

/** «Было 20, стало 14» */
const BEFORE = russian`\<был[оаи]? ${AMOUNT}`;
const BUT_NOT = russian`\<${amountPattern('right')}[^\d]{0,20} а не ${amountPattern('wrong')}`;
const NOT_BUT = russian`\<не ${amountPattern('wrong')}[^\d]{0,20} а ${amountPattern('right')}`;
