import { russian } from '../../../core/text/russianPattern.ts';
import { WEEKDAY } from '../../../core/time/weekdayNames.ts';
import { movementNamed } from '../../../core/warehouse/movementWords.ts';
import { worksOffline } from '../actions/offlineActions.ts';
import { offlineLimitText } from '../actions/progressText.ts';
import { type NamedSteps, wrapSteps } from '../namedSteps.ts';
import type { ProposedAction } from '../orchestrator/requestTypes.ts';
import { stripPersonaAddress } from '../personaAddress.ts';
import { HELLO } from '../requests/smallTalk.ts';
import { commandApp } from './appCommands.ts';
import { answerAboutApp, answerAboutTasks } from './appQuestions.ts';
import {
  ask,
  type IntentContext,
  type IntentResult,
  isReply,
  outcomeOf,
  PASS,
  type ParserStep,
  STOP,
  type StepOutcome,
} from './intentTypes.ts';
import { createMoneyAccount } from './money/accounts.ts';
import { recordMoney } from './money/movements.ts';
import { ordersNothing } from './ordersNothing.ts';
import { readRequest } from './readRequest.ts';
import { rememberFact } from './rememberFact.ts';
import { askAboutOthersWords, leaveNonOrders, leaveReports, leaveTalk } from './reservedTexts.ts';
import { askForOneOrder, joinResults, splitOrders } from './severalOrders.ts';
import { correctMovement } from './stock/correctMovement.ts';
import { createCard } from './stock/createAsset.ts';
import { describeCard, moveCard, rename, setQuantity, writeSerialNumbers } from './stock/editAsset.ts';
import { commitIssueList } from './stock/issueListCommit.ts';
import { recordBegunWriteOff, recordMovement } from './stock/movements.ts';
import { createCardWithMovement } from './stock/newItemWithOperation.ts';
import { createSection } from './stock/sections.ts';
import { withAssignee } from './tasks/askedAssignee.ts';
import { createDescribedTask, createOrderedTask } from './tasks/createTask.ts';
import { offerTaskForProblem } from './tasks/problemOffer.ts';
import { editTask } from './tasks/taskEdits.ts';
import { type KnownNames, withoutNames } from './withoutNames.ts';

const LATER = russian`\<(?:завтра|послезавтра|потом|позже|после|через|кажд[а-яё]{2}|следующ[а-яё]{2}|(?:во?|к|до) ${WEEKDAY})\>`;

/** A longer text is a letter or a document. It may speak of goods and money, and orders nothing. */
const LONGEST_ORDER = 500;

/** Nothing moves today because somebody said what is to happen later. */
const forNow = (steps: NamedSteps<ParserStep>): NamedSteps<ParserStep> =>
  wrapSteps(
    (step) => (request, context) => {
      const isOrder = request.order.length <= LONGEST_ORDER && !LATER.test(request.unnamed.order);
      return isOrder ? step(request, context) : PASS;
    },
    steps,
  );

/**
 * Nothing is said about records that the user may not see, and nothing is asked for an order that he may not give: to
 * him they would seem empty.
 */
const within = (action: Pick<ProposedAction, 'type' | 'payload'>, steps: NamedSteps<ParserStep>) =>
  wrapSteps<ParserStep>(
    (step) => (request, context) => {
      const outcome = outcomeOf(() => step(request, context));
      const refusal = isReply(outcome) ? context.refusalOf?.(outcome.actions[0] ?? action) : null;
      return refusal ? ask(refusal) : outcome;
    },
    steps,
  );
const onStock = (steps: NamedSteps<ParserStep>) => within({ type: 'CREATE_INVENTORY_EVENT_DRAFT', payload: {} }, steps);
const onTasks = (steps: NamedSteps<ParserStep>) => within({ type: 'CREATE_TASK_DRAFT', payload: {} }, steps);

/** «Спиши муку», where no goods are to be seen */
const refuseMovement: ParserStep = ({ order }, context) => {
  const refusal = movementNamed(order) && context.refusalOf?.({ type: 'CREATE_INVENTORY_EVENT_DRAFT', payload: {} });
  return refusal ? ask(refusal) : PASS;
};

/** The first step that recognises a text decides, so a narrow wording stands before a wide one. */
const STEPS: NamedSteps<ParserStep> = {
  answerAboutTasks,
  answerAboutApp,
  leaveTalk,
  commandApp,
  // Every step below may write.
  askAboutOthersWords,
  leaveNonOrders,
  ...onStock(forNow({ recordBegunWriteOff })),
  rememberFact,
  ...onStock({ commitIssueList, ...forNow({ createCardWithMovement }) }),
  ...onTasks({ editTask }),
  // Names run to the end of an order, and would take another one in.
  askForOneOrder,
  ...onStock(forNow({ rename })),
  leaveReports,
  ...onStock({ correctMovement }),
  ...onTasks({ createOrderedTask }),
  ...onStock({
    createSection,
    // Accounts before goods: «добавь кассу» makes no stock card.
    createMoneyAccount,
    createCard,
    writeSerialNumbers,
    describeCard,
    ...forNow({ setQuantity, moveCard, recordMoney, recordMovement }),
    refuseMovement,
  }),
  ...onTasks({ offerTaskForProblem, createDescribedTask }),
};

/**
 * Turns a Russian request into actions on the workspace's records, or into a question; without a network and without a
 * language model. Null means that the text is not for the parser.
 */
export function parseLocalIntent(text: string, context: IntentContext): IntentResult | null {
  const orders = ordersOf(text, context);
  return orders.length > 1
    ? joinResults(
        orders.map((order) => readOrder(order, context)),
        text,
        context,
      )
    : readOrder(orders[0], context);
}

const GREETING = russian`^(?:(?:всем )?(?:${HELLO}|доброй ночи)[ ,.!)]{1,9}){1,2}(?=\S)`;

/** A condition or a change of mind at the end of a message holds for all its orders. */
export function ordersOf(text: string, known: KnownNames = {}): string[] {
  const addressed = stripPersonaAddress(text).replace(GREETING, '').trim();
  if (addressed.length > LONGEST_ORDER) return [addressed];
  const unnamed = withoutNames(addressed, known);
  return ordersNothing(unnamed) ? [addressed] : splitOrders(addressed, unnamed);
}

function readOrder(text: string, context: IntentContext): IntentResult | null {
  const outcome = decideOrder(text, context)?.outcome ?? STOP;
  if (outcome === STOP) return null;
  const result = outcomeOf(() => withAssignee(outcome, context));
  return context.offline ? withinReach(result) : result;
}

/** The step that decides about one order. */
export function decideOrder(text: string, context: IntentContext): Decision | null {
  const request = readRequest(text, context);
  if (!request.text) return null;
  for (const [step, decide] of Object.entries(STEPS)) {
    const outcome = outcomeOf(() => decide(request, context));
    if (outcome !== PASS) return { step, outcome };
  }
  return null;
}

interface Decision {
  step: string;
  outcome: Exclude<StepOutcome, typeof PASS>;
}

/** Without a network: what only the server can do is said at once. */
const withinReach = (result: IntentResult): IntentResult =>
  result.actions.every(worksOffline) ? result : ask(offlineLimitText());
