/*
 * Sorts a user's text into talk, an operation, an operation to confirm, or a question back, and
 * names the tool for it. The text is normalised once and then passes a chain of checks in which
 * the first match decides, so the order of the checks is part of the behaviour. Stock moves are
 * looked up by parsed type first and by verb stem second.
 */
import { normalizeText } from '../../../core/text/normalizeText.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { isDocumentRequest } from '../../../reports/requests/documentRequests.ts';
import { isTaskCreationRequest } from '../../../reports/requests/taskRequest.ts';
import { isCommitIssueListPhrase } from '../drafts/issueList.ts';
import { parseSectionWithItems } from '../parser/stock/sections.ts';
import { isTaskLikeText } from '../parser/tasks/createTask.ts';
import { isActionableText } from './actionable.ts';
import { parseArchiveAllTasks } from './archiveAllTasks.ts';
import { isQuestion } from './questions.ts';
import { isSmallTalk } from './smallTalk.ts';
import { isStockMoveRequest, parseStockMoveSentence, type StockMoveType, WRITE_OFF_STEM } from './stockMove.ts';

/** What kind of request a text is, before any data is loaded. */
export interface RequestClassification {
  kind: 'talk' | 'operate' | 'confirm' | 'clarify';
  /** A name of the tool catalogue. */
  tool?: string;
  /** Only with "clarify". */
  question?: string;
}

const operate = (tool: string): RequestClassification => ({ kind: 'operate', tool });
const confirm = (tool: string): RequestClassification => ({ kind: 'confirm', tool });
const WHICH_ITEM: RequestClassification = {
  kind: 'clarify',
  question: 'Какую позицию провести?',
  tool: 'inventory.receive',
};

/**
 * These objects are shared by all calls and returned as they are, so a caller must not change
 * them.
 */
const MOVEMENT_TOOLS: Record<StockMoveType, RequestClassification> = {
  written_off: confirm('inventory.write_off'),
  issued: operate('inventory.issue'),
  transferred: operate('inventory.transfer'),
  received: operate('inventory.receive'),
};

/**
 * The first matching row wins: a text with both «выда» and «приня» is an issue, not a receipt.
 */
const VERBS: readonly [RegExp, RequestClassification][] = [
  [russian`${WRITE_OFF_STEM}`, MOVEMENT_TOOLS.written_off],
  [russian`выда`, MOVEMENT_TOOLS.issued],
  [russian`перемест|перекинь`, MOVEMENT_TOOLS.transferred],
  [russian`пришл|поступ|приня|оприход|приход`, MOVEMENT_TOOLS.received],
];

export function classifyRequest(text: unknown): RequestClassification {
  const request = normalizeText(text);
  if (isSmallTalk(request)) return { kind: 'talk' };
  if (parseArchiveAllTasks(request)) return confirm('task.delete');
  if (parseSectionWithItems(request)) return operate('asset.create');
  if (isCommitIssueListPhrase(request)) return operate('inventory.issue');

  const move = parseStockMoveSentence(request);
  if (move) return MOVEMENT_TOOLS[move.eventType];
  // Reached when the sentence didn't parse as a move. A request to create a task may mention stock
  // verbs too, and is left for the checks below.
  if (isStockMoveRequest(request) && !isTaskCreationRequest(request)) {
    return VERBS.find(([verb]) => says(request, verb))?.[1] ?? WHICH_ITEM;
  }
  if (isDocumentRequest(request)) return operate('report.generate');
  // A task phrased like a question must still reach the last line, or it would end as talk.
  if (isQuestion(request) && !isTaskCreationRequest(request)) return { kind: 'talk' };
  return isTaskLikeText(request) || isActionableText(request) ? operate('task.create') : { kind: 'talk' };
}
