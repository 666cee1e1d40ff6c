/*
 * Answers yes as soon as one test recognises the message: first a search for word stems, then the
 * recognisers of tasks and event edits, and last two parsers whose results count only as found or
 * not. parseTaskWithResources gets no cards here, so goods it guesses count even where no stock
 * matches them.
 */
import { russian, says } from '../../../core/text/russianPattern.ts';
import { isTaskCreationRequest } from '../../../reports/requests/taskRequest.ts';
import { isEventEditRequest } from '../drafts/eventEdit.ts';
import { stripPersonaAddress } from '../parser/personaAddress.ts';
import { isTaskLikeText } from '../parser/tasks/createTask.ts';
import { isTaskEditRequest } from '../parser/tasks/taskEdits.ts';
import { parseTaskWithResources } from '../parser/tasks/taskWithResources.ts';
import { isSmallTalk } from './smallTalk.ts';
import { parseStockMoveSentence } from './stockMove.ts';

const WORK_WORD = russian`выда|спиш|спис|отправ|пришл|поступ|приня|перемест|перекинь|перевед|переимен|примечан|комментар|закрой|заверш|остаток|баланс|бюджет|запомни|запиши|проблем|сломал|не работает|создай|добавь|заведи|поставь|выстав|назнач|поручи|напомни|задач`;

/** Whether there is anything in a text to record or change. */
export function isActionableText(text: unknown): boolean {
  // Small talk is ruled out first, so a work word inside it cannot make it actionable.
  if (isSmallTalk(text)) return false;
  const request = stripPersonaAddress(String(text ?? ''));
  return (
    says(request, WORK_WORD) ||
    isTaskLikeText(request) ||
    isTaskEditRequest(request) ||
    isTaskCreationRequest(request) ||
    isEventEditRequest(request) ||
    parseTaskWithResources(request) !== null ||
    parseStockMoveSentence(request) !== null
  );
}
