import { newUuid } from '../../../core/records/ids.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import type { ActionRecord, ProposedAction } from '../orchestrator/requestTypes.ts';
import { type ExecutedAction, uuidOf } from './operationResult.ts';
import { specOf } from './table/actions.ts';

/** What is stored with an action after its run; the fields that the executor left stay beside these. */
export interface ActionResult extends ActionRecord {
  ok: boolean;
  partial: boolean;
  error: string | null;
  error_code: ActionErrorCode | null;
  started_at: string;
  finished_at: string;
  source: ActionSource;
  correlation_id: string | null;
  domain_entity_type: string | null;
  id: string | null;
}

/** Run with the reply, after the user confirmed, or again on request. */
type ActionSource = 'auto' | 'confirm' | 'retry';
export type ActionErrorCode = 'validation' | 'dependency' | 'network' | 'rls' | 'unknown';

const ERROR_WORDS: readonly [ActionErrorCode, RegExp][] = [
  ['validation', /уточн|откуда|куда|неясн|валид/],
  ['dependency', /зависим|не создан/],
  ['network', /сеть|офлайн|связ|timeout|fetch/],
  ['rls', /rls|доступ|политик|permission|row-level/],
];

export function classifyActionError(text: string | null | undefined): ActionErrorCode | null {
  const error = trimText(text).toLowerCase();
  return error ? (ERROR_WORDS.find(([, words]) => words.test(error))?.[0] ?? 'unknown') : null;
}

interface FinishedRun {
  previous?: ActionRecord | null;
  ok: boolean;
  partial?: boolean;
  error?: string | null;
  startedAt?: string | null;
  source?: ActionSource | null;
  correlationId?: string | null;
  entityType?: string | null;
  entityId?: string | null;
}

export function buildActionResult(run: FinishedRun): ActionResult {
  const previous = run.previous ?? {};
  const now = new Date().toISOString();
  return {
    ...previous,
    ok: run.ok,
    partial: run.partial ?? false,
    error: run.error || null,
    error_code: run.ok ? null : classifyActionError(run.error),
    started_at: run.startedAt ?? (previous.started_at as string) ?? now,
    finished_at: now,
    source: run.source ?? (previous.source as ActionSource) ?? 'auto',
    correlation_id: run.correlationId ?? (previous.correlation_id as string) ?? null,
    domain_entity_type: run.entityType ?? (previous.domain_entity_type as string) ?? null,
    id: run.entityId ?? (previous.id as string) ?? null,
  };
}

export interface ActionOutcome extends ExecutedAction {
  partial?: boolean;
  queued: boolean;
}

const ERRORS_SHOWN = 3;

/** Whether a run counts as done, judged by what the executor left in the action's result. */
export function evaluateActionResult(action: ProposedAction): ActionOutcome {
  const result = action.result ?? {};
  const queued = result.offline === true;
  const succeeded = Number(result.succeeded ?? result.ok_count ?? 0);
  const failed = Number(result.failed ?? result.fail_count ?? 0);
  if (failed > 0) {
    const errors = (Array.isArray(result.errors) ? result.errors : []).map(trimText).filter(Boolean);
    const error = errors.slice(0, ERRORS_SHOWN).join('; ') || `не выполнено: ${failed}`;
    return { action, ok: false, partial: succeeded > 0, queued, error };
  }
  if (specOf(action.type)?.leavesRecord && !uuidOf(result)) {
    return { action, ok: false, queued, error: 'Запись не сохранилась.' };
  }
  return { action, ok: true, queued };
}

/** What «повтори» runs again. The rows that it has written already keep their ids, and are met there. */
export const buildRetryActions = (outcomes: readonly Pick<ActionOutcome, 'action' | 'ok'>[]): ProposedAction[] =>
  outcomes
    .filter(({ ok }) => !ok)
    .map(({ action }) => ({ ...action, id: `tmp-retry-${newUuid()}`, status: 'confirmed', result: null }));
