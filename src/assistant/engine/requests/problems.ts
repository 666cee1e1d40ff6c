import { normalizeActionType } from '../../../core/records/actionLabels.ts';
import { normalizeText } from '../../../core/text/normalizeText.ts';
import { replaceAllMatches, russian, says } from '../../../core/text/russianPattern.ts';
import { isShownFirst } from '../actions/confirmation.ts';
import type { ProposedAction } from '../orchestrator/requestTypes.ts';

const TASK_VERB =
  '(?:созда|добав|завед|оформ|постав|сдела|запиш|зафиксир|поруч|назнач|измен|обнов|помен|смени|закро|архив|удал|убер|очист|заверш)';
const TASK = '(?:задач|таск|todo)';
const ENGLISH_VERB = String.raw`\<(?:create|add|open|make|log|file|assign)\>`;
const TASK_COMMANDS = [
  russian`${TASK_VERB}.{0,28}${TASK}|${TASK}.{0,28}${TASK_VERB}`,
  russian`(?:^|\s)(?:поручи|поручить|назначь|напомни)(?:\s|$)`,
  russian`${ENGLISH_VERB}.{0,24}(?:task|todo)|(?:task|todo).{0,24}${ENGLISH_VERB}`,
];

/** The user speaks of making or changing a task. */
const isTaskCommandText = (text: unknown): boolean => TASK_COMMANDS.some((wording) => says(text, wording));

const NO_PROBLEM = [
  russian`(?:^|\s)без проблем[а-яё]{0,5}|проблем[а-яё]{0,5} нет(?=\s|$)|(?:это )?\<не проблем[а-яё]{0,5}`,
  russian`\<(?:no|without) (?:problem|issue)s?\>|\<not an? (?:problem|issue)\>`,
];
/** «issue 2 bags» hands them out. */
const PROBLEM = russian`проблем|сломал|сломан|не работает|неисправ|\<авари|инцидент|поломк|\<(?:problem|incident|outage|broken|not working)\>|\S issue\>`;

/** The text describes something that broke, and asks for no task. */
export function isProblemText(text: unknown): boolean {
  const rest = NO_PROBLEM.reduce((left, phrase) => replaceAllMatches(left, phrase, ' '), normalizeText(text));
  return says(rest, PROBLEM) && !isTaskCommandText(text);
}

type Proposal = Pick<ProposedAction, 'type' | 'payload' | 'shown_first'>;

const TASK_ACTIONS = new Set([
  'CREATE_TASK_DRAFT',
  'CREATE_TASK',
  'NEW_TASK',
  'TASK',
  'UPDATE_TASK_DRAFT',
  'UPDATE_TASK',
  'ARCHIVE_TASKS_BATCH',
]);

/** A task that nobody asked for: the user only told of a problem. What waits for their word is an offer. */
export function isTaskActionOnProblemText(text: unknown, action: Proposal): boolean {
  if (isShownFirst(action)) return false;
  const type = normalizeActionType(action.type);
  const changesTask = type === 'PROPOSE_STATUS_CHANGE' && /^tasks?$/.test(entityOf(action));
  return (changesTask || TASK_ACTIONS.has(type)) && isProblemText(text);
}

/** An action about problem records, which the system does not keep. */
export function isProblemAction(action: Proposal): boolean {
  if (/(?:^|_)(?:PROBLEM|BLOCKER)S?(?:_|$)/.test(normalizeActionType(action.type))) return true;
  return /^problems?$/.test(entityOf(action, 'table', 'kind'));
}

function entityOf({ payload }: Proposal, ...furtherKeys: string[]): string {
  const keys = ['entity_type', 'entityType', ...furtherKeys];
  return normalizeText(keys.map((key) => payload?.[key]).find(Boolean));
}
