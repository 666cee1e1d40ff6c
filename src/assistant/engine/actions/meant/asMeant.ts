import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { allMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import type { InventoryEvent } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { betweenShelves, shelfOfAll } from './betweenShelves.ts';
import { type KnownStock, type Outcome, onKnownCards } from './knownCards.ts';
import { moneyAsMeant, withTransfer } from './moneyAsMeant.ts';
import { isIncoming, movementAsSaid } from './movementAsSaid.ts';
import { type KnownTask, movementAsTask, orderAboutTask, sameTaskAgain } from './orderAboutTask.ts';
import { peopleAsSaid } from './peopleAsSaid.ts';
import { placesOf } from './places.ts';
import { isCounted, spokenChange, spokenDirection } from './spokenMovement.ts';
import { toldOtherwise } from './toldOtherwise.ts';

export interface KnownRecords extends KnownStock {
  tasks: readonly KnownTask[];
  /** Of the books. */
  currency?: string;
  events?: readonly InventoryEvent[];
}

export interface Meant {
  actions: ProposedAction[];
  /** What only the user can say. */
  question: string | null;
}

const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';

/**
 * The actions of a language model, held against the user's own words and the stock. A small model knows what has
 * happened and picks the wrong tool for it: an edit for «привезли», a new card for goods that have one.
 */
export function asMeant(proposed: readonly ProposedAction[], records: KnownRecords): Meant {
  const onCards = onKnownCards(
    proposed.map((action) => withSaidThousands(action, records.text)),
    records,
  );
  onCards.actions = withTransfer(onCards.actions, records.assets);
  const moves = onCards.actions.filter(({ type }) => type === MOVE);
  // With goods and money going both ways, nobody can say which verb belongs to which.
  const isOneWay = new Set(moves.map(({ payload }) => isIncoming(payload.event_type))).size === 1;
  const outcomes = onCards.actions.map((action) => withRightTool(action, records, isOneWay));
  return {
    question: onCards.question ?? outcomes.find((outcome) => typeof outcome === 'string') ?? null,
    actions: outcomes.flatMap((outcome) => (typeof outcome === 'string' ? [] : outcome)),
  };
}

function withRightTool(action: ProposedAction, stock: KnownRecords, isOneWay: boolean): Outcome {
  const told = toldOtherwise(action, stock);
  if (told) return told;
  switch (action.type) {
    case 'UPDATE_ASSET_DRAFT':
      return editAsMovement(action, stock);
    case 'UPDATE_ASSETS_BATCH':
      return batchAsMovements(action, stock);
    case 'ARCHIVE_TASKS_BATCH': {
      const { all: _, ...named } = action.payload;
      if ([named.ids].flat().some(Boolean)) return [{ ...action, payload: named }];
      return says(stock.text, EVERYTHING) ? [action] : 'Какую задачу удалить?';
    }
    case 'CREATE_TASK_DRAFT':
      return (
        orderAboutTask(action, stock) ??
        sameTaskAgain(action, stock) ??
        movementAsTask(action, stock.text) ?? [withSaidMaterial(action, stock.text)]
      );
    case 'UPDATE_TASK_DRAFT':
    case 'UPDATE_TASK_ASSIGNEES':
      return peopleAsSaid(action, stock.text);
    default: {
      const money = moneyAsMeant(action, stock);
      if (typeof money === 'string') return money;
      if (money.type !== MOVE) return [money];
      const movement = movementAsSaid(money.payload, stock, isOneWay);
      const moves = betweenShelves(movement, stock).map((payload) => ({ ...money, payload }));
      const shelf = shelfOfAll(movement, stock);
      return shelf && moves.length === 1
        ? [...moves, { ...action, type: 'UPDATE_ASSET_DRAFT', payload: { id: movement.asset_id, section_id: shelf } }]
        : moves;
    }
  }
}

const EVERYTHING = russian`\<(?:вс[ея]\>|всех\>|полностью|целиком|очист|каждую)`;
const HAPPENED = russian`\<[а-яё]{3,20}(?:ли|ла)\>`;
const AMOUNTS = russian`${AMOUNT}`;

/** «40 тысяч» sent as 40 */
function withSaidThousands(action: ProposedAction, text: string): ProposedAction {
  const { quantity_change } = action.payload;
  const said = allMatches(numeralsToDigits(text), AMOUNTS).map(({ groups }) => readAmount(groups?.amount));
  const isShort = typeof quantity_change === 'number' && quantity_change > 0 && !said.includes(quantity_change);
  const thousands = Number(quantity_change) * 1000;
  return isShort && said.includes(thousands)
    ? { ...action, payload: { ...action.payload, quantity_change: thousands } }
    : action;
}

/** «Проверить мотор» is about a motor and takes none from the stock: a material is given out in a quantity that was said. */
function withSaidMaterial(action: ProposedAction, text: string): ProposedAction {
  const { asset_id, asset_name, quantity, event_type, source_location, target_location, ...task } = action.payload;
  const said = allMatches(numeralsToDigits(text), AMOUNTS).map(({ groups }) => readAmount(groups?.amount));
  return (asset_id || asset_name) && !said.includes(Number(quantity)) ? { ...action, payload: task } : action;
}

/** «Привезли 20» sent as an edit that sets 20 is a receipt of 20. */
function editAsMovement(action: ProposedAction, stock: KnownStock): Outcome {
  const { text, assets } = stock;
  const { quantity, ...edited } = action.payload;
  const card = assets.find(({ id }) => id === edited.id);
  const event_type = spokenDirection(text);
  // Of what is written off in part the rest is as good as before.
  const { status, ...others } = edited;
  if (status && !(event_type === 'written_off' && status === 'written_off')) others.status = status;
  if (typeof quantity !== 'number' || !card || isMoneyAccount(card)) return [action];
  const isPart = quantity < Number(card.quantity) && Boolean(others.section_id || others.section_name);
  // «Надоили 25 литров»: something has happened, and 25 are hardly all that there is.
  const isUnclear = !event_type && !isCounted(text) && says(text, HAPPENED) && quantity !== Number(card.quantity);
  if (isUnclear && spokenChange(text, 0, quantity))
    return `«${card.name}»: всего теперь ${quantity}, или столько пришло?`;
  if (!event_type) return isPart && !isCounted(text) ? `«${card.name}»: перенести всё или только часть?` : [action];
  const moved = spokenChange(text, Number(card.quantity), quantity);
  if (!moved) return [action];
  // «Ира взяла» as an edit that puts the goods on the shelf «Ира».
  const places = placesOf(event_type, card, { target_location: others.section_name }, stock);
  const movement = { event_type, quantity_change: moved, asset_id: card.id, ...places };
  const restates = ['id', 'name_match', 'unit', 'section_id', 'section_name'];
  const changesMore = Object.keys(others).some((field) => !restates.includes(field));
  return [...(changesMore ? [{ ...action, payload: others }] : []), { ...action, type: MOVE, payload: movement }];
}

/** The same when it edits several items at once. */
function batchAsMovements(action: ProposedAction, stock: KnownStock): Outcome {
  const items = Array.isArray(action.payload.items) ? action.payload.items : [];
  const outcomes = items.map((payload) => editAsMovement({ ...action, type: 'UPDATE_ASSET_DRAFT', payload }, stock));
  const question = outcomes.find((outcome) => typeof outcome === 'string');
  if (question) return question;
  const edits = outcomes.flatMap((outcome) => (typeof outcome === 'string' ? [] : outcome));
  return edits.some(({ type }) => type === MOVE) ? edits : [action];
}
