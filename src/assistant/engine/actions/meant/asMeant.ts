import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { sectionNameById } from '../../../../core/warehouse/findAssets.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { betweenShelves } from './betweenShelves.ts';
import { type KnownStock, onKnownCards } from './knownCards.ts';
import { moneyAsMeant } from './moneyAsMeant.ts';
import { contradicts, spokenChange, spokenDirection } from './spokenMovement.ts';

export interface Meant {
  actions: ProposedAction[];
  /** What only the person can say. */
  question: string | null;
}

const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';

/**
 * The actions of a language model, held against the person's own words and the stock. A small model knows what has
 * happened and picks the wrong tool for it: an edit for «привезли», a new card for goods that have one.
 */
export function asMeant(proposed: readonly ProposedAction[], stock: KnownStock): Meant {
  const { actions, question } = onKnownCards(proposed, stock);
  return { question, actions: actions.flatMap((action) => withRightTool(action, stock)) };
}

function withRightTool(action: ProposedAction, stock: KnownStock): ProposedAction[] {
  switch (action.type) {
    case 'UPDATE_ASSET_DRAFT':
      return editAsMovement(action, stock);
    case 'UPDATE_ASSETS_BATCH':
      return batchAsMovements(action, stock);
    case 'ARCHIVE_TASKS_BATCH': {
      const { all: _, ...named } = action.payload;
      return [[named.ids].flat().some(Boolean) ? { ...action, payload: named } : action];
    }
    default: {
      const money = moneyAsMeant(action, stock.assets, stock.text);
      return money.type === MOVE ? movementsOf(askedIfOpposite(money, stock), stock) : [money];
    }
  }
}

const movementsOf = (action: ProposedAction, stock: KnownStock): ProposedAction[] =>
  betweenShelves(action.payload, stock).map((payload) => ({ ...action, payload }));

/** A movement against the person's own verb is booked only once it is confirmed. */
function askedIfOpposite(action: ProposedAction, { text, assets }: KnownStock): ProposedAction {
  const { event_type, asset_id } = action.payload;
  const isGoods = assets.some((card) => card.id === asset_id && !isMoneyAccount(card));
  const isOpposite = isGoods && event_type !== 'transferred' && contradicts(text, event_type);
  return isOpposite ? { ...action, payload: { ...action.payload, _to_confirm: true } } : action;
}

const DESTINATION = russian`(?:^| )(?:на|во?|для) (?<place>[^\d,.!?]{2,80})[.!]?$`;
const USED_UP = russian`расходова|потрати|использова|истрати`;

/** «Привезли 20» sent as an edit that sets 20 is a receipt of 20. */
function editAsMovement(action: ProposedAction, { text, assets, sections }: KnownStock): ProposedAction[] {
  const { quantity, ...others } = action.payload;
  const card = assets.find(({ id }) => id === others.id);
  const event_type = spokenDirection(text);
  if (typeof quantity !== 'number' || !card || isMoneyAccount(card) || !event_type) return [action];
  const moved = spokenChange(text, Number(card.quantity), quantity);
  if (!moved) return [action];
  const shelf = sectionNameById(sections, card.section_id) ?? '';
  const target = text.match(DESTINATION)?.groups?.place ?? (says(text, USED_UP) ? 'Расход' : '');
  const places = {
    received: { target_location: shelf },
    issued: { source_location: shelf, target_location: target },
    written_off: { source_location: shelf, note: text },
  };
  const movement = { event_type, quantity_change: moved, asset_id: card.id, ...places[event_type] };
  const restates = ['id', 'name_match', 'unit', 'section_id', 'section_name'];
  const changesMore = Object.keys(others).some((field) => !restates.includes(field));
  return [...(changesMore ? [{ ...action, payload: others }] : []), { ...action, type: MOVE, payload: movement }];
}

/** The same when it edits several items at once. */
function batchAsMovements(action: ProposedAction, stock: KnownStock): ProposedAction[] {
  const items = Array.isArray(action.payload.items) ? action.payload.items : [];
  const edits = items.flatMap((payload) => editAsMovement({ ...action, type: 'UPDATE_ASSET_DRAFT', payload }, stock));
  return edits.some(({ type }) => type === MOVE) ? edits : [action];
}
