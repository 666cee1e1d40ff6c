/*
 * Decides whether a proposed action really corrects or cancels a movement that is already
 * recorded. An amount that the words reject is looked up among all known events first; failing
 * that, only the single movement just carried out can be meant. The result is an update or a
 * deletion of that event, or null when the proposal is no correction.
 */
import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { amountPattern, readAmount } from '../../../../core/text/amount.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { TAKES_AWAY } from '../../orchestrator/readFields.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { amountIn } from '../../parser/answers.ts';
import { beginsTakingBack } from '../../parser/takesBack.ts';
import { wordsInstead } from '../../parser/wordsInstead.ts';
import { isPaidFrom } from './accountPlaces.ts';
import { BORDER } from './clauses.ts';
import { guessed, type Outcome } from './doubt.ts';
import type { KnownRecords } from './knownRecords.ts';
import { amountsIn, names } from './spokenAmounts.ts';
import { isDenied, MOVE, onlyStays, saidDirections, tellsOfDeed } from './spokenMovement.ts';
import { changesLast } from './stillToDo.ts';

/** The movement that the words put right or take back, in place of another one: «не 12, а 10», and «ой, 20» after an issue of 10. */
export function movementPutRight(
  action: ProposedAction,
  card: Asset,
  quantity: number,
  { text, earlier, assets, events = [], carriedOut = [] }: KnownRecords,
): Outcome | null {
  // «Не 12, а 10» gives 12 as wrong and 10 as right, and «10, а не 12» gives the same, since the
  // right amount is the first one that differs from the wrong one. Without a rejected amount no
  // event can match below, and the last movement is tried instead.
  const wrong = readAmount(numeralsToDigits(text).match(NOT_THAT)?.groups?.wrong);
  const right = amountsIn(text).find((amount) => amount !== wrong);
  const corrected = events.find(
    ({ asset_id, quantity_change }) => asset_id === card.id && Number(quantity_change) === wrong,
  );
  const changed = (payload: ActionPayload) => [{ ...action, type: 'UPDATE_INVENTORY_EVENT_DRAFT', payload }];
  if (corrected && right) return changed({ id: corrected.id, quantity_change: right });
  const [last, ...before] = carriedOut.filter(({ type }) => type === MOVE);
  const event = events.find(({ asset_id }) => asset_id === last?.payload.asset_id);
  // With two movements just carried out nobody can tell which one is meant, so nothing is
  // corrected. The event is needed for its id.
  if (!last || !event || before.length > 0) return null;
  // An action without an event type takes that of the last movement, and so counts as going the
  // same way.
  const { event_type = last.payload.event_type, asset_id, target_location } = action.payload;
  const isSameWay = event_type === last.payload.event_type;
  // An issue of the goods just received may only undo the receipt. It is kept as a real movement
  // if the text has a verb for that direction, or if a receipt follows words such as «вернул»:
  // then the goods did come back.
  if (!isSameWay && card.id === event.asset_id && isTakenBack(text, event_type)) {
    const hint = 'человек отменяет прошлую операцию, обратной не было';
    return [guessed({ ...action, type: 'DELETE_INVENTORY_EVENT_DRAFT', payload: { id: event.id } }, hint)];
  }
  // A payment never rewrites a movement of goods, nor the other way round.
  const isSameKind = isMoneyAccount(card) === isMoneyAccount(assets.find(({ id }) => id === event.asset_id));
  const instead = wordsInstead(text, earlier);
  const accounts = [card, ...assets.filter(({ id }) => id === event.asset_id)];
  // A repeat needs the same non-empty note, and an amount in the text exactly when the amount has
  // changed. Every word must also be filler or point to one of the two accounts: after 5400, «не,
  // 4500» corrects it, while «вчера 4500» has a word too many and is not a repeat.
  const repeats = action.type === MOVE && repeatsLast(action.payload, last.payload, accounts, text);
  const isChange = repeats || (action.type === MOVE ? changesLast(text, earlier) : instead !== null);
  if (!isSameWay || !isSameKind || !isChange) return null;
  // Whoever corrects only the number names no other goods.
  const isNumber = amountIn(instead ?? text) !== null;
  const fields = { asset_id: isNumber ? undefined : asset_id, quantity_change: quantity, target_location };
  // Empty values and those equal to the last movement are left out, so 4500 instead of 5400 from
  // the same card updates the amount alone.
  const changes = Object.entries(fields).filter(([key, value]) => value && value !== last.payload[key]);
  return changed({ id: event.id, ...Object.fromEntries(changes) });
}

/** Beside what is put right nothing else is said: «там 4500 было», «это мы из конверта платили». */
const SAYS_NOTHING = russian`^(?:\d{1,12}|а|не|нет|ну|же|это|то|там|мы|я|из|со?|во?|на|вообще|все|таки|был[оаи]?|должно|быть|сумма|(?:(?:за|о)?плати|отда|(?:ис|по)прав|перепута|запи[сш])[а-яё]{1,3})?$`;

/** Whoever pays for the same thing a second time says so, or when. */
const repeatsLast = (payload: ActionPayload, last: ActionPayload, accounts: readonly Asset[], text: string): boolean =>
  trimText(payload.note) !== '' &&
  payload.note === last.note &&
  amountsIn(text).length > 0 === (payload.quantity_change !== last.quantity_change) &&
  text
    .split(/[^а-яё\d]+/i)
    .every(
      (word) => says(word, SAYS_NOTHING) || accounts.some((one) => names(word, one.name) || isPaidFrom(word, one)),
    );

/** «Убери запись, это он соседу вёз», «зря записала, он не брал», but not «убрали, отдали соседу» */
const isTakenBack = (text: string, opposite: unknown): boolean =>
  (beginsTakingBack(text) || says(text, TAKES_AWAY) || onlyStays(text) || text.split(BORDER).some(deniesIt)) &&
  !(opposite === 'received' && says(text, BROUGHT_BACK)) &&
  !saidDirections(text).some((direction) => direction === opposite);

/** «Он не брал», «это не нам» */
const deniesIt = (part: string): boolean => isDenied(part) || (says(part, NOT) && !tellsOfDeed(part));
/**
 * Marks a negation without a verb of its own, as in «это не нам»; a part that tells of a deed has
 * to pass isDenied instead.
 */
const NOT = russian`\<не\>`;

/** «Нет, он уже вернул 4» */
export const BROUGHT_BACK = russian`\<(?:верну|сдал|(?:привез|принес)(?:л|\>))`;

/** «Не 12, а 10», «10, а не 12» */
const NOT_THAT = russian`\<не (?:(?:на|за|по) )?${amountPattern('wrong')}`;
