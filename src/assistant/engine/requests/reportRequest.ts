import { isFinanceReportRequest, isStockBalancesRequest } from '../../../reports/requests/documentRequests.ts';
import { isPeriodReportRequest, isShiftHandoverRequest } from '../../../reports/requests/fileRequests.ts';
import { isReportEditRequest } from '../../../reports/requests/sheetEditRequests.ts';

/** Reports are built from the records; every other document has only the text that somebody writes. */
export const asksForReport = (text: string): boolean =>
  [
    isStockBalancesRequest,
    isFinanceReportRequest,
    isPeriodReportRequest,
    isShiftHandoverRequest,
    isReportEditRequest,
  ].some((is) => is(text));
