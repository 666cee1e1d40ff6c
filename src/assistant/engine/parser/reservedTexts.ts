import { russian, says } from '../../../core/text/russianPattern.ts';
import { isAnalyticsLayoutCommand } from '../../../core/warehouse/analyticsLayout/commands.ts';
import {
  isDocumentRequest,
  isFinanceReportRequest,
  isWarehouseDocumentRequest,
} from '../../../reports/requests/documentRequests.ts';
import { isPeriodReportRequest, isShiftHandoverRequest } from '../../../reports/requests/fileRequests.ts';
import { isStockQuestion } from '../../../reports/requests/stockRequests.ts';
import { isTaskCreationRequest } from '../../../reports/requests/taskRequest.ts';
import { isErrand } from '../requests/errands.ts';
import { isSmallTalk } from '../requests/smallTalk.ts';
import { isStockInfoRequest } from '../requests/stockInfoRequest.ts';
import { PASS, type ParserStep, STOP } from './intentTypes.ts';
import { ordersNothing } from './ordersNothing.ts';
import { problemSuggestion } from './tasks/problemOffer.ts';
import { isTaskEditRequest } from './tasks/taskEdits.ts';

/** Texts that are no order to the parser; whoever asked it goes on with other answers. */

const NEGATION = russian`^не\s(?!(?:забудь|забывай|работает)(?:\s|$))`;
const TALK = russian`^(?:как|зачем|почему|объясни|расскажи|если|допустим|представь)\s`;
const TRANSLATION = russian`^переведи (?:на )?(?:английский|русский)`;

export const leaveTalk: ParserStep = ({ text, order }) =>
  isSmallTalk(text) || [NEGATION, TALK, TRANSLATION].some((wording) => says(order, wording)) ? STOP : PASS;

/** What orders nothing ends here, though a problem that it tells of is still offered as a task. */
export const leaveNonOrders: ParserStep = ({ text, order }, context) =>
  ordersNothing(order) ? (problemSuggestion(text, context) ?? STOP) : PASS;

const LOOK_UP = russian`^(?:покажи|найди|посчитай|сколько|проверь)\s`;
const LOOKED_UP = russian`остат|баланс|сумм|комментари|создан|по заказу|за (?:вчера|сегодня|период|недел)`;

export const leaveLookUps: ParserStep = ({ order }) => (says(order, LOOK_UP) && says(order, LOOKED_UP) ? STOP : PASS);

/** A change of a task that no wording could read must not become a new task. */
export const leaveTaskEdits: ParserStep = ({ text }) =>
  isTaskEditRequest(text) && !isTaskCreationRequest(text) ? STOP : PASS;

const STOCK_CHANGE = russian`создай|добавь|серийн|описан|переимен|задач|проблем|остаток|примечан`;

/** Money given «под отчёт» is no report. */
const ON_ACCOUNT = russian` под отчет\>`;

/** Reports, documents and questions about the stock. A task may be about any of them: «создай задачу составить акт». */
export const leaveReports: ParserStep = ({ text, order, unnamed }) => {
  if (isErrand(text) || isErrand(order)) return PASS;
  const asksForReport =
    isStockInfoRequest(unnamed) ||
    (isStockQuestion(unnamed) && !says(text, STOCK_CHANGE)) ||
    isAnalyticsLayoutCommand(unnamed) ||
    [
      isPeriodReportRequest,
      isWarehouseDocumentRequest,
      isDocumentRequest,
      isFinanceReportRequest,
      isShiftHandoverRequest,
    ].some((isRequest) => isRequest(unnamed.replace(ON_ACCOUNT, '')));
  return asksForReport ? STOP : PASS;
};
