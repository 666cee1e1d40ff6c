import { says } from '../../../../core/text/russianPattern.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { NOTHING_WRITTEN } from '../../parser/conversation.ts';
import { beginsTakingBack } from '../../parser/takesBack.ts';
import { hasQuestionForm } from '../../requests/questions.ts';
import { isRecordingAction } from '../actionTypes.ts';
import { actionsOf, isDoubt, shownFirst, takeHints, toConfirm } from './doubt.ts';
import { fieldsAsSaid } from './fieldsAsSaid.ts';
import { withHandovers } from './handedOver.ts';
import { onKnownCards } from './knownCards.ts';
import { hear, type KnownRecords, namedGoods } from './knownRecords.ts';
import { leftOut } from './leftOut.ts';
import { isTurned, withTransfer } from './moneyCalls.ts';
import { onlyAsked } from './onlyAsked.ts';
import { ORDER } from './orders.ts';
import { ordersNothing } from './ordersNothing.ts';
import { readNumbers } from './readNumbers.ts';
import { asStepOrComment } from './stepOrComment.ts';
import { taskAsSaid, wholeAnswer } from './taskAsSaid.ts';
import { withoutDoneTasks, withoutRepeatedOrders, withoutTakenBack, withoutTotals, withoutTwins } from './toldTwice.ts';
import { forgotten, misread } from './unexplained.ts';
import { withRightTool } from './withRightTool.ts';

export interface Meant {
  actions: ProposedAction[];
  /** What the user is asked in place of the actions that are missing. */
  question: string | null;
  /** What the model may have got wrong, in its own terms. */
  hints: string[];
  /** Only something is missing. */
  isShort: boolean;
}

/**
 * The actions of a language model, held against the user's own words and the stock. A small model knows what has
 * happened and picks the wrong tool for it: an edit for «привезли», a new card for goods that have one.
 */
export function asMeant(given: readonly ProposedAction[], known: KnownRecords): Meant {
  const { assets, hasPictures } = known;
  // «Не надо, пусть остаётся как есть» takes back what has been done.
  const isUndone = (known.carriedOut ?? []).length > 0 && beginsTakingBack(known.text);
  if (given.some(changesRecords) && !hasPictures && !isUndone && ordersNothing(known.text, known.people)) {
    const others = given.filter((action) => !changesRecords(action));
    return { actions: others, question: NOTHING_WRITTEN, hints: [ONLY_TOLD], isShort: false };
  }
  const sent = withHandovers(given, known);
  const { text, takenBack } = readNumbers(known.text, namedGoods(sent, assets));
  const records = { ...known, text };
  const proposed = sent.flatMap((action) => asStepOrComment(action, records));
  const heard = hear(proposed, records);
  const held = withoutTakenBack(withoutTotals(proposed, records), known.text, takenBack);
  const calls = commentsFirst(withoutRepeatedOrders(withoutDoneTasks(held, text), text));
  const said = calls.flatMap((action) => (hasPictures ? [[action]] : fieldsAsSaid(action, heard, proposed)));
  const onCards = onKnownCards(said.flatMap(actionsOf), records);
  const booked = withTransfer(onCards.actions, assets);
  // What another call changes needs no change instead of this one.
  const tasks = records.tasks.filter(({ id }) => !proposed.some(({ payload }) => payload.id === id));
  const outcomes = booked.map((action) => withRightTool(action, { ...heard, tasks, booked }));
  const answer = wholeAnswer(proposed, records);
  const { actions, hints } = takeHints(
    withTransfer(withoutTwins(outcomes.flatMap(actionsOf), heard), assets)
      .map((action) => taskAsSaid(action, records, answer))
      .map((action) => onlyAsked(action, records))
      .map((action) => (isTurned(action, given, assets) ? toConfirm(action) : action)),
  );
  const doubts = [...said.filter(isDoubt), ...onCards.doubts, ...outcomes.filter(isDoubt)];
  const isWhole = doubts.length === 0 && !hasPictures;
  const wrong = isWhole ? misread(actions, records) : null;
  const rest = isWhole && wrong === null ? leftOut(actions, records) : null;
  // «А качотту можно варить?»
  const isAsked = hasQuestionForm(text) && !says(text, ORDER);
  const unclear = wrong ?? (isWhole && !rest ? forgotten(actions, records) : null);
  return {
    // Whoever has got one call wrong may have got the others wrong, too.
    actions: [
      ...(unclear !== null || hints.length > 0 || isAsked ? actions.map(shownFirst) : actions),
      ...(rest?.action ? [rest.action] : []),
    ],
    question: doubts[0]?.ask ?? rest?.ask ?? null,
    isShort: rest !== null,
    hints: [...doubts.map(({ hint }) => hint), ...hints, rest?.hint ?? unclear].flatMap((hint) => hint || []),
  };
}

const ONLY_TOLD = 'человек ничего не поручает: это условие, пожелание или отказ. Ответь словами, без вызовов';

/** «Виноград не обрежем» is worth a comment. */
const changesRecords = (action: ProposedAction): boolean =>
  isRecordingAction(action) && action.type !== 'ADD_TASK_COMMENT';

/** An important task closes only once its conclusion is written. A task that is made here has no id yet. */
function commentsFirst(actions: readonly ProposedAction[]): ProposedAction[] {
  const isFirst = ({ type, payload }: ProposedAction) => type === 'ADD_TASK_COMMENT' && Boolean(payload.id);
  return [...actions.filter(isFirst), ...actions.filter((action) => !isFirst(action))];
}
