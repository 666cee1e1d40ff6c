/*
 * Sends each proposed call through the rules for its type and returns an Outcome: a list of
 * actions, or a question to the user with a hint. withRightTool first finds the card and builds
 * from it the stock that the later rules share. Two general checks may then settle the matter
 * before the switch looks at the type. New tasks and facts have their own functions below, which
 * fall back to the action itself or to a question.
 */
import { trimText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { AT_YOUR_SERVICE, isOnlyTalk } from '../../requests/smallTalk.ts';
import { isRecordingAction } from '../actionTypes.ts';
import { accessAsSaid } from './accessAsSaid.ts';
import { completedTask } from './completedTask.ts';
import { COPIED, copiesMessage } from './copiedMessage.ts';
import { deletedAsDone, deletedAsSaid } from './deletedTasks.ts';
import { guessed, type Outcome } from './doubt.ts';
import { batchAsMovements, editAsMovement } from './editAsMovement.ts';
import { type HeardRecords, heardOf } from './knownRecords.ts';
import { moreOfTheSame } from './moreOfTheSame.ts';
import { movedAsSaid } from './movedAsSaid.ts';
import { orderAboutTask } from './orderAboutTask.ts';
import { speaksOfSelf } from './peopleNamed.ts';
import { saidKind } from './saidKind.ts';
import { aboutOpenTask, sameTaskAgain } from './sameTaskAgain.ts';
import { onKnownShelves, withNewShelf } from './shelves.ts';
import { tellsOfDeed } from './spokenMovement.ts';
import { statusOfSome } from './statusOfSome.ts';
import { movementAsTask } from './taskOrMovement.ts';
import { toldOtherwise } from './toldOtherwise.ts';
import { withoutWhen } from './workInTitle.ts';

/** A call as the one that its words ask for: each kind of record has its own rules. */
export function withRightTool(action: ProposedAction, records: HeardRecords): Outcome {
  const { payload } = action;
  // The first id that is not null or undefined decides, even if no asset has it; card is then
  // undefined, and heardOf has to cope with that.
  const card = records.assets.find(({ id }) => id === (payload.asset_id ?? payload.entity_id ?? payload.id));
  const stock = heardOf(card, records, payload.quantity_change);
  // Whatever either check returns ends the matter, so the rules by type see only calls that both
  // have let through.
  const told = saidKind(action, records) ?? toldOtherwise(action, stock);
  if (told) return told;
  switch (action.type) {
    case 'PROPOSE_STATUS_CHANGE':
    case 'UPDATE_ASSET_DRAFT':
      // statusOfSome goes first, and editAsMovement runs only if it returns nothing; the shelves
      // are checked on the result of either.
      return onKnownShelves(statusOfSome(action, stock) ?? editAsMovement(action, stock), stock);
    case 'UPDATE_ASSETS_BATCH':
      return batchAsMovements(action, stock);
    case 'CREATE_ASSET_DRAFT':
      return withNewShelf(action, stock);
    case 'UPDATE_INVENTORY_EVENT_DRAFT':
      return [moreOfTheSame(action, stock)];
    case 'CREATE_TASK_DRAFT':
      return newTask(action, stock);
    case 'UPDATE_TASK_DRAFT':
      return [deletedAsDone(action, stock)];
    case 'ARCHIVE_TASKS_BATCH':
      return deletedAsSaid(action, stock);
    case 'REMEMBER_FACT':
      return factAsSaid(action, stock.text);
    case 'UPDATE_TEAM_ACCESS':
      return accessAsSaid(action, stock.text, stock.members);
    default:
      // «Сколько кур привезли за неделю?» is no «Заказать кур на неделю».
      return isRecordingAction(action) ? movedAsSaid(action, stock, records.text) : [action];
  }
}

/**
 * The first rule with an answer wins, so their order is their priority. Here records is the stock
 * built above, and its text is the one these rules read. An open task is considered only for a
 * single call.
 */
const newTask = (action: ProposedAction, records: HeardRecords): Outcome =>
  completedTask(action, records) ??
  orderAboutTask(action, records) ??
  sameTaskAgain(action, records) ??
  (records.isOnlyCall ? aboutOpenTask(action, records) : null) ??
  movementAsTask(action, records.text) ??
  withoutWork(action) ?? [copiesMessage(action, records.text) ? guessed(action, COPIED) : action];

/** «До завтра» */
function withoutWork({ payload }: ProposedAction): Outcome | null {
  // «До завтра» has nothing left without its time and leads to the question, while an empty title
  // passes on unasked.
  const title = trimText(payload.title);
  return title && !withoutWhen(title) ? { ask: 'Что нужно сделать?', hint: 'здесь нет никакого дела' } : null;
}

/**
 * A fact is kept on such a request, or where the speaker tells of themselves without telling of a
 * deed. Otherwise the user is asked, and thanks before the first comma, full stop or exclamation
 * mark get a polite reply instead of that question.
 */
const REMEMBER = russian`\<(?:запомни|запиши|имей(?:те)? в виду|учти|учитывай|помни|заметь|пометь|сохрани|не забывай|на (?:заметку|будущее))`;

/** «Я работаю до шести» holds on, while «я взял перчатки» is nothing to remember. */
const factAsSaid = (action: ProposedAction, text: string): Outcome =>
  says(text, REMEMBER) || (speaksOfSelf(text) && !tellsOfDeed(text))
    ? [action]
    : {
        // «Спасибо! Заказчица в восторге»
        ask: isOnlyTalk(text.split(/[,.!]/, 1)[0]) ? AT_YOUR_SERVICE : 'Запомнить это?',
        hint: 'человек не просил ничего запоминать',
      };
