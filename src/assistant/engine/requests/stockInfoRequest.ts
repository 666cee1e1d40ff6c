import { russian, says } from '../../../core/text/russianPattern.ts';
import { isBareDateFollowUp } from '../../../reports/requests/dayRequests.ts';
import { isShiftHandoverRequest, wantsFileOutput } from '../../../reports/requests/fileRequests.ts';
import { isOperationsReportRequest, isStockQuestion } from '../../../reports/requests/stockRequests.ts';
import { isTaskCreationRequest } from '../../../reports/requests/taskRequest.ts';
import { isStockMoveCommand } from './stockMove.ts';

/** «обнови остатки: молоко 20», «напомни про отчёт за март», «добавь стикеры в раздел Пункт выдачи», «спиши всё, что осталось» */
const ORDER = russian`^(?:внеси|обнови|запиши|поставь|измени|установи)(?:те)?\>.{0,200}\d|^(?:напомни|закрой|скажи|верни|убери|передай|добавь|перенеси|переименуй)(?:те)?\>|\<спиши(?:те)?\>`;

/** A request that only asks about the stock: it is answered from the data and records nothing. */
export function isStockInfoRequest(text: unknown): boolean {
  const asksForMore =
    says(text, ORDER) ||
    isStockMoveCommand(text) ||
    isTaskCreationRequest(text) ||
    wantsFileOutput(text) ||
    isShiftHandoverRequest(text);
  return !asksForMore && (isOperationsReportRequest(text) || isStockQuestion(text) || isBareDateFollowUp(text));
}
