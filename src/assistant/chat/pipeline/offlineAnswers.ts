/*
 * Answers a message on the device when there is no network. Each exported function looks at one
 * kind of message and returns a reply, perhaps with actions to carry out, or null when the turn is
 * not its to answer. Operations and other orders share parseOnDevice, which reads the text against
 * the local copy of the warehouse and the conversation so far. The kind of message is mostly
 * judged on unnamed(turn), while the parser gets the text itself.
 */
import { inRussian } from '../../../core/i18n/language.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { getBookCurrency } from '../../../core/money/bookCurrency.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import {
  isOfflineInTeamWorkspace,
  OFFLINE_DRAFT_MESSAGE,
  ONLINE_ONLY_MESSAGE,
} from '../../../core/offline/teamGuard.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { isAnalyticsLayoutCommand } from '../../../core/warehouse/analyticsLayout/commands.ts';
import { loadAssistantWarehouse } from '../../../core/warehouse/assistantWarehouse.ts';
import { readWarehouse } from '../../../core/warehouse/readWarehouse.ts';
import { isFinanceReportRequest, isWarehouseDocumentRequest } from '../../../reports/requests/documentRequests.ts';
import { isPeriodReportRequest, isShiftHandoverRequest } from '../../../reports/requests/fileRequests.ts';
import { mentionsMoney } from '../../../reports/requests/filterWords.ts';
import { MONEY_ORDER } from '../../../reports/requests/requestWords.ts';
import { isReportEditRequest } from '../../../reports/requests/sheetEditRequests.ts';
import { isStockQuestion } from '../../../reports/requests/stockRequests.ts';
import { isTaskCreationRequest } from '../../../reports/requests/taskRequest.ts';
import { answerStockQuestion } from '../../../reports/stockAnswers.ts';
import { checkActionAllowed } from '../../engine/actions/gate.ts';
import { offlineLimitText } from '../../engine/actions/progressText.ts';
import { isEventEditRequest } from '../../engine/drafts/eventEdit.ts';
import type { ProposedAction } from '../../engine/orchestrator/requestTypes.ts';
import { readInConversation } from '../../engine/parser/conversation.ts';
import { buildSeparateAccountActions, parseSeparateAccountRequest } from '../../engine/parser/money/separateAccount.ts';
import { parseLocalIntent } from '../../engine/parser/parseLocalIntent.ts';
import { replyToTalk } from '../../engine/requests/smallTalk.ts';
import { isStockInfoRequest, isStockMoveRequest } from '../../engine/requests/stockMove.ts';
import { historyEntry } from './orchestratorRound.ts';
import { type LocalReply, type Turn, unnamed } from './turn.ts';

/** What the device answers from its copy of the warehouse, also in a shared workspace. */
const ANSWERED_FROM_COPY = [
  isPeriodReportRequest,
  isWarehouseDocumentRequest,
  isFinanceReportRequest,
  isShiftHandoverRequest,
  isAnalyticsLayoutCommand,
  isReportEditRequest,
  isStockInfoRequest,
  isStockQuestion,
];

const ordersMoney = (text: string): boolean => says(text, russian`${MONEY_ORDER}|\<долг`) || mentionsMoney(text);

/** Goods and accounts that this device has never seen are not missing: whoever adds them has them twice. */
export async function offlineWithoutCopy(turn: Turn): Promise<LocalReply | null> {
  const { workspaceId, session } = turn;
  const said = unnamed(turn);
  // An order to create a task may mention goods or sums without moving any, so it needs no stock
  // to be read.
  const needsCopy =
    isBrowserOffline() && (isStockMoveRequest(said) || ordersMoney(said)) && !isTaskCreationRequest(said);
  // Someone who may not book movements gets no word about the missing copy here; the null leaves
  // the message to other answers.
  if (!needsCopy || checkActionAllowed({ type: 'CREATE_INVENTORY_EVENT_DRAFT', payload: {} }, session.gate))
    return null;
  return (await readWarehouse(workspaceId)).hasStock ? null : { text: offlineLimitText() };
}

/** A text that plainly moves goods or money is never left to wait for the network. */
export async function offlineOperation(turn: Turn): Promise<LocalReply | null> {
  const said = unnamed(turn);
  if (!isBrowserOffline() || !isStockMoveRequest(said) || isTaskCreationRequest(said)) return null;
  // What corrects a movement asks for no new one.
  return (await parseOnDevice(turn)) ?? (isEventEditRequest(said) ? null : { text: 'Какую позицию провести?' });
}

/** Any other order that the parser understands. */
export async function offlineOrder(turn: Turn): Promise<LocalReply | null> {
  if (!isBrowserOffline()) return null;
  const { text, workspaceId } = turn;
  const reply = await parseOnDevice(turn);
  if (reply) {
    // One message can both order and ask, as in «… и сколько осталось на складе?»; the answer
    // about the stock is then put behind the reply to the order.
    const asksToo = isStockQuestion(unnamed(turn)) || /сколько.{0,40}(?:склад|остал|выдач)/i.test(unnamed(turn));
    const stock = asksToo ? await answerStockQuestion({ message: text, workspaceId }) : null;
    // The network is asked about again because it may have come back during the reads above. A
    // reply without actions gets no note about drafts.
    const draftNote = reply.actions?.length && isBrowserOffline() && OFFLINE_DRAFT_MESSAGE;
    return { ...reply, text: [reply.text, stock?.text, draftNote].filter(Boolean).join('\n\n') };
  }
  const courtesy = replyToTalk(text);
  if (courtesy) return { text: tx(courtesy) };
  // The limit is told only in a shared workspace, and not for requests the local copy can serve.
  // Null lets those go on to be answered.
  if (!isOfflineInTeamWorkspace(workspaceId) || ANSWERED_FROM_COPY.some((is) => is(unnamed(turn)))) return null;
  return { text: ONLINE_ONLY_MESSAGE };
}

/**
 * Replies only when the parser has found a name for the account; a request without one is passed
 * on as null.
 */
export function offlineSeparateAccount({ text }: Turn): LocalReply | null {
  const request = isBrowserOffline() ? parseSeparateAccountRequest(text) : null;
  if (!request?.assetName) return null;
  return {
    text: `Выделяю «${request.assetName}» в отдельный счёт — в аналитике будет своей карточкой, не в общем бюджете.`,
    actions: buildSeparateAccountActions(request.assetName, request.sectionName),
  };
}

async function parseOnDevice({ session, text, workspaceId, earlier }: Turn): Promise<LocalReply | null> {
  const known = {
    ...(await loadAssistantWarehouse(workspaceId)),
    workspaceId,
    speakerId: session.userId,
    people: session.assigneeCandidates.map(({ name, label }) => name ?? label),
    assignees: session.assigneeCandidates,
    currency: getBookCurrency(workspaceId),
    offline: isBrowserOffline(),
    // Lets the parser learn the reason for a refusal while it reads; null means the action is
    // allowed.
    refusalOf: (action: Pick<ProposedAction, 'type' | 'payload'>) =>
      checkActionAllowed(action, session.gate)?.user_message ?? null,
  };
  // What the conversation supplies is spread last, so it overrides the general facts of the same
  // name.
  const readOrder = (order: string, before: object) => parseLocalIntent(order, { ...known, ...before });
  // The reading is wrapped in inRussian, whatever language the app is set to. Null from it means
  // that the text wasn't understood as an order, and is handed on as it is.
  const read = inRussian(() => readInConversation(text, earlier.map(historyEntry), readOrder, known));
  return read && { text: read.say, actions: read.actions };
}
