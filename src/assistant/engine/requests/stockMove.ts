import { normalizeText } from '../../../core/text/normalizeText.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { anyMovementWord, movementWords } from '../../../core/warehouse/movementWords.ts';
import { isBareDateFollowUp } from '../../../reports/requests/dayRequests.ts';
import { isShiftHandoverRequest, wantsFileOutput } from '../../../reports/requests/fileRequests.ts';
import { asksForMovements, tellsMovement } from '../../../reports/requests/movementRequests.ts';
import { isStockQuestion } from '../../../reports/requests/stockRequests.ts';
import { isTaskCreationRequest } from '../../../reports/requests/taskRequest.ts';
import { isQuestion } from './questions.ts';

const SEND_A_CARD_AGAIN = russian`подтвержд|карточк|повторн`;
const STOCK_OPERATION = russian`подготов|убыт|\<(?:${anyMovementWord('written_off')}|${movementWords(['order', 'cases'], 'issued')})|перемест|отправк|на позиц|со склада`;

/** Whether the text asks for a stock operation, also a vaguely worded one. */
export function isStockMoveRequest(text: unknown): boolean {
  if (isQuestion(text) || isBareDateFollowUp(text) || isShiftHandoverRequest(text)) return false;
  if (normalizeText(text).includes('отправ') && says(text, SEND_A_CARD_AGAIN)) return false;
  return says(text, STOCK_OPERATION) || tellsMovement(text);
}

/** A stock operation that is no question about the stock. */
export const isStockMoveCommand = (text: unknown): boolean =>
  isStockMoveRequest(text) && !asksForMovements(text) && !isStockQuestion(text);

/** «обнови остатки: молоко 20», «напомни про отчёт за март», «добавь стикеры в раздел Пункт выдачи», «спиши всё, что осталось» */
const ORDER = russian`^(?:внеси|обнови|запиши|поставь|измени|установи)(?:те)?\>.{0,200}\d|^(?:напомни|закрой|скажи(?!,? (?:пожалуйста,? )?(?:сколько|что)\>)|верни|убери|передай|добавь|перенеси|переименуй)(?:те)?\>|\<спиши(?:те)?\>`;

/** A request that only asks about the stock: it is answered from the data and records nothing. */
export function isStockInfoRequest(text: unknown): boolean {
  const asksForMore =
    says(text, ORDER) ||
    isStockMoveCommand(text) ||
    isTaskCreationRequest(text) ||
    wantsFileOutput(text) ||
    isShiftHandoverRequest(text);
  return !asksForMore && (isStockQuestion(text) || isBareDateFollowUp(text));
}
