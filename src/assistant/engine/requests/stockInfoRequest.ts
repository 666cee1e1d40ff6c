import { isBareDateFollowUp } from '../../../reports/requests/dayRequests.ts';
import { isShiftHandoverRequest, wantsFileOutput } from '../../../reports/requests/fileRequests.ts';
import { isOperationsReportRequest, isStockQuestion } from '../../../reports/requests/stockRequests.ts';
import { isTaskCreationRequest } from '../../../reports/requests/taskRequest.ts';
import { isStockMoveCommand } from './stockMove.ts';

/** A request that only asks about the stock: it is answered from the data and records nothing. */
export function isStockInfoRequest(text: unknown): boolean {
  const asksForMore =
    isStockMoveCommand(text) || isTaskCreationRequest(text) || wantsFileOutput(text) || isShiftHandoverRequest(text);
  return !asksForMore && (isOperationsReportRequest(text) || isStockQuestion(text) || isBareDateFollowUp(text));
}
