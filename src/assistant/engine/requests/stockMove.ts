import { AMOUNT, readAmount } from '../../../core/text/amount.ts';
import { normalizeText } from '../../../core/text/normalizeText.ts';
import { russian, says, textAfter } from '../../../core/text/russianPattern.ts';
import { PIECE_WORD } from '../../../core/text/unitWords.ts';
import { isBareDateFollowUp } from '../../../reports/requests/dayRequests.ts';
import { isShiftHandoverRequest } from '../../../reports/requests/fileRequests.ts';
import { isOperationsReportRequest, isStockQuestion } from '../../../reports/requests/stockRequests.ts';
import { isQuestion } from './questions.ts';

export type StockMoveType = 'received' | 'issued' | 'transferred' | 'written_off';

/** «выдал 5 шт дрон со склада на объект», taken apart; the names stand as the user wrote them. */
export interface ParsedStockMove {
  qty: number;
  assetHint: string;
  source: string;
  target: string;
  eventType: StockMoveType;
}

/** "спис" writes goods off; "список" is a list. */
export const WRITE_OFF_STEM = 'спиш|спис(?!ок|к)';

const STOCK_MOVE_VERB_PATTERN = russian`(?:ушл|уход|выда|перемест|переки|отправ|${WRITE_OFF_STEM}|пришл|поступ|приня)[а-яё]{0,20}`;

const WRITE_OFF = russian`${WRITE_OFF_STEM}`;
const RECEIPT = russian`пришл|поступ|приня`;
const ISSUE = russian`выда`;

export function eventTypeFromVerb(verb: unknown): StockMoveType {
  if (says(verb, WRITE_OFF)) return 'written_off';
  if (says(verb, RECEIPT)) return 'received';
  return says(verb, ISSUE) ? 'issued' : 'transferred';
}

const ITEM_THEN_PIECES = russian`^(?<item>.{2,160}?) ${AMOUNT} ?${PIECE_WORD}$`;
const ITEM_THEN_NUMBER = russian`^(?<item>[^\d].{1,160}?) ${AMOUNT}$`;
const NUMBER_THEN_ITEM = russian`^${AMOUNT} ?(?:${PIECE_WORD})? ?(?<item>[^\s\d].{1,160}|\d.{1,160})$`;

/** «дрон 5 шт», «5 штук дрон», «дрон 5» */
export function splitQuantityAndItem(text: unknown): { qty: number; assetHint: string } | null {
  const phrase = String(text ?? '').trim();
  const itemFirst = /шт/i.test(phrase) ? ITEM_THEN_PIECES : ITEM_THEN_NUMBER;
  for (const wording of [itemFirst, NUMBER_THEN_ITEM]) {
    const found = phrase.match(wording)?.groups;
    const qty = readAmount(found?.amount);
    const assetHint = found?.item.trim() ?? '';
    if (qty && assetHint.length >= 2) return { qty, assetHint };
  }
  return null;
}

const ROUTE_START = russian`(?:^|[\s,])(?:со?|из)\s`;
const ROUTE_TURN = russian` (?:на|во?) `;

/** A movement that names verb, quantity, item and both places; null for anything less and for questions. */
export function parseStockMoveSentence(text: unknown): ParsedStockMove | null {
  const sentence = String(text ?? '').trim();
  const start = sentence.match(ROUTE_START);
  const route = start && textAfter(start);
  const turn = route?.match(ROUTE_TURN);
  if (!start || !route || !turn) return null;

  const source = route.slice(0, turn.index).trim();
  const target = textAfter(turn).replace(/\.$/, '').trim();
  const order = sentence.slice(0, start.index);
  const verb = order.match(STOCK_MOVE_VERB_PATTERN);
  if (!source || !target || !verb) return null;

  const goods = splitQuantityAndItem(order.replace(verb[0], ' ').replace(/\s{2,9}/g, ' '));
  if (!goods || isQuestion(sentence) || isShiftHandoverRequest(sentence)) return null;
  return { ...goods, source, target, eventType: eventTypeFromVerb(verb[0]) };
}

const SEND_A_CARD_AGAIN = russian`подтвержд|карточк|повторн`;
const STOCK_OPERATION = russian`подготов|убыт|перемест|выда[йч]|${WRITE_OFF_STEM}|отправк|на позиц|со склада`;

/** Whether the text asks for a stock operation, also a vaguely worded one. */
export function isStockMoveRequest(text: unknown): boolean {
  if (isQuestion(text) || isBareDateFollowUp(text) || isShiftHandoverRequest(text)) return false;
  if (normalizeText(text).includes('отправ') && says(text, SEND_A_CARD_AGAIN)) return false;
  return says(text, STOCK_OPERATION) || parseStockMoveSentence(text) !== null;
}

/** A stock operation that is no question about the stock. */
export function isStockMoveCommand(text: unknown): boolean {
  if (isBareDateFollowUp(text) || isOperationsReportRequest(text) || isStockQuestion(text)) return false;
  return isStockMoveRequest(text);
}
