import { classifyErrorCode, type ErrorCode, userMessageForError } from '../../../core/errors/errorCodes.ts';
import { UUID_PATTERN } from '../../../core/records/ids.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import type { ActionPayload, ProposedAction } from '../orchestrator/requestTypes.ts';
import { actionSuccessSummary, describeAction } from './describeAction.ts';
import { summarizeOperationResults } from './resultTexts.ts';
import { stepsOf } from './steps.ts';
import { toolNameForAction } from './toolName.ts';

/** What became of one action; the gate refuses in the same form. All that the user reads of an outcome comes from it. */
export interface OperationResult {
  ok: boolean;
  operation: string;
  error_code?: ErrorCode | null;
  user_message?: string;
  summary?: string;
  entity_id?: string | null;
  data?: { queued: boolean };
}

export interface ExecutedAction {
  action: ProposedAction;
  ok: boolean;
  error?: string;
  /** Written into the offline queue. */
  queued?: boolean;
}

export function toOperationResult({ action, ok, error = '', queued = false }: ExecutedAction): OperationResult {
  const operation = toolNameForAction(action.type, action.payload) ?? action.type;
  if (!ok) {
    return {
      ok: false,
      operation,
      error_code: classifyErrorCode(error),
      user_message: userMessageForError(error),
      summary: describeAction(action),
    };
  }
  return {
    ok: true,
    operation,
    entity_id: uuidOf(action.result) || null,
    summary: actionSuccessSummary(action),
    data: { queued },
  };
}

/** The closing reply of a turn. */
export const savedResultsSummary = (outcomes: readonly ExecutedAction[]): string =>
  summarizeOperationResults(outcomes.flatMap(stepsDone).map(toOperationResult));

/** What has failed is told as one, behind the steps that are there: whoever tries it again repeats none of them. */
function stepsDone(outcome: ExecutedAction): ExecutedAction[] {
  const steps = stepsOf(outcome.action);
  if (outcome.ok) return steps.map((action) => ({ ...outcome, action }));
  const stored = steps.slice(0, -1).filter(({ result }) => result);
  return [...stored.map((action) => ({ action, ok: true, queued: action.result?.offline === true })), outcome];
}

/** The id of a record, or the value itself, when that is a UUID; else an empty text. */
export function uuidOf(value: unknown): string {
  const id = value !== null && typeof value === 'object' ? (value as { id?: unknown }).id : value;
  return typeof id === 'string' && UUID_PATTERN.test(id) ? id : '';
}

/** The movements of a turn that reached the server: these can be undone at once. */
export function onlineCreatedEventIds(outcomes: readonly ExecutedAction[]): string[] {
  return outcomes
    .flatMap(stepsDone)
    .filter(({ action, ok }) => ok && action.type === 'CREATE_INVENTORY_EVENT_DRAFT' && !action.result?.offline)
    .map(({ action }) => trimText(action.result?.id))
    .filter(Boolean);
}

const PRIVATE_TEXTS = new Set([
  'message',
  'content',
  'text',
  'body',
  'attachments',
  'description',
  'note',
  'user_message',
]);
const LOGGED_VALUE_MAX_LENGTH = 80;

/** What the activity log keeps of a payload: short plain values, none of the texts people write. */
export function compactActionPayload(payload: ActionPayload | null | undefined): ActionPayload {
  return Object.fromEntries(
    Object.entries(payload ?? {}).filter(
      ([key, value]) =>
        !PRIVATE_TEXTS.has(key) &&
        !key.startsWith('_') &&
        value !== null &&
        value !== undefined &&
        typeof value !== 'object' &&
        String(value).length <= LOGGED_VALUE_MAX_LENGTH,
    ),
  );
}
