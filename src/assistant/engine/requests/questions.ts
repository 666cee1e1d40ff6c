import { normalizeText } from '../../../core/text/normalizeText.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { isStockQuestion } from '../../../reports/requests/stockRequests.ts';

const QUESTION_WORD = /^(?:что|сколько|как|где|какой|какая|какие|кто|куда|откуда|зачем|почему)\s/;

/** Whether a text has the form of a question, whatever it is about. */
export function hasQuestionForm(text: unknown): boolean {
  const request = normalizeText(text);
  return request.includes('?') || QUESTION_WORD.test(request);
}

/** Whether the user asks something instead of ordering it. */
export const isQuestion = (text: unknown): boolean => hasQuestionForm(text) || isStockQuestion(text);

const REQUEST_FOR_ANSWER = russian`^(?:укажи|уточни|назови|напиши)(?:те)?\>`;

/** Whether what the assistant said waits for an answer. */
export const asksUser = (said: string | undefined): boolean =>
  /\?\s*$/.test(said ?? '') || says(said, REQUEST_FOR_ANSWER);
