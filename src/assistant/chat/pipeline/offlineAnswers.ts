import { inRussian } from '../../../core/i18n/language.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { getBookCurrency } from '../../../core/money/bookCurrency.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import {
  isOfflineInTeamWorkspace,
  OFFLINE_DRAFT_MESSAGE,
  ONLINE_ONLY_MESSAGE,
} from '../../../core/offline/teamGuard.ts';
import { isAnalyticsLayoutCommand } from '../../../core/warehouse/analyticsLayout/commands.ts';
import { loadAssistantWarehouse, loadRecentInventoryEvents } from '../../../core/warehouse/assistantWarehouse.ts';
import { isFinanceReportRequest, isWarehouseDocumentRequest } from '../../../reports/requests/documentRequests.ts';
import { isPeriodReportRequest, isShiftHandoverRequest } from '../../../reports/requests/fileRequests.ts';
import { isReportEditRequest } from '../../../reports/requests/sheetEditRequests.ts';
import { isStockQuestion } from '../../../reports/requests/stockRequests.ts';
import { answerStockQuestion } from '../../../reports/stockAnswers.ts';
import { checkRequestAllowed } from '../../engine/actions/gate.ts';
import { draftEventActionsFromText } from '../../engine/drafts/eventDraft.ts';
import { readInConversation } from '../../engine/parser/conversation.ts';
import { buildSeparateAccountActions, parseSeparateAccountRequest } from '../../engine/parser/money/separateAccount.ts';
import { parseLocalIntent } from '../../engine/parser/parseLocalIntent.ts';
import { classifyRequest } from '../../engine/requests/classifyRequest.ts';
import { replyToTalk } from '../../engine/requests/smallTalk.ts';
import { isStockInfoRequest } from '../../engine/requests/stockInfoRequest.ts';
import { parseStockMoveSentence } from '../../engine/requests/stockMove.ts';
import { historyEntry } from './orchestratorRound.ts';
import type { LocalReply, Turn } from './turn.ts';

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

export function offlineRefusal({ session, text }: Turn): LocalReply | null {
  const refusal = isBrowserOffline() ? checkRequestAllowed(classifyRequest(text), session.gate) : null;
  return refusal?.user_message ? { text: refusal.user_message } : null;
}

/** A text that plainly moves goods or money is never left to wait for the network. */
export async function offlineOperation(turn: Turn): Promise<LocalReply | null> {
  if (!isBrowserOffline()) return null;
  const { tool = '', question } = classifyRequest(turn.text);
  if (!/^(?:inventory|money)\./.test(tool)) return null;
  return (await parseOnDevice(turn)) ?? { text: question ?? notFound(turn.text) ?? 'Какую позицию провести?' };
}

function notFound(text: string): string | null {
  const move = parseStockMoveSentence(text);
  return move && `Не нашла карточку «${move.assetHint}» на складе. Имя — как на карточке.`;
}

/** Any other order that the parser understands. */
export async function offlineOrder(turn: Turn): Promise<LocalReply | null> {
  if (!isBrowserOffline()) return null;
  const { text, workspaceId } = turn;
  const reply = await parseOnDevice(turn);
  if (reply) {
    const asksToo = isStockQuestion(text) || /сколько.{0,40}(?:склад|остал|выдач)/i.test(text);
    const stock = asksToo ? await answerStockQuestion({ message: text, workspaceId }) : null;
    const draftNote = reply.actions?.length && isBrowserOffline() && OFFLINE_DRAFT_MESSAGE;
    return { ...reply, text: [reply.text, stock?.text, draftNote].filter(Boolean).join('\n\n') };
  }
  const courtesy = replyToTalk(text);
  if (courtesy) return { text: tx(courtesy) };
  if (!isOfflineInTeamWorkspace(workspaceId) || ANSWERED_FROM_COPY.some((is) => is(text))) return null;
  const actions = draftEventActionsFromText(text, await loadRecentInventoryEvents(workspaceId));
  return actions.length > 0 ? { text: OFFLINE_DRAFT_MESSAGE, actions } : { text: ONLINE_ONLY_MESSAGE };
}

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
    people: session.assigneeCandidates.map(({ name, label }) => name ?? label),
    assignees: session.assigneeCandidates,
    currency: getBookCurrency(workspaceId),
    offline: isBrowserOffline(),
  };
  const readOrder = (order: string, before: object) => parseLocalIntent(order, { ...known, ...before });
  const read = inRussian(() => readInConversation(text, earlier.map(historyEntry), readOrder, known));
  return read && { text: read.say, actions: read.actions };
}
