import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { findSection } from '../../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { ONLY_BY_HAND } from '../../orchestrator/questionFor.ts';
import { changedFields } from '../../orchestrator/readFields.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { balanceAsMovement, TOTAL_OR_MOVEMENT } from './balanceAsMovement.ts';
import { guessed, isDoubt, joined, type Outcome } from './doubt.ts';
import { WHOLE } from './howMany.ts';
import { type HeardRecords, heardOf, type KnownRecords, type KnownStock } from './knownRecords.ts';
import { saidMore } from './moreOfTheSame.ts';
import { placesOf } from './places.ts';
import { amountsFor, amountsIn, names } from './spokenAmounts.ts';
import {
  type Direction,
  isCounted,
  isLooselyTaken,
  isRecounted,
  MOVE,
  saidDirections,
  spokenChange,
  spokenDirection,
  tellsOfDeed,
} from './spokenMovement.ts';
import { taskInsteadOf } from './taskOrMovement.ts';

const MINIMUM = russian`\<миним`;

/** «Привезли 20» sent as an edit that sets 20 is a receipt of 20. */
export function editAsMovement(action: ProposedAction, stock: KnownRecords & { isOnlyCall: boolean }): Outcome {
  const { text, assets } = stock;
  const { quantity, ...edited } = action.payload;
  const card = assets.find(({ id }) => id === (edited.id ?? edited.entity_id));
  if (!card) return [action];
  // «Верёвку я в подвал убрала» as none of it that is left
  const isFiller = quantity === 0 && placesIt(edited) && !says(text, NONE_LEFT) && !says(text, WHOLE);
  if (typeof quantity !== 'number' || isFiller) {
    const edit = { ...action, payload: edited };
    return taskInsteadOf(edit, card, stock) ?? partMoved(edit, card, stock) ?? [edit];
  }
  if (says(text, MINIMUM))
    return { ask: ONLY_BY_HAND, hint: 'минимум меняет только сам человек, в карточке: скажи об этом' };
  const named = edited.name ? [card, { name: String(edited.name) }] : [card];
  const isSize = amountsFor(text, named, undefined).length === 0 && amountsIn(text).includes(quantity);
  // «Десятиметровые кабели теперь в зале»
  if (isSize && changedFields(edited).length > 0) return [{ ...action, payload: edited }];
  return isMoneyAccount(card)
    ? balanceAsMovement(action, card, quantity, stock)
    : quantityAsMovement(action, card, quantity, stock);
}

const HAPPENED = russian`\<[а-яё]{3,20}(?:ли|ла)\>`;

function quantityAsMovement(action: ProposedAction, card: Asset, quantity: number, stock: KnownRecords): Outcome {
  const { text, earlier } = stock;
  const more = saidMore(text) === quantity ? (spokenDirection(earlier) ?? 'received') : null;
  const told = spokenDirection(text, quantity) ?? more;
  const isTotal = quantity > 0 && !amountsIn(text).includes(quantity);
  const fits = quantity > Number(card.quantity) ? 'received' : 'issued';
  // «Ушли 3 пары, купили девочки» tells of both ways, and «забрала ещё 150» of either: the new total says which.
  const isOpen = saidDirections(text).includes(fits) || isLooselyTaken(text);
  const isOther = told && (told === 'received') !== (fits === 'received');
  const event_type = isTotal && isOpen && isOther ? fits : told;
  if (event_type) return asMovement(action, card, event_type, stock);
  const part = partMoved(action, card, stock);
  if (part) return part;
  // «Надоили 25 литров»: something has happened, and 25 are hardly all that there is.
  const isUnclear = !isCounted(text) && says(text, HAPPENED) && quantity !== Number(card.quantity);
  if (isUnclear && amountsFor(text, [card], quantity).includes(quantity))
    return { ask: `«${card.name}»: всего теперь ${quantity}, или столько пришло?`, hint: TOTAL_OR_MOVEMENT };
  return changeNamed(action, card, stock) ?? [asTotal(action, card, text)];
}

/** What an edit of the quantity only repeats of its item */
const RESTATED = ['name', 'unit', 'section_id', 'section_name'];

function asMovement(action: ProposedAction, card: Asset, event_type: Direction, stock: KnownStock): Outcome {
  const { quantity, status, description, ...others } = action.payload;
  const before = Number(card.quantity);
  const counted = amountsFor(stock.text, [card], quantity);
  // «Спиши остаток»: all that there is.
  const moved =
    spokenChange(counted.length > 0 ? counted : amountsIn(stock.text), before, Number(quantity)) ??
    (quantity === 0 ? before : null);
  if (!moved) return [guessed(action, TOTAL_OR_MOVEMENT)];
  // What has left is told by the movement, and the rest is as good as before.
  const isOfMoved = event_type === 'written_off' || status === 'written_off' || status === 'in_use';
  if (status && !isOfMoved) others.status = status;
  // «Ира взяла» as an edit that puts the goods on the shelf «Ира».
  const places = placesOf(event_type, card, { target_location: others.section_name, note: description }, stock);
  const movement = { event_type, quantity_change: moved, asset_id: card.id, ...places };
  const changesMore = changedFields(others).some((field) => !RESTATED.includes(field));
  return [...(changesMore ? [{ ...action, payload: others }] : []), { ...action, type: MOVE, payload: movement }];
}

/** «Докупили сотню»: whoever names the difference, and not the sum, tells of a movement. */
function changeNamed(action: ProposedAction, card: Asset, stock: KnownStock): Outcome | null {
  const after = Number(action.payload.quantity);
  const difference = after - Number(card.quantity);
  const amounts = amountsIn(stock.text);
  if (difference === 0 || amounts.includes(after) || !amounts.includes(Math.abs(difference))) return null;
  if (difference > 0) return asMovement(action, card, 'received', stock);
  return {
    ask: `«${card.name}», ${-difference}: это выдача или списание?`,
    hint: 'запиши движение, CREATE_INVENTORY_EVENT_DRAFT: issued — отдали или потратили, written_off — испортилось или пропало',
  };
}

const placesIt = ({ section_id, section_name }: ActionPayload): boolean => Boolean(section_id || section_name);

/** «Две банки переставила в цех» as the shelf of all that there are, or as their new total */
function partMoved(action: ProposedAction, card: Asset, { text, sections }: KnownStock): Outcome | null {
  const { payload } = action;
  const words = text.split(/\s+/);
  const noun = words.findIndex((word) => names(word, card.name));
  // «Термосы в кабинет 3» counts none.
  const [counted] = amountsFor(words.slice(Math.max(0, noun - 2), noun + 1).join(' '), [card], undefined);
  const amount = Number(payload.quantity ?? counted ?? card.quantity);
  const shelf =
    sections.find(({ id }) => id === payload.section_id) ?? findSection(sections, trimText(payload.section_name));
  if (!shelf || shelf.id === card.section_id) return null;
  const isPart = amount < Number(card.quantity) && !isCounted(text);
  if (!isPart) return null;
  if (!tellsOfDeed(text)) return { ask: `«${card.name}»: перенести всё или только часть?` };
  const places = { asset_id: card.id, target_location: shelf.name };
  const movement = { event_type: 'transferred', quantity_change: amount, ...places };
  return [guessed({ ...action, type: MOVE, payload: movement }, 'часть переносит движение transferred, а не правка')];
}

const NONE_LEFT = russian`\<(?:нету?\>|(?:за)?конч(?:ил|ен)|не осталось|н[оу]л[ьяюе]|обнул|пуст)`;
/** «Крышки почти кончились» */
const NEARLY = russian`\<(?:почти|скоро|вот-вот)\>`;

/** A new total that nobody says to have counted is looked at first: «Минимум перчаток — 30» names none. */
function asTotal(action: ProposedAction, card: Asset, text: string): ProposedAction {
  const { quantity } = action.payload;
  const isNone = quantity === 0 && says(text, NONE_LEFT) && !says(text, NEARLY);
  const isTold = isNone || quantity === Number(card.quantity) || isRecounted(text);
  return isTold ? action : { ...action, payload: { ...action.payload, _to_confirm: true } };
}

/** The same when one call edits several items. */
export function batchAsMovements(action: ProposedAction, stock: HeardRecords): Outcome {
  const items = Array.isArray(action.payload.items) ? action.payload.items : [];
  const edited = joined(
    items.map((payload) => {
      const card = stock.assets.find(({ id }) => id === payload.id);
      const heard = { ...heardOf(card, stock), isOnlyCall: items.length === 1 };
      return editAsMovement({ ...action, type: 'UPDATE_ASSET_DRAFT', payload }, heard);
    }),
  );
  return isDoubt(edited) || edited.some(({ type }) => type === MOVE) ? edited : [action];
}
