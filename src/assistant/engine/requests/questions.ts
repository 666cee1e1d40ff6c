import { normalizeText } from '../../../core/text/normalizeText.ts';
import { isStockQuestion } from '../../../reports/requests/stockRequests.ts';

const QUESTION_WORD = /^(?:что|сколько|как|где|какой|какая|какие|кто|куда|откуда|зачем|почему)\s/;

/** Whether the user asks something instead of ordering it. */
export function isQuestion(text: unknown): boolean {
  const request = normalizeText(text);
  return request.includes('?') || QUESTION_WORD.test(request) || isStockQuestion(text);
}
