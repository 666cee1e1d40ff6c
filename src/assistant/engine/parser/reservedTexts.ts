import { isCalledSo } from '../../../core/people/firstNames.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { isAnalyticsLayoutCommand } from '../../../core/warehouse/analyticsLayout/commands.ts';
import { asOrder, movementWords } from '../../../core/warehouse/movementWords.ts';
import {
  isDocumentRequest,
  isFinanceReportRequest,
  isWarehouseDocumentRequest,
} from '../../../reports/requests/documentRequests.ts';
import { isPeriodReportRequest, isShiftHandoverRequest } from '../../../reports/requests/fileRequests.ts';
import { isStockQuestion } from '../../../reports/requests/stockRequests.ts';
import { isSmallTalk } from '../requests/smallTalk.ts';
import { isStockInfoRequest } from '../requests/stockMove.ts';
import { ask, PASS, type ParserStep, STOP } from './intentTypes.ts';
import { ordersNothing } from './ordersNothing.ts';
import { isErrand } from './tasks/errands.ts';
import { isMember } from './tasks/personName.ts';
import { problemSuggestion } from './tasks/problemOffer.ts';

/** Texts that are no order to the parser; whoever asked it goes on with other answers. */

const TALK = russian`^(?:как|зачем|почему|объясни|расскажи|если|допустим|представь)\s`;
const TRANSLATION = russian`^переведи (?:на )?(?:английский|русский)`;
const LOOK_UP = russian`^(?:покажи|найди|посчитай|сколько|проверь) .{0,400}(?:остат|баланс|сумм|комментари|создан|по заказу|за (?:вчера|сегодня|период|недел))`;

export const leaveTalk: ParserStep = ({ text, unnamed }) =>
  isSmallTalk(text) || [TALK, TRANSLATION, LOOK_UP].some((wording) => says(unnamed.order, wording)) ? STOP : PASS;

const SAYS = '(?:прос[ия]т|хо(?:чет|тят)|вел(?:ит|ел[аи]?)|говор(?:ит|ят|ила?)|сказал[аи]?|(?:по)?просил[аи]?)';
const SOMEBODYS_WORDS = russian`^(?<who>[а-яё]{2,20}(?: [а-яё]{2,20})?)(?:: ?| ${SAYS}:? )(?<order>${movementWords(['order', 'infinitive'])}.{1,200})$`;

/** «глеб: спиши 1 кружку», «вера просит списать…»: whoever writes it may only pass it on. */
export const askAboutOthersWords: ParserStep = ({ order }, { people = [] }) => {
  const { who = '', order: wanted } = order.match(SOMEBODYS_WORDS)?.groups ?? {};
  const isSomebody =
    says(order, russian`^[^:]{2,40} ${SAYS}\>`) || who.split(' ').some(isCalledSo) || isMember(who, people);
  return wanted && isSomebody ? ask(`Записать это? Тогда скажите сами: «${asOrder(wanted)}».`) : PASS;
};

/** What orders nothing ends here, though a problem that it tells of is still offered as a task. */
export const leaveNonOrders: ParserStep = ({ text, unnamed }, context) =>
  ordersNothing(unnamed.order) ? (problemSuggestion(text, context) ?? STOP) : PASS;

const STOCK_CHANGE = russian`создай|добавь|серийн|описан|переимен|задач|проблем|остаток|примечан`;

/** Money given «под отчёт» is no report. */
const ON_ACCOUNT = russian` под отчет\>`;

const REPORT_REQUESTS = [
  isStockInfoRequest,
  isAnalyticsLayoutCommand,
  isPeriodReportRequest,
  isWarehouseDocumentRequest,
  isDocumentRequest,
  isFinanceReportRequest,
  isShiftHandoverRequest,
];

/** Reports, documents and questions about the stock. A task may be about any of them: «создай задачу составить акт». */
export const leaveReports: ParserStep = ({ unnamed }) => {
  if (isErrand(unnamed.addressed) || isErrand(unnamed.order)) return PASS;
  const asked = unnamed.addressed.replace(ON_ACCOUNT, '');
  const asksForReport =
    REPORT_REQUESTS.some((isRequest) => isRequest(asked)) || (isStockQuestion(asked) && !says(asked, STOCK_CHANGE));
  return asksForReport ? STOP : PASS;
};
